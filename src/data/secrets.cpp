#include "data/secrets.h"

#include <array>

namespace game {

bool isSecret(std::string_view member) {
  static constexpr std::array<std::string_view, 15> secrets{
      "password", "oldPassword", "permKey",   "memKey", "sessionKey", "fileKey",  "svrkey",        "tokenID",
      "cardData", "cards",       "sessionID", "qorPwd", "roomWord",   "lastRuns", "translationKey"};
  return std::find(secrets.begin(), secrets.end(), member) != secrets.end();
}

void removeSecrets(XSONObject tree) {
  if (tree.Count() < 1) return;
  if (tree.IsObject())
    for (const auto& key : tree.keys())
      if (isSecret(key)) tree.RemoveField(key);
  for (auto [key, child] : tree) removeSecrets(child);
}

void restoreSecrets(XSONObject tree, const XSONObject& whole) {
  if (!tree.exists()) return;
  int place = -1;
  for (auto [key, child] : whole) {
    ++place;
    if (whole.IsArray())
      restoreSecrets(tree[place], child);
    else if (isSecret(key))
      tree.SetField(key, child);
    else
      restoreSecrets(tree[key], child);
  }
}

}  // namespace game
