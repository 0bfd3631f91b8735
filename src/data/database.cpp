#include "data/database.h"

#include <algorithm>
#include <mutex>

#include "data/ciphers.h"
#include "data/joined_files.h"
#include "data/member_at.h"
#include "data/secrets.h"
#include "data/worker_pool.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/words.h"

namespace game {
namespace {

std::string enciphered(const XSONObject& section, std::string_view key) {
  return toBase64(aesEncrypt(section.ToString(), key)) + "\n";
}

XSONObject deciphered(const std::optional<std::string>& file, std::string_view key) {
  const auto bytes = file ? fromBase64(engine::trimmed(*file)) : std::nullopt;
  const auto text = bytes ? aesDecrypt(*bytes, key) : std::nullopt;
  return text ? XSONObject::ParseWellFormed(*text) : XSONObject();
}

// All sections of a folder; no node for an account that is new on this machine.
XSONObject readSections(const engine::Files& files, const std::string& folder, const std::string& key,
                        bool preferPlain) {
  finishJoined(files, folder);
  const auto path = [&](std::string_view file) { return folder + "/" + std::string(file); };
  if (std::ranges::none_of(sections, [&](const auto& s) { return files.exists(path(s.encipheredFile)); }))
    return {};
  auto tree = XSONObject::obj();
  for (const auto& section : sections) {
    auto part = deciphered(files.read(path(section.encipheredFile)), key);
    if (!part.exists())
      throw std::runtime_error("section " + std::string(section.name) + " is missing or broken");
    if (const auto text = preferPlain ? files.read(path(section.plainFile)) : std::nullopt)
      engine::guarded("readable copy " + std::string(section.plainFile), [&] {
        const auto plain = XSONObject::ParseWellFormed(*text);
        if (!plain.IsObject()) throw std::runtime_error("it was edited with a slip and is passed over");
        restoreSecrets(plain, part);
        part = plain;
      });
    tree.AddField(section.name, part);
  }
  if (tree["playerInfo"]["uuid"].str() != folder)
    throw std::runtime_error("the data belongs to another account");
  return tree;
}

}  // namespace

// Copies of the sections that one save writes, with their account and its key.
struct Database::Save {
  const engine::Files& files;
  std::string folder, key;
  bool plainToo;
  std::vector<std::pair<const Section*, XSONObject>> copies;
  BSONObject syncKeys;
  bool written = false;
  std::once_flag once;

  // Called by a worker and by `finishSaves`: the first call writes, the other waits until that is done.
  void write() {
    std::call_once(once, [this] {
      written = engine::guarded("saving the player's data", [this] {
        JoinedFiles joined;
        for (auto& [section, copy] : copies) {
          joined.emplace_back(section->encipheredFile, enciphered(copy, key));
          if (plainToo) {
            removeSecrets(copy);
            joined.emplace_back(section->plainFile, copy.ToString(true) + "\n");
          } else {  // a readable copy that is no longer updated would bring back an old state later
            files.remove(folder + "/" + std::string(section->plainFile));
          }
        }
        writeJoined(files, folder, joined);
      });
      for (auto& [section, copy] : copies) copy = {};  // freed on the thread that used them
    });
  }
};

Database::Database(Nucleus& workers, engine::Files& files, engine::KeyStore& keys)
    : accounts(files, keys), workers_(workers), files_(files) {}

Database::~Database() { finishSaves(); }

int64_t Database::timeLeft(const XSONObject& record, std::string_view member, int64_t period) const {
  const auto left = record[member].n(0) - serverTime;
  return left > period + hourMs ? 0 : left;
}

XSONObject Database::get(std::string_view path) const { return memberAt(db, path); }

// Throws before anything has changed when `tree` lacks one of these fields: then it is no player's tree.
void Database::take(const XSONObject& tree) {
  const auto info = tree["playerInfo"];
  const auto fields =
      std::tuple(info["serverTime"].n(), info["uuid"].str(), info["username"].str(), info["password"].str());
  finishSaves();
  std::tie(serverTime, uuid, username, password) = fields;
  folder_ = uuid;
  key_ = aeskey;
  db = tree;
  marks.watch(db);
  marks.resetAll();
  ramSynckeys = BSONObject::obj();
}

void Database::install(const XSONObject& player) {
  if (!isAccountId(player["playerInfo"]["uuid"].str()))
    throw std::invalid_argument("a player without a usable id");
  take(player);
  ++load_;
  marks.setAllWritable();
}

void Database::writeAuthToFile(std::string_view serverName) {
  const auto info = db["playerInfo"];
  uuid = info["uuid"].str();
  accounts.write({uuid, info["username"].str(), info["password"].str(), std::string(serverName)});
}

void Database::rename(std::string_view newUsername, std::string_view newPassword) {
  username = newUsername;
  password = newPassword;
  if (!db.exists()) return;
  db["playerInfo"].SetField("username", username);
  db["playerInfo"].SetField("password", password);
}

bool Database::initFromEncryptedFile(std::string_view account) {
  const auto known = accounts.read(account);
  if (!known) return false;
  uuid = known->uuid;
  username = known->username;
  password = known->password;
  aeskey.clear();  // it may belong to another account
  getKeys(BSONObject::obj({{"uuid", uuid}, {"password", password}}));
  return true;
}

void Database::continueInitFromEncryptedFile(std::function<void(Load)> loaded) {
  finishSaves();  // they may be of the account that is loaded now
  workers_.run(*this,
               [this, loaded = std::move(loaded), &files = files_, folder = uuid, key = aeskey,
                preferPlain = allowDebugDB, number = ++load_]() -> Gear::Result {
                 XSONObject tree;
                 try {
                   tree = readSections(files, folder, key, preferPlain);
                 } catch (const std::exception& fault) {
                   engine::log().error("saved data: " + std::string(fault.what()));
                 }
                 return [this, loaded, tree = std::move(tree), number] {
                   if (number != load_) return;
                   const bool good =
                       tree.exists() && engine::guarded("loading the player's data", [&] { take(tree); });
                   loaded(good ? Load::done : username.empty() ? Load::localDBBroken : Load::needReLogin);
                 };
               });
}

XSONObject Database::kept(std::string_view account, std::string_view name) const {
  if (db.exists() && folder_ == account) return db[name];
  const std::string folder(account);
  const auto* section = std::ranges::find(sections, name, &Section::name);
  if (!isAccountId(folder) || section == sections.end()) return {};
  finishJoined(files_, folder);
  return deciphered(files_.read(folder + "/" + std::string(section->encipheredFile)), aeskey);
}

void Database::endFrame() {
  if (isSaveRequested_ && !save_) beginSave();
}

void Database::beginSave() {
  isSaveRequested_ = false;
  if (!db.exists()) return;
  if (key_.size() != 16) {
    engine::log().error("saving: the player's data came without the account's key");
    return;
  }
  const bool newKeys = ramSynckeys.Count() > 0;
  if (newKeys) marks.setWritable("playerInfo");
  auto save = std::make_shared<Save>(files_, folder_, key_, allowDebugDB);
  for (const auto& section : sections) {
    if (!marks.isWritable(section.name)) continue;
    marks.resetWritable(section.name);  // before the copy is made, so that no change is lost
    const auto part = db[section.name];
    if (!part.exists()) {
      engine::log().error("saving: the player has no section " + std::string(section.name));
      continue;
    }
    save->copies.emplace_back(&section, part.clone());
  }
  if (save->copies.empty()) return;
  if (newKeys) {
    save->syncKeys = ramSynckeys.clone();
    auto info = save->copies.front().second;  // playerInfo is the first section
    if (!info["syncKeys"].exists()) info.SetField("syncKeys", XSONObject::obj());
    for (auto [key, time] : save->syncKeys) info["syncKeys"].SetField(key, time.n());
  }
  save_ = save;
  const auto end = [this, save] { endSave(save); };
  workers_.addGear(
      *this,
      [save, end]() -> Gear::Result {
        save->write();
        return end;
      },
      end);
}

void Database::endSave(const std::shared_ptr<Save>& save) {
  if (save != save_) return;  // `finishSaves` has ended this save already
  save_.reset();
  ++saves_;
  if (!save->written) {
    for (const auto& [section, copy] : save->copies) marks.setWritable(section->name, true);
  } else if (save->syncKeys.exists()) {
    rememberSaved(save->syncKeys);
  }
}

// Moves the keys that were saved from `ramSynckeys` into the tree, so that later saves contain them, too.
void Database::rememberSaved(const BSONObject& keys) {
  auto info = db["playerInfo"];
  if (!info["syncKeys"].exists()) info.SetField("syncKeys", XSONObject::obj());
  for (const auto& [key, time] : keys) {
    info["syncKeys"].SetField(key, ramSynckeys[key].n(time.n()));  // newer if the message came again
    ramSynckeys.RemoveField(key);
  }
}

void Database::finishSaves() {
  for (endFrame(); const auto save = save_; endFrame()) {
    save->write();
    endSave(save);
  }
}

}  // namespace game
