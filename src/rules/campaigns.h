#pragma once

#include <cstdint>

#include "game/hubs.h"

namespace game {

// Campaigns: battles against computer armies of other ages. After some of them the player has to wait for a
// day.
class Campaigns : public GameModule {
 public:
  int64_t getCampaignsADay() const;
  int64_t getAICampaignCountdown() const;  // milliseconds until the next campaign; 0 or less when it is open
  bool isAICampaignAvaiable() const { return getAICampaignCountdown() <= 0; }
  void getCampaignMatch();
  void gemRequestClearCampaignCD();
  void checkAICD();  // each second

 private:
  void generateAIPlayer();
  void endCampaignCooldown();
};

}  // namespace game
