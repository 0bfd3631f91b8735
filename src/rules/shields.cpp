#include "rules/shields.h"

#include "data/database.h"

namespace game {

int64_t Shields::leftOf(std::string_view time) const {
  return std::max<int64_t>(i->d->db["battles"][time].n() - i->d->serverTime, 0);
}

}  // namespace game
