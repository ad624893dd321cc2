/*
 * Turns each request of the rules into a window and hands its task back. Rewards go through the
 * PanelManager and need a session; the other windows are opened directly by OpenWindow, with or
 * without one.
 */
#include "app/start/RuleWindows.h"

#include "base/App.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/dialogs/BuyConfirmPopup.h"
#include "ui/kit/dialogs/ContentsOpenPopup.h"
#include "ui/main/PanelManager.h"
#include "ui/mission/RecoveryPopups.h"
#include "ui/modes/ranking/RankEventInfoPopup.h"

Task<> RuleWindows::ShowReward(Ref<DataRewardItem> reward, std::string title) {
  // Without a session the task ends at once and without an error, so the caller goes on as though
  // the reward had been shown. The session is looked at once, before the window opens. Reward and
  // title are taken by value, and so live in the coroutine until the window's task is done.
  if (App::Session()) co_await PanelManager::Instance()->ShowReward(reward, title);
}

Task<> RuleWindows::ShowReward(List<Ref<DataRewardItem>> rewards, std::string title, bool showTreasureAni) {
  if (App::Session()) co_await PanelManager::Instance()->ShowReward(rewards, title, showTreasureAni);
}

Task<> RuleWindows::ShowRewardMulti(List<Ref<DataRewardItem>> rewards, std::string title, bool showTreasureAni) {
  if (App::Session()) co_await PanelManager::Instance()->ShowRewardMulti(rewards, title, showTreasureAni);
}

Task<> RuleWindows::ShowOpened(std::string contents, std::string message, int32_t autoClose) {
  // Nothing is left to do after the window, so its task is returned as it is, without a coroutine
  // around it.
  return OpenWindow<ContentsOpenPopup>(contents, message, autoClose);
}

Task<bool> RuleWindows::ShowRecoverySelectPopup(Ref<UserRecoveryModel> model) {
  return OpenWindow<RecoverySelectPopup>(model);
}

Task<bool> RuleWindows::ShowBuyConfirmPopup(E_RecoveryType type, int32_t gemPrice, int32_t limit, int32_t useCount) {
  return OpenWindow<BuyConfirmPopup>(type, gemPrice, limit, useCount);
}

Task<> RuleWindows::ShowRankEventInfoPopup(Ref<DataRankEvent> data, List<Ref<DataRank>> ranks, Ref<DataRank> myRank) {
  return OpenWindow<RankEventInfoPopup>(data, ranks, myRank);
}
