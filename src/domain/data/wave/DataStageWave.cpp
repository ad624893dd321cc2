/*
 * Prepares the enemies of one wave and decides frame by frame whether it may fire. Initialize has
 * to fill the enemies before ApplyLevel can raise them. Update advances the timers and leaves its
 * verdict in _conditionPassed, which the group reads when it picks. Picked then restarts the
 * cooldown, and Active or VirtualActive counts the firing against the limit. IsClear rests on that
 * count and on the monsters of the latest firing.
 */
#include "domain/data/wave/DataStageWave.h"

#include <algorithm>

#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/enemy/DataEnemyReinforce.h"
#include "domain/data/enemy/StageMasterExtension.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/ports/IWaveMonster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_StageWaveConditionType.h"

namespace {
// What a wave's monster numbers mean, after the stage's own columns from 1 on.
constexpr int32_t LastColumnSlot = 10, SpecialSlot = 11, FirstReaperSlot = 99;
}  // namespace

// The cooldown starts full, so the first firing waits for the start delay alone. The other
// initializers read _master because the parameter has been moved from by then.
DataStageWave::DataStageWave(int32_t world, Ref<StageWaveMaster> master, int32_t seed)
    : _master(std::move(master)),
      _conditionType(ParseEnum<E_StageWaveConditionType>(_master->ConditionType)),
      _world(world),
      _limitCount(_master->LimitCount),
      _cooltime(DataCharacterExtension::ConvertIntToTime(_master->Cooltime)),
      _startDelay(DataCharacterExtension::ConvertIntToTime(_master->StartDelay)),
      _currentCooltime(_cooltime) {
  if (!_master->Reinforce.empty()) _reinforce = New<DataEnemyReinforce>(_master->Reinforce, seed);

  // These conditions hold from the first frame on: without a cooldown the wave would fire in each.
  bool waitsForNothing = _conditionType == E_StageWaveConditionType::NotClearGroup ||
                         _conditionType == E_StageWaveConditionType::NotStartGroup;
  // With both columns 0 the wave becomes a single one and no longer counts as unlimited, so its
  // group may have to be beaten. A limit of 3 would stay 3.
  if (waitsForNothing && _master->Cooltime == 0 && _limitCount == 0) _limitCount = 1;
}

// Enemies are appended, so a second call would double what a firing spawns.
void DataStageWave::Initialize(DataStageRoomBattle& battleRoom) {
  AddMonsterWave(battleRoom, _master->Monster1, _master->Count1);
  AddMonsterWave(battleRoom, _master->Monster2, _master->Count2);
  AddMonsterWave(battleRoom, _master->Monster3, _master->Count3);
}

void DataStageWave::AddMonsterWave(DataStageRoomBattle& room, int32_t slot, int32_t count) {
  // A zero in either column means that the column pair is unused.
  if (slot < 1 || count < 1) return;
  if (slot <= LastColumnSlot) {
    // Slots count from 1 and the list from 0: Monster1 = 3 takes the enemy at index 2.
    AddClones(room, room.Enemies()[slot - 1], count);
  } else if (slot == SpecialSlot) {
    // The count isn't passed on: this slot brings one special monster at most.
    AddSpecialMonster(room);
  } else if (slot >= FirstReaperSlot && _conditionType == E_StageWaveConditionType::TimeOver) {
    // Slots 12 to 98 match no branch and add nothing, as does a reaper slot under another
    // condition.
    AddDeathReaper(count);
  }
}

void DataStageWave::AddClones(const DataStageRoomBattle& room, const Ref<DataCharacterEnemy>& source, int32_t count) {
  if (!source) return;
  for (int32_t i = 0; i < count; ++i) {
    auto enemy = source->Clone(false);
    // A clone gets one reinforcement at most; for a boss, the room's own takes precedence over the
    // wave's.
    if (enemy->Grade() == E_EnemyGrade::Boss && room.BossReinforce()) {
      enemy->Reinforce(room.BossReinforce()->Master());
    } else if (_reinforce) {
      // The room is asked anew for each clone, so enemies of one wave need not share a
      // reinforcement.
      enemy->Reinforce(room.PickElite(*_reinforce));
    }
    _enemies.Add(enemy);
  }
}

void DataStageWave::AddSpecialMonster(DataStageRoomBattle& room) {
  auto [source, reinforce] = room.GetSpecialMonster();
  if (!source) return;
  auto enemy = source->Clone(false);
  if (reinforce) enemy->Reinforce(reinforce->Pick());
  _enemies.Add(enemy);
}

void DataStageWave::AddDeathReaper(int32_t count) {
  auto common = GlobalConfigMaster::GetString(E_GlobalConfig::DeathReaperEnemyId);
  // World 3 looks for "DathReaper_3", with the common id handed over as the second choice.
  auto key = GlobalConfigMaster::GetString("DathReaper_" + std::to_string(_world), common);
  for (int32_t i = 0; i < count; ++i) {
    auto reaper = StageMasterExtension::GetMonster(key, 1);
    if (!reaper) return;
    reaper->SetReaper();
    _enemies.Add(reaper);
  }
}

void DataStageWave::ApplyLevel(int32_t level) {
  // A stage level of 20 and an AddLevel of 5 give 25.
  for (auto& enemy : _enemies) enemy->ApplyLevel(level + _master->AddLevel);
}

bool DataStageWave::Update(float playTime, float delta, int32_t monsterCount, int32_t monsterKill,
                           const List<int32_t>& clearGroups, const List<int32_t>& startGroups) {
  // Returning before the timers means that neither cooldown nor start delay runs while the wave is
  // locked.
  if (_lock || _forceClear) return false;
  // Readiness holds for one frame; without this reset the group could pick a wave whose condition
  // has lapsed.
  _conditionPassed = false;

  if (!IsTime(playTime)) {
    // Outside its window, a wave that has fired is finished once End has passed or its limit is
    // reached. One that never fired isn't marked as used here.
    if (_activeCount > 0 && (playTime > float(End()) || IsLimitReached())) _waveUsed = true;
    return false;
  }
  // The timers begin after the condition first held and then run on even if it lapses. With a
  // start delay of 2 and a condition first met at second 10, the wave is ready at about second 12.
  if (_firstConditionPassed) {
    _currentCooltime += delta;
    _currentStartDelay += delta;
  }
  if (!CheckCondition(monsterCount, monsterKill, clearGroups, startGroups)) return false;
  _firstConditionPassed = true;
  _conditionPassed = IsActive();
  return _conditionPassed;
}

bool DataStageWave::IsTime(float currentTime) const {
  // Equal bounds mean an open end: 30 and 30 hold from second 30 on, 30 and 60 from 30 through 60.
  return currentTime >= float(Start()) && (Start() == End() || currentTime <= float(End()));
}

bool DataStageWave::CheckCondition(int32_t monsterCount, int32_t monsterKill, const List<int32_t>& clearGroups,
                                   const List<int32_t>& startGroups) const {
  using enum E_StageWaveConditionType;
  // Depending on the condition this is a number of monsters or kills, or the number of a group.
  int32_t value = ConditionValue();
  switch (_conditionType) {
    /// While so many enemies or fewer are there.
    case CountUnder: return monsterCount <= value;
    /// While the group isn't beaten.
    case NotClearGroup: return !clearGroups.Contains(value);
    /// While the group hasn't come.
    case NotStartGroup: return !startGroups.Contains(value);
    /// Once the group has come.
    case StartGroup: return startGroups.Contains(value);
    /// Once the group is beaten.
    case ClearGroup: return clearGroups.Contains(value);
    /// From so many kills on.
    case KillOver: return monsterKill >= value;
    /// Up to so many kills.
    case KillUnder: return monsterKill <= value;
    /// At its time.
    case Always:
    /// At its time; only such a wave can bring the death reaper.
    case TimeOver: return true;
  }
  return true;
}

bool DataStageWave::IsActive() const {
  return !IsLimitReached() && _currentCooltime >= _cooltime && _currentStartDelay >= _startDelay;
}

void DataStageWave::Picked() {
  // This happens before the group's draw, so a wave that loses it waits a full cooldown instead of
  // drawing again in the next frame. The firing count is left alone.
  _currentCooltime = 0;
  _conditionPassed = false;
}

void DataStageWave::VirtualActive() {
  _currentCooltime = 0;
  ++_activeCount;
  if (IsLimitReached()) _waveUsed = true;
}

void DataStageWave::Active(const List<Handle<IWaveMonster>>& spawned) {
  // A copy of its own lets the death handlers remove entries without touching the caller's list.
  // Survivors of an earlier firing drop out and no longer delay IsClear.
  _waveMonsters = spawned.Copy();
  for (auto& monster : spawned) {
    if (monster) monster->OnDeathBegun().SubscribeOnce(this, [this, monster] { _waveMonsters.Remove(monster); });
  }
  VirtualActive();
}

void DataStageWave::ForceClear() { _forceClear = _waveUsed = true; }

bool DataStageWave::IsClear() const {
  if (_forceClear) return true;
  // A wave with limit 3 that fired once isn't clear even with its monsters dead, unless it was
  // marked as used.
  if (_activeCount < _limitCount && !_waveUsed) return false;
  // An empty handle counts as a dead monster, so a vanished one can't keep the wave open.
  return std::ranges::all_of(_waveMonsters.Items(), [](auto& monster) { return !monster || monster->IsDie(); });
}
