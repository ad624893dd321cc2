#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "framework/ui/TabButtonController.h"
#include "ui/hero/VarkelUpgradeAbilityView.h"
#include "ui/kit/RowCopies.h"
#include "ui/kit/price/AbilityUpgradeRow.h"

class DataVarkelUpgrade;
class UserCharacterModel;
class UserDataModel;
class UserItemModel;
class UserVarkelUpgradeModel;
class UserVarkelUpgradeUseCase;

class VarkelUpgradePopupItem : public AbilityUpgradeRow {
public:
  void Initialize(Ref<DataVarkelUpgrade> data, int32_t payItemId);
  const Ref<DataVarkelUpgrade>& Data() const { return _data; }

private:
  Ref<DataVarkelUpgrade> _data;
};

/// Sells lasting upgrades for hero points, and takes them all back for gems. Their total level raises their caps and
/// opens the slots of the second tab, where traits are rolled.
class VarkelUpgradePopup : public PopupBase {
public:
  Task<> ShowAsync(Ref<UserDataModel> user, Ref<UserCharacterModel> character);
  /// The levels that one tap buys.
  int32_t GetCurrentAddLevel() const;
  void UpdateView();
  void UpdateAddLevelView();
  void InitializeShop();
  Task<> Upgrade(Handle<VarkelUpgradePopupItem> row);

private:
  void WireTabs();
  void ShowTab(int32_t index);
  void UpdateRows();
  /// As they are stored now: the battle goes on, and may bring more.
  Ref<UserItemModel> HeldPoints() const;
  void StorePoints(const Ref<UserItemModel>& points);
  void UpdateHero();
  Task<> AskResetAsync();
  Task<> ResetAsync(int32_t price);

  Ref<UserDataModel> _userModel;
  Ref<UserCharacterModel> _charcterModel;
  Ref<UserVarkelUpgradeUseCase> _useCase;
  List<Ref<UserVarkelUpgradeModel>> _userUpgrades;
  RowCopies<VarkelUpgradePopupItem> _caches;
  bool _isResetting = false;

  Handle<Text> _totalLevel, _level, _txtResetPrice, _runeCount;
  Handle<Image> _runeImg;
  Handle<Button> _btn_close, _reset;
  Handle<Slider> _level_slider;
  Handle<Node> _upgradeRoot;
  Handle<VarkelUpgradeAbilityView> _abilityView;
  Handle<TabButtonController> _tab, _tabLevel;
  Handle<VarkelUpgradePopupItem> _template;
  FIELDS(_totalLevel, _level, _txtResetPrice, _runeImg, _runeCount, _btn_close, _level_slider, _upgradeRoot,
         _abilityView, _reset, _tab, _tabLevel, _template)
};
