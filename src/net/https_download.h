#pragma once

#include <memory>

#include "engine/services.h"

namespace game {

class IoThread;

// Brings files over https, from hosts whose certificate the system trusts.
class HttpsDownload : public engine::Download {
 public:
  class Reply : public Job {
   public:
    virtual int status() const = 0;  // as 404; 0 when nobody has answered
  };

  explicit HttpsDownload(size_t cap = size_t(512) << 20);
  std::shared_ptr<Job> get(std::string_view address) override { return post(address, ""); }
  // Sends this JSON there, and brings what comes back within half a minute.
  std::shared_ptr<Reply> post(std::string_view address, std::string json);

 private:
  std::shared_ptr<IoThread> thread_;
  size_t cap_;
};

}  // namespace game
