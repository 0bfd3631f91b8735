#pragma once

#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>

#include "engine/component.h"
#include "game/module.h"

namespace game {

enum class Tone { plain, waiting, good, bad };  // waiting: red and silent, until the server has decided

// The hub of the screen: one line a module. Rules and screens know it as `u`.
class UIEngine : public engine::Component {
 public:
  UIEngine();
  ~UIEngine() override;

  ACTIONS(open, openOver, close);

  // What everybody asks for; written in ui/. Buttons of the scene say `Root.open(trainUI)`.
  void say(std::string_view key, Tone tone = Tone::plain, double delay = 0);  // seconds
  void say(std::string_view key, std::initializer_list<std::string> values, Tone tone = Tone::plain,
           double delay = 0);
  // Words that are made already.
  void toast(std::string_view text, Tone tone = Tone::plain, double delay = 0);
  void open(std::string_view screen);     // in place of whatever is open
  void openOver(std::string_view panel);  // over what is open
  void close();                           // the topmost
  void close(std::string_view name);      // only that one, if it is still open
  // The one yes/no question; it ends with whoever asks. Besides him its action names ids, never rows or
  // handles.
  //   u->ask(text("QuitGamePromo"), this, [this] { i->leaving->quitGame(); });
  void ask(std::string_view text, const engine::Receiver* asker, std::function<void()> yes);

  Module<class Popups> popups;    // what is open, and for which building
  Module<class Wait> wait;        // a command is out; the server is away
  Module<class Toasts> toasts;    // short messages that vanish by themselves
  Module<class View> view;        // city or map on show
  Module<class Banners> banners;  // news and help that run along the top
  Module<class Badges> badges;    // what is new
  Module<class Sound> sound;

  // how the state reads
  Module<class PlayerTexts> playerTexts;
  Module<class BuildingTexts> buildingTexts;
  Module<class ResourceTexts> resourceTexts;
  Module<class UnitTexts> unitTexts;
  Module<class ResearchTexts> researchTexts;
  Module<class InventoryTexts> inventoryTexts;
  Module<class BrotherhoodTexts> brotherhoodTexts;
  Module<class CouncilTexts> councilTexts;
  Module<class BattleTexts> battleTexts;
  Module<class CityTexts> cityTexts;  // of the world's cities
  Module<class ShopTexts> shopTexts;
};

}  // namespace game
