#pragma once

#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/objects/Callback.h"
#include "framework/Manager.h"
#include "social/PresentNotes.h"
#include "storage/resources/ResData.h"

class MailData;
class RoomRewardMail;
class ServerMail;
struct RoomRewardJson;

// The mailbox: letters that rooms give, and those that the game's server has for the player. A letter stays
// until he has what came with it, and he gets that once.
//
// A letter of a room is taken within one call. One of the server goes the way of PresentNotes, and isn't
// shown while it is noted there.
class MailModel : public Manager<MailModel> {
public:
    using Letter = std::shared_ptr<const MailData>;

    bool HasUnReadMail() const { return !MailList().empty(); }
    // Whether a letter may come up by itself. One that the player has just tried to take in vain waits for
    // his next visit home, or its window would come back for ever.
    bool HasUntriedMail() const;
    // In the order in which they came, those of the rooms first.
    std::vector<Letter> MailList() const;
    void SendRoomNodeRewardMail(const std::vector<const RoomRewardJson*>& rows);
    // Gives the player what came with a letter. One of the two hears of it: he has it, or not now.
    void ClaimMail(const Letter& mail, Callback<> taken, Callback<> refused);

    // ---- Letters of the server: MailModel.Server.cpp ----

    // The player comes home: asks for letters, and what became of the noted ones, where there is a server.
    void RequestMailList();
    // What the player has got since the last call for letters whose answer had been lost, to be shown to him.
    std::vector<ResData> TakeLatePresents() { return notes_.TakeLate(); }
    // Some letters are followed by a window that thanks the player, once. Shows the first that waits; false
    // when none does.
    bool ClaimMailClaimReward();

    void InitImmediately() override;

    // ---- Spare: the game does without these ----

    // Whether one of the letters comes from a room.
    bool HasRewardMail() const;

private:
    static bool TakeRoomLetter(const RoomRewardMail& mail);

    void AskForLetters();
    void AskForNoted();
    void AskForThanks();
    void ClaimServerMail(const std::shared_ptr<const ServerMail>& mail, Callback<> taken, Callback<> refused);
    static void SendClaim(const std::string& id, const Callback<PresentNotes::Answer>& answered);
    PresentNotes::Goods Pay(const std::string& id, const std::string& title);
    static PresentNotes::Saved& Saved();
    void ForgetNews();

    PresentNotes notes_{&Saved};
    std::vector<std::shared_ptr<const ServerMail>> serverMails_;
    std::set<std::string> taken_;      // A list that was on its way meanwhile may still name them.
    std::set<std::string> tried_;      // Since the player came home, by GetID.
    std::vector<std::string> thanks_;  // Letters whose window hasn't opened yet.
    bool hasAskedForThanks_ = false;   // Once in a run is enough.
};
