#include "scenes/Attention.h"

#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

#include "deco/decorating/UIDecorationMainController.h"
#include "deco/guide/GuideSubSystem.h"
#include "deco/story/StorySubSystem.h"
#include "engine/ui/Touch.h"
#include "scenes/SceneFsm.h"
#include "social/account/SaveProgressController.h"
#include "storage/StorageManager.h"
#include "ui/AttentionHold.h"
#include "ui/UIRoot.h"
#include "ui/UIWindow.h"

namespace {

struct WaitingNote {
    std::string name;
    std::function<bool()> show;
};
std::vector<WaitingNote> notes;  // The oldest first.

// Whether the player is in a level, or is on his way from one scene to another.
bool IsElsewhere() {
    if (!SceneFsm::HasInstance()) return false;
    const SceneType scene = SceneFsm::Instance().GetCurrSceneType();
    return SceneFsm::Instance().IsChanging() || scene == SceneType::Loading || scene == SceneType::TileGame;
}

// Whether other progress may take the place of the player's own: on the title at any time, at home when he is
// free, or has signed in and waits for it.
bool MayReplaceProgress() {
    if (IsElsewhere()) return false;
    const bool isAtHome =
        SceneFsm::HasInstance() && SceneFsm::Instance().GetCurrSceneType() == SceneType::Home;
    return !isAtHome || SaveProgressController::IsAwaited() || Attention::IsFree();
}

const bool isHandedIn = (StorageManager::SetMayReplace(MayReplaceProgress), true);

}  // namespace

// The player isn't free either while he chooses his furniture or looks at the room alone.
bool Attention::IsFree() {
    return !IsElsewhere() && !AttentionHold::IsAnyHeld() && !IsCovered() &&
           !StorySubSystem::Instance().IsShowing() && !GuideSubSystem::Instance().IsRunning() &&
           UIDecorationMainController::Status() == UIDecorationMainController::DecoStatus::Waiting;
}

bool Attention::IsCovered() {
    const auto covers = [](const std::unique_ptr<SceneObject>& object) {
        const auto* window = object->Get<UIWindow>();
        return window && object->IsActive() && window->WindowLayer() > UIWindowLayer::Normal &&
               window->WindowType() != UIWindowType::Fixed;
    };
    return std::ranges::any_of(UIRoot::Instance().mRoot->Children(), covers);
}

void Attention::Note(const std::string& name, std::function<bool()> show) {
    ForgetNote(name);
    notes.push_back({name, std::move(show)});
}

void Attention::ForgetNote(const std::string& name) {
    std::erase_if(notes, [&](const WaitingNote& note) { return note.name == name; });
}

bool Attention::HasNotes() { return !notes.empty(); }

// What it shows may leave a note in its turn.
bool Attention::ShowNote() {
    while (!notes.empty()) {
        const auto show = std::move(notes.front().show);
        notes.erase(notes.begin());
        if (!show()) continue;
        Touch::LetLook();
        return true;
    }
    return false;
}
