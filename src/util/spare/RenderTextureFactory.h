#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <tuple>
#include <vector>

#include "framework/SubSystem.h"

class Camera;
class Texture;

// A picture that a camera draws into when it is asked to, for a widget that shows it.
struct RenderTexture {
    std::string name;
    int width = 0, height = 0, depth = 0;
    int antiAliasing = 0;              // Draws so many times as wide and high, for smoother edges.
    std::shared_ptr<Texture> picture;  // None before the first time.

    void Take(const Camera& camera);
};

// Lends pictures for cameras to draw into. What comes back waits for the next one who wants its size.
class RenderTextureFactory : public GlobalSystem<RenderTextureFactory>, public IInitable {
public:
    void Init() override {}
    void Release() override;

    std::shared_ptr<RenderTexture> Create(const std::string& name, int width, int height, int depth);
    void Destroy(const std::shared_ptr<RenderTexture>& texture);
    // Frees all that nobody has borrowed.
    void ClearUnUsed() { _unusedRenderTexture_.clear(); }

    // How smooth all pictures are, those on loan included; it comes from the quality level.
    void SetAntiAliasing(int level);
    int AntiAliasing() const { return antiAliasing_; }

private:
    using Size = std::tuple<int, int, int>;
    std::map<Size, std::vector<std::shared_ptr<RenderTexture>>> _unusedRenderTexture_;
    std::set<std::shared_ptr<RenderTexture>> _usingRenderTexture_;
    int antiAliasing_ = 2;
};
