#include "services/Worker.h"

Worker::Worker(Post post, size_t mostJobs) : _post(std::move(post)), _mostJobs(mostJobs) {}

Worker::~Worker() {
  {
    std::lock_guard lock(_mutex);
    _isStopping = true;
  }
  _added.notify_one();
  _thread.join();
}

bool Worker::Add(std::function<Rest()> job) {
  std::lock_guard lock(_mutex);
  if (_jobs.size() >= _mostJobs) return false;
  _jobs.push_back(std::move(job));
  _added.notify_one();
  return true;
}

void Worker::Run() {
  for (;;) {
    std::unique_lock lock(_mutex);
    _added.wait(lock, [this] { return _isStopping || !_jobs.empty(); });
    if (_isStopping) return;
    auto job = std::move(_jobs.front());
    _jobs.pop_front();
    lock.unlock();
    _post([life = std::weak_ptr(_life), rest = job()] {
      if (!life.expired()) rest();
    });
  }
}
