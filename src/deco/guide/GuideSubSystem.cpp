/*
 * Runs the lessons one step at a time. Init sorts the first steps not yet learned by trigger;
 * TriggerGuide or TeachMissed picks one, and DoGuide begins it. Update then calls Wait until
 * TryShow finds the target, and Lead while the step is shown. A tap arrives in OnTouchMaskEvent,
 * and EndGuide goes on to the next step or records the lesson. While m_CurGuide_ is set and both
 * flags are false, the lesson hides and keeps looking for its target.
 */
#include "deco/guide/GuideSubSystem.h"

#include <algorithm>

#include "assets/ResourcesManager.h"
#include "deco/decorating/UIDecorationMainController.h"
#include "deco/guide/GuideArrow.h"
#include "deco/guide/GuideDataConfigManager.h"
#include "deco/guide/GuideMask.h"
#include "deco/guide/GuideNpcSay.h"
#include "deco/guide/GuideTouchAnywhere.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Touch.h"
#include "engine/ui/UIRect.h"
#include "network/MirelBI.h"
#include "scenes/SceneFsm.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "util/DebugUtil.h"
#include "util/PathManager.h"

namespace {

// Nobody looks at a hand for longer than five minutes.
constexpr float MaxWaitTime = 300;
// How long a target may take to come: a window may still open, a button slide in.
constexpr float patience = 2;
// In the frame in which a window changes its shape, a target may lie outside.
constexpr float blink = 0.1f;

// Lessons whose end is told, by their last steps.
constexpr std::pair<int, BiEventRovanti::GameEventType> milestones[] = {
    {1041, BiEventRovanti::GAME_EVENT_GUIDE_LEVEL4_ITEMGUIDE_FINISH},
    {1051, BiEventRovanti::GAME_EVENT_GUIDE_ROOM2_UNLOCK},
    {1071, BiEventRovanti::GAME_EVENT_GUIDE_LEVEL8_CHESTGUIDE1_FINISH},
    {1082, BiEventRovanti::GAME_EVENT_GUIDE_LEVEL8_CHESTGUIDE2_FINISH},
    {1091, BiEventRovanti::GAME_EVENT_GUIDE_GUIDE_1091_FINISH}};

StorageList<int>& Learned() {
    return StorageManager::Instance().GetStorage<StorageMain>()->Guide.FinishedGuideStep;
}

template <class Visual>
Ref<Visual> Load(const char* name) {
    SceneObject* object = ResourcesManager::Instance().LoadTemplate(PathManager::StoryUITemplate(name),
                                                                    UIRoot::Instance().guideRoot.Get());
    // A template that fails to load gives null; HasVisuals then stays false, and no step is shown.
    return object ? object->Get<Visual>() : nullptr;
}

UIWindow* FindWindow(const std::string& name) {
    // The name "UIDecorationMain" matches an opened window of the class
    // "UIDecorationMainController".
    for (const auto& object : UIRoot::Instance().mRoot->Children())
        if (auto* window = object->Get<UIWindow>();
            window && window->IsWindowOpened() && window->ClassName() == name + "Controller")
            return window;
    return nullptr;
}

// The middle of something that an interface or a camera of the scene shows, in pixels of the screen.
Vec2 PlaceOf(const SceneObject& target, const std::string& camera) {
    // Without a camera name, or when no active object has that name, the interface's camera is
    // used.
    const SceneObject* found = camera.empty() ? nullptr : SceneObject::FindActive(camera);
    const Camera* sees = found ? found->Get<Camera>() : UIRoot::Instance().mUICamera.Get();
    const Vec2 middle =
        target.Rectangle() ? target.Rectangle()->WorldArea().Center() : target.Position().XY();
    return sees->ToScreen({middle, target.Position().z});
}

}  // namespace

// ---- Which lesson ----

void GuideSubSystem::Init() {
    // Ends a lesson of the former state before the lists are rebuilt. It also works before the
    // visuals are loaded, as HideVisuals checks for them.
    HideGuide();
    m_GuideTriggers_.clear();
    for (const GuideStepJson& step : GuideDataConfigManager::Instance().AllGuideSteps())
        if (step.TriggerType() != GuideTriggerType::None && !Learned().Contains(step.id))
            m_GuideTriggers_[step.TriggerType()].push_back(step);
    // The visuals are loaded once; later calls only renew the lists.
    if (mask_) return;
    mask_ = Load<GuideMask>("GuideMask");
    npcSay_ = Load<GuideNpcSay>("GuideNpc");
    arrow_ = Load<GuideArrow>("GuideArrow");
    touchAnywhere_ = Load<GuideTouchAnywhere>("GuideTouchAnywhere");
    if (!HasVisuals()) return;
    mask_->OnTouchMaskEvent = touchAnywhere_->OnTouchMaskEvent =
        Bound(this, &GuideSubSystem::OnTouchMaskEvent);
    HideVisuals();
}

// At home nothing else begins such a lesson again. If the player went on without it, it has no target.
bool GuideSubSystem::TeachMissed() {
    const auto& told = StorageManager::Instance().GetStorage<StorageMain>()->StoryData.FinishedStoryTrigger;
    for (const GuideStepJson& lesson : m_GuideTriggers_[GuideTriggerType::Story]) {
        const auto leads = [&lesson](int scene) { return lesson.IsTriggeredBy({scene}); };
        // A lesson with the parameter 12 qualifies if scene 12 has been told and its target can be
        // reached right now.
        if (std::ranges::none_of(told, leads) || !FindTarget(lesson)) continue;
        m_CurGuideTrigger_ = lesson;
        DoGuide(lesson);
        return true;
    }
    return false;
}

bool GuideSubSystem::TriggerGuide(GuideTriggerType type, const std::vector<int>& arguments) {
    for (const GuideStepJson& lesson : m_GuideTriggers_[type]) {
        if (!lesson.IsTriggeredBy(arguments)) continue;
        // A copy, because Record later erases the lesson from the list that is walked here.
        m_CurGuideTrigger_ = lesson;
        DoGuide(lesson);
        return true;
    }
    return false;
}

// ---- A step ----

// Between two steps the sheet stays dark: the game doesn't blink.
void GuideSubSystem::DoGuide(const GuideStepJson& step) {
    DebugUtil::Log("Do Guide {0}", step.id);
    // Must be worked out before HideVisuals clears isShown_ and the old step is overwritten.
    const bool staysDark = isShown_ && m_CurGuide_->hasMask && step.hasMask;
    HideVisuals();
    m_CurGuide_ = step;
    // Update drops the lesson as soon as the scene is no longer this one.
    place_ = SceneFsm::Instance().GetCurrSceneType();
    ++begun_;
    m_TickTime_ = 0;
    // A step without a delay is shown at once if its target is there. Otherwise it counts as
    // expected, and the touch hold lasts until HideVisuals releases it, at the latest when the
    // step is shown.
    if (step.delayStartTime > 0 || !TryShow()) {
        isExpected_ = true;
        quiet_ = TouchMaskHold::Take();
        if (staysDark) mask_->Close();
        UIDecorationMainController::UpdateInvitation();
    }
}

void GuideSubSystem::Update(float deltaTime) {
    if (!m_CurGuide_) return;
    if (SceneFsm::Instance().GetCurrSceneType() != place_) return HideGuide();
    m_TickTime_ += deltaTime;
    if (isShown_)
        Lead();
    else
        Wait();
}

void GuideSubSystem::Wait() {
    // With a delay of 1.5 seconds, TryShow is first asked at 1.5, and an expected step is given up
    // at 3.5.
    const float late = m_TickTime_ - m_CurGuide_->delayStartTime;
    if (late < 0 || TryShow() || (isExpected_ && late < patience)) return;
    const bool isFirst = !m_CurGuideTrigger_ || m_CurGuideTrigger_->id == m_CurGuide_->id;
    // A first step whose target never came drops the whole lesson. Nothing is recorded, so it
    // stays in its list and can be triggered again.
    if (isExpected_ && isFirst) return HideGuide();
    // A later step only hides. With isExpected_ now false, patience no longer counts, and each
    // further Update tries to show it again.
    if (isExpected_) Hide();
    // The player has left the way of this lesson, and can follow it from its beginning.
    if (!isFirst && FindTarget(*m_CurGuideTrigger_)) DoGuide(*m_CurGuideTrigger_);
}

void GuideSubSystem::Lead() {
    if (const auto target = FindTarget(*m_CurGuide_)) {
        lastSeen_ = m_TickTime_;
        PointTo(*target);
    }
    // A target last seen at 4.0 seconds may be gone until 4.1 before the step hides.
    if (m_TickTime_ - lastSeen_ > blink) return Hide();
    if (m_TickTime_ < MaxWaitTime) return;
    DebugUtil::Log("EndGuide By MaxWaitTime");
    // A step that has been shown for too long counts as done: the next one begins, or the lesson
    // is recorded.
    EndGuide();
}

// False while there is nothing to point at.
bool GuideSubSystem::TryShow() {
    const auto target = HasVisuals() ? FindTarget(*m_CurGuide_) : std::nullopt;
    if (!target) return false;
    const GuideStepJson& step = *m_CurGuide_;
    // Releases the touch hold, clears isExpected_ and forgets the last place, so that PointTo
    // below doesn't return early.
    HideVisuals();
    isShown_ = true;
    // From here the clock measures how long the step is shown, no longer how long it waited.
    m_TickTime_ = lastSeen_ = 0;
    pause_ = LevelPauseHold::Take();
    if (!step.hasMask)
        touchAnywhere_->Owner().SetActive(true);
    else if (step.useRectMask == 1)
        mask_->ChangeRectTarget({float(step.rectMaskLen[0]), float(step.rectMaskLen[1])},
                                {float(step.rectMaskGradient[0]), float(step.rectMaskGradient[1])});
    else
        mask_->ChangeTarget(step.holeRadius, float(step.holeGradient));
    if (!step.dialogKey.empty())
        npcSay_->NpcSay(step.dialogKey, {float(step.dialogPos[0]), float(step.dialogPos[1])}, step.showNext,
                        step.npcType);
    PointTo(*target);
    UIDecorationMainController::UpdateInvitation();
    return true;
}

// Hole and hand follow the target, also when the window changes its shape.
void GuideSubSystem::PointTo(Vec2 target) {
    // Stores the new place and compares the old one. Lead calls this in each update, and without
    // the early return a drag would start anew every time and never get anywhere.
    if (std::exchange(pointsTo_, target) == target) return;
    const GuideStepJson& step = *m_CurGuide_;
    mask_->MoveTo(target);
    if (!step.hasArrow) return;
    // A flip of 0 passes true, which mirrors the hand with a scale of -1; any other value leaves
    // it at 1.
    arrow_->PointTo(target, {float(step.offsetX), float(step.offsetY)}, step.flip == 0);
    arrow_->Rotate(float(step.rotation));
    // Comes after PointTo, which kills the tween and sets the place where the drag starts.
    if (step.ActionType() == GuideActionType::Drag)
        arrow_->Drag({float(step.dragOffset[0]), float(step.dragOffset[1])});
}

// In pixels of the screen; none while a finger couldn't reach it either, were it not for the guide.
std::optional<Vec2> GuideSubSystem::FindTarget(const GuideStepJson& step) {
    // A step without a window points at the middle: 540, 960 on a screen of 1080 by 1920.
    if (step.actionParam1.empty()) return Screen::Size() / 2;
    const UIWindow* window = FindWindow(step.actionParam1);
    if (!window) return {};
    // "%GameObject/Tile3" looks for an active object "Tile3" in the scene; any other text is a
    // path below the window.
    const SceneObject* target =
        step.PointsIntoScene()
            ? SceneObject::FindActive(step.actionParam2.substr(GuideStepJson::SceneFindKey.size()))
            : window->Owner().Find(step.actionParam2);
    if (!target || !target->IsActive()) return {};

    const Vec2 place = PlaceOf(*target, step.objectCamera), screen = Screen::Size();
    if (!Rect{0, 0, screen.x, screen.y}.Contains(place)) return {};
    // Objects outside any window, and those of UITouchMask, are passed over, so the touch hold of
    // a waiting step doesn't count as a cover.
    const SceneObject* touched = Touch::ObjectAt(place, [](const SceneObject& object) {
        const auto* above = object.GetUpwards<UIWindow>();
        return above && above->WindowName() != UINameConst::UITouchMask;
    });
    // Finding nothing is fine, as with a target in the scene. Only another window on top rules the
    // target out.
    if (touched && touched->GetUpwards<UIWindow>() != window) return {};
    return place;
}

// ---- The tap ----

// What it does may open a window, change the scene or begin the next lesson.
void GuideSubSystem::OnTouchMaskEvent(bool isInside) {
    if (!isShown_) return;
    // Copies, since the call below can begin another step and overwrite the members.
    const GuideStepJson step = *m_CurGuide_;
    const auto lesson = m_CurGuideTrigger_;
    const int begun = begun_;
    if (!step.actionParam3.empty()) {
        // A step with an action ignores taps beside the hole; without one, any tap ends it.
        if (!isInside) return;
        UIWindow* window = FindWindow(step.actionParam1);
        // A call that fails is logged, and the step ends all the same, so the player doesn't get
        // stuck on it.
        if (!window || !window->Call(step.actionParam3, step.actionParam4))
            DebugUtil::LogError("Guide {0}: {1} can't {2}", step.id, step.actionParam1, step.actionParam3);
    }
    // An unchanged count means that the call began no other step, so this one ends in the usual
    // way. If another has begun, EndGuide would end that one instead; the old lesson is then
    // recorded only if this was its last step.
    if (begun == begun_)
        EndGuide();
    else if (lesson && step.nextId <= 0)
        Record(*lesson);
}

void GuideSubSystem::EndGuide() {
    // The tap's action may already have hidden the guide, for instance through Init.
    if (!m_CurGuide_) return;
    const GuideStepJson step = *m_CurGuide_;
    for (const auto& [last, event] : milestones)
        if (last == step.id) MirelBI::SendFunnelGameEvent(event);
    // An unknown next step gives null, and the lesson ends as if this had been its last.
    const auto* next =
        step.nextId > 0 ? GuideDataConfigManager::Instance().GetGuideStep(step.nextId) : nullptr;
    if (next) return DoGuide(*next);
    // Has to come before HideGuide, which forgets the lesson.
    if (m_CurGuideTrigger_) Record(*m_CurGuideTrigger_);
    HideGuide();
}

// ---- The end ----

void GuideSubSystem::Record(const GuideStepJson& lesson) {
    std::vector<int> learned{lesson.id};
    learned.insert(learned.end(), lesson.addtionalFinishTrigger.begin(), lesson.addtionalFinishTrigger.end());
    // Each id is stored once and leaves the lists of all triggers, so the lessons named along with
    // this one no longer come either.
    for (const int id : learned) {
        if (!Learned().Contains(id)) Learned().Add(id);
        for (auto& [type, waiting] : m_GuideTriggers_)
            std::erase_if(waiting, [&](const GuideStepJson& step) { return step.id == id; });
    }
}

void GuideSubSystem::HideGuide() {
    // Asked first, because HideVisuals clears the flags that IsRunning reads.
    const bool wasRunning = IsRunning();
    m_CurGuideTrigger_.reset();
    m_CurGuide_.reset();
    HideVisuals();
    if (wasRunning) UIDecorationMainController::UpdateInvitation();
}

// Something covers its target, or has taken it away: the lesson comes back with it.
void GuideSubSystem::Hide() {
    HideVisuals();
    UIDecorationMainController::UpdateInvitation();
}

void GuideSubSystem::HideVisuals() {
    isShown_ = isExpected_ = false;
    pointsTo_ = {};
    // Both holds are released before the check for visuals, so neither outlasts the step when a
    // template is lacking.
    quiet_.Release();
    pause_.Release();
    if (!HasVisuals()) return;
    for (Component* visual :
         std::initializer_list<Component*>{mask_.Get(), npcSay_.Get(), arrow_.Get(), touchAnywhere_.Get()})
        visual->Owner().SetActive(false);
}
