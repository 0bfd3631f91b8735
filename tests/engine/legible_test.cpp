#include "tests/stage/legible.h"

#include <gtest/gtest.h>

#include <regex>

#include "tests/stage/written.h"

using namespace engine;

namespace {

std::string faultsOf(const std::string& scene) {
  WrittenStage stage("<layer>" + scene + "</layer>",
                     {{"sprites.xml",
                       "<sprites><sprite name='card' back='#223355' border='5'/>"
                       "<sprite name='gem' back='#ffffff'/></sprites>"}});
  stage.step();
  std::string all;
  for (const auto& fault : illegible()) all += fault + ";";
  return std::regex_replace(all, std::regex("[0-9]+"), "#");  // these depend on the fonts
}

}  // namespace

TEST(Legible, ReportsWhatIsCutOffOrCovered) {
  const std::string card = "<column name='card' sprite='card' width='120' height='40' margins='5'>",
                    line = "<text text='One'/>";
  const std::pair<std::string, std::string> cases[] = {
      {card + line + "</column>", ""},
      {card + line + line + line + "</column>",
       "\"One\" hangs out of card by #;\"One\" hangs out of card by #;"},
      {card + "<panel width='20' height='20'><image sprite='gem' width='30' height='60'/></panel></column>",
       "gem hangs out of card by #;"},
      {card +
           "<panel><image sprite='gem' at='top right' x='9' y='9' width='20' height='20'/></panel></column>",
       ""},
      {card + "<scroll width='100%' height='100%'><column>" + line + line + line +
           "</column></scroll></column>",
       ""},
      {"<text text='A whole sentence' width='40' wrap='false'/>",
       "\"A whole sentence\" is cut off: it needs # x # of # x #;"},
      {"<panel><text text='One'/><text text='Two' x='12'/></panel>", "\"Two\" runs into \"One\";"},
      {"<panel><text text='One'/><image sprite='gem' x='12' width='20' height='20'/></panel>",
       "gem covers a part of \"One\";"},
      {"<text text='One' at='bottom' y='-12'/>", "\"One\" hangs out of the screen by #;"},
      {"<text text='&lt;color=#005C00&gt;One&lt;/color&gt;' colour='#ffffff'/>",
       "\"<color=##C#>One</color>\" has dark words on dark ground;"},
  };
  for (const auto& [scene, faults] : cases) EXPECT_EQ(faultsOf(scene), faults) << scene;
}
