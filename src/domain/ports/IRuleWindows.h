#pragma once
#include "domain/ports/Port.h"
#include "engine/core/List.h"
#include "engine/core/Task.h"

class DataRank;
class DataRankEvent;
class DataRewardItem;
class UserCharacterModel;
class UserDataModel;
class UserRecoveryModel;
enum class E_RecoveryType : int32_t;

/// The windows that the rules open. Each call ends when its window has closed; where there are no windows it ends at
/// once, and a question is answered with no.
class IRuleWindows : public Port<IRuleWindows> {
public:
  virtual Task<> ShowReward(Ref<DataRewardItem> reward, std::string title) { co_return; }
  virtual Task<> ShowReward(List<Ref<DataRewardItem>> rewards, std::string title, bool showTreasureAni) { co_return; }
  virtual Task<> ShowRewardMulti(List<Ref<DataRewardItem>> rewards, std::string title, bool showTreasureAni) {
    co_return;
  }

  /// Presents a part of the game that has opened. With `autoClose` above 0 the window closes by itself after so many
  /// seconds.
  virtual Task<> ShowOpened(std::string contents, std::string message, int32_t autoClose) { co_return; }

  /// Offers the refills of a counter and makes the chosen one. True where one was made.
  virtual Task<bool> ShowRecoverySelectPopup(Ref<UserRecoveryModel> model) { co_return false; }
  /// Asks whether to refill a counter for gems.
  virtual Task<bool> ShowBuyConfirmPopup(E_RecoveryType type, int32_t gemPrice, int32_t limit, int32_t useCount) {
    co_return false;
  }
  virtual Task<> ShowRankEventInfoPopup(Ref<DataRankEvent> data, List<Ref<DataRank>> ranks, Ref<DataRank> myRank) {
    co_return;
  }
};
