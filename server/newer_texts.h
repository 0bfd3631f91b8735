#pragma once

#include "data/xson_object.h"
#include "engine/files.h"

namespace game::server {

// What people have written into `texts.json`: {"DE": {"version": 2, "texts": {key: text}}}. A language with a
// slip is left out, and the log names the line; the others still reach their players.
XSONObject newerTexts(const engine::Files& files);

}  // namespace game::server
