#pragma once

#include <string>
#include <vector>

#include "activity/pass/BattlePassSubSystem.h"
#include "ads/AdSubSystem.h"
#include "home/downloads/ResourceUpdateSubSystem.h"
#include "home/rooms/RoomManager.h"
#include "storage/resources/UserData.h"
#include "support/Global.h"

// A home of two small rooms, without pictures: pieces write down what they are told, "400101_1#a.Choice".
// Room 1 has resource 4001 and the nodes that a test wants. Room 2 opens after it, with the one node 400201.
class SmallHome {
public:
    struct Node {
        int id;
        std::string columns;           // Of its row, beside the usual ones: R"("price": 100)"
        std::string pieces = "old a";  // "old" stood there before; the others can be chosen.
    };
    explicit SmallHome(const std::vector<Node>& nodes);
    ~SmallHome();

    // Puts other nodes in the place of these, and other sections beside them: R"("nodeprice": [])". A file
    // can be missing.
    static void ReadTables(const std::vector<Node>& nodes, const std::string& sections = {},
                           const std::string& missing = {}, const std::string& oldTables = "{}");
    // Changes the files only: nobody has read them yet.
    static void ChangeFiles(const std::vector<Node>& nodes, const std::string& sections = {},
                            const std::string& missing = {}, const std::string& oldTables = "{}");
    static Room& Enter(int room = 1);
    // From now on pieces are on stage: the test has their templates among its files.
    static void UseTemplates();
    // What the player has of a node: "Own 400101_1#a".
    static std::string State(int node);

private:
    Routines routines_;
    Global<BattlePassSubSystem> battlePass_;  // Hears of spent coins.
    Global<UserData> purse_;
    Global<AdSubSystem> ads_;
    Global<ResourceUpdateSubSystem> updates_;
    Global<RoomManager> rooms_;
};
