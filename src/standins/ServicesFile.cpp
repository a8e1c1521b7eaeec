/*
 * Writes lines to a text file that the first call opens and empties, flushing after each.
 */
#include "standins/ServicesFile.h"

#include <fstream>
#include <mutex>

#include "engine/system/Program.h"

void NoteServiceCall(std::string_view line) {
    static std::mutex lock;
    const std::lock_guard guard(lock);
    static std::ofstream file(Program::Started().data / "services.txt");
    file << line << std::endl;  // For whoever watches it grow.
}
