/*
 * Measures what a frame of 300 turning sprites costs, drawn or not, and how long the list of
 * visible graphics takes. A Stage sets up the renderer, a source that serves one atlas from
 * memory, a camera and the sprites, and takes them down at the end of each benchmark. The bare
 * drawing borrows the renderer and the atlas texture of that Stage, so it can only run while one
 * lives.
 */
#include <SDL.h>
#include <benchmark/benchmark.h>

#include <chrono>
#include <fstream>
#include <numbers>

#include "engine/data/Resources.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/RendererState.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/Texture.h"
#include "engine/objects/ObjectWorld.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Program.h"

namespace {

constexpr int width = 1365, height = 768, sprites = 300;
constexpr float side = 84;

// A round toy of its own shade for each pixel, with the empty margin that packed sprites have.
Pixels Toy() {
    // Two pixels are added on each side: the picture is 88 wide, and the 84 of the toy start at 2,
    // as the rect in the atlas below says.
    Pixels pixels{int(side) + 4, int(side) + 4, {}};
    const float middle = pixels.width / 2.0f;
    for (int y = 0; y < pixels.height; ++y)
        for (int x = 0; x < pixels.width; ++x) {
            // Half a pixel is added to measure from the centre of the pixel.
            const bool isInside = std::hypot(x + 0.5f - middle, y + 0.5f - middle) < side / 2;
            for (int value : {x * 2, y * 2, 120, isInside ? 255 : 0})
                pixels.rgba.push_back(std::uint8_t(value));
        }
    return pixels;
}

// Turns by itself, each in its own place.
class Spinner : public Component {
public:
    // A fixed step for each frame, whatever time has passed, so the bare drawing can work out its
    // angle from a frame number alone.
    void Frame() override { Owner().SetTurn(Owner().Turn() + 1.5f); }
};

// Spreads the sprites without chance, so each run has the same overlaps. Sprite 7 gets 1477 % 1365
// = 112 and 679.
Vec2 PlaceOf(int i) { return {float(i * 211 % width), float(i * 97 % height)}; }

// 300 turning sprites of one atlas.
class Stage {
public:
    explicit Stage(Renderer::Target target) {
        Renderer::Choose(target, width, height);
        Renderer::Open();
        // The picture is encoded once, when the lambda is made. Every path but that of the atlas
        // description is answered with it, whatever kind is asked for.
        Resources::SetSource([png = Toy().ToPng()](const std::string& path, ResourceKind) {
            return path == "Atlases/Toys" ? std::optional<std::string>(
                                                R"({"pages": ["Toys.png"], "sprites": {"toy":
                                            {"page": 0, "rect": [2, 2, 84, 84], "size": [84, 84]}}})")
                                          : png;
        });
        SceneObject::Make("Camera").Add<Camera>();
        for (int i = 0; i < sprites; ++i) {
            SceneObject& toy = SceneObject::Make("Toy");
            // Places count from a corner, the world from its middle, with 100 pixels to a unit:
            // sprite 0 lands at (-6.825, -3.84).
            toy.SetPosition((PlaceOf(i) - Vec2{width, height} / 2) / 100);
            toy.Add<SpriteRenderer>().sprite = "Toys/toy";
            toy.Add<Spinner>();
        }
        // One frame goes by before the timing starts, so that work done only in the first one
        // isn't counted.
        Program::Frame(1.0 / 60);
    }
    // The objects go first and the renderer last, because SDL destroys the textures of a renderer
    // together with it.
    ~Stage() {
        ObjectWorld::Instance().Clear();
        Atlases::Unload("Toys");
        Resources::SetSource(nullptr);
        Renderer::Close();
    }
};

// Pictures without a display are only finished when somebody looks at them.
void Finish() {
    SDL_Renderer* renderer = RendererState::Instance().sdl;
    Uint32 pixel;
    const SDL_Rect one{0, 0, 1, 1};
    // Reading a single pixel back makes SDL carry out the calls it has queued. Without it, the
    // time measured could end before the drawing does. The 4 is the length in bytes of a row of
    // one pixel.
    SDL_RenderReadPixels(renderer, &one, SDL_PIXELFORMAT_RGBA32, &pixel, 4);
    SDL_RenderPresent(renderer);
}

// The same picture by the shortest way there is: all triangles in one call.
void DrawBare(int frame) {
    SDL_Renderer* renderer = RendererState::Instance().sdl;
    // Kept between calls, so that after the first frame no memory has to be asked for.
    static std::vector<SDL_Vertex> vertices;
    static std::vector<int> indices;
    vertices.clear();
    indices.clear();
    // The angle is negative because y points down in SDL. Half a side is 42 + 1 = 43, which takes
    // in one pixel of the empty margin.
    const float angle = float(frame) * -1.5f * std::numbers::pi_v<float> / 180, half = side / 2 + 1;
    const float x = std::cos(angle) * half, y = std::sin(angle) * half;
    // Texture places from 1/88 to 87/88 span 86 texels, just the 2 * 43 pixels of the square, so
    // the toy keeps its size.
    const float low = 1 / (side + 4), high = 1 - low;
    for (int i = 0; i < sprites; ++i) {
        const int first = int(vertices.size());
        const Vec2 at{PlaceOf(i).x, height - PlaceOf(i).y};
        const SDL_Color white{255, 255, 255, 255};
        vertices.push_back({{at.x - x + y, at.y - y - x}, white, {low, low}});
        vertices.push_back({{at.x + x + y, at.y + y - x}, white, {high, low}});
        vertices.push_back({{at.x + x - y, at.y + y + x}, white, {high, high}});
        vertices.push_back({{at.x - x - y, at.y - y + x}, white, {low, high}});
        // Two triangles that share the diagonal from corner 0 to corner 2.
        for (int corner : {0, 1, 2, 2, 3, 0}) indices.push_back(first + corner);
    }
    Texture& texture = *Atlases::Find("Toys/toy")->texture;
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
    SDL_RenderClear(renderer);
    SDL_RenderGeometry(renderer, texture.OnScreen(), vertices.data(), int(vertices.size()), indices.data(),
                       int(indices.size()));
}

template <class F>
double Seconds(const F& run) {
    const auto begin = std::chrono::steady_clock::now();
    run();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
}

// The second number in statm is the resident memory in pages, counted here as 4096 bytes each:
// 25000 pages give 102.4. Where the file can't be read, the result is 0.
double Megabytes() {
    std::ifstream file("/proc/self/statm");
    double total = 0, resident = 0;
    file >> total >> resident;
    return resident * 4096 / 1e6;
}

// Whole frames of the game against the bare calls, in turns, so that both meet the same machine.
void TurningSprites(benchmark::State& state) {
    const Stage stage(Renderer::Target::Picture);
    double whole = 0, bare = 0;
    int frame = 0;
    for (auto _ : state) {
        const double one = Seconds([] {
            Program::Frame(1.0 / 60);
            Finish();
        });
        // Only the time of the whole frame goes to the benchmark as its own. The bare time shows
        // up in the counters, where times_bare says how many times longer the whole frame takes.
        bare += Seconds([&] {
            DrawBare(++frame);
            Finish();
        });
        whole += one;
        state.SetIterationTime(one);
    }
    state.counters["bare_ms"] = bare * 1000 / double(state.iterations());
    state.counters["times_bare"] = whole / bare;
    state.counters["MB"] = Megabytes();
}
// A fixed number, since finding one by trying would open several renderers, and count the memory of all.
BENCHMARK(TurningSprites)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(600);

void FrameThatIsNotDrawn(benchmark::State& state) {
    const Stage stage(Renderer::Target::Nothing);
    for (auto _ : state) Program::Frame(1.0 / 60);
    // Makes sure that the components really ran, since a world standing still would give a fine
    // but empty number.
    if (SceneObject::FindActive("Toy")->Turn() == 0) state.SkipWithError("nothing turns");
}
BENCHMARK(FrameThatIsNotDrawn)->Unit(benchmark::kMillisecond);

// What a touch has to ask for.
void WhatIsVisible(benchmark::State& state) {
    const Stage stage(Renderer::Target::Nothing);
    // The result is handed to the library so that the compiler can't drop the call.
    for (auto _ : state) benchmark::DoNotOptimize(Camera::Visible());
}
BENCHMARK(WhatIsVisible)->Unit(benchmark::kMillisecond);

}  // namespace
