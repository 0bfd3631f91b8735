#include "running/modules.h"

#include "data/analysis.h"
#include "data/debug_log.h"
#include "data/file_io.h"
#include "data/lng_manager.h"
#include "data/worker_pool.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/services.h"
#include "engine/settings.h"
#include "engine/text.h"
#include "net/active_x.h"
#include "net/remote_database_x.h"
#include "rules/sync.h"
#include "running/loop.h"
#include "running/prompts.h"
#include "running/startup.h"
#include "texts/battle_texts.h"
#include "texts/brotherhood_texts.h"
#include "texts/building_texts.h"
#include "texts/city_texts.h"
#include "texts/council_texts.h"
#include "texts/inventory_texts.h"
#include "texts/player_texts.h"
#include "texts/research_texts.h"
#include "texts/resource_texts.h"
#include "texts/shop_texts.h"
#include "texts/unit_texts.h"
#include "ui/badges.h"
#include "ui/banners.h"
#include "ui/popups.h"
#include "ui/sound.h"
#include "ui/toasts.h"
#include "ui/view.h"
#include "ui/wait.h"
#include "worldmap/battlefields.h"
#include "worldmap/map_items.h"
#include "worldmap/marches.h"
#include "worldmap/thrones.h"

namespace game {

// Makes the modules of both hubs, and runs the game's loop. Stands beside the hubs on the first object of the
// scene.
class Modules : public GameComponent {
 public:
  void created() override;
  void fixedStep() override { i->loop->fixedStep(); }
  void eachFrame() override { i->loop->frame(); }
  void lateFrame() override { i->sync->endFrame(); }
  void focusChanged(bool hasFocus) override {
    if (hasFocus) i->prompts->returned();
  }

 private:
  LinkSettings linkSettings() const;
  void connect();
};

COMPONENT(Modules);

LinkSettings Modules::linkSettings() const {
  LinkSettings link;
  link.gatewayAddr = engine::settings().text("gatewayAddr", "127.0.0.1");
  link.gatewayIPAddr = engine::settings().text("gatewayIPAddr", link.gatewayAddr);
  link.gatewayPort = int(engine::settings().number("gatewayPort", 7001));
  link.ignoreMaintain = engine::settings().number("ignoreMaintain") != 0;
  link.activeGoogleID = engine::settings().text("activeGoogleID", "war.city");
  link.activeGoogleInternalID = engine::settings().text("activeGoogleInternalID", "warcity");
  link.text = [lng = i->lng.operator->()](std::string_view key) { return lng->getLocalizedText(key); };
  return link;
}

void Modules::created() {
  const auto isSet = [](const char* name) { return engine::settings().number(name) != 0; };
  if (const auto quality = engine::settings().number("QualityLevel", -1); quality >= 0)
    engine::device().setQuality(int(quality));
  if (isSet("allowMaxFPS")) engine::gameClock().setCap(0);
  xDebug::allowLog = isSet("allowLog");
  xDebug::allowRLog = isSet("allowRLog");
  xDebug::allowDebug = isSet("allowDebug");

  u->popups.make<Popups>();
  u->wait.make<Wait>();
  u->toasts.make<Toasts>();
  u->banners.make<Banners>();
  u->badges.make<Badges>();
  u->sound.make<Sound>();
  u->view.make<View>();

  i->workers.make<Nucleus>();
  i->d.make<Database>(*i->workers, engine::files(), *engine::services().keyStore);
  i->d->allowDebugDB = isSet("allowDebugDB");
  i->fio.make<FileIO>(*i->workers, engine::files());
  i->lng.make<LngManager>(engine::files()).init(clientLanguage(engine::device().language()));
  engine::setTextLanguage(i->lng->fontLanguage());
  engine::setTextSource([](std::string_view key) {  // while a scene is being made, the hubs may not exist yet
    return hubs().i && hubs().i->lng.made() ? hubs().i->lng->getLocalizedText(key) : std::string();
  });
  i->analysis.make<Analysis>(*i->d).disableAnalysis = isSet("disableAnalysis");
  i->r.make<RemoteDatabaseX>(*i->d, linkSettings());

  makeRules();

  u->playerTexts.make<PlayerTexts>();
  u->buildingTexts.make<BuildingTexts>();
  u->unitTexts.make<UnitTexts>();
  u->resourceTexts.make<ResourceTexts>();
  u->researchTexts.make<ResearchTexts>();
  u->inventoryTexts.make<InventoryTexts>();
  u->brotherhoodTexts.make<BrotherhoodTexts>();
  u->councilTexts.make<CouncilTexts>();
  u->shopTexts.make<ShopTexts>();
  u->battleTexts.make<BattleTexts>();
  u->cityTexts.make<CityTexts>();

  i->battlefields.make<Battlefields>();
  i->marches.make<Marches>();
  i->mapItems.make<MapItems>();
  i->thrones.make<Thrones>();

  connect();
  i->startup->begin();
}

// Gives modules what they need from later folders, which they can't include.
void Modules::connect() {
  i->d->getKeys = [this](const BSONObject& account) { i->r->queue("getKeys", account); };
  i->fio->getFile = [this](const std::string& name) {
    i->r->queue("getFile", BSONObject::obj({{"fileName", name}}));
  };
  i->r->getFileCallback = [this](const std::string& name, const std::string& bytes) {
    if (!i->fio->received(name, bytes)) u->sound->received(name, bytes);
  };
  i->r->answers.on("buildtrustSucceeded", [this](BSONObject answer) {
    i->fio->sessionStarted(answer);
    if (i->rtsX.made()) i->r->queue("initRTSSession");  // the map link needs a key from the new session
  });
  i->r->provide("gameSettingsVersion",
                [this] { return BSONObject(i->d->db["gameSettings"]["version"].n(0)); });
}

}  // namespace game
