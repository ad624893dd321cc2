#pragma once
#include <string>

#include "engine/core/Ref.h"

class DataItem;
struct RecoveryMaster;

/// The row of a counter that refills with time, and the items by which a window shows it.
class DataRecovery : public Object {
public:
  explicit DataRecovery(const std::string& key);
  explicit DataRecovery(Ref<RecoveryMaster> master) : _master(std::move(master)) {}

  const Ref<RecoveryMaster>& Master() const { return _master; }
  const Ref<DataItem>& IconItem() const { return _iconItem; }
  const Ref<DataItem>& RecoveryItem() const { return _recoveryItem; }
  void SetIconItem(Ref<DataItem> item) { _iconItem = std::move(item); }
  void SetRecoveryItem(Ref<DataItem> item) { _recoveryItem = std::move(item); }

private:
  Ref<RecoveryMaster> _master;
  Ref<DataItem> _iconItem, _recoveryItem;
};
