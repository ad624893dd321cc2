#pragma once
#include <string>

#include "engine/core/Ref.h"
#include "engine/core/Task.h"

class IconLoader;
struct UserTreasureEntity;

/// The picture of a box, or of the item where a treasure comes without one.
class DataTreasure : public Object {
public:
  explicit DataTreasure(int32_t treasureGroupId);
  explicit DataTreasure(const Ref<UserTreasureEntity>& treasure);

  /// 0 for a plain item.
  int32_t TreasureGroupId() const { return _treasureGroupId; }
  const std::string& Icon() const { return _icon; }
  void SetIcon(std::string icon) { _icon = std::move(icon); }

  const Ref<::IconLoader>& IconLoader();
  void LoadIcon() { LoadIconAsync().Forget(); }
  Task<> LoadIconAsync();

private:
  int32_t _treasureGroupId;
  std::string _icon;
  Ref<::IconLoader> _iconLoader;  // made at first use
};
