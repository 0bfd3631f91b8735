#include <algorithm>

#include "data/database.h"
#include "engine/clock.h"
#include "engine/image.h"
#include "engine/scroll.h"
#include "engine/text.h"
#include "rules/cities.h"
#include "rules/city_lists.h"
#include "rules/city_war.h"
#include "rules/council.h"
#include "texts/council_texts.h"
#include "texts/player_texts.h"
#include "ui/banners.h"
#include "ui/pictures.h"
#include "ui/rows.h"
#include "worldwar/city_row.h"

namespace game {
namespace {

constexpr size_t numberPerPage = 20;

// The number of a page of cities; a press turns to it.
class BtnWorldWarSetPage : public GameComponent {
 public:
  SCENE(Text, pageNr);
  struct Page {
    size_t number;
    bool isOpen;
  };
  void fill(const Page& page) {
    pageNr->setText(std::to_string(page.number + 1));
    pageNr->setColour(engine::colourNamed(page.isOpen ? "brightGold" : "dim"));
  }
  void pressed(Pointer) override { object().call("setPage", pageNr->text()); }
};
COMPONENT(BtnWorldWarSetPage);

// The main screen of the world war: one list of cities at a time, those that can be attacked now first, or a
// ranking.
class CtlWorldWarUI : public GameComponent {
 public:
  SCENE(Object, lists, cityPage, playersPage, brotherhoodsPage, citiesContainer, cityPageList);
  SCENE(Object, noOccupied, noFavoriate, noCities);
  SCENE(Scroll, cityScroll);
  SCENE(Text, homelandTitle, electionCountdown, wwBuff);
  SCENE(Image, homelandIcon);
  ACTIONS(openList, setPage);

  void shown() override;
  void eachFrame() override;
  void openList(std::string_view list) { i->cityWar->openList(list); }
  void setPage(std::string_view number) {
    i->cityWar->chosen.page = size_t(std::max(1, std::stoi(std::string(number)))) - 1;
  }

 private:
  std::vector<std::string> cities() const;
  void showCities();

  std::string shownPage_;
  bool helpShown_ = false;
  engine::Every refresh_{20};
};
COMPONENT(CtlWorldWarUI);

void CtlWorldWarUI::shown() {
  if (i->phase != Phase::playing) return;
  const bool isNew = !std::exchange(helpShown_, true);
  openList(isNew && i->cityLists->occupied().Count() == 0 ? "nearby" : "occupied");
  i->cities->followWar();
  i->cities->checkUnvalidCitiesData(true);
  if (!isNew) return;
  for (const char* help : {"NationWarHelp2", "NationWarHelp1"})
    u->banners->addHelpMessage(text(help), help, 2);
}

void CtlWorldWarUI::eachFrame() {
  if (refresh_.due()) i->cities->checkUnvalidCitiesData(true);
  const auto& list = i->cityWar->chosen.list;
  const auto home = u->playerTexts->getPlayerNation();
  homelandTitle->setText(home);
  homelandIcon->setSprite(getSprite(home));
  for (const auto& tab : lists->children())
    tab->get<Image>()->setTint(tab->name() == list ? engine::colourNamed("ochre") : Colour{1, 1, 1, 0});
  playersPage->show(list == "players");
  brotherhoodsPage->show(list == "brotherhoods");
  cityPage->show(!playersPage->isOn() && !brotherhoodsPage->isOn());
  electionCountdown->setText(text("SCElection", {u->councilTexts->getCouncilElectionCountdown()}));
  wwBuff->show(i->council->isBrotherhoodInCouncil());
  if (wwBuff->isOn()) wwBuff->setText(u->councilTexts->getCouncilWWBuffDesc());
  if (cityPage->isOn()) showCities();
}

std::vector<std::string> CtlWorldWarUI::cities() const {
  const auto& list = i->cityWar->chosen.list;
  const auto& lists = *i->cityLists;
  if (list == "special") return i->cityWar->specialCityList().keys();
  const auto ids = list == "occupied"    ? lists.occupied()
                   : list == "favoriate" ? lists.favourites()
                   : list == "major"     ? lists.major()
                   : list == "homeland"  ? lists.getCountryMajorCitiesID(u->playerTexts->getPlayerNation())
                   : list == "nation"    ? lists.getCountryMajorCitiesID(i->cityWar->chosen.nation)
                                         : lists.nearby();
  std::vector<std::string> cities;
  if (ids.exists())
    for (const auto& [none, ucid] : ids) cities.push_back(ucid.str());
  return cities;
}

void CtlWorldWarUI::showCities() {
  auto all = cities();
  const auto& list = i->cityWar->chosen.list;
  noOccupied->show(all.empty() && list == "occupied");
  noFavoriate->show(all.empty() && list == "favoriate");
  noCities->show(all.empty() && !noOccupied->isOn() && !noFavoriate->isOn());
  std::erase_if(all, [&](const auto& ucid) { return !i->cities->live(ucid).exists(); });
  std::ranges::stable_partition(
      all, [&](const auto& ucid) { return i->cities->live(ucid)["pu2"].n() <= i->d->serverTime; });

  const size_t pages = (all.size() + numberPerPage - 1) / numberPerPage;
  auto& page = i->cityWar->chosen.page;
  page = std::min(page, std::max<size_t>(1, pages) - 1);
  if (const auto shown = list + i->cityWar->chosen.nation + std::to_string(page); shown != shownPage_) {
    shownPage_ = shown;
    cityScroll->setScrollY(1);
  }
  std::vector<BtnWorldWarSetPage::Page> numbers;
  for (size_t k = 0; k < pages; ++k) numbers.push_back({k, k == page});
  showRows<BtnWorldWarSetPage>(cityPageList, "WorldWar/PageNumber", numbers);
  const auto from = all.begin() + long(page * numberPerPage);
  const auto to = all.begin() + long(std::min(all.size(), (page + 1) * numberPerPage));
  showRows<CtlWorldWarCityItem>(citiesContainer, "WorldWar/City", std::vector(from, to));
}

}  // namespace
}  // namespace game
