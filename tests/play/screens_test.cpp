#include <regex>
#include <sstream>

#include "data/durations.h"
#include "data/file_io.h"
#include "engine/button.h"
#include "engine/camera.h"
#include "engine/image.h"
#include "engine/random.h"
#include "engine/scroll.h"
#include "rules/arena.h"
#include "rules/buildings.h"
#include "rules/campaigns.h"
#include "rules/cities.h"
#include "rules/city_war.h"
#include "rules/expedition.h"
#include "rules/opponents.h"
#include "rules/reports.h"
#include "rules/rewards.h"
#include "rules/training.h"
#include "screens/inventory/inventory_ui.h"
#include "tests/play/played.h"
#include "ui/badges.h"
#include "ui/popups.h"
#include "ui/tabs.h"
#include "ui/view.h"
#include "ui/wait.h"
#include "worldmap/battlefields.h"
#include "worldmap/marches.h"
#include "worldmap/thrones.h"

namespace game {
namespace {

struct PlayerWindow {
  const char* player;
  float width, height;
};

std::ostream& operator<<(std::ostream& out, const PlayerWindow& seen) {
  return out << seen.player << seen.width << "x" << seen.height;
}

// Every screen that the scene files put over the city, with each of its pages. New screens are included
// without a line here.
class EveryScreen : public Played {
 protected:
  // The choices with which a screen is opened, one after the other, by their suffix in the report. Most
  // screens need none, some a building.
  std::map<std::string, std::string> choicesFor(const std::string& screen) {
    if (screen == "battleUI") return {{"-campaign", ""}, {"-raid", "normal"}, {"-war", "broWar"}};
    if (screen == "reportUI")
      return {{"-attack", "attackReports"}, {"-defence", "defenseReports"}, {"-map", "arenaReports"}};
    if (screen == "worldWarUI")
      return {
          {"-near", "nearby"}, {"-special", "special"}, {"-players", "players"}, {"-bros", "brotherhoods"}};
    if (screen == "inventoryUI") return {{"", ""}, {"-chosen", "compoundScroll1"}};
    if (screen == "civilizationUI") return {{"", ""}, {"-stronger", "12"}};
    if (!screen.starts_with("building")) return {{"", ""}};
    std::map<std::string, std::string> ids;  // one of each kind
    for (const auto& [id, record] : i()->buildings->all())
      if (screen != "buildingUpgradeUI" || i()->buildings->getUpgrade(id)) ids[record["type"].str()] = id;
    return ids;
  }

  void open(const std::string& screen, const std::string& choice) {
    if (screen == "buildingPopupButtons") return u()->popups->openButtons(choice);
    if (screen == "battleUI" && choice.empty()) {
      engine::chance() = engine::Random(1);  // the same campaign each time
      return i()->campaigns->getCampaignMatch();
    }
    if (screen == "battleUI") {
      const auto players = i()->opponents->arenaMatchData()["matchData"].clone();
      // An opponent of an enemy nation has more texts.
      for (const auto& [enemy, isMaster] : i()->cities->nationWarStatus())
        players[players.keyAt(0)]["playerInfo"].SetField("nation", enemy);
      i()->opponents->offer(choice, players, i()->d->serverTime + minuteMs);
      return i()->opponents->challenge(choice, players.keyAt(0));
    }
    if (screen == "reportUI") {
      if (const auto reports = i()->reports->all(choice); reports.Count() > 0)
        i()->reports->read(choice, reports[0]["urid"].str());
      return;
    }
    i()->battlefields->chosen.item = "bomb1";
    u()->popups->open(screen, choice);
    if (screen == "worldWarUI") i()->cityWar->chosen.list = choice;
    if (screen == "inventoryUI" && !choice.empty())
      stage->find("inventoryUI/store")->get<CtlInventoryUI>()->choose({&compoundScrollKind, choice});
    if (screen == "civilizationUI" && !choice.empty()) {
      stage->step(8);  // until it has opened
      stage->tapRow("civilizations", std::stoul(choice));
    }
  }

  // Loads the opponents of the arena and the rankings, and fights the first battle of an expedition.
  void findOpponents() {
    for (const char* ranks : {"getRank", "getMissionRanks"}) i()->r->queue(ranks);
    i()->arena->getFirstMatch();
    i()->expedition->getExpeditionMatch();
    until([&] {
      return i()->expedition->isUnderWay() && i()->opponents->arenaMatchData().exists() &&
             i()->cities->initCitiesDataReceieved() && !i()->r->isAwaited("getRank") &&
             !i()->r->isAwaited("getMissionRanks");
    });
    chooseOnMap();
    chooseCity();
    if (i()->expedition->status() != Expedition::Status::preparing) return;
    i()->training->expeditionTrain({1});
    i()->expedition->startBattle();
    pass(11);
  }

  void march(const char* from, const char* to, int64_t count) {
    i()->marches->deploy(from, to, {{i()->marches->troopsAt(from).keyAt(0), count}});
    until([&] { return !u()->wait->isWaiting(); });
  }

  // Chooses a battlefield, a place there, and a march to another place.
  void chooseOnMap() {
    i()->battlefields->getRTSInitData();
    until([&] { return i()->battlefields->hasList(); });
    const auto uaid = i()->battlefields->list()[0]["uaid"].str();
    const bool isJoined = i()->battlefields->isJoined(uaid);
    if (isJoined)
      i()->battlefields->enter(uaid);
    else
      i()->battlefields->join(i()->battlefields->list()[0]);
    until([&] { return u()->view->isMap() && !u()->view->isChanging(); });
    i()->battlefields->askForRanks();
    until([&] { return i()->battlefields->ranks().exists(); });
    if (!isJoined) {
      march("camp", "rally1", 2);
      march("rally1", "c12", 1);
    }
    until([&] {
      for (const auto& [id, one] : i()->marches->underWay())
        if (one.whose == Marches::Whose::player) i()->battlefields->chosen.march = id;
      return i()->marches->chosen().has_value();
    });
    picture("map");
    u()->view->leave();
    until([&] { return !u()->view->isMap() && !u()->view->isChanging(); });
    i()->battlefields->chosen.uaid = uaid;
    i()->battlefields->chosen.place = "c06";
    i()->thrones->chosen.position = "general";
    fightFor(i()->battlefields->place("c06"));
  }
  // Lets two large armies fight for a place.
  void fightFor(const XSONObject& place) {
    auto player = BSONObject::obj(
        {{"uuid", "one"}, {"username", "emperor"}, {"nation", "CN"}, {"vipPoints", 1'000'000}});
    auto armies = BSONObject::obj({{"attackerUUID", "one"}});
    for (const char* side : {"attackerUnitsSnapshot", "defenderUnitsSnapshot"})
      armies.SetField(side, db()["units"].clone());
    place["battleKeys"].SetField(
        "one:other", BSONObject::obj({{"p1", player}, {"p2", player.clone()}, {"battlingData", armies}}));
  }

  // Chooses a city of the world war, an army for it, and a brotherhood that holds some cities.
  void chooseCity() {
    auto& chosen = i()->cityWar->chosen;
    for (const auto& ucid : i()->fio->citiesHash.keys())
      if (i()->cityWar->checkCityDeployTime(ucid)) chosen.city = ucid;
    chosen.army = {100};
    chosen.brotherhood = i()->cities->wwBrotherhoodRankArray()[0]["brotherhoodName"].str();
  }

  // Gives all players whom the test may meet, and all brotherhoods, names of the greatest length: 18 letters.
  void lengthenNames() {
    constexpr const char* longest[] = {"Hammerfest Emil", "龍騎兵團長官之第一勇士英雄大將",
                                       "عبد العزيز أحمد"};
    server.stop();
    const engine::Files world(folder.path / "world");
    std::map<std::string, XSONObject> trees;
    for (const auto& file : world.listAll())
      if (file.ends_with(".json")) trees[file] = XSONObject::Parse(*world.read(file));
    std::map<std::string, std::string> names;
    const auto collect = [&](std::string_view member, const XSONObject& value) {
      if (member == "username" || member == "brotherhoodName") names.emplace(value.str(), "");
    };
    for (const auto& [file, tree] : trees) eachText(tree, collect);
    names.erase("");
    for (int number = 100; auto& [name, longName] : names)
      longName = longest[number % std::size(longest)] + std::to_string(number), ++number;
    for (const auto& [file, tree] : trees) {
      const bool isAccount = file.starts_with("accounts/");
      eachText(tree, [&](std::string_view, XSONObject value) {
        const auto name = names.find(value.str());
        // The name with which the test logs in.
        if (name == names.end() || (isAccount && isReadyAccount(name->first))) return;
        value.SetString(name->second);
      });
      world.write(file, tree.ToString());
    }
    restartServer();
  }
  static bool isReadyAccount(std::string_view player) {
    return player == "settler" || player == "captain" || player == "emperor";
  }
  static void eachText(const XSONObject& tree,
                       const std::function<void(std::string_view, XSONObject)>& work) {
    for (const auto& [member, value] : tree)
      if (value.IsString())
        work(member, value);
      else if (value.IsObject() || value.IsArray())
        eachText(value, work);
  }

  // Opens each screen and each of its pages, and hands it to `look` with a name for it.
  using Look = std::function<void(const Object& shown, const std::string& name)>;
  enum class Order { asListed, backwards };
  void openAll(const Look& look, Order order = Order::asListed) {
    auto screens = stage->find("screens")->children();
    if (order == Order::backwards) std::ranges::reverse(screens);
    for (const auto& screen : screens) {
      if (screen->name() == "screenShade") continue;
      for (const auto& [what, choice] : choicesFor(screen->name())) {
        open(screen->name(), choice);
        look(*screen, screen->name() + what);
        openPages(*screen, screen->name() + what, look);
        u()->popups->closeAll();
      }
    }
  }

 private:
  // Pages may have pages of their own, and so may a panel that lies over them.
  void openPages(const Object& object, const std::string& screen, const Look& look) {
    if (!object.isOn()) return;
    const auto tabs = object.maybe<Tabs>();
    for (const auto& child : object.below())
      if (!tabs || child.get() != &tabs->pages->object()) openPages(*child, screen, look);
    if (!tabs) return;
    const auto first = tabs->page;
    for (const auto& page : tabs->pages->object().children()) {
      const auto name = page->name().substr(0, page->name().rfind("Page"));
      tabs->openPage(name);
      look(*page, screen + "-" + name);
      openPages(*page, screen + "-" + name, look);
    }
    tabs->openPage(first);
  }
};

// For new and advanced players, and windows of several shapes.
class Screens : public EveryScreen, public testing::WithParamInterface<PlayerWindow> {
 protected:
  // English, two fifths longer: as much room as translations need.
  static constexpr const char* stretched = "EN-stretched";
  void stretchEnglish() {
    auto table = BSONObject::obj();
    const engine::Files texts(engine::assetFolder() / "texts/EN");
    for (const auto& file : texts.list()) {
      std::istringstream lines(*texts.read(file));
      for (std::string line; std::getline(lines, line);)
        if (const auto equals = line.find(" = "); !line.starts_with('#') && equals != line.npos) {
          const auto text = line.substr(equals + 3);
          // Its placeholders are left out: their values are long already.
          const auto own = std::regex_replace(text, std::regex(R"(\[\d\])"), "");
          const auto more = own.substr(0, (own.size() * 2 + 4) / 5);
          table.SetField(line.substr(0, equals), text + (text.find(' ') != text.npos ? " " : "") + more);
        }
    }
    i()->lng->updateLanguageTable("EN", table);
  }

  void checkAllScreens(const std::string& words) {
    if (words == stretched) stretchEnglish();
    const auto name = db()["playerInfo"]["username"].str();
    db()["playerInfo"].SetField("username", "龍騎兵團長官之第一勇士英雄大將軍王爺");
    showLanguage(words.substr(0, 2));
    auto& news = *u()->badges;  // each mark shows until its page was opened
    news.newAttackReport = news.newDefenseReport = news.newBroChatReceived = true;
    look(words + "-city");
    openAll([&](const Object& shown, const std::string& name) {
      look(words + "-" + name);
      for (const float part : {0.5f, 0.0f})
        if (scrollTo(shown, part)) look(words + "-" + name + (part > 0 ? "-middle" : "-end"));
      scrollTo(shown, 1);
      const auto size = shown.size(), room = engine::screenSize();
      EXPECT_TRUE(size.x <= room.x && size.y <= room.y) << name << " is larger than the screen";
      expectTitlesFree(shown, name);
    });
    const Prizes prizes{{RewardKind::policyItem, 5, "wood", "Green"},
                        {RewardKind::obsidian, 5, "obsidian"},
                        {RewardKind::scroll, 1, "scroll48"},
                        {RewardKind::item, 1, "item1"},
                        {RewardKind::timeSand, 123'456}};
    auto ten = prizes;
    ten.insert(ten.end(), prizes.begin(), prizes.end());
    i()->rewards->claimRewards(ten);
    stage->step(40);  // until all have turned over
    look(words + "-rewards");
    i()->rewards->close();
    u()->ask(i()->lng->getLocalizedText("QuitGamePromo"), u(), [] {});
    look(words + "-question");
    u()->popups->answer(false);
    db()["playerInfo"].SetField("username", name);
  }

  // Checks that the ribbon behind a title covers nothing beside it, but for the tips of its ends.
  void expectTitlesFree(const Object& bar, const std::string& words) {
    constexpr float tips = 16;
    for (const auto& one : bar.below()) {
      expectTitlesFree(*one, words);
      const auto title = one->maybe<engine::Text>();
      if (!title || !title->serif() || !title->isVisible() || !one->maybe<engine::Image>()) continue;
      const auto ribbon = engine::placeOnScreen(*one);
      for (const auto& other : bar.below()) {
        const auto beside = engine::placeOnScreen(*other);
        if (other == one || !other->isVisible() || beside->size.x > bar.size().x / 2) continue;
        const Vec2 way = ribbon->middle - beside->middle, room = (ribbon->size + beside->size) * 0.5f;
        EXPECT_TRUE(std::abs(way.x) >= room.x - tips || std::abs(way.y) >= room.y)
            << words << ": \"" << title->text() << "\" covers " << room.x - std::abs(way.x) << " of "
            << other->name();
      }
    }
  }

  // Scrolls all lists on an object: 1 to their beginning, 0 to their end. False when none is longer than its
  // view.
  static bool scrollTo(const Object& object, float part) {
    if (!object.isVisible()) return false;
    const auto scroll = object.maybe<engine::Scroll>();
    bool isLonger = scroll && scroll->canMove({0, 1});
    if (isLonger) scroll->setScrollY(part);
    for (const auto& child : object.below()) isLonger |= scrollTo(*child, part);
    return isLonger;
  }

  void look(const std::string& words) {
    stage->step(std::getenv("PICTURES") ? 8 : 2);  // a window takes some frames to open
    // A city shows the names of its holder and of their brotherhood in one line: two names of 18 Chinese
    // letters are cut off there.
    const std::regex both("\"龍[^ ]*, 龍[^ ]*\" is cut off.*");
    const auto what = testing::PrintToString(GetParam()) + "-" + words;
    for (const auto& fault : engine::illegible())
      if (!std::regex_match(fault, both)) ADD_FAILURE() << what << ": " << fault;
    stage->picture(what);
  }
};

TEST_P(Screens, HaveRoomForAllWords) {
  const auto& [player, width, height] = GetParam();
  lengthenNames();
  playAs(player, Vec2{width, height});
  findOpponents();
  // WORDS=DE looks at one language, while its texts are being written.
  if (const auto* one = std::getenv("WORDS")) return checkAllScreens(one);
  if (std::getenv("PICTURES")) return checkAllScreens("EN");
  for (const auto language : languages) checkAllScreens(std::string(language));
  checkAllScreens(stretched);
}

// Adds a line for each visible text, picture and button on an object. Numbers in texts are left out.
void listVisible(std::set<std::string>& lines, const Object& object, const std::string& path) {
  // The mark of news, which disappears once its page was opened.
  if (!object.isVisible() || object.name() == "mark") return;
  auto line = path;
  if (const auto text = object.maybe<Text>()) {
    line += " says ";
    std::ranges::copy_if(text->text(), std::back_inserter(line),
                         [](char letter) { return letter != ',' && (letter < '0' || letter > '9'); });
  }
  if (const auto image = object.maybe<engine::Image>()) line += " shows " + image->sprite().name();
  if (object.maybe<engine::Button>()) line += " can be pressed";
  lines.insert(line);
  std::map<std::string, int> namesakes;
  for (const auto& child : object.below())
    listVisible(lines, *child, path + "/" + child->name() + std::to_string(namesakes[child->name()]++));
}

// Whichever screens were open before: none writes into another one, or leaves something behind.
TEST_F(EveryScreen, ShowsTheSameInAnyOrder) {
  playAs("emperor");
  const auto seen = [this](Order order) {
    std::set<std::string> lines;
    findOpponents();
    openAll(
        [&](const Object& shown, const std::string& name) {
          stage->step(2);
          listVisible(lines, shown, name);
        },
        order);
    return lines;
  };
  const auto asListed = seen(Order::asListed);
  restartGame();  // with new screens
  const auto backwards = seen(Order::backwards);
  std::vector<std::string> differing;
  std::ranges::set_symmetric_difference(asListed, backwards, std::back_inserter(differing));
  EXPECT_EQ(differing, std::vector<std::string>());
}

INSTANTIATE_TEST_SUITE_P(Look, Screens,
                         testing::Values(PlayerWindow{"settler", 960, 640}, PlayerWindow{"captain", 960, 640},
                                         PlayerWindow{"emperor", 960, 640},
                                         PlayerWindow{"settler", 2400, 1080},
                                         PlayerWindow{"emperor", 2400, 1080},
                                         PlayerWindow{"settler", 1280, 960},
                                         PlayerWindow{"emperor", 1280, 960}),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace game
