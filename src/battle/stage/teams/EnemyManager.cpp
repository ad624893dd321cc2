/*
 * Spawns enemies from pooled figures and follows each through one life. A spawn gets its figure
 * from the factory, is initialized, then entered in the field list and in a map of placements,
 * which holds its subscriptions and flags. Hits and deaths reported by the figure are passed on
 * through the team's own subjects. The living count falls when a death begins, while the figure
 * stays in both collections until the death ends. Clear also raises a counter by which spawns
 * still under way notice that they are too late.
 */
#include "battle/stage/teams/EnemyManager.h"

#include "battle/character/ICollisionAttacker.h"
#include "battle/character/effects/TimeEffectBase.h"
#include "battle/character/effects/TimeEffectManager.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatus.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/MissileManager.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattlePrefabCache.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/drops/EnemyLoot.h"
#include "battle/stage/teams/EnemyFactory.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/attack/DataMissileScript.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/raid/DataRaidBattleRoom.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/wave/DataStageWave.h"
#include "domain/data/wave/DataStagwWaveGroupManager.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_TimeEffect.h"
#include "master/define/SceneNames.h"
#include "master/define/StageEnums.h"
#include "master/mode/NoDieBossBattleMaster.h"
#include "master/stage/EnemyMaster.h"
#include "master/stage/StageBattleMaster.h"

namespace {

void ApplyModeToBoss(GoCharacterEnemy& boss, const BattleManager& battle) {
  auto& world = *battle.DataWorld();
  if (world.WorldType() == E_WorldType::NoDieBoss) {
    // A world index without an entry of its own uses the last entry of the list.
    auto level = NoDieBossBattleMaster::Get(world.Master()->Index);
    boss.SetNoDie((level ? level : NoDieBossBattleMaster::GetList().Last())->HpBarCount);
  }
  auto& raid = battle.SceneParam()->RaidData;
  if (world.WorldType() == E_WorldType::Raid && raid && raid->IsRaidBoss()) {
    boss.SetHpDivisionCount(GlobalConfigMaster::GetInt(E_GlobalConfig::RaidBossHpDivisionCount));
  }
}

/// However strong the hero is, it feels the blows of a boss to which it has neither lost nor won, but for the very
/// first. After a defeat, what the hero has gained since counts in full.
void MeasureWithHero(DataCharacterEnemy& boss, const BattleManager& battle) {
  const DataWorld& world = *battle.DataWorld();
  const auto& user = *battle.SceneParam()->UserModel;
  const int32_t stage = world.CurrentStage();
  const int32_t furthestFight = DataWorld::GetStageCount(user.BestRecordWorld(), user.BestRecordStageIndex());
  const auto hero = BattleManager::PlayersHero();
  // With a furthest fight of 12, stage 12 changes nothing and stage 13 sets the least attack.
  // Stage 1 is exempt even without a record.
  if (hero && world.WorldType() == E_WorldType::Normal && stage > std::max(furthestFight, 1))
    boss.SetLeastAttack(PerMille(boss.Master()->LeastBlow, hero->Status()->MaxHp()));
}

/// One shot pattern for each look of a missile.
List<Ref<DataMissileScript::DataEntity>> ShotsOf(const List<Ref<DataCharacterEnemy>>& enemies) {
  List<Ref<DataMissileScript::DataEntity>> shots;
  auto add = [&](const Ref<DataMissileScript::DataEntity>& shot) {
    auto looksAlike = [&](auto& other) { return other->DataMissile->Prefab() == shot->DataMissile->Prefab(); };
    // The null check has to come first, because looksAlike reads the missile. Those already in the
    // list have passed it.
    if (shot->DataMissile && !shots.Find(looksAlike)) shots.Add(shot);
  };
  for (auto& enemy : enemies) {
    for (auto& skill : enemy->Skills()) {
      if (skill) std::ranges::for_each(skill->Scripts().Items(), add);
    }
  }
  return shots;
}

}  // namespace

EnemyManager::EnemyManager(Handle<BattlePrefabCache> prefabCache, Handle<MissileManager> missileManager)
    : _factory(New<EnemyFactory>(std::move(prefabCache))),
      _loot(New<EnemyLoot>()),
      _missileManager(std::move(missileManager)) {}

// Defined here because the header only declares EnemyFactory and EnemyLoot, which the members
// refer to.
EnemyManager::~EnemyManager() = default;

bool EnemyManager::IsPlayDieAnimation() const {
  // A placement outlasts the start of a death and is erased at its end, so dying enemies are still
  // found here.
  return std::ranges::any_of(_placements,
                             [](auto& entry) { return entry.second.Enemy && entry.second.Enemy->IsDieAniProcess(); });
}

bool EnemyManager::IsLastActPlaying() const {
  return std::ranges::any_of(_placements,
                             [](auto& entry) { return entry.second.Enemy && entry.second.Enemy->IsLastActPlaying(); });
}

Handle<GoCharacterBase> EnemyManager::GetClosestCharacter(Vec3 pos, Handle<GoCharacterBase> exclusive) const {
  return ClosestOrFirst(_fieldEnemies, pos, exclusive.get());
}

Handle<GoCharacterBase> EnemyManager::GetClosestCharacter(Handle<GoCharacterBase> self,
                                                          Handle<GoCharacterBase> exclusive) const {
  // Self must not be empty, since its position is read; it is also left out of the search.
  return ClosestLiving(_fieldEnemies, self->GetNode().Position(), self.get(), exclusive.get());
}

Handle<GoCharacterBase> EnemyManager::GetClosestEnemy(Vec3 pos, Handle<GoCharacterBase> exclusive) const {
  return ClosestLiving(_fieldEnemies, pos, nullptr, exclusive.get());
}

Task<> EnemyManager::PreloadAsync(Ref<DataStagwWaveGroupManager> waveGroupManager) {
  // A kind counts as often as it stands in the first wave that brings it.
  List<Ref<DataCharacterEnemy>> enemies;
  auto isNew = [&](const Ref<DataCharacterEnemy>& enemy) {
    // Empty entries are dropped here too, so ShotsOf and the factory may use the rest unchecked.
    return enemy && !enemies.Find([&](auto& known) { return known->Master()->Prefab == enemy->Master()->Prefab; });
  };
  for (auto& wave : waveGroupManager->GetWaves()) enemies.AddRange(wave->Enemies().Where(isNew));
  co_await _missileManager->PreloadAsync(ShotsOf(enemies));
  co_await _factory->PreLoadAsync(enemies);
}

void EnemyManager::Start() {
  // Lifts the block on CreateEnemy that a release has set, even if there is no hero and the rest
  // is skipped.
  _isReleaseForSceneMove = false;
  auto hero = BattleManager::PlayersHero();
  if (!hero) return;
  _loot->BeginStage(*BattleManager::Instance()->DataWorld());
  SetAiTarget(hero);
  for (auto& enemy : _fieldEnemies) {
    if (enemy) enemy->StartLogicAsync().Forget();
  }
}

Task<Handle<GoCharacterEnemy>> EnemyManager::CreateEnemy(Ref<DataCharacterEnemy> data, Vec3 position) {
  if (_isReleaseForSceneMove) co_return nullptr;
  co_return co_await CreateEnemyForEditor(std::move(data), position);
}

Task<Handle<GoCharacterEnemy>> EnemyManager::CreateEnemyForEditor(Ref<DataCharacterEnemy> data, Vec3 position) {
  _isLoading = true;
  // Remembered across the waits below. If it was 3 and a Clear has made it 4 by the time the
  // figure is ready, the spawn gives up.
  int32_t stage = _clearCount;
  // This has to happen before InitializeAsync, which receives the same data.
  if (data->Grade() == E_EnemyGrade::Boss) MeasureWithHero(*data, *BattleManager::Instance());
  auto enemy = co_await _factory->GetAsync(data);
  auto giveUp = [&] {
    _isLoading = false;
    // The figure is destroyed rather than returned, so one that was only half set up can't be lent
    // again.
    if (enemy) enemy->GetNode().Destroy();
  };
  try {
    if (enemy) {
      enemy->SetMyTeam(E_Team::Enemy);
      co_await enemy->InitializeAsync(data, _missileManager);
    }
  } catch (...) {
    giveUp();
    throw;
  }
  if (!enemy || stage != _clearCount) {
    giveUp();
    co_return nullptr;
  }

  // The enemy is counted before the loading flag falls, so IsExistEnemy doesn't turn false in
  // between.
  EnemySetting(enemy, position);
  if (data->Grade() == E_EnemyGrade::Boss) _bossDatas.Add(data);
  _isLoading = false;
  _subjectSpawned.Send(enemy);
  co_return enemy;
}

void EnemyManager::EnemySetting(Handle<GoCharacterEnemy> enemy, Vec3 position) {
  auto& battle = *BattleManager::Instance();
  Node& node = enemy->GetNode();
  node.SetPosition(position);
  node.SetForward(-Forward);
  _fieldEnemies.Add(enemy);

  // Starts from a blank entry, so nothing of an earlier life of this figure carries over. The
  // reference stays valid while other enemies are added, as the map doesn't move its elements.
  Placement& placement = _placements[enemy] = {};
  placement.Enemy = enemy;
  placement.IsBoss = enemy->DataEnemy()->Grade() == E_EnemyGrade::Boss;
  // Settled at the spawn and kept until BeginDeath hands it to the loot.
  placement.DropCount = _loot->CoinCount(*enemy->DataEnemy());
  if (placement.IsBoss) ApplyModeToBoss(*enemy, battle);
  ++_fieldEnemyCount;
  _bossEnemyCount += placement.IsBoss;
  Watch(placement);

  node.SetTag(Const::TAG_Enemy);
  node.SetParent(battle.WorldRoot().get());
  if (auto hero = BattleManager::PlayersHero()) enemy->SetAiTarget(hero);
  // Activated last, when its place, tag, parent, target and subscriptions are ready.
  node.SetActive(true);
}

void EnemyManager::Watch(Placement& placement) {
  auto enemy = placement.Enemy;
  placement.CollisionRelay = enemy->OnCollisionDamage().Subscribe(
      [this, enemy](ICollisionAttacker& attacker) { _subjectCollisionDamage.Send(enemy, attacker); });
  placement.DamageRelay = enemy->OnDamage().Subscribe([this, enemy](const DamageInfo& hit) {
    _subjectDamage.Send(hit);
    if (hit.IsCritical && hit.Executor) _subjectHitCritical.Send(enemy);
  });
  // The two death subscriptions are kept apart from the relays: CountOut ends the relays when the
  // enemy begins to die, but the end of the death must still be heard.
  placement.DeathEnds = enemy->OnDie().SubscribeOnce(this, [this, enemy](auto&&...) { OnEnemyDieEvent(enemy); });
  placement.DeathBegins = enemy->OnDieBefore().SubscribeOnce(this, [this, enemy](auto&&...) { BeginDeath(enemy); });
}

// Empty handles and enemies off the field give null. The pointer holds until that placement is
// erased.
EnemyManager::Placement* EnemyManager::PlacementOf(const Handle<GoCharacterBase>& enemy) {
  auto found = _placements.find(enemy);
  return enemy && found != _placements.end() ? &found->second : nullptr;
}

void EnemyManager::CountOut(Placement& placement) {
  // An enemy is counted out once. If Clear removes one whose death is still playing, BeginDeath
  // has already lowered the counts, and this returns early.
  if (std::exchange(placement.IsDying, true)) return;
  placement.CollisionRelay.Dispose();
  placement.DamageRelay.Dispose();
  --_fieldEnemyCount;
  _bossEnemyCount -= placement.IsBoss;
}

void EnemyManager::BeginDeath(Handle<GoCharacterEnemy> enemy) {
  Placement& placement = *PlacementOf(enemy);
  CountOut(placement);
  // What the drop needs is copied before listeners are told, so it doesn't depend on what they do
  // with the enemy. The kill count is already raised when they hear of it.
  EnemyLoot::Kill kill{enemy->DataEnemy(), enemy->GetNode().Position(), placement.DropCount, ++_killCount};
  _subjectDieBefore.Send(enemy);
  _loot->Drop(kill);
}

// Ends a life, whether by death or by vanishing. The handle is taken by value because erasing the
// placement destroys the one stored there.
void EnemyManager::OnEnemyDieEvent(Handle<GoCharacterEnemy> enemy) {
  _placements.erase(enemy);
  // An enemy that vanishes comes here with hit points left.
  enemy->Status()->SetHp(0);
  _factory->Return(enemy);
  enemy->StopLogic();
  _fieldEnemies.Remove(enemy);
  _subjectEnemyDie.Send();
  // The count fell when the death began, so this asks whether someone remains who isn't dying, or
  // is just being made.
  if (!IsExistEnemy()) _subjectEnemyAllDie.Send();
}

void EnemyManager::ForceRemove(Placement& placement, bool passDieEvent) {
  // Copied first, because erasing the placement below invalidates the reference.
  auto enemy = placement.Enemy;
  CountOut(placement);
  _placements.erase(enemy);
  enemy->ReleaseHpBar();
  _subjectEnemyRemoved.Send(enemy);
  // With passDieEvent, the figure just goes back to the factory and stays in the field list, which
  // Clear empties afterwards. Without it, the usual end of a death takes it off that list.
  if (passDieEvent) {
    _factory->Return(enemy);
  } else {
    OnEnemyDieEvent(enemy);
  }
  _subjectEnemyDie.Send();
}

void EnemyManager::RemoveForBossClear(Handle<GoCharacterBase> enemy) {
  Placement* placement = PlacementOf(enemy);
  if (!placement || placement->IsDying) return;
  // Read before the removal, which gives the figure back to the pool.
  Vec3 position = enemy->GetNode().Position();
  ForceRemove(*placement, false);
  BattleManager::Instance()->Util()->CreateEffectAsync("fx_enemy_disappear", position, 2).Forget();
}

void EnemyManager::RemoveForBossClear(bool bossRemove) {
  // Works on a copy, since each removal takes an enemy out of the field list. The placement is
  // looked up anew each time, because listeners may have removed others.
  for (auto& enemy : _fieldEnemies.Copy()) {
    Placement* placement = PlacementOf(enemy);
    if (placement && !enemy->IsDie() && (bossRemove || !placement->IsBoss)) RemoveForBossClear(enemy);
  }
}

void EnemyManager::SetAiTarget(Handle<GoCharacterBase> character) {
  for (auto& enemy : _fieldEnemies) {
    if (enemy) enemy->SetAiTarget(character);
  }
}

void EnemyManager::SetInvincibilityMode(bool on) {
  for (auto& enemy : _fieldEnemies) {
    if (enemy) enemy->SetInvincibilityMode(on);
  }
}

bool EnemyManager::IsAnyBeaten() const {
  return std::ranges::any_of(_fieldEnemies.Items(), [](auto& enemy) {
    return enemy && enemy->Status()->IsBeaten() && enemy->TimeEffect()->First(E_TimeEffect::Endurance);
  });
}

void EnemyManager::StopLogic() {
  for (auto& enemy : _fieldEnemies) {
    if (enemy) enemy->StopLogic();
  }
}

Task<> EnemyManager::ReleaseForSceneMove() {
  for (auto& enemy : _fieldEnemies) {
    if (enemy) enemy->ReleaseForSceneMove();
  }
  _isReleaseForSceneMove = true;
  // The wait ends with the last death animation or at this limit. It runs on the real clock, so a
  // slowed battle doesn't prolong it.
  double end = Time::Now(Clock::Real) + GlobalConfigMaster::GetFloat(E_GlobalConfig::EnemyManagerDieExceptionTime);
  while (IsPlayDieAnimation() && Time::Now(Clock::Real) < end) co_await NextFrame();
}

// The order matters: figures go back to the factory first, so that clearing it destroys them along
// with those already waiting. The release block stays as it is until Start.
void EnemyManager::Clear() {
  for (auto& enemy : _fieldEnemies.Copy()) {
    if (Placement* placement = PlacementOf(enemy)) ForceRemove(*placement, true);
  }
  _killCount = _fieldEnemyCount = _bossEnemyCount = 0;
  // Makes a spawn that is still waiting discard its figure instead of placing it in the next
  // stage.
  ++_clearCount;
  _factory->Clear();
  _bossDatas.Clear();
  _fieldEnemies.Clear();
  _placements.clear();
}
