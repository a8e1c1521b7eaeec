#pragma once

// What lies between the title and the home. The windows for accounts will join it.
class LoginController {
public:
    // Makes the player's home ready, for whoever he is by now: his tables, what waits for him in the story
    // and the guide, his rooms.
    static void DoSomeInit();

private:
    static void initRoomFirstTime();
};
