#include "Solver.h"

#include <algorithm>
#include <array>
#include <functional>
#include <tuple>

// Who loses so often without a win may as well give up.
static constexpr int MostTries = 1000;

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

    // The tile to keep in the seats until its kind can be finished.
    M3Item* Collect(const M3Board& board, RandomSource& random) const {
        M3Item* best = nullptr;
        int bestValue = -1;
        for (const auto& tiles : open)
            for (M3Item* tile : tiles) {
                const int value = (3 - missing[tile->kind]) * 4 + int(tiles.size()) * 3 +
                                  std::min(board.FreedBy(*tile), 2) * 3 + random.Draw(4);
                if (value > bestValue) bestValue = value, best = tile;
            }
        return best;
    }
};

}  // namespace

std::vector<M3Item*> NextTiles(const M3Board& board, RandomSource& random) {
    const Sight sight(board, random);
    std::vector<M3Item*> tiles = sight.Finish();
    return tiles.empty() ? std::vector{sight.Collect(board, random)} : tiles;
}

// Plays from the start to the end, and gives the taps.
static std::vector<int> Play(M3QuickPlay& play, RandomSource& random) {
    std::vector<int> taps;
    play.Restart();
    while (!play.IsWon() && !play.IsLost()) {
        for (M3Item* tile : NextTiles(play.Board(), random)) {
            taps.push_back(tile->id);
            play.Tap(*tile);
        }
    }
    return taps;
}

std::vector<int> Solve(M3QuickPlay& play) {
    RandomSource random(1);
    for (int i = 0; i < MostTries; ++i)
        if (const std::vector<int> taps = Play(play, random); play.IsWon()) return taps;
    return {};
}

double ShareOfWins(M3QuickPlay& play, int plays) {
    RandomSource random(1);
    int wins = 0;
    for (int i = 0; i < plays; ++i) {
        Play(play, random);
        wins += play.IsWon();
    }
    return double(wins) / plays;
}
