/*
 * Starts a program and passes on the request to end. The signals are blocked and fetched with
 * sigwait, so there are no handlers; HoldSignals has to come before Run and AwaitEnd.
 */
#include "Child.h"

#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <stdexcept>

static sigset_t Signals() {
    sigset_t signals;
    sigemptyset(&signals);
    for (const int signal : {SIGINT, SIGTERM, SIGHUP, SIGCHLD}) sigaddset(&signals, signal);
    return signals;
}

static int NextSignal() {
    const sigset_t signals = Signals();
    int signal = 0;
    sigwait(&signals, &signal);
    return signal;
}

void Child::HoldSignals() {
    const sigset_t signals = Signals();
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
}

void Child::AwaitEnd() {
    while (NextSignal() == SIGCHLD) continue;
}

int Child::Run(const std::vector<std::string>& arguments) {
    std::vector<char*> words;
    for (const std::string& argument : arguments) words.push_back(const_cast<char*>(argument.c_str()));
    words.push_back(nullptr);

    const pid_t parent = getpid();
    const pid_t child = fork();
    if (child < 0) throw std::runtime_error("the game can't start");
    if (child == 0) {
        prctl(PR_SET_PDEATHSIG, SIGTERM);
        if (getppid() != parent) _exit(1);  // The parent died before this was asked to tell.
        // A blocked signal stays blocked across execv, so without this the program would never get
        // its SIGTERM.
        const sigset_t signals = Signals();
        pthread_sigmask(SIG_UNBLOCK, &signals, nullptr);
        execv(words[0], words.data());
        _exit(127);
    }

    int status = 0;
    // A child that ends between waitpid and sigwait isn't missed: its SIGCHLD is blocked and stays
    // pending, so sigwait returns at once.
    while (waitpid(child, &status, WNOHANG) == 0)
        if (NextSignal() != SIGCHLD) kill(child, SIGTERM);
    // As shells do: 143 for a program ended by SIGTERM, which is 15.
    return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}
