#include "rules/gem_offers.h"

#include <algorithm>
#include <cmath>

#include "data/analysis.h"
#include "data/constants.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/numbers.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "engine/random.h"
#include "net/remote_database_x.h"
#include "rules/resources.h"
#include "rules/sync.h"

namespace game {
namespace {

std::string upper(std::string_view text) {
  std::string result(text);
  std::ranges::transform(result, result.begin(), [](unsigned char c) { return char(std::toupper(c)); });
  return result;
}

}  // namespace

void GemOffers::offer(GemOffer offer) {
  make_ = {};
  offer_ = std::move(offer);
  closeUnwanted();
}

void GemOffers::offer(std::function<GemOffer()> make) {
  offer(make());
  make_ = std::move(make);
}

void GemOffers::frame() {
  if (engine::gameClock().slept() > 0) close();  // the price was made before the sleep
  if (offer_ && make_) offer_ = make_();
  closeUnwanted();
}

void GemOffers::closeUnwanted() {
  if (offer_ && !offer_->isWanted()) offer_.reset();
}

bool GemOffers::isAffordable() const { return offer_ && i->d->db["playerInfo"]["gem"].n() >= offer_->price; }

// Charges the price that the player sees.
bool GemOffers::doGemUsage() {
  closeUnwanted();
  if (!isAffordable()) return false;
  const auto offer = std::move(*std::exchange(offer_, {}));  // closed first: `grant` may open another offer
  if (offer.order) {
    auto order = *offer.order;
    order.entries.emplace_back("playerInfo.gem", -offer.price);
    return i->ledger->order(order) && count(offer);
  }
  const auto key = engine::guid();
  i->resources->incGem(-offer.price);
  i->d->ramSynckeys.SetField(key, i->d->serverTime);
  if (!engine::guarded("what gems buy", offer.grant)) {
    i->resources->incGem(offer.price);
    i->d->ramSynckeys.RemoveField(key);
    return false;
  }
  i->sync->sendAfterHeartbeat([this, key, price = offer.price] {
    i->r->queue("updateGem", BSONObject::obj({{"syncKey", key}, {"gem", price}}));
  });
  i->d->syncLocalDB();
  return count(offer);
}

bool GemOffers::count(const GemOffer& offer) {
  if (offer.event.empty()) return true;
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

int64_t GemOffers::getRefill(std::string_view resType, int64_t percent) const {
  return rounded(float(percent) / 100 * float(i->resources->resourceVacancy(resType)));
}

void GemOffers::gemRequestBuyResource(std::string_view resType, int64_t percent) {
  offer([this, name = std::string(resType), percent]() -> GemOffer {
    const auto amount = getRefill(name, percent);
    return {.event = "gemRefillResource" + name,
            .text = text("RefillConfirm"),
            .price = calcResourceToGem(amount, name),
            .isWanted = [amount] { return amount >= 1; },
            .grant = [this, name, amount] { i->resources->inc(name, amount); }};
  });
}

}  // namespace game
