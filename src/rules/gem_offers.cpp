#include "rules/gem_offers.h"

#include <algorithm>
#include <cmath>

#include "data/analysis.h"
#include "data/constants.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/numbers.h"
#include "engine/log.h"
#include "engine/random.h"
#include "net/remote_database_x.h"
#include "rules/resources.h"

namespace game {
namespace {

std::string upper(std::string_view text) {
  std::string result(text);
  std::ranges::transform(result, result.begin(), [](unsigned char c) { return char(std::toupper(c)); });
  return result;
}

}  // namespace

void GemOffers::offer(GemOffer offer) {
  if (offer.isWanted())
    offer_ = std::move(offer);
  else
    offer_.reset();
}

void GemOffers::frame() {
  if (offer_ && !offer_->isWanted()) offer_.reset();
}

bool GemOffers::isAffordable() const { return offer_ && i->d->db["playerInfo"]["gem"].n() >= offer_->price; }

bool GemOffers::doGemUsage() {
  frame();
  if (!isAffordable()) return false;
  const auto offer = std::move(*std::exchange(offer_, {}));  // closed first: what it grants may bring another
  if (offer.order) {
    auto order = *offer.order;
    order.entries.emplace_back("playerInfo.gem", -offer.price);
    return i->ledger->order(order) && count(offer);
  }
  const auto key = engine::guid();
  i->resources->incGem(-offer.price);
  i->d->ramSynckeys.SetField(key, i->d->serverTime);
  if (!engine::guarded(offer.event, offer.grant)) {
    i->resources->incGem(offer.price);
    i->d->ramSynckeys.RemoveField(key);
    return false;
  }
  i->r->queue("updateGem", BSONObject::obj({{"syncKey", key}, {"gem", offer.price}}));
  i->d->syncLocalDB();
  return count(offer);
}

bool GemOffers::count(const GemOffer& offer) {
  i->analysis->analysisEvent(offer.event, "", "price", offer.price);
  if (offer.subject) i->analysis->analysisEvent(offer.event, "", *offer.subject, offer.subjectKind);
  return true;
}

int64_t GemOffers::price(int64_t amount, const std::string& exponent, const std::string& times) const {
  const auto& db = i->d->db;
  return std::max<int64_t>(
      1, rounded(std::pow(double(amount), getConstPercent(db, exponent)) * getConstPercent(db, times)));
}

int64_t GemOffers::calcTimeToGem(int64_t milliseconds) const {
  return price(std::max<int64_t>(0, milliseconds / secondMs), "GEM_TIME_EXPONENT", "GEM_TIME__TIMES");
}

int64_t GemOffers::calcResourceToGem(int64_t count, std::string_view resourceType) const {
  const auto curve = "SHOP_RES_" + upper(resourceType);
  return price(count, curve + "_EXPONENT", curve + "_TIMES");
}

void GemOffers::gemRequestBuyResource(std::string_view resType, int64_t resCount) {
  if (resCount < 1) return;
  offer({.event = "gemRefillResource" + std::string(resType),
         .text = text("RefillConfirm"),
         .price = calcResourceToGem(resCount, resType),
         .isWanted = [this, name = std::string(resType)] { return i->resources->resourceVacancy(name) > 0; },
         .grant = [this, resCount, name = std::string(resType)] { i->resources->inc(name, resCount); }});
}

}  // namespace game
