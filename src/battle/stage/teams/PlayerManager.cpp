/*
 * Runs the player's heroes and the pets and supporters that accompany them. A new hero enters both
 * `_heroes`, which decides on control and defeat, and `_teams`, in which targets are sought.
 * Commands go to the control hero, and most take for granted that there is one, so a hero must be
 * made before `Start`, `SetStartPosition` or a skill call. `ChangeHero` builds the replacement
 * while the old hero still exists, then moves enemies, camera, cool-downs and companions over to
 * it.
 */
#include "battle/stage/teams/PlayerManager.h"

#include "battle/character/allies/GoCharacterPet.h"
#include "battle/character/allies/GoCharacterSupporter.h"
#include "battle/character/effects/TimeEffectManager.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CooltimeManager.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/root/IEffectIcons.h"
#include "battle/skill/HeroSkillManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/view/BattleCamera.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "master/define/CharacterEnums.h"

namespace {
constexpr float CompanionRingRadius = 1.5f;
}

PlayerManager::PlayerManager(Handle<BattleManager> battleManager, Handle<MissileManager> missileManager,
                             const List<Ref<DataHeroSkill>>& selectSkills, Handle<IHeroController> controller)
    : HeroTeam(std::move(missileManager)),
      _battleManager(std::move(battleManager)),
      _controller(std::move(controller)) {
  // An own copy, so later changes to the caller's list don't alter what new heroes get.
  if (selectSkills) _selectSkills = selectSkills.Copy();
}

Handle<GoCharacterHero> PlayerManager::ControlHero() const {
  // Chosen on demand and then kept, so the player goes on steering the same hero when others join.
  // Death alone doesn't change the choice.
  if (!_currentHero && !_heroes.empty()) _currentHero = _heroes.First();
  return _currentHero;
}

bool PlayerManager::IsAllDie() const {
  // An empty handle counts as dead, so a destroyed hero can't hold up the end of the game.
  return std::ranges::all_of(_heroes.Items(), [](auto& hero) { return !hero || hero->IsDie(); });
}

Handle<GoCharacterBase> PlayerManager::GetClosestCharacter(Vec3 pos, Handle<GoCharacterBase> exclusive) const {
  return ClosestLiving(_teams, pos, nullptr, exclusive.get());
}

Task<Handle<GoCharacterHero>> PlayerManager::CreateHeroAsync(Ref<DataCharacterHero> data, Vec3 pos, bool isControl) {
  auto hero = co_await MakeHeroAsync(data, pos);
  _heroes.Add(hero);
  _teams.Add(hero);
  hero->GetNode().SetTag("Player");
  // Sent before the skills are initialised, so listeners can't count on them yet.
  if (isControl) _subjectControlHeroMade.Send(hero);
  hero->HeroSkillManager()->Initialize(_selectSkills);
  hero->TimeEffect()->ShowTimeEffectView(true);
  WatchHero(hero);
  // Not necessarily the new hero: during `ChangeHero` this is still the old one, and the pets move
  // over only at the end of the change.
  BindPetsTo(ControlHero());
  co_return hero;
}

void PlayerManager::WatchHero(Handle<GoCharacterHero> hero) {
  hero->OnDie().Subscribe(this, [this, hero](auto&&) {
    _subjectPlayerDie.Send();
    if (!IsAllDie() && hero == _currentHero) BindPetsTo(ControlHero());
  });
  hero->OnDieBefore().Subscribe(this, [this](Handle<GoCharacterBase> character) {
    _subjectDieBefore.Send(character);
    // Relies on `IsDie` being true already when this event comes; otherwise the last hero would
    // count as living and nothing would be sent.
    if (IsAllDie()) _subjectTimmingGameOver.Send(character);
  });
  hero->OnDamage().Subscribe(this, [this](const DamageInfo& hit) { _subjectDamage.Send(hit); });
}

void PlayerManager::BindPetsTo(Handle<GoCharacterHero> hero) {
  for (auto& pet : _pets) {
    if (pet) pet->PassTo(hero);
  }
}

// Needs a control hero. The old one is switched off at once but lives on through the wait, because
// its cool-downs are read afterwards.
Task<> PlayerManager::ChangeHero(Ref<DataCharacterHero> dataCharacterHero) {
  auto old = ControlHero();
  old->GetNode().SetActive(false);
  old->TimeEffect()->Clear();
  old->StopLogic();
  // First, as both figures may stand on the same data, from which the old skills take back what they gave.
  old->HeroSkillManager()->ReleaseSkill();
  _battleManager->TimeEffectView()->Clear();            // the new hero's skills show some icons at once
  const Vec3 ground = old->Position() * Vec3(1, 0, 1);  // it may be leaping over a rock
  auto hero = co_await CreateHeroAsync(dataCharacterHero, _battleManager->Util()->GetNearestPosition(ground), true);

  // No wait follows from here on, so the rest of the exchange runs in one go.
  _battleManager->EnemyManager()->SetAiTarget(hero);
  old->HideHpBar();
  _heroes.Remove(old);
  _teams.Remove(old);
  _currentHero = hero;
  _battleManager->Camera()->Follow(&hero->GetNode(), false);
  // Comes before the event, so that its listeners find the running cool-downs, and before the old
  // node is destroyed.
  hero->Cootime()->CopyData(*old->Cootime());
  _subjectChangeHero.Send(hero);
  old->ReleaseForSceneMove();
  old->GetNode().Destroy();

  // Must follow the change of `_currentHero`, or the controller would go to the old hero.
  ControlOn();
  // Drops empty handles, since loops such as the one in `Start` call each hero without a check.
  _heroes.RemoveIf([](auto& member) { return !member; });
  _teams.RemoveIf([](auto& member) { return !member; });
  BindPetsTo(hero);
  for (auto& supporter : _supporters) supporter->PassTo(hero);
}

Task<> PlayerManager::ReviveAsync(float rate, bool invincible) {
  co_await HeroTeam::ReviveAsync(rate, invincible);
  Vec3 center = ControlHero()->GetPosition(E_CharacterPosition::Center);
  _battleManager->Util()->CreateEffectAsync("fx_enemy_disappear", center, 2, nullptr, 1).Forget();
  // The effect above runs on by itself, but control returns only when this has ended.
  co_await ControlHero()->ChangeNormalAsync();
  ControlOn();
}

void PlayerManager::RemovePet(int32_t petId) {
  // Passes over summoned pets, even those with the same id.
  RemovePet(_pets.Find([&](auto& pet) { return pet && !pet->IsSummoned() && pet->DataPet()->Id() == petId; }));
}

void PlayerManager::ClearPet() {
  // Walks a copy, as removing a pet may change `_pets` during the loop.
  for (auto& pet : _pets.Copy()) RemovePet(pet);
}

void PlayerManager::Clear() {
  for (auto& hero : _heroes) {
    if (hero) hero->GetNode().Destroy();
  }
  _heroes.Clear();
}

void PlayerManager::SetStartPosition(Vec3 pos) {
  ControlHero()->GetNode().SetPosition(pos);
  Members companions;
  for (auto& pet : _pets) companions.Add(pet);
  for (auto& supporter : _supporters) companions.Add(supporter);
  // Done before counting, so that empty handles leave no gaps in the ring.
  companions.RemoveIf([](auto& companion) { return !companion; });
  for (int32_t i = 0; i < companions.Count(); ++i) {
    // Four companions stand at 0, 90, 180 and 270 degrees, the first straight ahead. Without any
    // the loop doesn't run, so nothing is divided by zero.
    Vec3 offset = Rotate(AngleAxis(float(i) * 360 / float(companions.Count()), Up), Forward * CompanionRingRadius);
    companions[i]->GetNode().SetPosition(_battleManager->Util()->GetNearestPosition(pos + offset));
  }
}

void PlayerManager::Start() {
  ControlOn();
  for (auto& hero : _heroes) hero->AttackMode(true);
  StartPet();
  StartSupporter();
}

template <class Companion>
void PlayerManager::StartCompanions(const List<Handle<Companion>>& companions) {
  auto& enemies = _battleManager->EnemyManager()->Characters();
  // The enemy that joined first, not the nearest. Without enemies the companions start with a null
  // target.
  Handle<GoCharacterBase> first = enemies.empty() ? nullptr : enemies.First();
  for (auto& companion : companions) {
    companion->SetAiTarget(first);
    companion->PassTo(ControlHero());
    companion->StartAI().Forget();
  }
}

void PlayerManager::StartPet() { StartCompanions(_pets); }

void PlayerManager::StartSupporter() { StartCompanions(_supporters); }

void PlayerManager::ControlOn() { ControlHero()->ControlOn(_controller); }

// Returns while the skill is still running.
void PlayerManager::ExecuteActiveSkill(Ref<DataHeroActiveSkill> skill) { ControlHero()->SkillAsync(skill).Forget(); }

void PlayerManager::ActiveSkillTouchUp(const Ref<DataHeroActiveSkill>& skill) {
  ControlHero()->ActiveSkillTouchUp(skill);
}

void PlayerManager::TagSkillLock() {
  ++_tagLockCount;
  _subjectSkillLock.Send(true);
}

// After two locks the first unlock leaves 1 and sends true, the second leaves 0 and sends false.
// Call it exactly once for each `TagSkillLock`.
void PlayerManager::TagSkillUnlock() { _subjectSkillLock.Send(--_tagLockCount > 0); }

void PlayerManager::SupporterJoined(Handle<GoCharacterSupporter> supporter) { _subjectSupporterAdded.Send(supporter); }

void PlayerManager::SupporterLeaves(Handle<GoCharacterSupporter> supporter) {
  _subjectSupporterRemoved.Send(supporter);
}
