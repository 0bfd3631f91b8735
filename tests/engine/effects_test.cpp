#include <gtest/gtest.h>

#include "engine/animation.h"
#include "engine/particles.h"
#include "tests/stage/written.h"

using namespace engine;

namespace {

const Written::Texts lists = {{"animations.xml", R"(<animations>
  <animation name="chest">
    <state name="closed"/>
    <state name="open" even="true"><key at="0"/><key at="1" offset="30 0" opacity="0.5"/></state>
  </animation>
  <animation name="window" again="true">
    <state name="grow"><key at="0" scale="0.5"/><key at="0.2"/></state>
  </animation>
</animations>)"},
                              {"effects.xml", R"(<effects>
  <effect name="sparks" sprite="gem" burst="60" life="0.5 1"/>
  <effect name="rain" sprite="gem" rate="30" seconds="1" life="0.5"/>
  <effect name="smoke" sprite="gem" rate="30" life="0.5"/>
</effects>)"}};

}  // namespace

TEST(Animation, PlaysStatesAsAnOverlay) {
  WrittenStage stage(
      "<image name='chest' sprite='gem' animation='chest' x='7' end='hide(other)'/><panel name='other'/>",
      lists);
  const auto chest = stage.find("chest");
  const auto animation = chest->get<Animation>();
  EXPECT_EQ(animation->state(), "closed");
  stage.step();
  animation->play("open");
  stage.step(15);
  EXPECT_NEAR(chest->overlay().offset.x, 15, 0.01);
  EXPECT_NEAR(chest->overlay().opacity, 0.75, 0.001);
  EXPECT_EQ(chest->place().x, 7);
  animation->play("open");  // is playing already: does not start again
  chest->hide();
  stage.step(30);
  chest->show();
  EXPECT_EQ(animation->state(), "open");
  EXPECT_NEAR(chest->overlay().offset.x, 15, 0.01);
  stage.find("other")->show();
  stage.step(16);
  EXPECT_FALSE(stage.find("other")->isOn());
  EXPECT_EQ(animation->state(), "open");
  EXPECT_EQ(chest->overlay().offset.x, 30);
  animation->restart("open");
  EXPECT_EQ(chest->overlay().offset.x, 0);
  EXPECT_THROW(animation->play("shut"), std::invalid_argument);
}

TEST(Animation, MayStartAgainEachTimeItIsShown) {
  WrittenStage stage("<panel name='window' animation='window'/>", lists);
  const auto window = stage.find("window");
  stage.step(10);
  EXPECT_EQ(window->overlay(), Overlay());
  window->hide();
  window->show();
  EXPECT_EQ(window->overlay().scale.x, 0.5f);
}

TEST(Particles, LiveUntilTheLastIsGone) {
  WrittenStage stage(R"(<panel name='all'>
    <particles name='sparks' hidden='true' effect='sparks' end='remove'/>
    <particles name='rain' hidden='true' effect='rain'><particles name='smoke' hidden='true' effect='smoke'/></particles>
  </panel>)",
                     lists);
  const auto sparks = stage.find("sparks"), rain = stage.find("rain"), smoke = stage.find("smoke");
  EXPECT_FALSE(sparks->get<Particles>()->alive());
  sparks->show();
  EXPECT_TRUE(sparks->get<Particles>()->alive());
  stage.step(14);
  EXPECT_TRUE(sparks->get<Particles>()->alive());
  stage.step(18);
  EXPECT_FALSE(sparks);

  rain->show();
  stage.step(40);
  EXPECT_TRUE(rain->get<Particles>()->alive());
  stage.step(10);
  EXPECT_FALSE(rain->get<Particles>()->alive());
  smoke->show();
  stage.step(100);
  EXPECT_TRUE(rain->get<Particles>()->alive());
}
