#pragma once
// SmallDisk is for tests: while it lives, this process can write nothing beyond so many bytes of any file.

#include <signal.h>
#include <sys/resource.h>

namespace engine {

class SmallDisk {
 public:
  explicit SmallDisk(rlim_t bytes) {
    signal(SIGXFSZ, SIG_IGN);
    getrlimit(RLIMIT_FSIZE, &before_);
    const rlimit limit{bytes, before_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &limit);
  }
  ~SmallDisk() { setrlimit(RLIMIT_FSIZE, &before_); }
  SmallDisk(const SmallDisk&) = delete;

 private:
  rlimit before_{};
};

}  // namespace engine
