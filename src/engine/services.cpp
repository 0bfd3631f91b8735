#include "engine/services.h"

#include <charconv>
#include <cstring>

#include "engine/files.h"
#include "engine/inside/other_programs.h"
#include "engine/log.h"
#include "engine/main_thread.h"
#include "engine/settings.h"

namespace engine {
namespace {

constexpr size_t longestAddress = 4096;

// Answers "failed", once, and not before the call that asked has returned.
template <class... Values>
void refuse(std::function<void(Answer, Values...)> answer) {
  if (answer) onMainThread([answer = std::move(answer)] { answer(Answer::failed, Values()...); });
}

// Reads latitude and longitude, with a comma between.
std::optional<Location::Reading> readPlace(const std::string& text) {
  Location::Reading place;
  const char* end = text.data() + text.size();
  const auto first = std::from_chars(text.data(), end, place.latitude);
  if (first.ec != std::errc() || first.ptr == end || *first.ptr != ',') return std::nullopt;
  const char* next = first.ptr + 1;
  while (next != end && *next == ' ') ++next;
  const auto second = std::from_chars(next, end, place.longitude);
  if (second.ec != std::errc() || second.ptr != end) return std::nullopt;
  const bool onEarth = std::abs(place.latitude) <= 90 && std::abs(place.longitude) <= 180;
  return onEarth ? std::optional(place) : std::nullopt;
}

// The place that the settings name under "location", as "48.85, 2.35".
class SettingsLocation : public Location {
 public:
  bool allowed() override { return place().has_value(); }
  void start(double, double) override { running_ = true; }
  State state() override { return running_ && allowed() ? State::running : State::failed; }
  Reading reading() override { return place().value_or(Reading()); }
  void stop() override { running_ = false; }

 private:
  static std::optional<Reading> place() { return readPlace(settings().text("location")); }
  bool running_ = false;
};

class SystemBrowser : public Browser {
 public:
  bool open(std::string_view address) override {
    const auto written = webAddress(address);
    if (written.empty()) log().error("not an https address, not opened");
    return !written.empty() && openWithSystem(written);
  }

  bool openStore(std::string_view id) override {
    const bool plain =
        !id.empty() && id.size() <= 200 && std::all_of(id.begin(), id.end(), [](unsigned char c) {
          return std::isalnum(c) || c == '.' || c == '_' || c == '-';
        });
    if (!plain) log().error("not the name of a program, store not opened");
    return plain && openWithSystem("appstream://" + std::string(id));
  }

 private:
  // The address with every character that may mean something to the opener written as %XX. Empty unless it is
  // an https address.
  static std::string webAddress(std::string_view address) {
    constexpr std::string_view start = "https://";
    if (!address.starts_with(start) || address.size() > longestAddress) return {};
    const auto rest = address.substr(start.size());
    if (rest.empty() || !(std::isalnum(static_cast<unsigned char>(rest[0])) || rest[0] == '[')) return {};
    std::string written(start);
    for (unsigned char c : rest) {
      if (c < ' ' || c == 127) return {};
      if (std::isalnum(c) || std::strchr("-._~:/?#[]@+,;=&%", c)) {
        written += char(c);
      } else {
        char code[4];
        std::snprintf(code, sizeof code, "%%%02X", c);
        written += code;
      }
    }
    return written;
  }
};

class NoTranslation : public Translation {
 public:
  void translate(std::string_view, std::string_view,
                 std::function<void(Answer, std::string)> answer) override {
    refuse(std::move(answer));
  }
};

class NoSharing : public Sharing {
 public:
  void share(std::string_view, std::string_view, std::function<void(Answer)> answer) override {
    refuse(std::move(answer));
  }
};

// Writes to the log what would be counted, when the settings have "allowLog"; keys and users stay out of it.
class LoggedAnalytics : public Analytics {
 public:
  void start(std::string_view, std::string_view, const Properties&) override { tell("started"); }
  void event(std::string_view name, const Properties& properties) override {
    std::string line(name);
    for (const auto& [property, value] : properties)
      if (value.find('\n') == value.npos) line += " " + property + "=" + value;  // no call stacks
    tell(line);
  }
  void set(std::string_view property, std::string_view) override { tell("set " + std::string(property)); }

 private:
  static void tell(const std::string& what) {
    if (settings().number("allowLog") != 0) log().info("analytics: " + what);
  }
};

class NoPurchases : public Purchases {
 public:
  bool listed(std::string_view) override { return false; }
  std::string price(std::string_view) override { return {}; }
  void buy(std::string_view, std::function<void(Answer)> answer) override { refuse(std::move(answer)); }
  void wallet(int64_t, std::string_view, std::function<void(Answer)> source,
              std::function<void(Answer, std::string)> token) override {
    refuse(std::move(source));
    refuse(std::move(token));
  }
};

class NoDownload : public Download {
 public:
  std::shared_ptr<Job> get(std::string_view) override { return std::make_shared<Failed>(); }

 private:
  class Failed : public Job {
   public:
    double progress() const override { return 0; }
    bool done() const override { return true; }
    std::string error() const override { return "downloads are not set up"; }
    const std::string& bytes() const override { return none_; }

   private:
    std::string none_;
  };
};

// Asks for the data folder at each call, as it may be set after the first one.
class OwnKeyStore : public KeyStore {
 public:
  std::string key(std::string_view name) override { return fileKeyStore(files())->key(name); }
};

}  // namespace

Services& services() {
  static Services services = {
      std::make_unique<SettingsLocation>(), std::make_unique<SystemBrowser>(),
      std::make_unique<NoTranslation>(),    std::make_unique<NoSharing>(),
      std::make_unique<LoggedAnalytics>(),  std::make_unique<NoPurchases>(),
      std::make_unique<NoDownload>(),       ownPackages(),
      std::make_unique<OwnKeyStore>(),
  };
  return services;
}

}  // namespace engine
