/*
 * Turns a folder of sources into finished assets and these into bundles, and skips the work when
 * nothing has changed. One thread first reads the sources in a fixed order, enters what others may
 * name into there_, and queues checks and writing as tasks. The tasks then run in parallel against
 * lists that no longer grow, so a source may name something that is read after it. A source that
 * can't be read doesn't stop the reading; its refusal becomes a task too, and questions about
 * missing names are answered with yes from then on. Two records, for assets and pack, remember
 * what was made.
 */
#include "Pack.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <mutex>
#include <nlohmann/json.hpp>
#include <optional>
#include <vector>

#include "Atlas.h"
#include "Bundles.h"
#include "Drawing.h"
#include "Fonts.h"
#include "Music.h"
#include "Notes.h"
#include "People.h"
#include "Picture.h"
#include "PictureSet.h"
#include "Players.h"
#include "Record.h"
#include "Room.h"
#include "Sources.h"
#include "Story.h"
#include "TemplateCheck.h"
#include "Texts.h"
#include "TileSet.h"
#include "Windows.h"
#include "Wins.h"
#include "ads/formats/AdTable.h"
#include "config/tables/formats/GlobalTable.h"
#include "config/tables/formats/TableReader.h"
#include "deco/film/formats/CGSubtitleParser.h"
#include "deco/guide/formats/GuideTable.h"
#include "deco/story/formats/StoryTable.h"
#include "engine/data/Json.h"
#include "engine/draw/Label.h"
#include "home/formats/HomeTable.h"
#include "levels/Deals.h"
#include "levels/LevelSources.h"
#include "levels/M3QuickPlay.h"
#include "shop/formats/IapTable.h"
#include "storage/resources/ResourceId.h"
#include "tilegame/progression/formats/LayoutPicture.h"
#include "tilegame/progression/formats/LevelTable.h"
#include "util/ConstDefine.h"
#include "util/PathManager.h"
#include "util/formats/ColumnText.h"

namespace fs = std::filesystem;

namespace packer {

namespace {

// One run of the packer: what is to be done for each kind of source, then all of it at once. The finished
// assets stay in a folder beside the pack; from there they go into its bundles.
class Run {
public:
    // The assets folder takes its name from the pack: "out/pack" gets "out/pack.assets" beside it.
    // The components are read here, before any stamp is made, because the stamp contains them.
    Run(const fs::path& content, const fs::path& pack, const fs::path& components)
        : content_(content),
          assets_(pack.string() + ".assets"),
          pack_(pack),
          components_(ReadFile(components)),
          record_(assets_),
          packRecord_(pack) {}

    void Do(const fs::path& server) {
        // Taken before anything is read, so a source that is changed during the run gives another
        // stamp next time.
        const std::string stamp = Stamp();
        // Both folders must have been finished with this stamp. The server isn't part of it, so a
        // run that publishes goes on even when nothing has changed.
        if (record_.IsCurrent(stamp) && packRecord_.IsCurrent(stamp) && server.empty()) return;
        MakeAssets(stamp);
        Bundles bundles(content_ / "bundles.json", assets_, record_.Files());
        packRecord_.Open();
        bundles.WriteBundles(pack_, packRecord_);
        bundles.WriteBuiltIn(pack_, packRecord_);
        // The stamp goes in only after both writes; given earlier, a run that broke off between
        // them would look finished to the next one.
        packRecord_.Close(stamp);
        if (server.empty()) return;
        bundles.Publish(pack_, server);
        for (const fs::path& source : FilesBelow(content_ / "share", ".svg"))
            DrawWhole(source, server / "share" / source.filename().replace_extension(".png"));
    }

private:
    // A picture that is no sprite: what the game's server speaks of, and the window's icon.
    void DrawWhole(const fs::path& source, const fs::path& target) {
        // A fraction in the size of the drawing is dropped: 64.5 units wide gives 64 pixels.
        const Drawing drawing(source.parent_path(), source.filename(), things_);
        Picture picture(int(drawing.Width()), int(drawing.Height()));
        drawing.DrawOn(picture, 1);
        WriteFile(target, picture.ToPng());
    }

    // The order matters. Tiles and rooms come before the atlases, which take in their pictures;
    // people come before windows_, which looks up their templates; rooms come before the stories,
    // which are matched to them by name. Tables are queued last, but their checks run only when
    // everything is listed.
    void MakeAssets(const std::string& stamp) {
        record_.Open();
        Copy("templates", "", ".template.json");
        KnowTemplates(WrittenTemplates());
        Copy("settings", "Settings", ".json");
        tasks_.push_back([this] { CheckSettings(); });
        if (const fs::path icon = content_ / "drawings/icon.svg"; fs::exists(icon))
            tasks_.push_back([=, this] {
                DrawWhole(icon, assets_ / "Settings/Icon.png");
                record_.Add(icon, "", {"Settings/Icon.png"});
            });
        // Enciphered, where a build comes with services of other makers.
        if (const fs::path file = content_ / "settings/PluginsConfig.txt"; fs::exists(file))
            CopyFile(file, "Settings/PluginsConfig.txt");
        Try([&] { PackLevels(); });
        Try([&] { PackTexts(); });
        for (const fs::path& source : FilesBelow(content_ / "subtitles", ".srt")) CopySubtitles(source);
        for (const fs::path& source : FilesBelow(content_ / "notes", ".notes")) Render(source);
        Try([&] { ReadStyles(); });
        for (const fs::path& source : FilesBelow(content_ / "tiles", ".json"))
            Try([&] { MakeTiles(source); });
        for (const fs::path& source : FilesBelow(content_ / "rooms", ".json")) Try([&] { Furnish(source); });
        for (const fs::path& source : FilesBelow(content_ / "atlases", ".json")) Try([&] { Draw(source); });
        if (fs::exists(content_ / "people.json")) Try([&] { MoveIn(content_ / "people.json"); });
        if (isAllKnown_) tasks_.push_back([this] { CheckAllTemplates(); });
        // Has to be filled before the tasks run, since IsSo dereferences it without asking. It
        // can't be filled earlier, because Template also looks into made_.
        windows_.emplace(WrittenTemplates(), std::bind_front(&Run::Template, this), components_);
        for (const fs::path& source : FilesBelow(content_ / "story", ".json")) Try([&] { Tell(source); });
        Try([&] { KnowRows(); });
        for (const fs::path& source : FilesBelow(content_ / "tables", ".json")) PackTable(source);
        try {
            // From here on the lists are only read. CheckPrizes has to wait for the end, as given_
            // fills up while the tasks ask for names.
            InParallel(tasks_.size(), [&](std::size_t i) { tasks_[i](); });
            CheckPrizes();
        } catch (const Refused&) {
            // The record is closed on this way too, though not with the stamp of this run, so the
            // next run won't take it for finished.
            record_.Close("");
            throw;
        }
        record_.Close(stamp);
    }

    // Tells quickly whether anything may have changed: names, sizes and times of all sources.
    std::string Stamp() const {
        // The version and the components are in it as well, so another packer or other components
        // set off a new run. A file that was merely touched does so too, but costly sources are
        // then kept by their fingerprints.
        std::string all = PACKER_VERSION + components_ + fs::absolute(content_).string();
        for (const fs::path& file : FilesBelow(content_))
            all += fmt::format("\n{} {} {}", file.string(), fs::file_size(file),
                               fs::last_write_time(file).time_since_epoch().count());
        return Digest(all);
    }

    // JSON goes into the pack without its comments.
    void Copy(const fs::path& from, const fs::path& to, const char* ending) {
        // The folders below `from` are kept and the ending is exchanged:
        // "templates/Shop/Main.json" becomes "Shop/Main.template.json".
        for (const fs::path& source : FilesBelow(content_ / from, ".json"))
            CopyFile(source, to / fs::relative(source, content_ / from).replace_extension(ending));
    }
    void CopyFile(const fs::path& source, const fs::path& target) {
        // Captured by value, since the task runs long after the caller's paths are gone.
        tasks_.push_back([=, this] {
            Write(source, {{target, source.extension() == ".json" ? ReadJson(source) : ReadFile(source)}},
                  "");
        });
    }
    // Writes what a source has become: texts by their paths, and what these end with.
    void Write(const fs::path& source, const std::map<std::string, std::string>& texts, const char* ending) {
        // Collects the same names that are written, so that the record knows each file which came
        // from this source.
        std::set<std::string> files;
        for (const auto& [path, text] : texts) WriteFile(assets_ / *files.insert(path + ending).first, text);
        record_.Add(source, "", files);
    }

    // Nobody would ask for a name that is written otherwise, and the game would go on without it.
    void CheckSettings() const {
        // Where the components don't list the names of settings there is nothing to compare with,
        // and all pass. Otherwise only the outermost names of each file are looked at.
        const auto settings = nlohmann::json::parse(components_).value("settings", nlohmann::json::object());
        if (!settings.contains("names")) return;
        const std::set<std::string> names = settings["names"];
        Refused refused;
        for (const fs::path& source : FilesBelow(content_ / "settings", ".json")) {
            const auto written = nlohmann::json::parse(ReadJson(source));
            for (const auto& [name, value] : written.items())
                if (!names.contains(name)) refused.Add(source, name, "is not known here");
        }
        refused.ThrowIfAny();
    }

    void CopySubtitles(const fs::path& source) {
        const fs::path path = fs::relative(source, content_ / "subtitles").replace_extension();
        tasks_.push_back([=, this] {
            // Parsed only for the check; what is written below is the source as it stands. The
            // first block without its text ends the task.
            for (const SubtitleBlock& block : CGSubtitleParser::Load(ReadFile(source)))
                if (!IsThere("text", block.Key()))
                    throw Refused(source, std::to_string(block.Index),
                                  fmt::format("there is no text \"{}\"", block.Key()));
            Write(source, {{path, ReadFile(source)}}, ".txt");
        });
    }

    // The game would leave out a faulty row; here the slip is made good instead.
    void PackTable(const fs::path& source) {
        const fs::path path = fs::relative(source, content_ / "tables").replace_extension();
        tasks_.push_back([=, this] {
            std::string table = ReadJson(source);
            // Rows that come from rooms, tiles and stories are added before the check, so that
            // they are checked like written ones. Faults of all steps gather here, and a table
            // with any of them isn't written.
            Refused refused;
            if (path == PathManager::HomeDataConfigPath)
                table = WithEachChest(WithOwnRows(table, refused), TableText(PathManager::LevelConfigPath));
            if (path == PathManager::AdDataConfigPath) table = WithEachPlayer(table);
            if (path == PathManager::StoryDataConfigPath) table = WithScenes(source, table, refused);
            for (const std::string& fault :
                 Tables::FaultsAt(path, table, std::bind_front(&Run::IsThere, this)))
                refused.Add(source, "", fault);
            refused.ThrowIfAny();
            // Its rows were checked as they are written: a fault in one of them isn't told for each win.
            if (path == PathManager::LevelConfigPath) table = WithEachWin(table);
            Write(source, {{path, table}}, ".json");
        });
    }

    // What nobody can buy needs somebody who gives it, and a room's own currency an event that brings it.
    void CheckPrizes() const {
        // Whatever is left in prizes_ without a match in given_ was asked for by nobody. No lock
        // is needed, since this follows the tasks.
        Refused refused;
        for (const auto& [prize, place] : prizes_)
            if (!given_.contains(prize))
                refused.Add(place.first, place.second, fmt::format("nothing brings this {}", prize));
        refused.ThrowIfAny();
    }

    void KnowTemplates(const std::vector<std::string>& paths) {
        // "Activity/Easter/Main" gives both "template Activity/Easter/Main" and "event Easter".
        for (const std::string& path : paths) {
            there_.insert("template " + path);
            if (path.starts_with("Activity/")) there_.insert("event " + ReadParts(path, '/')[1]);
        }
    }
    // What tables may name of each other's rows. Where there is no such table, nobody knows which there are.
    void KnowRows() {
        // Enters one column of the rows under a kind, such as "level 10001". A missing table file
        // puts the kind into unknown_, and IsThere then accepts any name of it.
        const auto know = [&](const char* kind, const char* table, const auto& rows, auto column) {
            if (!fs::exists(TableFile(table))) unknown_.insert(kind);
            for (const auto& row : rows) there_.insert(fmt::format("{} {}", kind, row.*column));
        };
        constexpr const char *global = PathManager::GlobalDataConfigPath,
                             *shop = PathManager::IapDataConfigPath, *home = PathManager::HomeDataConfigPath,
                             *ads = PathManager::AdDataConfigPath, *level = PathManager::LevelConfigPath;
        auto resources = ReadGood<GlobalTable>(global).resource.value_or(std::vector<ResourceDataJson>());
        // See Present.h.
        std::erase_if(resources, [](const auto& row) { return row.id == int(ResourceId::Energy); });
        know("resource", global, resources, &ResourceDataJson::id);
        know("present", global, resources, &ResourceDataJson::id);
        auto sold = ReadGood<IapTable>(shop);
        // Only rows with purchaseType 0 stay, so other products can't be named as a "repeatable
        // product".
        std::erase_if(sold.all, [](const ProductDataJson& product) { return product.purchaseType != 0; });
        know("repeatable product", shop, sold.all, &ProductDataJson::id);
        know("offer", shop, sold.packgroup, &PackGroupDataJson::id);
        know("effect", home, ReadGood<HomeTable>(home).tileeffect, &TileEffectDataJson::id);
        know("group of players", ads, ReadGood<AdTable>(ads).control, &ControlDataJson::platform);
        const auto levels = ReadGood<LevelTable>(level);
        know("balloon", level, levels.balloon, &BalloonDataJson::id);
        know("level", level, levels.level_config, &HomeTileLevelConfig::id);
        know("group of levels", level, levels.level_group, &LevelGroupJson::id);
        KnowLevels(levels);
    }
    void KnowLevels(const LevelTable& levels) {
        // Counted from 1: a group 3 with two levels gives "level of a group 3/1" and "level of a
        // group 3/2".
        const auto knowLevels = [&](const char* kind, int id, std::size_t count) {
            for (std::size_t i = 1; i <= count; ++i) there_.insert(fmt::format("{} {}/{}", kind, id, i));
        };
        for (const LevelGroupJson& group : levels.level_group)
            FaultOf([&] { knowLevels("level of a group", group.id, LevelGroupData(group).levels.size()); });
        // Counts the rows of each length in the order of the table: lengths 5, 3 and 5 give "5/1",
        // "3/1" and "5/2". Moving a row can therefore change which one a name means.
        std::map<std::size_t, int> ways;
        for (const SimpleLevelsJson& way : levels.simple_levels)
            FaultOf([&] {
                const std::size_t length = way.Levels().size();
                there_.insert(fmt::format("row of levels {}/{}", length, ++ways[length]));
                knowLevels("level of a way", way.id, length);
            });
    }
    // The text of a table's source; that of an empty one, where there is none.
    std::string TableText(const std::string& path) const {
        return fs::exists(TableFile(path)) ? ReadJson(TableFile(path)) : "{}";
    }
    // Its rows, one for each kind of player. What is wrong in there is told when it is packed.
    template <class Table>
    Table ReadGood(const std::string& path) const {
        std::vector<JsonFault> faults;
        return Json::Read<Table>(WithEachPlayer(TableText(path)), {.faults = &faults, .textIsNumber = true});
    }

    void PackTexts() {
        const fs::path folder = content_ / "texts";
        if (!fs::exists(folder)) return;
        const std::vector<Text> texts = ReadTexts(folder);
        // Entered while reading and not in a task, because subtitles and tables ask for these keys
        // from tasks of their own.
        for (const Text& text : texts) there_.insert("text " + text.key);
        for (const auto& [table, rows] : MakeLocaleTables(folder, texts))
            tasks_.push_back([=, this] { Write(table, {{table, Json::Write(rows)}}, ".json"); });
    }

    // Boards are drawn as text; the game gets the places of their tiles.
    void PackLevels() {
        Refused refused;
        // Each layout is gathered on its own, so one faulty board doesn't hide the faults of the
        // next. Good ones are queued all the same.
        for (const fs::path& source : FilesBelow(content_ / "levels", ".layout"))
            refused.Gather(source, "", [&] {
                // The number comes from the file name: "10001.layout" is written to
                // "Configs/LevelLayout/10001" and known as "layout 10001".
                const int number = std::stoi(source.stem());
                const std::string path = fmt::format("Configs/LevelLayout/{}", number),
                                  layout = Json::Write(ReadLayoutPicture(ReadFile(source)));
                there_.insert(fmt::format("layout {}", number));
                tasks_.push_back([=, this] { Write(source, {{path, layout}}, ".json"); });
            });
        // Has to come before the levels are queued for playing: with a faulty layout they aren't
        // played at all.
        refused.ThrowIfAny();
        const fs::path taps = content_ / "levels/taps";
        if (fs::exists(taps)) tasks_.push_back([=, this] { PlayLevels(taps); });
    }

    // No level goes out that can't be won: each has taps that are known to win it as it was dealt.
    void PlayLevels(const fs::path& taps) {
        // Levels are played again only when this text changes, so whatever decides whether a level
        // is won has to go into it.
        std::string all = PACKER_VERSION + ReadFile(taps) + TableText(PathManager::LevelConfigPath);
        for (const fs::path& source : FilesBelow(content_ / "levels", ".layout")) all += ReadFile(source);
        if (record_.Keep(taps, Digest(all))) return;
        const auto sources = LevelSources::Read(content_);
        const auto tapsOf = sources.AllTaps();
        Refused refused;
        for (const HomeTileLevelConfig& level : sources.table.level_config)
            if (!IsWon(sources, level, tapsOf))
                refused.Add(
                    TableFile(PathManager::LevelConfigPath), fmt::format("level_config, {}", level.id),
                    "layout, difficulty, randomState, or what is in its seats: it has to be dealt anew, "
                    "for nobody knows how to win it");
        refused.ThrowIfAny();
        // Noted only when all levels were won. After a refusal there is no such entry from this
        // run, and the levels are played again.
        record_.Add(taps, Digest(all), {});
    }
    static bool IsWon(const LevelSources& sources, const HomeTileLevelConfig& level,
                      const LevelSources::TapsOfLevels& taps) try {
        // Plays the first deal of the level. A missing layout or missing taps make at() throw,
        // which counts as not won.
        M3QuickPlay play(DealsOf(sources.table, level)[0], sources.layouts.at(level.layout),
                         sources.table.levelitems);
        // Stops at the first tap that the game doesn't take. Taps that all work may still leave
        // tiles behind, hence the question at the end; an empty list leaves it to that question
        // alone.
        return std::ranges::all_of(taps.at(level.id), [&](int tile) { return play.Tap(tile); }) &&
               play.IsWon();
    } catch (const std::exception&) {
        return false;
    }

    fs::path TableFile(const std::string& path) const { return content_ / "tables" / (path + ".json"); }

    void Render(const fs::path& source) {
        // "notes/sfx/click.notes" is known as "sound Audios/sfx/click" and becomes
        // "Audios/sfx/click.ogg".
        const fs::path sound = "Audios" / fs::relative(source, content_ / "notes").replace_extension();
        there_.insert("sound " + sound.string());
        tasks_.push_back([=, this] {
            std::string notes = ReadFile(source);
            // Notes taken over by "as" count too, nested ones included, so a change there renders
            // this sound again. To find them the file is parsed even when its sound is kept.
            for (const fs::path& other : ReadNotes(source).others) notes += ReadFile(other);
            const std::string fingerprint = Digest(PACKER_VERSION + notes);
            if (record_.Keep(source, fingerprint)) return;
            // Appended and not exchanged, so a name with a dot in it, such as "hit.soft", keeps
            // its second half.
            const fs::path target = sound.string() + ".ogg";
            fs::create_directories((assets_ / target).parent_path());
            RenderNotes(source, assets_ / target);
            record_.Add(source, fingerprint, {target});
        });
    }

    // What is refused is told together with everything else.
    void Try(const std::function<void()>& read) {
        try {
            read();
        } catch (const std::exception&) {
            // Set while reading, before the tasks start, so they may look at it without a lock. It
            // isn't set back: one refusal makes the answers lenient for the rest of the run.
            isAllKnown_ = false;
            // The exception is kept whole and thrown again from a task, where it meets the
            // refusals of the other tasks.
            tasks_.push_back([refusal = std::current_exception()] { std::rethrow_exception(refusal); });
        }
    }

    void ReadStyles() {
        const fs::path source = content_ / "styles.json";
        // Without styles there are no font files either, as these are made from both.
        if (!fs::exists(source)) return;
        CopyFile(source, "Settings/Styles.json");
        const auto styles = ReadRecord<std::map<std::string, TextStyle>>(source);
        for (const auto& [name, style] : styles) there_.insert("style " + name);

        const fs::path fonts = content_ / "fonts.json";
        // Done at once and not queued; a fault in the fonts goes to the Try around this method.
        if (fs::exists(fonts)) Write(fonts, MakeFontFiles(fonts, styles), ".json");
    }

    void Draw(const fs::path& source) {
        // Sets of tiles and rooms put their pictures in while the atlas can still be changed; the
        // overload below takes it as const and lists its sprites.
        const auto atlas = std::make_shared<Atlas>(content_, source);
        for (const auto& [id, tiles] : tiles_) tiles->AddPictures(*atlas, things_);
        for (const auto& [number, room] : rooms_) room->AddThumbnail(*atlas, things_);
        Draw(source, atlas, fs::relative(source, content_ / "atlases").replace_extension());
    }
    // An atlas that lies in a folder below "atlases" has two forms, each of which becomes a bundle. That of
    // an event comes in one, beside its windows.
    void Draw(const fs::path& source, const std::shared_ptr<const Atlas>& atlas, const fs::path& path) {
        // Names must differ across folders as well, because sprites are named by atlas and not by
        // path. The atlases of tiles and people pass through here too.
        if (!atlases_.insert(atlas->Name()).second)
            throw Refused(source, "", "there is another atlas of this name");
        there_.insert("atlas " + atlas->Name());
        for (const std::string& sprite : atlas->Sprites())
            there_.insert(fmt::format("sprite {}/{}", atlas->Name(), sprite));
        tasks_.push_back([=, this] {
            const std::string fingerprint = Digest(PACKER_VERSION + atlas->Fingerprint());
            if (record_.Keep(source, fingerprint)) return;
            // The path decides the place: "UICommon" goes to "Atlases", "Local/Home" gets its two
            // forms below "SpriteAtlas/Local/Home", and "Activity/Easter/Main" goes to
            // "Activity/Easter".
            const bool isEvents = path.begin()->string() == "Activity";
            std::set<std::string> files;
            if (path.has_parent_path() && !isEvents) {
                files = atlas->WriteForms(assets_, "SpriteAtlas" / path, things_);
            } else {
                const fs::path folder = isEvents ? path.parent_path() : "Atlases";
                // Write names its files from the folder it was given, while the record needs them
                // from the assets folder; so the folder is put in front again.
                for (const std::string& file : atlas->Write(assets_ / folder, things_, 1))
                    files.insert(folder / file);
            }
            record_.Add(source, fingerprint, files);
        });
    }

    void MakeTiles(const fs::path& source) {
        const auto tiles = std::make_shared<const TileSet>(content_, source);
        // emplace leaves the first set in place when the number is taken, and says so.
        if (!tiles_.emplace(tiles->Id(), tiles).second)
            throw Refused(source, "id", "there is another set of this number");
        for (const char* kind : {"set of tiles", "present"})
            there_.insert(fmt::format("{} {}", kind, tiles->Id()));
        // The folder "Local" gives the faces two forms, by the rule for atlases in folders.
        Draw(source, std::make_shared<const Atlas>(tiles->Faces()),
             fs::path("Local") / tiles->Faces().Name());
    }
    // Whoever writes their story may name them and their poses.
    void MoveIn(const fs::path& source) {
        const People people(content_, source);
        for (const std::string& name : people.Names()) there_.insert("person " + name);
        for (const std::string& name : people.Poses()) there_.insert("pose " + name);
        Draw(people.Sheet(), people.Parts(), "Local/" + people.Parts()->Name());
        // Stays unchanged from here on, since the task below, Template and the check of all
        // templates read it without a lock.
        made_ = people.Templates();
        for (const auto& [path, text] : made_) there_.insert("template " + path);
        tasks_.push_back([=, this] { Write(source, made_, ".template.json"); });
    }

    void Furnish(const fs::path& source) {
        const auto room = std::make_shared<Room>(content_, source);
        // Three rules against the rooms read so far: a resource belongs to one room file, the
        // looks of one room differ in priority, and a room opens at most one other number. Looks
        // of the same number may share the room they come after, and an OpenedBy below 0 is left
        // out.
        for (const auto& [look, other] : rooms_) {
            if (other->Resource() == room->Resource())
                throw Refused(source, "resource", "there is another room of this number");
            if (other->Number() == room->Number() && other->Priority() == room->Priority())
                throw Refused(source, "priority", "there is another look of this room that has the same one");
            if (room->OpenedBy() >= 0 && other->OpenedBy() == room->OpenedBy() &&
                other->Number() != room->Number())
                throw Refused(source, "after",
                              fmt::format("room {} comes after {} as well, and only one of them would open",
                                          other->Number(), room->OpenedBy()));
        }
        // The resource is in the key because a room may have several looks under one number. Since
        // resources were found to be unique, the key is new.
        const Look look{room->Number(), room->Resource()};
        rooms_.emplace(look, room);
        roomNames_.emplace(source.stem(), look);
        there_.insert(fmt::format("room {}", room->Number()));
        for (const int subRoom : room->SubRooms())
            there_.insert(fmt::format("sub-room {}/{}", room->Number(), subRoom));
        for (const auto& [prize, place] : room->Prizes()) {
            // Kept with file and place, so that CheckPrizes can point there if nobody asks for
            // this prize.
            prizes_[prize] = {source, place};
            there_.insert(prize);
        }
        tasks_.push_back([=, this] {
            const std::string fingerprint = Digest(PACKER_VERSION + room->Fingerprint());
            if (!record_.Keep(source, fingerprint))
                record_.Add(source, fingerprint, room->Write(assets_, things_));
        });
    }

    void Tell(const fs::path& source) {
        // Matched by file name alone: "story/Cafe.json" belongs to "rooms/Cafe.json". When
        // something was refused, the room may be what is lacking, so the story isn't blamed.
        const auto room = roomNames_.find(source.stem());
        if (room != roomNames_.end())
            stories_.emplace(room->second, Story(source, *rooms_.at(room->second)));
        else if (isAllKnown_)
            throw Refused(source, "", "there is no room of this name");
    }

    // The table of the story knows the people; the scenes add what they say. Each room that opens another
    // one has to lead there.
    std::string WithScenes(const fs::path& source, const std::string& text, Refused& refused) const {
        auto table = Json::Read<StoryTable>(text);
        for (const auto& [number, story] : stories_)
            refused.Gather(source, "", [&] { story.AddRows(table, std::bind_front(&Run::IsThere, this)); });
        // Asked only when all sources were read, as a refused story would look like a missing way.
        // Rooms that come after 0, or after none, aren't asked about.
        for (const auto& [look, room] : rooms_)
            if (isAllKnown_ && room->OpenedBy() >= 1 && !LeadsOn(room->OpenedBy()))
                refused.Add(
                    source, "",
                    fmt::format("no scene of room {} leads to room {}", room->OpenedBy(), room->Number()));
        return Json::Write(table);
    }

    // Whichever look of the room the player has.
    bool LeadsOn(int number) const {
        // Gives true for rooms of other numbers, so that all_of passes over them. Without the
        // any_of below, a number that no room has would count as leading on.
        const auto leads = [&](const auto& room) {
            const auto story = stories_.find(room.first);
            return room.first.first != number || (story != stories_.end() && story->second.LeadsToRooms());
        };
        const auto isIt = [&](const auto& room) { return room.first.first == number; };
        return std::ranges::any_of(rooms_, isIt) && std::ranges::all_of(rooms_, leads);
    }

    // The tables of the home hold what the levels need from them; rooms and tiles add their own rows.
    std::string WithOwnRows(const std::string& text, Refused& refused) const {
        const auto cast = ReadGood<StoryTable>(PathManager::StoryDataConfigPath).npc;
        // Rooms and tiles fill an empty table first, so their rows can be told apart from the
        // written ones.
        HomeTable added;
        for (const auto& [number, room] : rooms_)
            refused.Gather(TableFile(PathManager::HomeDataConfigPath), "",
                           [&] { room->AddRows(added, cast, std::bind_front(&Run::IsThere, this)); });
        for (const auto& [id, tiles] : tiles_) tiles->AddRow(added);
        auto table = nlohmann::ordered_json::parse(text);
        const auto rows = nlohmann::ordered_json::parse(Json::Write(added));
        // A section that rooms or tiles have rows for is replaced as a whole, not appended to;
        // written rows there don't survive. Sections without such rows stay as written.
        for (const auto& [section, more] : rows.items())
            if (!more.empty()) table[section] = more;
        return table.dump();
    }

    // Against the components of the whole game, and the sprites that there are.
    void CheckAllTemplates() const {
        // Made templates are checked along with written ones. Runs as a task, when the sprites of
        // all atlases are listed.
        std::vector<std::string> paths = WrittenTemplates();
        for (const auto& [path, text] : made_) paths.push_back(path);
        Refused refused;
        for (const TemplateFault& fault : CheckTemplates(paths, std::bind_front(&Run::Template, this),
                                                         components_, std::bind_front(&Run::IsThere, this)))
            refused.Add(TemplateFile(fault.path), fault.node, fault.message);
        refused.ThrowIfAny();
    }
    std::vector<std::string> WrittenTemplates() const {
        const fs::path folder = content_ / "templates";
        std::vector<std::string> paths;
        for (const fs::path& source : FilesBelow(folder, ".json"))
            paths.push_back(fs::relative(source, folder).replace_extension());
        return paths;
    }
    std::optional<std::string> Template(const std::string& path) const {
        // A made template wins over a written one of the same path; nullopt says that there is
        // neither.
        if (const auto made = made_.find(path); made != made_.end()) return made->second;
        const fs::path file = TemplateFile(path);
        return fs::exists(file) ? std::optional(ReadJson(file)) : std::nullopt;
    }
    fs::path TemplateFile(const std::string& path) const { return content_ / "templates" / (path + ".json"); }

    bool IsThere(std::string_view kind, const std::string& name) const {
        // The form in which there_ is filled, kind first: "sprite UICommonAtlas/ui_panel". Asking
        // isn't without effect: a prize that is asked for counts as given, whatever the answer.
        const std::string asked = fmt::format("{} {}", kind, name);
        if (prizes_.contains(asked)) {
            // Held only for the insert. IsSo may call this method again for "place to sell", and a
            // std::mutex can't be locked twice by one thread.
            const std::lock_guard lock(givenMutex_);
            given_.insert(asked);
        }
        // After a refusal all names pass, and IsSo isn't even asked. The kinds without a table are
        // accepted last.
        return !isAllKnown_ || there_.contains(asked) || IsSo(kind, name) || unknown_.contains(kind);
    }
    // What isn't in any list.
    bool IsSo(std::string_view kind, const std::string& name) const {
        if (kind == "window") return windows_->IsWindow(name);
        if (kind == "node") return windows_->HasNode(name);
        if (kind == "method") return windows_->HasMethod(name);
        if (Colour colour; kind == "colour") return ReadColour(name, colour);
        if (kind == "sprite") {  // Some columns say "UITileAtlas,panel" or "UITileAtlas#panel".
            // "UITileAtlas,panel" is looked up as "sprite UITileAtlas/panel". A name written with
            // "/" was already found in there_, if it exists.
            const std::size_t middle = name.find_first_of(",#");
            return middle != name.npos && there_.contains(fmt::format("sprite {}/{}", name.substr(0, middle),
                                                                      name.substr(middle + 1)));
        }
        if (kind == "address") return name.starts_with("https://") || name.starts_with("market://");
        if (kind == "tile") {  // Of a level: "10001/2002". The taps that win it name all of them.
            const std::vector<std::string> parts = ReadParts(name, '/');
            const auto isIt = [&](int tile) { return std::to_string(tile) == parts[1]; };
            return std::ranges::any_of(LevelSources{.folder = content_ / "levels"}.Taps(ReadNumber(parts[0])),
                                       isIt);
        }
        if (kind == "scene")
            return std::ranges::any_of(stories_, [&](const auto& story) { return story.second.Has(name); });
        if (kind == "placement") return std::ranges::count(ConstDefine::Placements, name) > 0;
        // The map is sorted by number and then resource, so the first entry is the lowest number.
        // Without rooms any number passes.
        if (kind == "first piece for coins")
            return rooms_.empty() || std::stoi(name) >= rooms_.begin()->second->CheapestStart();
        // Its room's resource, and the place.
        if (kind == "place to sell")
            return std::ranges::any_of(rooms_, [&](const auto& room) {
                // The slash keeps resource 1 from matching "12/shelf". For a room 3 with resource
                // 12 that name asks for "place to win 3/shelf".
                const std::string resource = std::to_string(room.second->Resource()) + "/";
                return name.starts_with(resource) &&
                       IsThere("place to win",
                               fmt::format("{}/{}", room.second->Number(), name.substr(resource.size())));
            });
        return false;
    }

    // Declared ahead of the records, which are built from these paths; members are initialized in
    // this order.
    const fs::path content_, assets_, pack_;
    const std::string components_;
    // Tasks call Keep and Add on record_ side by side, whereas packRecord_ is used only by Do.
    Record record_, packRecord_;
    std::set<std::string> atlases_;
    std::map<int, std::shared_ptr<const TileSet>> tiles_;
    using Look = std::pair<int, int>;  // A room's number, and its resource.
    // Filled while reading and ordered by number first, which "first piece for coins" relies on.
    std::map<Look, std::shared_ptr<const Room>> rooms_;
    std::map<std::string, Look> roomNames_;
    std::map<Look, Story> stories_;
    std::map<std::string, std::string> made_;  // Templates that nobody wrote, by path.
    std::optional<Windows> windows_;
    // Shared by tasks that draw at the same time, so it has to stand use from several threads.
    PictureSet things_;
    std::set<std::string> there_;  // What others may name: "sprite UICommonAtlas/ui_panel", "sound ...".
    // Until a source is refused: what it holds isn't missing where others name it.
    bool isAllKnown_ = true;
    // The transparent std::less<> lets contains take the string_view of a kind without a copy.
    std::set<std::string, std::less<>> unknown_;  // Kinds of what they may name, of which nobody knows any.
    // What others have to name, since the player only gets it from them, with its file and place.
    std::map<std::string, std::pair<fs::path, std::string>> prizes_;
    // Mutable, like its mutex, because IsThere is const and yet notes who was asked for.
    mutable std::set<std::string> given_;  // Those that somebody has named.
    mutable std::mutex givenMutex_;
    // Filled while reading; a task must not add another one, for the vector is being walked by
    // then.
    std::vector<std::function<void()>> tasks_;
};

}  // namespace

// An empty server means that nothing is published. The folder is checked before a Run is built,
// whose constructor already reads a file and sets up the records.
void Pack(const fs::path& content, const fs::path& pack, const fs::path& components, const fs::path& server) {
    if (!fs::is_directory(content)) throw Refused(content, "", "there is no such folder");
    Run(content, pack, components).Do(server);
}

}  // namespace packer
