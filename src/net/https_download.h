#pragma once

#include <memory>

#include "engine/services.h"

namespace game {

class IoThread;

// Downloads files over https, from hosts whose certificate the system trusts.
class HttpsDownload : public engine::Download {
 public:
  class Reply : public Job {
   public:
    virtual int status() const = 0;  // HTTP status, as 404; 0 without an answer
  };

  explicit HttpsDownload(size_t cap = size_t(512) << 20);
  std::shared_ptr<Job> get(std::string_view address) override { return post(address, ""); }
  // Posts JSON to an address; the answer must arrive within half a minute.
  std::shared_ptr<Reply> post(std::string_view address, std::string json);

 private:
  std::shared_ptr<IoThread> thread_;
  size_t cap_;
};

}  // namespace game
