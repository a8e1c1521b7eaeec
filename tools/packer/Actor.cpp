#include "Actor.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "deco/story/formats/StoryTable.h"
#include "util/formats/ColumnText.h"

namespace packer {

Actor::Actor(const std::string& words, const std::vector<StoryNpcDataJson>& cast, const IsThere& isThere) {
    const auto require = [](bool holds, const std::string& otherwise) {
        if (!holds) throw std::invalid_argument(otherwise);
    };
    const auto parts = ReadParts(words, ' ');
    require(parts.size() == 2, fmt::format("\"{}\" is nobody in a pose, as in \"neighbour happy\"", words));
    name = parts[0], pose = parts[1];
    const auto found = std::ranges::find(cast, name, &StoryNpcDataJson::spine_name);
    require(found != cast.end(), fmt::format("there is nobody called \"{}\"", name));
    require(isThere("pose", pose), fmt::format("there is no pose \"{}\"", pose));
    person = found->npcid;
}

}  // namespace packer
