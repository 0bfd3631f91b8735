#include "data/constants.h"
#include "data/database.h"
#include "data/file_io.h"
#include "data/payment_cards.h"
#include "data/typed_text.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/input_field.h"
#include "engine/markup.h"
#include "engine/services.h"
#include "engine/text.h"
#include "net/remote_database_x.h"
#include "rules/payments.h"
#include "rules/shop.h"
#include "texts/shop_texts.h"
#include "ui/rows.h"

namespace game {
namespace {

std::string lastFour(const std::string& number) { return number.substr(number.size() - 4); }

struct SavedCard {
  XSONObject card;
  std::string price;  // of what is being bought
};

// A saved card. Its button pays at once, and so shows the price.
class CtlQorPayCardPreview : public GameComponent {
 public:
  SCENE(Image, icon);
  SCENE(Text, numberPreview, price);
  ACTIONS(useCard, deleteCard);

  void fill(const SavedCard& saved) {
    number_ = saved.card["cardNumber"].str();
    icon->setSprite(getCardSprite(getCardType(number_)));
    numberPreview->setText("**** " + saved.card["last4"].str());
    price->setText(saved.price);
  }
  void useCard() { i->payments->payWithSavedCard(number_); }
  void deleteCard() { i->payments->deleteCard(number_); }

 private:
  std::string number_;
};
COMPONENT(CtlQorPayCardPreview);

struct Country {
  std::string name, code;
};

// A country to choose.
class CtlQorCountryChoose : public engine::Component {
 public:
  SCENE(Text, countryTitle);
  ACTIONS(choose);

  void fill(const Country& country) {
    name_ = country.name;
    countryTitle->setText(country.name + "(" + country.code + ")");
  }
  void choose() { object().call("selectCountry", name_); }

 private:
  std::string name_;
};
COMPONENT(CtlQorCountryChoose);

// The form for a new card, the saved ones beside it, and the other ways to pay.
class CtlQorPaymentUI : public GameComponent {
 public:
  SCENE(Object, cardList, countryListUI, countryList, webPayUI);
  SCENE(Image, cardIcon);
  SCENE(InputField, cardNumber, expireMonth, expireYear, cardCVC, holderName, addrLine1, addrLine2, cardCity,
        cardState, zipCode);
  SCENE(Text, country, price, webUser, webPwd, webURL);
  ACTIONS(tryPay, directAlipay, endCardNumberInput, endMonthInput, endYearInput, endInput, showCountryList,
          selectCountry, openURLInBrowser, showPassword, hidePassword);

  void shown() override;
  void eachFrame() override;

  void tryPay();
  void directAlipay() { i->payments->payWithWallet(); }

  void endCardNumberInput();
  void endMonthInput();
  void endYearInput();
  void endInput();  // after editing any field: fields that are filled now are no longer red

  void showCountryList();
  void selectCountry(std::string_view name);

  void openURLInBrowser() { engine::services().browser->open(shopWebURL()); }
  void showPassword() { showPassword(i->d->db["playerInfo"]["qorPwd"].str("")); }
  void hidePassword() { showPassword("********"); }

 private:
  struct Field {
    std::string_view member;
    Ref<InputField> input;
    bool isNeeded;
    std::string typed() const { return censorInput(input->text()); }
  };
  std::vector<Field> fields() const {
    return {
        {"expireMonth", expireMonth, true}, {"expireYear", expireYear, true}, {"cardCVC", cardCVC, true},
        {"holderName", holderName, true},   {"addrLine1", addrLine1, false},  {"addrLine2", addrLine2, false},
        {"cardCity", cardCity, false},      {"cardState", cardState, false},  {"zipCode", zipCode, false}};
  }
  static void mark(InputField& input, bool isMissing);
  bool isWebPayAllowed() const;
  std::string shopWebURL() const { return i->d->db["gameSettings"]["shopControl"]["webPay"].str(""); }
  void showPassword(std::string_view password) {
    webPwd->setText(text("PwdTitle") + " : " + engine::literal(password));
  }

  std::string cardCountry_;
  std::vector<Country> countries_;
};
COMPONENT(CtlQorPaymentUI);

void CtlQorPaymentUI::shown() {
  countryListUI->hide();
  webUser->setText(text("LoginUser") + " : " + engine::literal(i->d->username));
  webURL->setText(shopWebURL());
  hidePassword();
}

void CtlQorPaymentUI::eachFrame() {
  const auto& package = i->shop->activePkgName();
  const auto amount = package.empty() ? "" : u->shopTexts->getPrice(i->shop->vipTreasure(package));
  std::vector<SavedCard> cards;
  for (const auto& [number, card] : i->payments->cards()) cards.push_back({card, amount});
  showRows<CtlQorPayCardPreview>(cardList, "SavedCard", cards);
  country->setText(cardCountry_.empty() ? text("Select") : cardCountry_);
  price->setText(amount.empty() ? text("Pay") : text("PayPrice", {amount}));
  webPayUI->show(isWebPayAllowed());
  if (countryListUI->isOn() && countryList->below().size() < countries_.size())
    showRows<CtlQorCountryChoose>(countryList, "CountryChoice", countries_);
}

bool CtlQorPaymentUI::isWebPayAllowed() const {
  const auto build = getEdition(i->d->db["gameSettings"], i->r->settings.activeGoogleInternalID);
  return i->d->db["playerInfo"].HasField("qorPwd") && !shopWebURL().empty() && build.exists() &&
         build["allowWebPay"].b(false);
}

void CtlQorPaymentUI::mark(InputField& input, bool isMissing) {
  input.setColour(engine::colourNamed(isMissing ? "missing" : "ink"));
  input.setHintColour(engine::colourNamed(isMissing ? "missing" : "hint"));
}

void CtlQorPaymentUI::endInput() {
  if (!cardNumber->text().empty()) mark(*cardNumber, false);
  for (const auto& field : fields())
    if (!field.typed().empty()) mark(*field.input, false);
}

void CtlQorPaymentUI::endCardNumberInput() {
  const auto typed = standardTrim(cardNumber->text());
  cardNumber->setText(NormalizeCardNumber(typed, true));
  cardIcon->setSprite(getCardSprite(getCardType(NormalizeCardNumber(typed, false))));
  endInput();
}

void CtlQorPaymentUI::endMonthInput() {
  expireMonth->setText(expireMonthOf(expireMonth->text()));
  endInput();
}

void CtlQorPaymentUI::endYearInput() {
  expireYear->setText(expireYearOf(expireYear->text()));
  endInput();
}

void CtlQorPaymentUI::tryPay() {
  const auto number = NormalizeCardNumber(cardNumber->text(), false);
  mark(*cardNumber, number.empty());
  bool isWhole = number.size() >= 4;
  for (const auto& field : fields())
    if (field.isNeeded) {
      const bool isMissing = field.typed().empty();
      mark(*field.input, isMissing);
      isWhole &= !isMissing;
    }
  if (!isWhole) return;

  auto card = BSONObject::obj({{"cardNumber", number}, {"last4", lastFour(number)}});
  for (const auto& field : fields())
    if (const auto value = field.typed(); !value.empty()) card.SetField(field.member, value);
  if (!cardCountry_.empty()) card.SetField("cardCountry", cardCountry_);
  if (i->payments->payWithCard(card)) cardCVC->setText("");
}

// The countries are loaded only once.
void CtlQorPaymentUI::showCountryList() {
  countryListUI->show();
  if (!countries_.empty()) return;
  for (const auto& [none, country] : getBSONFromFile("countryDB"))
    countries_.push_back({country["name"].str(), country["code"].str()});
}

void CtlQorPaymentUI::selectCountry(std::string_view name) {
  cardCountry_ = name;
  countryListUI->hide();
}

}  // namespace
}  // namespace game
