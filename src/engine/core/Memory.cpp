#include "engine/core/Memory.h"

#if __has_feature(address_sanitizer)

int64_t Memory::Used() { return 0; }
int64_t Memory::Taken() { return 0; }
void Memory::KeepLargeBuffers() {}
void Memory::Trim() {}

#else

#include <jemalloc/jemalloc.h>
#include <malloc.h>

#include <new>

// Play is made of small objects that come and go: with the system's heap they cost a quarter of the processor's time.

/// Read by the heap when the program starts. Giving pages back to the system takes it ten milliseconds and more, which
/// a frame or a server's client would have to wait. Large pages spare the processor most look-ups of where a page lies:
/// a crowd's objects fill more small ones than it remembers.
extern "C" const char* malloc_conf;
const char* malloc_conf = "background_thread:true,thp:always";

void* operator new(size_t size) {
  if (void* made = mallocx(size > 0 ? size : 1, 0)) return made;
  throw std::bad_alloc();
}

void operator delete(void* made) noexcept {
  if (made) dallocx(made, 0);
}

void operator delete(void* made, size_t size) noexcept {
  if (made) sdallocx(made, size > 0 ? size : 1, 0);
}

namespace {
void Do(const char* command) { mallctl(command, nullptr, nullptr, nullptr, 0); }

int64_t Ask(const char* question) {
  uint64_t answer = 0;
  size_t size = sizeof answer;
  mallctl(question, &answer, &size, nullptr, 0);
  return int64_t(answer);
}
}  // namespace

int64_t Memory::Used() {
  Do("thread.tcache.flush");
  uint64_t renewed = 1;
  mallctl("epoch", nullptr, nullptr, &renewed, sizeof renewed);
  return Ask("stats.allocated");
}

int64_t Memory::Taken() { return Ask("thread.allocated"); }

void Memory::KeepLargeBuffers() {
  mallopt(M_MMAP_THRESHOLD, 32 << 20);
  mallopt(M_TRIM_THRESHOLD, 512 << 20);
}

void Memory::Trim() {
  Do("thread.tcache.flush");
  Do("arena.4096.purge");  // this number means all of them
  malloc_trim(0);
}

#endif
