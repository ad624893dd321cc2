#pragma once
#include "domain/data/reward/DataRewardItem.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/kit/price/PayNeedCountView.h"
#include "ui/mission/PatrolRewardView.h"

/// Pays some hours of patrol at once: free the first time each day, then for gems, or for an advert. The patrol itself
/// goes on gathering.
class PatrolFastPopup : public PopupBase {
public:
  Task<> ShowAsync() override;
  Task<> InitializeAsync();
  /// Grants what shows.
  Task<> RewardAsync();
  static int32_t GetFastLimitCount();
  static int32_t GetFastRemainCount();
  bool UseBasePopupFrame() const override { return false; }

private:
  /// Checks, takes the price and counts the patrol; false where it is refused.
  using Payment = Task<bool> (PatrolFastPopup::*)();
  Task<bool> PayWithGemsAsync();
  Task<bool> BuyAsync(int32_t price);
  Task<bool> PayWithAdvertAsync();
  Task<> PressAsync(Payment payment);

  bool _processReward = false;
  List<Ref<DataRewardItem>> _rewardItems;

  Handle<PatrolRewardView> _rewards;
  Handle<Text> _desc, _remainFastCount, _remainAdCount, _txtReward;
  Handle<PayNeedCountView> _price;
  Handle<Button> _btn_adReward, _btn_fastRewrad, _btn_close;
  FIELDS(_rewards, _desc, _remainFastCount, _remainAdCount, _txtReward, _price, _btn_adReward, _btn_fastRewrad,
         _btn_close)
};
