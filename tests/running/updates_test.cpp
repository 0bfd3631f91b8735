#include "running/updates.h"

#include "rules/server_clock.h"
#include "running/leaving.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

class HeartbeatAnswers : public Ruled {
 protected:
  HeartbeatAnswers() {
    i->leaving.make<Leaving>();
    i->updates.make<Updates>();
    db().SetField("councils", XSONObject::Parse(R"({"current":{"policies":{},"brotherhoods":[]}})"));
  }
  // The smallest valid answer, with what the test adds to the player's update or beside it.
  static BSONObject answer(std::string_view update = "{}", std::string_view beside = "{}") {
    auto all = BSONObject::Parse(beside);
    auto player =
        BSONObject::Parse(R"({"serverTime":1600000000000,"battles":{"gloryMedals":7},"newBattles":[],
        "newFriendRequest":false,"newFriendGift":false,"newMsg":false})");
    for (const auto& [name, value] : BSONObject::Parse(update)) player.SetField(name, value);
    all.AddField("request", "success");
    all.SetField("playerUpdate", player);
    return all;
  }
};

TEST_F(HeartbeatAnswers, BringWhatTheServerOwnsAndLeaveTheRest) {
  db()["battles"].SetField("battleCount", 3);
  db()["battles"].RemoveField("aiBattleCount");  // a member that is missing here is taken from the server
  db()["interact"].SetField("friendRequests", XSONObject::obj({{"a", "old"}}));
  db().SetField("brotherhood", XSONObject::Parse(R"({"lv":1,"Barrack":"table","memberBuff":{}})"));
  const struct {
    std::string_view path, value;
  } expected[] = {
      {"playerInfo.serverTime", "1600000000000"},
      {"battles.gloryMedals", "7"},
      {"battles.battleCount", "3"},
      {"battles.aiBattleCount", "5"},
      {"battles.attackReports", "[]"},
      {"interact.ubid", R"("owls")"},
      {"interact.invited", "3"},
      {"interact.friendRequests", R"({"a":"old","b":"new"})"},
      {"playerInfo.thronePositions", R"({"US":"king"})"},
      {"playerInfo.lngVersions.DEVersion", "4"},
      {"brotherhood",
       R"({"lv":2,"members":{"a1":{"officer":1}},"applicants":{"x":1},"Barrack":"table","Units":"new"})"},
      {"councils", R"({"respect":1})"}};
  i->lng->init("EN", i->d->uuid);
  EXPECT_TRUE(i->sync->take(answer(
      R"({"gloryMedals":9,"battles":{"gloryMedals":7,"battleCount":1,"aiBattleCount":5},"ubid":"owls","interact":true,"invited":3,
          "newFriendRequest":true,"friendRequests":{"a":"new","b":"new"},"newThronePositions":{"US":"king"},
          "DEVersion":4,"DEData":{"Points":"Pünktchen"}})",
      R"({"councilUpdate":{"respect":1},"brotherhoodUpdate":{"request":"success","brotherhood":
          {"lv":2,"members":{"a1":{"officer":1}},"applicants":{"x":1},"Barrack":"none","Units":"new"}}})")));
  for (const auto& [path, value] : expected) EXPECT_EQ(i->d->get(path).ToString(), value) << path;
  EXPECT_EQ(i->d->serverTime, 1'600'000'000'000);
  EXPECT_TRUE(u->badges->newBroApplicant);
  i->lng->changeLanguage("DE");
  EXPECT_EQ(i->lng->getLocalizedText("Points"), "Pünktchen");

  // New settings bring their fixes; a refused part of the answer changes nothing.
  EXPECT_TRUE(i->sync->take(answer("{}", R"({"newGameSettings":{"version":2,"messageTrim":50,
      "pvpControl":{"maxStamina":100,"staminaRecMin":5},"hotfix":[{"cmd":"dbHotfix","key":"playerInfo.support","value":9}]},
      "brotherhoodUpdate":{"request":"failed"}})")));
  EXPECT_EQ(db()["gameSettings"]["version"].n(), 2);
  EXPECT_EQ(info()["support"].n(), 9);
  EXPECT_EQ(db()["brotherhood"]["lv"].n(), 2);

  // Each answer replaces the battles. What they lack is there all the same, not only after the first answer.
  for (int k = 0; k < 2; ++k) {
    i->r->answers.add("heartbeatCallback", answer());
    i->r->answers.update();
  }
  EXPECT_TRUE(i->sync->isAnswered());
  EXPECT_EQ(i->reports->all(Reports::onMap).ToString(), "{}");
}

TEST_F(HeartbeatAnswers, BringNewTextsAlsoWhenTheyCannotBeSaved) {
  i->d->writeAuthToFile("Olympus");
  i->lng->init("DE", i->d->uuid + "/auth.db");  // no folder can be made there
  EXPECT_TRUE(i->sync->take(answer(R"({"ENData":{"Points":"Dots"},"DEData":{"Points":"Pünktchen"}})")));
  EXPECT_EQ(i->lng->getLocalizedText("Points"), "Pünktchen");
}

TEST_F(HeartbeatAnswers, BringNoSettingsOfAnotherKind) {
  const auto before = db()["gameSettings"]["worldWarSettings"].ToString();
  for (const std::string wrong : {"7", "null"}) {
    EXPECT_TRUE(i->sync->take(answer(R"({"newWorldWarSettings":"soon"})",
                                     R"({"newGameSettings":{"version":2,"messageTrim":"many",
      "pvpControl":{"maxStamina":100,"staminaRecMin":5},"worldWarSettings":)" +
                                         wrong + "}}")));
    EXPECT_EQ(db()["gameSettings"]["version"].n(), 2);
    EXPECT_EQ(db()["gameSettings"]["messageTrim"].n(), 50);
    EXPECT_EQ(db()["gameSettings"]["worldWarSettings"].ToString(), before) << wrong;
  }
}

TEST_F(HeartbeatAnswers, LeaveAloneWhatTheServerDoesNotKnowYet) {
  const auto update = answer("{}", R"({"councilUpdate":{"respect":1},
      "brotherhoodUpdate":{"request":"success","brotherhood":{"lv":2}}})");
  const auto apply = [&](const BSONObject& answer) {
    db().SetField("councils", XSONObject::obj({{"respect", 5}}));
    db().SetField("brotherhood", XSONObject::obj({{"lv", 3}}));
    EXPECT_TRUE(i->sync->take(answer.clone()));
    return db()["councils"]["respect"].n() * 10 + db()["brotherhood"]["lv"].n();
  };
  EXPECT_EQ(apply(update), 12);
  i->r->queue("donateCivToCouncil", BSONObject::obj({{"count", 4}}));  // from the brotherhood's store
  EXPECT_EQ(apply(update), 53);
  auto moved = update.clone();
  moved["playerUpdate"].SetField("ubid", "owls");
  EXPECT_EQ(apply(moved), 52) << "another brotherhood";
}

TEST_F(HeartbeatAnswers, TellOfficersWhileAnApplicantWaits) {
  const auto badge = [&](int officer, const char* applicants, bool before = false) {
    u->badges->newBroApplicant = before;
    db()["interact"].SetField("ubid", "owls");
    const auto brotherhood = R"({"members":{"a1":{"officer":)" + std::to_string(officer) +
                             R"(}},"applicants":)" + applicants + "}";
    EXPECT_TRUE(i->sync->take(
        answer("{}", R"({"brotherhoodUpdate":{"request":"success","brotherhood":)" + brotherhood + "}}")));
    return u->badges->newBroApplicant;
  };
  EXPECT_FALSE(badge(0, R"({"x":1})"));
  for (int k = 0; k < 2; ++k) EXPECT_TRUE(badge(1, R"({"x":1})"));
  EXPECT_FALSE(badge(1, "{}"));
  EXPECT_FALSE(badge(0, R"({"x":1})", true)) << "an officer no more";
}

TEST_F(HeartbeatAnswers, StopAGameWhoseClockRunsAheadAgainAndAgain) {
  const auto answered = [&](int64_t ahead) {
    i->d->serverTime += 33'000 + ahead;
    i->serverClock->set(i->d->serverTime - ahead);
    return i->r->globalStatus();
  };
  for (int k = 0; k < 14; ++k) EXPECT_TRUE(answered(9000));
  EXPECT_TRUE(answered(-200));  // one answer in time starts the count anew
  for (int k = 0; k < 14; ++k) EXPECT_TRUE(answered(9000));
  EXPECT_FALSE(answered(9000));
}

TEST_F(HeartbeatAnswers, ThatAreBrokenOrRefusedChangeNothing) {
  const auto before = db().ToString();
  for (const char* needed : {"serverTime", "battles", "newBattles", "newFriendGift", "newMsg"}) {
    auto broken = answer();
    broken["playerUpdate"].RemoveField(needed);
    EXPECT_THROW(i->sync->take(broken), MissingField) << needed;
  }
  auto refused = answer();
  refused.SetField("request", "failed");
  EXPECT_FALSE(i->sync->take(refused));
  EXPECT_FALSE(i->sync->take(BSONObject::obj()));
  EXPECT_EQ(db().ToString(), before);
}

}  // namespace
}  // namespace game
