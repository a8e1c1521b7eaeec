#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <set>
#include <string>

#include "Atlas.h"

namespace packer {

// The people of the story. On a sheet each of them lies in parts, which say themselves where they belong in
// the figure. content/people.json says what they do with them: one list of poses serves all, and whoever has
// habits of his own lays them over it.
//
//     "poses": {"happy": {"eyes": "happy", "mouth": "talk", "brows": 6, "tilt": 3, "arms": ["up", "down"]}},
//     "people": {"lady": {"always": {"arms": ["in", "in"]}, "suprise": {"arms": ["up", "up"]}}}
//
// Each becomes a template, "Prefabs/StorySpine/lady", whose Animator has the poses as its states. All parts
// lie in one atlas.
class People {
public:
    People(const std::filesystem::path& content, const std::filesystem::path& source);

    const std::set<std::string>& Names() const { return names_; }
    const std::set<std::string>& Poses() const { return poses_; }
    // What they are put together from.
    const std::shared_ptr<const Atlas>& Parts() const { return parts_; }
    const std::filesystem::path& Sheet() const { return sheet_; }
    // Everybody's template, by its path.
    const std::map<std::string, std::string>& Templates() const { return templates_; }

private:
    std::set<std::string> names_, poses_;
    std::filesystem::path sheet_;
    std::shared_ptr<const Atlas> parts_;
    std::map<std::string, std::string> templates_;
};

}  // namespace packer
