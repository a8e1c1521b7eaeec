#pragma once

#include <string>
#include <vector>

#include "TemplateCheck.h"

struct StoryNpcDataJson;

namespace packer {

// Somebody in a pose, as scenes and rooms write it: "neighbour happy".
struct Actor {
    // Throws std::invalid_argument when nobody in the cast is called so, or when there is no such pose.
    Actor(const std::string& words, const std::vector<StoryNpcDataJson>& cast, const IsThere& isThere);

    int person = 0;  // The number that the story gives the person.
    std::string name, pose;
};

}  // namespace packer
