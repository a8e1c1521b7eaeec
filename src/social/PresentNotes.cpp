/*
 * Follows a batch of presents from its note in the save to the server's answer. Ask() writes the
 * notes, waits for the save and only then lets the caller send the request; the answer comes back
 * through End(), which drops refused notes and names the granted ones. One question at most is
 * open at a time, and its number tells a current answer from a stale one.
 */
#include "social/PresentNotes.h"

#include <algorithm>
#include <utility>

#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "network/account/AccountManager.h"
#include "protocol/error_code.pb.h"
#include "storage/StorageDictionary.h"
#include "storage/StorageManager.h"
#include "storage/resources/GoodsText.h"

using namespace QuorraKit::Network::API::Protocol;

void PresentNotes::Listen() {
    EventManager::Instance().Subscribe<ProfileReplacedEvent>(
        Bound(this, [this](const ProfileReplacedEvent&) { Keep(); }));
    AccountManager::Instance().PlayerChanging.Add(Bound(this, &PresentNotes::Forget));
}

// The same player goes on with other progress. What he has just asked for is to come to this one.
void PresentNotes::Keep() {
    late_.clear();
    if (!question_) return;
    for (const auto& [id, goods] : question_->presents) saved_().Set(id, GoodsText::Write(goods));
}

void PresentNotes::Forget() {
    ++player_;
    late_.clear();
    saved_().Clear();
    // The current number is passed, so an open question is closed here: without an answer, ended
    // hears an empty list. The notes are cleared first, so it finds none of them.
    End(questions_, {});
}

bool PresentNotes::Ask(std::map<std::string, Goods> presents, Callback<Callback<Answer>> ask,
                       Callback<const std::vector<std::string>&> ended) {
    // A single id that is noted already refuses the whole batch, before anything is written.
    if (question_ || std::ranges::any_of(presents, [&](const auto& each) { return Has(each.first); }))
        return false;
    question_ = Question{std::move(presents), std::move(ended)};
    Keep();
    // If question 3 was ended by Forget() and 4 has been asked since, a late save or answer for 3
    // no longer matches.
    const auto noted = [this, ask, number = ++questions_] {
        const bool isWanted = question_ && number == questions_;
        if (isWanted) ask(Bound(this, [this, number](const Answer& answer) { End(number, answer); }));
    };
    StorageManager::Instance().AfterSaved(Bound(this, noted));
    return true;
}

PresentNotes::Answer PresentNotes::Failure(ErrorCode code, bool isAnswered) {
    // Once answered, any code but UNKNOWN_ERROR is a no; unanswered, only NETWORK_ERROR is. A no
    // becomes an empty list, which makes End() drop the notes, while nullopt keeps them.
    const bool isRefused = isAnswered ? code != UNKNOWN_ERROR : code == NETWORK_ERROR;
    return isRefused ? Answer(std::in_place) : std::nullopt;
}

void PresentNotes::End(int number, const Answer& answer) {
    if (!question_ || number != questions_) return;  // Somebody else plays by now.
    // Taken out before the callback runs, so that ended may start a new question.
    const Question question = *std::exchange(question_, {});
    std::vector<std::string> given;
    for (const auto& [id, goods] : question.presents) {
        // Asked for a and b and answered with a alone, a is reported and keeps its note, while b
        // loses its own. Without an answer both notes stay and nothing is reported.
        const bool isGiven = answer && std::ranges::count(*answer, id);
        if (isGiven) given.push_back(id);
        if (answer && !isGiven) saved_().Remove(id);
    }
    question.ended(given);
}

bool PresentNotes::Has(const std::string& id) const { return saved_().Contains(id); }

// Leaves out the presents of the question under way, whose answer may still come.
std::vector<std::string> PresentNotes::Open() const {
    std::vector<std::string> ids;
    for (const auto& [id, goods] : saved_())
        if (!question_ || !question_->presents.contains(id)) ids.push_back(id);
    return ids;
}

PresentNotes::Goods PresentNotes::Remove(const std::string& id) {
    const Goods goods = GoodsText::Read(saved_().Get(id));
    saved_().Remove(id);
    return goods;
}

void PresentNotes::ShowLater(const Goods& goods) { late_.insert(late_.end(), goods.begin(), goods.end()); }

PresentNotes::Goods PresentNotes::TakeLate() {
    Goods presents = std::exchange(late_, {});
    std::erase_if(presents, [](const ResData& each) {
        return each.kind == ResData::Kind::Place;
    });  // Seen in its room.
    return presents;
}
