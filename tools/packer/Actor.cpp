/*
 * Splits the words at the space into a name and a pose, and looks up the person's number in the
 * cast. The checks go in order, as found may be read only when it is somebody in the cast.
 */
#include "Actor.h"

#include <fmt/format.h>

#include <algorithm>

#include "Sources.h"
#include "deco/story/formats/StoryTable.h"
#include "util/formats/ColumnText.h"

namespace packer {

Actor::Actor(const std::string& words, const std::vector<StoryNpcDataJson>& cast, const IsThere& isThere) {
    const auto parts = ReadParts(words, ' ');
    Require(parts.size() == 2, fmt::format("\"{}\" is nobody in a pose, as in \"neighbour happy\"", words));
    name = parts[0], pose = parts[1];
    const auto found = std::ranges::find(cast, name, &StoryNpcDataJson::spine_name);
    Require(found != cast.end(), fmt::format("there is nobody called \"{}\"", name));
    Require(isThere("pose", pose), fmt::format("there is no pose \"{}\"", pose));
    person = found->npcid;
}

}  // namespace packer
