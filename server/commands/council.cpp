#include "server/brotherhoods/council.h"

#include "server/brotherhoods/brotherhoods.h"
#include "server/commands.h"

namespace game::server {
namespace {

XSONObject councils(const Request& r) { return success({{"councils", r.world.council->shown()}}); }

// The sender's brotherhood; refused unless the sender is its president.
XSONObject ledBrotherhood(const Request& r) {
  const auto brotherhood = r.world.brotherhoods->of(r.account().ubid());
  if (!brotherhood.exists() || brotherhood["members"][r.account().uuid()]["president"].n() != 1)
    throw Refused("notAllowed");
  return brotherhood;
}

XSONObject donate(Request& r) {
  auto stock = ledBrotherhood(r)["civilizationRes"];
  const auto count = r.body["count"].n();
  if (!r.world.council->hasSeat(r.account().ubid()) || count < 0 || count > stock.n())
    throw Refused("notAllowed");
  stock.IncNumber(-count);
  r.world.council->donate(r.account().ubid(), count);
  return councils(r);
}

XSONObject payRespect(Request& r) {
  r.world.council->payRespect();
  return councils(r);
}

XSONObject activate(Request& r) {
  ledBrotherhood(r);
  if (!r.world.council->isLedBy(r.account().ubid())) throw Refused("notAllowed");
  r.world.council->activate(r.text("policyID", 16));
  return councils(r);
}

constexpr Command rows[] = {{"CouncilDonateCiv", "", donate},
                            {"CouncilDonateRespect", "", payRespect},
                            {"CouncilActivatePolicy", "", activate}};

}  // namespace

std::span<const Command> councilCommands() { return rows; }

}  // namespace game::server
