#include "server/newer_texts.h"

#include "engine/log.h"
#include "server_test.h"

namespace game {
namespace {

using NewerTextsTest = ServerTest;

// `texts.json` is written by hand.
TEST_F(NewerTextsTest, ASlipInTheNewerTextsCostsOneLanguage) {
  const engine::Files files(folder.path);
  const std::string german = R"("DE": {"version": 2, "texts": {"Palace": "Burg"}})";
  const struct {
    std::string english;
    const char* languages;
  } cases[] = {{R"("EN": {"version": 2, "texts": {"Palace": "Castle \"A\": {b}"}},)", "EN DE "},
               {R"("EN": {"version": 2, "texts": {"Palace": "Castle" "Bank": "Vault"}},)", "DE "},
               {R"("EN": {"version": 2 "texts": {"Palace": "Castle"}},)", "DE "},
               {R"("EN": {"version": "two", "texts": {"Palace": "Castle"}},)", "DE "},
               {R"("EN": {"version": 2, "texts": {"Palace": Castle}},)", "DE "},
               {R"("EN": {"version": 2, "texts": {"Palace": "Castle"},)", ""},
               {"oops", "DE "}};
  engine::log().setFile(folder.path / "log");
  const auto told = [&] { return files.read("log")->size(); };
  for (const auto& c : cases) {
    files.write("texts.json", "{" + c.english + "\n" + german + "}\n");
    const auto before = told();
    std::string languages;
    for (const auto& name : server::newerTexts(files).keys()) languages += name + " ";
    EXPECT_EQ(languages, c.languages) << c.english;
    EXPECT_EQ(told() > before, languages != "EN DE " && c.english != "oops") << c.english;
  }
  engine::log().setFile("");
}

}  // namespace
}  // namespace game
