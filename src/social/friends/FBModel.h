#pragma once

#include <string>
#include <vector>

#include "framework/Manager.h"
#include "social/PresentNotes.h"
#include "social/friends/FriendGifts.h"
#include "storage/resources/ResData.h"

// The player's friends who play, too, and the energy that they give each other. The server keeps their gifts;
// here is what it last told of them. Energy comes the way of PresentNotes, and only as much as he has room
// for: what he can't use now goes on waiting.
class FBModel : public Manager<FBModel> {
public:
    using Ids = std::vector<std::string>;

    // Whether the game speaks of friends: there is a server, a service to sign in with, and the player has
    // come far enough.
    static bool IsOpen();

    // ---- Who there is, and what waits for him ----

    const FriendGifts::Friends& FBFriends() const { return fbFriends_; }
    const FriendGifts::Friends& FBFriendsSendingTo() const { return gifts_.sendingTo; }
    const FriendGifts::Friends& FBFriendsAskingFor() const { return gifts_.askingFor; }
    // Wishes, or energy, in the order in which they came.
    std::vector<FriendGifts::Waiting> FBGifts(bool wishes) const;

    // What is known of them: nothing as yet, nothing since nobody answers, or all that there is.
    enum class News { Awaited, Missing, Here };
    News WhatIsKnown() const { return news_; }

    // Asks who plays, and then what they have sent: once in ten seconds at most. "REFRESH_FACEBOOK_FRIENDS"
    // tells that it is here, or doesn't come.
    void RequestFacebookFriendsList();
    void RequestGifts();

    // ---- What friends do for each other ----

    // Each gives whether the server is asked; then `ended` hears whether it was done.
    bool SendGifts(const Ids& friends, Callback<bool> ended = {});
    bool AskGifts(const Ids& friends, Callback<bool> ended = {});
    bool ReplyGifts(const Ids& gifts, Callback<bool> ended = {});
    // Tells the player why when he can't have them now.
    bool ClaimGifts(Ids gifts, Callback<bool> ended = {});
    // How many the player can still take today, and whether he has room for one now.
    int ClaimsLeft() const;
    bool CanClaim() const;
    // Thanks the player for signing in, once, and says so. False when there is nothing to thank for.
    bool TryAddFBAward();
    // Energy of claims whose answer was lost, since the last call: to be shown to the player.
    std::vector<ResData> TakeLatePresents() { return notes_.TakeLate(); }

    void InitImmediately() override;
    void Frame() override;

    // ---- Spare: the game does without these ----

    // Whether a player who has signed in may be asked once more to like the game: on another day, until he
    // does.
    bool ShouldPopUpFBLikeUs() const;
    void LikeUs();
    void RecordLikeUsPopToday();
    // Whether he could still sign in, and may be invited to it: once a day.
    bool ShouldShowFBBindingIcon() const;
    bool IsShouldPopFBLoginFirst() const;
    void PopFBLoginFirst();

private:
    using SListGifts = QuorraKit::Network::API::Protocol::SListGifts;

    void TakeList(const SListGifts& list, const Ids& lost);
    void SettleLost(const SListGifts& list, const Ids& lost);
    bool Give(const std::string& gift);
    void TakeOff(const std::string& gift);
    void UpdateRedPoint() const;
    void Forget();
    static PresentNotes::Saved& Saved();

    FriendGifts::Friends fbFriends_;
    bool hasFriends_ = false;  // The network has told them, be it that there are none.
    News news_ = News::Awaited;
    FriendGifts gifts_;
    PresentNotes notes_{&Saved};
    float cooldownTick_ = 0;
};
