/*
 * Keeps the coins and gems, and adds to them as monsters fall.
 */
#include "sample/hud/Purse.h"

#include "sample/battle/Campaign.h"

namespace {
Handle<Purse> current;
}

Purse& Purse::Current() { return *current; }

void Purse::Awake() {
  current = this;
  Campaign::Current().OnMonsterFall().Subscribe(this, [this] {
    Coins.Set(Coins + _coinsForMonster);
    // With 8 monsters for a gem, the 8th and the 16th bring one.
    if (++_fallen % _monstersForGem == 0) Gems.Set(Gems + 1);
  });
}

bool Purse::Pay(int64_t coins) {
  if (Coins < coins) return false;
  Coins.Set(Coins - coins);
  return true;
}
