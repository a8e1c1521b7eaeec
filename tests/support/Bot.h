#pragma once

#include <bitset>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

// Somebody plays the whole game, from the consent on, and knows no more of it than he sees: he taps what can
// be tapped, mostly what invites him or is green. In a level the careful player of the level generator
// chooses the tile, unless he slips.
//
// A sitting is a process of its own, as on a device. It ends by quitting or by a kill, in the middle of
// anything.
struct Sitting {
    std::filesystem::path folder;  // The player's.
    std::int64_t begin = 0;        // Milliseconds since 1970.
    double minutes = 0;            // Of game time.
    double slips = 0;              // The share of tiles that the player taps without looking.
    unsigned seed = 1;
    bool isKilled = false;
    bool neverPays = false;                  // Others buy every other time.
    std::optional<bool> watchesVideos = {};  // All or none; else as the player likes.
    std::filesystem::path settings;          // These name a server; empty: there is none, and no store.
    std::filesystem::path pictures;  // Where each window's first picture goes, and the last one; empty: none.

    // What the player has. A kill can cost the last moments, but nothing that was on the disk before.
    struct Belongings {
        int coins = 0, pieces = 0, rooms = 0, levels = 0;  // Rooms count when the next one opens.
        int openPlaces = 0;  // Where a piece could be bought next; none: all rooms are furnished.
        int track = 0;       // The level of the season's track that the player has reached.
        int event = 0;       // What events have left him: places of their rooms, and tiles of the beach.
        bool operator==(const Belongings&) const = default;
    };

    // What has come of it. Somebody else can read it even when he is killed.
    struct Diary {
        Belongings found, safe, last;  // At the start, on the disk for certain, and at the end.
        int fewestCoins = 0;           // Since they were last on the disk for certain.
        int thirdRoomAt = 0;           // Levels won when the third room was complete.
        int won = 0, lost = 0, earned = 0, spent = 0;
        int energy = 0, diamonds = 0, wonDiamonds = 0;
        int popUps = 0;  // The most windows that came up by themselves in one visit home.
        // Gifts and offers that came up by themselves at home; and the fewest levels won before one of them
        // that wants money or a video, since the last one or since he sat down.
        int offers = 0, closestSale = 99;
        int videos = 0, interstitials = 0;
        double emptyAfter = 0;  // Minutes until the player's energy was used up for the first time,
        int emptyAt = 0;        // and the level that he had come to.
        // The first thirty levels in which seats or clock have failed the player, also when he was helped.
        std::bitset<31> failed;
        double minutes = 0, onBoards = 0;  // Altogether, and with tiles to tap.
        char fault[4000] = {};             // What went wrong, and the last steps that led there.
    };
    Diary Play() const;
};
