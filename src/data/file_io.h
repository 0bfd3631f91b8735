#pragma once

#include <array>
#include <functional>
#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "engine/signal.h"

namespace engine {
class Files;
}

namespace game {

class Nucleus;

// The five tables of the world's cities and countries. They are files that every account on this machine
// shares: from the package or from the server, compared with the sums that the server gives, deciphered,
// unpacked and read.
class FileIO : public engine::Receiver {
 public:
  FileIO(Nucleus& workers, engine::Files& files);

  // Asks the server for a file; `received` gets it. Set before the first `load`.
  std::function<void(const std::string& fileName)> getFile;
  bool received(std::string_view fileName, std::string bytes);  // false for one that was not asked for

  // The server's answer that opens a session has the key and the sums.
  void sessionStarted(const BSONObject& answer);

  // Called at every fixed step of the start-up. True once all five are read.
  bool load();
  bool exitCtl() const { return exitCtl_; }  // they cannot be made good: the game must stop

  XSONObject citiesHash, countriesArray, countriesHash, countryCityMap, countryCapitalMap;

 private:
  enum class State { unknown, asked, here, checking, loaded };
  struct Table {
    std::string name;
    XSONObject* tree;
    State state = State::unknown;
    std::string md5 = {};       // as the server has it
    std::string received = {};  // its bytes, until they are checked
  };

  void find(Table& table);
  void ask(Table& table);
  void fileMD5Check();
  void check(Table& table);

  Nucleus& workers_;
  engine::Files& files_;
  std::array<Table, 5> tables_;
  std::string key_;
  int curRetry_ = 0;
  bool exitCtl_ = false;
};

// A table that came with the program, as "countryDB". Throws when there is none.
BSONObject getBSONFromFile(std::string_view name);

}  // namespace game
