/*
 * Plays one active skill at a time, from the mana check to the end event. SkillAsync takes the
 * hero over if the skill has a motion, applies the latest missile change, has a player made and
 * waits for it. When the cast ends or breaks off, FightOn sends the hero back to the fight,
 * provided the mode is still Casts.
 */
#include "battle/character/hero/HeroCasting.h"

#include <algorithm>

#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/skill/active/ActiveSkillPlayerBase.h"
#include "framework/util/DisposeObject.h"

Task<> HeroCasting::SkillAsync(Ref<DataHeroActiveSkill> skill) {
  if (!_hero->CanAct() || IsPlaying() || !_hero->StatusHero()->IsMana(skill)) co_return;
  // A skill without a motion leaves the mode as it is, so it can be cast while the hero is
  // steered.
  if (skill->Master()->MotionIndex >= 1 && !_hero->Enter(GoCharacterHero::Mode::Casts)) co_return;
  _keepsTarget = false;
  skill->RestoreMissileScript();  // another change may have ended since its last cast
  // Searched from the back: of two changes for a skill the later counts, and once that is removed,
  // the earlier does again.
  auto change =
      std::ranges::find(_missileChanges.rbegin(), _missileChanges.rend(), skill->Id(), &MissileChange::SkillId);
  if (change != _missileChanges.rend()) {
    skill->ChangeMissileScript(change->Script, change->Damage, change->AttackType, change->NoMotion);
  }
  _hero->_subjectActiveSkill.Send();

  auto player = co_await ActiveSkillPlayerBase::GenerateAsync(_hero, skill);
  _curActiveSkill = player;
  {
    // Runs on each way out of the block. Without a player both sides are null, so the hero isn't
    // left in Casts; after Break they differ, and Break has called FightOn itself.
    DisposeObject fightOn(nullptr, [&] {
      if (_curActiveSkill == player) FightOn();
    });
    if (!player) co_return;
    player->FirstSetting();
    if (player->IsUseStartMana()) PayAtStart(skill);
    co_await player->PlayAsync();
  }
  if (_hero) _hero->_subjectActiveSkillEnd.Send();
}

void HeroCasting::RemoveMissileChange(int32_t skillId, const std::string& script) {
  auto change = std::ranges::find_if(_missileChanges,
                                     [&](auto& other) { return other.SkillId == skillId && other.Script == script; });
  if (change != _missileChanges.end()) _missileChanges.erase(change);
}

void HeroCasting::PayAtStart(const Ref<DataHeroActiveSkill>& skill) {
  _hero->StatusHero()->UseMana(skill);
  _hero->SendActiveSkillEventForHeroSkill(skill);
  _hero->SendActiveSkillEventForMissileProb(skill);
  _hero->SendActiveSkillEventForMissileByHoldRepeat(skill);
}

/// Unless something else drives the hero by now.
void HeroCasting::FightOn() {
  if (_hero && _hero->_mode == GoCharacterHero::Mode::Casts) _hero->AttackMode(!_keepsTarget);
}

bool HeroCasting::LeadToFight() {
  if (!IsPlaying()) return false;
  _keepsTarget = true;
  // A cast without a motion is moved into Casts, or FightOn would do nothing at its end. Enter
  // doesn't break a cast for that mode.
  return _hero->_mode == GoCharacterHero::Mode::Casts || _hero->Enter(GoCharacterHero::Mode::Casts);
}

bool HeroCasting::IsPlaying() const { return _curActiveSkill && _curActiveSkill->IsPlaying(); }

void HeroCasting::Break() {
  if (!IsPlaying()) return;
  // Emptied before the stop, so that the end of SkillAsync doesn't call FightOn a second time.
  std::exchange(_curActiveSkill, nullptr)->Stop();
  FightOn();
}

void HeroCasting::TouchUp(const DataHeroActiveSkill& skill) {
  // The player stays in place, so the end of SkillAsync still recognises it and fights on.
  if (IsPlaying() && _curActiveSkill->IsHoldSkill() && _curActiveSkill->Data()->Id() == skill.Id())
    _curActiveSkill->Stop();
}
