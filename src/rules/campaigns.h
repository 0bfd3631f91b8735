#pragma once

#include <cstdint>

#include "game/hubs.h"

namespace game {

// Battles against an army of another age: some a day, and then a day of rest.
class Campaigns : public GameModule {
 public:
  int64_t getCampaignsADay() const;
  int64_t getAICampaignCountdown() const;  // milliseconds; not above 0 while there is no rest
  bool isAICampaignAvaiable() const { return getAICampaignCountdown() <= 0; }
  void getCampaignMatch();
  void gemRequestClearCampaignCD();
  void checkAICD();  // each second

 private:
  void generateAIPlayer();
  void endCampaignRest();
};

}  // namespace game
