#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "Atlas.h"
#include "engine/data/Fields.h"

struct HomeTable;

namespace packer {

// A set of faces for the tiles, as one file of content/tiles describes it: twenty things of the picture set
// or drawings of our own, from the easiest to tell apart on, since easy levels use the first ones only. The
// rest is made from them: the atlas that levels play with, the pictures of the set in rewards and in the
// inventory, and its row.
//
//     {"id": 100101, "type": 1, "colour": "#F9A9C1", "things": ["1f352", "things.svg#mitten", ...]}
class TileSet {
public:
    // Refused are sets without exactly twenty different things, and ids that rewards take for something else.
    TileSet(const std::filesystem::path& content, const std::filesystem::path& source);

    int Id() const { return head_.id; }
    const std::string& Text() const { return text_; }
    // The faces on wooden tiles and on flat cards, and what levels lay over and below them.
    const Atlas& Faces() const { return *faces_; }
    // Adds the pictures that stand for the whole set to the atlas where the game looks for them.
    void AddPictures(Atlas& atlas, PictureSet& things) const;
    // Adds its row to the tables of the home.
    void AddRow(HomeTable& table) const;

private:
    struct Head {
        int id = 0;
        int type = 0;   // 0: everybody has it from the start. Full sets pass tiles on within their type.
        Colour colour;  // Of its card in the inventory.
        std::vector<std::string> things;
        FIELDS(Head, id, type, colour, things)
    };
    std::string WrongWith() const;
    Picture DrawIcon(PictureSet& things, float scale) const;
    Picture DrawPile(PictureSet& things, float scale) const;
    Picture DrawCard(float scale) const;

    std::string text_;
    Head head_;
    std::optional<Atlas> faces_;
};

}  // namespace packer
