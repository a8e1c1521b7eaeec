// Which groups of trials and tests the player is in. The page's field names a test, or one of the hub's
// modules by its number; anything else stands for all modules.

#include <fmt/format.h>

#include "config/segmentation/ChangeableConfig.h"
#include "config/segmentation/ConfigHubManager.h"
#include "config/segmentation/spare/ABTestManager.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "debug/panel/network/Questions.h"
#include "engine/data/NumberIn.h"

namespace {

ConfigHubManager& Hub() { return ConfigHubManager::Instance(); }

// "12" gives 12; a field that is empty or holds no number gives -1, which stands for all modules.
// It is read anew at each click.
int Module() { return NumberIn<int>(Questions::text).value_or(-1); }

void TellTest(const ABTestRequestFinishEvent& event) {
    // The field is read when the answer arrives. If it was changed after the click, the test named
    // by then is the one told.
    const std::string& test = Questions::text;
    Questions::Say(event.success
                       ? fmt::format("{} is \"{}\"", test, ABTestManager::Instance().GetConfig(test))
                       : "tests: no answer");
}
void AskForTests() {
    // Static, so that the handler is subscribed at the first click only; a second subscription
    // would tell each answer twice. It also comes before the request, so that no answer can arrive
    // unheard.
    static const bool listens = EventManager::Instance().Subscribe<ABTestRequestFinishEvent>(TellTest);
    // The result of that one subscription is kept: had it failed, later clicks would send no
    // request either.
    if (listens) ABTestManager::Instance().Request();
}

const Question questions[] = {
    {"DebugGroupList", [] { Questions::Say(Hub().DebugGroupList()); }},
    {"DebugCacheGetRemote", [] { Questions::Say(Hub().DebugCacheGetRemote()); }},
    {"DebugCacheL1Get", [] { Questions::Say(Hub().DebugCacheL1Get(Module())); }},
    {"DebugCacheL1Clear", [] { Questions::Say(Hub().DebugCacheL1Clear(Module())); }},
    {"DebugCacheL2Get", [] { Questions::Say(Hub().DebugCacheL2Get(Module())); }},
    {"DebugCacheL2Clear", [] { Questions::Say(Hub().DebugCacheL2Clear(Module())); }},
    {"GetGroupsAll", [] { Questions::Say("groups: " + ChangeableConfig::Instance().GetGroupsAll()); }},
    {"Tests", AskForTests},
};
const Questions groups("Groups", questions);

}  // namespace
