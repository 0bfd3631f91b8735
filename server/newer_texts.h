#pragma once

#include "data/xson_object.h"
#include "engine/files.h"

namespace game::server {

// Reads `texts.json`, which is written by hand: {"DE": {"version": 2, "texts": {key: text}}}. A language with
// a mistake is left out, and its line logged.
XSONObject newerTexts(const engine::Files& files);

}  // namespace game::server
