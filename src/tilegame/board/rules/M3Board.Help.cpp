// What hints, props and revives look for on the board.

#include "tilegame/board/rules/M3Board.h"
#include "engine/system/Pending.h"

std::vector<M3Item*> M3Board::TilesToHint() const {
    return Pending("M3Board::TilesToHint", std::vector<M3Item*>());
}

bool M3Board::CanAutoMatch() const { return Pending("M3Board::CanAutoMatch", false); }

void M3Board::AutoMatch(RandomSource&) { Pending("M3Board::AutoMatch"); }

bool M3Board::CanShuffle() const { return Pending("M3Board::CanShuffle", false); }

void M3Board::Shuffle(RandomSource&) { Pending("M3Board::Shuffle"); }

std::vector<M3Item*> M3Board::TilesForRevive(int, RandomSource&) const {
    return Pending("M3Board::TilesForRevive", std::vector<M3Item*>());
}

int M3Board::Fetch(M3Item&, TileClickType) { return Pending("M3Board::Fetch", -1); }
