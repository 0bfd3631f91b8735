#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// What the game tells the player, or asks of him, by itself: news of its makers, and favours of those who
// know it well.
class Prompts : public GameModule {
 public:
  Prompts();

  // Each frame while the city is on show: news of the game's makers, for those whom they want to reach.
  void checkAnnouncement();

  // At the start: that this is a new version of the game, for those who know it well.
  void checkUpgradeNotice();
  std::string upgradeNoticed() const;  // the member of `playerInfo` that says so

  // To tell others about the game: once a day at most. A post that the network took is paid; the wait begins
  // with the choice of a network.
  bool nextShareAvailable();
  void startShare(std::string_view label);  // of the network: FB, FBMsg, Twitter, ...
  void declineToShare();
  bool isSharing() const { return isSharing_; }  // a post is being written outside the game
  void shareCallback() { isSharing_ = false; }   // whatever became of it
  void shareSuccessCallback();

  // To judge it in the store: how the player is asked there, 1 to 3; 0 for not now. Who went there is paid
  // once, when he comes back.
  int isReviewAllowed();
  bool openStoreForReview();  // false when there is no way to it
  void declineToReview();
  void returned();  // the player looks at the game again

  // To help with its translation: once, in languages that need it, on the way into battle. That opens at once
  // when there is nothing to translate.
  bool isTranslationReady() const;
  void getTranslationList();
  const std::vector<std::string>& translationList() const { return translationList_; }  // keys that are left
  bool translate(std::string_view words);  // the first of them; false without words
  void getTranslationReward();             // after the last

 private:
  XSONObject playerInfo() const;
  std::string chooseContent(std::string_view platform);
  void getReviewReward();
  void getTranslationListSucceeded(BSONObject answer);

  bool disableShare_;  // no share service stands behind this build
  bool isSharing_ = false, isReviewing_ = false;
  std::vector<std::string> translationList_;
  bool isTranslated_ = false;  // to the end, and not paid yet
};

}  // namespace game
