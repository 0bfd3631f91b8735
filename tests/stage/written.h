#pragma once

#include <fstream>
#include <map>

#include "engine/files.h"
#include "tests/folder.h"
#include "tests/stage/stage.h"

// Asset files with the texts that a test gives; `scene` is the content of the scene "test".
class Written {
 public:
  using Texts = std::map<std::string, std::string>;

  explicit Written(const std::string& scene, Texts files = {}) {
    files["scenes/test.xml"] = "<scene>" + scene + "</scene>";
    files.try_emplace("sprites.xml", "<sprites><sprite name='gem' emoji='💎' size='40 20'/></sprites>");
    for (const auto& [name, text] : files) {
      const auto path = folder_.path / name;
      std::filesystem::create_directories(path.parent_path());
      std::ofstream(path) << text;
    }
    engine::setAssetFolder(folder_.path);
  }

 private:
  const Folder folder_;
};

struct WrittenStage : Written, engine::Stage {
  explicit WrittenStage(const std::string& scene, Texts files = {}, Where where = Where::current())
      : Written(scene, std::move(files)), Stage("test", where) {}
};
