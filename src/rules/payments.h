#pragma once

#include <string_view>

#include "data/xson_object.h"
#include "engine/services.h"
#include "game/hubs.h"

namespace game {

// Gems for real money: the package chosen in the shop is paid with a card or through the system's wallet, and
// the server charges it. A payment has an id of its own, so it is charged once, however often it arrives.
// Cards are saved on this machine only, without their security code.
class Payments : public GameModule {
 public:
  Payments();

  XSONObject cards() const;  // those that were saved, by their numbers
  void deleteCard(std::string_view number);

  // Returns false while another payment is in flight. A new card is saved after a successful payment.
  bool payWithCard(const BSONObject& card);
  bool payWithSavedCard(std::string_view number);

  // Pays through the system's wallet, which calls back twice while the player waits.
  void payWithWallet();
  void createAlipaySourceCallback(engine::Answer result);
  void createAlipayTokenCallback(std::string_view tokenID);
  // The same callbacks for a card that was entered in a form of the system.
  void createCardCallback(engine::Answer result);
  void createTokenCallback(std::string_view tokenID);

 private:
  bool send(std::string_view method, std::string_view source, const BSONObject& value, bool isOfCard);
  bool payWith(const BSONObject& card);
  void sourceMade(engine::Answer result);
  void tokenMade(std::string_view method, std::string_view tokenID);
  void qorPurchaseCallback();

  BSONObject newCard_;  // to be saved when the payment in flight succeeds
  bool isFailureShown_ = false;
};

}  // namespace game
