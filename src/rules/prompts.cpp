#include "rules/prompts.h"

#include "data/database.h"
#include "data/lng_manager.h"
#include "data/typed_text.h"
#include "net/remote_database_x.h"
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
  auto playerInfo = i->d->db["playerInfo"];
  if (!playerInfo["tutorialFinished"].b() || !playerInfo["notice"]["n24Finished"].b(false)) return;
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

}  // namespace game
