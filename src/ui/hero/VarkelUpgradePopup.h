#pragma once
#include "engine/ui/widgets/Slider.h"
#include "ui/hero/VarkelUpgradeAbilityView.h"
#include "ui/kit/price/AbilityUpgradePopup.h"

using VarkelUpgradePopupItem = AbilityUpgradeRow;

/// Sells lasting upgrades for hero points, and takes them all back for gems. Their total level raises their caps and
/// opens the slots of the second tab, where traits are rolled.
class VarkelUpgradePopup : public AbilityUpgradePopup {
public:
  VarkelUpgradePopup();
  Task<> ShowAsync() override;
  void UpdateView() override;
  void UpdateAddLevelView();

private:
  int32_t PointItem() const override;
  List<Ref<DataAbilityUpgrade>> Upgrades() const override;
  void Raise(int32_t id, int32_t levels, int64_t price, const Ref<UserItemModel>& points) override;
  Task<> AskResetAsync();
  Task<> ResetAsync(int32_t price);

  bool _isResetting = false;

  Handle<Text> _totalLevel, _level, _txtResetPrice;
  Handle<Button> _reset;
  Handle<Slider> _level_slider;
  Handle<VarkelUpgradeAbilityView> _abilityView;
  Handle<TabButtonController> _tab;
  FIELDS(_totalLevel, _level, _txtResetPrice, _reset, _level_slider, _abilityView, _tab)
};
