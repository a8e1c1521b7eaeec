#pragma once

#include <optional>
#include <vector>

#include "engine/draw/Graphic.h"
#include "engine/draw/Sprite.h"

// Whether what is in the air comes along with the emitter, or stays in its place of the world.
enum class ParticleSpace { Local, World };
NAMES(ParticleSpace, Local, World)

// A small effect of many sprites: bursts, sparkles, dust. It starts when its object is shown.
class Emitter : public Graphic {
public:
    SpriteName sprite;
    int burst = 0;               // Sprites at once, at the start.
    float rate = 0;              // Sprites a second after that,
    float rateOverDistance = 0;  // and sprites for each unit that the object moves.
    float duration = 1;          // Seconds; then the effect ends, or begins anew.
    bool loop = false;
    float life = 0.6f, lifeSpread = 0.2f;
    float speed = 200, speedSpread = 80;  // In the object's units a second.
    float direction = 90, spread = 180;   // Degrees; half the opening angle.
    float fall = 0;                       // Pull downwards.
    float spin = 0;                       // Up to so many degrees a second, either way.
    float radius = 0;                     // How far from the object sprites can begin.
    std::vector<float> sizes = {40, 0};   // Over a sprite's life, evenly spaced.
    std::vector<Colour> colours = {{}};
    ParticleSpace simulationSpace = ParticleSpace::Local;
    float movesPerSecond = 0;  // For what floats slowly: see IsDue.
    FIELDS(Emitter, sprite, burst, rate, rateOverDistance, duration, loop, life, lifeSpread, speed,
           speedSpread, direction, spread, fall, spin, radius, sizes, colours, simulationSpace,
           movesPerSecond, order)

    Emitter() { catchesTouch = false; }

    void Play();
    void Stop();  // No new ones; those in the air live on.
    bool IsAlive() const;

    void Shown() override { Play(); }
    void Hidden() override;
    void LateFrame() override;
    void Paint(Painter& painter) override;
    Rect Bounds() const override;

private:
    struct Particle {
        Vec2 at, speed;
        float age = 0, life = 1, turn = 0, spin = 0;
    };
    Vec2 MoveOn();
    void Emit(Vec2 from);

    std::vector<Particle> particles_;
    float time_ = 0, owed_ = 0;
    float waited_ = 0;  // Since the last move.
    bool isPlaying_ = false, hasBurst_ = false;
    std::optional<Placement> place_;  // In the last frame, once it is shown.
    SpriteFinder finder_;
};
