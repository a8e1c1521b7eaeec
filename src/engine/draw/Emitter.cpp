/*
 * Moves a cloud of particles and paints each as a turned, tinted picture. Play begins a round, and
 * LateFrame carries the particles along, ages them, removes the old ones and emits new ones until
 * the round ends. Positions are kept in the object's own coordinates, even for particles that stay
 * in the world: MoveOn converts those whenever a step is made. Paint and Bounds only read what the
 * last step left.
 */
#include "engine/draw/Emitter.h"

#include <algorithm>
#include <numbers>
#include <random>
#include <utility>

#include "engine/draw/Painter.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Calm.h"
#include "engine/time/Clock.h"

namespace {

REGISTER_COMPONENT(Emitter);

// Chance falls alike in every run, so that two runs give the same picture.
float Random(float from, float to) {
    // All emitters share this source, so one more call anywhere shifts the values that follow.
    static std::minstd_rand source;
    return from + (to - from) * float(source() - source.min()) / float(source.max() - source.min());
}

Vec2 Towards(float degrees, float length) {
    const float angle = degrees * std::numbers::pi_v<float> / 180;
    return {std::cos(angle) * length, std::sin(angle) * length};
}

// The value at this share of a life, between evenly spaced ones.
template <class T>
T Along(const std::vector<T>& values, float share, const T& otherwise) {
    if (values.empty()) return otherwise;
    // With three values, a share of 0.75 gives place 1.5: halfway between the second and the
    // third. The end, or a single value, has no successor and takes the last one.
    const float place = std::clamp(share, 0.0f, 1.0f) * float(values.size() - 1);
    const std::size_t first = std::size_t(place);
    return first + 1 < values.size() ? Mix(values[first], values[first + 1], place - float(first))
                                     : values.back();
}

}  // namespace

void Emitter::Play() {
    // Particles of an earlier round live on; only the burst, the time and the debt start afresh.
    isPlaying_ = true;
    hasBurst_ = false;
    time_ = owed_ = 0;
}

// Ends the emission alone. IsAlive stays true until the last particle has gone.
void Emitter::Stop() { isPlaying_ = false; }

bool Emitter::IsAlive() const { return isPlaying_ || !particles_.empty(); }

void Emitter::Hidden() {
    isPlaying_ = false;
    particles_.clear();
    // Without a place, the way made while hidden doesn't count as movement, and the next LateFrame
    // makes a step at once.
    place_.reset();
}

// Gives the place that the object has come from, seen from where it is now. What stays in the world is left
// behind.
Vec2 Emitter::MoveOn() {
    const Placement& now = Owner().ToWorld();
    const Placement before = place_.value_or(now);
    // From the old place into the world, and from there into the new one. If the object has moved
    // by (3, 0), a particle at (1, 0) gets (-2, 0), and the result is (-3, 0). The first time both
    // places are the same.
    const auto seen = [&](Vec2 point) { return now.ApplyInverse(before.Apply(Vec3(point))).XY(); };
    if (simulationSpace == ParticleSpace::World)
        for (Particle& particle : particles_) particle.at = seen(particle.at);
    place_ = now;
    return seen({});
}

void Emitter::Emit(Vec2 from) {
    Particle particle;
    // The root spreads them evenly over the disc: half the radius holds a quarter of the area, and
    // is reached by a chance of 0.25.
    particle.at = from + Towards(Random(0, 360), radius * std::sqrt(Random(0, 1)));
    particle.speed = Towards(direction + Random(-spread, spread), speed + Random(-speedSpread, speedSpread));
    // Paint divides by the life, so it must stay above 0.
    particle.life = std::max(life + Random(-lifeSpread, lifeSpread), 0.01f);
    particle.turn = spin != 0 ? Random(0, 360) : 0;
    particle.spin = Random(-spin, spin);
    particles_.push_back(particle);
}

void Emitter::LateFrame() {
    waited_ += Clock::FrameTime();
    // Time goes on adding up in `waited_`, so the next step makes up for the frames left out here.
    if (place_ && !IsDue(movesPerSecond)) return;
    const float step = std::exchange(waited_, 0);
    const Vec2 last = MoveOn();
    for (Particle& particle : particles_) {
        particle.age += step;
        particle.speed.y -= fall * step;
        particle.at += particle.speed * step;
        particle.turn += particle.spin * step;
    }
    std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.life; });
    // Particles that are already out have been moved by now, so they finish their lives after a
    // stop.
    if (!isPlaying_) return;

    if (!hasBurst_)
        for (int i = 0; i < burst; ++i) Emit({});
    hasBurst_ = true;
    time_ += step;
    // A fast one leaves an even trail, not a heap for each frame.
    const Vec2 trail = simulationSpace == ParticleSpace::World ? last : Vec2();
    // Fractions are carried over: a debt of 1.7 emits one particle and leaves 0.7. In the world,
    // each starts somewhere between the object's present and last place.
    for (owed_ += rate * step + rateOverDistance * last.Length(); owed_ >= 1; --owed_)
        Emit(trail * Random(0, 1));
    if (time_ < duration) return;
    isPlaying_ = loop;  // What it still owes comes in the next round.
    hasBurst_ = false;
    time_ = 0;
}

void Emitter::Paint(Painter& painter) {
    const Sprite* picture = finder_.Find(sprite);
    if (!picture || !picture->texture) return;
    // The sprite's kept part, around the middle of the whole and with a longer side of 1.
    const float longest = std::max(picture->size.x, picture->size.y);
    // The picture may have lost its empty edges. For a size of 100 x 50, a start of (20, 10) and a
    // kept 40 x 30, left is -0.3, right 0.1, top 0.15 and bottom -0.15.
    const Vec2 shown = picture->trimSize == Vec2{} ? picture->size : picture->trimSize;
    const float left = (picture->trimStart.x - picture->size.x / 2) / longest,
                right = left + shown.x / longest;
    const float top = (picture->size.y / 2 - picture->trimStart.y) / longest,
                bottom = top - shown.y / longest;
    const Rect& part = picture->part;
    for (const Particle& particle : particles_) {
        const float share = particle.age / particle.life, size = Along(sizes, share, 0.0f);
        const Colour tint = Along(colours, share, {}) * colour;
        // The picture's two axes, turned with the particle and as long as its size. The texture's
        // y points down, so `part.y` belongs to the top.
        const Vec2 x = Towards(particle.turn, size), y = Towards(particle.turn + 90, size), at = particle.at;
        const PaintVertex corners[] = {{at + x * left + y * top, {part.x, part.y}, tint},
                                       {at + x * right + y * top, {part.Right(), part.y}, tint},
                                       {at + x * right + y * bottom, {part.Right(), part.Top()}, tint},
                                       {at + x * left + y * bottom, {part.x, part.Top()}, tint}};
        // The order of corners by which IsUpright in Drawing.cpp knows a rectangle.
        const int order[] = {0, 1, 2, 2, 3, 0};
        painter.DrawTriangles(picture->texture, corners, order);
    }
}

Rect Emitter::Bounds() const {
    if (particles_.empty()) return {};
    Vec2 least = particles_.front().at, most = least;
    for (const Particle& particle : particles_) {
        least = {std::min(least.x, particle.at.x), std::min(least.y, particle.at.y)};
        most = {std::max(most.x, particle.at.x), std::max(most.y, particle.at.y)};
    }
    // Half the greatest size is added on each side: middles from 1 to 4 and a size of 2 give a
    // start of 0 and a width of 5.
    const float edge = sizes.empty() ? 0 : *std::ranges::max_element(sizes) / 2;
    return {least.x - edge, least.y - edge, most.x - least.x + 2 * edge, most.y - least.y + 2 * edge};
}
