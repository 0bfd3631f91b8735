#include <gtest/gtest.h>

#include <set>

#include "engine/clock.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/main_thread.h"
#include "engine/services.h"
#include "engine/settings.h"
#include "tests/folder.h"

using namespace engine;

namespace {

struct Listener : Receiver {
  void heard(int number) {
    sum += number;
    if (number < 0) throw std::runtime_error("below zero");
  }
  int sum = 0;
};

}  // namespace

TEST(Files, AreReplacedAtomically) {
  const Folder folder;
  const Files files(folder.path);
  files.write("a/b.txt", "one");
  files.writeBeside("a/b.txt", "two");
  EXPECT_EQ(files.read("a/b.txt"), "one");
  files.replaceWithBeside("a/b.txt");
  EXPECT_EQ(files.read("a/b.txt"), "two");
  EXPECT_EQ(files.listAll(), std::vector<std::string>{"a/b.txt"});
  files.move("a/b.txt", "c/d.txt");
  EXPECT_FALSE(files.exists("a/b.txt"));
  EXPECT_EQ(files.read("c/d.txt"), "two");
}

TEST(Files, StayInTheirFolder) {
  const Folder folder;
  const Files files(folder.path);
  for (const char* name : {"../x", "a/../../x", "/etc/passwd"}) {
    EXPECT_THROW(files.write(name, ""), std::invalid_argument) << name;
    EXPECT_THROW(files.read(name), std::invalid_argument) << name;
  }
  EXPECT_THROW(files.remove(""), std::invalid_argument);
}

TEST(Files, AreClaimedByOneProgram) {
  const Folder folder;
  std::optional<Files> first(folder.path);
  Files second(folder.path);
  first->claim();
  first->claim();
  EXPECT_THROW(second.claim(), std::runtime_error);
  first.reset();
  second.claim();
  second.write("file", "");
  EXPECT_THROW(Files(folder.path / "file" / "below"), std::runtime_error);
}

TEST(Files, PlainNames) {
  for (const char* name : {"auth.db", "a5b8f6b4-9274", "Server 1", "服务器"})
    EXPECT_TRUE(isPlainName(name)) << name;
  for (const char* name : {"", ".", "..", ".hidden", "a/b", "a\\b", " a", "a\nb", "$(x)"})
    EXPECT_FALSE(isPlainName(name)) << name;
}

TEST(Settings, AreSavedForTheNextStart) {
  const Folder folder;
  Files files(folder.path);
  {
    Settings settings(files);
    settings.set("Mute", 1);
    settings.set("memo", "two\nlines \\n = odd");
  }
  const Settings settings(files);
  EXPECT_EQ(settings.number("Mute"), 1);
  EXPECT_EQ(settings.text("memo"), "two\nlines \\n = odd");
  EXPECT_EQ(settings.number("memo", 7), 7);
  EXPECT_EQ(settings.number("QualityLevel", 5), 5);
}

TEST(Settings, WrittenByHandAreReadAsTheyAreMeant) {
  const Folder folder;
  Files files(folder.path);
  files.write("settings.txt", "\uFEFFgatewayPort = 7201\r\ngatewayAddr = my.server \r\n\tallowLog=1");
  const Settings settings(files);
  EXPECT_EQ(settings.number("gatewayPort"), 7201);
  EXPECT_EQ(settings.text("gatewayAddr"), "my.server");
  EXPECT_EQ(settings.number("allowLog"), 1);
}

TEST(KeyStore, KeepsKeysThatOnlyTheUserCanRead) {
  const Folder folder;
  Files files(folder.path);
  const auto key = fileKeyStore(files)->key("password");
  EXPECT_EQ(key.size(), 16u);
  EXPECT_EQ(fileKeyStore(files)->key("password"), key);
  EXPECT_NE(fileKeyStore(files)->key("other"), key);
  const auto rights = std::filesystem::status(folder.path / "keys/password").permissions();
  EXPECT_EQ(int(rights) & 077, 0);
}

TEST(Signal, AFailingReceiverDoesNotStopTheOthers) {
  Signal<int> signal;
  Listener first, last;
  signal.connect(&first, &Listener::heard);
  {
    Listener gone;
    signal.connect(&gone, &Listener::heard);
  }
  signal.connect(&last, &Listener::heard);
  signal(-3);
  signal(5);
  EXPECT_EQ(first.sum, 2);
  EXPECT_EQ(last.sum, 2);
}

TEST(Faults, NameThePlaceAndTheException) {
  struct : Receiver {
  } listener;
  Fault heard;
  errors().connect(&listener, [&](const Fault& fault) { heard = fault; });
  EXPECT_FALSE(guarded("a place", [] { throw std::runtime_error("no such thing"); }));
  EXPECT_EQ(heard.text, "a place: no such thing");
}

TEST(Faults, InTheirOwnReceiverDoNotRecurseForever) {
  struct : Receiver {
  } listener;
  int heard = 0;
  errors().connect(&listener, [&](const Fault&) {
    ++heard;
    throw std::runtime_error("cannot hear");
  });
  reportFault("a place", "a fault");
  EXPECT_EQ(heard, 2);
}

// A server has no main loop that could report them later.
TEST(Faults, OfAnotherThreadAreInTheLogAtOnce) {
  becomeMainThread();
  const Folder folder;
  const Files files(folder.path);
  log().setFile(folder.path / "log");
  std::thread([] { reportFault("elsewhere", "a fault"); }).join();
  log().setFile("");
  EXPECT_EQ(files.read("log"), "error: elsewhere: a fault\n");
  dropMainThreadQueue();
}

TEST(MainThread, RunsTheFunctionsOfOtherThreads) {
  becomeMainThread();
  int ran = 0;
  std::thread([&] { onMainThread([&] { ++ran; }); }).join();
  EXPECT_EQ(ran, 0);
  runMainThreadQueue();
  runMainThreadQueue();
  EXPECT_EQ(ran, 1);
}

TEST(Chance, DrawsWithinBounds) {
  Random chance(1);
  std::set<int64_t> seen;
  for (int k = 0; k < 1000; ++k) {
    seen.insert(chance.whole(-2, 3));
    EXPECT_LT(chance.fraction(), 1.0);
  }
  EXPECT_EQ(seen, (std::set<int64_t>{-2, -1, 0, 1, 2}));
  EXPECT_EQ(chance.whole(4, 4), 4);
  EXPECT_THROW(chance.whole(5, 4), std::invalid_argument);
  EXPECT_EQ(Random(7).whole(0, 1'000'000), Random(7).whole(0, 1'000'000));
}

TEST(GameClock, MakesUpFixedSteps) {
  GameClock clock;
  int steps = 0;
  for (int k = 0; k < 30; ++k) steps += clock.beginFrame(1.0 / 30);
  EXPECT_EQ(steps, 50);
  EXPECT_EQ(clock.beginFrame(10), 25);
  EXPECT_EQ(clock.frameTime(), 10);
  clock.setScale(0.5);
  EXPECT_EQ(clock.beginFrame(0.08), 2);
  EXPECT_DOUBLE_EQ(clock.frameTime(), 0.04);
}

TEST(Clock, StandsStillUntilItIsAdvanced) {
  Clock clock;
  clock.stop();
  const auto then = clock.now();
  clock.advance(5000);
  EXPECT_EQ(clock.now(), then + 5000);
}
