#pragma once

#include <string>
#include <vector>

#include "framework/SubSystem.h"
#include "protocol/BiEventNames.h"
#include "storage/resources/ResData.h"
#include "storage/resources/ResourceId.h"

struct ItemData;
struct LevelChestData;
struct Sprite;

// What the player owns. Whatever he gets comes through Give, and whatever he pays goes through Pay; each
// thing is kept where it belongs. The makers hear of it, with a reason and up to four texts that say more.
//
// A price and what it buys change within one call, or a killed game could keep one without the other.
class UserData : public GlobalSystem<UserData> {
public:
    using Reason = BiEventRovanti::ItemChangeReason;
    enum ResourceSubType { Small, Big, Extra };

    // ---- Giving: UserData.Give.cpp ----

    // Why he gets something.
    struct Cause {
        Reason reason{};
        std::string data1{}, data2{}, data3{}, data4{};
        int chest = -1;        // The one that it lay in.
        bool isPaid = false;   // With money: nothing of it may be lost.
        bool isPlayed = true;  // It is his own doing, and not the beginning of his game: see NotePlay.
    };

    // Gives whatever it is, and answers what he has really got, which is what windows show. Tiles go to their
    // set, or to a later one of its kind, as many as fit, and become diamonds where there is no room for any.
    // What comes once, and is his already, doesn't come again. There is no wait, callback or window in here,
    // so the caller's mark or note is saved together with it.
    std::vector<ResData> Give(const std::vector<ResData>& goods, const Cause& cause);
    // Opens the chest of a won level. Its places open when their other conditions hold.
    std::vector<ResData> Give(const LevelChestData& chest);

    // ---- Paying ----

    // False, and nothing changes, when he has less. Whatever else may refuse comes before. Less than one is
    // free.
    bool Pay(ResourceId id, int price, Reason r, const std::string& data1 = {}, const std::string& data2 = {},
             const std::string& data3 = {}, const std::string& data4 = {});
    bool CanAford(ResourceId id, int count) const { return GetRes(id) >= count; }
    bool CanAford(const ItemData& item) const;

    // ---- What is counted ----

    int GetRes(ResourceId id) const;
    // Writes an amount without reporting it.
    void SetRes(ResourceId id, int count);

    // For Give, which knows what isn't counted as well.
    void AddRes(ResourceId id, int count, Reason r, const std::string& data1 = {},
                const std::string& data2 = {}, const std::string& data3 = {}, const std::string& data4 = {});
    // For Pay, which asks first whether he can afford it: from one who can't, all that he has is taken.
    void CosumeRes(ResourceId id, int count, Reason r, const std::string& data1 = {},
                   const std::string& data2 = {}, const std::string& data3 = {},
                   const std::string& data4 = {});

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

    void AddRes(const ItemData& item, Reason r, const std::string& data1 = {}, const std::string& data2 = {},
                const std::string& data3 = {}, const std::string& data4 = {});
    void AddRes(const std::vector<ItemData>& items, Reason r, const std::string& data1 = {},
                const std::string& data2 = {}, const std::string& data3 = {}, const std::string& data4 = {});
    void CosumeRes(const ItemData& item, Reason r, const std::string& data1 = {},
                   const std::string& data2 = {}, const std::string& data3 = {},
                   const std::string& data4 = {});
    void CosumeRes(const std::vector<ItemData>& items, Reason r, const std::string& data1 = {},
                   const std::string& data2 = {}, const std::string& data3 = {},
                   const std::string& data4 = {});
    bool CanAford(const std::vector<ItemData>& items) const;
};
