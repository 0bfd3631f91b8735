#include "net/https_download.h"

#include <gtest/gtest.h>

#include "engine/files.h"
#include "tests/folder.h"
#include "tests/net/https_host.h"

namespace game {
namespace {

std::string fetched(const std::string& address) {
  HttpsDownload downloads(1000);
  const auto job = downloads.get(address);
  for (int k = 0; k < 10000 && !job->done(); ++k) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  return job->error().empty() ? job->bytes() : "! " + job->error();
}

TEST(HttpsDownload, BringsWholeFilesFromTrustedHostsOnly) {
  const Folder folder;
  const engine::Files files(folder.path);
  const auto trusted = trustedCertificate(folder.path);

  const std::string ok = "HTTP/1.1 200 OK\r\n";
  const Host good(trusted, ok + "content-length: 5\r\n\r\nhello");
  const struct {
    std::string answer, result;
  } cases[] = {
      {ok + "\r\nuntil the end", "until the end"},
      {ok + "Content-Length: 9\r\n\r\nhello", "! cut short"},
      {ok + "Content-Length: 1001\r\n\r\n", "! too large"},
      {ok + "\r\n" + std::string(2000, 'x'), "! too large"},
      {"HTTP/1.1 404 Not Found\r\n\r\nsorry", "! refused: HTTP/1.1 404 Not Found"},
      {"HTTP/1.1 302 Found\r\nLocation: " + good.address() + "\r\n\r\n", "hello"},
      {"HTTP/1.1 302 Found\r\nLocation: http://localhost/\r\n\r\n", "! no https address"},
      {"HTTP/1.1 302 Found\r\nLocation: /again\r\n\r\n", "! moved too often"},
  };
  for (const auto& [answer, result] : cases)
    EXPECT_EQ(fetched(Host(trusted, answer).address()), result) << answer;
  EXPECT_EQ(fetched("http://localhost/file"), "! no https address");

  const Host stranger(certificateFor("localhost"), ok + "\r\nhello");
  EXPECT_TRUE(fetched(stranger.address()).starts_with("! ")) << "nobody has signed for it";
  const auto other = certificateFor("example.org");
  files.write("trusted.pem", other);
  EXPECT_TRUE(fetched(Host(other, ok + "\r\nhello").address()).starts_with("! ")) << "it is another host's";
}

}  // namespace
}  // namespace game
