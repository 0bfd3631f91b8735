#include "ui/tabs.h"

#include "engine/image.h"

namespace game {

COMPONENT(Tabs);

void Tabs::openPage(std::string_view name) {
  page = name;
  pages->setActiveChild(page + "Page");
  for (auto& tab : tabs->children())
    tab->get<engine::Image>()->setSprite(tab->name() == page + "Tab" ? tabOn : tabOff);
}

}  // namespace game
