/*
 * Runs jobs one by one on its own thread, taking one from each line in turn, and posts what they
 * return.
 */
#include "services/Worker.h"

namespace {
constexpr size_t MostInALine = 20, MostLines = 200;
}

Worker::Worker(Post post) : _post(std::move(post)) {}

Worker::~Worker() {
  {
    std::lock_guard lock(_mutex);
    _isStopping = true;
  }
  _added.notify_one();
  // Waits for the job that is running; those still in line are dropped.
  _thread.join();
}

bool Worker::Add(const std::string& line, std::function<Rest()> job) {
  std::lock_guard lock(_mutex);
  const auto known = _lines.find(line);
  if (known == _lines.end() ? _lines.size() >= MostLines : known->second.size() >= MostInALine) return false;
  _lines[line].push_back(std::move(job));
  _added.notify_one();
  return true;
}

void Worker::Run() {
  for (;;) {
    std::unique_lock lock(_mutex);
    _added.wait(lock, [this] { return _isStopping || !_lines.empty(); });
    if (_isStopping) return;
    // The next name after the last one served, else the first: after "b" of a, b, c comes "c",
    // then "a".
    auto line = _lines.upper_bound(_served);
    if (line == _lines.end()) line = _lines.begin();
    _served = line->first;
    auto job = std::move(line->second.front());
    line->second.pop_front();
    if (line->second.empty()) _lines.erase(line);
    lock.unlock();
    // The job runs here, without the lock.
    _post([life = std::weak_ptr(_life), rest = job()] {
      if (!life.expired()) rest();
    });
  }
}
