#pragma once
#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>

/// A thread for slow work, so that the server's own never waits. Jobs run one after the other.
class Worker {
public:
  /// What is left to do on the server's thread. It is dropped where the worker is gone by then.
  using Rest = std::function<void()>;
  using Post = std::function<void(Rest)>;

  Worker(Post post, size_t mostJobs);
  ~Worker();
  Worker(const Worker&) = delete;

  /// False where too many are in line.
  [[nodiscard]] bool Add(std::function<Rest()> job);

private:
  void Run();

  Post _post;
  size_t _mostJobs;
  std::shared_ptr<bool> _life = std::make_shared<bool>();

  std::mutex _mutex;  // guards the jobs and the mark
  std::condition_variable _added;
  std::deque<std::function<Rest()>> _jobs;
  bool _isStopping = false;
  std::thread _thread{[this] { Run(); }};
};
