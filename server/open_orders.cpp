#include "server/open_orders.h"

#include "data/member_at.h"
#include "server/accounts.h"

namespace game::server {

int64_t numberBefore(const Account& account, const std::string& order, std::string_view path) {
  const auto number = memberAt(account.player(), path).n();
  const auto orders = account.info()["openOrders"];
  if (!orders.exists() || !orders.HasField(order)) return number;
  return number - orders[order]["entries"][path].n(0);
}

}  // namespace game::server
