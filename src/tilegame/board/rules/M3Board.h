#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "tilegame/board/rules/M3GameCollectionBanner.h"
#include "tilegame/board/rules/M3Layer.h"
#include "tilegame/board/rules/M3SeatObjects.h"
#include "tilegame/board/rules/M3Stage.h"

class RandomSource;
struct M3LevelLayout;

// The rules of a level, without picture, sound or clock: how the board is laid out and dealt, which tiles are
// open, what a tap does, and when everything is cleared. The scene, the solver and the tests play by the same
// ones.
class M3Board {
public:
    explicit M3Board(M3Stage& stage) : banner_(stage), stage_(stage) {}
    M3Board(const M3Board&) = delete;  // Its lists point to its own tiles.

    // ---- A new board ----

    // Lays out the tiles, still without faces, and empties the seats. The layout must be without fault.
    void Build(std::shared_ptr<const M3LevelLayout> layout);
    // The second board of a level: counts go on, and what is no tile keeps its seat and its hits.
    void BuildSecond(std::shared_ptr<const M3LevelLayout> layout);
    // Gives every tile its face, from this many kinds, so that the open ones offer three alike at once.
    void Deal(int difficulty, RandomSource& random);
    // Puts something into the next seat, before the first tile comes.
    M3BannerBlocker& AddBannerBlock(LevelBannerBlockData data);
    M3BannerTreasure& AddBannerTreasure(LevelBannerTreasureData data);
    // Takes everything away.
    void Clear();
    // Triples, taps and hits of the treasure box are counted from now on.
    void ResetCounts();
    // Differs for each board: whoever reports something late first looks whether it is still the same one.
    int Number() const { return number_; }

    // ---- Play ----

    // Sends an open tile to the seats. Gives its seat, or -1 when the tap is refused.
    int Tap(M3Item& tile);
    // Whether the player has another move: a tile lies there, and a seat is free for it. If not, what is on
    // its way decides.
    bool CanGoOn() const { return HasTilesLeft() && !banner_.WillOverflow(); }

    // ---- Help ----
    // Each of these does nothing when it finds nothing to do; the questions tell beforehand, so that nobody
    // pays for that.

    // The open tiles that would complete three alike with what is in the row; empty when no kind can be
    // completed.
    std::vector<M3Item*> TilesToHint() const;
    // Sends tiles to the seats, covered ones too, so that three alike come together.
    bool CanAutoMatch() const;
    void AutoMatch(RandomSource& random);
    // Deals the faces on the board anew. What the seats wait for lies open afterwards.
    bool CanShuffle() const;
    void Shuffle(RandomSource& random);
    // What a revive fetches to complete so many kinds of the row, in its order.
    std::vector<M3Item*> TilesForRevive(int kinds, RandomSource& random) const;
    // Sends a tile to the seats from wherever it lies. Gives its seat.
    int Fetch(M3Item& tile, TileClickType by);

    // ---- What the stage reports ----

    // A tile is on its way to the seats: what it alone covered can be tapped from now on.
    void TileLeft(const M3Item& tile);
    void TileLanded(M3Item& tile) { banner_.Landed(tile); }
    // A tile lies in its old place again, and covers what is below it.
    void TileReturned(M3Item& tile);
    void TripleVanished(const M3Triple& triple);

    // ---- How it stands ----

    const std::vector<M3Layer>& Layers() const { return layers_; }
    std::vector<M3Layer>& Layers() { return layers_; }
    // Every tile that is still in play: on the board, flying or seated.
    const std::vector<M3Item*>& LeftItems() const { return left_; }
    // Those of them that lie on the board, covered ones too.
    std::vector<M3Item*> TilesOnBoard() const;
    // The open tiles, in the order in which they came free. A tile stays listed until its triple is gone.
    const std::vector<M3Item*>& TopItems() const { return top_; }
    // How many tiles would come free if this one left the board now.
    int FreedBy(const M3Item& tile) const;
    // The tile with this number, if it is still in play.
    M3Item* Find(int id) const;
    M3GameCollectionBanner& Banner() { return banner_; }
    const M3GameCollectionBanner& Banner() const { return banner_; }
    bool IsCleared() const { return left_.empty() && !banner_.HasTiles(); }

    int TotalMatchCount() const { return totalMatches_; }
    int TileCrashCount() const { return crashes_; }  // Triples cleared.
    int TileClickCount() const { return clicks_; }
    // How often the treasure box has been opened.
    int TreasureCrashCount() const { return treasures_.empty() ? 0 : treasures_[0].m_CurCrashCount; }
    // The largest distance of a tile from the layout's origin, in hundredths of a tile, and a little more.
    int ExtentX() const { return extentX_; }
    int ExtentY() const { return extentY_; }

private:
    // What a tile's place means for the others. It follows from the layout alone.
    struct Cover {
        std::vector<int> above;  // The tiles that cover it.
        std::vector<int> below;  // The tiles that it covers.
    };

    bool HasTilesLeft() const;
    void ClearTiles();
    void LayOut(std::shared_ptr<const M3LevelLayout> layout);
    void PlaceTiles();
    void FindCovers();
    bool IsCovered(const M3Item& tile) const;
    void SetOpen(M3Item& tile, bool open);

    M3GameCollectionBanner banner_;
    M3Stage& stage_;
    std::shared_ptr<const M3LevelLayout> layout_;
    std::vector<Cover> covers_;
    std::vector<int> openFirst_;
    std::vector<M3Layer> layers_;
    std::vector<M3Item*> items_;  // Every tile, by its index.
    std::vector<M3Item*> left_;
    std::vector<M3Item*> top_;
    std::deque<M3BannerBlocker> blockers_;  // Blockers never move in memory.
    std::deque<M3BannerTreasure> treasures_;
    int number_ = 0;
    int totalMatches_ = 0, crashes_ = 0, clicks_ = 0;
    int extentX_ = 0, extentY_ = 0;
};
