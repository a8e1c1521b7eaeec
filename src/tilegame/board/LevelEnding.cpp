#include "core/audio/SoundSubSystem.h"
#include "core/events/EventDispatcher.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/progression/LevelDataModel.h"

namespace {

// What a player sees when the row is full: a picture without words and one way on. A tap beside the button
// means the same. The windows with revives will take its place.
class LevelEnding : public PointerListener {
public:
    Ref<CanvasGroup> lost;
    Ref<Button> again;
    float after = 0.5f;   // The last burst and the grey seats are seen first.
    float blind = 0.35f;  // Whoever still taps tiles in a hurry shall not tap it away.
    FIELDS(LevelEnding, lost, again, after, blind)

    void Started() override {
        auto& events = EventDispatcher::Instance();
        events.AddEvent(M3GameEvent::M3_GAME_FAILED_CAN_RESURRECT, Bound(this, &LevelEnding::OnFailure));
        events.AddEvent(M3GameEvent::M3_TIME_UP, Bound(this, &LevelEnding::OnFailure));
        events.AddEvent(M3GameEvent::M3_GAME_VICTORY, Bound(this, &LevelEnding::OnVictory));
        again->tapped.Add(Bound(this, &LevelEnding::PlayAgain));
    }
    void PointerTapped(const PointerEvent&) override { again->Tap(); }

private:
    // The last three may have gone after the time was up.
    void OnVictory(const BaseEvent&) {
        StopRoutines();
        lost->Owner().SetActive(false);
    }
    void OnFailure(const BaseEvent&) { Start(Show(lost)); }

    Routine Show(Ref<CanvasGroup> ending) {
        co_await Seconds(after);
        ending->catchesTouch = false;
        ending->Owner().SetActive(true);
        co_await Seconds(blind);
        ending->catchesTouch = true;
    }

    void PlayAgain() {
        lost->Owner().SetActive(false);
        LevelDataModel::Instance().GameFailed();
        auto data = std::make_shared<EventData>();
        data->Boolean = true;
        EventDispatcher::Instance().DispatchEvent(M3GameEvent::M3_REPLAY_CURR_LEVEL, data);
    }
};
REGISTER_COMPONENT(LevelEnding);

}  // namespace
