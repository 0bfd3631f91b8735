#include "ui/amount_chooser.h"

#include <gtest/gtest.h>

#include "engine/input_field.h"
#include "engine/inside/input.h"
#include "engine/slider.h"
#include "engine/text.h"
#include "tests/ui/hub.h"
#include "ui/amount.h"

namespace game {
namespace {

struct AmountChooserTest : testing::Test {
  HubStage stage{R"(<layer><row name="count" component="AmountChooser">
      <slider name="slider" width="100" change="takeSlider"/>
      <input name="number" width="80" edited="takeNumber"/>
      <row name="price" component="Amount"><image name="icon"/><text name="number"/></row></row></layer>)"};
  const Ref<AmountChooser> count = stage.find("count")->get<AmountChooser>();
};

TEST_F(AmountChooserTest, TheSliderGoesOverTheFreePopulation) {
  const struct {
    int64_t free, unit;
    double slider;
    int64_t amount;
  } cases[] = {{25, 4, 1, 6}, {5, 1, 0.5, 2}, {7, 1, 0.5, 4}, {10, 0, 1, 0}, {-3, 1, 1, 0}};
  for (const auto& [free, unit, slider, amount] : cases) {
    count->setRoom(free, unit);
    count->reset();
    count->slider->moveTo(slider);
    EXPECT_EQ(count->amount(), amount) << free << " " << unit;
    EXPECT_EQ(count->number->text(), std::to_string(amount));
  }
}

TEST_F(AmountChooserTest, ATypedNumberIsLimitedToWhatFits) {
  count->setRoom(25, 4);
  const struct {
    const char *typed, *shown;
    int64_t amount;
  } cases[] = {{"3", "3", 3},  {"many", "many", 3}, {"7", "6", 6}, {"99999999999999999999", "6", 6},
               {"-2", "0", 0}, {"5", "5", 5},       {"", "0", 0}};
  for (const auto& [typed, shown, amount] : cases) {
    count->number->type(typed);
    EXPECT_EQ(count->number->text(), shown) << typed;
    EXPECT_EQ(count->amount(), amount) << typed;
    EXPECT_NEAR(count->slider->value(), double(amount) * 4 / 25, 1e-6) << typed;
  }
}

TEST_F(AmountChooserTest, WhatIsBeingTypedCountsBeforeTheFieldIsLeft) {
  count->setRoom(25, 4);
  count->setPrice(10);
  engine::input().edit(count->number);
  for (const auto& [typed, amount] : {std::pair{"3", 3}, {"0", 6}}) {
    engine::input().typed(typed);
    stage.step();
    EXPECT_EQ(count->amount(), amount);
    EXPECT_EQ(count->price->number->text(), std::to_string(10 * amount));
  }
  EXPECT_EQ(count->number->text(), "30");
  engine::input().edit(nullptr);
  EXPECT_EQ(count->number->text(), "6");
}

TEST_F(AmountChooserTest, ANumberBeingTypedIsNotOverwritten) {
  count->setMost(1000);
  engine::input().edit(count->number);
  engine::input().typed("1200");
  stage.step();
  count->setMost(900);  // a battle took some
  count->takeSlider();  // as the screen for training spies does when their maximum changes
  EXPECT_EQ(count->amount(), 900);
  stage.step();
  EXPECT_EQ(count->number->text(), "1200");
  engine::input().edit(nullptr);
  EXPECT_EQ(count->number->text(), "900");
}

TEST_F(AmountChooserTest, ANumberTooLongForTheFieldStillCounts) {
  count->grouped = true;
  count->number->setLimit(11);
  count->setMost(2'000'000'000);
  count->slider->moveTo(1);
  stage.step();
  EXPECT_EQ(count->amount(), 2'000'000'000);
}

TEST_F(AmountChooserTest, WithAnOpenEndAmountsAreRoundedToTheNearest) {
  count->setRoom(1000, 3);
  for (const bool openEnd : {false, true}) {
    count->openEnd = openEnd;
    count->slider->moveTo(0.25);
    count->slider->moveTo(0.5);
    EXPECT_EQ(count->amount(), openEnd ? 167 : 166);
  }
}

TEST_F(AmountChooserTest, AGroupedNumberIsReadAsItStands) {
  count->grouped = true;
  count->setMost(9'000'000);
  for (const char* typed : {"1234567", "1,234,567"}) {
    count->number->type(typed);
    EXPECT_EQ(count->number->text(), "1,234,567");
    EXPECT_EQ(count->amount(), 1'234'567);
  }
}

TEST_F(AmountChooserTest, AnotherThingBeginsAtZero) {
  count->setThing("iron");
  count->setMost(10);
  count->number->type("8");
  count->setThing("iron");
  EXPECT_EQ(count->amount(), 8);
  count->setMost(4);  // half of it was used elsewhere
  EXPECT_EQ(count->amount(), 4);
  EXPECT_EQ(count->slider->value(), 1);
  count->setThing("wood");
  EXPECT_EQ(count->amount(), 0);
  EXPECT_EQ(count->slider->value(), 0);
}

}  // namespace
}  // namespace game
