#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <string_view>

struct RepositoryStoreLocal;

/// All that a player owns, as counts with names: those of `GoodsMoves`, and what says that something was had already.
class Holdings {
public:
  Holdings() = default;
  explicit Holdings(const RepositoryStoreLocal& save);
  /// What the game in this process holds; empty before a login.
  static Holdings Now();
  /// What the save on this device holds.
  static Holdings Saved();

  /// One line each.
  std::string Write() const;
  static Holdings Read(std::string_view line);

  bool IsEmpty() const { return _counts.empty(); }
  int64_t Count(const std::string& name) const;
  void Add(const std::string& name, int64_t count) { _counts[name] += count; }
  bool operator==(const Holdings&) const = default;
  /// Takes over from another what no `GoodsMove` tells: what was claimed or opened, and tickets that come with time.
  void TakeMarks(const Holdings& other);
  void RaiseMarks(const Holdings& other);
  /// Without what grows all the time, and is saved along with the next thing that happens: coins, experience, and the
  /// levels of gear, which are bought with coins by the hundred and saved when their window closes.
  Holdings WithoutSmallChange() const;

  /// What isn't as in the other, by name: the count here, and there. What ends with the day is passed over where the
  /// other is of another day.
  std::map<std::string, std::pair<int64_t, int64_t>> Differences(const Holdings& other) const;
  /// "gems 30 instead of 40, item 7 …": what has become of the other. Empty where nothing has.
  std::string Against(const Holdings& other) const;

private:
  void AddAccount(const RepositoryStoreLocal& save);
  void AddGear(const RepositoryStoreLocal& save);
  void AddGrowth(const RepositoryStoreLocal& save);

  std::map<std::string, int64_t> _counts;
};
