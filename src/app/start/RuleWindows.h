/*
 * Implements IRuleWindows, so that the rules depend on that port and not on the widgets.
 * App::InitializeAsync sets one instance at the start, and it keeps no state between calls.
 */
#pragma once
#include "domain/data/reward/DataRewardItem.h"
#include "domain/ports/IRuleWindows.h"
#include "domain/userdata/recovery/UserRecoveryEntity.h"

/// Opens the windows that the rules ask for. Rewards show only during a battle.
class RuleWindows : public IRuleWindows {
public:
  Task<> ShowReward(Ref<DataRewardItem> reward, std::string title) override;
  Task<> ShowReward(List<Ref<DataRewardItem>> rewards, std::string title, bool showTreasureAni) override;
  Task<> ShowRewardMulti(List<Ref<DataRewardItem>> rewards, std::string title, bool showTreasureAni) override;
  Task<> ShowOpened(std::string contents, std::string message, int32_t autoClose) override;
  // The bool is the window's own answer, passed on unchanged; the same holds for
  // ShowBuyConfirmPopup.
  Task<bool> ShowRecoverySelectPopup(Ref<UserRecoveryModel> model) override;
  Task<bool> ShowBuyConfirmPopup(E_RecoveryType type, int32_t gemPrice, int32_t limit, int32_t useCount) override;
  Task<> ShowRankEventInfoPopup(Ref<DataRankEvent> data, List<Ref<DataRank>> ranks, Ref<DataRank> myRank) override;
};
