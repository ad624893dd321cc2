#pragma once
#include "engine/core/List.h"
#include "master/define/E_Localize.h"

class DataItem;

/// Tells the player what a price lacks, and where that comes from.
namespace Shortage {
void Tell(const DataItem& item, E_Localize reason = E_Localize::NotEnoughMaterial);
/// Whether the player can't pay this. The first item that is short is told.
bool Stops(const List<Ref<DataItem>>& price, E_Localize reason = E_Localize::NotEnoughMaterial);
/// Before the player is asked whether to pay so many.
bool StopsGems(int64_t price);
}  // namespace Shortage
