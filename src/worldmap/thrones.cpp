#include "worldmap/thrones.h"

#include "data/database.h"
#include "net/remote_database_x.h"
#include "ui/wait.h"
#include "worldmap/battlefields.h"

namespace game {

Thrones::Thrones() {
  auto& answers = i->r->answers;
  answers.onSuccess("rtsGetThroneDataCallback", this, &Thrones::rtsGetThroneDataCallback);
  answers.onSuccess("rtsSetThronePositionCallback", this, &Thrones::rtsSetThronePositionCallback);
}

std::string Thrones::activeKey() const {
  const auto battlefield = i->battlefields->active();
  if (!battlefield.exists()) return "";
  const auto type = battlefield["ctl"]["arenaType"].str();
  return type == "World" ? type : type == "Nation" ? battlefield["ctl"]["nationAB"].str() : "";
}

void Thrones::askFor(const std::string& key) {
  if (!key.empty())
    i->r->queue("rtsGetThroneData",
                BSONObject::obj({{"throneKey", key}, {"uaid", i->battlefields->activeUAID()}}), quietly);
}

void Thrones::rtsGetThroneDataCallback(BSONObject answer) {
  thrones_.SetField(answer["throne"]["throneKey"].str(), answer["throne"].clone());
}

bool Thrones::isKing(std::string_view key) const {
  const auto throne = this->throne(key);
  const auto king = throne.exists() ? throne["positions"]["king"] : XSONObject();
  return king.exists() && king["uuid"].str("") == i->d->uuid;
}

void Thrones::appoint(const std::string& uuid) {
  const auto wish = BSONObject::obj(
      {{"throneKey", chosen.throne}, {"positionToSet", chosen.position}, {"candidateUUID", uuid}});
  const auto refused = [this, key = chosen.throne](const BSONObject& answer) {
    i->r->answers.refusal(answer);
    askFor(key);  // somebody else may be king by now
  };
  if (u->wait->send("rtsSetThronePosition", wish, refused))
    appointed_ = {chosen.throne, chosen.position, uuid};
}

void Thrones::rtsSetThronePositionCallback() {
  const auto throne = thrones_[appointed_.throne];
  for (const auto& [unused, record] : throne["candidates"])
    if (record["uuid"].str() == appointed_.uuid)
      throne["positions"].SetField(appointed_.position, record.clone());
}

}  // namespace game
