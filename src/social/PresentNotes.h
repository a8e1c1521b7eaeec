#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/objects/Callback.h"
#include "storage/resources/ResData.h"

template <class Key, class Value>
class StorageDictionary;
namespace QuorraKit::Network::API::Protocol {
enum ErrorCode : int;
}

// The way of a present from the game's server to the player. The server has to say yes, and its answer may
// get lost. So what a present brings is noted in the save before the server is asked. Yes: he gets what is
// noted, and the note goes, in one call. No: the note goes. Without an answer the note stays, and at each
// visit home the server is asked what became of it.
//
// Notes go with their player: nothing that was meant for him may reach another one's purse.
class PresentNotes : public Object {
public:
    using Saved = StorageDictionary<std::string, std::string>;
    using Goods = std::vector<ResData>;
    // Which presents the server gives of those that it was asked for; none at all when its answer was lost.
    using Answer = std::optional<std::vector<std::string>>;

    // `saved` is where they stand. It is looked up each time, for the progress may be replaced.
    explicit PresentNotes(Saved& (*saved)()) : saved_(saved) {}
    void Listen();

    // Notes these presents, by their ids. When that is on the disk, `ask` asks the server, and calls what it
    // is given with the answer. `ended` hears which of them the player may have; their notes are still there.
    // False when one of them is noted already, or another answer is awaited.
    bool Ask(std::map<std::string, Goods> presents, Callback<Callback<Answer>> ask,
             Callback<const std::vector<std::string>&> ended);
    // What a failed request means. Only a clear no is one, or a request that hasn't left this device.
    static Answer Failure(QuorraKit::Network::API::Protocol::ErrorCode code, bool isAnswered);

    bool Has(const std::string& id) const;
    // Those whose answer was lost.
    std::vector<std::string> Open() const;
    // Takes a note away, and gives what stood there.
    Goods Remove(const std::string& id);

    // What came after a lost answer is shown to the player when he is at home.
    void ShowLater(const Goods& goods);
    Goods TakeLate();

    // Another number for each player: what one of them has asked is not for those who come after him.
    int Player() const { return player_; }

private:
    struct Question {
        std::map<std::string, Goods> presents;
        Callback<const std::vector<std::string>&> ended;
    };

    void End(int number, const Answer& answer);
    void Keep();
    void Forget();

    Saved& (*saved_)();
    std::optional<Question> question_;
    int questions_ = 0, player_ = 0;
    Goods late_;
};
