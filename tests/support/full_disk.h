// full_disk.h
// While it stands, no file can grow beyond a few bytes, as on a disk that is full.
#pragma once

#include <signal.h>
#include <sys/resource.h>

class FullDisk {
 public:
  static constexpr rlim_t kRoom = 1000;

  FullDisk() {
    signal(SIGXFSZ, SIG_IGN);
    getrlimit(RLIMIT_FSIZE, &usual_);
    const rlimit small{kRoom, usual_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
  }
  ~FullDisk() { setrlimit(RLIMIT_FSIZE, &usual_); }
  FullDisk(const FullDisk&) = delete;
  FullDisk& operator=(const FullDisk&) = delete;

 private:
  rlimit usual_{};
};
