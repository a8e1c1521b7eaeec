#include "util/CommonUtils.h"
#include "engine/objects/SceneObject.h"
#include "ui/currency/CurrencyUtils.h"
#include "util/spare/Tags.h"

namespace {

constexpr Vec3 full{1, 1, 1};
// On squarish screens dialogs are drawn a little smaller.
constexpr float padScale = 0.83f;

// How large an object was before a press made it pulse, and the pulse; known by where the object stands.
struct Pulse {
    Vec3 scale;
    Tween tween;
};
std::map<std::string, Pulse>& Pulses() {
    static std::map<std::string, Pulse> pulses;
    return pulses;
}

std::string PulseKey(const SceneObject& object, const std::string& key) {
    const SceneObject* parent = object.Parent();
    const SceneObject* grandparent = parent ? parent->Parent() : nullptr;
    return key + "#" + (grandparent ? grandparent->name : "") + "#" + (parent ? parent->name : "") + "#" +
           object.name;
}

}  // namespace

void CommonUtils::TweenOpen(SceneObject& object, bool adjustPad) {
    const Vec3 base = full * (adjustPad && IsLE_16_10() ? padScale : 1);
    object.SetScale(0);
    TweenSequence().Append(Tween::Scale(object, base * 1.1f, 0.15f)).Append(Tween::Scale(object, base, 0.1f));
}

void CommonUtils::TweenClose(SceneObject& object, std::function<void()> callback) {
    object.SetScale(1);
    TweenSequence()
        .Append(Tween::Scale(object, full * 1.1f, 0.15f))
        .Append(Tween::Scale(object, full, 0.1f))
        .OnComplete(std::move(callback));
}

void CommonUtils::TweenBuyBoost(SceneObject& object) {
    TweenSequence().Append(Tween::Scale(object, full * 1.2f, 0.1f)).Append(Tween::Scale(object, full, 0.05f));
}

std::vector<SceneObject*> CommonUtils::FindDoScaleChildren(SceneObject& object) {
    if (!object.IsActiveSelf()) return {};
    std::vector<SceneObject*> found;
    if (Tags::Has(object, Tags::DoScale)) found.push_back(&object);
    for (std::size_t i = 0; i < object.ChildCount(); ++i) {
        const auto below = FindDoScaleChildren(object.Child(i));
        found.insert(found.end(), below.begin(), below.end());
    }
    return found;
}

void CommonUtils::DoScale(SceneObject& object, const std::string& doScaleKey, bool checkTag) {
    const auto targets = checkTag ? FindDoScaleChildren(object) : std::vector{&object};
    for (SceneObject* target : targets) {
        const std::string key = PulseKey(*target, doScaleKey);
        // A second press begins anew from the size before the first one.
        if (const auto running = Pulses().find(key); running != Pulses().end()) {
            running->second.tween.Kill();
            target->SetScale(running->second.scale);
        }
        const Vec3 scale = target->Scale();
        TweenSequence pulse;
        pulse.Append(Tween::Scale(*target, scale * 1.1f, 0.08f)).Append(Tween::Scale(*target, scale, 0.08f));
        pulse.OnComplete([key] { Pulses().erase(key); });
        Pulses()[key] = {scale, pulse};
    }
}

void CommonUtils::AotuFlyDiamonds(const SceneObject& start) {
    if (CurrencyUtils::InsUi()) CurrencyUtils::flyRewardItem(ResourceId::Diamond, start);
}
