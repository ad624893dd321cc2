#pragma once
#include <atomic>
#include <chrono>
#include <map>
#include <memory>
#include <string>
#include <thread>

#include "services/data/DataWatches.h"
#include "services/http/HttpServer.h"

/// A hosted realtime database as its own documentation describes it, where that differs from our server: it takes the
/// secret as "?auth=" only, sends clients on to another host, wants an index for each query by a child, hands out maps
/// with numbers as keys as lists, and answers after the time that a line takes. Whoever has a token may do anything:
/// what its rules say is tested elsewhere.
class HostedStandIn {
public:
  static constexpr const char* Secret = "the database's secret";

  explicit HostedStandIn(std::chrono::milliseconds line = {});
  ~HostedStandIn();

  std::string Address() const { return "http://127.0.0.1:" + std::to_string(_http.Port()); }
  /// What lies at a place, as JSON.
  std::string At(const std::string& path);
  void Put(const std::string& path, const std::string& json);
  int Requests() const { return _requests; }
  /// From now on the answers to writes of this place get lost; empty for none.
  void LoseAnswers(const std::string& path) {
    Do([&] { _lost = path; });
  }

private:
  void Handle(const std::shared_ptr<HttpExchange>& exchange);
  HttpAnswer Answer(const std::shared_ptr<HttpExchange>& exchange);
  HttpAnswer Read(const HttpCall& call, const DataPath& path);
  HttpAnswer Write(const HttpCall& call, const DataPath& path);
  void Change(const DataPath& base, const std::vector<DataChange>& changes);
  /// Runs a job on the server's thread and waits for it.
  void Do(const std::function<void()>& job);

  std::chrono::milliseconds _line;
  std::map<std::string, std::string> _indexes;  // by the place, with "*" for any key
  std::atomic<int> _requests = 0;
  std::string _lost;
  DataNode _root;
  DataWatches _watches{[this](const DataPath& place) { return _root.Find(place); }};
  std::map<HttpExchange*, DataWatches::Subscription> _streams;
  std::vector<std::jthread> _delays;
  HttpServer _http{"127.0.0.1", 0, {}};
};
