#include "data/ciphers.h"
#include "data/lng_manager.h"
#include "server/base/passwords.h"
#include "server/brotherhoods/brotherhoods.h"
#include "server/brotherhoods/council.h"
#include "server/commands.h"
#include "server/sample/cities.h"
#include "server/sample/new_player.h"

namespace game::server {
namespace {

// The game servers that players choose from, with their names in each language; the first is the default one.
// Accounts belong to one of them.
struct GameServer {
  std::string_view name;
  std::array<std::pair<std::string_view, std::string_view>, languages.size()> shown;  // by language
  bool isNew;
};
constexpr GameServer listed[] = {{defaultServer,
                                  {{{"CN", "奥林匹斯"},
                                    {"TW", "奧林帕斯"},
                                    {"JP", "オリンポス"},
                                    {"EN", "Olympus"},
                                    {"DE", "Olymp"},
                                    {"FR", "Olympe"},
                                    {"ES", "Olimpo"},
                                    {"RU", "Олимп"},
                                    {"AR", "أوليمبوس"}}},
                                  false},
                                 {"Avalon",
                                  {{{"CN", "阿瓦隆"},
                                    {"TW", "阿瓦隆"},
                                    {"JP", "アヴァロン"},
                                    {"EN", "Avalon"},
                                    {"DE", "Avalon"},
                                    {"FR", "Avalon"},
                                    {"ES", "Ávalon"},
                                    {"RU", "Авалон"},
                                    {"AR", "أفالون"}}},
                                  true}};

std::string serverOf(const Request& r) {
  const auto name = r.body["serverName"].str("");
  if (name.empty()) return std::string(defaultServer);
  for (const auto& server : listed)
    if (server.name == name) return name;
  throw Refused("serviceUnavailable");
}

std::string nationOf(const Request& r) {
  const auto nation = r.text("nation", 8);
  if (!isNation(nation)) throw Refused("invalidData");
  return nation;
}

void bind(const Request& r, Account& account) {
  r.session.account = account.uuid();
  account.record.SetField("tables", r.world.tablesHash);     // the answer contains these tables
  account.info().AddField("lastRuns", obj({{r.run(), 1}}));  // only if no run has been noted before
  account.setPlayingRun(r.run());
}

// A player's name is also their invitation code. Both players get a reward, once for each invited account.
bool takeInvitation(World& world, Account& account, const std::string& code) {
  auto interact = account.player()["interact"];
  auto* host = world.accounts.byName(code);
  if (!host || host == &account || interact["invitationCode"].exists()) return false;
  interact.SetField("invitationCode", code);
  host->player()["interact"]["invited"].IncNumber(1);
  world.mail(
      *host,
      obj({{"msgType", "InvitePlayer"}, {"content", account.username()}, {"rewards", obj({{"gem", 20}})}}));
  world.mail(
      account,
      obj({{"msgType", "AcceptInvitation"}, {"content", host->username()}, {"rewards", obj({{"gem", 20}})}}));
  return true;
}

XSONObject invite(Request& r) {
  const auto code = r.text("invitationCode", 64);
  if (!takeInvitation(r.world, r.account(), code)) throw Refused("unknownCode");
  return success({{"invitationCode", code}});
}

XSONObject serverList(Request&) {
  auto list = arr();
  for (const auto& server : listed) {
    auto entry =
        obj({{"serverName", server.name}, {"status", true}, {"isNew", server.isNew}, {"hidden", false}});
    for (const auto& [language, name] : server.shown) entry.SetField(language, name);
    list.Add(entry);
  }
  return success({{"serverList", list}});
}

XSONObject enter(Request& r, Newcomer who, const std::string& password) {
  const auto permKey = r.text("permKey", 16), code = r.body["invitationCode"].str("");
  if (permKey.size() != 16) throw Refused("invalidData");
  who.uuid = engine::guid();
  who.now = r.world.now();
  const auto begin = r.world.options.readyCity ? newPlayer : playerWithoutCity;
  const auto player = begin(who, r.world.tables, r.world.settings);
  player["playerInfo"].SetField("activeNationToken", r.world.council->missionToken());
  auto& account = r.world.addAccount(player, serverOf(r), password);
  add(account.record, {{"permKey", permKey}, {"memKey", r.body["memKey"].n()}});
  bind(r, account);
  takeInvitation(r.world, account, code);
  return success({{"player", r.world.wholeTree(account, password)}});
}

XSONObject enroll(Request& r) {
  const auto name = r.typed("username"), password = r.typed("password"), nation = nationOf(r);
  if (r.world.accounts.byName(name)) throw Refused("usernameTaken");
  return enter(r,
               {.username = name,
                .nation = nation,
                .latitude = int(r.body["latitude"].n()),
                .longitude = int(r.body["longitude"].n())},
               password);
}

XSONObject enrollGuest(Request& r) {
  const auto nation = nationOfLanguage(r.text("clientLng", 8));
  const auto& home = capitalOf(nation);
  std::string name;
  do name = "Guest" + std::to_string(engine::Random().whole(100'000, 100'000'000));
  while (r.world.accounts.byName(name));
  return enter(r,
               {.username = name,
                .nation = nation,
                .isAuto = true,
                .latitude = home.latitude,
                .longitude = home.longitude},
               randomKey());
}

// The account that a typed name and password open.
Account& opened(const Request& r) {
  auto* account = r.world.accounts.byName(r.text("username"));
  if (!account || account->serverName() != serverOf(r) || !r.world.isPassword(*account, r.text("password")))
    throw Refused("authenticationFailed");
  return *account;
}

XSONObject login(Request& r) {
  auto& account = opened(r);
  bind(r, account);
  return success({{"player", r.world.wholeTree(account, r.text("password"))}});
}

XSONObject testLogin(Request& r) {
  const auto& account = opened(r);
  return success(
      {{"uuid", account.uuid()}, {"username", account.username()}, {"password", r.text("password")}});
}

XSONObject keys(Request& r) {
  return success(
      {{"permKey", r.account().record["permKey"].str()}, {"memKey", r.account().record["memKey"].n()}});
}

XSONObject nameGuest(Request& r) {
  const auto name = r.typed("username"), password = r.typed("password"), nation = nationOf(r);
  const auto latitude = r.body["latitude"].n(), longitude = r.body["longitude"].n();
  const auto code = r.body["invitationCode"].str("");
  auto& account = r.account();
  if (!account.info()["isAuto"].b()) throw Refused("alreadyBind");
  if (r.world.accounts.byName(name)) throw Refused("usernameTaken");
  const auto before = account.username();
  account.record.SetField("passwordHash", hashPassword(password));
  add(account.info(), {{"username", name}, {"nation", nation}, {"isAuto", false}});
  add(account.info()["location"], {{"latitude", latitude}, {"longitude", longitude}});
  r.world.accounts.renamed(before, account);
  r.world.brotherhoods->renamed(account.uuid());
  auto answer = success({{"username", name},
                         {"password", password},
                         {"nation", nation},
                         {"isAuto", false},
                         {"longitude", longitude},
                         {"latitude", latitude}});
  if (takeInvitation(r.world, account, code)) answer.SetField("invitationCode", code);
  return answer;
}

XSONObject nothing(Request&) { return success(); }

// Appends what players send to the game's makers to a file, a line of JSON each. A letter of 2,000 characters
// takes up to three bytes for each.
constexpr size_t longestLetter = 6000;

XSONObject noteDown(Request& r, const char* file, Fields members) {
  auto line = obj({{"time", r.world.now()}, {"uuid", r.account().uuid()}});
  add(line, members);
  r.world.store.files().append(file, line.ToString() + "\n");
  return success();
}

XSONObject wantedTranslations(Request&) {
  return success(
      {{"keyList", arr(Names{"TrainSuccess", "BtnFinish", "Training", "Civilization", "NotActive"})}});
}

XSONObject translation(Request& r) {
  return noteDown(
      r, "translations.txt",
      {{"lng", r.text("lng", 8)}, {"key", r.text("key")}, {"value", r.text("value", longestLetter)}});
}

XSONObject feedback(Request& r) {
  return noteDown(r, "feedback.txt", {{"content", r.text("content", longestLetter)}});
}

constexpr Command rows[] = {{"TunnelTest", "", nothing, Who::anyone},
                            {"GetServerList", "", serverList, Who::anyone},
                            {"Register", "", enroll, Who::anyone, Repeats::recalled},
                            {"AutoRegister", "", enrollGuest, Who::anyone, Repeats::recalled},
                            {"Login", "", login, Who::anyone},
                            {"LoginTest", "", testLogin, Who::anyone},
                            {"GetKey", "", keys},
                            {"BindAccount", "", nameGuest},
                            {"SetInvitation", "", invite},
                            {"GetTranslationList", "", wantedTranslations, Who::anyone},
                            {"UploadTranslation", "", translation},
                            {"Feedback", "", feedback}};

}  // namespace

std::span<const Command> accountCommands() { return rows; }

}  // namespace game::server
