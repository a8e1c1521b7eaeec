#pragma once

#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <functional>
#include <vector>

// Ends the game that is played here, and lets another one live in a process of its own until it is killed or
// its life is over. It must have lived: whatever it logs as an error, throws or expects in vain fails the
// test, and so does a life without an end.
void LiveAndDie(const std::function<void()>& live);

// For the game that lives there: so long after the first call it is killed, whatever it is doing then.
void DieIn(std::chrono::microseconds time);

// What a game notes down before it is killed, for whoever looks for it then.
template <class Note>
class Diary {
public:
    ~Diary() { std::fclose(file_); }
    void Write(const Note& note) const { (void)!write(fileno(file_), &note, sizeof note); }
    std::vector<Note> Read() const {
        std::vector<Note> notes;
        std::rewind(file_);
        for (Note note; std::fread(&note, sizeof note, 1, file_) == 1;) notes.push_back(note);
        return notes;
    }

private:
    std::FILE* const file_ = std::tmpfile();
};

// How many kills are the share of one of so many players: of KILLS=10000, or else of the usual number.
int ShareOfKills(int usual, int players = 8);

// Lets a game begin and then play in each frame, kills it at any moment, and looks at what it has left: again
// and again, until something is wrong. Each of four players takes his share.
void KillGames(int player, const std::function<void()>& begin, const std::function<void()>& play,
               const std::function<void()>& check);
