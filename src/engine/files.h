#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A folder that the program may change. Names are relative to it, with "/" between folders; a name that leads
// out of it throws. `write` is atomic: a file has its old content or the new one, never half of it. Any
// thread may call.
class Files {
 public:
  explicit Files(std::filesystem::path folder);  // makes the folder, or throws

  const std::filesystem::path& folder() const { return folder_; }

  // Claims the folder for this program, as two would overwrite each other's files; throws when another one
  // has claimed it. The claim ends with this object or its program.
  void claim();

  std::optional<std::string> read(std::string_view name) const;
  bool exists(std::string_view name) const;

  // Written beside the old file, flushed, then renamed. Throws when the disk refuses.
  void write(std::string_view name, std::string_view bytes) const;
  void append(std::string_view name, std::string_view bytes) const;

  // The two halves of `write`, for several files that must change together: `writeBeside` saves the new
  // content beside the old file, `replaceWithBeside` then renames it over the old file, unless that has been
  // done already.
  void writeBeside(std::string_view name, std::string_view bytes) const;
  void replaceWithBeside(std::string_view name) const { replaceWithBeside(std::vector{std::string(name)}); }
  void replaceWithBeside(const std::vector<std::string>& names) const;

  std::vector<std::string> list(std::string_view folder = "") const;  // names in it, sorted
  // The files in a folder and all folders below it, as paths relative to that folder.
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

// The content of a file that came with the program, or its first `most` bytes; empty when absent.
std::string assetText(std::string_view name, size_t most = std::string::npos);
std::string assetBytes(std::string_view name);
const std::filesystem::path& assetFolder();
void setAssetFolder(const std::filesystem::path& folder);

// The result of `read`, cached for each asset folder, as tests have their own.
template <auto read>
auto& readAssets() {
  static auto& known =
      *new std::map<std::filesystem::path, decltype(read())>;  // never destroyed: others point into it
  const auto folder = assetFolder();
  const auto found = known.find(folder);
  return found != known.end() ? found->second : known.emplace(folder, read()).first->second;
}

}  // namespace engine
