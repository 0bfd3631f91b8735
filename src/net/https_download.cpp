#include "net/https_download.h"

#define ASIO_STANDALONE
#include <asio.hpp>
#include <asio/ssl.hpp>
#include <charconv>
#include <regex>

#include "net/connection.h"
#include "net/host_search.h"

namespace game {
namespace {

using asio::use_awaitable;
using asio::ip::tcp;
using Stream = asio::ssl::stream<tcp::socket>;

// A download as its requester sees it. The I/O thread fills it.
class File : public HttpsDownload::Reply {
 public:
  double progress() const override { return progress_; }
  bool done() const override { return done_; }
  std::string error() const override { return done_ ? error_ : std::string(); }
  const std::string& bytes() const override { return bytes_; }
  int status() const override { return done_ ? status_ : 0; }

  void answered(int status) { status_ = status; }
  void moveOn(double progress) { progress_ = progress; }
  void end(std::string bytes, std::string error) {
    bytes_ = std::move(bytes);
    error_ = std::move(error);
    done_ = true;  // set last: the other members are read only after this
  }

 private:
  std::atomic<double> progress_ = 0;
  std::atomic<bool> done_ = false;
  int status_ = 0;
  std::string bytes_, error_;
};

struct Place {
  std::string host, port, path;
};

Place placeOf(const std::string& address) {
  constexpr size_t longest = 2048;
  static const std::regex form(R"(https://([A-Za-z0-9.-]+)(?::(\d{1,5}))?(/[!-~]*)?)");
  std::smatch parts;
  if (address.size() > longest || !std::regex_match(address, parts, form))
    throw std::runtime_error("no https address");
  return {parts[1], parts[2].matched ? parts[2].str() : "443", parts[3].matched ? parts[3].str() : "/"};
}

// A header field of an HTTP response; empty when it is missing.
std::string member(const std::string& head, const std::string& name) {
  const auto same = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
  const auto line = "\r\n" + name + ":";
  const auto found = std::search(head.begin(), head.end(), line.begin(), line.end(), same);
  if (found == head.end()) return {};
  const auto begin =
      std::find_if(found + ptrdiff_t(line.size()), head.end(), [](char c) { return c != ' '; });
  return {begin, std::find(begin, head.end(), '\r')};
}

// Closes a stream when `renew` was not called for 30 seconds.
class Patience {
 public:
  explicit Patience(const std::shared_ptr<Stream>& stream) : stream_(stream), timer_(stream->get_executor()) {
    renew();
  }
  void renew() {
    timer_.expires_after(std::chrono::seconds(30));
    timer_.async_wait([weak = stream_](std::error_code stopped) {
      const auto stream = weak.lock();
      if (!stopped && stream) stream->next_layer().close();
    });
  }

 private:
  std::weak_ptr<Stream> stream_;
  asio::steady_timer timer_;
};

// The file's bytes, or the address of a redirect.
struct Found {
  std::string bytes, movedTo;
};

asio::awaitable<Found> fetch(Place place, const std::string& json, File& file, size_t cap) {
  const auto executor = co_await asio::this_coro::executor;
  asio::ssl::context trust(asio::ssl::context::tls_client);
  trust.set_default_verify_paths();
  const auto stream = std::make_shared<Stream>(executor, trust);
  stream->set_verify_mode(asio::ssl::verify_peer);
  stream->set_verify_callback(asio::ssl::host_name_verification(place.host));
  SSL_set_tlsext_host_name(stream->native_handle(), place.host.c_str());
  Patience patience(stream);

  const auto hosts = co_await findHost(place.host, place.port);
  patience.renew();
  co_await asio::async_connect(stream->next_layer(), hosts, use_awaitable);
  co_await stream->async_handshake(asio::ssl::stream_base::client, use_awaitable);
  auto request = (json.empty() ? "GET " : "POST ") + place.path + " HTTP/1.0\r\nHost: " + place.host + ":" +
                 place.port + "\r\n";
  if (!json.empty())
    request += "Content-Type: application/json\r\nContent-Length: " + std::to_string(json.size()) + "\r\n";
  request += "\r\n" + json;
  co_await asio::async_write(*stream, asio::buffer(request), use_awaitable);

  constexpr size_t longestHead = 1 << 16;
  Found found;
  auto& bytes = found.bytes;
  const auto end = co_await asio::async_read_until(*stream, asio::dynamic_buffer(bytes, longestHead),
                                                   "\r\n\r\n", use_awaitable);
  const auto head = bytes.substr(0, end);
  bytes.erase(0, end);
  int status = 0;
  std::sscanf(head.c_str(), "HTTP/%*s %3d", &status);
  file.answered(status);
  found.movedTo = status / 100 == 3 ? member(head, "Location") : "";
  if (!found.movedTo.empty()) {
    if (found.movedTo.starts_with('/'))
      found.movedTo = "https://" + place.host + ":" + place.port + found.movedTo;
    co_return found;
  }
  if (status / 100 != 2) throw std::runtime_error("refused: " + head.substr(0, head.find('\r')));

  const auto stated = member(head, "Content-Length");
  size_t length = 0;
  const bool isStated =
      std::from_chars(stated.data(), stated.data() + stated.size(), length).ec == std::errc();
  std::string piece(1 << 16, '\0');
  std::error_code error;
  while (!error && (!isStated || bytes.size() < length)) {
    if (std::max(bytes.size(), length) > cap) throw std::runtime_error("too large");
    const auto count =
        co_await stream->async_read_some(asio::buffer(piece), asio::redirect_error(use_awaitable, error));
    bytes.append(piece, 0, count);
    if (isStated) file.moveOn(double(bytes.size()) / double(length));
    if (json.empty()) patience.renew();  // a file may take long, as long as pieces arrive
  }
  if (isStated ? bytes.size() != length : error != asio::error::eof) throw std::runtime_error("cut short");
  co_return found;
}

asio::awaitable<void> download(std::shared_ptr<File> file, std::string address, std::string json,
                               size_t cap) {
  std::string error = "moved too often";
  const int mostMoves = json.empty() ? 5 : 0;  // posted data must not go to another host
  try {
    for (int moves = 0; moves <= mostMoves; ++moves) {
      auto found = co_await fetch(placeOf(address), json, *file, cap);
      address = found.movedTo;
      if (!address.empty()) continue;
      file->end(std::move(found.bytes), "");
      co_return;
    }
  } catch (const std::exception& fault) {
    error = fault.what();
  }
  file->end("", error);
}

}  // namespace

HttpsDownload::HttpsDownload(size_t cap) : thread_(IoThread::shared()), cap_(cap) {}

std::shared_ptr<HttpsDownload::Reply> HttpsDownload::post(std::string_view address, std::string json) {
  auto file = std::make_shared<File>();
  asio::co_spawn(thread_->io(), download(file, std::string(address), std::move(json), cap_), asio::detached);
  return file;
}

}  // namespace game
