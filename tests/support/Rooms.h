#pragma once

#include <map>
#include <string>
#include <vector>

#include "activity/pass/BattlePassSubSystem.h"
#include "ads/AdSubSystem.h"
#include "framework/RoutineManager.h"
#include "home/downloads/ResourceUpdateSubSystem.h"
#include "home/rooms/RoomManager.h"
#include "storage/resources/UserData.h"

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
    // From now on pieces are on stage: their templates are among the files of these tables.
    static void UseTemplates(std::map<std::string, std::string> files);
    // What the player has of a node: "Own 400101_1#a".
    static std::string State(int node);

private:
    RoutineManager routines_;
    BattlePassSubSystem battlePass_;  // Hears of spent coins.
    UserData purse_;
    AdSubSystem ads_;
    ResourceUpdateSubSystem updates_;
    RoomManager rooms_;
};
