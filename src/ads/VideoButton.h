#pragma once

#include <string>

#include "engine/objects/Component.h"

// A button that offers a video, and the word that takes its place while there is none. Both lie in one group,
// which has this component. It looks each second, for videos come, and go again.
class VideoButton : public Component {
public:
    // From when on the word may be there. Beside a price it comes only after a video: whoever was about to
    // tap on that would pay, if the price moved into its place.
    enum class Word { FromTheStart, AfterAVideo };

    static void Bind(SceneObject* group, const char* button, const char* word, const std::string& placement,
                     Word from = Word::FromTheStart);

    // Looks at once, and answers whether there has been a video so far.
    static bool Look(const SceneObject* group);
    // Whether a video would bring the player anything now; it would until this says no. Answers as Look does.
    static bool Offer(const SceneObject* group, bool isOffered);

    void Frame() override;

private:
    bool Update();

    Ref<SceneObject> button_, word_;
    std::string placement_;
    Word from_ = Word::FromTheStart;
    bool isOffered_ = true, hadVideo_ = false;
    double nextLook_ = 0;
};
