// What lies over the rooms, or would if the game had a use for it.

#include <memory>
#include <vector>

#include "activity/tasks/spare/UITaskItem.h"
#include "debug/exhibits/Exhibit.h"
#include "deco/decorating/spare/UIBubbleIcon.h"
#include "deco/guide/GuideMask.h"
#include "engine/objects/Template.h"
#include "engine/time/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/UIRect.h"
#include "storage/resources/ResourceId.h"
#include "ui/Global.h"

namespace {

// The height is half of a place's 170 units, counted down from its upper edge.
constexpr Vec2 middle{0, -85};  // Of a place.

const Exhibit task{"Daily task", [](SceneObject& place) -> Exhibit::Tapped {
                       constexpr int goal = 3;
                       SceneObject* row = Templates::Create("Parts/DailyTaskItem", &place);
                       row->SetScale(0.56f);
                       Global::SetLocal(*row);
                       // Shared, because `show` is copied into the tap and both have to work on
                       // the same row.
                       const auto item = std::make_shared<UITaskItem>(row);
                       const auto show = [item](int progress) {
                           item->Show("Win three levels", progress, goal,
                                      {{ResourceId::Coin, 100}, {ResourceId::Diamond, 2}});
                       };
                       show(0);
                       // With a goal of 3 the taps show 1, 2, 3 and then 0 again. The remainder is
                       // taken by goal + 1, or the finished task would never be seen.
                       return
                           [show, progress = 0]() mutable { show(progress = (progress + 1) % (goal + 1)); };
                   }};

// Bubbles lie on an icon that stays, and make room for it.
const Exhibit bubbles{"Bubbles around an icon", [](SceneObject& place) -> Exhibit::Tapped {
                          std::vector<Ref<SceneObject>> all;
                          for (int i = 0; i < 3; ++i)
                              all.push_back(Templates::Create("Debug/Bubble", &place));
                          // The first one is the icon, number 0 below; its colour tells it from
                          // the bubbles.
                          all.front()->Get<Image>()->colour = Colour::Hex(0xF8B02E);
                          return [all] {
                              // `nodes` only borrows from `icons`, which therefore has to live for
                              // as long as the simulation reads them.
                              std::vector<std::unique_ptr<UIBubbleIcon>> icons;
                              std::vector<const IFDGNode*> nodes;
                              struct Bubble : UIBubbleIcon {
                                  using UIBubbleIcon::UIBubbleIcon;
                                  // This lets a bubble be moved. Number 0 is made as a plain
                                  // UIBubbleIcon and keeps the answer of that class.
                                  bool IsPin() const override { return false; }
                              };
                              for (int i = 0; i < int(all.size()); ++i) {
                                  // Each tap puts them back to (0, -85), (8, -81) and (16, -85):
                                  // almost on top of each other, but no two on the same spot.
                                  all[i]->SetLocalPosition(middle + Vec2{float(i) * 8, float(i % 2) * 4});
                                  icons.push_back(i == 0 ? std::make_unique<UIBubbleIcon>(i, *all[i])
                                                         : std::make_unique<Bubble>(i, *all[i]));
                                  nodes.push_back(icons.back().get());
                              }
                              // The numbers that come back are those given to the icons above, so
                              // they fit as indices into `all`. The bubbles then take a second to
                              // glide to their new places.
                              BubbleFDG().StartSimulatePos(
                                  nodes, [&](int id, Vec2 to) { Tween::MoveLocal(*all[id], to, 1); });
                          };
                      }};

// The sheet has its hole at a picture, then at a point, then it can't be seen.
const Exhibit mask{"Sheet with a hole", [](SceneObject& place) -> Exhibit::Tapped {
                       const Ref<SceneObject> picture = Templates::Create("Debug/Bubble", &place);
                       picture->SetLocalPosition(middle + Vec2{-80, 0});
                       SceneObject& room = SceneObject::Make("Room", &place);
                       // The sheet lies in a room 16 units narrower and lower than the place,
                       // which keeps it from being laid out over the whole window.
                       room.Add<UIRect>().SetSize({284, 154});
                       room.Rectangle()->SetAnchored({0, 0});
                       const Ref<GuideMask> sheet =
                           Templates::Create("Prefabs/UI/Story/GuideMask", &room)->Get<GuideMask>();
                       // Shared by all copies of `next`, as one of them is called here and another
                       // goes into the sheet's event.
                       const auto step = std::make_shared<int>(0);
                       const auto next = [=] {
                           // This is called at each step, even when the picture is the target
                           // right after, because it also sets the last argument anew. At steps 0,
                           // 1 and 2 that is false, false and true, and at step 3 it is false
                           // again before the hole goes back to the picture.
                           sheet->ChangeTarget({60, 0}, 40, 8, *step % 3 == 2);
                           if (*step % 3 == 0) sheet->ChangeTarget(*picture->Get<Image>());
                           ++*step;
                       };
                       // The first hole is there before anybody has tapped.
                       next();
                       sheet->OnTouchMaskEvent = [next](bool) { next(); };
                       // The sheet takes the touches itself and moves on through its event, so the
                       // place gets no tap of its own.
                       return {};
                   }};

}  // namespace
