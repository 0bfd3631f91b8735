#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Messages and requests that the game shows by itself: announcements, and requests to share, rate or
// translate the game.
class Prompts : public GameModule {
 public:
  Prompts();

  // Call it each frame in the city: shows an announcement from the server to the players whom it is meant
  // for.
  void checkAnnouncement();

  // Called at the start: tells experienced players once that this is a new version of the game.
  void checkUpgradeNotice();
  std::string upgradeNoticed() const;  // member of `playerInfo` that is set once they know

  // Request to share the game: at most once a day, counted from the choice of a network or a refusal. A
  // successful post is rewarded.
  bool nextShareAvailable();
  void startShare(std::string_view label);  // of the network: FB, FBMsg, Twitter, ...
  void declineToShare();
  bool isSharing() const { return isSharing_; }  // a post is being written outside the game
  void shareCallback() { isSharing_ = false; }   // the post has ended, successful or not
  void shareSuccessCallback();

  // Request to rate the game in the store. Returns the form of the request, 1 to 3; 0 for not now. Players
  // who visit the store are rewarded once, when they come back.
  int isReviewAllowed();
  bool openStoreForReview();  // false when the store can't be opened
  void declineToReview();
  void returned();  // called when the game's window has the focus again

  // Request to help with the translation: made once, in languages that need it, when the player opens the
  // choice of battles. That opens at once when there is nothing to translate.
  bool isTranslationReady() const;
  void getTranslationList();
  const std::vector<std::string>& translationList() const { return translationList_; }  // still to translate
  bool translate(std::string_view words);  // the first key of the list; false for an empty text
  void getTranslationReward();             // once all keys are translated

 private:
  XSONObject playerInfo() const;
  std::string chooseContent(std::string_view platform);
  void getReviewReward();
  void getTranslationListSucceeded(BSONObject answer);

  bool disableShare_;  // the setting of this name, on by default: sharing is not offered
  bool isSharing_ = false, isReviewing_ = false;
  std::vector<std::string> translationList_;
  bool isTranslated_ = false;  // all keys, but the reward has not been paid yet
};

}  // namespace game
