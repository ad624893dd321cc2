#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <string_view>

/// What a player owns and would miss, as counts with names. Coins, experience and kills aren't among it: they grow all
/// the time, and the game saves them along with the next thing that happens. Nor are the levels of equipment, which
/// are bought with coins by the hundred and saved when their window closes.
class Holdings {
public:
  /// What the game in this process holds; empty before a login.
  static Holdings Now();

  /// One line each.
  std::string Write() const;
  static Holdings Read(std::string_view line);

  bool IsEmpty() const { return _counts.empty(); }
  bool operator==(const Holdings&) const = default;
  /// "gems 30 instead of 40, item 7 …": what has become of the other. Empty where nothing has.
  std::string Against(const Holdings& other) const;
  /// Whether something was given since the other, and something had for it. So many coins came in, or went.
  bool IsTradeFrom(const Holdings& other, int64_t coins) const;

private:
  void AddAccount();
  void AddGear();
  void AddGrowth();

  std::map<std::string, int64_t> _counts;
};
