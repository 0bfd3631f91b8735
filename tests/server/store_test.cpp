#include "server/base/store.h"

#include <gtest/gtest.h>

#include "tests/folder.h"

namespace game::server {

// The machine crashed after the new files were written, while they were replacing the old ones.
TEST(Store, AnInterruptedSaveOfSeveralFilesIsCompleted) {
  const Folder folder;
  const engine::Files files(folder.path);
  const std::string names[] = {"accounts/ada.json", "brotherhoods.json"};
  std::string list;
  for (const auto& name : names) {
    files.write(name, R"({"money": 1})");
    files.writeBeside(name, R"({"money": 2})");
    list += name + "\n";
  }
  files.write("save.list", list);
  Store store(folder.path);
  for (const auto& name : names) EXPECT_EQ(store.read(name)["money"].n(), 2) << name;

  for (const auto& name : names) store.put(name, XSONObject::obj({{"money", 3}}));
  store.save();
  for (const auto& name : names) EXPECT_EQ(XSONObject::Parse(*files.read(name))["money"].n(), 3) << name;
}

}  // namespace game::server
