#pragma once

#include <string>
#include <vector>

// The game, started by its own server. Both end together, whichever ends first and however it ends.
class Child {
public:
    // Signals wait until Run has them. Call it before any thread begins: threads do as the one that makes
    // them.
    static void HoldSignals();
    // Waits until somebody ends this program.
    static void AwaitEnd();
    // Runs a program to its end and gives its exit code. Whoever ends this program ends that one first.
    static int Run(const std::vector<std::string>& arguments);
};
