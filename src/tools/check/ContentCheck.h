#pragma once
#include <set>
#include <string>
#include <vector>

/// Loads every prefab, scene, tree, controller, clip, material, atlas and colour table of the content folder with the
/// game's own readers, and gathers what they report. It needs an engine, and the classes registered.
class ContentCheck {
public:
  explicit ContentCheck(std::set<std::string> textKeys);

  /// Each once, as "Prefab/Popup/Shop.xml:12: what is wrong".
  const std::vector<std::string>& Faults() const { return _faults; }
  size_t FileCount() const { return _fileCount; }

private:
  std::vector<std::string> _faults;
  size_t _fileCount = 0;
};
