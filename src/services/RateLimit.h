#pragma once
#include <chrono>
#include <cstdint>
#include <string>
#include <unordered_map>

/// How much of something each may have within a period, which begins with the first use.
class RateLimit {
public:
  RateLimit(int64_t most, int64_t seconds) : _most(most), _period(seconds) {}

  /// False, and nothing is counted, where it would be too much.
  [[nodiscard]] bool Take(const std::string& who, int64_t amount = 1);
  bool IsUsedUp(const std::string& who) const;
  void Forgive(const std::string& who) { _uses.erase(who); }

private:
  struct Use {
    int64_t amount = 0;
    std::chrono::steady_clock::time_point until;
  };
  int64_t _most;
  std::chrono::seconds _period;
  std::unordered_map<std::string, Use> _uses;
  size_t _sweepAt = 1000;
};

/// The same for clients by their addresses, see `Homes`.
class PeerLimit {
public:
  PeerLimit(int64_t most, int64_t seconds);

  /// Whoever is on this machine has no limit.
  [[nodiscard]] bool Take(const std::string& peer, int64_t amount = 1);
  bool IsUsedUp(const std::string& peer) const;
  /// For each thing by itself, and also on this machine.
  [[nodiscard]] bool TakeFor(const std::string& thing, const std::string& peer);
  void Forgive(const std::string& thing, const std::string& peer);

private:
  RateLimit _ofCustomer, _ofHome;
};
