#pragma once
#include <string>

#include "engine/core/Map.h"
#include "engine/core/Subject.h"

struct MasterListEntry;

/// Keeps the tables on this device in step with the file store's: it fetches those whose version has risen or whose
/// content isn't the listed one. Versions are noted only when all files are here.
class MasterUpdater : public Object {
public:
  /// For the title and the login, which read tables before any can be downloaded. One that is there already stays, but
  /// for a damaged one: nobody would get past it to the download that mends it.
  static void CopyShippedTables();

  MasterUpdater();

  /// The part of the files that has come.
  Observable<float>& OnProgress() { return _subjectProgress; }
  /// Of all tables together; 0 before the first update.
  uint32_t GetVersion() const;
  /// The next update fetches everything.
  void ClearMaster();
  /// Throws where the store's list can't be read or a file doesn't come.
  Task<> UpdateAsync();

private:
  bool IsCurrent(const std::string& name, const MasterListEntry& entry) const;

  std::string _folder;
  Map<std::string, int32_t> _downloadItems;  // versions by file name
  Subject<float> _subjectProgress;
};
