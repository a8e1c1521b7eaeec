#pragma once

#include <string>
#include <vector>

#include "config/localization/formats/TextKey.h"
#include "engine/data/Fields.h"
#include "home/formats/RoomRows.h"

class TableCheck;

// A chest that a won level can bring.
struct LevelChestJson {
    int id = 0;
    int type = 0;            // LevelChestType.
    std::string resourceID;  // "201,101": resources, or pieces of furniture by their names.
    std::string amount;      // "100#5,10": one amount for each, or a range.
    int fallback = 0;        // The chest in its place, when its furniture is of no use; 0: none.
    PackName<"sprite", "UITileAtlas/"> pic;
    int chestRoom = 0;  // Where its furniture stands.
    FIELDS(LevelChestJson, id, type, resourceID, amount, fallback, pic, chestRoom)
};

// Which chest the player can win after so many levels.
struct LevelCount2ChestJson {
    int levelCount = 0;    // 1 is the first level.
    int levelChestID = 0;  // 0: none.
    FIELDS(LevelCount2ChestJson, levelCount, levelChestID)
};

// A set of faces for the tiles.
struct TileDataJson {
    int id = 0;
    int type = 0;
    std::string styleID;  // Its atlas.
    std::string iconID, picID, backgroudID;
    int skinID = 0;  // The looks of the levels that come with it; 0: none.
    std::string spinPreview;
    FIELDS(TileDataJson, id, type, styleID, iconID, picID, backgroudID, skinID, spinPreview)
};

// How levels look around the tiles: pictures, colours and texts.
struct SkinDataJson {
    int id = 0;
    OrNone<PackName<"sprite", "Match3/">> bar_img, back_img, bg_img;
    OrNone<PackName<"sprite", "UITileAtlas/">> tile_icon, logo, item_bg;
    OrNone<PackName<"template", "GamePrefabs/MatchBg/">> spineBG;
    OrNone<PackName<"sprite">> ui_bg, ui_bg1, ui_bg2, pause_img;             // "UITileAtlas,panel"
    OrNone<PackName<"colour", "#">> uilevelinfo_text, texthint, closeColor;  // "8A5A2B"
    FIELDS(SkinDataJson, id, bar_img, back_img, ui_bg, ui_bg1, ui_bg2, uilevelinfo_text, texthint, pause_img,
           bg_img, spineBG, tile_icon, closeColor, logo, item_bg)
};

enum class TileEffectType { CrashEffect = 0, TailEffect = 1, ClickEffect = 2 };

// What tiles leave behind when they vanish, fly or are tapped.
struct TileEffectDataJson {
    int id = 0;
    int type = 0;  // TileEffectType.
    PackName<"template", "Prefabs/UI/Effect/"> res, preview_res;
    CommonSprite icon;
    TextKey name;
    FIELDS(TileEffectDataJson, id, type, res, icon, preview_res, name)

    // The template of an effect.
    static std::string FullEffectPath(const std::string& name) { return "Prefabs/UI/Effect/" + name; }
};

// "Configs/Home/homedata": without a chapter, a room and faces for the tiles there is no game.
struct HomeTable {
    std::vector<WorldDataJson> world;
    std::vector<RoomDataJson> room;
    std::vector<TableRoom_Node> room_node;
    std::vector<TableRoom_ItemType> room_itemtype;
    std::vector<RoomRewardJson> room_reward;
    std::vector<LevelChestJson> levelchest;
    std::vector<LevelCount2ChestJson> levelcount2chest;
    std::vector<TileDataJson> tile;
    std::vector<SkinDataJson> skin;
    std::vector<NodePriceJson> nodeprice;
    std::vector<TileEffectDataJson> tileeffect;
    FIELDS(HomeTable, world, room, room_node, room_itemtype, room_reward, levelchest, levelcount2chest, tile,
           skin, nodeprice, tileeffect)

    void Check(TableCheck& check);

protected:
    void CheckRows(TableCheck& check);
    void CheckChests(TableCheck& check);
};

// "Configs/Home/homedata_old", for players who still have the old rooms. It may be empty.
struct OldHomeTable : HomeTable {
    static std::string Path();
    void Check(TableCheck& check) { CheckRows(check); }
};
