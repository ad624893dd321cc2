#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "ui/kit/RowCopies.h"

class DataItem;
class UpgradeTable;
class UserDataModel;
class UserItemUseCase;

class UpgradeMaterialViewItem : public Component {
  Handle<Image> _icon;
  Handle<Text> _text, _count;
  FIELDS(_icon, _text, _count)

public:
  Task<> InitializeAsync(Ref<DataItem> item, int32_t needCount, int64_t currentCount);
};

/// The materials of an upgrade, each with what is held against what is needed. Its piece is `MaterialList`.
class UpgradeMaterialView : public Component {
  RowCopies<UpgradeMaterialViewItem> _materialCaches;
  Handle<UpgradeMaterialViewItem> _materialPrefab;
  FIELDS(_materialPrefab)

public:
  Task<> InitializeAsync(Ref<UserDataModel> user, Ref<UserItemUseCase> items, Ref<UpgradeTable> table);

protected:
  void Awake() override { _materialPrefab->GetNode().SetActive(false); }
};
