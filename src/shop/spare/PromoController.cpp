/*
 * Shows one advertised app with its picture, and leads to its page when the player presses Play.
 */
#include "engine/ui/Image.h"
#include "shop/spare/PromotionManager.h"
#include "ui/UIWindow.h"
#include "util/CommonUtils.h"

namespace {

// Another game of the makers, and the way to its page.
class PromoController : public UIWindowController {
    void PrivateAwake() override {
        BindWayOut("Promotion/close", Bound(this, [this] {
                       if (SceneObject* panel = GetItem("Promotion"))
                           CommonUtils::TweenClose(*panel,
                                                   Bound(this, [this] { CloseWindowWithinUIMgr(true); }));
                   }));
        // The app is read at the click, since it arrives in OnOpenWindow, after this binding.
        BindEvent("Promotion/Play",
                  Bound(this, [this] { PromotionManager::TryPlayPormotionApp(PromotionApp_); }));
    }

    void OnOpenWindow(const Args& objs) override {
        if (SceneObject* panel = GetItem("Promotion")) CommonUtils::TweenOpen(*panel);
        const auto* app = objs.Get<PromotionManager::PromotionApp>(0);
        // Opened without an app, the panel still appears, but keeps the picture of its template.
        if (!app) return;
        // A copy, so that Play doesn't depend on the arguments once this call is over.
        PromotionApp_ = *app;
        if (const auto picture = PromotionManager::Instance().PictureOf(*app))
            if (auto* image = GetItem<Image>("Promotion")) image->SetTexture(picture);
    }

    PromotionManager::PromotionApp PromotionApp_;
};
REGISTER_WINDOW(PromoController);

}  // namespace
