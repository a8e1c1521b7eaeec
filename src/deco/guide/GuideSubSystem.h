#pragma once

#include <map>
#include <optional>
#include <vector>

#include "deco/guide/formats/GuideTable.h"
#include "engine/objects/SceneObject.h"
#include "framework/SubSystem.h"
#include "tilegame/progression/LevelPauseHold.h"
#include "ui/TouchMaskHold.h"

class GuideArrow;
class GuideMask;
class GuideNpcSay;
class GuideTouchAnywhere;
enum class SceneType;

// Leads a new player by the hand: everything but one thing is dark, a hand points at that, and his tap there
// is the move itself. Each lesson has a few steps, and comes until it has been learned.
//
// The guide never locks anybody in. A step needs its target: there, shown, on the screen, and not below
// another window. As long as that doesn't hold the lesson hides, and lets the player do what he likes.
class GuideSubSystem : public GlobalSystem<GuideSubSystem>, public IUpdatable {
public:
    // Looks which lessons wait for what, after the player or the tables have changed.
    void Init();
    // Whether a lesson begins now. It takes the place of one that is still going on.
    virtual bool TriggerGuide(GuideTriggerType type, const std::vector<int>& arguments);
    // Whether a lesson begins that the player has left before its end, after a scene that comes once.
    bool TeachMissed();
    // Whether a lesson leads the player now, or is about to. One that hides doesn't.
    bool IsRunning() const { return isShown_ || isExpected_; }
    // The number of the lesson that is going on or hides, or 0.
    int CurGuideTrigger() const { return m_CurGuideTrigger_ ? m_CurGuideTrigger_->id : 0; }
    // Ends the lesson as if it had never begun.
    void HideGuide();

    void Update(float deltaTime) override;

    // ---- Spare: the game does without these ----

    // Shows a single step; nothing is written down.
    void DebugStartGuide(int step);

private:
    void DoGuide(const GuideStepJson& step);
    void Wait();
    void Lead();
    bool TryShow();
    static std::optional<Vec2> FindTarget(const GuideStepJson& step);
    void PointTo(Vec2 target);
    void OnTouchMaskEvent(bool isInside);
    void EndGuide();
    void Record(const GuideStepJson& lesson);
    void Hide();
    void HideVisuals();
    bool HasVisuals() const { return mask_ && npcSay_ && arrow_ && touchAnywhere_; }

    std::map<GuideTriggerType, std::vector<GuideStepJson>> m_GuideTriggers_;  // Lessons that wait.
    std::optional<GuideStepJson> m_CurGuideTrigger_;                          // The first step of the lesson,
    std::optional<GuideStepJson> m_CurGuide_;                                 // and the one he has come to.
    SceneType place_{};                                                       // Where that is.
    int begun_ = 0;            // Rises with each step, so that a tap sees that it has begun another one.
    bool isExpected_ = false;  // The step has begun, and its target is still to come.
    bool isShown_ = false;
    float m_TickTime_ = 0;  // Since the step began to wait, or to be shown.
    float lastSeen_ = 0;    // When its target was there.

    Vec2 pointsTo_;         // In pixels of the screen.
    TouchMaskHold quiet_;   // Until the step is shown,
    LevelPauseHold pause_;  // and from then on.

    Ref<GuideMask> mask_;
    Ref<GuideNpcSay> npcSay_;
    Ref<GuideArrow> arrow_;
    Ref<GuideTouchAnywhere> touchAnywhere_;
};
