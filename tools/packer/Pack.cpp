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
#include "Lessons.h"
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
#include "Texts.h"
#include "TileSet.h"
#include "Wins.h"
#include "ads/formats/AdFaults.h"
#include "ads/formats/AdTable.h"
#include "config/tables/formats/GlobalTable.h"
#include "config/tables/formats/TableReader.h"
#include "deco/film/formats/CGSubtitleParser.h"
#include "deco/guide/formats/GuideTable.h"
#include "deco/story/formats/StoryTable.h"
#include "engine/data/Json.h"
#include "engine/draw/Label.h"
#include "engine/objects/TemplateCheck.h"
#include "home/formats/HomeTable.h"
#include "shop/formats/IapTable.h"
#include "storage/resources/ResourceId.h"
#include "tilegame/progression/formats/LayoutPicture.h"
#include "tilegame/progression/formats/LevelFaults.h"
#include "tilegame/progression/formats/LevelTable.h"
#include "util/PathManager.h"

namespace fs = std::filesystem;

namespace packer {

namespace {

// One run of the packer: what is to be done for each kind of source, then all of it at once. The finished
// assets stay in a folder beside the pack; from there they go into its bundles.
class Run {
public:
    Run(const fs::path& content, const fs::path& pack, const fs::path& components)
        : content_(content),
          assets_(pack.string() + ".assets"),
          pack_(pack),
          components_(ReadFile(components)),
          record_(assets_),
          packRecord_(pack) {}

    void Do(const fs::path& server) {
        const std::string stamp = Stamp();
        if (record_.IsCurrent(stamp) && packRecord_.IsCurrent(stamp) && server.empty()) return;
        MakeAssets(stamp);
        Bundles bundles(content_ / "bundles.json", assets_, record_.Files());
        packRecord_.Open();
        bundles.WriteBundles(pack_, packRecord_);
        bundles.WriteBuiltIn(pack_, packRecord_);
        packRecord_.Close(stamp);
        if (server.empty()) return;
        bundles.Publish(pack_, server);
        for (const fs::path& source : FilesBelow(content_ / "share", ".svg"))
            DrawWhole(source, server / "share" / source.filename().replace_extension(".png"));
    }

private:
    // A picture that is no sprite: what the game's server speaks of, and the window's icon.
    void DrawWhole(const fs::path& source, const fs::path& target) {
        const Drawing drawing(source.parent_path(), source.filename(), things_);
        Picture picture(int(drawing.Width()), int(drawing.Height()));
        drawing.DrawOn(picture, 1);
        WriteFile(target, picture.ToPng());
    }

    void MakeAssets(const std::string& stamp) {
        record_.Open();
        Copy("templates", "", ".template.json");
        for (const fs::path& source : FilesBelow(content_ / "templates", ".json"))
            there_.insert("template " +
                          fs::relative(source, content_ / "templates").replace_extension().string());
        Copy("settings", "Settings", ".json");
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
        bool isAllKnown = Try([&] { ReadStyles(); });
        for (const fs::path& source : FilesBelow(content_ / "tiles", ".json"))
            isAllKnown &= Try([&] { MakeTiles(source); });
        for (const fs::path& source : FilesBelow(content_ / "rooms", ".json"))
            isAllKnown &= Try([&] { Furnish(source); });
        for (const fs::path& source : FilesBelow(content_ / "atlases", ".json"))
            isAllKnown &= Try([&] { Draw(source); });
        if (fs::exists(content_ / "people.json"))
            isAllKnown &= Try([&] { MoveIn(content_ / "people.json"); });
        if (isAllKnown) tasks_.push_back([this] { CheckAllTemplates(); });
        for (const fs::path& source : FilesBelow(content_ / "story", ".json")) Try([&] { Tell(source); });
        isAllKnown &= Try([&] { KnowPresents(); });
        isAllKnown &= Try([&] { KnowProducts(); });
        isAllKnown &= Try([&] { KnowPlayers(); });
        for (const fs::path& source : FilesBelow(content_ / "tables", ".json")) PackTable(source, isAllKnown);
        try {
            InParallel(tasks_.size(), [&](std::size_t i) { tasks_[i](); });
            CheckPrizes();
        } catch (const Refused&) {
            record_.Close("");
            throw;
        }
        record_.Close(stamp);
    }

    // Tells quickly whether anything may have changed: names, sizes and times of all sources.
    std::string Stamp() const {
        std::string all = PACKER_VERSION + components_ + fs::absolute(content_).string();
        for (const fs::path& file : FilesBelow(content_))
            all += fmt::format("\n{} {} {}", file.string(), fs::file_size(file),
                               fs::last_write_time(file).time_since_epoch().count());
        return Digest(all);
    }

    // JSON goes into the pack without its comments.
    void Copy(const fs::path& from, const fs::path& to, const char* ending) {
        for (const fs::path& source : FilesBelow(content_ / from, ".json"))
            CopyFile(source, to / fs::relative(source, content_ / from).replace_extension(ending));
    }
    void CopyFile(const fs::path& source, const fs::path& target) {
        tasks_.push_back([=, this] {
            WriteFile(assets_ / target, source.extension() == ".json" ? ReadJson(source) : ReadFile(source));
            record_.Add(source, "", {target});
        });
    }

    void CopySubtitles(const fs::path& source) {
        const fs::path target = fs::relative(source, content_ / "subtitles").replace_extension(".txt");
        tasks_.push_back([=, this] {
            for (const SubtitleBlock& block : CGSubtitleParser::Load(ReadFile(source)))
                if (!IsThere("text", block.Key()))
                    throw Refused(source, std::to_string(block.Index),
                                  fmt::format("there is no text \"{}\"", block.Key()));
            WriteFile(assets_ / target, ReadFile(source));
            record_.Add(source, "", {target});
        });
    }

    // The game would leave out a faulty row; here the slip is made good instead.
    void PackTable(const fs::path& source, bool isAllKnown) {
        const fs::path path = fs::relative(source, content_ / "tables").replace_extension();
        tasks_.push_back([=, this] {
            std::string table = ReadJson(source);
            if (path == PathManager::HomeDataConfigPath) table = WithChests(WithOwnRows(table));
            if (path == PathManager::LevelConfigPath) table = WithEachWin(table);
            if (path == PathManager::AdDataConfigPath) table = WithEachPlayer(table);
            if (path == PathManager::StoryDataConfigPath) table = WithScenes(source, table);
            Refused refused;
            if (const Tables::FindFaults findFaults = Tables::Find(path))
                for (const std::string& fault :
                     findFaults(table, [&](std::string_view kind, const std::string&name) {
                         return !isAllKnown || kind == "text key" || IsThere(kind, name);
                     }))
                    refused.lines.merge(Refused(source, "", fault).lines);
            if (path == PathManager::HomeDataConfigPath && refused.lines.empty()) CheckChests(source, table);
            if (path == PathManager::GlobalDataConfigPath) CheckFirstPiece(source, table);
            if (path == PathManager::GuideDataConfigPath) CheckLessons(source, table);
            if (path == PathManager::IapDataConfigPath) CheckSales(source, table);
            if (path == PathManager::AdDataConfigPath && refused.lines.empty()) CheckAds(source, table);
            if (!refused.lines.empty()) throw refused;
            WriteFile(assets_ / (path.string() + ".json"), table);
            record_.Add(source, "", {path.string() + ".json"});
        });
    }

    // Play opens with the first piece of furniture, and only playing earns coins: a new player who can't pay
    // for one would be locked out for good.
    void CheckFirstPiece(const fs::path& source, const std::string& text) const {
        const auto global = Json::Read<GlobalTable>(text, {.textIsNumber = true}).global;
        if (rooms_.empty() || global.empty()) return;
        const int price = rooms_.begin()->second->CheapestStart();
        if (global.front().InitCoin < price)
            throw Refused(source, "global",
                          fmt::format("InitCoin: the first piece of furniture costs {} coins", price));
    }

    // What lies in a chest that nobody meets is lost, and a level whose chest is missing has none.
    void CheckChests(const fs::path& source, const std::string& text) const {
        const auto home = Json::Read<HomeTable>(text, {.textIsNumber = true});
        std::set<int> coming, known{0};
        for (const LevelCount2ChestJson& row : home.levelcount2chest) coming.insert(row.levelChestID);
        for (const LevelChestJson& chest : home.levelchest) {
            known.insert(chest.id);
            coming.insert(chest.fallback);
        }
        Refused refused;
        const auto refuse = [&](const std::string& what) {
            refused.lines.merge(Refused(source, "levelchest", what).lines);
        };
        for (const int chest : coming)
            if (!known.contains(chest)) refuse(fmt::format("there is no chest {}", chest));
        for (const int chest : known)
            if (chest && !coming.contains(chest)) refuse(fmt::format("no level brings chest {}", chest));
        if (!refused.lines.empty()) throw refused;
    }

    // A place that has to be given, and a piece that has to be won, need somebody who does so.
    void CheckPrizes() const {
        Refused refused;
        for (const auto& [prize, place] : prizes_)
            if (!given_.contains(prize))
                refused.lines.merge(
                    Refused(place.first, place.second, fmt::format("won: nothing gives this {}", prize))
                        .lines);
        if (!refused.lines.empty()) throw refused;
    }

    std::string WithChests(const std::string& home) const {
        return fs::exists(LevelsFile()) ? WithEachChest(home, ReadJson(LevelsFile())) : home;
    }

    // A lesson that names something in vain would end before anybody has seen it.
    void CheckLessons(const fs::path& source, const std::string& text) const {
        const Lessons lessons(WrittenTemplates(), std::bind_front(&Run::Template, this), components_);
        Refused refused;
        for (const GuideStepJson& step : Json::Read<GuideTable>(text).step)
            if (const std::string fault = lessons.FaultOf(step); !fault.empty())
                refused.lines.merge(Refused(source, fmt::format("step {}", step.id), fault).lines);
        if (!refused.lines.empty()) throw refused;
    }

    // Everything that a player can have, but plain energy: see Present.h.
    void KnowPresents() {
        const fs::path global = TableFile(PathManager::GlobalDataConfigPath);
        if (!fs::exists(global)) return;
        const auto table = Json::Read<GlobalTable>(ReadJson(global), {.textIsNumber = true});
        for (const ResourceDataJson& resource : table.resource.value_or(std::vector<ResourceDataJson>()))
            if (ResourceId(resource.id) != ResourceId::Energy)
                there_.insert(fmt::format("present {}", resource.id));
    }

    void KnowProducts() {
        const fs::path shop = TableFile(PathManager::IapDataConfigPath);
        if (!fs::exists(shop)) return;
        for (const ProductDataJson& product :
             Json::Read<IapTable>(ReadJson(shop), {.textIsNumber = true}).all)
            there_.insert(fmt::format("product {}", product.id));
    }

    void KnowPlayers() {
        const fs::path players = TableFile(PathManager::AdDataConfigPath);
        if (!fs::exists(players)) return;
        for (const ControlDataJson& group :
             Json::Read<AdTable>(WithEachPlayer(ReadJson(players)), {.textIsNumber = true}).control)
            there_.insert(fmt::format("group of players {}", group.platform));
    }

    // A room has to be complete without money.
    void CheckSales(const fs::path& source, const std::string& text) const {
        Refused refused;
        for (const FurnitureShopDataJson& sale :
             Json::Read<IapTable>(text, {.textIsNumber = true}).furnitureshop) {
            const bool isExtra = std::ranges::any_of(rooms_, [&](const auto& room) {
                return room.second->Resource() == sale.room_res_id &&
                       IsThere("place to win", fmt::format("{}/{}", room.second->Number(), sale.node_id));
            });
            if (!isExtra)
                refused.lines.merge(
                    Refused(source, "furnitureshop",
                            fmt::format("node_id: {} is no place of this room that can be won", sale.node_id))
                        .lines);
        }
        if (!refused.lines.empty()) throw refused;
    }

    void CheckAds(const fs::path& source, const std::string& text) const {
        const fs::path levels = LevelsFile(), shop = TableFile(PathManager::IapDataConfigPath);
        const AdTable table = Json::Read<AdTable>(text, {.textIsNumber = true});
        std::vector<std::string> faults;
        if (fs::exists(levels)) faults = AdFaults(table, Json::Read<LevelTable>(ReadJson(levels)));
        HomeTable home;
        for (const auto& [id, tiles] : tiles_) tiles->AddRow(home);
        if (!tiles_.empty()) std::ranges::copy(TileFaults(table, home), std::back_inserter(faults));
        if (fs::exists(shop))
            std::ranges::copy(SaleFaults(table, Json::Read<IapTable>(ReadJson(shop), {.textIsNumber = true})),
                              std::back_inserter(faults));
        Refused refused;
        for (const std::string& fault : faults) refused.lines.merge(Refused(source, "", fault).lines);
        if (!refused.lines.empty()) throw refused;
    }

    void PackTexts() {
        const fs::path folder = content_ / "texts";
        if (!fs::exists(folder)) return;
        const std::vector<Text> texts = ReadTexts(folder);
        for (const Text& text : texts) there_.insert("text " + text.key);
        for (const auto& [table, rows] : MakeLocaleTables(folder, texts))
            tasks_.push_back([=, this] {
                WriteFile(assets_ / (table + ".json"), Json::Write(rows));
                record_.Add(table, "", {table + ".json"});
            });
    }

    // Boards are drawn as text; the game gets the places of their tiles. No level goes out that can't be won.
    void PackLevels() {
        Refused refused;
        std::set<int> layouts;
        for (const fs::path& source : FilesBelow(content_ / "levels", ".layout")) {
            try {
                layouts.insert(PackLevel(source));
            } catch (const std::exception& error) {
                refused.lines.merge(Refused(source, "", error.what()).lines);
            }
        }
        const fs::path table = LevelsFile();
        if (fs::exists(table)) {
            const auto levels = Json::Read<LevelTable>(WithEachWin(ReadJson(table)));
            for (const std::string& fault : LevelFaults(levels, layouts))
                refused.lines.merge(Refused(table, "", fault).lines);
            for (const LevelGroupJson& group : levels.level_group)
                for (std::size_t i = 1; i <= LevelGroupData(group).levels.size(); ++i)
                    there_.insert(fmt::format("level of a group {}/{}", group.id, i));
            std::map<std::size_t, int> rows;
            for (const SimpleLevelsJson& row : levels.simple_levels) {
                const std::size_t length = row.Levels().size();
                there_.insert(fmt::format("row of levels {}/{}", length, ++rows[length]));
            }
        }
        if (!refused.lines.empty()) throw refused;
    }

    fs::path TableFile(const std::string& path) const { return content_ / "tables" / (path + ".json"); }
    fs::path LevelsFile() const { return TableFile(PathManager::LevelConfigPath); }

    // Gives the layout's number.
    int PackLevel(const fs::path& source) {
        const int number = std::stoi(source.stem());
        const std::string layout = Json::Write(ReadLayoutPicture(ReadFile(source)));
        const std::string target = fmt::format("Configs/LevelLayout/{}.json", number);
        tasks_.push_back([=, this] {
            WriteFile(assets_ / target, layout);
            record_.Add(source, "", {target});
        });
        return number;
    }

    void Render(const fs::path& source) {
        const fs::path sound = "Audios" / fs::relative(source, content_ / "notes").replace_extension();
        there_.insert("sound " + sound.string());
        tasks_.push_back([=, this] {
            std::string notes = ReadFile(source);
            for (const fs::path& other : ReadNotes(source).others) notes += ReadFile(other);
            const std::string fingerprint = Digest(PACKER_VERSION + notes);
            if (record_.Keep(source, fingerprint)) return;
            const fs::path target = sound.string() + ".ogg";
            fs::create_directories((assets_ / target).parent_path());
            RenderNotes(source, assets_ / target);
            record_.Add(source, fingerprint, {target});
        });
    }

    // False when it is refused; that is told together with everything else.
    bool Try(const std::function<void()>& read) {
        try {
            read();
            return true;
        } catch (const Refused& refused) {
            tasks_.push_back([=] { throw refused; });
            return false;
        }
    }

    void ReadStyles() {
        const fs::path source = content_ / "styles.json";
        if (!fs::exists(source)) return;
        CopyFile(source, "Settings/Styles.json");
        std::vector<JsonFault> faults;
        const auto styles = Json::Read<std::map<std::string, TextStyle>>(
            ReadJson(source), {.faults = &faults, .unknownIsFault = true});
        for (const auto& [name, style] : styles) there_.insert("style " + name);
        if (!faults.empty()) throw Refused(source, faults[0].place, faults[0].message);

        const fs::path fonts = content_ / "fonts.json";
        if (!fs::exists(fonts)) return;
        std::set<std::string> files;
        for (const auto& [path, text] : MakeFontFiles(fonts, styles)) {
            WriteFile(assets_ / (path + ".json"), text);
            files.insert(path + ".json");
        }
        record_.Add(fonts, "", files);
    }

    void Draw(const fs::path& source) {
        const auto atlas = std::make_shared<Atlas>(content_, source);
        for (const auto& [id, tiles] : tiles_) tiles->AddPictures(*atlas, things_);
        for (const auto& [number, room] : rooms_) room->AddThumbnail(*atlas, things_);
        Draw(source, atlas, fs::relative(source, content_ / "atlases").replace_extension());
    }
    // An atlas that lies in a folder below "atlases" has two forms, each of which becomes a bundle. That of
    // an event comes in one, beside its windows.
    void Draw(const fs::path& source, const std::shared_ptr<const Atlas>& atlas, const fs::path& path) {
        if (!atlases_.insert(atlas->Name()).second)
            throw Refused(source, "", "there is another atlas of this name");
        for (const std::string& sprite : atlas->Sprites())
            there_.insert(fmt::format("sprite {}/{}", atlas->Name(), sprite));
        tasks_.push_back([=, this] {
            const std::string fingerprint = Digest(PACKER_VERSION + atlas->Fingerprint());
            if (record_.Keep(source, fingerprint)) return;
            const bool isEvents = path.begin()->string() == "Activity";
            std::set<std::string> files;
            if (path.has_parent_path() && !isEvents) {
                files = atlas->WriteForms(assets_, "SpriteAtlas" / path, things_);
            } else {
                const fs::path folder = isEvents ? path.parent_path() : "Atlases";
                for (const std::string& file : atlas->Write(assets_ / folder, things_, 1))
                    files.insert(folder / file);
            }
            record_.Add(source, fingerprint, files);
        });
    }

    void MakeTiles(const fs::path& source) {
        const auto tiles = std::make_shared<const TileSet>(content_, source);
        if (!tiles_.emplace(tiles->Id(), tiles).second)
            throw Refused(source, "id", "there is another set of this number");
        there_.insert(fmt::format("set of tiles {}", tiles->Id()));
        Draw(source, std::make_shared<const Atlas>(tiles->Faces()),
             fs::path("Local") / tiles->Faces().Name());
    }
    // Whoever writes their story may name them and their poses.
    void MoveIn(const fs::path& source) {
        const People people(content_, source);
        for (const std::string& name : people.Names()) there_.insert("person " + name);
        for (const std::string& name : people.Poses()) there_.insert("pose " + name);
        Draw(people.Sheet(), people.Parts(), "Local/" + people.Parts()->Name());
        made_ = people.Templates();
        tasks_.push_back([=, this] {
            std::set<std::string> files;
            for (const auto& [path, text] : made_) {
                WriteFile(assets_ / (path + ".template.json"), text);
                files.insert(path + ".template.json");
            }
            record_.Add(source, "", files);
        });
    }

    void Furnish(const fs::path& source) {
        const auto room = std::make_shared<Room>(content_, source);
        for (const auto& [look, other] : rooms_) {
            if (other->Resource() == room->Resource())
                throw Refused(source, "resource", "there is another room of this number");
            if (other->Number() == room->Number() && other->Priority() == room->Priority())
                throw Refused(source, "priority", "there is another look of this room that has the same one");
        }
        const Look look{room->Number(), room->Resource()};
        rooms_.emplace(look, room);
        roomNames_.emplace(source.stem(), look);
        for (const auto& [prize, place] : room->Prizes()) {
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
        const auto room = roomNames_.find(source.stem());
        if (room == roomNames_.end()) throw Refused(source, "", "there is no room of this name");
        stories_.emplace(room->second, Story(source, *rooms_.at(room->second)));
    }

    // The table of the story knows the people; the scenes add what they say. Each room that opens another
    // one has to lead there.
    std::string WithScenes(const fs::path& source, const std::string& text) const {
        auto table = Json::Read<StoryTable>(text);
        Refused refused;
        for (const auto& [number, story] : stories_) {
            try {
                story.AddRows(table, std::bind_front(&Run::IsThere, this));
            } catch (const Refused& scenes) {
                refused.lines.insert(scenes.lines.begin(), scenes.lines.end());
            }
        }
        for (const auto& [look, room] : rooms_)
            if (room->OpenedBy() >= 1 && !LeadsOn(room->OpenedBy()))
                refused.lines.insert(fmt::format("{}: no scene of room {} leads to room {}", source.string(),
                                                 room->OpenedBy(), room->Number()));
        if (!refused.lines.empty()) throw refused;
        return Json::Write(table);
    }

    // Whichever look of the room the player has.
    bool LeadsOn(int number) const {
        const auto leads = [&](const auto& room) {
            const auto story = stories_.find(room.first);
            return room.first.first != number || (story != stories_.end() && story->second.LeadsToRooms());
        };
        const auto isIt = [&](const auto& room) { return room.first.first == number; };
        return std::ranges::any_of(rooms_, isIt) && std::ranges::all_of(rooms_, leads);
    }

    // The tables of the home hold what the levels need from them; rooms and tiles add their own rows.
    std::string WithOwnRows(const std::string& text) const {
        const fs::path story =
            content_ / "tables" / (std::string(PathManager::StoryDataConfigPath) + ".json");
        const auto cast =
            fs::exists(story) ? Json::Read<StoryTable>(ReadJson(story)).npc : decltype(StoryTable::npc)();
        HomeTable added;
        Refused refused;
        for (const auto& [number, room] : rooms_) {
            try {
                room->AddRows(added, cast, std::bind_front(&Run::IsThere, this));
            } catch (const Refused& found) {
                refused.lines.insert(found.lines.begin(), found.lines.end());
            }
        }
        if (!refused.lines.empty()) throw refused;
        for (const auto& [id, tiles] : tiles_) tiles->AddRow(added);
        auto table = nlohmann::ordered_json::parse(text);
        const auto rows = nlohmann::ordered_json::parse(Json::Write(added));
        for (const auto& [section, more] : rows.items())
            if (!more.empty()) table[section] = more;
        return table.dump();
    }

    // Against the components of the whole game, and the sprites that there are.
    void CheckAllTemplates() const {
        std::vector<std::string> paths = WrittenTemplates();
        for (const auto& [path, text] : made_) paths.push_back(path);
        Refused refused;
        for (const TemplateFault& fault : CheckTemplates(paths, std::bind_front(&Run::Template, this),
                                                         components_, std::bind_front(&Run::IsThere, this)))
            refused.lines.merge(Refused(TemplateFile(fault.path), fault.node, fault.message).lines);
        if (!refused.lines.empty()) throw refused;
    }
    std::vector<std::string> WrittenTemplates() const {
        const fs::path folder = content_ / "templates";
        std::vector<std::string> paths;
        for (const fs::path& source : FilesBelow(folder, ".json"))
            paths.push_back(fs::relative(source, folder).replace_extension());
        return paths;
    }
    std::optional<std::string> Template(const std::string& path) const {
        if (const auto made = made_.find(path); made != made_.end()) return made->second;
        const fs::path file = TemplateFile(path);
        return fs::exists(file) ? std::optional(ReadJson(file)) : std::nullopt;
    }
    fs::path TemplateFile(const std::string& path) const { return content_ / "templates" / (path + ".json"); }

    bool IsThere(std::string_view kind, const std::string& name) const {
        const std::string asked = fmt::format("{} {}", kind, name);
        if (prizes_.contains(asked)) {
            const std::lock_guard lock(givenMutex_);
            given_.insert(asked);
        }
        return there_.contains(asked);
    }

    const fs::path content_, assets_, pack_;
    const std::string components_;
    Record record_, packRecord_;
    std::set<std::string> atlases_;
    std::map<int, std::shared_ptr<const TileSet>> tiles_;
    using Look = std::pair<int, int>;  // A room's number, and its resource.
    std::map<Look, std::shared_ptr<const Room>> rooms_;
    std::map<std::string, Look> roomNames_;
    std::map<Look, Story> stories_;
    std::map<std::string, std::string> made_;  // Templates that nobody wrote, by path.
    PictureSet things_;
    std::set<std::string> there_;  // What others may name: "sprite UICommonAtlas/ui_panel", "sound ...".
    // What others have to name, since the player only gets it from them, with its file and place.
    std::map<std::string, std::pair<fs::path, std::string>> prizes_;
    mutable std::set<std::string> given_;  // Those that somebody has named.
    mutable std::mutex givenMutex_;
    std::vector<std::function<void()>> tasks_;
};

}  // namespace

void Pack(const fs::path& content, const fs::path& pack, const fs::path& components, const fs::path& server) {
    if (!fs::is_directory(content)) throw Refused(content, "", "there is no such folder");
    Run(content, pack, components).Do(server);
}

}  // namespace packer
