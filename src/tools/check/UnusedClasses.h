#pragma once
#include <string>
#include <vector>

class Gaps;

/// Components and tree tasks that no prefab, scene or tree names, and fields of theirs that none sets, but for those
/// that the list of gaps explains. Fields of one name pass for each other.
class UnusedClasses {
public:
  /// `code` is the folder with the sources, which tell the names of all classes.
  UnusedClasses(const std::string& code, const std::string& content, Gaps& gaps);

  /// A line for each.
  const std::vector<std::string>& Faults() const { return _faults; }

private:
  std::vector<std::string> _faults;
};
