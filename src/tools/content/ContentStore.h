#pragma once
#include <string>

#include "engine/core/Map.h"
#include "framework/master/MasterListEntry.h"

/// The folder of built tables, as the file store serves it and players download it: each file under its enciphered
/// name, beside the list of all with versions and digests. Only files whose content changed are written, and only their
/// versions rise.
class ContentStore {
public:
  explicit ContentStore(std::string folder);

  void Put(const std::string& name, const std::string& content);
  /// Deletes files that were not put this time, then writes the list where it changed. False where anything could not
  /// be written.
  [[nodiscard]] bool Finish();

  int ChangedCount() const { return _changed; }

private:
  using Entries = Map<std::string, Ref<MasterListEntry>>;
  std::string ListPath() const { return _folder + "/" + MasterListEntry::FileName; }

  std::string _folder;
  Entries _old, _new;
  int _changed = 0;
  bool _complete = true;
};
