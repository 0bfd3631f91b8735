#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "game/hubs.h"
#include "rules/ledger.h"

namespace game {

// Something that gems can finish, clear or buy now. The module that it belongs to fills this record. An offer
// may stay open for long, so its functions capture ids, never handles into the player's tree.
struct GemOffer {
  std::string event = {};  // analytics event that counts the price; without one, `grant` sends its own
  std::string text;        // the question to the player
  int64_t price;

  // Whether there still is something to finish or to buy. When it returns false, the offer closes by itself
  // and costs nothing.
  std::function<bool()> isWanted;
  // Gives what was paid for, and marks it for the server. All is saved together with the gems.
  std::function<void()> grant = {};
  // Used in place of `grant` when the server gives the thing. The gems are paid with the command, and
  // refunded when the server refuses.
  std::optional<Order> order = {};

  // For analytics: which building or chest; empty where there is only one. Without a value nothing is sent.
  std::optional<std::string> subject = {};
  int64_t subjectKind = 1;
};

// Offers to pay gems in place of waiting or gathering. One offer at a time is shown over all screens, until
// the player accepts or closes it, or there is nothing left to buy.
//
//   i->gemOffers->offer({.event = "gemFinishBuilding",
//                        .text = text("GemRequestBuilding"),
//                        .price = i->gemOffers->calcTimeToGem(until - i->d->serverTime),
//                        .isWanted = [=, this] { return isUpgrading(id); },
//                        .grant = [=, this] { finishUpgrade(id); },
//                        .subject = id});
class GemOffers : public GameModule {
 public:
  void offer(GemOffer offer);                  // replaces the current one; not shown when not wanted
  void offer(std::function<GemOffer()> make);  // the same, but made anew each frame

  const GemOffer* shown() const { return offer_ ? &*offer_ : nullptr; }
  bool isAffordable() const;
  bool doGemUsage();  // pays; false, without any change, with too few gems or when not wanted
  void close() { offer_.reset(); }
  void frame();

  // Prices: of a time in milliseconds, and of an amount of a resource. At least 1.
  int64_t calcTimeToGem(int64_t milliseconds) const;
  int64_t calcResourceToGem(int64_t count, std::string_view resourceType) const;

  // The amount that fills so many percent of the free room in a store; below 1 when it is full. While an
  // offer for it is open, its amount and price follow the store.
  int64_t getRefill(std::string_view resType, int64_t percent) const;
  void gemRequestBuyResource(std::string_view resType, int64_t percent);

 private:
  void closeUnwanted();
  bool count(const GemOffer& offer);  // for analytics; always true
  int64_t price(int64_t amount, const std::string& exponent, const std::string& times) const;

  std::optional<GemOffer> offer_;
  std::function<GemOffer()> make_;
};

}  // namespace game
