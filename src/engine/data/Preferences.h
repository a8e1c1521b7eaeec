#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

#include "engine/objects/Callback.h"

// Small values that outlive the program. What one frame writes becomes durable together: a killed game finds
// all of it or nothing. A thread of its own brings it to the disk, and no frame waits for that.
//
// There are two files. The second one is a copy from a time when everything was in order, and takes the place
// of the first when that can't be read; whatever can't be read is put aside, never deleted.
namespace Preferences {

// Opens the store in this folder; throws, with a line for the player, when it can't be written.
void Open(const std::filesystem::path& folder);
// Waits until everything is on the disk.
void Close();

std::int64_t GetInt(std::string_view key, std::int64_t otherwise = 0);
double GetFloat(std::string_view key, double otherwise = 0);
std::string GetText(std::string_view key, std::string_view otherwise = {});
void SetInt(std::string_view key, std::int64_t value);
void SetFloat(std::string_view key, double value);
void SetText(std::string_view key, std::string_view value);
// A long text that has to go through a function first, such as a cipher. The writing thread runs it; GetText
// gives its result.
using Encode = std::function<std::string(const std::string& text)>;
void SetText(std::string_view key, std::string text, Encode encode);
bool Has(std::string_view key);
void Delete(std::string_view key);
void DeleteAll();

// Waits until everything written so far is on the disk, or the disk has refused it once more. For the moments
// after which there may be none: the program is paused or ends.
void Flush();
// Calls back at the beginning of the first frame that finds everything written so far on the disk.
void AfterWritten(Callback<> callback);

// For how long the disk has refused what was written, because it is full, for example; 0 while all is well.
// Writing is tried again every second, and nothing is lost as long as the game runs.
double SecondsRefused();

// Says that all values are in order, so that the second file may be made from them.
void KeepCopy();
// Says that a value can't be read: the file is put aside, for this reason, and the second one takes its
// place, or an empty one.
void FallBack(std::string_view reason);

// For the frame loop. A frame that waits hears of everything that the frame before has written, so that runs
// without a window stay alike.
void BeginFrame(bool waits);
void EndFrame();

}  // namespace Preferences
