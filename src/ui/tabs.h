#pragma once

#include <string>
#include <string_view>

#include "ui/mutex_container.h"

namespace game {

// How a tab looks, "tab" or "tabOn": its picture, and the colour of that name for its words.
void showTab(const engine::Object& tab, const std::string& look);

// A row of tabs and the pages behind them, of which one shows: tab `shopTab` opens `shopPage`. The choice
// stays while the screen is hidden, and others may make it: click="guideUI.openPage(language);
// Root.open(guideUI)".
class Tabs : public engine::Component {
 public:
  SCENE(engine::Object, tabs);
  SCENE(MutexContainer, pages);
  SCENE(std::string, page);             // the open one
  SCENE(std::string, tabOn) = "tabOn";  // the look of its tab, and of the others
  SCENE(std::string, tabOff) = "tab";
  ACTIONS(openPage);

  void created() override { openPage(page); }
  void openPage(std::string_view name);
};

}  // namespace game
