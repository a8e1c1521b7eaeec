#pragma once

// The player's way from "Well done!" to his next level, or home: the treasures of the seats, then the chest,
// or else the coins. He owns all of it already; this is how he gets to know. An event or the train may go on
// in its own way. Whichever window is missing on the way counts as seen.
struct AfterWin {
    // "Well done!" has gone.
    static void Begin();

    // As long as a single piece stands at home, the way on leads there: the coins pay for the second, and the
    // player sees what he plays for.
    static bool LeadsHome();

    // He has watched the video that brings these coins once more.
    static void GiveCoinsAgain(int coins);

    // The ways on: into the next level, or that of the event, or home. So many coins are shown once more when
    // the player comes there.
    static void PlayNext();
    static void PlayNextOfEvent();
    static void GoHome(int coins);
};
