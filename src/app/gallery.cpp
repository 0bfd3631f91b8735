#include <numeric>
#include <sstream>

#include "engine/button.h"
#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/component.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/scene.h"
#include "engine/slider.h"
#include "engine/text.h"
#include "ui/mutex_container.h"
#include "ui/rows.h"
#include "ui/tabs.h"
#include "worldmap/strike.h"

namespace game {
namespace {

using namespace engine;

// A line of the gallery's long list.
class GalleryRow : public Component {
 public:
  SCENE(Text, place, who, points);
  SCENE(Image, flag, sign);
  ACTIONS(greet);

  void fill(int number) {
    static constexpr const char* nations[] = {"US", "DE", "FR", "JP", "CN", "ES", "RU", "EG", "TR", "IN"};
    static constexpr const char* names[] = {"Alexander", "Hatshepsut", "Boudica", "Saladin",
                                            "Tomoe",     "Trajan",     "Jeanne"};
    place->setText(std::to_string(number));
    who->setText(names[number % std::size(names)]);
    flag->setSprite(nations[number % std::size(nations)]);
    sign->setSprite("bro" + std::to_string(1 + number % 22));
    points->setText(std::to_string(60'000 - 271 * number));
  }
  void greet() { points->setText("Hello!"); }
};
COMPONENT(GalleryRow);

// A long list that is refilled each frame, except while a finger is down: so the answer to a greeting shows
// as long as the finger stays.
class GalleryList : public Component {
 public:
  SCENE(Object, rowList);

  void eachFrame() override {
    std::vector<int> places(200);
    std::iota(places.begin(), places.end(), 1);
    showRows<GalleryRow>(rowList, "Gallery/Row", places);
  }
};
COMPONENT(GalleryList);

// Moves its object with the arrow keys, in the object's own directions: up is forward.
class AxisMover : public Component {
 public:
  SCENE(int, speed) = 10;  // units a second

  void eachFrame() override {
    const float way = float(speed) * float(gameClock().frameTime());
    object().move(object().forward() * (keys().axis("Vertical") * way));
    object().move(object().right() * (keys().axis("Horizontal") * way));
  }
};
COMPONENT(AxisMover);

// Special weapons that strike the middle of the screen.
class GalleryStrikes : public Component {
 public:
  SCENE(Object, strikes);
  ACTIONS(strike);

  void strike(std::string_view weapon) { make("RTS/RTSSkill", *strikes)->get<Strike>()->begin({}, weapon); }
};
COMPONENT(GalleryStrikes);

// The city of the gallery: its camera follows the finger and the wheel.
class GalleryCity : public Component {
 public:
  SCENE(Camera, cityEye);

  void created() override;
  void eachFrame() override;
  void pressed(Pointer pointer) override { held_ = cityEye->toWorld(pointer.at); }
  void dragged(Pointer pointer) override { look(held_ - cityEye->toWorld(pointer.at)); }

 private:
  void look(Vec3 way);
  Vec3 held_;
};
COMPONENT(GalleryCity);

void GalleryCity::created() {
  struct Home {
    const char* sprite;
    float x, y;
  };
  static constexpr Home homes[] = {{"palace5", 0, -50},
                                   {"barrack3", -250, 60},
                                   {"camp3", -420, -60},
                                   {"treasury3", 230, 30},
                                   {"bank3", 400, 130},
                                   {"factory4", 420, -90},
                                   {"warehouse3", 200, -170},
                                   {"evolutionLab2", -200, 250},
                                   {"intelligence3", -60, -270},
                                   {"blackSuite2", 560, 20},
                                   {"foreignMinistry2", -400, 130},
                                   {"cemetery2", 560, -250}};
  for (const auto& home : homes) {
    const auto built = make("Gallery/Home", object());
    built->get<Image>()->setSprite(home.sprite);
    built->setPlace({home.x, home.y + built->size().y / 2});
    built->setZ(home.y / 1000 - 1);  // the nearer covers the farther
  }
}

void GalleryCity::eachFrame() {
  if (const int wheel = pointer().wheel)
    cityEye->setHalfHeight(std::clamp(cityEye->halfHeight() * (wheel > 0 ? 0.9f : 1.1f), 120.0f, 500.0f));
  look({});
}

void GalleryCity::look(Vec3 way) {
  const Vec3 at = cityEye->object().position() + way;
  const float up = 550 - cityEye->halfHeight(), across = 800 - cityEye->halfHeight() * 1.5f;
  cityEye->object().setPosition({std::clamp(at.x, -across, across), std::clamp(at.y, -up, up), at.z});
}

// Shows what the engine can do, a page at a time.
class Gallery : public Component {
 public:
  SCENE(game::MutexContainer, pages);
  SCENE(Object, tabs, city, backdrop, familyGrid, buildingGrid, title, comet);
  SCENE(Text, said, amountText, typed);
  SCENE(Slider, amount);
  SCENE(Image, right, left, up, down, clockwise, counterclockwise, fading);
  ACTIONS(open, note, amountChanged, showFamily);

  void created() override;
  void eachFrame() override;

  void open(std::string_view page);
  void note(std::string_view what) { said->setText("You pressed " + std::string(what) + "."); }
  void amountChanged() { amountText->setText(std::to_string(std::lround(amount->value() * 100)) + " %"); }
  void showFamily(std::string_view names);

 private:
  void add(Object& grid, const std::string& name, Vec2 size);
};
COMPONENT(Gallery);

void Gallery::created() {
  open("controls");
  amountChanged();
  typed->setText("Typed by a player: " + literal("<color=#ff0000>King</color>"));
  showFamily(
      "Swordsman|Archer|Chariot|Catapult|Galley|Crossbowman|Spearman|Horseman|Longbowman|Pikeman|Warship|"
      "Arquebusier|Artillery|Grenadier|Musketman|MachineGunner|Rifleman|Tank|AirForce|Battleship|ModernLight|"
      "ModernHeavy|MedievalSpy|Spy|ModernSpy");
  for (const auto& [kind, looks] : {std::pair{"palace", 6},
                                    {"barrack", 6},
                                    {"warehouse", 6},
                                    {"factory", 6},
                                    {"intelligence", 6},
                                    {"treasury", 5},
                                    {"camp", 5},
                                    {"cemetery", 5},
                                    {"bank", 4},
                                    {"evolutionLab", 4},
                                    {"blackSuite", 4},
                                    {"foreignMinistry", 3}})
    for (int look = 1; look <= looks; ++look) add(*buildingGrid, kind + std::to_string(look), {130, 116});
}

void Gallery::eachFrame() {
  const double part = 0.5 + 0.5 * std::sin(gameClock().seconds());
  for (auto& bar : {right, left, up, down, clockwise, counterclockwise}) bar->setFill(part);
  fading->setDissolve(100 * part);
  const auto angle = float(gameClock().seconds() * 4);
  comet->setPlace({45 * std::cos(angle), 8 + 30 * std::sin(angle * 1.5f)});
}

void Gallery::open(std::string_view page) {
  pages->setActiveChild(page);
  for (auto& tab : tabs->children())
    showTab(*tab, tab->name() == std::string(page) + "Tab" ? "tabOn" : "tab");
  const bool inCity = page == "city";
  city->show(inCity);
  backdrop->show(!inCity);
  title->show(!inCity);
  get<Image>()->setSprite(inCity ? "none" : "window");
}

void Gallery::showFamily(std::string_view names) {
  for (auto& old : familyGrid->children()) old->remove();
  std::istringstream words{std::string(names)};
  for (std::string name; std::getline(words, name, '|');) {
    const auto count = name.find('#');
    if (count == name.npos)
      add(*familyGrid, name, {76, 76});
    else
      for (int k = 1; k <= std::stoi(name.substr(count + 1)); ++k)
        add(*familyGrid, name.substr(0, count) + std::to_string(k), {76, 76});
  }
}

void Gallery::add(Object& grid, const std::string& name, Vec2 size) {
  const auto entry = make("Gallery/Picture", grid);
  const auto picture = entry->find("picture")->get<Image>();
  picture->setSprite(name);
  const Vec2 own = picture->sprite().size();
  picture->object().setSize(own * std::min(size.x / own.x, size.y / own.y));
  entry->find("label")->get<Text>()->setText(name);
}

}  // namespace
}  // namespace game
