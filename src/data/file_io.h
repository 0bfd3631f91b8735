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

// Loads the five tables of the world's cities and countries, which all accounts on this machine share. Each
// is a file from the package or from the server, which is checked against the server's MD5 sum, decrypted,
// unpacked and parsed.
class FileIO : public engine::Receiver {
 public:
  FileIO(Nucleus& workers, engine::Files& files);

  // Requests a file from the server, whose bytes must be given to `received`. Set before the first `load`.
  std::function<void(const std::string& fileName)> getFile;
  bool received(std::string_view fileName, std::string bytes);  // false when it was not requested

  // Takes the key and the MD5 sums from the server's answer that opens a session.
  void sessionStarted(const BSONObject& answer);

  // Called at every fixed step of the start-up. True once all five tables are read.
  bool load();
  bool exitCtl() const { return exitCtl_; }  // the server has no valid tables: the game must stop

  XSONObject citiesHash, countriesArray, countriesHash, countryCityMap, countryCapitalMap;

 private:
  enum class State { unknown, asked, here, checking, loaded };
  struct Table {
    std::string name;
    XSONObject* tree;
    State state = State::unknown;
    std::string md5 = {};       // the sum that the server expects
    std::string received = {};  // bytes from the server, until they are checked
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
