#include "texts/resource_texts.h"

#include "data/database.h"
#include "data/lng_manager.h"
#include "data/times.h"
#include "rules/production.h"

namespace game {
namespace {

// Until the printed money is there; 0 when nothing is printed.
int64_t printingLeft(const XSONObject& building, int64_t now) {
  if (building["type"].str() != "Bank" || !building["printing"].b()) return 0;
  return building["harvestTime"].n() - now;
}

}  // namespace

std::string ResourceTexts::getBankPrintTimeLeft(const XSONObject& building) const {
  const auto left = printingLeft(building, i->d->serverTime);
  if (left <= 0) return i->lng->getLocalizedText("AlchemyInactive");
  return i->lng->getLocalizedText("Alchemizing") + " " + getCountdownText(left);
}

float ResourceTexts::getBankPrintProcess(const XSONObject& building) const {
  const auto left = printingLeft(building, i->d->serverTime);
  return left <= 0 ? 1 : 1 - float(left) / float(Production::printSeconds * 1000);
}

}  // namespace game
