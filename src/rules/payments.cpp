#include "rules/payments.h"

#include "data/database.h"
#include "data/typed_text.h"
#include "engine/device.h"
#include "engine/random.h"
#include "engine/settings.h"
#include "net/remote_database_x.h"
#include "rules/shop.h"
#include "rules/sync.h"
#include "ui/wait.h"

namespace game {

Payments::Payments() { i->r->answers.onSuccess("qorPurchaseCallback", this, &Payments::qorPurchaseCallback); }

XSONObject Payments::cards() const {
  auto info = i->d->db["playerInfo"];
  info.AddField("cards", XSONObject::obj());
  return info["cards"];
}

void Payments::deleteCard(std::string_view number) {
  cards().RemoveField(number);
  i->d->syncLocalDB();
}

bool Payments::payWithCard(const BSONObject& card) {
  if (!payWith(card)) return false;
  newCard_ = card.clone();
  newCard_.RemoveField("cardCVC");
  return true;
}

bool Payments::payWithSavedCard(std::string_view number) {
  const auto card = cards()[number];
  return card.exists() && payWith(card);
}

bool Payments::payWith(const BSONObject& card) { return send("card", "cardData", card.clone(), true); }

bool Payments::send(std::string_view method, std::string_view source, const BSONObject& value,
                    bool isOfCard) {
  if (i->r->isAwaited("qorPurchase")) return false;
  auto request = BSONObject::obj(
      {{"orderID", engine::guid()}, {source, value}, {"method", method}, {"pkg", i->shop->activePkgName()}});
  if (isOfCard) {
    request.SetField("payV2", true);
    request.SetField("currencyCode",
                     engine::settings().text("currencyCodeDebug", engine::device().currencyCode()));
  }
  const auto refused = [this](const BSONObject&) {
    newCard_ = {};
    u->say("verificationFailed", Tone::bad);
  };
  newCard_ = {};
  if (!u->wait->send("qorPurchase", request, refused)) return false;
  u->say("IAPVerifyWait", Tone::good);
  return true;
}

void Payments::qorPurchaseCallback() {
  if (const auto card = std::exchange(newCard_, {}); card.exists())
    cards().SetField(card["cardNumber"].str(), card);
  i->d->syncLocalDB();
  u->say("IAPVerified", Tone::good);
  u->close("qorPayUI");
  i->sync->heartbeat();  // brings the gems
}

void Payments::payWithWallet() {
  constexpr double longest = 600;  // seconds: the player is busy outside the game
  u->wait->begin(longest);
  const auto package = i->d->db["gameSettings"]["shopControl"]["treasure"][i->shop->activePkgName()];
  // The answers may come after the player has left the game, when this module is gone.
  engine::services().purchases->wallet(
      package["prices"]["USD"].n(), "USD",
      [this, alive = alive()](engine::Answer result) {
        if (!alive.expired()) createAlipaySourceCallback(result);
      },
      [this, alive = alive()](engine::Answer result, const std::string& tokenID) {
        if (!alive.expired()) createAlipayTokenCallback(result == engine::Answer::done ? tokenID : "");
      });
}

void Payments::createAlipaySourceCallback(engine::Answer result) { sourceMade(result); }
void Payments::createCardCallback(engine::Answer result) { sourceMade(result); }
void Payments::createAlipayTokenCallback(std::string_view tokenID) { tokenMade("alipay", tokenID); }
void Payments::createTokenCallback(std::string_view tokenID) { tokenMade("card", tokenID); }

void Payments::sourceMade(engine::Answer result) {
  isFailureShown_ = result != engine::Answer::done;
  if (isFailureShown_) u->say("PaymentCreateFail", Tone::bad);
}

void Payments::tokenMade(std::string_view method, std::string_view tokenID) {
  u->wait->stop();
  if (tokenID.empty()) {
    if (!std::exchange(isFailureShown_, false)) u->say("TokenCreateFail", Tone::bad);
  } else {
    send(method, "tokenID", escaped(tokenID), false);
  }
}

}  // namespace game
