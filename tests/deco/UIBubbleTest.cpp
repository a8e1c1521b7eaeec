#include "deco/decorating/UIBubble.h"

#include <gtest/gtest.h>

#include "home/formats/RoomRows.h"

namespace {

// The rim says how a place is paid for. The first condition that says anything about that counts.
TEST(UIBubble, ItsRimTellsTheKindOfPayment) {
    struct Case {
        std::optional<std::vector<int>> conditions;
        int hostID;
        const char* rim;
    };
    for (const auto& [conditions, hostID, rim] : std::vector<Case>{
             {{}, 0, ""},
             {{{}}, 3, ""},
             {{{400101}}, 0, ""},
             {{{-6, -2}}, 0, "Special2"},
             {{{5, -2}}, 0, "Special"},
             {{{-1}}, 0, "Special"},
             {{{5, -2}}, 3, "Christmas_enter"},
             {{{-7}}, 0, "ThanksGiving2"},
         }) {
        TableRoom_Node node;
        node.node_Constraint = conditions;
        node.hostID = hostID;
        EXPECT_EQ(UIBubble::GetIconBGName(node, false), std::string("ui_home_main_bg_buildTouchPoint") + rim);
    }
}

}  // namespace
