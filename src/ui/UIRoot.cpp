/*
 * Builds windows from templates and keeps the trail of the last ones for the reports. CreateWindow
 * finds a template, hangs it below "UIEffect", adds the class that serves the path, and then
 * records the name, which also sends the reports that were waiting for a next window. The placing
 * methods calculate in units of mRoot, measured from its middle, and go through world coordinates
 * to move an object. mRoot has to be set before windows are made or places are fitted, and
 * mUILoading before LoginClosed.
 */
#include "ui/UIRoot.h"

#include <algorithm>
#include <ranges>

#include "assets/ResourcesManager.h"
#include "config/ConfigurationController.h"
#include "engine/objects/Template.h"
#include "engine/system/Http.h"
#include "engine/system/Machine.h"
#include "engine/time/Clock.h"
#include "engine/ui/Button.h"
#include "engine/ui/Touch.h"
#include "engine/ui/UIRect.h"
#include "network/DeviceHelper.h"
#include "network/MirelBI.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "ui/UIWindow.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"
#include "util/Utils.h"

namespace {

REGISTER_COMPONENT(UIRoot);

// How many windows a report names, and how many are remembered for it.
constexpr std::size_t PastUICount = 3;
// A report reads at most PastUICount + 1 = 4 names, when it skips the latest. With fewer than that
// remembered, trails would come out shorter.
constexpr std::size_t rememberedWindows = 6;

// Lies in the way of the player's eye without being a place where he was.
bool IsPassedThrough(const std::string& window) {
    // Looks for a part of the name, so variants such as "UITransitionChristmas" and
    // "UIGetRewardSpinner" match as well.
    return std::ranges::any_of(std::array{"UITouchMask", "UITransition", "UIGetReward"},
                               [&](const char* part) { return window.find(part) != window.npos; });
}

}  // namespace

void UIRoot::Created() {
    Owner().KeepAcrossScenes();
    EnableTouch(true);
    // Counts what lies below the windows before there are any. With three children of which the
    // last is "UIEffect" this gives 2, the place that the first window then takes from "UIEffect".
    // It has to happen before the first CreateWindow, or windows would be counted too.
    if (mRoot) firstWindow_ = mRoot->ChildCount() - (mRoot->Find("UIEffect") ? 1 : 0);
    if (SceneObject* mail = mUILoading ? mUILoading->Find("MailButton") : nullptr) {
        // Without a support address in the configuration there is nobody to write to, so the
        // button is hidden.
        mail->SetActive(!ConfigurationController::Instance().SupportMail.empty());
        mail->Get<Button>()->tapped.Add(Bound(this, &UIRoot::OnEmailBtnClicked));
    }
}

// The switch belongs to Touch and not to this object, so an "off" would outlast the root.
void UIRoot::Destroyed() { EnableTouch(true); }

// ---- Windows ----

UIWindow* UIRoot::CreateWindow(const std::string& path, const std::string& folder) {
    SceneObject* object = CreateTemplate(path, folder);
    if (!object) return nullptr;
    // "Home/UIMsgBox" becomes "UIMsgBox". Without a slash rfind gives npos, and npos + 1 wraps to
    // 0, which keeps the whole path. The reports use this name.
    object->name = path.substr(path.rfind('/') + 1);
    // Below whatever lies over all windows.
    if (const SceneObject* effects = mRoot->Find("UIEffect"))
        object->SetSiblingIndex(effects->SiblingIndex());

    // ClassOf gives null for a path without a registered class, and the result is used at once:
    // whoever adds a path has to register its class with REGISTER_WINDOW. The cast relies on that
    // list holding nothing but kinds of UIWindow.
    auto& window = static_cast<UIWindow&>(object->Add(*WindowRegistration::ClassOf(path)));
    PushNewWindow(object->name);
    // The window may be gone again by now. Then the caller gets none, though the name has been
    // remembered already.
    return window.IsGone() ? nullptr : &window;
}

// Squarish screens may have a template of their own. Those that come with the program are there before any
// other.
SceneObject* UIRoot::CreateTemplate(const std::string& path, const std::string& folder) {
    std::vector<std::string> candidates = {folder + path, "Loading/" + path};
    // Both "_Pad" names go to the front, so for "Home/UIMsgBox" the order is folder with "_Pad",
    // "Loading/" with "_Pad", folder, "Loading/". A special template wins wherever it lies, and
    // the plain ones remain as a fallback.
    if (CommonUtils::IsLE_16_10())
        candidates.insert(candidates.begin(), {folder + path + "_Pad", "Loading/" + path + "_Pad"});
    const auto found = std::ranges::find_if(candidates, Templates::Exists);
    if (found != candidates.end()) return ResourcesManager::Instance().LoadTemplate(*found, mRoot.Get());
    DebugUtil::LogError("UIRoot.CreateWindow, cannot find window resource : {0}", path);
    return nullptr;
}

// ---- Touches ----

void UIRoot::EnableTouch(bool enabled) { Touch::SetWidgetsEnabled(enabled); }

// ---- Places ----

namespace {

// An object's rectangle in the units of another one, from that one's middle.
Rect AreaIn(const SceneObject& room, const SceneObject& object) {
    // Carries two opposite corners over and takes the rest from their difference, which is right
    // only while the object is not rotated against the room.
    const Rect area = object.Rectangle()->Area();
    const auto inRoom = [&](Vec2 point) {
        return room.ToWorld().ApplyInverse(object.ToWorld().Apply(point)).XY() -
               room.Rectangle()->Area().Center();
    };
    const Vec2 corner = inRoom({area.x, area.y}), size = inRoom({area.Right(), area.Top()}) - corner;
    return {corner.x, corner.y, size.x, size.y};
}

// Takes a place back between its limits; true when it has reached one.
bool Fit(float& place, float lowest, float highest) {
    // Tests only the side on which the place lies. With limits of -500 and 500, 520 becomes 500
    // and -100 stays. Exactly 500 stays too but returns true, since it is on the limit.
    if (place > 0 ? place < highest : place > lowest) return false;
    place = place > 0 ? highest : lowest;
    return true;
}

}  // namespace

bool UIRoot::FitUIPos(SceneObject& ui, const SceneObject* safeArea) {
    if (!safeArea) return FitUIPos(ui);
    // The safe area becomes four distances from the edges: with the room's top at 384 and the safe
    // one at 340, the top margin is 44.
    const Rect all = AreaIn(*mRoot, *mRoot), safe = AreaIn(*mRoot, *safeArea);
    // Less than a unit is a rounding error.
    const auto margin = [](float distance) { return std::abs(distance) > 1 ? distance : 0; };
    return FitUIPos(ui, margin(all.Top() - safe.Top()), margin(safe.y - all.y), margin(safe.x - all.x),
                    margin(all.Right() - safe.Right()));
}

bool UIRoot::FitUIPos(SceneObject& ui, float marginTop, float marginBottom, float marginLeft,
                      float marginRight) {
    // Works with the object's middle, so its limits lie half its size inside the margins. In a
    // room from -682.5 to 682.5, an object 200 wide without margins may have its middle between
    // -582.5 and 582.5.
    const Rect all = AreaIn(*mRoot, *mRoot), area = AreaIn(*mRoot, ui);
    const Vec2 half = area.Size() / 2, before = area.Center();
    Vec2 place = before;
    // Both calls stand in an array so that both run. Joined by || the second axis would stay
    // unfitted whenever the first had reached a limit.
    const bool isMoved[] = {Fit(place.x, all.x + marginLeft + half.x, all.Right() - marginRight - half.x),
                            Fit(place.y, all.y + marginBottom + half.y, all.Top() - marginTop - half.y)};
    const Placement& toWorld = mRoot->ToWorld();
    // Moves by the difference of two world points, because the place is the middle of the
    // rectangle and need not be the object's own position.
    ui.SetPosition(ui.Position() + toWorld.Apply(place) - toWorld.Apply(before));
    return isMoved[0] || isMoved[1];
}

Vec2 UIRoot::GetScreenCanvasScale() const {
    const Vec2 screen = Screen::Size(), room = mRoot->Rectangle()->Size();
    // A screen of 2730 x 1536 pixels over a room of 1365 x 768 units gives 2 both ways.
    return {screen.x / room.x, screen.y / room.y};
}

// ---- Reports ----

void UIRoot::PushNewWindow(const std::string& name) {
    if (IsPassedThrough(name)) return;
    m_UsedWindow_.push_back(name);
    if (m_UsedWindow_.size() > rememberedWindows) m_UsedWindow_.erase(m_UsedWindow_.begin());
    // The list is emptied before anything is sent, so an event is paired with one following window
    // only. Windows that are passed through have returned above and leave it waiting.
    for (const WindowEvent& event : std::exchange(m_TriggeredEvent_, {}))
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_POST_UI_EVENT, event.name, name, event.data3,
                               event.data4);
}

void UIRoot::TriggerWindowEvent(const std::string& event_name, bool skip_latest, const std::string& data3,
                                const std::string& data4) {
    std::string trail;
    // Goes from the newest to the oldest: after A, B, C and D the trail is "D|C|B", and with
    // skip_latest "C|B|A". The skip drops whatever was remembered last, so the offer's window must
    // have been recorded by then.
    for (const auto& window : m_UsedWindow_ | std::views::reverse | std::views::drop(skip_latest ? 1 : 0) |
                                  std::views::take(PastUICount))
        trail += (trail.empty() ? "" : "|") + window;
    DebugUtil::Log("{0} pre ui {1}", event_name, trail);
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_PRE_UI_EVENT, event_name, trail, data3, data4);
    m_TriggeredEvent_.push_back({event_name, data3, data4});
}

// A second begin under the same name starts the time anew.
void UIRoot::EventTimeBegin(const std::string& event_name) { m_EventTime_[event_name] = Clock::RealTime(); }

// The start stays in the map, so another end under the same name measures from it again until the
// next begin.
void UIRoot::EventTimeEnd(const std::string& event_name, const std::string& data3, const std::string& data4) {
    const auto begun = m_EventTime_.find(event_name);
    if (begun == m_EventTime_.end()) return DebugUtil::LogError("End Event {0} with no start", event_name);
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_HOLD_TIME_EVENT, event_name,
                           fmt::format("{}", Clock::RealTime() - begun->second), data3, data4);
}

// ---- The loading screen ----

void UIRoot::LoginClosed() {
    const bool isSquarish = CommonUtils::IsLE_16_10();
    for (const auto& [part, isShown] :
         {std::pair("BG/UIFurniture", true), {"UIPersons", !isSquarish}, {"UIPersons_Pad", isSquarish}})
        if (SceneObject* object = mUILoading->Find(part)) object->SetActive(isShown);
    SceneObject* people = mUILoading->Find(isSquarish ? "UIPersons_Pad" : "UIPersons");
    // Only empty places are filled, so a second call does not put a second figure on top of the
    // first.
    for (const auto& [place, person, pose] :
         {std::tuple("Person1", "companion", "idle"), {"Person2", "neighbour", "idle2"}})
        if (SceneObject* root = people ? people->Find(place) : nullptr; root && root->ChildCount() == 0)
            CommonUtils::LoadSpineData(person, pose, *root, false);
}

// The support finds the player by his number, whatever he writes.
void UIRoot::OnEmailBtnClicked() {
    const auto common = StorageManager::Instance().GetStorage<StorageCommon>();
    // Without the stored record the mail carries the number 0 instead of failing to open.
    const std::string player = Utils::PlayerIdToString(common ? common->PlayerId.Get() : 0);
    const std::string about = fmt::format("player_id:{0}_device_id:{1}", player, DeviceHelper::GetDeviceId());
    // The body begins with two line breaks, which leave room to write above the player's data.
    // They have to be escaped to survive in an address.
    Machine::OpenAddress(fmt::format("mailto:{0}?subject=HelpMail_from_{1}&body={2}",
                                     ConfigurationController::Instance().SupportMail, Http::Escape(player),
                                     Http::Escape("\n\n" + about)));
}
