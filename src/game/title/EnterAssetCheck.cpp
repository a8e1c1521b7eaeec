#include "engine/ui/Button.h"
#include "game/loading/AssetCheck.h"

namespace {

constexpr int tapsOnEach = 7;

// Two places in the upper corners of the title that nobody sees. Who knows of them taps each seven times,
// three rounds in a row, and gets to the check of the game's files. One tap too many closes the way until the
// title comes again.
class EnterAssetCheck : public Component {
public:
    Ref<Button> left, right;
    FIELDS(EnterAssetCheck, left, right)

    void Created() override {
        left->tapped.Add(Bound(this, &EnterAssetCheck::LeftOnClick));
        right->tapped.Add(Bound(this, &EnterAssetCheck::RightOnClick));
    }

private:
    void LeftOnClick() {
        ++leftCnt_;
        Enter();
    }
    void RightOnClick() {
        ++rightCnt_;
        Enter();
    }
    void Enter() {
        if (leftCnt_ != tapsOnEach || rightCnt_ != tapsOnEach) return;
        if (loopTime_ == 0) return AssetCheck::CheckStart();
        --loopTime_;
        leftCnt_ = rightCnt_ = 0;
    }

    int leftCnt_ = 0, rightCnt_ = 0;
    int loopTime_ = 2;  // Rounds after this one.
};

REGISTER_COMPONENT(EnterAssetCheck);

}  // namespace
