#include "Solver.h"

#include <algorithm>
#include <array>
#include <functional>
#include <tuple>

// A player who loses so often without a win may as well give up.
static constexpr int MostTries = 1000;

namespace {

// The open tiles, and how many of each kind they and the seats hold.
class Sight {
public:
    explicit Sight(const M3Board& board) : board_(board) {
        open_.reserve(board.TopItems().size());
        for (M3Item* tile : board.TopItems()) {
            if (!tile->CanSelect()) continue;
            open_.push_back(tile);
            ++seen_[tile->kind];
        }
    }

    // The tiles that finish a kind at once, of the kind that needs the fewest: those that free the most.
    // Empty when none can be.
    std::vector<M3Item*> Finish(RandomSource& random) const {
        const int freeSeats = M3GameCollectionBanner::Seats - int(board_.Banner().Items().size());
        int best = -1;
        for (int kind = 0; kind < M3GameCollectionBanner::Kinds; ++kind)
            if (Missing(kind) <= std::min(seen_[kind], freeSeats) &&
                (best < 0 || Missing(kind) < Missing(best)))
                best = kind;
        if (best < 0) return {};

        std::vector<std::tuple<int, int, M3Item*>> alike;
        for (M3Item* tile : open_)
            if (tile->kind == best) alike.push_back({board_.FreedBy(*tile), random.Draw(1 << 20), tile});
        std::ranges::sort(alike, std::greater());
        std::vector<M3Item*> tiles;
        for (int i = 0; i < Missing(best); ++i) tiles.push_back(std::get<M3Item*>(alike[std::size_t(i)]));
        return tiles;
    }

    // The tile to keep in the seats until its kind can be finished.
    M3Item* Collect(RandomSource& random, bool digs) const {
        M3Item* best = nullptr;
        int bestValue = -1;
        for (M3Item* tile : open_) {
            const int seated = 3 - Missing(tile->kind), seen = seen_[tile->kind],
                      frees = std::min(board_.FreedBy(*tile), 2);
            const int value =
                (digs ? seated * 6 + seen + frees * 5 : seated * 4 + seen * 3 + frees * 3) + random.Draw(4);
            if (value > bestValue) bestValue = value, best = tile;
        }
        return best;
    }

private:
    int Missing(int kind) const { return 3 - board_.Banner().CountOf(kind); }

    const M3Board& board_;
    std::vector<M3Item*> open_;
    std::array<int, M3GameCollectionBanner::Kinds> seen_{};
};

}  // namespace

std::vector<M3Item*> NextTiles(const M3Board& board, RandomSource& random, bool digs) {
    const Sight sight(board);
    std::vector<M3Item*> tiles = sight.Finish(random);
    return tiles.empty() ? std::vector{sight.Collect(random, digs)} : tiles;
}

static M3Item& AnyTile(const M3Board& board, RandomSource& random) {
    std::vector<M3Item*> tiles = board.TopItems();
    std::erase_if(tiles, [](const M3Item* tile) { return !tile->CanSelect(); });
    return *tiles[std::size_t(random.Draw(int(tiles.size())))];
}

// Plays from the start to the end, and gives the taps.
static std::vector<int> Play(M3QuickPlay& play, const LevelPlayer& player, RandomSource& random) {
    std::vector<int> taps;
    const auto tap = [&](M3Item& tile) {
        taps.push_back(tile.id);
        play.Tap(tile);
    };
    play.Restart();
    while (!play.IsWon() && !play.IsLost())
        for (M3Item* tile : NextTiles(play.Board(), random, player.digs)) {
            if (random.Draw(1000) < player.slips * 1000) {
                tap(AnyTile(play.Board(), random));
                break;  // The player looks anew.
            }
            tap(*tile);
        }
    return taps;
}

std::vector<int> Solve(M3QuickPlay& play) {
    RandomSource random(1);
    for (int i = 0; i < MostTries; ++i)
        if (const std::vector<int> taps = Play(play, GoodPlayer, random); play.IsWon()) return taps;
    return {};
}

double ShareOfWins(M3QuickPlay& play, const LevelPlayer& player, int plays) {
    RandomSource random(1);
    int wins = 0;
    for (int i = 0; i < plays; ++i) {
        Play(play, player, random);
        wins += play.IsWon();
    }
    return double(wins) / plays;
}
