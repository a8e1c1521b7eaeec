/*
 * Plays or stops emitters, one or a whole list. Each call ends in ForEach, which gets the Emitter
 * method to run as a pointer.
 */
#pragma once

#include <vector>

#include "engine/draw/Emitter.h"
#include "engine/objects/SceneObject.h"

// Starts and stops effects, alone or with all that lie below them.
class ParticleSystemUtils {
public:
    static void Play(Emitter* ps, bool withChildren) { ForEach(ps, withChildren, &Emitter::Play); }
    static void Stop(Emitter* ps, bool withChildren) { ForEach(ps, withChildren, &Emitter::Stop); }
    static void Play(const std::vector<Emitter*>& pss, bool withChildren) {
        for (Emitter* ps : pss) Play(ps, withChildren);
    }
    static void Stop(const std::vector<Emitter*>& pss, bool withChildren) {
        for (Emitter* ps : pss) Stop(ps, withChildren);
    }

private:
    static void ForEach(Emitter* ps, bool withChildren, void (Emitter::*action)()) {
        // Null is skipped here, so lists may hold null entries.
        if (!ps) return;
        if (!withChildren) return (ps->*action)();
        // Goes through the owner, so other emitters found there are played or stopped along with
        // this one.
        for (Emitter* emitter : ps->Owner().GetAll<Emitter>()) (emitter->*action)();
    }
};
