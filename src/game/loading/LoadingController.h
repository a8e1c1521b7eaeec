#pragma once

#include <string>

#include "core/events/BaseEvent.h"
#include "scenes/SceneFsm.h"

// The bar may hurry now.
class SpeedUpLoadingAnimation : public BaseEvent {
public:
    explicit SpeedUpLoadingAnimation(float scale)
        : BaseEvent("SPEED_UP_LOADING_ANIMATION"), SpineTimeScale(scale) {}
    float SpineTimeScale;
};

// Brings the game from one scene to the next, step by step, while a bar fills: consent, files, version,
// tables, the target scene, its atlases. Every pass has a controller of its own; the tables are read in the
// first one.
class LoadingController : public Component {
public:
    // The controller of the open loading scene, or none.
    static LoadingController* OnStage();
    static const std::string& SceneNames(SceneType type);

    // Puts an empty bar and a new tip on the loading screen, before anybody sees the last pass's full one.
    static void ClearScreen();

    // Tells where this pass leads; the third step waits for it.
    void SetThroughParm(const Args& objs);

    // The back key: the player may want to leave rather than wait.
    void OnBackButton();

    void Created() override;
    void Started() override;
    void Frame() override;

    // ---- Spare: the game does without these ----

    // No step waits for a network that isn't there.
    static bool CanOfflineEnterNextScene() { return true; }

private:
    static constexpr float resDownloadOver = 70;  // In per cent. From here on the bar hurries.

    // ---- The steps ----

    void GoOn(Routine step);
    Routine Watch(RoutineHandle step, int number);
    void OnPrivacyAccepted(const BaseEvent&);
    void OnPrivacyRefused(const BaseEvent&);
    Routine FirstRun();
    Routine CheckAppVersion();
    Routine LoadResources();
    Routine UpdateBasicResources();
    Routine LoadConfigs();
    static bool HasRoom();
    Routine WaitForRoom();
    Routine LoadTargetScene();
    Routine PreloadAndSwitch(std::shared_ptr<class SceneLoad> load);

    Routine LoadOnce();
    Routine Need(std::string path, bool (*read)());
    void InitIAP();
    void ReadHomeConfig();
    void ReadConflictJson();
    void InitTileGame();

    int steps_ = 0;  // That have begun.
    Args parms_;
    SceneType mNextSceneType_ = SceneType::Non;
    inline static std::string readTables_;  // Which tables the game has in memory.

    // ---- What the player sees, and what he is asked (LoadingController.Screen.cpp) ----

    void Insist(const std::string& words);
    void Explain(const std::string& textKey);
    void ShowExplanation();
    void EndExplanation();
    void LeaveCurtain();
    static std::string RandomTip();
    static void ShowTip(const std::string& tip);

    void OnConfirmWindow(const class ConfirmWindowEvent& event);
    void OnDownloadFile(const class DownloadFileEvent& event);
    void OnDownloadError(const BaseEvent&) { TipNetworkError(); }
    void TipForcedUpdate();
    void TipNetworkError();
    const char* WhatIsWrong() const;  // As the key of a text.
    void OnChooseRetry();
    void OnChooseCancel();

    float displayProgress_ = 0, toProgress_ = 0;
    double tipSince_ = 0;      // In real time.
    bool isTipFixed_ = false;  // What it says must be read.
    std::string explanation_;  // Why the bar stands, and since when.
    double explainedSince_ = 0;
    bool clickedBackButton_ = false;
    bool isStopped_ = false;  // Only the player's answer leads on.
    bool isDiskFull_ = false;
};
