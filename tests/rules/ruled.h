#pragma once

#include <gtest/gtest.h>

#include "data/analysis.h"
#include "data/database.h"
#include "data/lng_manager.h"
#include "data/worker_pool.h"
#include "engine/files.h"
#include "engine/services.h"
#include "game/hubs.h"
#include "net/remote_database_x.h"
#include "rules/arena.h"
#include "rules/brotherhood.h"
#include "rules/buff_manager.h"
#include "rules/buildings.h"
#include "rules/honor.h"
#include "rules/hotfixes.h"
#include "rules/king.h"
#include "rules/messages.h"
#include "rules/production.h"
#include "rules/reports.h"
#include "rules/resources.h"
#include "rules/shields.h"
#include "rules/stamina.h"
#include "rules/sync.h"
#include "rules/tasks.h"
#include "rules/units.h"
#include "rules/vip.h"
#include "running/modules.h"
#include "running/repair.h"
#include "server/sample/new_player.h"
#include "server/sample/settings.h"
#include "server/sample/tables.h"
#include "tests/folder.h"
#include "tests/rounds.h"
#include "ui/badges.h"
#include "ui/sound.h"
#include "ui/toasts.h"
#include "ui/view.h"

namespace game {

// A player's tree and the rules, without a screen and without a server: a new player of the sample world,
// whose first four buildings stand.
class Ruled : public testing::Test {
 protected:
  static constexpr int64_t now = 1'500'000'000'000;

  Ruled() {
    engine::setAssetFolder(projectFolder() / "assets");
    u->toasts.make<Toasts>();
    u->sound.make<Sound>();
    u->badges.make<Badges>();
    u->view.make<View>();
    i->workers.make<Nucleus>();
    i->d.make<Database>(*i->workers, files_, *keys_);
    i->lng.make<LngManager>(files_).init("EN");
    i->analysis.make<Analysis>(*i->d);
    i->r.make<RemoteDatabaseX>(*i->d, LinkSettings{});
    u->view.make<View>();
    makeRules();
    i->production.make<Production>();

    const auto tables = server::staticTables(server::Pace(1)),
               settings = server::gameSettings(server::Pace(1));
    auto tree =
        server::newPlayer({.uuid = "a1", .username = "Mei", .nation = "CN", .now = now}, tables, settings);
    for (const auto& [name, table] : tables) tree.SetField(name, table.clone());
    tree.SetField("gameSettings", settings);
    tree.SetField("councils", XSONObject::obj());
    tree.SetField("brotherhood", XSONObject::obj());
    tree["playerInfo"].SetField("password", "lotus pond");
    i->d->aeskey = "sixteen letters.";
    i->d->install(tree);
    i->d->serverTime = now;
  }

  XSONObject db() const { return i->d->db; }
  XSONObject info() const { return db()["playerInfo"]; }

 private:
  const Folder folder_;
  engine::Files files_{folder_.path};
  const std::unique_ptr<engine::KeyStore> keys_ = engine::fileKeyStore(files_);
  DataEngine engine_;
  UIEngine screen_;

 protected:
  DataEngine* const i = &engine_;
  UIEngine* const u = &screen_;
};

}  // namespace game
