/*
 * Gives the board tests a board with themselves as its stage: the board's reports of hits,
 * triples, wins and a full row are written into plain fields that a case can read. Nothing lands
 * or vanishes by itself; a case calls Land, or the board directly, in the order it wants to try.
 */
#pragma once

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "tilegame/board/rules/M3Board.h"
#include "tilegame/progression/formats/M3LevelLayout.h"

// A board whose flights end when the test says so.
class M3BoardTest : public testing::Test, public M3Stage {
protected:
    void Build(std::vector<M3LevelLayer> layers) {
        board.Build(std::make_shared<M3LevelLayout>(M3LevelLayout{std::move(layers)}));
    }

    // Open tiles side by side, one for each letter, with a kind for each letter.
    void Lay(const std::string& kinds) {
        M3LevelLayer layer;
        // Tiles are 100 wide, so at this distance they don't cover each other, and they lie in one
        // layer. Each can be tapped at once.
        for (int i = 0; i < int(kinds.size()); ++i) layer.t.push_back({100 * i, 0});
        Build({layer});
        for (int i = 0; i < int(kinds.size()); ++i) Tile(i).kind = kinds[i] - 'A';
    }
    M3Item& Tile(int index, int layer = 0) { return board.Layers()[layer].items[index]; }

    int Tap(int index) { return board.Tap(Tile(index)); }
    void Land(int first, int last) {
        for (int i = first; i <= last; ++i) board.TileLanded(Tile(i));
    }
    void TapAndLand(int first, int last) {
        for (int i = first; i <= last; ++i) {
            EXPECT_GE(Tap(i), 0);
            // Each tile lands before the next is tapped, so a third one of a kind is reported in
            // vanishing straight away.
            Land(i, i);
        }
    }
    std::string Row() {
        std::string row;
        for (const M3Item* item : board.Banner().Items())
            row += item->IsTile() ? char('A' + item->kind) : '#';
        return row;
    }

    void BlockerHit(M3BannerBlocker& blocker) override { hits += blocker.IsGone() ? "gone " : "hit "; }
    void TreasureHit(M3BannerTreasure&, const TreasureGiveOnce& reward) override {
        hits += std::to_string(reward.id) + " ";
    }
    void TripleVanishes(const M3Triple& triple) override { vanishing.push_back(triple); }
    // Counts the wins instead of noting one, so that a win reported twice shows up as 2.
    void TripleGone(const M3Triple&, bool isLast) override { wins += isLast; }
    void RowFull() override { ++fullRows; }

    M3Board board{*this};
    std::string hits;
    std::vector<M3Triple> vanishing;
    int wins = 0, fullRows = 0;
};
