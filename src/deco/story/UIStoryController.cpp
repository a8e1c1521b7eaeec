/*
 * Plays a scene line by line and reports its end once. StartStory opens the window, startStory
 * makes a line the current one and runs Play to move people and text, and tryNext follows next_id
 * until there is no further line. That end, a skip and a missing speaker all meet in exitStory,
 * and Leave clears the stage and hands the last line to StoryEnd.
 */
#include "deco/story/UIStoryController.h"

#include "core/audio/AudioManager.h"
#include "core/audio/SfxNameConst.h"
#include "deco/story/StoryDataConfigManager.h"
#include "deco/story/StorySubSystem.h"
#include "engine/time/Clock.h"
#include "engine/time/Tween.h"
#include "network/MirelBI.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"

REGISTER_WINDOW(UIStoryController);

static constexpr double FREEZING_TIME = 0.5;
static constexpr float TopCoverTime = 0.3f, BottomCoverTime = 0.15f;

static void Report(const StoryDataConfig& line, const char* how) {
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_STORY_END, std::to_string(line.id), how);
}

bool UIStoryController::StartStory(const StoryDataConfig& first) {
    // Checked before the window opens: a first line without a known speaker gives false, and
    // StorySubSystem then ends the scene by itself.
    if (!StoryDataConfigManager::Instance().GetNpcData(first.npc_id)) return false;
    auto* window = UIManager::Instance().OpenHomeWindow<UIStoryController>(UINameConst::UIStory);
    if (window) window->startStory(first);
    return window;
}

// ---- Coming and going ----

void UIStoryController::PrivateAwake() {
    isPlayDefaultOpenAudio = isPlayDefaultCloseAudio = false;
    left_ = std::make_unique<StorySide>(GetItem("Root/BottomGroup"), "Left");
    right_ = std::make_unique<StorySide>(GetItem("Root/BottomGroup"), "Right");
    BindEvent("Root/MaskButton", Bound(this, &UIStoryController::tryNext), nullptr, false);
    BindEvent("Root/SkipButton", Bound(this, &UIStoryController::skip));
}

void UIStoryController::OnOpenWindow(const Args&) {
    moving_.Stop();
    // Without this the first line would take one from the last scene for its predecessor, and the
    // covers wouldn't come.
    _currentStoryConfig_.reset();
    isLeaving_ = false;
    left_->Reset();
    right_->Reset();
    for (const char* cover : {"Top", "Bottom"}) {
        SceneObject* group = GetItem(std::string("Root/") + cover + "Group");
        // A tween still under way would carry the cover off again from the place set below.
        Tween::KillTarget(*group);
        group->SetLocalPosition(GetItem(std::string("Root/") + cover + "OriginalPosition")->LocalPosition());
    }
}

bool UIStoryController::OnBack() {
    if (!IsWindowOpened()) return false;
    // On a line that can't be skipped the key does nothing, but the window still answers for it.
    if (GetItem("Root/SkipButton")->IsActive()) skip();
    return true;
}

void UIStoryController::ShowCovers(bool shown) {
    const auto move = [&](const std::string& cover, const char* target, float seconds) {
        Tween::MoveLocal(*GetItem(cover + "Group"), GetItem(cover + target)->LocalPosition(), seconds);
    };
    move("Root/Top", shown ? "TargetlPosition" : "OriginalPosition", TopCoverTime);
    move("Root/Bottom", shown ? "TargetlPosition" : "OriginalPosition", BottomCoverTime);
}

// ---- Lines ----

void UIStoryController::startStory(const StoryDataConfig& line) {
    const StoryNpcDataJson* speaker = StoryDataConfigManager::Instance().GetNpcData(line.npc_id);
    // The new line is stored before the speaker is checked, because Leave looks for the end of the
    // scene from the current line.
    const auto before = std::exchange(_currentStoryConfig_, line);
    if (!speaker) return exitStory();
    readableFrom_ = Clock::GameTime() + FREEZING_TIME;
    CommonUtils::SetVisible(GetItem("Root/SkipButton"), line.can_skip);
    moving_ = Start(Play(*speaker, line, before));
}

// Takes its arguments by value, since it goes on after startStory has returned. A first line on an
// empty side needs 0.3 + 0.3 + 0.2 + 0.08 = 0.88 seconds. When the same person goes on, only the
// 0.08 for the text remain, and then the 0.5 of FREEZING_TIME decide when a tap counts.
Routine UIStoryController::Play(StoryNpcDataJson speaker, StoryDataConfig line,
                                std::optional<StoryDataConfig> before) {
    StorySide& side = SideOf(line);
    bool isThere = side.IsOnStage();
    if (!before) {
        ShowCovers(true);
        co_await Seconds(TopCoverTime);
    } else if (before->npc_id != line.npc_id) {
        StorySide& last = SideOf(*before);
        last.Light(false);
        last.ShowText(false);
        last.ShowName(false);
        // Both speakers use one side, so the old one has to be gone before SetPerson puts the new
        // one in his place; clearing isThere makes the new portrait come in below.
        if (&last == &side) {
            side.ShowPortrait(isThere = false);
            co_await Seconds(StorySide::PortraitTime);
        }
    }

    side.SetPerson(speaker, line.emotion_id);
    side.SetLine(line);
    side.Light(true);
    if (const auto* listener = line.opposite_npc > 0
                                   ? StoryDataConfigManager::Instance().GetNpcData(line.opposite_npc)
                                   : nullptr) {
        OtherSide(line).SetPerson(*listener, line.opposite_emotion_id);
        OtherSide(line).Light(false);
    }
    if (!isThere) {
        side.ShowPortrait(true);
        co_await Seconds(StorySide::PortraitTime);
    }
    if (!before || before->npc_id != line.npc_id) {
        side.ShowName(true);
        co_await Seconds(StorySide::NameTime);
    }
    side.ShowText(true);
    co_await Seconds(StorySide::TextTime);
}

void UIStoryController::tryNext() {
    // A tap counts only when nobody is leaving, Play has finished and the reading time is over.
    if (isLeaving_ || moving_.IsRunning() || Clock::GameTime() < readableFrom_) return;
    if (!_currentStoryConfig_) return CloseWindowWithinUIMgr(false);  // Nobody has anything to say.
    PlaySound(SfxNameConst::sfx_story_continue);
    Report(*_currentStoryConfig_, "tap");
    const int next = _currentStoryConfig_->next_id;
    // A next_id of 0 or less ends the scene, and so does one that the table doesn't know.
    const auto* line = next > 0 ? StoryDataConfigManager::Instance().GetStoryDataConfig(next) : nullptr;
    if (line)
        startStory(*line);
    else
        exitStory();
}

void UIStoryController::skip() {
    // Unlike a tap, this works while people are still moving, as exitStory stops them.
    if (isLeaving_) return;
    if (!_currentStoryConfig_) return CloseWindowWithinUIMgr(false);
    Report(*_currentStoryConfig_, "skip");
    exitStory();
}

// ---- The one way out ----

// From wherever he is, the player comes to what follows the last line.
void UIStoryController::exitStory() {
    isLeaving_ = true;
    // Otherwise Play could go on showing parts that Leave is hiding.
    moving_.Stop();
    CommonUtils::SetVisible(GetItem("Root/SkipButton"), false);
    Start(Leave());
}

Routine UIStoryController::Leave() {
    // Things go in the reverse of the order in which they came: text, names, portraits, covers.
    for (const auto& side : {left_.get(), right_.get()}) side->ShowText(false);
    co_await Seconds(StorySide::TextTime);
    for (const auto& side : {left_.get(), right_.get()}) side->ShowName(false);
    co_await Seconds(StorySide::NameTime);
    for (const auto& side : {left_.get(), right_.get()}) side->ShowPortrait(false);
    co_await Seconds(StorySide::PortraitTime);
    ShowCovers(false);
    // The top cover takes 0.3 seconds and the bottom one 0.15, so waiting for the top is enough
    // for both.
    co_await Seconds(TopCoverTime);
    // Found from the current line, so a scene skipped at its first line still leads to what its
    // last one asks for.
    const StoryDataConfig last = StoryDataConfigManager::Instance().GetLastOf(*_currentStoryConfig_);
    CloseWindowWithinUIMgr(false, [last] { StorySubSystem::Instance().StoryEnd(last); });
}
