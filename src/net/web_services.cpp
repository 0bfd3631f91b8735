#include "net/web_services.h"

#include "data/debug_log.h"
#include "data/typed_text.h"
#include "engine/main_thread.h"
#include "engine/settings.h"
#include "net/frame.h"
#include "net/https_download.h"

namespace game {
namespace {

// A service as the settings name it: "...Addr", and "...Key" where it wants one.
struct WebService {
  explicit WebService(const std::string& name)
      : address(engine::settings().text(name + "Addr")),
        key(escaped(engine::settings().text(name + "Key"))) {}
  auto ask(const BSONObject& question) { return web.post(address, question.ToString()); }

  std::string address, key;
  HttpsDownload web{1 << 16};
};

// Asks {q, source, target, api_key} and hears {translatedText}.
class WebTranslation : public engine::Translation {
 public:
  explicit WebTranslation(WebService service) : service_(std::move(service)) {}

  void translate(std::string_view text, std::string_view language,
                 std::function<void(engine::Answer, std::string)> answer) override {
    const auto target = language == "zh-CHS" ? "zh" : language == "zh-CHT" ? "zt" : language;
    auto question =
        BSONObject::obj({{"q", escaped(unescaped(text))}, {"source", "auto"}, {"target", target}});
    if (!service_.key.empty()) question.SetField("api_key", service_.key);
    await(service_.ask(question), std::move(answer));
  }

 private:
  // Looks at each step whether it has come.
  static void await(std::shared_ptr<engine::Download::Job> job,
                    std::function<void(engine::Answer, std::string)> answer) {
    engine::onMainThread([job = std::move(job), answer = std::move(answer)] {
      if (!job->done()) return await(job, answer);
      const auto told = parsedObject(job->bytes());
      const auto words = told ? unescaped((*told)["translatedText"].str("")) : "";
      if (words.empty()) xDebug::logError("no translation: ", job->error());
      answer(words.empty() ? engine::Answer::failed : engine::Answer::done, words);
    });
  }

  WebService service_;
};

}  // namespace

void useWebServices() {
  engine::services().download = std::make_unique<HttpsDownload>();
  if (WebService service("translator"); !service.address.empty())
    engine::services().translation = std::make_unique<WebTranslation>(std::move(service));
}

}  // namespace game
