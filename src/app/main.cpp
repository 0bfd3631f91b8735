#include <cstdio>
#include <filesystem>
#include <string_view>

#include "engine/files.h"
#include "engine/log.h"
#include "engine/program.h"
#include "engine/services.h"
#include "net/web_services.h"

namespace {

// The assets stand beside the program when it is installed, and in the project when it was just built there.
std::filesystem::path findAssets() {
  const auto program = std::filesystem::read_symlink("/proc/self/exe");
  for (auto folder = program.parent_path(); folder != folder.root_path(); folder = folder.parent_path())
    if (std::filesystem::exists(folder / "assets" / "scenes")) return folder / "assets";
  return "assets";
}

}  // namespace

int main(int count, char** arguments) {
  try {
    std::string scene = "Loading";
    engine::setAssetFolder(findAssets());
    for (int k = 1; k < count; k += 2) {
      const std::string_view option = arguments[k];
      const char* value = k + 1 < count ? arguments[k + 1] : nullptr;
      if (value && option == "--data") {
        engine::setDataFolder(value);
      } else if (value && option == "--assets") {
        engine::setAssetFolder(value);
      } else if (value && option == "--scene") {
        scene = value;
      } else {
        std::fputs("war-city [--data FOLDER] [--assets FOLDER] [--scene NAME]\n", stderr);
        return 2;
      }
    }
    game::useWebServices();
    engine::runProgram("War city", scene);
    engine::services() = {};  // running requests must end before the libraries that they use
  } catch (const std::exception& fault) {
    engine::log().error(fault.what());
    return 1;
  }
  return 0;
}
