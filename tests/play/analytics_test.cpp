#include "data/analysis.h"
#include "net/web_services.h"
#include "tests/net/https_host.h"
#include "tests/play/played.h"

namespace game {
namespace {

TEST_F(Played, AnalyticsEventsReachTheServiceInTheSettings) {
  useWebServices();
  ASSERT_EQ(engine::services().analytics.get(), analytics);  // the settings name no service
  Host host(trustedCertificate(folder.path), "HTTP/1.1 503 Busy\r\n\r\n");
  engine::settings().set("analyticsAddr", host.address());
  engine::settings().set("analyticsKey", "k1");
  useWebServices();
  playAs("emperor");

  const auto timesReceived = [&](const std::string& words) {
    const auto heard = host.heard();
    int times = 0;
    for (auto at = heard.find(words); at != heard.npos; at = heard.find(words, at + 1)) ++times;
    return times;
  };
  const auto untilReceived = [&](const std::string& words, int times = 1) {
    pass(11);
    until([&] {
      i()->analysis->analysisEvent("Tried", "", "a \"b\"", 7);
      return timesReceived(words) >= times;
    });
  };
  const std::string first =
      R"({"api_key":"k1","events":[{"event_type":"session_start","user_id":")" + i()->d->uuid;
  untilReceived(first, 2);  // sent again, as the service was busy
  host.answer("HTTP/1.1 400 Bad\r\n\r\n");
  untilReceived(first, 3);
  host.answer("HTTP/1.1 202 Accepted\r\n\r\n");
  untilReceived(R"({"eventAction":"0","eventCategory":"Tried","eventLabel":"a \"b\"","value":7})");
  EXPECT_EQ(timesReceived(first), 3);
  EXPECT_EQ(timesReceived("session_end"), 0);

  stage.reset();
  engine::services().analytics.reset();  // as when the game ends
  EXPECT_EQ(timesReceived("session_end"), 1);
}

}  // namespace
}  // namespace game
