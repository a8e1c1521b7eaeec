/*
 * Shows a line of speech with one of two portraits. Fit runs on showing and again in every late
 * frame, so the scale follows a window that changes its shape.
 */
#include "deco/guide/GuideNpcSay.h"

#include "engine/draw/Figure.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/UIRect.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_COMPONENT(GuideNpcSay);

// Who speaks, by the number of the person.
constexpr int companion = 1, neighbour = 3;
constexpr int atTheBeach = 2;      // There it is the neighbour.
constexpr float squarish = 0.75f;  // There is less room in such a window.

}  // namespace

void GuideNpcSay::NpcSay(const std::string& textKey, Vec2 place, bool showNext, int npcType) {
    m_DialogText->SetTerm(textKey);
    Owner().Rectangle()->SetAnchored(place);
    CommonUtils::SetVisible(Owner().Find("UIGuideNPC/ButtonNext"), showNext);
    // Type 2 picks the summer portrait and person 3; any other type picks the usual portrait and
    // person 1.
    const bool isSummer = npcType == atTheBeach;
    const SceneObject& portraits = *Owner().Find("UIGuideNPC/BgImage");
    SceneObject& portrait = *portraits.Find(isSummer ? "NPCAvaterSummer" : "NPCAvater");
    for (const auto& other : portraits.Children()) other->SetActive(other.get() == &portrait);
    Owner().SetActive(true);

    // The figure is created at the first use and replayed later. Child 0 is taken to be that
    // figure, so nothing else may stand before it in the portrait.
    if (portrait.ChildCount() == 0)
        CommonUtils::CreateSpineNpcAt(portrait, isSummer ? neighbour : companion, "talk", false);
    else
        portrait.Child(0).Get<Figure>()->Play("talk");
}

void GuideNpcSay::Fit() { Owner().SetScale(CommonUtils::IsLE_16_10() ? squarish : 1); }
