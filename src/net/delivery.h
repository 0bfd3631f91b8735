#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "data/xson_object.h"
#include "net/connection.h"

namespace game {

// What came back for one command.
struct Delivery {
  std::string fault;  // why there is no answer; empty when there is one
  BSONObject header;
  std::optional<BSONObject> body;
  std::string file;  // what a header with the mark "b" brings in place of a body
  size_t bytes = 0;
};

// Carries one command to the server and its answer back; all packing and unpacking happens on the I/O thread.
// `json` is the body, `key` enciphers it; without either only the header travels. `connected` and `delivered`
// are called on the main thread, unless the connection was dropped before.
struct Parcel {
  Route route;
  BSONObject header;
  std::optional<std::string> json;
  std::string key;
};
std::unique_ptr<Connection> deliver(Parcel parcel, std::function<void(bool ipv6)> connected,
                                    std::function<void(Delivery&)> delivered);

}  // namespace game
