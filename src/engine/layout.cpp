#include "engine/layout.h"

namespace engine {
namespace {

bool changed = false;

}  // namespace

void layoutChanged() { changed = true; }

void layOut(const Object&) { changed = false; }

}  // namespace engine
