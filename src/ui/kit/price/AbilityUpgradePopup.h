#pragma once
#include <string>

#include "framework/popup/PopupBase.h"
#include "framework/ui/TabButtonController.h"
#include "ui/kit/HoldToRepeat.h"
#include "ui/kit/RowCopies.h"
#include "ui/kit/price/AbilityUpgradeRow.h"

enum class E_Localize : int32_t;
class UserItemModel;

/// Sells abilities level by level for points, one, ten or a hundred levels a tap, and goes on while the button is held.
/// Those who derive from it say which abilities and which points, and keep what was bought.
class AbilityUpgradePopup : public PopupBase {
public:
  /// Ends when the window has closed.
  Task<> ShowAsync() override;
  /// The levels that one tap buys.
  int32_t GetCurrentAddLevel() const;
  void InitializeShop();
  /// Shows everything as it is stored now.
  virtual void UpdateView();
  Task<> Upgrade(Handle<AbilityUpgradeRow> row);

protected:
  /// The name under which the device remembers how many levels a tap buys, and what is said at the cap.
  AbilityUpgradePopup(std::string stepKey, E_Localize atCap) : _stepKey(std::move(stepKey)), _atCap(atCap) {}

  virtual int32_t PointItem() const = 0;
  virtual int32_t MostLevelsAtOnce() const { return 100; }
  virtual List<Ref<DataAbilityUpgrade>> Upgrades() const = 0;
  /// Why a level of it would be of no use now; empty where it is of use.
  virtual std::string WhyUseless(const DataAbilityUpgrade&) const { return ""; }
  /// The price has been paid from these points: stores so many levels more, tells hero and battle, and logs.
  virtual void Raise(int32_t id, int32_t levels, int64_t price, const Ref<UserItemModel>& points) = 0;

  /// As they are stored now: the battle goes on, and may bring more.
  Ref<UserItemModel> HeldPoints() const;

private:
  /// False, and nothing happens, where it can't be paid, is at its cap or would be of no use. The caller saves.
  bool Buy(Handle<AbilityUpgradeRow> row);
  /// What has an ability, in order, with the price of the present step.
  List<Ref<DataAbilityUpgrade>> Offer() const;

  std::string _stepKey;
  E_Localize _atCap;
  RowCopies<AbilityUpgradeRow> _caches;
  HoldToRepeat _hold;

  Handle<Text> _pointCount;
  Handle<Image> _pointIcon;
  Handle<Button> _btn_close;
  Handle<TabButtonController> _steps;
  Handle<AbilityUpgradeRow> _template;
  FIELDS(_pointCount, _pointIcon, _btn_close, _steps, _template)
};
