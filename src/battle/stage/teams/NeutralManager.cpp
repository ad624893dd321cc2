/*
 * Makes the heroes of the neutral side, sets them on the player's hero and passes on what happens
 * to them. `CreateHeroAsync` loads a hero, enters it in the inherited member list and subscribes
 * to its events before it announces it. `Start` comes afterwards, as it gives a target and running
 * logic only to those already in the team.
 */
#include "battle/stage/teams/NeutralManager.h"

#include "battle/character/allies/GoCharacterPet.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/skill/HeroSkillManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "master/define/CharacterEnums.h"

NeutralManager::NeutralManager(Handle<BattlePrefabCache>, Handle<MissileManager> missileManager)
    : HeroTeam(std::move(missileManager)) {}

Handle<GoCharacterBase> NeutralManager::GetClosestCharacter(Vec3 pos, Handle<GoCharacterBase> exclusive) const {
  return ClosestOrFirst(_teams, pos, exclusive.get());
}

Handle<GoCharacterHero> NeutralManager::GetMainHero() const {
  for (auto& member : _teams) {
    if (auto hero = dynamic_cast<GoCharacterHero*>(member.get())) return hero;
  }
  return nullptr;
}

int32_t NeutralManager::FieldEnemyCount() const {
  // The cast leaves out members that are no heroes, so a surviving companion doesn't hold up
  // `OnEnemyAllDie`.
  return int32_t(std::ranges::count_if(_teams.Items(), [](auto& member) {
    auto hero = dynamic_cast<GoCharacterHero*>(member.get());
    return hero && !hero->IsDie();
  }));
}

Task<Handle<GoCharacterHero>> NeutralManager::CreateHeroAsync(Ref<DataCharacterHero> data, Vec3 pos) {
  Handle<GoCharacterHero> hero;
  // Set before the first wait, so that `IsExistEnemy` holds while the hero loads.
  _isLoading = true;
  try {
    hero = co_await MakeHeroAsync(data, pos, "Enemy");
    co_await hero->SetAI("Player/HeroForPvp");
  } catch (...) {
    _isLoading = false;
    // Reached with a hero only if `SetAI` fails. It isn't in `_teams` yet, so its node has to go
    // here.
    if (hero) hero->GetNode().Destroy();
    throw;
  }
  AddMember(hero, pos);
  // Cleared only after the hero has joined, or there would be a moment in which no enemy seems to
  // exist.
  _isLoading = false;
  hero->HeroSkillManager()->Initialize({});
  _subjectSpawned.Send(hero);
  co_return hero;
}

void NeutralManager::AddMember(Handle<GoCharacterHero> hero, Vec3 pos) {
  Node& node = hero->GetNode();
  node.SetPosition(pos);
  node.SetForward(-Forward);
  _teams.Add(hero);
  WatchHero(hero);
  hero->SetMyTeam(E_Team::Neutral);
  node.SetTag("Neutral");
  hero->SetAiTarget(BattleManager::PlayersHero());
  node.SetActive(true);
}

void NeutralManager::WatchHero(const Handle<GoCharacterHero>& hero) {
  hero->OnCollisionDamage().Subscribe(
      this, [this, hero](ICollisionAttacker& attacker) { _subjectCollisionDamage.Send(hero, attacker); });
  hero->OnDamage().Subscribe(this, [this](const DamageInfo& hit) { _subjectDamage.Send(hit); });
  hero->OnDieBefore().Subscribe(this, [this](Handle<GoCharacterBase> dying) { _subjectDieBefore.Send(dying); });
  // Of two heroes, the first to die sends only `OnEnemyDie`, the second both events. One that is
  // still loading holds the second event back.
  hero->OnDie().Subscribe(this, [this](auto&&) {
    _subjectEnemyDie.Send();
    if (!IsExistEnemy()) _subjectEnemyAllDie.Send();
  });
}

void NeutralManager::Start() {
  auto opponent = BattleManager::PlayersHero();
  if (!opponent) return;
  // Targets come first, so that the logic started below finds one.
  SetAiTarget(opponent);
  for (auto& member : _teams) {
    if (member) member->StartLogicAsync().Forget();
  }
  for (auto& pet : _pets) pet->StartAI().Forget();
}

void NeutralManager::SetAiTarget(Handle<GoCharacterBase> characterBase) {
  for (auto& member : _teams) {
    if (member) member->SetAiTarget(characterBase);
  }
}
