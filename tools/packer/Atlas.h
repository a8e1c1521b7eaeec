#pragma once

#include <filesystem>
#include <set>
#include <string>
#include <vector>

class PictureSet;

// An atlas of content/atlases: which sprites it has, and how each comes about. Drawing them takes seconds,
// so the packer first asks for the fingerprint and draws only when that has changed.
class Atlas {
public:
    // Reads the source; its drawings lie in the folder content/drawings.
    Atlas(const std::filesystem::path& content, const std::filesystem::path& source);

    const std::string& Name() const { return name_; }
    std::set<std::string> Sprites() const;
    // Changes with everything that the finished atlas depends on.
    std::string Fingerprint() const;
    // Draws all sprites, arranges them on pages, and writes pages and index. Gives the files' names.
    std::set<std::string> Write(const std::filesystem::path& folder, PictureSet& things) const;

private:
    // How a sprite comes about, as the source tells it.
    struct Source {
        std::string name;
        std::string svg, thing, over;
        double size = 0, scale = 1;
        std::vector<double> at, hue;
        std::vector<int> border;
    };
    struct Sprite;
    Sprite Draw(const Source& source, PictureSet& things) const;

    std::filesystem::path file_, drawings_;
    std::string name_;
    std::vector<Source> sources_;
};
