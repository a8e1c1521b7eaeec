#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/time/Animator.h"
#include "ui/UIWindow.h"

class BaseEvent;
class InGameBalloon;
class LocalizeRichText;
class SoundSwitches;
class UIGamePropsButton;

// The display around the board: how far the player is, his clock, his props, and what flies there. One
// display serves a whole visit to the scene of levels, through retries and next levels, so each level that is
// entered sets everything anew. Places are pixels of the screen.
class UIGameMainController : public UIWindowController {
public:
    // None while it isn't open.
    static UIGameMainController* Instance() { return instance_.Get(); }
    // Where the board puts its row of seats.
    SceneObject* SeatsMarker() const { return m_CollectBannerTr.Get(); }

    // ---- The clock calls: once, and then it hurries to the end ----
    void ShowFastCrashTip1();
    void ShowFastCrashTip2();
    void StopTip2Sound();
    // Where a clock that brings more time flies to.
    SceneObject* GetClockJumpTarget() const;

    // ---- How far the player is ----
    void Phase2();  // The second board of a level.
    void RefreshMatchTarget();

    // ---- Effects: of quick triples, and where three vanish ----
    void ShowComboEffect(Vec2 place, const std::string& effect, bool isAtTiles);
    void ShowMergeEffect(Vec2 place, const std::string& effect);

    // ---- Rewards of a treasure box ----
    void ResetAllTreasures(const std::vector<int>& resources);
    // Something flies from this place to its counter, which then shows the new total.
    void TreasureGot(int resource, float total, Vec2 from, std::function<void()> arrived);
    // The counter shows it at once.
    void TreasureGot(int resource, float total);

    // ---- Props and balloons ----
    void HintItem(int propId);
    // The player has got some: shows it on the prop's button, if he is in a level.
    static void PlayAddEffect(int propId);
    void GenBalloon(InGameBalloon& balloon);
    void BalloonReset();

    // ---- The guide taps for the player: a tile by its number, a prop, the break; or lets him be revived
    // ----
    void GuideSelectItem(const std::string& tile);
    void GuideUseProp(const std::string& prop);
    void GuidePopPause();
    void GuideResurrect(const std::string& how);
    METHODS(UIGameMainController, GuideSelectItem, GuideUseProp, GuidePopPause, GuideResurrect,
            SimulateButtonClick)

    // ---- Spare: the game does without these ----

    // Shuffles without taking a prop.
    void ShuffleDirectly();

private:
    void PrivateAwake() override;
    void OnOpenWindow(const Args& objs) override;
    void OnCloseWindow(bool destroy) override;
    void LateFrame() override;
    // The player takes a break.
    bool OnBack() override {
        SimulateButtonClick("Root/RightGroup/StopButton");
        return true;
    }
    void FocusChanged(bool focused) override;
    static bool AsksBeforeClose();

    void OnLevelEnter(const BaseEvent&);
    void OnItemCrash(const BaseEvent&) { RefreshMatchTarget(); }
    void OnLevelBoxAppear(const BaseEvent&);
    void ShowTitle();
    void ShowTime();
    void FollowPause();
    Routine FlyBox();

    void BindButtons();
    void ApplySkin();
    void LeadTo(const char* button, const char* (*window)(), bool isOnlyInPlay);
    UIGamePropsButton* PropButton(int propId) const;

    SceneObject* ShowEffect(const std::string& effect, SceneObject& parent, float seconds);
    void ShowEffectAt(Vec2 place, const std::string& effect);
    void ShowClickEffect();
    Routine FlyTreasure(int resource, float total, Vec2 from, std::function<void()> arrived);

    void OnBalloonClick();
    Routine BalloonHangs();

    inline static Ref<UIGameMainController> instance_;

    std::shared_ptr<SoundSwitches> switches_;
    Ref<SceneObject> m_CollectBannerTr;
    Ref<SceneObject> target_;  // The panel of this level: with a chest or without.
    Ref<LocalizeRichText> m_FastCrashCountDownTimeText;
    Ref<Animator> m_FastCrashTimeAni, m_BalloonAni;
    int shownTime_ = -1;
    bool isHurrying_ = false;
    int m_Tip2SoundID = -1;
    RoutineHandle balloon_;
};
