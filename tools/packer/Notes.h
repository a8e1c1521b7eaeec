#pragma once

#include <filesystem>
#include <stdexcept>
#include <string>
#include <vector>

namespace packer {

// One sounding note of a piece.
struct Note {
    double start;   // Seconds from the beginning.
    double length;  // How long it is held; plucked and struck instruments ring on.
    int key;        // Its pitch as a MIDI key: 60 is C4.
    double force;   // How hard it is played, from 0 to 1.
    int voice;
};

// Who plays: one instrument with its place in the room.
struct Voice {
    std::string name;
    std::string instrument;
    int line = 0;         // Where the file asks for the instrument.
    double volume = 100;  // Percent.
    double touch = 60;    // How hard it is played, in percent: a softer touch sounds mellower.
    double left = 0;      // Percent to the left; below 0 it sits on the right.
    double roll = 0;      // Milliseconds from one note of a chord to the next, as a harp strums.
    int doubles = -1;     // Plays along with this voice wherever it has no bars of its own.
};

// A piece of music or a sound, as its notes say: what plays when, and how the whole is to end up.
struct Piece {
    std::filesystem::path file;
    std::vector<std::filesystem::path> others;  // Files that it took notes from, by "as".
    std::vector<Voice> voices;
    std::vector<Note> notes;  // In the order of time.
    double length = 0;        // Seconds up to the last bar line.
    bool loops = false;
    double level = 0;  // Decibels above or below the level that all pieces share.
    double room = 20;  // Percent of reverb.
    double cut = 0;    // Faded out after so many seconds; 0: rings as long as it likes.
};

// A mistake in a notes file: its text names the file, the line and what is wrong there.
class NotesError : public std::runtime_error {
public:
    NotesError(const std::filesystem::path& file, int line, const std::string& what);
};

// Reads a notes file. It is written the way music is read, in lines of bars, one line for each voice:
//
//     // What plays while one thinks.
//     tempo 88
//     loop
//     voice tune: Kalimba, volume 90, left 10
//     voice bass: Acoustic Bass, touch 50
//     voice shaker: drum Shaker, volume 30
//
//     section A
//     tune   | G4 - A B | D5 - - . | [E5 D] B4 A G | A - - . |
//     bass   | G2 . D3 . | G2 . B2 . | C3 . G2 . | D3 . A2 . |
//     shaker | . x . x |
//
//     section A2 like A
//     tune 3 | E5 G A G | B5 - - . |
//
//     play A A2
//
// A bar is shared evenly by what stands in it, so it is never too long: a note, a chord (C4+E+G), "." for a
// rest, "-" to hold the note before, "x" for a hit on a drum, and [ ] around what shares one place. A note
// without an octave stays in that of the note before. "!" behind a note plays it louder, "?" softer. "%"
// repeats the bar before. A voice with fewer bars than its section begins again.
//
// A voice that "doubles tune" plays along with it, to lend it its colour: "voice glow: Vibraphone, volume 40,
// doubles tune". "roll 30" strums its chords.
//
// "tune 3" writes from the third bar on; "like" begins with a copy of another section, which makes variations
// short. Without "section" and "play" the bars are the whole piece, and the name of an instrument may stand
// in place of a voice, so that a sound is one line: "Marimba | C5 |".
//
//     tempo 88      quarter notes a minute          beats 3     quarter notes in a bar, 4 unless told
//     swing 58      percent of a beat that the first eighth takes
//     loose 10      milliseconds that a hand may come late; notes also differ a little in force
//     loop          the end flows into the beginning
//     level -3      decibels above or below the common level
//     room 30       percent of reverb                cut 0.3     faded out after so many seconds
//     raise 2       half tones that everything is moved up
//     as btn_click  begins with the notes of the file beside this one; what follows changes them, and may
//                   give a voice to another instrument
Piece ReadNotes(const std::filesystem::path& file);

// The name of a pitch as notes files write it: 60 is "C4".
std::string NameOfKey(int key);

}  // namespace packer
