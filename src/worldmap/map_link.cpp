#include "worldmap/map_link.h"

#include "data/database.h"
#include "data/durations.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "net/remote_database_x.h"
#include "net/rtsx.h"
#include "rules/messages.h"
#include "rules/resources.h"
#include "texts/player_texts.h"
#include "ui/banners.h"
#include "worldmap/battlefields.h"
#include "worldmap/map_texts.h"

namespace game {
namespace {

// The player's balances that the map link may change.
struct Balance {
  std::string_view name, path;
  void (Resources::*inc)(int64_t);
};
constexpr Balance balances[] = {
    {"money", "money.curPoints", &Resources::incMoney},
    {"material", "material.curPoints", &Resources::incMaterial},
    {"civilizationRes", "civilizationRes.curPoints", &Resources::incCivilizationRes},
    {"gem", "gem", &Resources::incGem},
    {"timeSand", "timeSand.curPoints", &Resources::incTimeSand}};

}  // namespace

MapLink::MapLink() { i->r->answers.on("initRTSSessionCallback", this, &MapLink::initRTSSessionCallback); }

// If the server refuses, the world map stays off: the client asks again only when it opens a new session.
void MapLink::initRTSSessionCallback(BSONObject answer) {
  if (!Answers::isSuccess(answer)) return;
  auto& link = *i->rtsX;
  if (link.allowed) return;  // only the session is new: the link is set up already
  link.answers.on("rtsxPushCallback", this, &MapLink::rtsxPushCallback);
  link.answers.on("rtsxPullCallback", this, &MapLink::rtsxPullCallback);
  for (const char* done : {"InitRTSSessionPhase2", "EnterArena", "QuitArena"})
    link.answers.on("rtsx" + std::string(done) + "Callback", [](BSONObject) {});
  link.beat.connect(this, &MapLink::greet);
  link.allowed = true;
}

void MapLink::show() {
  shown_ = true;
  greet();
}

void MapLink::hide() {
  shown_ = false;
  strikes_.clear();
  send(BSONObject::obj({{"ServiceName", "QuitArena"}, {"inactiveUAID", i->battlefields->activeUAID()}}));
}

// Also called with each heartbeat of the link, and after a reconnect: then the server has to be told again
// which map is on show, and an answer that was pending won't come.
void MapLink::greet() {
  if (!shown_) return;
  send(BSONObject::obj({{"ServiceName", "EnterArena"}, {"activeUAID", i->battlefields->activeUAID()}}));
  answered_ = true;
  ask(MapSections::all());
}

void MapLink::send(const BSONObject& message) const {
  if (i->rtsX.made()) i->rtsX->addAndEncodeMsg(message);
}

void MapLink::ask(const MapSections& sections) {
  wanted_.add(sections);
  isPullDue_ = true;
  if (pulling_.done()) pulling_ = i->start(pull());
}

engine::Routine MapLink::pull() {
  constexpr double pause = 0.2;  // seconds
  while (isPullDue_) {
    const auto known = knownVersions(i->battlefields->active(), std::exchange(wanted_, {}));
    const auto question = BSONObject::obj({{"uuid", i->d->uuid},
                                           {"ubid", i->r->value("ubid")},
                                           {"nation", u->playerTexts->getPlayerNation()},
                                           {"activeArena", known},
                                           {"ServiceName", "Pull"}});
    isPullDue_ = answered_ = false;
    send(question);
    co_await engine::seconds(pause);
    co_await engine::until([this] { return answered_; });
  }
}

void MapLink::rtsxPushCallback(BSONObject push) {
  const auto content = push["PushContent"];
  const auto target = content["target"].str(), cmd = content["cmd"].str();
  if (target == "Arena" && cmd == "CityPull") return ask({.places = {content["cityKey"].str()}});
  if (!shown_) return;
  if (cmd == "FullPull") return ask(MapSections::all());
  if (cmd != "Pull") return;
  if (target == "Player") ask({.player = true});
  if (target == "Broterhood") ask({.brotherhood = true});
  if (target == "Nation") ask({.nation = true});
  if (target == "Arena") ask({});
}

void MapLink::rtsxPullCallback(BSONObject answer) {
  answered_ = true;
  if (!Answers::isSuccess(answer)) return i->battlefields->renew();
  const auto news = applyChanges(i->battlefields->active(), answer,
                                 [this](const std::string& key) { return i->messages->addKey(key); });
  for (const auto& [resource, cmd, amount] : news.goods) {
    const auto balance = std::ranges::find(balances, resource, &Balance::name);
    if (balance == std::end(balances)) continue;
    if (cmd == "inc" || cmd == "dec") ((*i->resources).*balance->inc)(cmd == "inc" ? amount : -amount);
    if (cmd == "set" || cmd == "update")
      i->d->get("playerInfo." + std::string(balance->path)).SetNumber(amount);
  }
  if (!news.goods.empty()) i->d->syncLocalDB();
  for (const auto& notice : news.notices) engine::guarded("news of the map", [&] { tell(notice); });
}

std::optional<MapLink::StrikeEvent> MapLink::nextStrike() {
  if (strikes_.empty()) return {};
  const auto next = strikes_.front();
  strikes_.pop_front();
  return next;
}

// News older than a minute came while the player was away, and only goes to the history.
void MapLink::tell(BSONObject notice) {
  const auto words = getNoticeText(notice);
  if (words.empty()) return;
  const bool isNew = i->d->serverTime - notice["ts"].n(i->d->serverTime) < minuteMs;
  if (isNew) u->banners->addBroadcast(words, "rts", 1);
  if (isNew && shown_ && notice["weaponData"].exists())
    strikes_.push_back({notice["cityKey"].str(), notice["weaponData"]["weaponID"].str()});
  notice.SetField("content", words);
  auto history = i->battlefields->active()["notificationArray"];
  for (const auto& [unused, known] : history)
    if (known["usid"].str("") == notice["usid"].str("")) return;
  history.Add(notice);
}

}  // namespace game
