#include "net/web_services.h"

#include <algorithm>
#include <thread>

#include "data/debug_log.h"
#include "data/typed_text.h"
#include "engine/clock.h"
#include "engine/main_thread.h"
#include "engine/random.h"
#include "engine/settings.h"
#include "net/frame.h"
#include "net/https_download.h"

namespace game {
namespace {

// The address and key of a web service: the settings "...Addr" and "...Key", which may be empty.
struct WebService {
  explicit WebService(const std::string& name)
      : address(engine::settings().text(name + "Addr")),
        key(escaped(engine::settings().text(name + "Key"))) {}
  auto ask(const BSONObject& question) { return web.post(address, question.ToString()); }

  std::string address, key;
  HttpsDownload web{1 << 16};
};

// Sends {q, source, target, api_key} and receives {translatedText}.
class WebTranslation : public engine::Translation {
 public:
  explicit WebTranslation(WebService service) : service_(std::move(service)) {}

  void translate(std::string_view text, std::string_view language,
                 std::function<void(engine::Answer, std::string)> answer) override {
    const auto target = language == "zh-CHS" ? "zh" : language == "zh-CHT" ? "zt" : language;
    auto question =
        BSONObject::obj({{"q", escaped(unescaped(text))}, {"source", "auto"}, {"target", target}});
    // The key in the world's settings is for players whose machine has none for this service.
    const auto worlds = escaped(engine::settings().text("translationKey"));
    if (const auto& key = service_.key.empty() ? worlds : service_.key; !key.empty())
      question.SetField("api_key", key);
    await(service_.ask(question), std::move(answer));
  }

 private:
  // Checks at each step whether the answer has come.
  static void await(std::shared_ptr<engine::Download::Job> job,
                    std::function<void(engine::Answer, std::string)> answer) {
    constexpr size_t longest = 1000;
    engine::onMainThread([job = std::move(job), answer = std::move(answer)] {
      if (!job->done()) return await(job, answer);
      const auto told = parsedObject(job->bytes());
      auto words = told ? unescaped(firstLetters((*told)["translatedText"].str(""), longest)) : "";
      std::ranges::replace(words, '\n', ' ');
      if (words.empty())
        xDebug::logError("no translation: ", job->error().empty() ? "the answer has none" : job->error());
      answer(words.empty() ? engine::Answer::failed : engine::Answer::done, words);
    });
  }

  WebService service_;
};

// Sends {api_key, events} in batches. A batch is sent with the first event after a pause, and again until the
// service has accepted or refused it.
class WebAnalytics : public engine::Analytics {
 public:
  explicit WebAnalytics(WebService service) : service_(std::move(service)) {}

  ~WebAnalytics() override {
    constexpr double longest = 1;  // seconds: the game is closing and must not wait longer
    const auto begun = engine::secondsSinceBoot();
    const auto await = [&] {
      while (job_ && !job_->done() && engine::secondsSinceBoot() < begun + longest)
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    };
    await();
    sentAt_ = -pause;
    event("session_end", {});
    await();
  }

  void start(std::string_view key, std::string_view user, const Properties& properties) override {
    event("session_end", {});  // for the player before
    if (!key.empty()) service_.key = escaped(key);
    user_ = user;
    session_ = engine::Clock().now();
    news_ = properties;
    event("session_start", {});
  }

  void event(std::string_view name, const Properties& properties) override {
    constexpr int most = 500;
    if (user_.empty()) return;
    if (events_.Count() < most)
      events_.Add(BSONObject::obj({{"event_type", escaped(name)},
                                   {"user_id", user_},
                                   {"session_id", session_},
                                   {"insert_id", engine::guid()},
                                   {"time", engine::Clock().now()},
                                   {"event_properties", object(properties)},
                                   {"user_properties", object(std::exchange(news_, {}))}}));
    send();
  }

  void set(std::string_view property, std::string_view value) override {
    news_[std::string(property)] = value;
  }

 private:
  static constexpr double pause = 10;  // seconds

  static BSONObject object(const Properties& properties) {
    constexpr size_t longest = 1000;
    auto made = BSONObject::obj();
    for (const auto& [name, value] : properties)
      made.SetField(name, name == "value" ? BSONObject::baked(value)  // a number
                                          : BSONObject(firstLetters(escaped(value), longest)));
    return made;
  }

  void send() {
    if (job_ && !job_->done()) return;
    if (job_) {
      constexpr int busy = 429, broken = 500;
      const auto job = std::exchange(job_, nullptr);
      if (!job->error().empty()) xDebug::logError("analytics: ", job->error());
      if (job->status() != 0 && job->status() != busy && job->status() < broken) batch_ = {};
    }
    const auto now = engine::gameClock().realSeconds();
    if (now < sentAt_ + pause) return;
    sentAt_ = now;
    if (!batch_.exists())
      batch_ =
          BSONObject::obj({{"api_key", service_.key}, {"events", std::exchange(events_, BSONObject::arr())}});
    job_ = service_.ask(batch_);
  }

  WebService service_;
  std::string user_;
  int64_t session_ = 0;
  Properties news_;  // properties of the user that were not sent yet
  BSONObject events_ = BSONObject::arr(), batch_;
  std::shared_ptr<HttpsDownload::Reply> job_;  // sends the batch
  double sentAt_ = -pause;
};

}  // namespace

void useWebServices() {
  engine::services().download = std::make_unique<HttpsDownload>();
  if (WebService service("translator"); !service.address.empty())
    engine::services().translation = std::make_unique<WebTranslation>(std::move(service));
  if (WebService service("analytics"); !service.address.empty())
    engine::services().analytics = std::make_unique<WebAnalytics>(std::move(service));
}

}  // namespace game
