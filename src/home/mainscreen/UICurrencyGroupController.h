#pragma once

#include <memory>
#include <vector>

#include "engine/time/Tween.h"
#include "ui/UIWindow.h"
#include "ui/currency/TopCurrencyType.h"
#include "ui/widgets/UINumberText.h"

class BaseEvent;

// The bar at the top that shows what the player owns. Screens say which slots they want to see; whoever lets
// rewards fly adds a slot for that time and takes it back afterwards. Everybody else reaches the bar through
// CurrencyUtils.
class UICurrencyGroupController : public UIWindowController {
public:
    bool ShowInstant = false;  // Slots that go don't wait until their numbers have been read.
    bool CheckDaily = false;   // The next time that all three come in, the daily gift may pop up.

    // Shows these slots and forgets everything before.
    void Show(TopCurrencyType currency, bool playAnimation);
    // Shows these slots from now on.
    void Push(TopCurrencyType currencyType, bool animate);
    // Adds slots to those that are there, until Remove is given the number.
    int Append(TopCurrencyType currencyType);
    void Remove(int appended);

    // Brings the numbers of these slots up to date, in so many seconds, and calls back when the player has
    // had time to read them.
    void UpdateText(TopCurrencyType currencyType, float duration, Callback<> onFinish = {});
    // Where icons of this slot fly to; none when it has no icon.
    SceneObject* GetIconTransform(TopCurrencyType type) const;
    UINumberText* GetText(TopCurrencyType type) const;
    // Looks anew whether the player has a membership card, or is to be asked for a like.
    void UpdateExtras();
    void UpdateNoAdsTime();

    // ---- Spare: the game does without these ----

    // Forgets what was pushed or appended last.
    void Pop();
    void SetButtonEnabled(bool enabled) { buttonEnabled_ = enabled; }

private:
    // A slot slides in and out by itself.
    struct Slot {
        TopCurrencyType type;
        Ref<SceneObject> place, moving, icon;
        float hiddenAt = 100;
        std::unique_ptr<UINumberText> number;
        Tween slide;
    };
    // What somebody wants to see: these slots, or these besides what is there.
    struct Wish {
        int number;
        TopCurrencyType slots;
        bool adds;
    };

    void PrivateAwake() override;
    void OnOpenWindow(const Args& objs) override;
    void OnCloseWindow(bool destroy) override;
    bool OnBack() override { return false; }

    void AddSlot(TopCurrencyType type, const std::string& place, const char* moving, const char* icon,
                 const char* number);
    Slot* Find(TopCurrencyType type);
    const Slot* Find(TopCurrencyType type) const;
    int Add(Wish wish, bool animate);
    void realShowCurrency(bool playAnimation);
    void ShowEventCurrency();
    void PlaceCoins();
    Routine HideSoon(float seconds, Callback<> hide);
    void HideLeaving();
    void Slide(Slot& slot, bool shown, Callback<> onShown = {});
    void BindExtras();
    bool HasExtras() const;
    void UpdateCard();

    Routine KeepClocksUpToDate();
    void UpdateEnergy();
    void AddEnergy();
    void AddDiamond();
    void OnChanged(const BaseEvent& event);

    std::vector<Slot> slots_;
    std::vector<Wish> typeStack_;
    int lastWish_ = 0;
    TopCurrencyType currentCurrency_ = TopCurrencyType::None;
    TopCurrencyType leavingSlots_ = TopCurrencyType::None;  // These go when their numbers have been read.
    RoutineHandle hiding_, energy_;
    bool buttonEnabled_ = true;
    bool saysCardEnds_ = false;  // The membership card, if it ends soon.
};
