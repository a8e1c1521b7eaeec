#pragma once

#include <map>
#include <memory>
#include <string>

#include "framework/Manager.h"

class Texture;

// The faces of the social network's members, by their numbers: also of those whom it hasn't introduced as
// friends.
class FacebookPicMgr : public Manager<FacebookPicMgr> {
public:
    using Answer = Callback<const std::string& /*id*/, const std::shared_ptr<Texture>&>;

    // Gives the picture, at once when it is known. Without a number there is none; when it can't be had,
    // nobody is called.
    void GetFacebookPic(const std::string& id, Answer callback);

private:
    std::map<std::string, std::shared_ptr<Texture>> mFacebookPicCacheDict_;
};
