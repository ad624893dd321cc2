#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/mission/PatrolRewardView.h"

/// What the squad has gathered since the last claim. A claim grants what the window shows.
class PatrolPopup : public PopupBase {
public:
  Task<> ShowAsync() override;
  Task<> InitializeAsync();
  bool UseBasePopupFrame() const override { return false; }

private:
  void Tick();
  void ShowRates();
  void ShowLock();
  Task<> ClaimAsync();

  int32_t _patrolTime = 0;  // the minutes that show
  bool _isClaiming = false;

  Handle<PatrolRewardView> _rewards;
  Handle<Text> _desc, _tip, _txtTotalTime, _rewardRemainTime;
  std::vector<Handle<Node>> _rateRoots;  // experience or chests, then two items
  std::vector<Handle<Image>> _rateIcons;
  std::vector<Handle<Text>> _rateTexts;
  Handle<Button> _btn_reward, _btn_fastRewrad, _btn_close;
  Handle<Node> _rewardLock;
  FIELDS(_rewards, _desc, _tip, _txtTotalTime, _rewardRemainTime, _rateRoots, _rateIcons, _rateTexts, _btn_reward,
         _btn_fastRewrad, _btn_close, _rewardLock)
};
