#pragma once

#include <fstream>
#include <map>
#include <string>

#include "tests/folder.h"

struct Word {
  std::string file, text;
};

// The texts in a language's own files, by key. A key that a language has twice, which is a fault, is
// returned twice.
inline std::multimap<std::string, Word> wordsOf(const std::string& language) {
  std::multimap<std::string, Word> words;
  for (const auto& entry :
       std::filesystem::directory_iterator(projectFolder() / "assets" / "texts" / language)) {
    std::ifstream file(entry.path());
    for (std::string line; std::getline(file, line);) {
      const auto equals = line.find(" =");
      if (line.starts_with('#') || equals == line.npos) continue;
      const auto begin = line.find_first_not_of(' ', equals + 2);
      words.emplace(line.substr(0, equals),
                    Word{entry.path().filename().string(), begin == line.npos ? "" : line.substr(begin)});
    }
  }
  return words;
}
