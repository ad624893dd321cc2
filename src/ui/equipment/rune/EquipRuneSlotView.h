#pragma once
#include <vector>

#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "ui/kit/icons/EquipIconView.h"

class DataEquip;
class UserEquipModel;

class EquipRuneSlotViewItem : public Component {
public:
  // Null is an empty slot; of another player's it doesn't show.
  void Initialize(int32_t slot, Ref<UserEquipModel> rune);
  void Initialize(Ref<DataEquip> rune);
  void UpdateView(Ref<UserEquipModel> rune);
  void Lock(bool isLock);
  void Select(bool isSelected) { _select->SetActive(isSelected); }

  Observable<>& OnClick() { return _button->OnClick(); }
  const Ref<UserEquipModel>& Data() const { return _data; }
  const Ref<DataEquip>& Equip() const { return _equip; }
  int32_t Slot() const { return _slot; }

private:
  Ref<UserEquipModel> _data;
  Ref<DataEquip> _equip;
  int32_t _slot = 0;
  Handle<EquipIconView> _iconView;
  Handle<Button> _button;
  Handle<Node> _select, _lock;
  Handle<Text> _unlockPrice;
  FIELDS(_iconView, _button, _select, _lock, _unlockPrice)
};

/// A hero's rune slots in a row. Its piece is `RuneSlots`. Both ways to fill it have ended when they return.
class EquipRuneSlotView : public Component {
public:
  /// Those of the hero in play, with the next locked one. A tap on an open one selects it.
  Task<> InitializeAsync();
  /// Another player's.
  Task<> InitializeAsync(List<Ref<DataEquip>> runes);

  /// Nothing where no slot holds it.
  void UpdateView(const Ref<UserEquipModel>& rune);
  void UpdateView(int32_t slot, Ref<UserEquipModel> rune) { _items.at(size_t(slot))->UpdateView(std::move(rune)); }
  void UpdateViewForLock(int32_t unlockCount);
  void Select(int32_t slot);
  Observable<Handle<EquipRuneSlotViewItem>>& OnClick() { return _subjectClick; }

private:
  Subject<Handle<EquipRuneSlotViewItem>> _subjectClick;
  Subscriptions _dispose;
  std::vector<Handle<EquipRuneSlotViewItem>> _items;
  FIELDS(_items)
};
