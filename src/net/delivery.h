#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "data/xson_object.h"
#include "net/connection.h"

namespace game {

// The result of sending one command.
struct Delivery {
  std::string fault;  // why there is no answer; empty when there is one
  BSONObject header;
  std::optional<BSONObject> body;
  std::string file;  // sent in place of a body when the header has the member "b"
  size_t bytes = 0;
};

// One command on its way to the server.
struct Parcel {
  Route route;
  BSONObject header;
  std::optional<std::string> json;  // the body; without it only the header is sent
  std::string key;                  // encrypts the body
};

// Sends one command to the server and receives its answer; all packing and unpacking happens on the I/O
// thread. `connected` and `delivered` are called on the main thread, perhaps still for a moment after the
// connection was destroyed.
std::unique_ptr<Connection> deliver(Parcel parcel, std::function<void(bool ipv6)> connected,
                                    std::function<void(Delivery&)> delivered);

}  // namespace game
