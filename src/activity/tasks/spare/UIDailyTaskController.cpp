/*
 * Shows the daily tasks in a window, with a row for each and a clock that runs down to the next
 * refresh. The rows and the clock are set up once, when the window awakes. Opening hides the main
 * screen's groups and clears the mark for new tasks; closing brings the groups back and records
 * the progress that the player has now seen.
 */
#include <algorithm>
#include <memory>
#include <vector>

#include "activity/tasks/DailyTaskSubSystem.h"
#include "activity/tasks/spare/UITaskItem.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/rooms/Room.h"
#include "network/APIManager.h"
#include "ui/UIWindow.h"
#include "util/TimeUtils.h"

namespace {

constexpr std::size_t TASK_COUNT = 3;

// The window of the daily tasks, with a row for each. As long as there are none, it only says when the next
// day begins.
class UIDailyTaskController : public UIWindowController {
    void PrivateAwake() override {
        SceneObject* pattern = GetItem("Root/TaskContent/DailyTaskItem");
        for (std::size_t i = 0; pattern && i < TASK_COUNT; ++i) {
            // The pattern is itself the first row, and the others are clones beside it. Without a
            // pattern the loop makes no rows at all.
            SceneObject* row = i == 0 ? pattern : &pattern->Clone(pattern->Parent());
            _uiTaskItems_.push_back(std::make_unique<UITaskItem>(row));
            // With two tasks, rows 0 and 1 are shown and row 2 stays hidden.
            row->SetActive(i < Tasks().GetCurrentTask().size());
        }
        BindWayOut("Root/close");
        Start(CountDown());
    }
    void OnOpenWindow(const Args&) override {
        UIMainGroupController::AnimHide();
        Tasks().SetHasNewTask(false);
        Room::OutStatus();
    }
    void OnCloseWindow(bool) override {
        Room::WaitingStatus();
        Tasks().RecordLastProcess();
        UIMainGroupController::TryAnimShow();
    }

    Routine CountDown() {
        const std::int64_t now = APIManager::Instance().GetServerTime();
        // Whole seconds, rounded down: 5500 milliseconds give 5. A moment already past gives 0,
        // for the loop below ends only at exactly 0 and would never meet it from a negative
        // number.
        std::int64_t left =
            std::max<std::int64_t>((Tasks().GetNextRefreshTaskTime().Milliseconds() - now) / 1000, 0);
        for (;; --left) {
            SetText("Root/Time/TimeText", TimeSpanExtensions::GetTimeStringByHourMinSec(left));
            // Checked after the text is set, so the clock still shows zero before it stops.
            if (left == 0) co_return;
            co_await Seconds(1);
        }
    }

    static DailyTaskSubSystem& Tasks() { return DailyTaskSubSystem::Instance(); }

    std::vector<std::unique_ptr<UITaskItem>> _uiTaskItems_;
};
REGISTER_WINDOW(UIDailyTaskController);

}  // namespace
