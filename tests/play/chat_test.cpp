#include "rules/chat.h"

#include "engine/button.h"
#include "engine/image.h"
#include "engine/inside/input.h"
#include "net/web_services.h"
#include "rules/resources.h"
#include "tests/net/https_host.h"
#include "tests/play/played.h"
#include "ui/badges.h"

namespace game {
namespace {

class Talks : public Played {
 protected:
  void open(const char* page = "world") {
    u()->open("chatUI");
    stage->step(12);
    until([&] { return i()->a->channel(Chat::brotherhood).heard || i()->a->channel(Chat::world).heard; });
    stage->tap((std::string(page) + "Tab"));
    page_ = std::string(page) + "Page/";
    stage->step(2);
  }
  std::string onPage(const char* name) const { return page_ + name; }
  std::string line(size_t row) {  // of the open page, the newest first
    stage->step(2);
    const auto& lines = stage->find(onPage("messageList"))->below();
    return row < lines.size() ? lines[row]->find("msgContent")->get<Text>()->text() : "";
  }
  void say(const std::string& words) {
    stage->type(onPage("msgInput"), words);
    stage->tap(onPage("sendButton"));
  }

 private:
  std::string page_;
};

TEST_F(Talks, ArriveInEachChatWithUnusualCharacters) {
  playAs("emperor");
  const std::string odd = "<b>\"All\" \\ <color=#FF0000>red</color>";
  for (const auto* page : {"world", "nation", "brotherhood"}) {
    open(page);
    say(odd + std::string(150, 'x'));
    until([&] { return line(0).find("'All'") != std::string::npos; });
    EXPECT_EQ(i()->d->db["playerInfo"]["chatWorldSend"].n(), 1);
    picture(std::string("chat of the ") + page);
  }
  EXPECT_FALSE(u()->badges->newBroChatReceived);
}

TEST_F(Talks, CanFollowEachOtherWithTheEnterKeyAlone) {
  playAs("emperor");
  open();
  stage->tap(onPage("msgInput"));
  for (const auto* words : {"Hello", "Is anybody there?"}) {
    engine::input().typed(words);
    for (int k = 0; k < 2; ++k) engine::input().keyDown("return", false, false);  // a held key repeats
    until([&] { return line(0) == words; });
  }
}

TEST_F(Talks, CostGemsAfterFiveADayToTheWorld) {
  playAs("emperor");
  open();
  const auto gems = db()["playerInfo"]["gem"].n();
  for (int k = 0; k < 5; ++k) say("Free");
  stage->step(2);
  EXPECT_EQ(stage->text(onPage("sendButton")), "10");
  stage->type(onPage("msgInput"), "Paid");
  stage->tap(onPage("msgInput"));
  engine::input().keyDown("return", false, false);
  stage->step(10);
  picture("a paid word");
  // The Enter key sends no paid message: only the button, which shows the price, does.
  EXPECT_EQ(stage->text(onPage("msgInput")), "Paid");
  stage->tap(onPage("sendButton"));
  until([&] { return line(0) == "Paid"; });
  EXPECT_EQ(db()["playerInfo"]["gem"].n(), gems - 10);
  i()->resources->incGem(10 - gems - 1);
  stage->step(2);
  EXPECT_FALSE(stage->find(onPage("sendButton"))->get<Button>()->usable());
  pass(23 * 3600);
  EXPECT_EQ(stage->text(onPage("sendCountdown")), i()->lng->getLocalizedText("FreeWords", {"5"}));
  sidesMayDiffer = true;
}

// A translation service that answers when the test tells it to.
class Translator : public engine::Translation {
 public:
  void translate(std::string_view text, std::string_view,
                 std::function<void(engine::Answer, std::string)> answer) override {
    asked.emplace_back(text);
    answer_ = std::move(answer);
  }
  void answer(engine::Answer how, const std::string& text) { std::exchange(answer_, {})(how, text); }

  std::vector<std::string> asked;

 private:
  std::function<void(engine::Answer, std::string)> answer_;
};

TEST_F(Talks, ToTheWorldAreTranslatedOneByOne) {
  auto* translator = new Translator;
  engine::services().translation.reset(translator);
  playAs("emperor");
  open();
  until([&] { return translator->asked.size() == 1; });
  const auto first = line(0), second = line(1);
  EXPECT_EQ(translator->asked[0], first);
  say("A new one");  // takes the row of the message that is being translated
  until([&] { return line(0) == "A new one"; });
  translator->answer(engine::Answer::done, "Die erste");
  EXPECT_EQ(line(1), "Die erste");
  EXPECT_EQ(translator->asked.back(), "A new one");
  translator->answer(engine::Answer::failed, "");
  EXPECT_EQ(line(0), "A new one");
  EXPECT_EQ(translator->asked.back(), second);
  const auto sign = [&] { return stage->find("translationSwitch")->get<Image>()->sprite().name(); };
  EXPECT_EQ(sign(), "toggle_on");
  stage->tap("chatTranslation");
  EXPECT_EQ(line(1), first);
  EXPECT_EQ(sign(), "toggle_off");
  EXPECT_EQ(translator->asked.size(), 3u);
  stage->tap("nationTab");  // the nation's chat isn't translated
  EXPECT_FALSE(stage->find("chatTranslation")->isVisible());
  translator->answer(engine::Answer::done, "Die zweite");
  stage->tap("worldTab");  // back there, a failed translation is requested again
  stage->tap("chatTranslation");
  until([&] { return translator->asked.back() == "A new one"; });
}

TEST_F(Talks, ToTheWorldAreTranslatedByTheServiceInTheSettings) {
  const auto certificate = trustedCertificate(folder.path);
  const std::string ok = "HTTP/1.1 200 OK\r\n\r\n";
  Host host(certificate, ok + R"({"translatedText":"\u00c9t\u00e9 \"1\""})");
  engine::settings().set("translatorAddr", host.address());
  engine::settings().set("translatorKey", "k\"1");
  useWebServices();
  playAs("emperor");
  showLanguage("CN");
  open();
  const auto hasReceived = [&](const std::string& words) {
    return host.heard().find(words) != std::string::npos;
  };
  say("Summer 1");
  until([&] { return hasReceived(R"({"q":"Summer 1","source":"auto","target":"zh","api_key":"k\"1"})"); });
  until([&] { return line(0) == "Été \"1\""; });
  picture("translated chat");
  host.answer(ok + R"({"translatedText":")" + std::string(5000, 'x') + "\"}");
  say("Summer 2");
  until([&] { return line(0) == std::string(1000, 'x'); });

  const Host other(certificate, ok);  // a redirect must not take the players' messages to another host
  const std::pair<std::string, std::string> odd[] = {
      {"Autumn", ok + "?"}, {"Winter", "HTTP/1.1 307 Moved\r\nLocation: " + other.address() + "\r\n\r\n"}};
  for (const auto& [words, answer] : odd) {
    host.answer(answer);
    say(words);
    until([&] { return hasReceived(words); });
  }
  say("Spring");  // requested once the others have been answered
  until([&] { return hasReceived("Spring"); });
  std::set<std::string> lines;
  for (size_t row = 0; row < 8; ++row) lines.insert(line(row));
  for (const auto& [words, _] : odd) EXPECT_TRUE(lines.contains(words)) << words;
  EXPECT_EQ(other.heard(), "");

  // The world's key, for machines without a key of their own.
  db()["gameSettings"].SetField("translationKey", "k2");
  i()->d->syncLocalDB();
  restartGame();
  open();
  say("Summer 3");
  until([&] { return hasReceived(R"({"q":"Summer 3","source":"auto","target":"en","api_key":"k\"1"})"); });
  engine::settings().set("translatorKey", "");
  useWebServices();
  say("Summer 4");
  until([&] { return hasReceived(R"({"q":"Summer 4","source":"auto","target":"en","api_key":"k2"})"); });
  sidesMayDiffer = true;
}

}  // namespace
}  // namespace game
