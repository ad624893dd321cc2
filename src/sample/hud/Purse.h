#pragma once
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"

/// What the player owns in the sample world.
class Purse : public Component {
public:
  static Purse& Current();

  Reactive<int64_t> Coins = 1284900, Gems = 3420;
  /// False where there is too little, and nothing is taken.
  [[nodiscard]] bool Pay(int64_t coins);

protected:
  void Awake() override;

private:
  int32_t _coinsForMonster = 125;
  int32_t _monstersForGem = 8;
  FIELDS(_coinsForMonster, _monstersForGem)

private:
  int32_t _fallen = 0;
};
