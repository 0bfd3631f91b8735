#include "server/arena.h"

#include "server/world.h"

namespace game::server {
namespace {

constexpr const char* file = "arena.json";

}  // namespace

Arena::Arena(World& world) : places_(world.store.read(file, XSONObject::Type::array)) {
  if (!places_.exists()) places_ = world.store.read("opponents.json")["arena"];  // where older worlds kept it
  if (!places_.exists()) {
    const auto computers = world.opponents.computers();
    places_ = arr(Names(computers.rbegin(), computers.rend()));
  }
  world.store.put(file, places_);
}

int Arena::placeOf(const std::string& id) {
  for (int k = 0; k < size(); ++k)
    if (at(k) == id) return k;
  places_.Add(id);
  return size() - 1;
}

void Arena::put(const std::string& id, int place) {
  places_.Remove(id);
  places_.Add(id);
  for (int k = size() - 1; k > place; --k) places_.Set(k, at(k - 1));
  places_.Set(place, id);
}

void Arena::swap(const std::string& winner, const std::string& loser) {
  const int from = placeOf(winner), to = placeOf(loser);
  if (from < to) return;
  places_.Set(to, winner);
  places_.Set(from, loser);
}

}  // namespace game::server
