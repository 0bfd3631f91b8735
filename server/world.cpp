#include "server/world.h"

#include <random>

#include "data/ciphers.h"
#include "data/durations.h"
#include "engine/log.h"
#include "server/base/passwords.h"
#include "server/brotherhoods/brotherhood_wars.h"
#include "server/brotherhoods/brotherhoods.h"
#include "server/brotherhoods/council.h"
#include "server/brotherhoods/presidents.h"
#include "server/map/battlefields.h"
#include "server/map/marches.h"
#include "server/map/thrones.h"
#include "server/newer_texts.h"
#include "server/ready/complete_player.h"
#include "server/ready/ready_accounts.h"
#include "server/sample/new_player.h"
#include "server/sample/settings.h"
#include "server/sample/tables.h"
#include "server/world_war.h"

namespace game::server {
namespace {

const Names ownSections = {"playerInfo",  "interact",        "units",    "bet",          "scrolls",
                           "brotherhood", "campaigns",       "tasks",    "strategies",   "citiesCache",
                           "intel",       "compoundScrolls", "missions", "gameSettings", "buildings",
                           "councils",    "battles",         "items",    "buff",         "civilizations"};

// The table of units, with `unlock` set for those that this player has unlocked.
XSONObject unitsOf(const XSONObject& table, const XSONObject& units) {
  auto own = table.clone();
  for (const auto& [name, unit] : own)
    unit["unlock"].SetBool(units[unit["unitType"].str()]["unitPhase"].n() >= unit["unitPhase"].n());
  return own;
}

// The members of an account's record besides the player's tree.
XSONObject newRecord() {
  return obj({{"number", 0},
              {"draws", 0},
              {"serverName", defaultServer},
              {"passwordHash", ""},
              {"permKey", ""},
              {"memKey", 0},
              {"knownKeys", obj()},
              {"answers", obj()},
              {"mailbox", arr()},
              {"newBattles", arr()},
              {"warAttacks", arr()},
              {"nextRaid", 0}});
}

}  // namespace

World::World(const ServerOptions& options, const engine::Clock& clock, Store& store)
    : options(options),
      store(store),
      schedule(clock, store),
      tables(staticTables(Pace(options.shortTimes))),
      settings(gameSettings(Pace(options.shortTimes))),
      newcomer(playerWithoutCity({}, tables, settings)),
      texts(newerTexts(store.files())),
      accounts(store, [this](const auto& record) { mend(record); }),
      opponents(*this),
      arena(*this),
      raids(*this) {
  for (const auto& [name, table] : tables) {
    printed_.emplace_back(name, table.ToString());
    tablesHash = md5(tablesHash + printed_.back().second);
  }
  updateSettingsVersion();
  brotherhoods = std::make_unique<Brotherhoods>(*this);
  tablesHash = md5(tablesHash + brotherhoods->tables().ToString());
  wars = std::make_unique<BrotherhoodWars>(*this);
  presidents = std::make_unique<Presidents>(*this);
  worldWar = std::make_unique<WorldWar>(*this);
  council = std::make_unique<Council>(*this);
  battlefields = std::make_unique<Battlefields>(*this);
  marches = std::make_unique<Marches>(*this);
  thrones = std::make_unique<Thrones>(*this);
  createReadyAccounts(*this);
  thrones->crownMostHonoured();
}

World::~World() = default;

// Adds what an account's record lacks. A lost section is replaced by a new player's; what clients report
// comes back with the next heartbeats.
void World::mend(const XSONObject& record) const {
  const auto player = record["player"];
  const auto name = player["playerInfo"]["username"].str();
  for (const auto& [section, plain] : newcomer)
    if (player[section].type() != plain.type())
      engine::log().error("server: the account of " + name + " has lost its " + section);
  fillMissing(record, newRecord());
  fillMissing(player, newcomer);
  auto attacks = player["battles"]["attackReports"];
  for (int k = attacks.Count() - 1; k >= 0; --k)  // each heartbeat reads this time
    if (!attacks[k]["validTimestamp"].exists()) attacks.RemoveAt(k);
  engine::guarded("server: " + name, [&] { completePlayer(player, tables["Buildings"]); });
}

// Clients keep their settings until `version` rises, so it is raised when the settings differ from those of
// the last run. Older worlds, which have no `settings.json` yet, had version 1.
void World::updateSettingsVersion() {
  constexpr const char* file = "settings.json";
  const auto sum = md5(settings.ToString());
  auto last = store.read(file);
  if (!last.exists()) last = obj({{"version", accounts.all().empty() ? 0 : 1}, {"sum", ""}});
  if (last["sum"].str() != sum) add(last, {{"version", last["version"].n() + 1}, {"sum", sum}});
  settings.SetField("version", last["version"].n());
  store.put(file, last);
}

XSONObject World::wholeTree(const Account& account, const std::string& password) const {
  const auto player = account.player();
  auto info = player["playerInfo"].clone();
  add(info, {{"serverTime", now()},
             {"password", password},
             {"permKey", account.record["permKey"].str()},
             {"memKey", account.record["memKey"].n()}});
  auto tree = obj();
  for (const auto& name : ownSections) {
    if (name == "playerInfo") {
      tree.SetField(name, info);
    } else if (name == "gameSettings") {
      tree.SetField(name, settings.clone());
    } else if (name == "councils") {
      tree.SetField(name, council->shown());
    } else if (name == "brotherhood") {
      tree.SetField(name, brotherhoods->whole(account.ubid()));
    } else {
      tree.SetField(name, player[name].clone());
    }
  }
  tree["battles"].SetField("gloryMedals", account.shownHonour());
  for (const auto& [name, text] : printed_)
    tree.SetField(name,
                  name == "Units" ? unitsOf(tables["Units"], player["units"]) : XSONObject::baked(text));
  return tree;
}

Account& World::addAccount(const XSONObject& player, const std::string& serverName,
                           const std::string& password) {
  auto record = newRecord();
  add(record, {{"number", int64_t(accounts.all().size())},
               {"serverName", serverName},
               {"passwordHash", password.empty() ? "" : hashPassword(password)},
               {"permKey", randomKey()},
               {"player", player}});
  return accounts.add(record);
}

bool World::isPassword(const Account& account, const std::string& password) const {
  const auto hash = account.record["passwordHash"].str();
  if (password.empty()) return false;
  return hash.empty() ? matchesSecret(password, options.password) : matchesPassword(password, hash);
}

engine::Random World::chance(const Account& account) {
  auto draws = account.record["draws"];
  draws.IncNumber(1);
  std::seed_seq seeds{options.seed, uint64_t(account.record["number"].n()), uint64_t(draws.n())};
  uint32_t seed[2];
  seeds.generate(seed, seed + 2);
  return engine::Random(uint64_t(seed[0]) << 32 | seed[1]);
}

void World::updateOnMap(const std::string& uuid, const std::string& left) {
  if (!marches) return;  // the world is just being made
  battlefields->updateOnMap(uuid, left);
  marches->part(uuid, left);
  if (!left.empty() && !brotherhoods->of(left).exists()) wars->endWarsAgainst(left);
}

// A running client sends a heartbeat every half minute.
bool World::isPlaying(const std::string& uuid) const {
  const auto lately = int64_t(5 * minuteMs * std::max(1.0, options.clockRate));
  const auto* account = accounts.byId(uuid);
  return account && account->lastHeartbeat != 0 && account->info()["lastServerTime"].n() > now() - lately;
}

void World::mail(Account& account, XSONObject message) {
  message.AddField("umid", engine::guid());
  if (!message.HasField("hide")) {
    message.SetField("rewardClaimed", false);
    message.AddField("rewards", obj());
  }
  account.mailbox().Add(message);
}

}  // namespace game::server
