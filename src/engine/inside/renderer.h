#pragma once

struct SDL_Renderer;
struct SDL_Window;

namespace engine {

// What draws in a window: the graphics card, or the processor where there is none.
SDL_Renderer* makeRenderer(SDL_Window* window);

}  // namespace engine
