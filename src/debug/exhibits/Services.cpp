// What services for phones bring with them, and a bubble with rewards.

#include "activity/spare/TipRewardController.h"
#include "debug/exhibits/Exhibit.h"
#include "engine/objects/Template.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

const Exhibit haptics{"Haptics", [](SceneObject& place) -> Exhibit::Tapped {
                          Templates::Create("Debug/HapticsDemo", &place);
                          return {};
                      }};

const Exhibit rewards{"Rewards in a bubble", [](SceneObject& place) -> Exhibit::Tapped {
                          return [place = Ref(&place)] {
                              auto* tip = dynamic_cast<TipRewardController*>(
                                  UIManager::Instance().OpenWindow(UINameConst::TipReward));
                              if (tip) tip->ShowTipMsg("201,100#302,1800", *place);
                          };
                      }};

}  // namespace
