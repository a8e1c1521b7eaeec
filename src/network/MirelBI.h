#pragma once

#include <cstdint>
#include <deque>
#include <string>

#include "protocol/BiEventNames.h"

struct LevelResultVO;

// Tells the analytics server what the player does: how far he comes, what he wins and spends, how his levels
// end, how he furnishes. Each report carries what he owns at that moment. Nobody who reports something is
// ever disturbed by it.
class MirelBI {
public:
    // What the four texts say depends on the event.
    static void SendGameEvent(BiEventRovanti::GameEventType gt, const std::string& data1 = {},
                              const std::string& data2 = {}, const std::string& data3 = {},
                              const std::string& data4 = {});
    // A step of the player's first days: told once, however often he takes it.
    static void SendFunnelGameEvent(BiEventRovanti::GameEventType gt);
    // A resource was won, bought or spent, and this is what is left of it. Some resources are never reported.
    static void ItemChangeBI(int id, std::int64_t cur_num, std::int64_t change_num,
                             BiEventRovanti::ItemChangeReason r, const std::string& data1 = {},
                             const std::string& data2 = {}, const std::string& data3 = {},
                             const std::string& data4 = {});
    // What is kept of each of these, also where there is no server.
    struct ItemChange {
        std::int64_t at = 0;  // By Clock::WallTime.
        std::int64_t left = 0, change = 0;
        std::string item, reason, data;
    };
    static void SendLevelInfo(const LevelResultVO& ret);
    // The furniture chosen for a place in a room: the first there, or a change.
    static void SendDecorBI(int room_id, int enter_count, int node_id, const std::string& select_item,
                            bool first_select);
    // Tells outside services of a milestone, such as "GAME_EVENT_PASS_LV10".
    static void DoThirdPartyEvt(const std::string& evt);

    // ---- Spare: the game does without these ----

    // The server's name for a resource, "ITEM_COIN"; empty, and an error line, for those that it has none
    // for.
    static std::string ItemID2BIString(int id);
    // The last changes, oldest first: for whoever wonders where the coins went.
    static const std::deque<ItemChange>& LastItemChanges() { return ItemChanges(); }

private:
    static BiEventRovanti::Item ItemID2BIItem(int id);
    static std::deque<ItemChange>& ItemChanges();
};
