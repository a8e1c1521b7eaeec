/*
 * Builds the paths by which tables, windows and rooms are asked for, and declares the index that
 * tells which bundle holds a piece of furniture. A path is either fixed text or a fixed folder
 * with a name or number put after it; nothing here opens a file or checks that it exists. PathFile
 * maps texts to ResProp entries, and GlobalData holds one PathFile for the whole program. It
 * starts empty, so a lookup finds nothing until it has been filled.
 */
#pragma once

#include <map>
#include <string>

#include "engine/data/Fields.h"

// Where the game's resources lie, for those who ask for them by path.
class PathManager {
public:
    // Tables.
    static constexpr const char* GlobalDataConfigPath = "Configs/Home/globaldata";
    static constexpr const char* HomeDataConfigPath = "Configs/Home/homedata";
    static constexpr const char* LevelConfigPath = "Configs/Home/leveldata";
    static constexpr const char* StoryDataConfigPath = "Configs/Home/storydata";
    static constexpr const char* GuideDataConfigPath = "Configs/Home/guidedata";
    static constexpr const char* IapDataConfigPath = "Configs/Home/iapdata";
    static constexpr const char* AdDataConfigPath = "Configs/Home/addata";
    static constexpr const char* BattlePassDataConfigPath = "Configs/Home/battlepass";
    static constexpr const char* ActivityDataConfigPath = "ActivityConfig/activitydata";
    static constexpr const char* ConflictConfigPath = "Configs/Toveling/CommonConfig/conflict";
    // "12" gives "Configs/LevelLayout/12". The name is joined as it comes: no extension is added,
    // and an empty one leaves just the folder.
    static std::string Match3LayoutTable(const std::string& layout) {
        return "Configs/LevelLayout/" + layout;
    }

    // Windows and their parts.
    static constexpr const char* uiTemplatePathUnderExport = "Prefabs/UI/";
    static std::string EffectTemplates(const std::string& name) { return "Prefabs/UI/Effect/" + name; }
    static std::string StoryUITemplate(const std::string& name) { return "Prefabs/UI/Story/" + name; }

    // Rooms, by their number.
    static std::string RoomConfig(int room) { return "RoomRes/Configs/Room/Room" + std::to_string(room); }
    // Room 3 is "RoomRes/Prefabs/Room/Room3". The number isn't padded, and the same room's config
    // differs only in the folder.
    static std::string RoomTemplate(int room) { return "RoomRes/Prefabs/Room/Room" + std::to_string(room); }
    static constexpr const char* ROOM_ANIM_PATH = "RoomRes/Animations";
    static constexpr const char* ROOM_EFFECT_PATH = "RoomRes/Prefabs/effect";

    // ---- Spare: the game does without these ----

    static constexpr const char* TovelingTemplatePrefix = "Prefabs/UI/";
    static constexpr const char* ConfigsToveling = "Configs/Toveling";
    static constexpr const char* InviteItemPath = "Prefabs/UI/Common/InviteItem";
    static constexpr const char* FriendHeadPath = "Prefabs/UI/Common/FriendHead";
    static constexpr const char* PropsComponentPath = "Prefabs/UI/Tile/PropsReward";
    static std::string CommonTemplate(const std::string& name) { return "Prefabs/UI/Common/" + name; }
    static std::string HomeTemplates(const std::string& name) { return "Prefabs/UI/Home/" + name; }
    static std::string TileTemplates(const std::string& name) { return "Prefabs/UI/Tile/" + name; }
    static std::string RoomMaterial(int room) { return "RoomRes/Materials/Room" + std::to_string(room); }

    // Furniture whose pictures come in bundles of their own.
    static constexpr const char* dynSubPath = "DynRes";
    // Unlike the paths above, this name carries its extension.
    static constexpr const char* dynPathFile = "pathfile.json";
    static constexpr const char* DummyMaterialBundleName = "dummyMaterial";
};

// Which bundle holds a piece of furniture, and where in it.
struct ResProp {
    std::string BatchName;
    std::string path;
    // The members' names are also the keys in the data, so renaming one here means renaming it
    // there.
    FIELDS(ResProp, BatchName, path)
};

struct PathFile {
    std::map<std::string, ResProp> DicPathFile;
    std::map<std::string, std::string> DicPathFileOther;
    FIELDS(PathFile, DicPathFile, DicPathFileOther)
};

// Inline static members are one copy shared by all files that include this header, so a change
// made anywhere is seen everywhere.
struct GlobalData {
    inline static PathFile g_pathFile;
    inline static bool g_ShowId = false;  // Developers see the numbers of what is on screen.
};
