#include "rules/prompts.h"

#include "data/database.h"
#include "data/lng_manager.h"
#include "data/typed_text.h"
#include "net/remote_database_x.h"
#include "rules/guide.h"
#include "ui/popups.h"

namespace game {
namespace {

// A missing list is for everybody.
bool isFor(const BSONObject& list, std::string_view name) {
  if (!list.exists()) return true;
  for (const auto& [unused, entry] : list)
    if (entry.str() == name) return true;
  return false;
}

}  // namespace

void Prompts::checkAnnouncement() {
  if (!i->guide->isIntroduced()) return;
  auto playerInfo = i->d->db["playerInfo"];
  playerInfo.AddField("announcementVersion", 0);
  if (playerInfo["announcementVersion"].n() == i->r->announcementVersion ||
      i->r->announcementValid < i->d->serverTime)
    return;
  const auto record = i->r->globalSettings["announcement"];
  playerInfo.SetField("announcementVersion", i->r->announcementVersion);
  if (isFor(record["clientLngs"], i->lng->lngName()) &&
      isFor(record["clientVersions"], i->r->settings.clientVersion) && isFor(record["system"], "Android"))
    u->popups->popInfo(unescaped(i->r->announcementMsg));
}

void Prompts::checkUpgradeNotice() {
  constexpr std::string_view told[] = {"CN", "EN", "TW"};
  const auto& version = i->r->settings.clientVersion;
  const auto noticed = version + "UpgradeNoticed";
  auto playerInfo = i->d->db["playerInfo"];
  if (std::ranges::find(told, i->lng->lngName()) == std::end(told) ||
      !playerInfo["notice"]["n33bFinished"].b(false) || playerInfo[noticed].b(false))
    return;
  playerInfo.SetField(noticed, true);
  u->popups->popInfo(text("UpgradeNotice", {version}));
}

}  // namespace game
