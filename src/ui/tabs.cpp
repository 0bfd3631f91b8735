#include "ui/tabs.h"

#include "engine/image.h"
#include "engine/scene.h"
#include "engine/text.h"

namespace game {

COMPONENT(Tabs);

void showTab(const engine::Object& tab, const std::string& look) {
  tab.get<engine::Image>()->setSprite(look);
  if (const auto words = tab.maybe<engine::Text>()) words->setColour(engine::colourNamed(look));
}

void Tabs::openPage(std::string_view name) {
  page = name;
  pages->setActiveChild(page + "Page");
  for (auto& tab : tabs->children()) showTab(*tab, tab->name() == page + "Tab" ? tabOn : tabOff);
}

}  // namespace game
