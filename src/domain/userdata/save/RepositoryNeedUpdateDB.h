#pragma once
#include <cstdint>
#include <string>

#include "engine/core/Ref.h"
#include "engine/data/JsonValue.h"

/// A store that can go to the cloud on its own, and knows whether it has to.
///
/// A write notes `Revision()` when it takes the store's records, and clears the mark with that number once the cloud
/// has them. So a failed write keeps the mark, and so does a change made while the write was under way.
class RepositoryNeedUpdateDB : public Object {
public:
  /// The store's child of the player's cloud node, and its name.
  virtual JsonValue ToDB() const = 0;
  virtual std::string KeyDB() const = 0;
  /// A second child, of a store that has two lists of records.
  virtual JsonValue::Members MoreToDB() const { return {}; }

  bool NeedUpdateDB() const { return _written < _revision; }
  void SetNeedUpdateDB(bool isNeeded) { isNeeded ? MarkChanged() : ClearUpdateDB(); }

  int64_t Revision() const { return _revision; }
  void ClearUpdateDB() { _written = _revision; }
  void ClearUpdateDB(int64_t writtenRevision) {
    if (writtenRevision > _written) _written = writtenRevision;
  }

protected:
  void MarkChanged() { ++_revision; }

private:
  int64_t _revision = 0, _written = 0;
};
