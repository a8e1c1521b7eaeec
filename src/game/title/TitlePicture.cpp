#include <algorithm>
#include <map>
#include <random>
#include <string>
#include <vector>

#include "core/audio/AudioManager.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/Touch.h"

namespace {

// The heap of tiles below the game's name, there to be touched before there is anything to play. A tile lifts
// under the finger with its own note; three alike, one after another, hop together and answer with their
// triad. Now and then one stirs, so that nobody takes the heap for painted. How all that moves stands in the
// tiles' template.
class TitlePicture : public PointerListener {
public:
    float stirsAfter = 3.5f;  // Seconds of rest before a tile stirs.
    FIELDS(TitlePicture, stirsAfter)

    void Shown() override { Start(StirNowAndThen()); }

    void PointerDown(const PointerEvent& event) override {
        SceneObject* tile = TileOf(event.hit);
        if (!tile) return;
        restedFor_ = 0;
        held_[event.finger] = tile;
        if (Remember(*tile)) return HopTogether();
        Move(*tile, "Lift");
        PlaySound("btn_click_" + NoteOf(*tile));
    }

    void PointerUp(const PointerEvent& event) override {
        const Ref<SceneObject> tile = held_[event.finger];
        held_.erase(event.finger);
        if (tile && IsIn(*tile, "Lift")) Move(*tile, "Settle");
    }

private:
    static void Move(const SceneObject& tile, std::string_view state) {
        if (auto* animator = tile.Get<Animator>()) animator->Play(state);
    }
    static bool IsIn(const SceneObject& tile, std::string_view state) {
        const auto* animator = tile.Get<Animator>();
        return animator && animator->Current() == state;
    }

    SceneObject* TileOf(SceneObject* touched) const {
        while (touched && touched->Parent() != &Owner()) touched = touched->Parent();
        return touched;
    }

    // What a tile shows; two are alike when they show the same.
    static SpriteName FaceOf(const SceneObject& tile) {
        const auto* face = tile.GetAt<Image>("Body");
        return face ? face->sprite : SpriteName();
    }

    // Each kind has a note, by its first place in the heap.
    std::string NoteOf(const SceneObject& tile) const {
        std::vector<SpriteName> kinds;
        for (std::size_t i = 0; i < Owner().ChildCount(); ++i) {
            const SpriteName face = FaceOf(Owner().Child(i));
            if (std::ranges::find(kinds, face) == kinds.end()) kinds.push_back(face);
        }
        const auto kind = std::ranges::find(kinds, FaceOf(tile)) - kinds.begin();
        return std::to_string(kind % 7 + 1);
    }

    // True when this tile is the third of its kind in a row.
    bool Remember(SceneObject& tile) {
        std::erase_if(alike_, [&](const auto& other) { return !other || FaceOf(*other) != FaceOf(tile); });
        if (std::ranges::find(alike_, &tile) == alike_.end()) alike_.push_back(&tile);
        return alike_.size() == 3;
    }

    void HopTogether() {
        PlaySound("sfx_eliminate_" + NoteOf(*alike_.back()));
        for (const auto& tile : std::exchange(alike_, {})) Move(*tile, "Hop");
    }

    Routine StirNowAndThen() {
        while (true) {
            co_await Seconds(0.5f);
            restedFor_ += 0.5f;
            if (restedFor_ < stirsAfter || Owner().ChildCount() == 0) continue;
            restedFor_ = 0;
            SceneObject& tile = Owner().Child(random_() % Owner().ChildCount());
            if (IsIn(tile, "Rest")) Move(tile, "Stir");
        }
    }

    std::map<int, Ref<SceneObject>> held_;  // By finger.
    std::vector<Ref<SceneObject>> alike_;   // Those touched last, as long as they are alike.
    std::minstd_rand random_{7};
    float restedFor_ = 0;
};
REGISTER_COMPONENT(TitlePicture);

}  // namespace
