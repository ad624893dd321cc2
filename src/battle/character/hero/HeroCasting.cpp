#include "battle/character/hero/HeroCasting.h"

#include "battle/character/CharacterAnimation.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/hero/HeroDash.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/skill/active/ActiveSkillPlayerBase.h"

Task<> HeroCasting::SkillAsync(Ref<DataHeroActiveSkill> skill) {
  bool isPreparing = _generating && !_generating->IsDone();
  if (isPreparing || IsPlaying() || !_hero->StatusHero()->IsMana(skill)) co_return;

  bool hasMotion = skill->Master()->MotionIndex >= 1;
  if (hasMotion) MakeRoomForMotion(*skill);
  if (auto change = _dicChangeSkillMissile.Find(skill->Id())) {
    skill->ChangeMissileScript(change->Script, change->Damage, change->AttackType, change->NoMotion);
  }
  _hero->_subjectActiveSkill.Send();

  _generating = ActiveSkillPlayerBase::GenerateAsync(_hero, skill);
  auto player = co_await *_generating;
  _generating.reset();
  _curActiveSkill = player;
  if (!player) {
    if (hasMotion) _hero->AttackMode(true);  // no cast will end and send it back to the fight
    co_return;
  }
  player->FirstSetting();
  if (player->IsUseStartMana()) PayAtStart(skill);
  co_await player->PlayAsync();
  _hero->_subjectActiveSkillEnd.Send();
}

void HeroCasting::MakeRoomForMotion(DataHeroActiveSkill& skill) {
  _hero->StopTree();
  _hero->Animation()->AttackNormal(false);
  if (_hero->IsDash()) _hero->_dash->AnnounceEnd();
  skill.RestoreMissileScript();
  _hero->StopAllCoroutineByLark();
  _hero->Stop();
}

void HeroCasting::PayAtStart(const Ref<DataHeroActiveSkill>& skill) {
  _hero->StatusHero()->UseMana(skill);
  _hero->SendActiveSkillEventForHeroSkill(skill);
  _hero->SendActiveSkillEventForMissileProb(skill);
  _hero->SendActiveSkillEventForMissileByHoldRepeat(skill);
}

bool HeroCasting::IsPlaying() const { return _curActiveSkill && _curActiveSkill->IsPlaying(); }

void HeroCasting::Stop() {
  if (IsPlaying()) _curActiveSkill->Stop();
}

void HeroCasting::StopAndForget() {
  if (IsPlaying()) std::exchange(_curActiveSkill, nullptr)->Stop();
}

void HeroCasting::TouchUp() {
  if (IsPlaying() && _curActiveSkill->IsHoldSkill()) _curActiveSkill->Stop();
}
