#pragma once

#include <vector>

#include "engine/draw/Graphic.h"
#include "engine/draw/Sprite.h"

// A small effect of many sprites: bursts, sparkles, dust. It starts when its object is shown.
class Emitter : public Graphic {
public:
    SpriteName sprite;
    int burst = 0;       // So many at once, at the start.
    float rate = 0;      // So many a second after that.
    float duration = 1;  // For so long; then it ends, or begins anew.
    bool loop = false;
    float life = 0.6f, lifeSpread = 0.2f;
    float speed = 200, speedSpread = 80;  // In the object's units a second.
    float direction = 90, spread = 180;   // Degrees; half the opening angle.
    float fall = 0;                       // Pull downwards.
    float spin = 0;                       // Up to so many degrees a second, either way.
    float radius = 0;                     // Where they begin, around the object.
    std::vector<float> sizes = {40, 0};   // Over their life, evenly spaced.
    std::vector<Colour> colours = {{}};
    FIELDS(Emitter, sprite, burst, rate, duration, loop, life, lifeSpread, speed, speedSpread, direction,
           spread, fall, spin, radius, sizes, colours, order)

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
    void Emit();

    std::vector<Particle> particles_;
    float time_ = 0, owed_ = 0;
    bool isPlaying_ = false, hasBurst_ = false;
    SpriteFinder finder_;
};
