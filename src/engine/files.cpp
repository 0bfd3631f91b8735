#include "engine/files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <fstream>
#include <memory>
#include <set>
#include <stdexcept>

namespace engine {
namespace fs = std::filesystem;
namespace {

constexpr const char* besideEnding = ".new";

[[noreturn]] void refuse(const std::string& what, const fs::path& path) {
  throw std::runtime_error(what + " " + path.string() + ": " + std::strerror(errno));
}

class Descriptor {
 public:
  Descriptor(const fs::path& path, int flags) : number_(::open(path.c_str(), flags | O_CLOEXEC, 0600)) {
    if (number_ < 0) refuse("cannot open", path);
  }
  ~Descriptor() { ::close(number_); }
  Descriptor(const Descriptor&) = delete;
  Descriptor& operator=(const Descriptor&) = delete;

  void write(std::string_view bytes, const fs::path& path) const {
    while (!bytes.empty()) {
      const auto written = ::write(number_, bytes.data(), bytes.size());
      if (written < 0 && errno == EINTR) continue;
      if (written < 0) refuse("cannot write", path);
      bytes.remove_prefix(size_t(written));
    }
  }
  void flush(const fs::path& path) const {
    if (::fsync(number_) != 0) refuse("cannot flush", path);
  }
  // Locks the file or folder until it is closed; false when another program has locked it. On a disk without
  // locks it is always true.
  bool tryLock() const { return ::flock(number_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK; }

 private:
  int number_;
};

void flushFolder(const fs::path& folder) { Descriptor(folder, O_RDONLY | O_DIRECTORY).flush(folder); }

std::optional<std::string> readFile(const fs::path& path, size_t most = std::string::npos) {
  std::error_code fault;
  const auto size = fs::file_size(path, fault);  // fails for a folder
  if (fault) return std::nullopt;
  std::ifstream in(path, std::ios::binary);
  if (!in) return std::nullopt;
  std::string bytes(std::min(size_t(size), most), '\0');
  in.read(bytes.data(), std::streamsize(bytes.size()));
  bytes.resize(size_t(in.gcount()));
  return bytes;
}

fs::path besideOf(fs::path path) { return path += besideEnding; }

fs::path ownFolder() {
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return fs::path(data) / "war-city";
  if (const char* home = std::getenv("HOME"); home && *home) return fs::path(home) / ".local/share/war-city";
  return fs::temp_directory_path() / "war-city";
}

std::unique_ptr<Files>& dataFiles() {
  static std::unique_ptr<Files> files;
  return files;
}

fs::path& assets() {
  static fs::path folder = "assets";
  return folder;
}

}  // namespace

Files::Files(fs::path folder) : folder_(std::move(folder)) {
  std::error_code fault;
  fs::create_directories(folder_, fault);
  if (fault) throw std::runtime_error("cannot make the folder " + folder_.string() + ": " + fault.message());
}

void Files::claim() {
  if (claimed_) return;
  const auto folder = std::make_shared<const Descriptor>(folder_, O_RDONLY | O_DIRECTORY);
  if (!folder->tryLock()) throw std::runtime_error("another program is using the folder " + folder_.string());
  claimed_ = folder;
}

fs::path Files::at(std::string_view name) const {
  const fs::path relative(name);
  if (relative.is_absolute() || name.find('\0') != name.npos)
    throw std::invalid_argument("not a name below the folder");
  for (const auto& step : relative)
    if (step == "..") throw std::invalid_argument("not a name below the folder");
  return folder_ / relative;
}

std::optional<std::string> Files::read(std::string_view name) const { return readFile(at(name)); }

bool Files::exists(std::string_view name) const {
  std::error_code fault;
  return fs::exists(at(name), fault);
}

void Files::write(std::string_view name, std::string_view bytes) const {
  writeBeside(name, bytes);
  replaceWithBeside(name);
}

void Files::append(std::string_view name, std::string_view bytes) const {
  const auto path = at(name);
  fs::create_directories(path.parent_path());
  Descriptor(path, O_WRONLY | O_CREAT | O_APPEND).write(bytes, path);
}

void Files::writeBeside(std::string_view name, std::string_view bytes) const {
  const auto path = besideOf(at(name));
  fs::create_directories(path.parent_path());
  const Descriptor file(path, O_WRONLY | O_CREAT | O_TRUNC);
  file.write(bytes, path);
  file.flush(path);
}

void Files::replaceWithBeside(const std::vector<std::string>& names) const {
  std::set<fs::path> changed;
  for (const auto& name : names) {
    const auto path = at(name);
    if (::rename(besideOf(path).c_str(), path.c_str()) == 0)
      changed.insert(path.parent_path());
    else if (errno != ENOENT)
      refuse("cannot replace", path);
  }
  for (const auto& folder : changed) flushFolder(folder);
}

std::vector<std::string> Files::list(std::string_view folder) const {
  std::vector<std::string> names;
  std::error_code fault;
  for (const auto& entry : fs::directory_iterator(at(folder), fault))
    names.push_back(entry.path().filename());
  std::sort(names.begin(), names.end());
  return names;
}

std::vector<std::string> Files::listAll(std::string_view folder) const {
  std::vector<std::string> names;
  std::error_code fault;
  const auto top = at(folder);
  for (const auto& entry : fs::recursive_directory_iterator(top, fault))
    if (entry.is_regular_file()) names.push_back(entry.path().lexically_relative(top));
  std::sort(names.begin(), names.end());
  return names;
}

void Files::move(std::string_view from, std::string_view to) const {
  const auto target = at(to);
  fs::create_directories(target.parent_path());
  fs::rename(at(from), target);
  flushFolder(target.parent_path());
}

void Files::remove(std::string_view name) const {
  if (name.empty()) throw std::invalid_argument("the whole folder is not removed");
  fs::remove_all(at(name));
}

Files& files() {
  if (!dataFiles()) setDataFolder(ownFolder());
  return *dataFiles();
}

void setDataFolder(const fs::path& folder) { dataFiles() = std::make_unique<Files>(folder); }

bool isPlainName(std::string_view name) {
  if (name.empty() || name.size() > 100 || name.front() == '.' || name.front() == ' ' || name.back() == ' ')
    return false;
  return std::all_of(name.begin(), name.end(), [](unsigned char c) {
    return std::isalnum(c) || c == '.' || c == '_' || c == '-' || c == ' ' || c >= 0x80;
  });
}

std::string assetText(std::string_view name, size_t most) {
  return readFile(assets() / name, most).value_or("");
}

std::string assetBytes(std::string_view name) { return assetText(name); }

const fs::path& assetFolder() { return assets(); }

void setAssetFolder(const fs::path& folder) { assets() = folder; }

}  // namespace engine
