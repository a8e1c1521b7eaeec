#pragma once

#include "engine/objects/Geometry.h"

struct SDL_Renderer;

// What the drawing classes know of the open renderer.
struct RendererState {
    SDL_Renderer* sdl = nullptr;
    int number = 0;         // Counts the renderers opened so far, so that textures know whether theirs lives.
    bool willDraw = false;  // Whether this run draws at all, known before anything is open.
    bool hasDriver = false;   // Whether a graphics driver has been at work in this run.
    bool isSoftware = false;  // SDL draws everything itself, without OpenGL.
    Vec2 size{1365, 768};

    static RendererState& Instance();
};
