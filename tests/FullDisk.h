#pragma once
#include <sys/resource.h>

#include <csignal>

/// As long as it lives, no file of this process grows beyond a size.
class FullDisk {
public:
  explicit FullDisk(rlim_t size) : _handler(std::signal(SIGXFSZ, SIG_IGN)) {
    getrlimit(RLIMIT_FSIZE, &_before);
    rlimit limit{size, _before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &limit);
  }
  ~FullDisk() {
    setrlimit(RLIMIT_FSIZE, &_before);
    std::signal(SIGXFSZ, _handler);
  }

private:
  rlimit _before;
  void (*_handler)(int);
};
