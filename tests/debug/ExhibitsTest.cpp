#include <gtest/gtest.h>

#include "debug/exhibits/Exhibit.h"
#include "debug/options/DebugOptions.h"
#include "engine/system/Program.h"
#include "engine/ui/Button.h"
#include "support/Gallery.h"
#include "ui/UIManager.h"

namespace {

Routine TapEach() {
    for (const Exhibit* exhibit : Exhibit::All()) {
        DebugOptions::Find("Exhibit")->Use(std::string(exhibit->name));
        co_await Seconds(1);
        const SceneObject* frame = SceneObject::FindActive(exhibit->name);
        EXPECT_TRUE(frame) << exhibit->name;
        if (!frame) continue;
        frame->GetAt<Button>("Place")->Tap();
        co_await Seconds(2);
        Gallery::Take("exhibit " + std::string(exhibit->name));
    }
    Program::PressBack();
    co_await Seconds(1);
    EXPECT_FALSE(UIManager::Instance().GetOpenedWindowByPath("Debug/UIExhibits"));
}

// Each piece is on its page and can be tapped, and none of them has anything to complain about.
TEST(ExhibitPictures, ShowAPieceEach) { Gallery::Visit(Gallery::WayHome, TapEach); }

}  // namespace
