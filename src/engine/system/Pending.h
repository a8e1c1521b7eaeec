#pragma once

#include <string_view>

// Marks an answer of something that isn't built yet, openly: the caller gets the neutral value ("no offer",
// "not ready"), and the log names the operation once.
//
//     return Pending("ActivitySubSystem::IsOpen", false);
void Pending(std::string_view operation);

template <class T>
T Pending(std::string_view operation, T answer) {
    Pending(operation);
    return answer;
}
