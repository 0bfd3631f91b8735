#pragma once

#include <openssl/pem.h>
#include <openssl/x509v3.h>

#define ASIO_STANDALONE
#include <asio.hpp>
#include <asio/ssl.hpp>
#include <atomic>
#include <mutex>
#include <string>
#include <thread>

#include "engine/files.h"

namespace game {

// The key and the self-signed certificate of a host.
inline std::string certificateFor(const char* host) {
  EVP_PKEY* key = EVP_RSA_gen(2048);
  X509* certificate = X509_new();
  X509_set_version(certificate, 2);
  ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
  X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
  X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
  X509_set_pubkey(certificate, key);
  auto* name = X509_get_subject_name(certificate);
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>(host), -1, -1,
                             0);
  X509_set_issuer_name(certificate, name);
  X509_sign(certificate, key, EVP_sha256());
  BIO* out = BIO_new(BIO_s_mem());
  PEM_write_bio_PrivateKey(out, key, nullptr, nullptr, 0, nullptr, nullptr);
  PEM_write_bio_X509(out, certificate);
  char* text = nullptr;
  const auto size = BIO_get_mem_data(out, &text);
  const std::string pem(text, size_t(size));
  BIO_free(out);
  X509_free(certificate);
  EVP_PKEY_free(key);
  return pem;
}

// The same for localhost, kept in a folder. From now on the game trusts this certificate only.
inline std::string trustedCertificate(const std::filesystem::path& folder) {
  const auto pem = certificateFor("localhost");
  engine::Files(folder).write("trusted.pem", pem);
  setenv("SSL_CERT_FILE", (folder / "trusted.pem").c_str(), 1);
  return pem;
}

// An https server that gives each request the same answer, and records the requests.
class Host {
 public:
  Host(const std::string& pem, std::string answer) : answer_(std::move(answer)) {
    context_.use_certificate(asio::buffer(pem), asio::ssl::context::pem);
    context_.use_private_key(asio::buffer(pem), asio::ssl::context::pem);
    thread_ = std::thread([this] { serve(); });
  }
  ~Host() {
    open_ = false;
    asio::io_context io;
    std::error_code error;
    asio::ip::tcp::socket(io).connect(acceptor_.local_endpoint(), error);
    thread_.join();
  }
  std::string address() const {
    return "https://localhost:" + std::to_string(acceptor_.local_endpoint().port()) + "/file";
  }
  std::string heard() const {
    const std::lock_guard hold(lock_);
    return heard_;
  }
  void answer(std::string text) {  // from now on
    const std::lock_guard hold(lock_);
    answer_ = std::move(text);
  }

 private:
  void serve() {
    while (true) {
      asio::ssl::stream<asio::ip::tcp::socket> stream(io_, context_);
      acceptor_.accept(stream.next_layer());
      if (!open_) return;
      std::error_code error;
      stream.handshake(asio::ssl::stream_base::server, error);
      if (!error) asio::write(stream, asio::buffer(answerTo(requestOf(stream, error))), error);
      if (!error) stream.shutdown(error);
    }
  }
  static std::string requestOf(auto& stream, std::error_code& error) {
    std::string request;
    const auto head = asio::read_until(stream, asio::dynamic_buffer(request), "\r\n\r\n", error);
    const std::string length = "Content-Length: ";
    if (const auto at = request.find(length); at < head)
      asio::read(
          stream, asio::dynamic_buffer(request),
          asio::transfer_exactly(head + std::stoul(request.substr(at + length.size())) - request.size()),
          error);
    return request;
  }
  std::string answerTo(const std::string& request) {
    const std::lock_guard hold(lock_);
    heard_ += request + "\n";
    return answer_;
  }

  mutable std::mutex lock_;
  std::string answer_, heard_;
  std::atomic<bool> open_ = true;
  asio::io_context io_;
  asio::ssl::context context_{asio::ssl::context::tls_server};
  asio::ip::tcp::acceptor acceptor_{io_, {asio::ip::address_v4::loopback(), 0}};
  std::thread thread_;
};

}  // namespace game
