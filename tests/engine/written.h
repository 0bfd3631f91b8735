#pragma once

#include <filesystem>
#include <fstream>
#include <map>

#include "engine/files.h"
#include "engine/random.h"
#include "engine/stage.h"

// Asset files that a test writes down itself, and the scene "test" among them on a stage.
class Written {
 public:
  using Texts = std::map<std::string, std::string>;

  explicit Written(const std::string& scene, Texts files = {})
      : folder_(std::filesystem::temp_directory_path() / engine::guid()) {
    files["scenes/test.xml"] = "<scene>" + scene + "</scene>";
    files.try_emplace("sprites.xml", "<sprites><sprite name='gem' emoji='💎' size='40 20'/></sprites>");
    for (const auto& [name, text] : files) {
      const auto path = folder_ / name;
      std::filesystem::create_directories(path.parent_path());
      std::ofstream(path) << text;
    }
    engine::setAssetFolder(folder_);
  }
  ~Written() { std::filesystem::remove_all(folder_); }

 private:
  std::filesystem::path folder_;
};

struct WrittenStage : Written, engine::Stage {
  explicit WrittenStage(const std::string& scene, Texts files = {}, Where where = Where::current())
      : Written(scene, std::move(files)), Stage("test", where) {}
};
