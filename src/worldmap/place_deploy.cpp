#include "data/database.h"
#include "data/lng_manager.h"
#include "data/times.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "ui/rows.h"
#include "ui/text_bar.h"
#include "worldmap/battlefields.h"
#include "worldmap/map_texts.h"
#include "worldmap/march_row.h"

namespace game {
namespace {

constexpr std::string_view ordinary = "normal";  // the channel that is always open

// A march channel to the chosen place. Presidents keep some open for their brotherhood.
class RTSMarchChannel : public GameComponent {
 public:
  SCENE(Image, vipIcon);
  SCENE(Text, channelOwner, channelSlotNr);
  SCENE(Object, channelDesc);
  SCENE(TextBar, channelLine);
  ACTIONS(openDeployUI);
  std::string id;

  void fill(const XSONObject& channel);
  void openDeployUI();
};
COMPONENT(RTSMarchChannel);

void RTSMarchChannel::fill(const XSONObject& channel) {
  const bool isOrdinary = id == ordinary;
  vipIcon->show(!isOrdinary);
  channelDesc->show(isOrdinary);
  channelOwner->setText(isOrdinary ? text("NormalChannel")
                                   : text("Creator", {engine::literal(channel["ownerName"].str())}));
  if (isOrdinary) {
    channelLine->set(1, text("Unlimited"));
    return channelSlotNr->setText(text("Unlimited"));
  }
  const auto lasts = channel["duration"].n(), passed = i->d->serverTime - channel["startTime"].n();
  channelLine->set(double(passed) / double(std::max<int64_t>(1, lasts)), getCountdownText(lasts - passed));
  channelSlotNr->setText(std::to_string(channel["slotLeft"].n()) + "/" +
                         std::to_string(channel["slotTotal"].n()));
}

void RTSMarchChannel::openDeployUI() {
  i->battlefields->chosen.channel = id;
  u->openOver("rtsDeployUI");
}

// The march channels to the chosen place, and the marches under way to it: the player's, then the
// brotherhood's.
class RTSLocationDeploy : public GameComponent {
 public:
  SCENE(Text, destinationCity);
  SCENE(Object, channelList, marchList, noMarch);

  void eachFrame() override;
};
COMPONENT(RTSLocationDeploy);

void RTSLocationDeploy::eachFrame() {
  const auto& key = i->battlefields->chosen.place;
  if (key.empty()) return;
  destinationCity->setText(getPlaceName(key));
  std::vector<std::pair<std::string, XSONObject>> channels = {{std::string(ordinary), {}}};
  if (const auto broSection = i->battlefields->broSection(key);
      broSection.exists() && broSection["marchChannels"].exists())
    for (const auto& [id, channel] : broSection["marchChannels"]) channels.emplace_back(id, channel);
  showEach<RTSMarchChannel>(channelList, "RTS/RTSMarchChannel", channels);

  const auto all = i->marches->underWay();
  std::vector<std::pair<std::string, Marches::March>> marches;
  for (const auto whose : {Marches::Whose::player, Marches::Whose::fellow})
    for (const auto& [id, march] : all)
      if (march.to == key && march.whose == whose) marches.emplace_back(id, march);
  showEach<RTSMarchElement>(marchList, "RTS/RTSMarchItemUI", marches);
  noMarch->show(marches.empty());
}

}  // namespace
}  // namespace game
