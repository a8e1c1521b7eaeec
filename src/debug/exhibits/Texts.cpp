// Texts that do more than stand there.

#include "debug/exhibits/Exhibit.h"
#include "engine/draw/Label.h"
#include "engine/objects/Template.h"
#include "tilegame/GameApp.h"
#include "ui/UIManager.h"
#include "ui/popups/spare/UIPublicTextFlyController.h"
#include "ui/widgets/spare/UITextTipsController.h"

namespace {

const Exhibit bent{"Bent text", [](SceneObject& place) -> Exhibit::Tapped {
                       const Ref<SceneObject> text = Templates::Create("Debug/BentText", &place);
                       return [text] {
                           Label& label = *text->Get<Label>();
                           // Changes between 10 and 22 characters, so that the bend has to suit a
                           // short text and a long one. Whatever the template says at first, any
                           // other text becomes "Once more?".
                           label.text = label.text == "Once more?" ? "A text around a circle" : "Once more?";
                       };
                   }};

const Exhibit fading{"Text that fades", [](SceneObject& place) -> Exhibit::Tapped {
                         return [place = Ref(&place)] {
                             auto& pools = GameApp::Current->ObjectPoolMgr();
                             // Each tap takes another text from the pool, so several can fade at
                             // the same time. The exhibit keeps none of them and has nothing to do
                             // with a text after TipMsg.
                             SceneObject* text = pools.SpawnSceneObject("Debug/TipsText");
                             text->SetParent(place.Get(), false);
                             text->Get<UITextTipsController>()->TipMsg("Gone in a moment");
                         };
                     }};

const Exhibit floating{"Text that floats up", [](SceneObject&) -> Exhibit::Tapped {
                           // Nothing is made in the place, which stays empty; the text comes up on
                           // its own. It is given by its key and not in words.
                           return [] { UIPublicTextFlyController::Show("&key.UI_in_developing_text"); };
                       }};

const Exhibit fitted{"Text as large as its place", [](SceneObject& place) -> Exhibit::Tapped {
                         const Ref<SceneObject> text = Templates::Create("Debug/FittedText", &place);
                         // Each tap adds 11 characters and none takes them away, so the text has
                         // to fit ever more into the same place. It is short again when the page
                         // is opened anew.
                         return [text] { text->Get<Label>()->text += " and longer"; };
                     }};

const Exhibit waiting{"A wait of three seconds", [](SceneObject&) -> Exhibit::Tapped {
                          return [] {
                              const Callback<> over = [] {
                                  UIPublicTextFlyController::Show("&key.UI_button_ok");
                              };
                              // The first argument is the three seconds of the title. `over` goes
                              // along with it, so it is up to the window when to call it, and the
                              // text that then floats up shows that it did.
                              UIManager::Instance().OpenWindow("Common/Waiting", {3.0f, 0.5f, over});
                          };
                      }};

}  // namespace
