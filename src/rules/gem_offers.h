#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "game/hubs.h"
#include "rules/ledger.h"

namespace game {

// Something that gems can finish, clear or buy now. The module to which the thing belongs writes the record.
// It may stand before the player for long, so it knows ids, never handles.
struct GemOffer {
  std::string event = {};  // the name under which analysts count its price; without one, `grant` tells them
  std::string text;        // what the player is asked
  int64_t price;

  // There still is something to finish or to buy. When that ends, the offer closes by itself and costs
  // nothing.
  std::function<bool()> isWanted;
  // Gives what was paid for, and marks it for the server. All is saved together with the gems.
  std::function<void()> grant = {};
  // In place of that: the server gives it. The gems go with the command, and come back when it refuses.
  std::optional<Order> order = {};

  // Counted by the analysts, too: which building, which chest. Empty where there is only one.
  std::optional<std::string> subject = {};
  int64_t subjectKind = 1;
};

// What gems can do in place of waiting or gathering: one offer at a time stands over all screens, until the
// player takes it, leaves it, or its subject has ended.
//
//   i->gemOffers->offer({.event = "gemFinishBuilding",
//                        .text = text("GemRequestBuilding"),
//                        .price = i->gemOffers->calcTimeToGem(until - i->d->serverTime),
//                        .isWanted = [=, this] { return isUpgrading(id); },
//                        .grant = [=, this] { finishUpgrade(id); },
//                        .subject = id});
class GemOffers : public GameModule {
 public:
  void offer(GemOffer offer);                  // in place of another; one that nobody wants does not appear
  void offer(std::function<GemOffer()> make);  // the same, and it is made anew each frame

  const GemOffer* shown() const { return offer_ ? &*offer_ : nullptr; }
  bool isAffordable() const;
  bool doGemUsage();  // false, and nothing is paid, with too few gems or when the subject has ended
  void close() { offer_.reset(); }
  void frame();

  // Prices: of a time in milliseconds, and of an amount of a resource. At least 1.
  int64_t calcTimeToGem(int64_t milliseconds) const;
  int64_t calcResourceToGem(int64_t count, std::string_view resourceType) const;

  // So many percent of the room that is left in a store; below 1 when it is full. While the question stands,
  // amount and price follow the store.
  int64_t getRefill(std::string_view resType, int64_t percent) const;
  void gemRequestBuyResource(std::string_view resType, int64_t percent);

 private:
  void closeUnwanted();
  bool count(const GemOffer& offer);  // for the analysts; true
  int64_t price(int64_t amount, const std::string& exponent, const std::string& times) const;

  std::optional<GemOffer> offer_;
  std::function<GemOffer()> make_;
};

}  // namespace game
