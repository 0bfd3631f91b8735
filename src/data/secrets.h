#pragma once

#include <string_view>

#include "data/xson_object.h"

namespace game {

// True for members that no log and no readable file may show: "password", the keys, payment data.
bool isSecret(std::string_view member);

// Takes them out of a tree, and puts back into `tree` those that `whole` has in the same places.
void removeSecrets(XSONObject tree);
void restoreSecrets(XSONObject tree, const XSONObject& whole);

}  // namespace game
