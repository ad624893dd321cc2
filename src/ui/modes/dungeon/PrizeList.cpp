/*
 * Fills one row for each prize and ends when all the rows are ready. The copies are resized to the
 * number of prizes, so row i shows prize i.
 */
#include "ui/modes/dungeon/PrizeList.h"

#include "base/screen/UIExtension.h"

Task<> PrizeRow::InitializeAsync(Ref<DataRewardItem> prize) {
  UIExtension::Set(_name, prize->Name());
  UIExtension::Set(_use, prize->Desc());
  co_await _cell->InitializeAsync(prize);
  _cell->HideRewardCount();  // how much it is, the fight decides
}

Task<> PrizeList::InitializeAsync(List<Ref<DataRewardItem>> prizes) {
  std::vector<Task<>> faces;
  for (size_t i = 0; auto& row : _rows.Resize(_row, prizes.size())) faces.push_back(row->InitializeAsync(prizes[i++]));
  return WhenAll(std::move(faces));
}
