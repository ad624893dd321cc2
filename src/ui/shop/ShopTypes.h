#pragma once

class BattleUI;

/// Makes the components of ui/shop known to prefabs, and tells others how its windows are opened.
void RegisterShopTypes();
/// The shop's tab, and the side buttons of advert buffs, monthly passes and growth passes.
void WireShop(BattleUI& ui);
