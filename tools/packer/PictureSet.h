#pragma once

#include <map>
#include <mutex>
#include <string>
#include <string_view>

#include "Picture.h"

namespace packer {

// The pictures of things: tile faces, furniture, icons. They come as one archive, which stays in the user's
// cache folder and is fetched when it is missing. Nothing is read before the first picture is asked for.
class PictureSet {
public:
    // The thing of this code point, "1f353"; empty when the set has none. Refused, in one line, without the
    // archive and without a network.
    Picture Find(std::string_view code);
    // Gives it in the form in which SVG files hold pictures.
    std::string FindAsText(std::string_view code);

private:
    void Open();

    std::once_flag once_;
    std::string failure_;
    std::string archive_;
    std::map<std::string, std::string_view, std::less<>> members_;

    std::mutex mutex_;
    std::map<std::string, std::string, std::less<>> texts_;  // A sheet's parts all ask for the same ones.
};

}  // namespace packer
