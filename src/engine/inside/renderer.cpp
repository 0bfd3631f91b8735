#include "engine/inside/renderer.h"

#include <SDL.h>

#include <cstring>
#include <filesystem>

#include "engine/log.h"

namespace engine {
namespace {

// Without a graphics card, systems still offer OpenGL, which the processor emulates. That takes five times
// the processor time of SDL's own software renderer, and half a second at the start.
bool isThereACard() {
  return std::ranges::any_of(std::array{"/dev/dri", "/dev/nvidiactl", "/dev/dxg"},
                             [](const char* device) { return std::filesystem::exists(device); });
}

bool isOpenGLEmulated() {
  constexpr unsigned whoDraws = 0x1F01;
  const auto ask = reinterpret_cast<const char* (*)(unsigned)>(SDL_GL_GetProcAddress("glGetString"));
  const char* answer = ask && SDL_GL_GetCurrentContext() ? ask(whoDraws) : nullptr;
  return answer && (std::strstr(answer, "llvmpipe") || std::strstr(answer, "softpipe"));
}

}  // namespace

SDL_Renderer* makeRenderer(SDL_Window* window) {
  if (isThereACard()) {
    SDL_Renderer* renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_ACCELERATED);
    if (renderer && !isOpenGLEmulated()) return renderer;
    if (renderer) SDL_DestroyRenderer(renderer);
  }
  static bool said = false;
  if (!std::exchange(said, true)) log().info("No graphics card in use: the processor draws.");
  // SDL shows the picture through OpenGL unless told otherwise. On Wayland it has no other way.
  if (SDL_GetCurrentVideoDriver() != std::string_view("wayland"))
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
  SDL_Renderer* renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_SOFTWARE);
  if (!renderer) throw std::runtime_error(std::string("Nothing can be drawn here: ") + SDL_GetError());
  return renderer;
}

}  // namespace engine
