#pragma once
#include <chrono>
#include <cstdint>
#include <deque>
#include <functional>
#include <future>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "services/http/FairTurns.h"
#include "services/http/HttpExchange.h"

struct MHD_Daemon;

/// Answers HTTP on one address, with one thread on which everything happens: handlers, timers and posted jobs never
/// run at the same time, so what they share needs no lock. Whoever takes long (a disk, a password's digest) works on a
/// thread of his own and posts the result.
///
/// Clients can't disturb each other: a body beyond the limit gets 413, a request that doesn't get finished 408.
/// They take turns, and one home gets only so many connections and so much memory; beyond that its oldest large
/// exchanges are cut. A tenth of all connections is kept from streams.
class HttpServer {
public:
  using Handler = std::function<void(std::shared_ptr<HttpExchange>)>;
  struct Limits {
    size_t Body = 4 << 20;
    size_t Held = 16 << 20;            ///< Of bodies and answers under way, for one home.
    size_t Connections = 500;          ///< For one address, unless it is this machine's.
    size_t AllConnections = 100'000;   ///< Never more than the process may open files.
    std::chrono::seconds Request{30};  ///< For a whole request; each 10 KB that have come give another second.
    /// Addresses that tell for whom they ask by "X-Forwarded-For", as proxies on this machine do.
    std::vector<std::string> Proxies = {};
  };

  /// Port 0 takes a free one. Throws `std::system_error` where the address can't be had.
  HttpServer(const std::string& address, uint16_t port, Limits limits);
  ~HttpServer();
  HttpServer(const HttpServer&) = delete;

  void Start(Handler handler);
  /// Ends every exchange. Nothing runs any more afterwards.
  void Stop();

  uint16_t Port() const { return _port; }
  /// Runs a job on the server's thread, from any thread; after `Stop` it is dropped.
  void Post(std::function<void()> job);
  /// Calls again and again by the `Calendar`, from `Start` on; to be set before that.
  void Every(std::chrono::seconds interval, std::function<void()> job);
  /// Returns when the timers that are due have run, and what they and earlier requests had to send is out.
  void CatchUp();

private:
  friend class HttpExchange;
  friend struct HttpCallbacks;
  struct Timer {
    std::chrono::seconds interval;
    std::function<void()> job;
    std::chrono::steady_clock::time_point next;
  };
  struct Visitor;

  void Run();
  void RunJobs(bool withTimers);
  /// What all players hear takes a while to go out to thousands.
  void ResumeStreams(size_t most);
  void Handle(const std::shared_ptr<HttpExchange>& exchange);
  void CutSlowVisitors();
  bool HasRoomForStreams();
  /// Counts what an exchange has come to hold.
  void Grow(const HttpExchange& exchange, size_t bytes);
  void CutHoarders();
  /// False where the client, or its home, has too many connections.
  bool CountIn(const Visitor& visitor);
  void CountOut(const Visitor& visitor);

  Limits _limits;
  Handler _handler;
  int _socket = -1, _wake = -1;
  uint16_t _port = 0;
  bool _hasWarned = false;
  MHD_Daemon* _daemon = nullptr;
  std::vector<Timer> _timers;
  std::unordered_set<Visitor*> _visitors, _asking, _hoarding;  // all; without a whole request yet; with large exchanges
  std::deque<std::weak_ptr<HttpExchange>> _woken;              // streams that have something to say
  std::map<std::string, size_t> _connections;                  // by address, and by home
  std::unordered_map<std::string, size_t> _growth;             // of each home since its exchanges were last looked at
  bool _isHoarding = false;
  FairTurns _turns;
  std::thread _thread;

  std::mutex _mutex;  // guards what follows
  std::vector<std::function<void()>> _jobs;
  std::vector<std::promise<void>> _catchUps;
  bool _isStopping = false;
};
