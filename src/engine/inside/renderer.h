#pragma once

struct SDL_Renderer;
struct SDL_Window;

namespace engine {

// Makes the renderer of a window: with the graphics card, or in software where there is none.
SDL_Renderer* makeRenderer(SDL_Window* window);

}  // namespace engine
