#pragma once

#include <string>
#include <vector>

#include "framework/SubSystem.h"
#include "protocol/BiEventNames.h"
#include "storage/resources/ResourceId.h"

struct ItemData;
struct LevelChestData;
struct Sprite;

// What the player owns, by the number of the resource: rewards, prices and windows all go through here, and
// each resource is kept where it belongs. Whatever is added or consumed is reported to analytics, with a
// reason and up to four texts that say more.
//
// A price and what it buys change within one call, or a killed game could keep one without the other.
class UserData : public GlobalSystem<UserData> {
public:
    using Reason = BiEventRovanti::ItemChangeReason;
    enum ResourceSubType { Small, Big, Extra };

    int GetRes(ResourceId id) const;
    // Writes an amount without reporting it.
    void SetRes(ResourceId id, int count);

    void AddRes(ResourceId id, int count, Reason r, const std::string& data1 = {},
                const std::string& data2 = {}, const std::string& data3 = {}, const std::string& data4 = {});
    void AddRes(const ItemData& item, Reason r, const std::string& data1 = {}, const std::string& data2 = {},
                const std::string& data3 = {}, const std::string& data4 = {});
    void AddRes(const std::vector<ItemData>& items, Reason r, const std::string& data1 = {},
                const std::string& data2 = {}, const std::string& data3 = {}, const std::string& data4 = {});

    // Ask first whether the player can afford it: from one who can't, all that he has is taken.
    void CosumeRes(ResourceId id, int count, Reason r, const std::string& data1 = {},
                   const std::string& data2 = {}, const std::string& data3 = {},
                   const std::string& data4 = {});
    void CosumeRes(const ItemData& item, Reason r, const std::string& data1 = {},
                   const std::string& data2 = {}, const std::string& data3 = {},
                   const std::string& data4 = {});
    bool CanAford(ResourceId id, int count) const { return GetRes(id) >= count; }
    bool CanAford(const ItemData& item) const;

    // ---- How windows show a resource ----

    // None, with an error line, when there is no picture.
    static const Sprite* GetResourceIcon(int id, ResourceSubType type = Small);
    static const Sprite* GetResourceIcon(ResourceId id, ResourceSubType type = Small) {
        return GetResourceIcon(int(id), type);
    }
    static std::string GetResourceName(ResourceId id);
    static std::string GetResourceDesc(ResourceId id);
    // An amount in a list of rewards: "250", or a time such as "2 h".
    static std::string ParseRewardNumText(int id, int num);
    static std::string ParseRewardNumText(ResourceId id, int num) { return ParseRewardNumText(int(id), num); }

    // ---- Furniture that is won. Each piece comes once ----

    void GainDecoChest(const LevelChestData& chest);
    void AddDecoRewardNode(int nodeId);
    void GainItemChest(const LevelChestData& chest);
    void GiveNodeItemDirectly(const std::string& id, int roomId, Reason r, const std::string& data1 = {},
                              const std::string& data2 = {}, const std::string& data3 = {},
                              const std::string& data4 = {});
    // Marks a room that holds something new, unless the player stands in it.
    void AddNewRoomTag(int roomId);

    // ---- Spare: the game does without these ----

    void CosumeRes(const std::vector<ItemData>& items, Reason r, const std::string& data1 = {},
                   const std::string& data2 = {}, const std::string& data3 = {},
                   const std::string& data4 = {});
    bool CanAford(const std::vector<ItemData>& items) const;
};
