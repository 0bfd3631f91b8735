#pragma once

#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>

#include "engine/component.h"
#include "game/module.h"

namespace game {

enum class Tone { plain, waiting, good, bad };  // waiting: for the server's decision; red, but silent

// The hub of the screen: one line a module. Rules and screens know it as `u`.
class UIEngine : public engine::Component {
 public:
  UIEngine();
  ~UIEngine() override;

  ACTIONS(open, openOver, close);

  // The operations that are needed most; ui/ implements them. A scene file calls them as
  // `Root.open(trainUI)`.
  void say(std::string_view key, Tone tone = Tone::plain, double delay = 0);  // delay in seconds
  void say(std::string_view key, std::initializer_list<std::string> values, Tone tone = Tone::plain,
           double delay = 0);
  // Shows a text that is not a key.
  void toast(std::string_view text, Tone tone = Tone::plain, double delay = 0);
  void open(std::string_view screen);     // closes all others first
  void openOver(std::string_view panel);  // over the screen that is open
  void close();                           // the topmost screen or panel
  void close(std::string_view name);      // a panel, or the screen with all its panels
  // Asks a yes/no question. It is dropped when `asker` is destroyed, or when the screen below it closes.
  // `yes` may capture `asker` and ids, but no rows or handles, which may be gone by then.
  //   u->ask(text("QuitGamePromo"), this, [this] { i->leaving->quitGame(); });
  void ask(std::string_view text, const engine::Receiver* asker, std::function<void()> yes);

  Module<class Popups> popups;    // what is open, and for which building
  Module<class Wait> wait;        // the wait screen: a command is in flight, or the server is away
  Module<class Toasts> toasts;    // short messages that vanish by themselves
  Module<class View> view;        // switches between city and world map
  Module<class Banners> banners;  // news and help that run along the top
  Module<class Badges> badges;    // signs on buttons for what is new
  Module<class Sound> sound;

  // texts, pictures and bars for the state of the game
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
