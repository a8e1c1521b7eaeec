#pragma once

#include <array>
#include <functional>
#include <optional>
#include <vector>

#include "tilegame/board/rules/M3Item.h"
#include "tilegame/board/rules/M3Stage.h"

// The row of seats where tapped tiles wait until three of a kind are together. Tiles of a kind sit side by
// side; one that is still flying already has its seat and counts for its kind.
class M3GameCollectionBanner {
public:
    static constexpr int Seats = 7;
    // While three vanish the row may be longer for a moment, so there are places behind the seats.
    static constexpr int Places = 11;
    static constexpr int Kinds = 20;

    explicit M3GameCollectionBanner(M3Stage& stage) : stage_(stage) {}

    // Empties the row and forgets everything that was under way.
    void Clear();
    // Empties the row of tiles alone: whatever else has a seat keeps it.
    void ClearTiles();

    // Takes the next seat for something that is no tile, before the first tile comes. Gives the seat.
    int AddBlock(M3Item& object);
    // Sends a tile to its seat: behind the last of its kind, or to the end. Those behind it make room.
    // Gives the seat.
    int Add(M3Item& tile);
    // The tile sits. Three alike hit what sits above them and start to vanish; a full row without any is
    // lost.
    void Landed(M3Item& tile);
    // The three leave the row, and the others close up.
    void Remove(const M3Triple& triple);
    // The row has changed without a landing: asks again whether it is full.
    void Judge();

    // Sends the tile that landed last back to the board; nothing when it is gone or vanishing.
    void BackLast();
    bool CanBackLast() const;
    // Sends the last seated tiles back at once, and names them.
    std::vector<M3Item*> Back(int count);
    // The same, slowly, and tells when the last of them lies on the board; never when none is seated.
    std::vector<M3Item*> ReviveBack(int step = 1, std::function<void()> landed = {});
    // A tile that was sent back lies on the board again.
    void Returned(M3Item& tile);

    // Whether one more tile would be one too many: no seat is free, and no three alike are about to go.
    bool WillOverflow() const;
    // Whether so many more tiles have a place, for as long as others vanish.
    bool HasPlace(int tiles = 1) const { return int(row_.size()) + tiles <= Places; }

    // Everything in the row, in the order of the seats: tiles on their way and vanishing ones included.
    const std::vector<M3Item*>& Items() const { return row_; }
    // The tiles that have arrived and stay, in the order of their seats.
    std::vector<M3Item*> SeatedTiles() const;
    // The place of something in the row, or none.
    std::optional<int> SeatOf(const M3Item& item) const;
    // How many tiles of a kind are in the row, flying and vanishing ones included.
    int CountOf(int kind) const { return counts_[kind]; }
    bool HasTiles() const;
    // Whether a tile is on its way to a seat or back to the board.
    bool HasFlyingTiles() const { return !flying_.empty(); }
    // Whether nothing flies and nothing vanishes.
    bool IsAtRest() const { return flying_.empty() && IsSettled(); }

private:
    void HitSeatAbove(const M3Triple& triple);
    void SendBack(M3Item& tile, bool slowly);
    std::vector<M3Item*> SendLastBack(int count, bool slowly);
    void Align();
    bool IsSettled() const;

    M3Stage& stage_;
    std::vector<M3Item*> row_;
    std::vector<M3Item*> flying_;
    std::array<int, Kinds> counts_{};
    M3Item* lastLanded_ = nullptr;
    std::vector<M3Item*> m_ReviveBackItemList_;  // What a revive has sent and still flies,
    std::function<void()> m_ReviveCallback_;     // and what follows.
};
