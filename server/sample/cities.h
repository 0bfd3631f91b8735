#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "data/xson_object.h"

namespace game::server {

struct City {
  std::string id, name, nation;
  int latitude, longitude;  // hundredths of a degree
  int star;                 // 5 is a capital
  bool major;
  int bonus;  // 1 to 12
};

struct Nation {
  std::string code, name;
};

// In the order of the register screen.
std::span<const Nation> nations();
std::span<const City> cities();  // five a nation, the capital first
const City* cityById(std::string_view id);
const City& capitalOf(std::string_view nation);  // for an unknown nation, that of the first
bool isNation(std::string_view code);
// The nation of players who start in this language.
std::string nationOfLanguage(std::string_view language);

// The tables that clients keep as files: the file's name and its JSON text.
std::vector<std::pair<std::string, std::string>> dataFiles();

}  // namespace game::server
