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

    // The two ways on. So many coins are shown once more when he comes home.
    static void PlayNext();
    static void GoHome(int coins);
};
