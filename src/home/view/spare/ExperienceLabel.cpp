/*
 * Loads the label below the open decoration window and leaves it there for 0.8 seconds; then the
 * sound plays, the label is destroyed and the callback runs. Without the window or the template
 * the callback runs before the function returns.
 */
#include "home/view/spare/ExperienceLabel.h"

#include "assets/ResourcesManager.h"
#include "core/audio/AudioManager.h"
#include "core/audio/SfxNameConst.h"
#include "core/timers/TimeScheduler.h"
#include "engine/objects/SceneObject.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/PathManager.h"

void PlayFlyExpAnimation(Callback<> cb) {
    constexpr float flight = 0.8f;
    const UIWindow* window = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIDecorationMain);
    const Ref<SceneObject> label = window
                                       ? ResourcesManager::Instance().LoadTemplate(
                                             PathManager::HomeTemplates("Efx_Currency_exp"), &window->Owner())
                                       : nullptr;
    if (!label) return cb();
    TimeScheduler::Schedule(flight, [label, cb] {
        PlaySound(SfxNameConst::sfx_room_exp_fly);
        // The label may have gone with its window in the meantime; the callback is due all the
        // same.
        if (label) label->Destroy();
        cb();
    });
}
