#pragma once
#include "ui/equipment/EquipInventoryPopup.h"
#include "ui/equipment/rune/EquipRuneSlotView.h"

class UserItemModel;

/// Where the player sets runes into the hero's slots, levels, locks and sells them, and buys further slots.
class EquipRunePopup : public EquipInventoryPopup {
public:
  using EquipInventoryPopup::ShowAsync;
  /// Ends when the window has closed.
  Task<> ShowAsync(int32_t slot);
  /// The first empty one, while there is a rune of a kind that isn't worn: in a full one it would take another's place.
  static int32_t SlotForTheNext();

private:
  using Runes = List<Ref<UserEquipModel>>;

  Ref<UserEquipModel> Worn() const override;
  EquipListViewData::Entries Others() const override;
  bool Wear(const Ref<UserEquipModel>& rune) override;
  void ShowLevelUpPrice() override;
  void ShowButtons(const Ref<UserEquipModel>& rune) override;

  static Ref<UserItemModel> Flour();
  static bool IsSlotted(const UserEquipModel& rune);
  bool IsMultiSell() const { return _multiSellButtonRoot->IsSelfActive(); }

  void Listen();
  void AnswerListTap(EquipListViewItem& cell);
  void AnswerSlotTap(int32_t slot);
  void UnEquip();
  Task<bool> LevelUpAsync();
  Task<bool> UnlockSlotAsync(int32_t slot);
  void SetMultiSell(bool isOn);
  void UnCheck(EquipListViewData& entry);
  Task<bool> Sell(Runes runes);

  int32_t _currentSlot = 0;
  Runes _multiList;

  Handle<EquipRuneSlotView> _runeSlotView;
  Handle<Node> _multiSellButtonRoot;
  Handle<Button> _unEquip, _multiSellMode, _multiSellConfirm, _multiSellCancel;
  FIELDS(_runeSlotView, _multiSellButtonRoot, _unEquip, _multiSellMode, _multiSellConfirm, _multiSellCancel)
};
