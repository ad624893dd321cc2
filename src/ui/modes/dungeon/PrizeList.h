#pragma once
#include "engine/ui/widgets/Text.h"
#include "ui/kit/RowCopies.h"
#include "ui/reward/RewardIconView.h"

/// One thing that a mode pays, with its name and what it is good for.
class PrizeRow : public Component {
public:
  Task<> InitializeAsync(Ref<DataRewardItem> prize);
  FIELDS(_cell, _name, _use)

private:
  Handle<RewardIconView> _cell;
  Handle<Text> _name, _use;
};

/// All that a mode pays. Its piece is `ModePrizes`.
class PrizeList : public Component {
public:
  Task<> InitializeAsync(List<Ref<DataRewardItem>> prizes);
  FIELDS(_row)

private:
  RowCopies<PrizeRow> _rows;
  Handle<PrizeRow> _row;
};
