/*
 * Sets the tip's text, then runs a single fade sequence whose end gives the object back to its
 * pool.
 */
#include "ui/widgets/spare/UITextTipsController.h"

#include "config/localization/LocalizeRichText.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "tilegame/GameApp.h"

namespace {

REGISTER_COMPONENT(UITextTipsController);

}  // namespace

void UITextTipsController::TipMsg(const std::string& content) {
    if (SceneObject* text = Owner().Find("TipsText"))
        text->GetOrAdd<LocalizeRichText>().SetText(content, true);
    Owner().GetOrAdd<CanvasGroup>().alpha = 0;
    // An earlier fade that still ran would recycle the object while the new text is being shown.
    fading_.Kill();
    TweenSequence fade;
    fade.Append(Tween::Fade(Owner(), 1, 0.8f)).Wait(2).Append(Tween::Fade(Owner(), 0, 1));
    fade.SetTarget(this);
    fade.OnComplete([this] { GameApp::Current->ObjectPoolMgr().RecycleSceneObject(&Owner()); });
    fading_ = fade;
}
