/*
 * Moves one speaker's half of the story stage: the portrait slides, while name plate, dialogue box
 * and text fade. Reset puts all of them out of sight, SetPerson and SetLine fill them, and
 * ShowPortrait, ShowName and ShowText start the movements without waiting for their end. Each
 * movement first ends the one still running on its part, so that two don't pull at the same
 * object.
 */
#include "deco/story/StorySide.h"

#include "config/localization/LocalizeRichText.h"
#include "engine/draw/Figure.h"
#include "engine/time/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "util/CommonUtils.h"

// What the shade does to a person's colours.
static constexpr Colour Shade{0.63f, 0.59f, 0.67f, 1};

static void Fade(const Ref<SceneObject>& part, bool shown, float seconds) {
    Tween::KillTarget(*part);
    // Switched on before fading in, but switched off only when the fade out is complete, or there
    // would be nothing to see.
    if (shown) part->SetActive(true);
    Tween fade = Tween::Fade(*part, shown ? 1 : 0, seconds);
    if (!shown) fade.OnComplete([part] { CommonUtils::SetVisible(part.Get(), false); });
}

// The name is the prefix of the stage's objects: "Right" leads to RightNPCGroup and to
// DialogGroup/RightDialogGroup/DialogText.
StorySide::StorySide(SceneObject* stage, const std::string& name)
    : UISceneObjectWrapper(stage),
      portrait_(GetItem(name + "NPCGroup")),
      shownAt_(GetItem(name + "NPCTargetPosition")),
      hiddenAt_(GetItem(name + "NPCOriginalPosition")),
      person_(GetItem(name + "NPCGroup/CharacterImage")),
      plate_(GetItem("DialogGroup/" + name + "CharacterNameGroup")),
      box_(GetItem("DialogGroup/" + name + "DialogGroup")),
      text_(GetItem("DialogGroup/" + name + "DialogGroup/DialogText")),
      more_(GetItem("DialogGroup/" + name + "DialogGroup/CornerImage")),
      isMirrored_(name == "Right") {}

void StorySide::Reset() {
    for (const auto& part : {plate_, box_, text_}) {
        Tween::KillTarget(*part);
        part->GetOrAdd<CanvasGroup>().alpha = 0;
        part->SetActive(false);
    }
    more_->SetActive(false);
    Tween::KillTarget(*portrait_);
    portrait_->SetLocalPosition(hiddenAt_->LocalPosition());
    portrait_->SetActive(false);
}

void StorySide::SetPerson(const StoryNpcDataJson& person, const std::string& pose) {
    Figure* known = nullptr;
    for (const auto& figure : person_->Children()) {
        const bool isHe = figure->name == person.spine_name;
        // Figures of other people are switched off and not destroyed, so one that is still there
        // only needs its new pose. Mirroring is passed on only when a figure is loaded.
        figure->SetActive(isHe);
        if (isHe) known = figure->Get<Figure>();
    }
    if (known)
        known->Play(pose);
    else
        CommonUtils::LoadSpineData(person.spine_name, pose, *person_, isMirrored_);

    // The colour follows the person and not the side, although the two pictures are called left
    // and right.
    const bool isTeal = person.gender == 1;
    plate_->GetAt<Image>("BgImage")->sprite =
        isTeal ? "UIStoryAtlas/ui_story_name_left" : "UIStoryAtlas/ui_story_name_right";
    auto& name = *plate_->GetAt<LocalizeRichText>("BgImage/NameText");
    name.SetLook(isTeal ? "Button teal" : "Button coral");
    name.SetTerm(person.nameKey);
}

void StorySide::SetLine(const StoryDataConfig& line) {
    // Only 1 gives the sliced box with its Thread; any other number gives the tiled one without.
    const bool isSaid = line.dialogueBox == 1;
    Image& box = *box_->Get<Image>();
    box.sprite = isSaid ? "UIStoryAtlas/ui_story_dialog01_1" : "UIStoryAtlas/ui_story_dialog02_1";
    box.kind = isSaid ? ImageKind::Sliced : ImageKind::Tiled;
    box_->Find("Thread")->SetActive(isSaid);
    box_->GetAt<Image>("Image")->sprite =
        isSaid ? "UIStoryAtlas/ui_story_dialog01_2" : "UIStoryAtlas/ui_story_dialog02_2";
    text_->Get<LocalizeRichText>()->SetTerm(line.text_key);
}

// Still true while the portrait slides out, since it is switched off at the end of that movement.
bool StorySide::IsOnStage() const { return portrait_->IsActiveSelf(); }

void StorySide::ShowPortrait(bool shown) {
    Tween::KillTarget(*portrait_);
    if (shown) portrait_->SetActive(true);
    Tween move = Tween::MoveLocal(*portrait_, (shown ? shownAt_ : hiddenAt_)->LocalPosition(), PortraitTime);
    if (!shown) move.OnComplete([portrait = portrait_] { CommonUtils::SetVisible(portrait.Get(), false); });
}

void StorySide::ShowName(bool shown) {
    Fade(plate_, shown, NameTime);
    Fade(box_, shown, NameTime);
}

void StorySide::ShowText(bool shown) {
    Fade(text_, shown, TextTime);
    // The corner picture doesn't fade; it changes at once.
    more_->SetActive(shown);
}

void StorySide::Light(bool lit) {
    for (Figure* figure : person_->GetAll<Figure>()) figure->SetColour(lit ? Colour() : Shade);
}
