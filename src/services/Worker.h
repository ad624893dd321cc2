#pragma once
#include <condition_variable>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>

/// A thread for slow work, so that the server's own never waits. Each client's jobs stand in a line of their own, and
/// the lines take turns: whoever sends many waits for them alone.
class Worker {
public:
  /// What is left to do on the server's thread. It is dropped where the worker is gone by then.
  using Rest = std::function<void()>;
  using Post = std::function<void(Rest)>;

  explicit Worker(Post post);
  ~Worker();
  Worker(const Worker&) = delete;

  /// False where too many are in line.
  [[nodiscard]] bool Add(const std::string& line, std::function<Rest()> job);

private:
  using Line = std::deque<std::function<Rest()>>;
  void Run();

  Post _post;
  std::shared_ptr<bool> _life = std::make_shared<bool>();

  std::mutex _mutex;  // guards what follows
  std::condition_variable _added;
  std::map<std::string, Line> _lines;  // none is empty
  std::string _served;                 // the line that had the last turn
  bool _isStopping = false;
  std::thread _thread{[this] { Run(); }};
};
