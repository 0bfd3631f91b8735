#include "running/updates.h"

#include <span>

#include "data/database.h"
#include "data/debug_log.h"
#include "data/lng_manager.h"
#include "engine/log.h"
#include "net/heartbeat_table.h"
#include "net/remote_database_x.h"
#include "rules/bro_war.h"
#include "rules/brotherhood.h"
#include "rules/buff_manager.h"
#include "rules/hotfixes.h"
#include "rules/messages.h"
#include "rules/reports.h"
#include "rules/server_clock.h"
#include "rules/sync.h"
#include "running/leaving.h"
#include "running/prompts.h"
#include "running/repair.h"
#include "running/start_needs.h"
#include "running/startup.h"

namespace game {
namespace {

// Copies these members of the old section into the new one, if the old one has them.
void keepMembers(std::span<const std::string_view> names, const XSONObject& old, XSONObject& fresh) {
  if (!old.exists()) return;
  for (auto name : names)
    if (old.HasField(name)) fresh.SetField(name, old[name]);
}

bool isAlike(const XSONObject& a, const XSONObject& b) {
  return a.type() == b.type() || (a.IsObject() && b.IsObject());
}

}  // namespace

Updates::Updates() {
  i->sync->take = [this](const BSONObject& answer) { return apply(answer); };
}

void Updates::keepLocalData(const XSONObject& fresh) const {
  auto info = fresh["playerInfo"], cities = fresh["citiesCache"];
  const auto kept = [&](std::string_view section) { return i->d->kept(info["uuid"].str(), section); };
  const auto noticed = i->prompts->upgradeNoticed();
  const std::string_view ofPlayer[] = {"cards", "helpDisable", "lngVersions", noticed},
                         ofCities[] = {"fav", "favList"};
  engine::guarded("what only this machine has", [&] {  // a damaged file must not stop the login
    keepMembers(ofPlayer, kept("playerInfo"), info);
    keepMembers(ofCities, kept("citiesCache"), cities);
  });
}

bool Updates::apply(const BSONObject& answer) {
  xDebug::startTimeTrace();
  if (answer.HasField("needResync")) {  // the account has been played on another device
    i->startup->loginAgain();
    return false;
  }
  i->leaving->redirectCheck(answer["newGameSettings"]);
  if (!Answers::isSuccess(answer)) {
    i->leaving->showErrorInfo(answer);
    if (answer["failReason"].str("") == "authenticationFailed") i->startup->refused();
    return false;
  }
  auto db = i->d->db;
  const auto ubid = db["interact"]["ubid"].str("");
  updatePlayer(answer["playerUpdate"]);
  xDebug::timeTrace("the player's update");
  const bool moved = i->brotherhood->getUBID() != ubid;
  if (moved && !i->brotherhood->isPlayerInBrotherhood()) i->brotherhood->forgetBrotherhood();
  if (moved) i->broWar->skipEarlierWars();
  const bool knowsAll = !i->r->hasSharedChanges();  // the answer has all changes made here to shared data
  if (moved || knowsAll) {
    if (const auto brotherhood = answer["newBrotherhoodData"]; brotherhood.exists())
      db.SetField("brotherhood", brotherhood);
    if (const auto update = answer["brotherhoodUpdate"]; update.exists() && Answers::isSuccess(update))
      engine::guarded("brotherhood", [&] { i->brotherhood->replaceBroData(update["brotherhood"]); });
  }
  if (const auto councils = answer["councilUpdate"]; knowsAll && councils.exists())
    db.SetField("councils", councils);
  xDebug::timeTrace("the update of brotherhood and council");
  if (const auto settings = answer["newGameSettings"]; settings.exists()) takeSettings(settings);
  xDebug::timeTrace("the game's new settings");
  i->bm->refresh();  // most bonuses come from these sections
  i->d->syncLocalDB();
  xDebug::timeTrace("bonuses and saving");
  return true;
}

void Updates::updatePlayer(const BSONObject& update) {
  // Reads all required members before anything changes, as a missing one throws.
  const auto serverTime = update["serverTime"].n();
  const auto battles = update["battles"], newBattles = update["newBattles"];
  const bool friendRequests = update["newFriendRequest"].b(), friendGifts = update["newFriendGift"].b();
  const bool messages = update["newMsg"].b();
  for (const auto& needed : {battles, newBattles}) needed.Count();  // throws for one that is missing

  auto db = i->d->db;
  i->serverClock->set(serverTime);
  takeBattles(battles);
  if (!i->sync->isAnswered()) i->repair->addMissing();
  if (const auto medals = update["gloryMedals"]; medals.exists())
    db["battles"].AddField("gloryMedals", medals.n());  // the one in `battles` counts, if it has one
  if (const auto ubid = update["ubid"]; ubid.exists()) db["interact"].SetField("ubid", ubid.str());

  const auto each = [](std::string_view what, auto&& step) { engine::guarded(what, step); };
  each("new defence reports", [&] { i->reports->takeDefenseReports(newBattles); });
  each("reports of the world map", [&] { i->reports->leaveOutDeleted(); });
  auto interact = db["interact"];
  const auto addNew = [&](const char* name) {
    for (const auto& [key, child] : update[name]) interact[name].AddField(key, child);
  };
  if (friendRequests) each("friend requests", [&] { addNew("friendRequests"); });
  if (friendGifts) each("friend gifts", [&] { addNew("friendGifts"); });
  if (messages) each("messages", [&] { i->messages->receive(update["messages"]); });
  if (update.HasField("interact") && update["invited"].exists())
    interact.SetField("invited", update["invited"].n());
  if (const auto thrones = update["newThronePositions"]; thrones.exists())
    db["playerInfo"].SetField("thronePositions", thrones);
  if (const auto settings = update["newWorldWarSettings"]; settings.IsObject())
    db["gameSettings"].SetField("worldWarSettings", settings);
  takeTexts(update);
  i->messages->trimSyncKeys();
}

// A setting whose type differs from the old one keeps its old value, as its readers could not use the new
// one.
void Updates::takeSettings(BSONObject settings) {
  if (const auto old = i->d->db["gameSettings"]; old.exists())
    for (const auto& [name, value] : old)
      if (const auto fresh = settings[name];
          value.exists() && settings.HasField(name) && !isAlike(fresh, value)) {
        engine::log().error("new settings: " + name + " is of another kind than before");
        settings.SetField(name, value);
      }
  if (const auto missing = missingInSettings(settings); !missing.empty())
    return engine::reportFault("new settings", "without " + missing + " they are of no use");
  i->d->db.SetField("gameSettings", settings);
  i->hotfixes->checkHotfix();
}

// Keeps the client's own values: the reports, and whatever heartbeats tell the server.
void Updates::takeBattles(BSONObject battles) {
  constexpr std::string_view section = "battles.";
  std::vector<std::string_view> own{"attackReports", "defenseReports"};
  for (const auto& row : heartbeatTable())
    if (row.path.starts_with(section)) own.push_back(row.path.substr(section.size()));
  keepMembers(own, i->d->db["battles"], battles);
  // A server may leave this list out as long as the player has not fought on the world map. It then begins as
  // in old saves.
  battles.AddField(Reports::onMap, XSONObject::obj());
  i->d->db.SetField("battles", battles);
}

void Updates::takeTexts(const BSONObject& update) {
  for (auto code : languages)
    engine::guarded("new texts", [&] {
      const auto table = update[std::string(code) + "Data"];
      if (table.exists()) i->lng->updateLanguageTable(code, table);
      // After the table, as the server does not resend a table whose version the client names.
      const auto version = std::string(code) + "Version";
      if (update[version].exists())
        i->d->db["playerInfo"]["lngVersions"].SetField(version, update[version].n());
    });
}

}  // namespace game
