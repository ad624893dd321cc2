#pragma once
#include <chrono>
#include <deque>
#include <functional>
#include <string>
#include <unordered_map>

/// Shares the server's thread among its clients. Whoever has kept it busy rests for as long again, while the others are
/// served: nobody waits for more than one request of a greedy client, however many that one sends.
///
/// Rest is counted in rounds of the server, as others get their turn only between them: what else a client costs within
/// one, such as sending the answers, is no rest.
class FairTurns {
public:
  using Watch = std::chrono::steady_clock;

  /// At once, or when the client's turn has come; the work of one client keeps its order.
  void Do(const std::string& client, std::function<void()> work);
  /// Begins a round, and does what has waited long enough.
  void DoDue();
  /// Whether anybody's turn is still to come.
  bool IsAnyoneWaiting() const;

private:
  struct Client {
    Watch::time_point restedAt;
    std::deque<std::function<void()>> waiting;

    Watch::time_point DueAt() const;
    void Serve(Watch::time_point round);
  };
  Watch::time_point _round = Watch::now();
  std::unordered_map<std::string, Client> _clients;
};
