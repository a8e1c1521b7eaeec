#pragma once

#include <functional>
#include <vector>

#include "util/SceneObjectWrapper.h"

// Something round that needs room among the bubbles.
class IFDGNode {
public:
    virtual ~IFDGNode() = default;
    virtual float Size() const = 0;  // From edge to edge, in canvas units.
    virtual int Id() const = 0;
    virtual bool IsPin() const = 0;  // It stays, and others make way.
    virtual Vec3 GetPosition(Space space) const = 0;
};

// Pushes bubbles that cover each other apart, so that each can be read and tapped.
class BubbleFDG {
public:
    // Tells for each one that may move where it comes to rest, before this returns.
    void StartSimulatePos(const std::vector<const IFDGNode*>& nodes,
                          const std::function<void(int id, Vec2 place)>& onSetPosition) const;

private:
    struct FDGNode {
        int id;
        float size;
        bool isPin;
        Vec2 place, speed, force;
    };
    static void Repel(FDGNode& a, FDGNode& b);
    static bool Step(std::vector<FDGNode>& nodes);
};
