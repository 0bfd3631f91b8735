#include "net/delivery.h"

#include "engine/main_thread.h"
#include "net/frame.h"

namespace game {
namespace {

void unpack(Frame frame, const std::string& key, Delivery& answer) {
  answer.header = std::move(frame.header);
  const auto stage = answer.header["c"].str("");
  if (stage != "sandbird" && stage != "bluebird" && stage != "valor") return;
  if (answer.header.HasField("b"))
    answer.file = std::move(frame.body);
  else
    answer.body = decodeBody(frame.body, key);
}

}  // namespace

std::unique_ptr<Connection> deliver(Parcel parcel, std::function<void(bool)> connected,
                                    std::function<void(Delivery&)> delivered) {
  const auto post = [delivered](Delivery answer) {
    engine::onMainThread(
        [delivered, answer = std::make_shared<Delivery>(std::move(answer))] { delivered(*answer); });
  };
  auto connection = std::make_unique<Connection>(
      std::move(parcel.route),
      Connection::Callbacks{
          .connected = [connected](bool ipv6) { engine::onMainThread([=] { connected(ipv6); }); },
          .received =
              [post, key = parcel.key, reader = std::make_shared<FrameReader>(),
               bytes = size_t(0)](std::string_view piece) mutable {
                bytes += piece.size();
                reader->feed(piece);
                if (auto frame = reader->next()) {
                  Delivery answer;
                  answer.bytes = bytes;
                  unpack(std::move(*frame), key, answer);
                  post(std::move(answer));
                }
              },
          .written = [] {},
          .ended =
              [post](const std::string& why) {
                Delivery none;
                none.fault = why;
                post(std::move(none));
              }});
  connection->write(
      [header = std::move(parcel.header), json = std::move(parcel.json), key = std::move(parcel.key)] {
        return encodeFrame(header, json ? encodeBody(std::string_view(*json), key) : std::string());
      });
  return connection;
}

}  // namespace game
