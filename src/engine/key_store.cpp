#include <mutex>
#include <stdexcept>

#include "engine/files.h"
#include "engine/random.h"
#include "engine/services.h"

namespace engine {
namespace {

class FileKeyStore : public KeyStore {
 public:
  explicit FileKeyStore(Files& files) : files_(files) {}

  std::string key(std::string_view name) override {
    if (!isPlainName(name)) throw std::invalid_argument("a key needs a plain name");
    std::lock_guard hold(lock_);
    const auto file = "keys/" + std::string(name);
    if (auto kept = files_.read(file); kept && kept->size() == 16) return *kept;
    auto made = secretBytes(16);
    files_.write(file, made);  // new files are readable by their user only
    return made;
  }

 private:
  Files& files_;
  std::mutex lock_;
};

}  // namespace

std::unique_ptr<KeyStore> fileKeyStore(Files& files) { return std::make_unique<FileKeyStore>(files); }

}  // namespace engine
