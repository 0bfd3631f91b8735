#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A folder that the program may change. Names are relative to it, with "/" between folders; one that would
// lead out of it is refused. A file is either the old one or the new one, never half of it. Any thread may
// call.
class Files {
 public:
  explicit Files(std::filesystem::path folder);  // makes it; throws when it can't

  const std::filesystem::path& folder() const { return folder_; }

  // Two programs would write over each other's files: throws when another one has claimed the folder. It is
  // free again when this object or its program ends.
  void claim();

  std::optional<std::string> read(std::string_view name) const;
  bool exists(std::string_view name) const;

  // Written beside the old file, flushed, then renamed. Throws when the disk refuses.
  void write(std::string_view name, std::string_view bytes) const;
  void append(std::string_view name, std::string_view bytes) const;

  // The two halves of `write`, for several files that must change together: after the first, the new bytes
  // are safe beside the old file; the second puts them in its place, where this has not been done yet.
  void writeBeside(std::string_view name, std::string_view bytes) const;
  void replaceWithBeside(std::string_view name) const { replaceWithBeside(std::vector{std::string(name)}); }
  void replaceWithBeside(const std::vector<std::string>& names) const;

  std::vector<std::string> list(std::string_view folder = "") const;  // names in it, sorted
  // Files in it and below, relative to it.
  std::vector<std::string> listAll(std::string_view folder = "") const;

  void move(std::string_view from, std::string_view to) const;
  void remove(std::string_view name) const;  // a file, or a folder with all in it

 private:
  std::filesystem::path at(std::string_view name) const;
  std::filesystem::path folder_;
  std::shared_ptr<const void> claimed_;
};

// The player's own data folder.
Files& files();
void setDataFolder(const std::filesystem::path& folder);

// True for a name from outside that may become one file or folder: letters, digits, ".", "_", "-" and spaces
// inside, not beginning with a dot, at most 100 bytes.
bool isPlainName(std::string_view name);

// Files that came with the program, or so much of their beginning; empty when absent.
std::string assetText(std::string_view name, size_t most = std::string::npos);
std::string assetBytes(std::string_view name);
const std::filesystem::path& assetFolder();
void setAssetFolder(const std::filesystem::path& folder);

// What `read` makes of the assets, read once; tests have asset folders of their own.
template <auto read>
auto& readAssets() {
  static auto& known =
      *new std::map<std::filesystem::path, decltype(read())>;  // outlives what points into it
  const auto folder = assetFolder();
  const auto found = known.find(folder);
  return found != known.end() ? found->second : known.emplace(folder, read()).first->second;
}

}  // namespace engine
