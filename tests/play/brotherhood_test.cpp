#include "rules/brotherhood.h"

#include "data/daily_tasks.h"
#include "engine/button.h"
#include "rules/attack.h"
#include "rules/bro_army.h"
#include "rules/buildings.h"
#include "rules/foreign_ministry.h"
#include "rules/missions.h"
#include "rules/opponents.h"
#include "rules/scrolls.h"
#include "running/leaving.h"
#include "screens/inventory/inventory_ui.h"
#include "tests/play/played.h"
#include "tests/server/test_client.h"
#include "ui/badges.h"
#include "ui/popups.h"
#include "ui/tabs.h"
#include "ui/toasts.h"
#include "ui/wait.h"

namespace game {
namespace {

// Life in a brotherhood as its members play it.
class Brotherhoods : public Played {
 protected:
  void open(const char* screen, const char* page = nullptr) {
    u()->open(screen);
    if (page) stage->find(screen)->get<Tabs>()->openPage(page);
    stage->step(8);
  }
  void untilDone() {
    until([&] { return !i()->r->hasSharedChanges() && !i()->r->isPaying(); });
    heartbeat();
  }
  XSONObject own() const { return db()["brotherhood"]; }
  std::string memberNamed(std::string_view name) const {
    for (const auto& [id, member] : own()["members"])
      if (member["memberName"].str() == name) return id;
    return "";
  }
};

TEST_F(Brotherhoods, TextsFitOnBrotherhoodScreens) {
  playAs("emperor");
  for (const char* page : {"hall", "chat", "applicants", "wanted"}) {
    open("broInfoUI", page);
    picture(std::string("hall-") + page);
  }
  for (const char* page : {"borrow", "units", "upgrade"}) {
    open("broBarrackUI", page);
    picture(std::string("barrack-") + page);
  }
  u()->popups->closeAll();
  for (const auto& [id, record] : i()->buildings->all())
    if (record["type"].str() == "ForeignMinistry") u()->popups->openButtons(id);
  stage->step(10);
  picture("ministry");
  for (const char* screen : {"donationUI", "broBuffUI"}) {
    open(screen);
    picture(screen);
  }
}

// The next level, which a second upgrade would bring, costs several times as much.
TEST_F(Brotherhoods, ADoubleTapRaisesABlessingOnce) {
  playAs("emperor");
  open("broBuffUI");
  const auto level = own()["memberBuff"]["1"]["curLv"].n();
  for (int tap = 0; tap < 2; ++tap) stage->tapRow("buffList", 0, "upgradeButton");
  untilDone();
  EXPECT_EQ(own()["memberBuff"]["1"]["curLv"].n(), level + 1);
}

// After the first tap the next applicant's row moves up under the finger.
TEST_F(Brotherhoods, ADoubleTapRefusesOneApplicant) {
  playAs("emperor");
  open("broInfoUI", "applicants");
  ASSERT_EQ(own()["applicants"].Count(), 2);
  for (int tap = 0; tap < 2; ++tap) {
    stage->tapRow("applicantsList", 0, "declineButton");
    stage->step(12);
  }
  EXPECT_EQ(own()["applicants"].Count(), 1);
}

TEST_F(Brotherhoods, TheHallShowsAllThatAFounderMayWrite) {
  playAs("emperor");
  sidesMayDiffer = true;
  std::string words;
  for (int k = 0; k < 30; ++k) words += "We fight at noon. ";
  own().SetField("brotherhoodName", std::string(18, 'W'));
  own().SetField("brotherhoodDesc", words);
  open("broInfoUI");
  picture("hall-long");
}

// The answer to an earlier heartbeat doesn't know of these changes yet, and must not undo them.
TEST_F(Brotherhoods, AnOldHeartbeatDoesNotUndoChangesToMembers) {
  playAs("emperor");
  const auto applicants = own()["applicants"].keys();
  ASSERT_EQ(applicants.size(), 2u);
  const auto members = own()["currentMember"].n();
  const auto removed = memberNamed("StormBoar"), raised = memberNamed("StormTiger"),
             lowered = memberNamed("StormEagle");
  i()->sync->heartbeat();
  auto& ministry = *i()->foreignMinistry;
  EXPECT_TRUE(ministry.acceptMember(applicants[0]));
  EXPECT_TRUE(ministry.declineMember(applicants[1]));
  EXPECT_TRUE(ministry.kickMember(removed));
  EXPECT_TRUE(ministry.promoteOfficer(raised));
  EXPECT_TRUE(ministry.demoteOfficer(lowered));
  EXPECT_TRUE(i()->brotherhood->announce("War tonight"));
  until([&] {
    EXPECT_EQ(own()["applicants"].Count(), 0);
    EXPECT_EQ(memberNamed("StormBoar"), "");
    EXPECT_EQ(own()["brotherhoodDesc"].str(), "War tonight");
    return i()->brotherhood->member(applicants[0]).exists() && !i()->r->hasSharedChanges();
  });
  EXPECT_TRUE(i()->brotherhood->isOfficer(raised));
  EXPECT_FALSE(i()->brotherhood->isOfficer(lowered));
  EXPECT_EQ(own()["currentMember"].n(), members);

  // The president hands the lead to an officer, and loses the rights that come with it.
  stage->step(10);
  open("broInfoUI");
  ministry.manage(raised);
  stage->step(10);
  picture("manage");
  stage->tap("broManageUI/promoteButton");
  stage->step(10);
  EXPECT_NE(u()->popups->question().find("no longer lead"), std::string::npos);
  picture("promote-question");
  u()->popups->answer(true);
  stage->step(2);
  EXPECT_FALSE(i()->brotherhood->isPresident());
  EXPECT_TRUE(i()->brotherhood->isOfficer());
  EXPECT_EQ(own()["president"].str(), "StormTiger");
  EXPECT_FALSE(ministry.demoteOfficer(raised));
  untilDone();
  EXPECT_EQ(own()["president"].str(), "StormTiger");
}

TEST_F(Brotherhoods, BrotherhoodScreensCloseWhenThePlayerIsRemoved) {
  playAs("captain");
  open("broInfoUI");
  i()->foreignMinistry->manage(i()->d->uuid);
  stage->step(2);
  ASSERT_TRUE(stage->find("broManageUI")->isVisible());
  TestClient president(server);
  president.login("emperor", "secret");
  const auto kicked = president.ask("BrotherhoodOperation", XSONObject::obj({{"mode", "kick"},
                                                                             {"uuid", president.uuid},
                                                                             {"password", president.password},
                                                                             {"memberID", i()->d->uuid}}));
  ASSERT_EQ(kicked["request"].str(), "success") << kicked.ToString();
  u()->badges->newBroChatReceived = true;
  heartbeat();
  stage->step(2);
  EXPECT_FALSE(u()->popups->isOpen());
  EXPECT_FALSE(u()->badges->newBroChatReceived);
  EXPECT_EQ(db()["brotherhood"].ToString(), "{}");
}

TEST_F(Brotherhoods, AnApplicantIsAcceptedWhileTheListIsOpen) {
  playAsGuest();
  open("broInitUI");
  until([&] { return i()->brotherhood->joinList().exists(); });
  stage->step(5);
  picture("join");
  const auto all = i()->brotherhood->joinList().Count();
  const auto wanted = i()->brotherhood->joinList()[3]["ubid"].str();
  const auto finds = [&](int count) { until([&] { return i()->brotherhood->joinList().Count() == count; }); };
  stage->type("broInitUI/searchInputField", i()->brotherhood->joinList()[3]["brotherhoodName"].str());
  stage->tap("broInitUI/BtnSearch");
  finds(1);
  stage->step(5);
  stage->tap("broInitUI/BtnRefresh");
  finds(all);
  stage->tapRow("broInitUI/brotherhoodList", 3, "joinButton");
  untilToast("The brotherhood has received your request.");
  EXPECT_TRUE(i()->brotherhood->hasApplied(wanted));
  pictures("join-requested");
  pass(10);
  // The client doesn't know yet that the player was accepted.
  stage->tapRow("broInitUI/brotherhoodList", 4, "joinButton");
  until([&] {
    EXPECT_FALSE(u()->toasts->shown() && u()->toasts->shown()->text.starts_with("Something went wrong"));
    return i()->brotherhood->getUBID() == wanted;
  });
  stage->step(3);
  EXPECT_EQ(u()->popups->top()->name(), "broInfoUI");
  until([&] { return db()["playerInfo"]["dailyTask"][daily::joinBrotherhood]["current"].n(0) == 1; });
  i()->brotherhood->quitBrotherhood();
  until([&] { return !i()->brotherhood->isPlayerInBrotherhood(); });
  stage->step(2);
  EXPECT_FALSE(u()->popups->isOpen());
}

// Panels that are open when the player loses their rank, or is removed from the brotherhood.
TEST_F(Brotherhoods, PanelsCloseWithTheRightToThem) {
  playAs("emperor");
  i()->foreignMinistry->manage(memberNamed("StormBoar"));
  auto rank = i()->brotherhood->member(i()->d->uuid);
  const auto setRank = [&](int yes) {
    for (const char* role : {"president", "officer"}) rank.SetField(role, yes);
  };
  const auto ubid = i()->brotherhood->getUBID();
  const std::string ranked[] = {"broManageUI", "broAnnounceUI", "councilDonateUI"},
                    others[] = {"broBorrowHistoryUI", "broInventoryUI", "donationUI"};
  const auto expectClosed = [&](const std::string& panel, const std::function<void()>& lose) {
    open(panel.c_str());
    EXPECT_TRUE(u()->popups->isOpen(panel)) << panel;
    lose();
    stage->step(2);
    EXPECT_FALSE(u()->popups->isOpen(panel)) << panel;
    setRank(1);
    db()["interact"].SetField("ubid", ubid);
  };
  for (const auto& panel : ranked) expectClosed(panel, [&] { setRank(0); });
  for (const auto& panels : {ranked, others})
    for (int k = 0; k < 3; ++k) expectClosed(panels[k], [&] { db()["interact"].SetField("ubid", ""); });
  open("chatUI", "brotherhood");
  db()["interact"].SetField("ubid", "");
  stage->step(2);
  EXPECT_EQ(stage->find("chatUI")->get<Tabs>()->page, "world");
  db()["interact"].SetField("ubid", ubid);
}

TEST_F(Brotherhoods, AFounderPaysOnceForTheNameThatIsFree) {
  playAsGuest();
  sidesMayDiffer = true;
  const auto price = i()->brotherhood->getBrotherhoodCreatePrice();
  db()["playerInfo"]["material"]["curPoints"].SetNumber(price + 10);
  const auto material = [&] { return db()["playerInfo"]["material"]["curPoints"].n(); };
  const auto found = [&](const char* name) {
    open("broInitUI", "create");
    stage->type("broInitUI/broName", name);
    stage->step(8);
    picture("create");
    stage->tap("broInitUI/createButton");
    until([&] { return !i()->r->isAwaited("brotherhoodCreate"); });
    stage->step(2);
  };
  found("\xF0\x9F\x90\xB2");  // only an emoji, which names can't have: no name is left
  EXPECT_GE(material(), price + 10);
  found("Golden Horde");
  EXPECT_GE(material(), price + 10);
  EXPECT_FALSE(i()->brotherhood->isPlayerInBrotherhood());
  found("Paper Tigers");
  EXPECT_LT(material(), price);
  EXPECT_TRUE(i()->brotherhood->isPresident());
  EXPECT_EQ(own()["brotherhoodName"].str(), "Paper Tigers");
  EXPECT_FALSE(u()->popups->isOpen());
  const auto expectWarning = [&](const char* words) {
    i()->foreignMinistry->manage(i()->d->uuid);
    stage->step(10);
    stage->tap("broManageUI/quitButton");
    stage->step(10);
    EXPECT_NE(u()->popups->question().find(words), std::string::npos) << u()->popups->question();
    picture("leave");
    u()->popups->answer(false);
    u()->popups->closeAll();
  };
  expectWarning("stores will be lost");

  // Within a day computer players ask to join.
  pass(24 * 3600);
  heartbeat();
  const auto applicants = own()["applicants"].keys();
  ASSERT_GE(applicants.size(), 2u);
  EXPECT_TRUE(i()->foreignMinistry->acceptMember(applicants[0]));
  EXPECT_TRUE(i()->foreignMinistry->declineMember(applicants[1]));
  untilDone();
  EXPECT_EQ(own()["currentMember"].n(), 2);
  EXPECT_TRUE(i()->brotherhood->member(applicants[0]).exists());
  EXPECT_FALSE(own()["applicants"].HasField(applicants[1]));
  expectWarning("Another member will lead it");
}

// The gift is sent twice, and a blessing is raised while the gift awaits its answer.
TEST_F(Brotherhoods, AGiftArrivesOnceAndUndoesNothing) {
  playAs("emperor");
  const auto coins = db()["playerInfo"]["broCoin"].n(), copies = db()["scrolls"]["scroll18"]["lv1Count"].n(),
             treasury = own()["money"].n(), store = own()["scrolls"]["scroll18"]["lv1Count"].n(),
             given = db()["playerInfo"]["broDonation"].n(), points = i()->missions->getMissionPoints(4);
  const auto gift = XSONObject::Parse(
      R"({"resource":{"money":20000,"timeSand":0},"scroll":{"scroll18":2,"scroll20":100000},"item":{"item1":-5}})");
  EXPECT_TRUE(i()->brotherhood->donateToBrotherhood(gift));
  EXPECT_FALSE(i()->brotherhood->donateToBrotherhood(gift));
  const auto level = own()["memberBuff"]["1"]["curLv"].n();
  EXPECT_TRUE(i()->brotherhood->broUpgradeBuff("1"));
  until([&] {
    EXPECT_EQ(own()["memberBuff"]["1"]["curLv"].n(), level + 1);
    return !i()->r->hasSharedChanges();
  });
  untilDone();
  EXPECT_EQ(own()["memberBuff"]["1"]["curLv"].n(), level + 1);
  EXPECT_EQ(own()["money"].n(), treasury + 20000);
  EXPECT_EQ(own()["scrolls"]["scroll18"]["lv1Count"].n(), store + 2);
  EXPECT_EQ(db()["scrolls"]["scroll18"]["lv1Count"].n(), copies - 2);
  EXPECT_EQ(db()["playerInfo"]["broDonation"].n(), given + 21'000);  // 20,000 and twice 500
  EXPECT_EQ(db()["playerInfo"]["broCoin"].n(), coins + 21);          // a coin for each 1,000
  EXPECT_EQ(i()->missions->getMissionPoints(4), points + 2);         // a point for each 10,000
}

// Whatever happens right after a gift, it arrives once, and its coins come once.
TEST_F(Brotherhoods, AGiftOutlivesALogOutALostAnswerAndADeadServer) {
  const auto has = [&] {
    return std::tuple(own()["money"].n(), own()["scrolls"]["scroll18"]["lv1Count"].n(),
                      db()["scrolls"]["scroll18"]["lv1Count"].n(), db()["playerInfo"]["broCoin"].n());
  };
  playAs("emperor");
  auto [treasury, store, copies, coins] = has();
  const auto give = [&] {
    const auto gift = XSONObject::Parse(R"({"resource":{"money":20000},"scroll":{"scroll18":2},"item":{}})");
    EXPECT_TRUE(i()->brotherhood->donateToBrotherhood(gift));
    EXPECT_FALSE(i()->brotherhood->donateToBrotherhood(gift));
  };
  const auto expectGiftArrived = [&](const char* after) {
    EXPECT_EQ(has(), std::tuple(treasury += 20000, store += 2, copies -= 2, coins += 21)) << after;
  };
  give();
  i()->leaving->logoutGame();
  untilServers();
  useMachine("another");
  playAs("emperor");
  expectGiftArrived("a log-out");

  give();
  until([&] { return onServer()["brotherhood"]["money"].n() > treasury; });
  i()->d->finishSaves();
  restartGame();
  untilDone();
  expectGiftArrived("a lost answer");

  give();
  server.stop();
  i()->r->settings.retryPause = 0;
  until([&] { return !i()->r->globalStatus(); });
  i()->d->finishSaves();
  restartServer();
  restartGame();
  untilDone();
  expectGiftArrived("a dead server");
}

TEST_F(Brotherhoods, TheBarrackGrowsAndIsFilled) {
  playAs("emperor");
  Training::Amounts amounts{};
  amounts[UnitType::lightInfantry] = i()->broArmy->getBroPopulationLeft();
  const auto money = own()["money"].n(), cost = i()->broArmy->getBroTrainCost(amounts).money;
  EXPECT_TRUE(i()->broArmy->broTrain(amounts));
  EXPECT_FALSE(i()->broArmy->broTrain(amounts));
  EXPECT_EQ(i()->broArmy->getBroPopulationLeft(), 0);
  EXPECT_TRUE(i()->broArmy->upgradeBroBarrack());
  EXPECT_FALSE(i()->broArmy->upgradeBroBarrack());
  const auto told = own()["units"].ToString();
  untilDone();
  EXPECT_EQ(own()["money"].n(), money - cost);
  EXPECT_EQ(i()->broArmy->getBroBarrackLv(), 11);
  EXPECT_EQ(own()["units"].ToString(), told);  // client and server calculate the same
}

// A server may leave out a kind of soldiers that the brotherhood does not have.
TEST_F(Brotherhoods, AKindOfSoldiersThatIsMissingHidesNoOther) {
  playAs("emperor");
  sidesMayDiffer = true;
  const auto unit = db()["Scrolls"]["scroll18"]["unlockUnit"].str();
  const auto type = db()["Units"][unit]["unitType"].str();
  own()["units"].RemoveField(type);
  for (const std::string page : {"train", "borrow"}) {
    open("broBarrackUI", page.c_str());
    const auto rows = page + "Page/rows/";
    EXPECT_EQ(stage->text(rows + type + "UI/unitName"), "?");
    EXPECT_NE(stage->text(rows + "cavalryUI/unitName"), "?");
  }
  open("broInventoryUI");
  EXPECT_FALSE(i()->broArmy->isBroUnitUnlocked(unit));
}

// An activation adds 2 to a power below 10. Client and server must calculate the same.
TEST_F(Brotherhoods, ActivatedScrollsMakeTheBrotherhoodsArmyStronger) {
  playAs("emperor");
  const auto activate = [&](const InventoryKind& kind, const char* id) {
    const auto power = own()[kind.section][id]["power"].n();
    EXPECT_TRUE(i()->scrolls->useBroScroll(kind, id)) << id << power;
    const auto orders = db()["playerInfo"]["openOrders"], row = db()[kind.table][id];
    const auto order = orders[orders.keys().back()]["parameter"];
    for (const std::string k : {"1", "2"}) {
      EXPECT_EQ(db()["items"][order["itemPart" + k + "ID"].str()]["itemName"].str(), row["part" + k].str());
      if (&kind == &scrollKind) continue;
      EXPECT_EQ(db()["Scrolls"][order["com" + k + "ID"].str()]["scrollName"].str(), row["com" + k].str());
    }
    EXPECT_EQ(order["money"].n() / row["money"].n(), order["timeSand"].n() / row["timeSand"].n());
    untilDone();
    return own()[kind.section][id]["power"].n() - power;
  };
  const auto& unit = db()["Scrolls"]["scroll18"]["unlockUnit"].str();
  const auto& type = db()["Units"][unit]["unitType"].str();
  const auto attack = own()["units"][type]["atk"].n(), money = own()["money"].n();
  EXPECT_EQ(activate(scrollKind, "scroll18"), 2);
  EXPECT_EQ(activate(compoundScrollKind, "compoundScroll1"), 2);
  EXPECT_GT(own()["units"][type]["atk"].n(), attack);
  EXPECT_LT(own()["money"].n(), money);
  open("broInventoryUI");
  stage->find("broInventoryUI/store")->get<CtlInventoryUI>()->choose({&scrollKind, "scroll18"});
  stage->step(10);
  picture("store");
}

// Buttons that can't be used say why: only the leader may, or there is no room.
TEST_F(Brotherhoods, ButtonsForTheLeaderTellOthersWhyTheyAreGrey) {
  const std::tuple<const char*, const char*, const char*, const char*> places[] = {
      {"broInfoUI", "hall", "announceButton", "leaderDecides"},
      {"broBarrackUI", "train", "trainButton", "why"},
      {"broBarrackUI", "upgrade", "upgradeButton", "leaderDecides"},
      {"broBuffUI", nullptr, nullptr, "leaderDecides"}};
  for (const char* player : {"captain", "emperor"}) {
    playAs(player);
    const bool leads = i()->brotherhood->isPresident();
    for (const auto& [screen, page, button, why] : places) {
      open(screen, page);
      const auto shown = page ? stage->find(screen)->find(std::string(page) + "Page") : stage->find(screen);
      EXPECT_EQ(shown->find(why)->isVisible(), !leads) << player << screen;
      pictures(std::string(player) + "-" + screen + (page ? page : ""));
    }
    for (const int officer : {1, 0}) {
      i()->brotherhood->member(i()->d->uuid).SetField("officer", officer);
      open("broInfoUI", "applicants");
      EXPECT_EQ(stage->find("officersDecide")->isVisible(), officer == 0) << player;
    }
    pictures(std::string(player) + "-applicants");
    i()->leaving->logoutGame();
    untilServers();
  }
}

TEST_F(Brotherhoods, AnAttackOnAMemberIsAvengedOnce) {
  playAs("emperor");
  const auto wanted = [&] { return own()["wantedList"][own()["wantedList"].Count() - 1]; };
  const auto id = wanted()["attackerPlayerInfo"]["uuid"].str(), urid = wanted()["urid"].str();
  const auto coins = [&] { return db()["playerInfo"]["broCoin"].n(); };
  const auto avenge = [&] {
    i()->opponents->getTargetMatch(id, urid, true);
    until([&] { return !u()->wait->isWaiting(); });
    if (!i()->attack->attack()) return;
    until([&] { return i()->attack->canBattle(); });
    pass(11);
    heartbeat();
  };
  const auto before = coins();
  open("broInfoUI", "wanted");
  stage->tapRow("wantedList", 0, "revengeBtn");
  until([&] { return !i()->opponents->oppID().empty(); });
  u()->close();
  avenge();
  ASSERT_TRUE(wanted()["broRevenged"].b());
  EXPECT_EQ(wanted()["revenger"].str(), "emperor");
  const auto paid = coins() - before;
  EXPECT_GT(paid, 0);
  avenge();
  EXPECT_EQ(coins(), before + paid);
  untilToast(i()->lng->getLocalizedText("BroAvenged"));
}

TEST_F(Brotherhoods, BorrowingSoldiersThatAreGoneIsRefunded) {
  playAs("captain");
  const auto owned = i()->broArmy->getBroUnitAttribute(UnitType::navy, "own");
  TestClient president(server);
  president.login("emperor", "secret");
  EXPECT_EQ(president
                .ask("BrotherhoodOperation", XSONObject::obj({{"mode", "borrowUnits"},
                                                              {"uuid", president.uuid},
                                                              {"password", president.password},
                                                              {"unitType", "navy"},
                                                              {"amount", owned}}))["request"]
                .str(),
            "success");
  EXPECT_TRUE(i()->broArmy->borrow(UnitType::navy, 3));
  EXPECT_FALSE(i()->broArmy->borrow(UnitType::cavalry, 3));  // one unit type at a time
  untilDone();
  EXPECT_FALSE(i()->broArmy->hasBorrowedUnits());
  EXPECT_TRUE(i()->broArmy->borrow(UnitType::cavalry, 3));
  untilDone();
  EXPECT_EQ(db()["units"]["broArmy"]["own"].n(), 3);
  EXPECT_EQ(db()["units"]["broArmy"]["unitType"].str(), "cavalry");
}

TEST_F(Brotherhoods, BorrowingIsLimitedToTheSoldiersThatAreLeft) {
  playAs("captain");
  const auto owned = i()->broArmy->getBroUnitAttribute(UnitType::navy, "own");
  open("broBarrackUI", "borrow");
  stage->type("borrowPage/rows/navyUI/count/number", "5");
  TestClient president(server);
  president.login("emperor", "secret");
  president.ask("BrotherhoodOperation", XSONObject::obj({{"mode", "borrowUnits"},
                                                         {"uuid", president.uuid},
                                                         {"password", president.password},
                                                         {"unitType", "navy"},
                                                         {"amount", owned - 2}}));
  heartbeat();
  stage->step(2);
  stage->tap("borrowPage/borrowButton");
  untilDone();
  EXPECT_EQ(db()["units"]["broArmy"]["own"].n(0), 2);
}

TEST_F(Brotherhoods, AnApplicantWhoHasFoundedABrotherhoodCannotBeAccepted) {
  TestClient ada(server);
  ada.enroll("Ada", "secret1");
  playAs("emperor");
  ada.ask("BrotherhoodApply", XSONObject::obj({{"ubid", own()["ubid"].str()}}));
  until([&] {
    heartbeat();
    return own()["applicants"].HasField(ada.uuid);
  });
  ada.ask("BrotherhoodRegister", XSONObject::Parse(R"({"brotherhoodName": "Larks", "brotherhoodIcon": "bro1",
    "brotherhoodNation": "DE", "brotherhoodDesc": ""})"));
  EXPECT_TRUE(i()->foreignMinistry->acceptMember(ada.uuid));
  untilToast("This player is in another brotherhood now.");
}

// The client learns of the removal up to half a minute later.
TEST_F(Brotherhoods, AGiftOfARemovedMemberIsRefundedWithTheReason) {
  playAs("captain");
  TestClient president(server);
  president.login("emperor", "secret");
  president.ask("BrotherhoodOperation", XSONObject::obj({{"mode", "kick"}, {"memberID", i()->d->uuid}}));
  const auto money = db()["playerInfo"]["money"]["curPoints"].n();
  EXPECT_TRUE(i()->brotherhood->donateToBrotherhood(XSONObject::Parse(R"({"resource":{"money":20000}})")));
  untilToast("You are no longer in this brotherhood.");
  EXPECT_GE(db()["playerInfo"]["money"]["curPoints"].n(), money);
}

}  // namespace
}  // namespace game
