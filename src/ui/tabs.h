#pragma once

#include <string>
#include <string_view>

#include "ui/mutex_container.h"

namespace game {

// Gives a tab the look "tab" or "tabOn": the sprite and the text colour of that name.
void showTab(const engine::Object& tab, const std::string& look);

// A row of tabs, each of which opens a page: tab `shopTab` opens `shopPage`. The open page is kept while the
// screen is hidden, and other controls can choose it: click="guideUI.openPage(language); Root.open(guideUI)".
class Tabs : public engine::Component {
 public:
  SCENE(engine::Object, tabs);
  SCENE(MutexContainer, pages);
  SCENE(std::string, page);             // name of the open one
  SCENE(std::string, tabOn) = "tabOn";  // look of the open page's tab
  SCENE(std::string, tabOff) = "tab";
  ACTIONS(openPage);

  void created() override { openPage(page); }
  void openPage(std::string_view name);
};

}  // namespace game
