/*
 * Counts fallen monsters and derives both level and gauge from that count.
 */
#include "sample/hud/PlayerCard.h"

#include "engine/scene/NodeTweens.h"
#include "sample/battle/Campaign.h"

void PlayerCard::Start() {
  Show();
  Campaign::Current().OnMonsterFall().Subscribe(this, [this] {
    ++_fallen;
    if (_fallen % _monstersForLevel == 0) ScaleTo(&GetNode(), 1.12f, 0.15f).Loop(2, true).On(Clock::Real);
    Show();
  });
}

void PlayerCard::Show() {
  // With the defaults, 58 fallen show level 24 and 0.64; 90 show level 25 and 0.
  _level->SetText(std::to_string(_firstLevel + _fallen / _monstersForLevel));
  _experience->SetValue(float(_fallen % _monstersForLevel) / float(_monstersForLevel));
}
