#include "running/prompts.h"

#include <algorithm>

#include "data/analysis.h"
#include "data/constants.h"
#include "data/database.h"
#include "data/debug_log.h"
#include "data/durations.h"
#include "data/keep_last.h"
#include "data/lng_manager.h"
#include "data/name_lists.h"
#include "data/numbers.h"
#include "data/typed_text.h"
#include "engine/device.h"
#include "engine/services.h"
#include "engine/settings.h"
#include "net/remote_database_x.h"
#include "rules/chests.h"
#include "rules/guide.h"
#include "rules/resources.h"
#include "rules/rewards.h"
#include "rules/sync.h"
#include "rules/vip.h"
#include "ui/popups.h"
#include "ui/view.h"
#include "ui/wait.h"

namespace game {
namespace {

constexpr int64_t betweenShares = gameDayMs, betweenReviews = 18 * hourMs;
constexpr int mostDeclined = 3;     // after one more refusal the player is never asked again
constexpr int postedPictures = 10;  // how many of them are remembered

// The guide's notices that a player has to finish before certain messages and requests.
constexpr std::string_view farewell = "n24", firstScroll = "n31", endOfScrollLesson = "n33b";

struct Network {
  std::string_view label, platform;
};
constexpr Network networks[] = {{"FB", "Facebook"},     {"FBMsg", ""},
                                {"Twitter", "Twitter"}, {"SinaWeibo", "SinaWeibo"},
                                {"WeChat", "WeChat"},   {"WeChatMoments", "WeChatMoments"},
                                {"QQ", "QQ"},           {"QZone", "QZone"}};

bool contains(const BSONObject& list, std::string_view name) {
  for (const auto& [unused, entry] : list)
    if (entry.str() == name) return true;
  return false;
}

// Without a list, the announcement is for everybody.
bool isFor(const BSONObject& list, std::string_view name) { return !list.exists() || contains(list, name); }

}  // namespace

Prompts::Prompts() : disableShare_(engine::settings().number("disableShare", 1) != 0) {
  i->r->answers.onSuccess("getTranslationListSucceeded", this, &Prompts::getTranslationListSucceeded);
}

XSONObject Prompts::playerInfo() const { return i->d->db["playerInfo"]; }

void Prompts::checkAnnouncement() {
  if (!i->guide->isIntroOver() || u->view->isMap()) return;
  auto playerInfo = i->d->db["playerInfo"];
  playerInfo.AddField("announcementVersion", 0);
  if (playerInfo["announcementVersion"].n() == i->r->announcementVersion ||
      i->r->announcementValid < i->d->serverTime)
    return;
  const auto& record = i->r->announcement;
  playerInfo.SetField("announcementVersion", i->r->announcementVersion);
  if (!i->r->announcementMsg.empty() && isFor(record["clientLngs"], i->lng->lngName()) &&
      isFor(record["clientVersions"], i->r->settings.clientVersion) && isFor(record["system"], "Android"))
    u->popups->popInfo(unescaped(i->r->announcementMsg));
}

std::string Prompts::upgradeNoticed() const { return i->r->settings.clientVersion + "UpgradeNoticed"; }

void Prompts::checkUpgradeNotice() {
  constexpr std::string_view noticeLanguages[] = {"CN", "EN", "TW"};
  const auto noticed = upgradeNoticed();
  auto playerInfo = i->d->db["playerInfo"];
  if (std::ranges::find(noticeLanguages, i->lng->lngName()) == std::end(noticeLanguages) ||
      !i->guide->isFinished(endOfScrollLesson) || playerInfo[noticed].b(false))
    return;
  playerInfo.SetField(noticed, true);
  u->popups->popInfo(text("UpgradeNotice", {i->r->settings.clientVersion}));
}

bool Prompts::nextShareAvailable() {
  if (disableShare_) return false;
  const auto offer = i->d->db["gameSettings"]["shareContent"];
  const auto now = i->d->serverTime;
  const bool isOffered = offer.exists() && offer["validUntil"].n() >= now &&
                         offer.HasField(i->lng->lngName()) && i->r->globalStatus();
  const bool isDue =
      xDebug::allowDebug || (now >= playerInfo()["nextShareNotice"].n() && i->guide->isFinished(firstScroll));
  if (!isOffered || !isDue) return false;
  i->analysis->analysisEvent("ShareNotified", "", "", 1);
  return true;
}

void Prompts::declineToShare() {
  i->analysis->analysisEvent("ShareProcess", "Decline", "", 1);
  playerInfo().SetField("nextShareNotice", i->d->serverTime + betweenShares);
}

void Prompts::startShare(std::string_view label) {
  const auto* network = std::ranges::find(networks, label, &Network::label);
  if (network == std::end(networks))
    throw std::invalid_argument("no network is called " + std::string(label));
  i->analysis->analysisEvent("ShareProcess", "ShowEditor", label, 1);
  const auto content = chooseContent(network->platform);
  playerInfo().SetField("nextShareNotice", i->d->serverTime + betweenShares);
  isSharing_ = true;
  engine::device().setOrientation(engine::Orientation::portrait);
  // By the time of the answer another player, or nobody, may be logged in.
  engine::services().sharing->share(network->platform, content, [uuid = i->d->uuid](engine::Answer answer) {
    const auto* game = hubs().i;
    if (!game || !game->prompts.made() || game->d->uuid != uuid) return;
    game->prompts->shareCallback();
    if (answer == engine::Answer::done) game->prompts->shareSuccessCallback();
  });
}

// Facebook shows the same picture only once, so a later post with it has text alone.
std::string Prompts::chooseContent(std::string_view platform) {
  // This edition of the game, for Apple's devices, shares posts of its own.
  const bool isPym = engine::settings().text("activeAppleInternalID") == "iosPym";
  auto content =
      i->d->db["gameSettings"][isPym ? "shareContentPym" : "shareContent"][i->lng->lngName()].clone();
  if (platform != "Facebook" || content["contentType"].str("") != "Image") return content.ToString();
  const auto url = content["imgUrl"].str("");
  auto posted = playerInfo()["fbImageCache"];
  if (contains(posted, url)) {
    content.SetField("contentType", "Text");
    content.SetField("imgUrl", "");
  } else if (!url.empty()) {
    posted.Add(url);
    keepLast(posted, postedPictures);
  }
  return content.ToString();
}

void Prompts::shareSuccessCallback() {
  const auto gem = i->d->db["gameSettings"]["shareContent"]["gem"].n();
  i->resources->incGem(gem);
  u->say("ShareRewardNotice", {std::to_string(gem)}, Tone::good, 0.5);
  i->vip->incVIPPoints(1);
  i->chests->addChest("shareChest");
  i->analysis->analysisEvent("ShareSuccess", "", "", 1);
}

int Prompts::isReviewAllowed() {
  const auto info = playerInfo();
  const auto build = getEdition(i->d->db["gameSettings"], i->r->settings.activeGoogleInternalID);
  const auto next = info["storeReviewNextNotice"], declined = info["storeReviewDeclined"];
  const bool isDue =
      xDebug::allowDebug || (next.exists() && i->d->serverTime >= next.n() &&
                             i->guide->isFinished(farewell) && i->guide->isFinished(endOfScrollLesson));
  const bool isWilling = declined.exists() && declined.n() <= mostDeclined && !info["storeReviewed"].b(false);
  if (!isDue || !isWilling || !i->r->globalStatus() || !build.exists() || !build.HasField("versions") ||
      !contains(build["versions"], i->r->settings.clientVersion))
    return 0;
  const auto mode = int(build["mode"].n(0));
  i->analysis->analysisEvent("ReviewNotified", "", "", mode);
  return mode;
}

bool Prompts::openStoreForReview() {
  for (const char* event : {"ReviewRedirectStore", "ReviewRedirectGooglePlay"})
    i->analysis->analysisEvent(event, "", "", 1);
  return isReviewing_ = engine::services().browser->openStore(i->r->settings.activeGoogleID);
}

void Prompts::returned() {
  if (std::exchange(isReviewing_, false) && i->phase == Phase::playing) getReviewReward();
}

// The content of a VIP chest, whose first prizes are replaced by gems and sceptres.
void Prompts::getReviewReward() {
  i->analysis->analysisEvent("ReviewRewarded", "", "", 1);
  const auto settings = i->d->db["gameSettings"];
  auto prizes = i->rewards->getKingAdvantageItem(Rewards::getBoxLevel(true));
  const auto gem = settings["reviewGem"].n();
  Prizes first{{RewardKind::gem, gem}};
  for (const auto& quality : qualities)
    first.push_back({RewardKind::sceptre, settings["reviewSceptre" + quality].n(), "sceptre", quality});
  prizes.resize(std::max(prizes.size(), first.size()), {});
  std::ranges::copy(first, prizes.begin());
  playerInfo().SetField("storeReviewed", true);
  playerInfo().SetField("reviewRewarded", true);
  i->rewards->claimRewards(prizes);
  i->sync->setKingData();
  u->say("ReviewRewardNotice", {std::to_string(gem)}, Tone::good);
}

void Prompts::declineToReview() {
  i->analysis->analysisEvent("ReviewDeclined", "", "DamnIt", 1);
  playerInfo()["storeReviewDeclined"].IncNumber(1);
  playerInfo().SetField("storeReviewNextNotice", i->d->serverTime + betweenReviews);
}

bool Prompts::isTranslationReady() const {
  constexpr std::string_view wanted[] = {"JP", "DE", "FR", "ES", "RU", "AR"};
  return i->guide->isFinished(firstScroll) && !playerInfo()["translationHelped"].b(false) &&
         std::ranges::find(wanted, i->lng->lngName()) != std::end(wanted);
}

// The player is asked only once, whatever comes of it.
void Prompts::getTranslationList() {
  playerInfo().SetField("translationHelped", true);
  i->d->syncLocalDB();
  u->wait->send("getTranslationList");
}

void Prompts::getTranslationListSucceeded(BSONObject answer) {
  const auto keys = answer["keyList"];
  if (!keys.IsArray()) return;
  translationList_.clear();
  for (const auto& [unused, key] : keys)
    if (hasText(key.str(""))) translationList_.push_back(key.str());
  isTranslated_ = false;
  u->open(translationList_.empty() ? "battleEntranceUI" : "translationUI");
}

bool Prompts::translate(std::string_view typed) {
  const auto words = censorInput(typed);
  if (words.empty() || translationList_.empty()) return false;
  i->r->queue("uploadTranslation", BSONObject::obj({{"key", translationList_.front()}, {"value", words}}));
  translationList_.erase(translationList_.begin());
  isTranslated_ = translationList_.empty();
  return true;
}

void Prompts::getTranslationReward() {
  constexpr int64_t exp = 100, timeSand = 1000;
  const auto gem = i->d->db["gameSettings"]["translationGem"].n();
  if (!std::exchange(isTranslated_, false)) return;
  i->resources->incExp(exp);
  i->resources->award("timeSand", timeSand);
  i->resources->incGem(gem);
  i->d->syncLocalDB();
  i->analysis->analysisEvent("gemFromTranslation", "", "", gem);
  u->say("TranslationReward", {getNumberText(exp), getNumberText(timeSand), getNumberText(gem)}, Tone::good);
}

}  // namespace game
