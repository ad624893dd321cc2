#pragma once
#include <map>
#include <string>
#include <string_view>

class Problems;
struct Csv;

/// The few numbers that curves, prices and rewards follow from: `Tunings.csv` gives each a name and a value, which may
/// be a calculation with other names. What a name means is worked out where a row uses it, so it can speak of the
/// columns there: "EnemyHp, 40 * EnemyGrowth^(Level - 1)" fits every table with a column Level.
class Tunings {
public:
  Tunings() = default;
  Tunings(const Csv& file, Problems& problems);

  /// Null where nothing has this name.
  const std::string* Find(std::string_view name) const;

private:
  std::map<std::string, std::string, std::less<>> _values;
};
