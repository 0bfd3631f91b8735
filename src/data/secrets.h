#pragma once

#include <string_view>

#include "data/xson_object.h"

namespace game {

// True for members that no log and no readable file may show: "password", the keys, payment data.
bool isSecret(std::string_view member);

// `removeSecrets` removes all secret members from a tree; `restoreSecrets` copies those of `whole` to the
// same places of `tree`.
void removeSecrets(XSONObject tree);
void restoreSecrets(XSONObject tree, const XSONObject& whole);

}  // namespace game
