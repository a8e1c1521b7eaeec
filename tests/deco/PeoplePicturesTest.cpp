/*
 * Puts five figures side by side on a plain wall and takes one picture for each pose, named after
 * the pose. The poses come from the first figure's animator and are played on all five, so a pose
 * that only another figure has isn't shown.
 */
#include <gtest/gtest.h>

#include "engine/draw/Figure.h"
#include "engine/time/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/UIRect.h"
#include "support/Gallery.h"
#include "ui/UIRoot.h"
#include "util/CommonUtils.h"

namespace {

// Everybody in each pose, side by side: one picture a pose.
Routine ShowEverybody() {
    constexpr const char* people[] = {"companion", "neighbour", "lady", "child", "dog"};
    SceneObject& wall = SceneObject::Make("Wall", UIRoot::Instance().mRoot.Get());
    wall.Add<UIRect>().SetSize({3000, 3000});
    wall.Add<Image>().colour = Colour::Hex(0xB9DCCF);
    std::vector<Figure*> figures;
    for (int i = 0; i < 5; ++i) {
        SceneObject& place = SceneObject::Make("Place", &wall);
        // The third place is the middle: x runs -536, -268, 0, 268, 536.
        place.SetLocalPosition({float(i - 2) * 268, -290});
        place.SetScale(0.9f);
        figures.push_back(CommonUtils::LoadSpineData(people[i], "idle", place, false));
        // One figure that can't be loaded ends the routine before the first picture, since the
        // loop below uses every pointer.
        if (!figures.back()) co_return;
    }
    for (const auto& [pose, state] : figures.front()->Owner().Get<Animator>()->states) {
        for (Figure* figure : figures) figure->Play(pose);
        co_await Seconds(0.4f);
        Gallery::Take("people " + pose);
    }
}

TEST(PeoplePictures, AreTaken) { Gallery::Visit("tap AgreeButton\nwait 90\n", ShowEverybody); }

}  // namespace
