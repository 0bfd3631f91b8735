#include "data/payment_cards.h"

#include <gtest/gtest.h>

namespace game {

TEST(PaymentCards, AreReadAsPeopleTypeThem) {
  EXPECT_EQ(NormalizeCardNumber(standardTrim("4242-4242/4242 4242"), false), "4242424242424242");
  EXPECT_EQ(NormalizeCardNumber("4242424242424242", true), "4242 4242 4242 4242 ");
  const struct {
    std::string_view number, type, sprite;
  } brands[] = {{"4242", "visa", "visacard"},         {"5018", "master", "mastercard"},
                {"6011", "discover", "discovercard"}, {"3782", "amex", "amexcard"},
                {"2720", "master", "mastercard"},     {"2721", "generic", "bankcard2"},
                {"9999", "generic", "bankcard2"},     {"", "generic", "bankcard2"}};
  for (const auto& [number, type, sprite] : brands) {
    EXPECT_EQ(getCardType(number), type) << number;
    EXPECT_EQ(getCardSprite(getCardType(number)), sprite) << number;
  }
  for (const auto& [typed, month] :
       {std::pair("5", "05"), {"13", "12"}, {"99", "12"}, {"123", "12"}, {"00", "00"}, {"x", ""}, {"", ""}})
    EXPECT_EQ(expireMonthOf(typed), month) << typed;
  for (const auto& [typed, year] : {std::pair("27", "2027"),
                                    {"202789", "2027"},
                                    {"7", "7"},
                                    {"２９", "20２９"},
                                    {"２０２９年", "２０２９"}})
    EXPECT_EQ(expireYearOf(typed), year) << typed;
}

}  // namespace game
