#pragma once
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "framework/popup/PopupBase.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "ui/kit/RowCopies.h"
#include "ui/reward/RewardListView.h"

class Button;
class DataAccountSkill;
class DataMonthlyFee;
class DataRewardItem;
class ScrollView;
class Text;
class UserMonthlyFeeModel;

/// One lasting bonus of a pass.
class MonthlyFeePopupItemSkill : public Component {
  Handle<Text> _title;
  FIELDS(_title)

public:
  void Initialize(const DataAccountSkill& skill);
};

/// One monthly pass. Its button buys it, or claims a day while it runs.
class MonthlyFeePopupItem : public Component {
public:
  Task<> InitializeAsync(Ref<DataMonthlyFee> data, bool isActive);
  Task<> InitializeAsync(Ref<UserMonthlyFeeModel> model);
  /// The day to claim next, and whether it is due.
  void UpdateView();

  const Ref<DataMonthlyFee>& Data() const { return _data; }
  /// Null while the pass doesn't run.
  const Ref<UserMonthlyFeeModel>& Model() const { return _model; }
  Observable<>& OnClick() { return ButtonClickEventHelper::OnClickEvent(_btn_Reward); }

private:
  void ShowTime();

  Ref<DataMonthlyFee> _data;
  Ref<UserMonthlyFeeModel> _model;
  RowCopies<MonthlyFeePopupItemSkill> _caches;
  Subscription _countdown;

  Handle<MonthlyFeePopupItemSkill> _skillTemplate;
  Handle<RewardListView> _rewardDirect, _rewardDaily;
  Handle<Text> _title, _remainTime, _deactiveText, _txtBuy;
  Handle<Button> _btn_Reward;
  Handle<Node> _buttonLock, _activeMark, _priceGround;
  FIELDS(_skillTemplate, _rewardDirect, _rewardDaily, _title, _remainTime, _deactiveText, _txtBuy, _btn_Reward,
         _buttonLock, _activeMark, _priceGround)
};

/// Sells the monthly passes and pays their days out, one for each touch.
class MonthlyFeePopup : public PopupBase {
public:
  /// Whether a pass that it lists runs and has a day to claim.
  static bool IsClaimDue();

  Task<> ShowAsync() override;

private:
  using Rewards = List<Ref<DataRewardItem>>;

  Task<> ClickAsync(Handle<MonthlyFeePopupItem> item);
  // Both answer what they have given.
  Task<std::optional<Rewards>> BuyAsync(Ref<DataMonthlyFee> data);
  std::optional<Rewards> Claim(const Ref<UserMonthlyFeeModel>& pass) const;

  bool _isShopProcess = false;

  std::vector<Handle<MonthlyFeePopupItem>> _templates;  // used in turn
  Handle<Button> _btn_close;
  Handle<ScrollView> _scroll;
  FIELDS(_templates, _btn_close, _scroll)
};
