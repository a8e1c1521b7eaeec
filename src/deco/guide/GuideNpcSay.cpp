#include "deco/guide/GuideNpcSay.h"

#include "engine/draw/Figure.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/UIRect.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_COMPONENT(GuideNpcSay);

constexpr int companion = 1;
constexpr float squarish = 0.75f;  // There is less room in such a window.

}  // namespace

void GuideNpcSay::NpcSay(const std::string& textKey, Vec2 place, bool showNext, int npcType) {
    m_DialogText->SetTerm(textKey);
    Owner().Rectangle()->SetAnchored(place);
    Owner().SetScale(CommonUtils::IsLE_16_10() ? squarish : 1);
    CommonUtils::SetVisible(Owner().Find("UIGuideNPC/ButtonNext"), showNext);
    const char* who = npcType == 2 ? "NPCAvaterSummer" : "NPCAvater";
    for (const auto& portrait : Owner().Find("UIGuideNPC/BgImage")->Children())
        portrait->SetActive(portrait->name == who);
    Owner().SetActive(true);

    SceneObject& portrait = *Owner().Find("UIGuideNPC/BgImage/NPCAvater");
    if (portrait.ChildCount() == 0)
        CommonUtils::CreateSpineNpcAt(portrait, companion, "talk", false);
    else
        portrait.Child(0).Get<Figure>()->Play("talk");
}
