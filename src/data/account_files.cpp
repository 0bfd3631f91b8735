#include "data/account_files.h"

#include <stdexcept>

#include "data/ciphers.h"
#include "data/xson_object.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/services.h"

namespace game {
namespace {

// Marks an encrypted password. Files of early versions hold passwords in clear text, without this mark.
constexpr std::string_view sealMark = "sealed:";

std::string sealed(engine::KeyStore& keys, const std::string& password) {
  return std::string(sealMark) + toBase64(seal(password, keys.key("accounts")));
}

// Nothing for a password that is damaged, or was sealed on another machine.
std::optional<std::string> opened(engine::KeyStore& keys, std::string_view kept) {
  const auto bytes = kept.starts_with(sealMark) ? fromBase64(kept.substr(sealMark.size())) : std::nullopt;
  return bytes ? unseal(*bytes, keys.key("accounts")) : std::nullopt;
}

// Empty for a password that was sealed on another machine.
std::string unsealed(engine::KeyStore& keys, const std::string& kept, const std::string& uuid) {
  if (!kept.starts_with(sealMark)) return kept;
  const auto password = opened(keys, kept);
  if (!password) engine::log().error("account " + uuid + ": the password was sealed on another machine");
  return password.value_or("");
}

std::string fileOf(std::string_view uuid) { return std::string(uuid) + "/auth.db"; }
std::string copyOf(std::string_view uuid) { return std::string(uuid) + "/auth.copy"; }

// Whether the file was written without its copy, as by an earlier version of the game. Each write seals the
// password anew, so an intact password that differs from the copy's is no damage.
bool isNewer(engine::KeyStore& keys, const std::string& text, const std::string& copy) {
  const auto passwordIn = [](const std::string& file) { return XSONObject::Parse(file)["password"].str(""); };
  std::string password;
  engine::guarded("account file", [&] { password = passwordIn(text); });
  return password != passwordIn(copy) && opened(keys, password);
}

}  // namespace

bool isAccountId(std::string_view uuid) { return uuid != "keys" && engine::isPlainName(uuid); }

void AccountFiles::moveOldFolders() const {
  for (const char* folder : {"zev", "data"})
    engine::guarded("account folder of an early version", [&] {
      const auto text = files_.read(fileOf(folder));
      if (!text) return;
      const auto uuid = XSONObject::Parse(*text)["uuid"].str();
      if (!isAccountId(uuid)) throw std::runtime_error("its account has no usable id");
      if (!files_.exists(uuid)) files_.move(folder, uuid);
    });
}

std::vector<Account> AccountFiles::all() const {
  std::vector<Account> accounts;
  for (const auto& folder : files_.list())
    if (auto account = read(folder)) accounts.push_back(std::move(*account));
  return accounts;
}

std::optional<Account> AccountFiles::read(std::string_view uuid) const {
  if (!isAccountId(uuid)) return std::nullopt;
  const auto text = files_.read(fileOf(uuid));
  if (!text) return std::nullopt;
  try {
    const auto copy = files_.read(copyOf(uuid));
    auto copied = copy ? unseal(*copy, keys_.key("accounts")) : std::nullopt;
    if (copied && isNewer(keys_, *text, *copied)) copied.reset();
    const auto file = XSONObject::Parse(copied.value_or(*text));
    Account account{.uuid = file["uuid"].str(),
                    .username = file["username"].str(),
                    .password = file["password"].str(),
                    .serverName = file["serverName"].str(""),
                    .newUsername = file["newUsername"].str(""),
                    .newPassword = file["newPassword"].str("")};
    if (account.uuid != uuid) throw std::runtime_error("it belongs to another folder");
    for (auto* password : {&account.password, &account.newPassword})
      *password = unsealed(keys_, *password, account.uuid);
    if (copied != text) engine::guarded("account file", [&] { write(uuid, copied.value_or(*text)); });
    return account;
  } catch (const std::exception& fault) {
    engine::log().error("account " + std::string(uuid) + ": " + fault.what());
    return std::nullopt;
  }
}

void AccountFiles::write(const Account& account) const {
  if (!isAccountId(account.uuid)) throw std::invalid_argument("an account without a usable id has no file");
  auto file = XSONObject::obj({{"uuid", account.uuid},
                               {"username", account.username},
                               {"password", sealed(keys_, account.password)},
                               {"serverName", account.serverName}});
  if (!account.newUsername.empty()) {
    file.SetField("newUsername", account.newUsername);
    file.SetField("newPassword", sealed(keys_, account.newPassword));
  }
  write(account.uuid, file.ToString() + "\n");
}

void AccountFiles::write(std::string_view uuid, std::string_view text) const {
  files_.write(fileOf(uuid), text);
  engine::guarded("copy of the account file",
                  [&] { files_.write(copyOf(uuid), seal(text, keys_.key("accounts"))); });
}

void AccountFiles::remove(std::string_view uuid) const {
  if (read(uuid)) files_.remove(uuid);  // only an account's folder may be deleted
}

}  // namespace game
