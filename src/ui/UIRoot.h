#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/draw/Camera.h"
#include "engine/ui/Canvas.h"
#include "framework/Manager.h"

class UIWindow;

// The root of everything that lies over the game: the canvas of the windows, its camera, and the loading
// screen. It makes windows out of their templates, and remembers the last ones for the reports on what
// players look at before they buy. It stands in the first scene and outlives all others.
class UIRoot : public Manager<UIRoot> {
public:
    Ref<Canvas> mRootCanvas;
    Ref<SceneObject> mRoot;  // Windows are its children, between what lies below all of them and "UIEffect".
    Ref<Camera> mUICamera;
    Ref<SceneObject> worldRoot;   // Lies over the world and below the windows: "BlackMask".
    Ref<SceneObject> guideRoot;   // Lies over the windows, for the guide.
    Ref<SceneObject> TouchBlock;  // Keeps touches from the world, not from the windows.
    Ref<SceneObject> mUILoading;  // The loading screen, filled by the loading sequence.
    FIELDS(UIRoot, mRootCanvas, mRoot, mUICamera, worldRoot, guideRoot, TouchBlock, mUILoading)

    void Created() override;
    void Destroyed() override;

    // Makes the window of a path, from the template in this folder or from the one that comes with the
    // program; none, with an error line, when there is no such template.
    UIWindow* CreateWindow(const std::string& path, const std::string& folder);
    // The place of the lowest window among the children of mRoot.
    std::size_t FirstWindow() const { return firstWindow_; }

    // ---- Touches ----

    // While off, no tap has an effect, wherever it goes.
    void EnableTouch(bool enabled);

    // ---- Places ----

    // Moves something back into the safe area, or to these distances from the edges of the screen; true when
    // it had to be moved.
    bool FitUIPos(SceneObject& ui, const SceneObject* safeArea);
    bool FitUIPos(SceneObject& ui, float marginTop = 0, float marginBottom = 0, float marginLeft = 0,
                  float marginRight = 0);
    // How many pixels a unit of the windows takes, sideways and upwards.
    Vec2 GetScreenCanvasScale() const;

    // ---- Reports ----

    // An offer is on screen: reports the windows that led to it, and the next window that the player opens.
    // `skip_latest` leaves out the offer's own window.
    void TriggerWindowEvent(const std::string& event_name, bool skip_latest, const std::string& data3 = {},
                            const std::string& data4 = {});
    // Reports how long something took.
    void EventTimeBegin(const std::string& event_name);
    void EventTimeEnd(const std::string& event_name, const std::string& data3 = {},
                      const std::string& data4 = {});

    // ---- The loading screen ----

    // Shows who lives in the game, once the player is known.
    void LoginClosed();

    // ---- Spare: the game does without these ----

    void AddTouchBlock();
    void RemoveTouchBlock();
    // Whether the windows count 1365 x 768 units, as all templates do, or 1334 x 750.
    void SwitchCanvasScaler(bool isInToveling);

private:
    struct WindowEvent {
        std::string name, data3, data4;
    };

    SceneObject* CreateTemplate(const std::string& path, const std::string& folder);
    void PushNewWindow(const std::string& name);
    void OnEmailBtnClicked();

    std::size_t firstWindow_ = 0;
    std::vector<std::string> m_UsedWindow_;      // The last windows, oldest first.
    std::vector<WindowEvent> m_TriggeredEvent_;  // Reports that wait for the next window.
    std::map<std::string, double> m_EventTime_;
};
