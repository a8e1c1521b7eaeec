// What hints, props and revives look for on the board.

#include <algorithm>
#include <optional>

#include "tilegame/board/rules/M3Board.h"
#include "util/formats/RandomSource.h"

namespace {

using Tiles = std::vector<M3Item*>;

constexpr int Alike = 3;  // Tiles that vanish together.

// Kinds that lie open after a shuffle.
constexpr std::size_t OpenKinds = 2;

// A kind, and how many tiles of it the row has.
struct KindCount {
    int kind;
    int count;
    int Missing() const { return std::max(Alike - count, 0); }
};
using Kinds = std::vector<KindCount>;

bool Has(const Kinds& kinds, int kind) { return std::ranges::count(kinds, kind, &KindCount::kind) > 0; }

void Count(Kinds& kinds, int kind) {
    const auto known = std::ranges::find(kinds, kind, &KindCount::kind);
    if (known == kinds.end())
        kinds.push_back({kind, 1});
    else
        ++known->count;
}

// ---- What there is ----

// Tiles that vanish right now don't count any more, nor do their seats.
bool Stays(const M3Item* item) { return item->state != M3ItemState::TweeningHide; }

// In the order of their seats.
Kinds KindsInRow(const M3Board& board) {
    Kinds kinds;
    for (const M3Item* item : board.Banner().Items())
        if (item->IsTile() && Stays(item)) Count(kinds, item->kind);
    return kinds;
}

int FreeSeats(const M3Board& board) {
    return M3GameCollectionBanner::Seats - int(std::ranges::count_if(board.Banner().Items(), Stays));
}

Tiles Open(const M3Board& board) {
    Tiles tiles = board.TopItems();
    std::erase_if(tiles, [](const M3Item* tile) { return !tile->CanSelect(); });
    return tiles;
}

Tiles OfKind(Tiles tiles, int kind) {
    std::erase_if(tiles, [&](const M3Item* tile) { return tile->kind != kind; });
    return tiles;
}

// Draws among covered ones, too. The first may have been found already.
Tiles DrawTiles(const M3Board& board, int kind, int count, RandomSource& random, M3Item* first = nullptr) {
    const Tiles all = OfKind(board.TilesOnBoard(), kind);
    Tiles drawn;
    if (first) drawn.push_back(first);
    while (drawn.size() < std::min(std::size_t(count), all.size())) {
        M3Item* tile = all[random.Draw(int(all.size()))];
        if (std::ranges::find(drawn, tile) == drawn.end()) drawn.push_back(tile);
    }
    return drawn;
}

// The kind in the first seats. When a single seat is left it is rather one that lacks a single tile.
std::optional<KindCount> KindToMatch(const M3Board& board) {
    const Kinds kinds = KindsInRow(board);
    if (kinds.empty()) return std::nullopt;
    if (FreeSeats(board) <= 1)
        for (const KindCount& kind : kinds)
            if (kind.Missing() == 1) return kind;
    return kinds.front();
}

// What the first kinds of the row wait for. If there are fewer, whole triples come in their place.
Kinds KindsToLayOpen(const M3Board& board, const Tiles& tiles) {
    Kinds wanted = KindsInRow(board), known;
    if (wanted.size() > OpenKinds) wanted.resize(OpenKinds);
    for (const M3Item* tile : tiles) Count(known, tile->kind);
    if (known.size() <= OpenKinds) return wanted;
    for (const KindCount& other : known)
        if (wanted.size() < OpenKinds && !Has(wanted, other.kind)) wanted.push_back({other.kind, 0});
    return wanted;
}

}  // namespace

std::vector<M3Item*> M3Board::TilesOnBoard() const {
    Tiles tiles = left_;
    std::erase_if(tiles, [](const M3Item* tile) { return !tile->IsOnBoard(); });
    return tiles;
}

int M3Board::Fetch(M3Item& tile, TileClickType by) {
    tile.clickType = by;
    return banner_.Add(tile);
}

std::vector<M3Item*> M3Board::TilesToHint() const {
    const Tiles open = Open(*this);
    Kinds kinds = KindsInRow(*this);
    for (const M3Item* tile : open)
        if (!Has(kinds, tile->kind)) kinds.push_back({tile->kind, 0});

    for (const KindCount& kind : kinds) {
        Tiles tiles = OfKind(open, kind.kind);
        const int missing = kind.Missing();
        if (missing == 0 || missing > FreeSeats(*this) || missing > int(tiles.size())) continue;
        tiles.resize(missing);
        return tiles;
    }
    return {};
}

// ---- Auto match ----

bool M3Board::CanAutoMatch() const {
    const auto kind = KindToMatch(*this);
    const int missing = kind ? kind->Missing() : Alike;
    if (!banner_.HasPlace(missing)) return false;
    if (!kind) return !Open(*this).empty();
    return missing > 0 && missing <= int(OfKind(TilesOnBoard(), kind->kind).size());
}

void M3Board::AutoMatch(RandomSource& random) {
    if (!CanAutoMatch()) return;
    Tiles tiles;
    if (const auto kind = KindToMatch(*this)) {
        tiles = DrawTiles(*this, kind->kind, kind->Missing(), random);
    } else {
        const Tiles open = Open(*this);
        M3Item* first = open[random.Draw(int(open.size()))];
        tiles = DrawTiles(*this, first->kind, Alike, random, first);
    }
    for (M3Item* tile : tiles) Fetch(*tile, TileClickType::AutoMatch);
}

// ---- Shuffle ----

// A row that will be full when three have vanished is lost, whatever lies on the board.
bool M3Board::CanShuffle() const { return HasTilesLeft() && FreeSeats(*this) > 0; }

void M3Board::Shuffle(RandomSource& random) {
    Tiles tiles = TilesOnBoard(), open = Open(*this);
    std::vector<int> faces;
    for (const M3Item* tile : tiles) faces.push_back(tile->kind);
    const auto give = [&](M3Item& tile, std::vector<int>::iterator face) {
        tile.kind = *face;
        faces.erase(face);
        stage_.FaceChanged(tile);
    };

    for (const KindCount& kind : KindsToLayOpen(*this, tiles))
        for (int i = 0; i < kind.Missing() && !open.empty(); ++i) {
            M3Item* tile = open[random.Draw(int(open.size()))];
            const auto face = std::ranges::find(faces, kind.kind);
            if (face == faces.end()) continue;
            give(*tile, face);
            std::erase(open, tile);
            std::erase(tiles, tile);
        }
    for (M3Item* tile : tiles) give(*tile, faces.begin() + random.Draw(int(faces.size())));
}

// ---- Revive ----

// The kinds that were seated last come first.
std::vector<M3Item*> M3Board::TilesForRevive(int kinds, RandomSource& random) const {
    Kinds wanted;
    const Tiles seated = banner_.SeatedTiles();
    for (auto tile = seated.rbegin(); tile != seated.rend(); ++tile) Count(wanted, (*tile)->kind);
    if (int(wanted.size()) > kinds) wanted.resize(kinds);

    Tiles tiles;
    for (const KindCount& kind : wanted)
        for (M3Item* tile : DrawTiles(*this, kind.kind, kind.Missing(), random)) tiles.push_back(tile);
    return tiles;
}
