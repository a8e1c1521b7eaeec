#include "deco/decorating/BubbleFDG.h"

#include <algorithm>

namespace {

constexpr float fdgRepulsion = 900000;
constexpr float fdgDamping = 0.2f;  // How much of the speed is left after each step.
constexpr float fdgThreadhold = 0.1f;
constexpr float fdgMovableNodeMass = 3;
constexpr float nearest = 10;  // Nobody pushes harder than from here.
constexpr float stepTime = 0.03f;
constexpr int mostSteps = 50;

}  // namespace

void BubbleFDG::StartSimulatePos(const std::vector<const IFDGNode*>& nodes,
                                 const std::function<void(int, Vec2)>& onSetPosition) const {
    std::vector<FDGNode> all;
    for (const IFDGNode* node : nodes)
        all.push_back({node->Id(), node->Size(), node->IsPin(), node->GetPosition(Space::Self).XY()});
    for (int step = 0; step < mostSteps; ++step)
        if (Step(all)) break;
    for (const FDGNode& node : all)
        if (!node.isPin) onSetPosition(node.id, node.place);
}

// Two that touch push each other away, the stronger the nearer they are.
void BubbleFDG::Repel(FDGNode& a, FDGNode& b) {
    const Vec2 apart = a.place - b.place;
    const float distance = apart.Length() + 0.1f;
    if ((a.size + b.size) / 2 < distance) return;
    // Two at the same point need a direction, and must not fly off the screen.
    const Vec2 away = apart == Vec2() ? Vec2{1, 0} : apart / apart.Length();
    const float share = a.isPin || b.isPin ? 1 : 0.5f;
    const Vec2 push = away * (fdgRepulsion / (share * std::max(distance, nearest)));
    if (!a.isPin) a.force += push;
    if (!b.isPin) b.force -= push;
}

// True once all have come to rest.
bool BubbleFDG::Step(std::vector<FDGNode>& nodes) {
    for (std::size_t i = 0; i < nodes.size(); ++i)
        for (std::size_t j = i + 1; j < nodes.size(); ++j) Repel(nodes[i], nodes[j]);
    float energy = 0;
    for (FDGNode& node : nodes) {
        node.speed = (node.speed + node.force * (stepTime / fdgMovableNodeMass)) * fdgDamping;
        node.place += node.speed * stepTime;
        node.force = {};
        energy += fdgMovableNodeMass * node.speed.Length() * node.speed.Length() / 2;
    }
    return energy < fdgThreadhold;
}
