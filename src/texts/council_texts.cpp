#include "texts/council_texts.h"

#include "data/database.h"
#include "data/lng_manager.h"
#include "data/times.h"

namespace game {

std::string CouncilTexts::getCouncilElectionCountdown() const {
  return getReadableCountdownText(*i->lng, i->d->db["councils"]["nextElection"].n() - i->d->serverTime);
}

}  // namespace game
