#pragma once
#include <string>

#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/reward/DataTreasure.h"
#include "domain/userdata/recovery/UserRecoveryEntity.h"
#include "engine/ui/widgets/Text.h"
#include "ui/kit/dialogs/BuyConfirmBase.h"

/// Asks whether to buy something for a count of one item, and answers true for yes. It neither checks nor takes the
/// price.
class BuyConfirmPopup : public BuyConfirmBase {
public:
  /// A refill for gems. A limit below 1 is none.
  Task<bool> ShowAsync(E_RecoveryType recoveryType, int32_t needGem, int32_t limitCount, int32_t currentCount);
  Task<bool> ShowAsync(std::string title, Ref<DataRewardItem> data, int32_t needItem, int32_t needCount);
  Task<bool> ShowAsync(std::string title, List<Ref<DataRewardItem>> datas, int32_t needItem, int32_t needCount,
                       std::string desc = "");
  /// For ascension points.
  Task<bool> ShowAsync(Ref<DataAscendUpgrade> data, int32_t needCount);
  /// A chest; with `showPayGem` it tells the player's paid gems from the free ones.
  Task<bool> ShowAsync(std::string title, std::string desc, Ref<DataTreasure> data, int32_t needItem, int32_t needCount,
                       bool showPayGem);

private:
  Task<bool> CommonAsync(int32_t needItemId, int32_t needCount, bool showPayGem);

  Handle<Node> _payGemRoot;
  Handle<Text> _free, _pay;
  FIELDS(_payGemRoot, _free, _pay)
};
