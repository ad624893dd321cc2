#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"

/// Tells what the squad has gathered while the player was away. It grants nothing, and only its two buttons close it.
class OfflineRewardPopup : public PopupBase {
public:
  /// True where the player has watched an advert for more coins.
  Task<bool> ShowAsync(int32_t killCount, int64_t resultCoin, int32_t chestCount, int32_t totalMinute);
  bool UseBasePopupFrame() const override { return false; }

private:
  void ShowTime(int32_t totalMinute);
  void ShowGains(int32_t killCount, int64_t resultCoin, int32_t chestCount);
  Task<> ClaimWithAdvert(Completion<> watched);

  bool _isAdvertPlaying = false;

  Handle<Node> _rewardCoinRoot, _rewardChestRoot, _chestZeroRoot;
  Handle<Image> _chestImage;
  Handle<Text> _tip, _desc, _resultCoin, _resultTreasure, _txtReward2x, _offlineTimeText;
  Handle<Button> _btn_reward, _btn_reward2x;
  FIELDS(_rewardCoinRoot, _rewardChestRoot, _chestZeroRoot, _chestImage, _tip, _desc, _resultCoin, _resultTreasure,
         _txtReward2x, _btn_reward, _btn_reward2x, _offlineTimeText)
};
