#include "data/file_io.h"

#include "data/ciphers.h"
#include "data/debug_log.h"
#include "data/worker_pool.h"
#include "engine/files.h"
#include "engine/log.h"

namespace game {
namespace {

constexpr int maxRetry = 3;
constexpr size_t largestTable = 64 << 20;  // unpacked bytes

std::string fileOf(const std::string& name) { return name + ".bytes"; }
std::string packagedFileOf(const std::string& name) { return "tables/" + fileOf(name); }

// The result of reading one table on a worker thread.
struct Checked {
  bool passed = false;
  XSONObject tree;
};

Checked readTable(const engine::Files& files, const std::string& name, std::string received,
                  const std::string& md5Sum, const std::string& key) {
  const bool fromServer = !received.empty();
  const auto kept = fromServer ? std::nullopt : files.read(fileOf(name));
  const auto bytes = fromServer ? std::move(received)
                     : kept     ? *kept
                                : engine::assetBytes(packagedFileOf(name));
  if (md5(bytes) != md5Sum) return {};
  Checked checked{true, {}};
  if (!kept) engine::guarded("keeping " + name, [&] { files.write(fileOf(name), bytes); });
  engine::guarded("reading " + name, [&] {
    const auto packed = aesDecrypt(bytes, key);
    const auto text = packed ? gunzip(*packed, largestTable) : std::nullopt;
    if (!text) throw std::runtime_error("the key of this session does not open it");
    checked.tree = XSONObject::Parse(*text);
  });
  return checked;
}

}  // namespace

FileIO::FileIO(Nucleus& workers, engine::Files& files)
    : workers_(workers),
      files_(files),
      tables_{{{"citiesHash", &citiesHash},
               {"countryCityMap", &countryCityMap},
               {"countryCapitalMap", &countryCapitalMap},
               {"countriesHash", &countriesHash},
               {"countriesArray", &countriesArray}}} {}

void FileIO::sessionStarted(const BSONObject& answer) {
  xDebug::timeTrace("opening the session");
  key_ = answer["fileKey"].str();
  for (auto& table : tables_) table.md5 = answer[table.name + "MD5"].str();
}

bool FileIO::load() {
  if (key_.empty() || exitCtl_) return false;
  bool all = true, waiting = false;
  for (auto& table : tables_) {
    if (table.state == State::unknown) find(table);
    all &= table.state == State::loaded;
    waiting |= table.state == State::asked || table.state == State::checking;
  }
  if (!all && !waiting) fileMD5Check();
  return all;
}

void FileIO::find(Table& table) {
  if (files_.exists(fileOf(table.name)) || !engine::assetBytes(packagedFileOf(table.name)).empty())
    table.state = State::here;
  else
    ask(table);
}

void FileIO::ask(Table& table) {
  table.state = State::asked;
  getFile(table.name);
}

bool FileIO::received(std::string_view fileName, std::string bytes) {
  for (auto& table : tables_) {
    if (table.name != fileName || table.state != State::asked) continue;
    table.received = std::move(bytes);
    table.state = State::here;
    return true;
  }
  return false;
}

// Checks all tables that are here but not read yet. A table with a wrong MD5 sum is requested from the server
// again; the third pass gives up.
void FileIO::fileMD5Check() {
  if (++curRetry_ >= maxRetry) {
    exitCtl_ = true;
    engine::log().error("tables: the server does not send those that it names");
    return;
  }
  for (auto& table : tables_)
    if (table.state == State::here) check(table);
}

void FileIO::check(Table& table) {
  table.state = State::checking;
  workers_.run(*this,
               [this, &table, &files = files_, name = table.name, md5Sum = table.md5, key = key_,
                received = std::exchange(table.received, {})]() -> Gear::Result {
                 return [this, &table, checked = readTable(files, name, received, md5Sum, key)] {
                   if (!checked.passed) return ask(table);
                   *table.tree = checked.tree;
                   table.state = State::loaded;
                 };
               });
}

BSONObject getBSONFromFile(std::string_view name) {
  const auto text = engine::assetText("tables/" + std::string(name) + ".json");
  if (text.empty()) throw std::runtime_error("the program has no table " + std::string(name));
  return BSONObject::Parse(text);
}

}  // namespace game
