#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

class Files;

// Services of the system around the program. Each may be replaced; one that is not set up answers "failed",
// never "done". Answers come once, on the main thread.

enum class Answer { done, failed };

// Where the device is.
class Location {
 public:
  enum class State { starting, running, failed };
  struct Reading {
    double latitude = 0, longitude = 0;
    double altitude = 0, error = 0;  // metres; `error`: how far off the place may be
    double time = 0;                 // seconds since 1970
  };
  virtual ~Location() = default;
  virtual bool allowed() = 0;
  virtual void start(double accuracy, double distance) = 0;
  virtual State state() = 0;
  virtual Reading reading() = 0;
  virtual void stop() = 0;
};

// Shows pages outside the program.
class Browser {
 public:
  virtual ~Browser() = default;
  virtual bool open(std::string_view address) = 0;  // https only
  virtual bool openStore(std::string_view id) = 0;  // letters, digits, ".", "_", "-"
};

class Translation {
 public:
  virtual ~Translation() = default;
  virtual void translate(std::string_view text, std::string_view language,
                         std::function<void(Answer, std::string)> answer) = 0;
};

class Sharing {
 public:
  virtual ~Sharing() = default;
  virtual void share(std::string_view network, std::string_view content,
                     std::function<void(Answer)> answer) = 0;
};

// Counts what players do.
class Analytics {
 public:
  using Properties = std::map<std::string, std::string>;
  virtual ~Analytics() = default;
  virtual void start(std::string_view key, std::string_view user, const Properties& properties) = 0;
  virtual void event(std::string_view name, const Properties& properties) = 0;
  virtual void set(std::string_view property, std::string_view value) = 0;
};

// The system's shop.
class Purchases {
 public:
  virtual ~Purchases() = default;
  virtual bool listed(std::string_view id) = 0;
  virtual std::string price(std::string_view id) = 0;
  virtual void buy(std::string_view id, std::function<void(Answer)> answer) = 0;
  // `price` is in hundredths of the currency's unit.
  virtual void wallet(int64_t price, std::string_view currency, std::function<void(Answer)> source,
                      std::function<void(Answer, std::string)> token) = 0;
};

// Downloads files.
class Download {
 public:
  class Job {
   public:
    virtual ~Job() = default;
    virtual double progress() const = 0;
    virtual bool done() const = 0;
    virtual std::string error() const = 0;  // empty unless it failed
    virtual const std::string& bytes() const = 0;
  };
  virtual ~Download() = default;
  virtual std::shared_ptr<Job> get(std::string_view address) = 0;
};

// Newer versions of the program itself, as files in the data folder. Nothing is installed that the configured
// public key has not signed.
class Packages {
 public:
  virtual ~Packages() = default;
  virtual bool check(std::string_view file) = 0;
  virtual bool install(std::string_view file) = 0;
};

// Secrets that stay on this machine, each made at its first use.
class KeyStore {
 public:
  virtual ~KeyStore() = default;
  virtual std::string key(std::string_view name) = 0;  // 16 bytes
};

// Keeps each key in a file that only the user can read.
std::unique_ptr<KeyStore> fileKeyStore(Files& files);

// Packages that end in an Ed25519 signature, checked with this key (PEM). Without a key none is accepted.
// The program's own key stands in assets/package_key.pem.
std::unique_ptr<Packages> signedPackages(Files& files, const std::string& publicKey);

struct Services {
  std::unique_ptr<Location> location;
  std::unique_ptr<Browser> browser;
  std::unique_ptr<Translation> translation;
  std::unique_ptr<Sharing> sharing;
  std::unique_ptr<Analytics> analytics;
  std::unique_ptr<Purchases> purchases;
  std::unique_ptr<Download> download;
  std::unique_ptr<Packages> packages;
  std::unique_ptr<KeyStore> keyStore;
};

// All services are set from the first call on.
Services& services();

}  // namespace engine
