#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/objects/Callback.h"
#include "engine/objects/Ref.h"
#include "framework/SubSystem.h"
#include "shop/packs/PackGroup.h"

class StorageOpeningPackGroup;
class UIWindow;
struct ResData;

// Offers that are open for some time. Each sells its packs one after the other, in a window of its own. What
// nobody can pay for here doesn't exist for the player, nor does a pack against advertising when he sees
// none.
class PackGroupSubSystem : public GlobalSystem<PackGroupSubSystem> {
public:
    // ---- How an offer runs ----

    // Begins an offer for this occasion, or moves one on to its next pack, and answers which; none when there
    // is none. `levels` are those that the player has won, for occasions that go by them.
    const PackGroup* TryOpenPackGroup(PackGroupOpenCond cond, int levels);
    // The player has won so many levels. Some offers are for just this number, and he may play on without a
    // look at the home.
    void LevelPassed(int levels);
    // Whether it has another pack, or may come back after its last time.
    bool CanOpen(const PackGroup& group) const;
    // Begins it, or moves it on; with `refresh` one that runs begins again with its first pack. Its clock
    // goes on.
    void OpenPackGroup(const PackGroup& group, bool refresh = false);
    // The player has got this pack. If it was still on offer, the next one follows, or the end.
    void PackGroupBought(int id, int pack);
    // The player has watched one more video for this pack than those that his window knew, or than are saved.
    // With the last one he gets all that it brings, which it answers.
    std::vector<ResData> CountVideo(int id, int pack, int& videos);
    void ClosePackGroup(int id);
    // Ends those whose time is up.
    void UpdateOpeningPackGroup();
    // A product that removes advertising has been restored: no offer sells it any more.
    void RemoveAdItemRestored(const std::string& product);

    // ---- What runs ----

    std::vector<const PackGroup*> GetAllOpeningPackGroup() const;
    bool IsPackGroupIsOpening(int id) const;
    // None when it isn't open.
    Ref<StorageOpeningPackGroup> GetOpeningPackGroup(int id) const;
    const PackDataJson* GetCurrentPack(int id) const;
    bool IsPackGroupBought(int id) const;
    // "26h00m", "59:05"; "--:--" when it has ended.
    std::string GetPackLeftTimeString(const PackGroup& group) const;

    // ---- What the player sees of it ----

    // The home's buttons, by their names.
    std::map<std::string, const PackGroup*> GetCanOpenPackGroup() const;
    // Some offers are rivals: only one of them has its button.
    bool IsFirstPriorityUIButton(const PackGroup& group) const;
    // Whether it is time for the home to show it.
    bool IsOpeningPackGroupShouldShow(const PackGroup& group) const;

    // Opens its window: because it is time, because the player lacks something, or because he wants it.
    enum class Reason { Time, Lack, Click };
    // One of the two follows, unless no window comes.
    UIWindow* OpenPackUI(const PackGroup& group, Reason reason, Callback<> bought = {},
                         Callback<> closed = {});
    // The player lacks something: shows an offer that has it, unless he has seen that one lately.
    virtual void CheckPopupForLack(PackGroupPopupType type, Callback<> bought, Callback<> closed);

    // ---- Spare: the game does without these ----

    bool HasOpeningPackGroup() const { return !GetAllOpeningPackGroup().empty(); }

private:
    bool IsOccasion(const PackGroup& group, PackGroupOpenCond cond, int levels) const;
    bool IsItsDay(const PackGroup& group) const;
    bool IsItsWeek(const PackGroup& group) const;
    int NextPack(const PackGroup& group) const;
    bool IsOffered(const PackGroup& group) const;
};
