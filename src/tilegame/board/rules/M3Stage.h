#pragma once

#include <array>

struct M3BannerBlocker;
struct M3BannerTreasure;
struct M3Item;
struct TreasureGiveOnce;

// Three tiles of a kind, in the order of their seats.
using M3Triple = std::array<M3Item*, 3>;

// Whoever shows a board. The rules say what moves and what happens; the scene answers with views, sounds and
// events, and a solver needs no answer at all.
//
// Four things are reported back to M3Board, in their own time and never from inside one of these calls: a
// tile has left, has landed, has returned to the board, three have vanished.
class M3Stage {
public:
    virtual ~M3Stage() = default;

    // The tile flies from the board to a seat. Report TileLeft as soon as what lies below may light up, and
    // TileLanded when it has arrived.
    virtual void FlyToSeat(M3Item& item, int seat) {}
    // Something in the row belongs on this seat now. It may be there already, or still be flying.
    virtual void MoveToSeat(M3Item& item, int seat) {}
    // The tile flies back to its place on the board: slowly after a revive, so that one can follow it.
    // Report TileReturned when it is there.
    virtual void FlyToBoard(M3Item& item, bool slowly) {}
    // A tile on the board was covered or has come free.
    virtual void Refresh(M3Item& item) {}
    // A tile shows another face: the board was shuffled.
    virtual void FaceChanged(M3Item& item) {}

    // Three alike are about to vanish, and have hit what sits above them. A blocker that is gone has left the
    // row; the others close up with the triple.
    virtual void BlockerHit(M3BannerBlocker& blocker) {}
    virtual void TreasureHit(M3BannerTreasure& treasure, const TreasureGiveOnce& reward) {}
    // Three alike squeeze together and vanish. Report TripleVanished when they are gone.
    virtual void TripleVanishes(const M3Triple& triple) {}
    // The three have left the row. The last triple wins: nothing is left on the board or in the row.
    virtual void TripleGone(const M3Triple& triple, bool isLast) {}
    // No seat is free, and no three are alike: the level is lost unless a new try follows.
    virtual void RowFull() {}
};
