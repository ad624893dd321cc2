/*
 * Declares the status window as a set of hooks for AbilityUpgradePopup, which drives the buying,
 * plus an exchange button of its own.
 */
#pragma once
#include "ui/kit/price/AbilityUpgradePopup.h"

using AscendStatusUpPopupItem = AbilityUpgradeRow;

/// Sells lasting stats for the status points that ascensions pay.
class AscendStatusUpPopup : public AbilityUpgradePopup {
public:
  AscendStatusUpPopup();
  Task<> ShowAsync() override;

private:
  // The item that prices are paid in, also the one that the exchange hands out.
  int32_t PointItem() const override;
  int32_t MostLevelsAtOnce() const override;
  List<Ref<DataAbilityUpgrade>> Upgrades() const override;
  std::string WhyUseless(const DataAbilityUpgrade& status) const override;
  void Raise(int32_t id, int32_t levels, int64_t price, const Ref<UserItemModel>& points) override;
  Task<> ExchangeAsync();

  Handle<Button> _exchange;
  Handle<Node> _tabX100;
  FIELDS(_exchange, _tabX100)
};
