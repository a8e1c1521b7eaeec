/*
 * Builds the list of places from which the inspector goes down into the running game: the stage,
 * open windows, the current room, clocks, saved records, tables and the settings of the local
 * services. Each root pairs a name with a function that makes its row anew when called, and the
 * helpers below gather the parts of those rows in the same way. Two things stay between calls:
 * className, which somebody types, and moments, which Clocks fills again each time.
 */
#include "ads/AdDataConfigManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "debug/inspector/Inspector.h"
#include "debug/inspector/UnixTimestampAttribute.h"
#include "engine/objects/SceneObject.h"
#include "home/formats/RoomRows.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "network/APIManager.h"
#include "standins/LocalAnalytics.h"
#include "standins/LocalMax.h"
#include "standins/LocalSocialNetwork.h"
#include "standins/LocalStore.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "storage/records/StorageTovel.h"
#include "ui/UIRoot.h"
#include "ui/UIWindow.h"
#include "util/Utils.h"

namespace {

// Static, because the row for it is given its address and what is typed has to stay for the next
// search.
std::string className = "MyMain";

// All components of a class, by the name that somebody types above them.
void FindAll(const SceneObject& object, std::vector<InspectorRow>& rows) {
    // The name must match exactly. An object with two components of this name is listed twice, and
    // its children are searched whether or not it matched itself.
    for (const auto& component : object.Components())
        if (component->ClassName() == className) rows.push_back(InspectorRow::Of(component->Owner()));
    for (const auto& child : object.Children()) FindAll(*child, rows);
}
std::vector<InspectorRow> OfClass() {
    std::vector<InspectorRow> rows;
    for (const SceneObject* object : SceneObject::OnStage()) FindAll(*object, rows);
    return rows;
}

std::vector<InspectorRow> Stage() {
    std::vector<InspectorRow> rows;
    for (SceneObject* object : SceneObject::OnStage()) rows.push_back(InspectorRow::Of(*object));
    return rows;
}

// Windows that exist but aren't open are left out.
std::vector<InspectorRow> Windows() {
    std::vector<InspectorRow> rows;
    for (const UIWindow* window : UIRoot::Instance().mRoot->GetAll<UIWindow>())
        if (window->IsWindowOpened()) rows.push_back(InspectorRow::Of(window->Owner()));
    return rows;
}

// The room on screen: what it looks like, and the rows of its places.
std::vector<InspectorRow> ThisRoom() {
    std::vector<InspectorRow> rows;
    const Room* room = RoomManager::Instance().CurrentInRoom();
    // Outside a room the list is simply empty.
    if (!room) return rows;
    if (room->transform()) rows.push_back(InspectorRow::Of(*room->transform()));
    for (const TableRoom_Node* node : room->Data().GetAllNode())
        rows.push_back(InspectorRow::Of(std::to_string(node->id), *node));
    return rows;
}

// What the clocks say, and when this player began.
struct Moments {
    UnixTimestampAttribute now, atTheServer, installed, played;
    FIELDS(Moments, now, atTheServer, installed, played)
} moments;
// The row gets the address of moments, which therefore can't be a local variable. Typing here
// changes only this copy, until the next call fills it again.
InspectorRow Clocks() {
    const auto common = StorageManager::Instance().GetStorage<StorageCommon>();
    // Whole seconds, rounded down: 1999 milliseconds give 1.
    const auto seconds = [](std::uint64_t milliseconds) { return std::int64_t(milliseconds / 1000); };
    moments = {{Utils::TotalSeconds()},
               {seconds(APIManager::Instance().GetServerTime())},
               {seconds(common->InstalledAt)},
               {seconds(common->PlayedAt)}};
    return InspectorRow::Of("Clocks", moments);
}

// A saved record goes to the overload for StorageBase, so a change made below it is saved.
template <class Record>
InspectorRow OfSave() {
    return InspectorRow::Of(*StorageManager::Instance().GetStorage<Record>());
}

const InspectorRoot roots[] = {
    {"Inspector Options", [] { return InspectorRow::Of("Inspector Options", Inspector::options); }},
    {"Input Type",
     [] {
         // The row is that of a plain text, so that typing into it sets className; then it gets
         // the objects found as its parts. OfClass reads className only when the parts are asked
         // for, so they follow the newest name.
         InspectorRow row = InspectorRow::Of("Input Type", className);
         row.parts = OfClass;
         return row;
     }},
    {"RoomManager", [] { return InspectorRow{.name = "RoomManager", .parts = ThisRoom}; }},
    {"UIManager", [] { return InspectorRow{.name = "UIManager", .parts = Windows}; }},
    {"Stage", [] { return InspectorRow{.name = "Stage", .parts = Stage}; }},
    {"Clocks", Clocks},

    {"StorageCommon", OfSave<StorageCommon>},
    {"StorageMain", OfSave<StorageMain>},
    {"StorageTovel", OfSave<StorageTovel>},
    {"StorageM3Game", OfSave<StorageM3Game>},

    {"globaldata",
     [] { return InspectorRow::Of("globaldata", MainDataConfigManager::Instance().GlobalConfig()); }},
    {"addata", [] { return InspectorRow::Of("addata", AdDataConfigManager::Instance().table); }},

    {"LocalStore", [] { return InspectorRow::Of("LocalStore", LocalStore::behaviour); }},
    {"LocalAds", [] { return InspectorRow::Of("LocalAds", LocalMax::behaviour); }},
    {"SignIn", [] { return InspectorRow::Of("SignIn", LocalSocialNetwork::mood); }},
    {"RemoteValues", [] { return InspectorRow::Of("RemoteValues", LocalAnalytics::values); }},
};

}  // namespace
