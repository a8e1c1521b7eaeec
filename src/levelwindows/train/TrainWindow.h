#pragma once

#include <string>
#include <utility>
#include <vector>

#include "storage/resources/ResData.h"
#include "ui/HomeWindow.h"

class StorageOneDayTrains;

// What the windows of the level train have in common: its fourteen days, of which the player chooses one, the
// chests on its way, and what the chosen day has to offer. InGameLevelSubSystem has the rules; how a day
// looks is up to each window.
class TrainWindow : public HomeWindow {
public:
    // Shows what a day has to offer.
    void SelectDay(int day);
    int CurDayIndex() const { return today_; }

protected:
    struct Plan {
        const char* day;    // The template of a day,
        float lengthOfWay;  // from the start to the last chest,
        int lesson;         // and what the guide says at the first look.
    };
    explicit TrainWindow(const Plan& plan) : plan_(plan) {}

    void PrivateAwake() override;
    // May be given the day to show.
    void OnOpenWindow(const Args& objs) override;
    void OnAppearAnimFinished() override;

    // ---- What each window shows in its own way ----

    virtual void ShowDay(SceneObject& cell, int day) = 0;
    // Only a day that can be chosen answers.
    virtual void OnDayClicked(int day) = 0;
    // What the chosen day has to offer. Called each second: videos come and go.
    virtual void ShowOffer() = 0;

    // ---- What there is to know about a day ----

    int Chosen() const { return chosen_; }
    // None while it is still to come, and when no train runs any more.
    static Ref<StorageOneDayTrains> DataOf(int day);
    // What is to come can't be chosen yet, nor what is over and done; but today's can be played once more.
    bool CanChoose(int day) const;
    // The day was missed, and a video opens it. Without advertising it is simply open.
    bool IsLocked(int day) const;
    // In diamonds, for its present once more.
    static int PriceOfAnother();
    static std::string TimeToMidnight();

    // ---- What can be done with the chosen one ----

    void Play();
    void PlayOnceMoreForDiamonds();
    void PlayOnceMoreForVideo();

private:
    Routine KeepUpToDate();
    void BuildDays();
    void BuildChests();
    void Refresh();
    void ShowChest(const SceneObject& chest, int days);
    void OnChestClicked(const SceneObject& chest, int days);
    Routine OpenChest(std::vector<ResData> rewards);
    void ShowLastReward();

    Plan plan_;
    std::vector<Ref<SceneObject>> days_;
    std::vector<std::pair<int, Ref<SceneObject>>> chests_;  // By the days that they ask for.
    int today_ = 0, chosen_ = 0;
};
