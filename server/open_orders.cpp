#include "server/open_orders.h"

#include "data/member_at.h"
#include "server/accounts.h"

namespace game::server {

int64_t numberBefore(const Account& account, const std::string& order, std::string_view path) {
  auto number = memberAt(account.player(), path).n();
  const auto orders = account.info()["openOrders"];
  if (orders.exists() && orders.HasField(order))
    for (const auto& [none, entry] : orders[order]["entries"])
      if (entry[0].str() == path) number -= entry[1].n();
  return number;
}

}  // namespace game::server
