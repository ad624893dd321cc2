#pragma once
#include <map>
#include <string>

class Problems;
struct Csv;

/// The list of what the game knows and no content uses, each with the reason: `Gaps.csv` in the content folder. What
/// isn't listed there is taken for a slip.
///
///   What    Names                                       Why
///   Column  MissileMaster.SpeedAccel LimitSpeedMax      no shot gathers speed yet
///
/// A name without a point belongs to what the name before it did; one that ends with * stands for all that begin so.
class Gaps {
public:
  Gaps() = default;
  Gaps(const Csv& file, Problems& problems);

  /// Whether the list speaks of it, as "Column" and "MissileMaster.SpeedAccel".
  bool Has(const std::string& what, const std::string& name);
  /// A line for each entry of these kinds that nobody has asked for: it is in use by now.
  std::string Closed(std::initializer_list<std::string_view> whats) const;

private:
  struct Entry {
    std::string Place;
    bool IsOpen = false;
  };
  std::map<std::string, Entry> _entries;  // by "Column MissileMaster.SpeedAccel"
};
