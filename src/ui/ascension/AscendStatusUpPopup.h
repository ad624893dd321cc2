#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "framework/ui/TabButtonController.h"
#include "ui/kit/RowCopies.h"
#include "ui/kit/price/AbilityUpgradeRow.h"

class DataAscendStatus;
class UserAscendStatusModel;
class UserAscendUpgradeUseCase;
class UserCharacterModel;
class UserDataModel;
class UserItemModel;

class AscendStatusUpPopupItem : public AbilityUpgradeRow {
public:
  void Initialize(Ref<DataAscendStatus> data);
  const Ref<DataAscendStatus>& Data() const { return _data; }

private:
  Ref<DataAscendStatus> _data;
};

/// Sells lasting stats for the status points that ascensions pay.
class AscendStatusUpPopup : public PopupBase {
public:
  Task<> ShowAsync(Ref<UserDataModel> user, Ref<UserCharacterModel> character);
  /// The levels that one tap buys.
  int32_t GetCurrentAddLevel() const;
  void InitializeShop();
  Task<> Upgrade(Handle<AscendStatusUpPopupItem> row);
  void UpdateView();

private:
  /// As they are stored now: the battle goes on, and may bring more.
  Ref<UserItemModel> HeldPoints() const;
  void ShowHeldPoints();
  Task<> ExchangeAsync();

  Ref<UserDataModel> _userModel;
  Ref<UserCharacterModel> _charcterModel;
  Ref<UserAscendUpgradeUseCase> _useCase;
  List<Ref<UserAscendStatusModel>> _userUpgrades;
  RowCopies<AscendStatusUpPopupItem> _caches;

  Handle<Text> _pointCount;
  Handle<Image> _pointIcon;
  Handle<Button> _btn_close, _exchange;
  Handle<TabButtonController> _tab;
  Handle<Node> _tabX100;
  Handle<AscendStatusUpPopupItem> _template;
  FIELDS(_pointCount, _pointIcon, _btn_close, _exchange, _tab, _tabX100, _template)
};
