#include "Solver.h"

#include <algorithm>
#include <array>
#include <functional>
#include <tuple>
#include <unordered_set>

// A search that has seen so many boards without a win got lost early on, and does better to start anew.
static constexpr int BoardsPerAttempt = 20000;

namespace {

// The open tiles of each kind, those that free the most first, and what the seats still hold.
struct Sight {
    std::array<std::vector<M3Item*>, M3GameCollectionBanner::Kinds> open;
    std::array<int, M3GameCollectionBanner::Kinds> missing;
    int freeSeats;

    Sight(const M3Board& board, RandomSource& random) {
        std::vector<std::tuple<int, int, M3Item*>> tiles;
        for (M3Item* tile : board.TopItems())
            if (tile->CanSelect()) tiles.push_back({board.FreedBy(*tile), random.Draw(1 << 20), tile});
        std::sort(tiles.begin(), tiles.end(), std::greater());
        for (const auto& [freed, chance, tile] : tiles) open[tile->kind].push_back(tile);
        for (int kind = 0; kind < int(missing.size()); ++kind)
            missing[kind] = 3 - board.Banner().CountOf(kind);
        freeSeats = M3GameCollectionBanner::Seats - int(board.Banner().Items().size());
    }

    // The tiles that finish a kind at once, of the kind that needs the fewest. Empty when none can be.
    std::vector<M3Item*> Finish() const {
        int best = -1;
        for (int kind = 0; kind < int(open.size()); ++kind)
            if (missing[kind] <= int(open[kind].size()) && missing[kind] <= freeSeats &&
                (best < 0 || missing[kind] < missing[best]))
                best = kind;
        if (best < 0) return {};
        return {open[best].begin(), open[best].begin() + missing[best]};
    }
};

// Goes through the orders of taps in depth, and remembers the boards it has met. What sits in the seats
// follows from which tiles are gone, so a board is the set of those.
class Search {
public:
    Search(M3QuickPlay& play, int seed) : play_(play), random_(seed) {}

    bool Wins() {
        if (play_.IsWon()) return true;
        if (play_.IsLost() || !IsNew() || int(met_.size()) > BoardsPerAttempt) return false;

        const Sight sight(play_.Board(), random_);
        if (const auto finish = sight.Finish(); !finish.empty()) {
            for (M3Item* tile : finish) Tap(*tile);
            return Wins();
        }
        const std::vector<int> before = taps;
        for (int id : Choices(sight)) {
            if (taps != before) GoBackTo(before);
            Tap(*play_.Board().Find(id));
            if (Wins()) return true;
        }
        return false;
    }

    std::vector<int> taps;

private:
    void Tap(M3Item& tile) {
        taps.push_back(tile.id);
        play_.Tap(tile);
    }

    // Vanished tiles don't come back, so the way to an earlier board leads through a new deal.
    void GoBackTo(const std::vector<int>& before) {
        taps = before;
        play_.Restart();
        for (int id : taps) play_.Tap(id);
    }

    bool IsNew() {
        std::vector<bool> onBoard;
        for (const M3Layer& layer : play_.Board().Layers())
            for (const M3Item& tile : layer.items) onBoard.push_back(tile.IsOnBoard());
        return met_.insert(std::move(onBoard)).second;
    }

    // Which tile to add to the seats when no kind can be finished: what frees the most first.
    std::vector<int> Choices(const Sight& sight) {
        std::vector<std::pair<int, int>> choices;
        for (const auto& tiles : sight.open)
            for (const M3Item* tile : tiles) {
                const int begun = 3 - sight.missing[tile->kind];
                const int value = play_.Board().FreedBy(*tile) * 10 + begun * 5 + random_.Draw(10);
                choices.push_back({-value, tile->id});
            }
        std::sort(choices.begin(), choices.end());
        std::vector<int> ids;
        for (const auto& [value, id] : choices) ids.push_back(id);
        return ids;
    }

    M3QuickPlay& play_;
    RandomSource random_;
    std::unordered_set<std::vector<bool>> met_;
};

}  // namespace

std::vector<int> Solve(M3QuickPlay& play, int attempts) {
    for (int seed = 0; seed < attempts; ++seed) {
        play.Restart();
        Search search(play, seed);
        if (search.Wins()) return search.taps;
    }
    return {};
}

double ShareOfWins(M3QuickPlay& play, int plays) {
    RandomSource random(1);
    int wins = 0;
    for (int i = 0; i < plays; ++i) {
        play.Restart();
        while (!play.IsWon() && !play.IsLost()) {
            const Sight sight(play.Board(), random);
            if (const auto finish = sight.Finish(); !finish.empty()) {
                for (M3Item* tile : finish) play.Tap(*tile);
                continue;
            }
            M3Item* best = nullptr;
            int bestValue = -1;
            for (const auto& tiles : sight.open)
                for (M3Item* tile : tiles) {
                    const int value = (3 - sight.missing[tile->kind]) * 4 + int(tiles.size()) * 3 +
                                      std::min(play.Board().FreedBy(*tile), 2) * 3 + random.Draw(4);
                    if (value > bestValue) bestValue = value, best = tile;
                }
            play.Tap(*best);
        }
        wins += play.IsWon();
    }
    return double(wins) / plays;
}
