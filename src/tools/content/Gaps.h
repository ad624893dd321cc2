#pragma once
#include <map>
#include <string>
#include <vector>

class Problems;
struct Csv;

/// The list of what the game knows and no content uses, each with the reason: `Gaps.csv` in the content folder. What
/// isn't listed there is taken for a slip, and so is what is listed and no gap any more.
///
///   What    Names                                       Why
///   Column  MissileMaster.SpeedAccel LimitSpeedMax      no shot gathers speed yet
///
/// A name without a point belongs to what the name before it did. A "Value" is one that no row has, or several that
/// none has together: "TimeEffectMaster.SkillType=Ward&IsOverlap=1". The opposite of a gap is "Kept": what has to stay.
class Gaps {
public:
  Gaps() = default;
  Gaps(const Csv& file, Problems& problems);

  /// The reason, where the list speaks of it as "Column" and "MissileMaster.SpeedAccel"; else null.
  const std::string* Find(const std::string& what, const std::string& name);
  bool Has(const std::string& what, const std::string& name) { return Find(what, name); }
  std::vector<std::string> NamesOf(const std::string& what) const;
  /// Each entry of these kinds that nobody has asked for is a problem: its gap has closed.
  void ReportClosed(std::initializer_list<std::string_view> whats, Problems& problems) const;

private:
  struct Entry {
    std::string Why;
    int32_t Line;
    bool IsOpen = false;
  };
  std::map<std::string, Entry> _entries;  // by "Column MissileMaster.SpeedAccel"
  std::string _file;
};
