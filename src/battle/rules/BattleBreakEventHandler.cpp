/*
 * Keeps a stored record of a boss battle in step with the fight. The handler creates the record at
 * the start and adds drops, abilities and rerolls as they happen, writing each at once. Health,
 * time, waves and statistics are gathered only by a full save, for example on a pause. When the
 * battle ends, the record is deleted and further writes are shut off.
 */
#include "battle/rules/BattleBreakEventHandler.h"

#include "battle/character/allies/GoCharacterSupporter.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/root/BattleManager.h"
#include "battle/rules/BattleBreakSaveData.h"
#include "battle/skill/HeroSkillApplyHandler.h"
#include "battle/skill/HeroSkillManager.h"
#include "battle/stage/StageManager.h"
#include "battle/stage/StageWaveManager.h"
#include "battle/stage/drops/FieldDropManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/companion/DataCharacterSupporter.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/wave/DataStageWave.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/team/UserStatisticsModel.h"
#include "master/define/StageEnums.h"

namespace {
Ref<StatusRawData> RemainingHealth(uint32_t uid, const GoCharacterBase& character) {
  auto status = New<StatusRawData>();
  status->Uid = uid;
  status->RemainHp = character.Status()->Hp();
  return status;
}
}  // namespace

Ref<BattleBreakSaveData> BattleBreakUseCase::Create(const DataWorld& world) const {
  auto data = New<BattleBreakSaveData>();
  data->World = world.World();
  data->Index = world.StageIndex();
  data->Difficulty = world.Difficulty();
  // An empty status stands in until the first full save, as the record's readers need one that is
  // not null.
  data->HeroStatus = New<StatusRawData>();
  data->Save();
  return data;
}

Ref<BattleBreakSaveData> BattleBreakUseCase::Load() const { return BattleBreakSaveData::Load(); }

void BattleBreakUseCase::Delete() const { BattleBreakSaveData::Delete(); }

// The hero must exist here, which the handler checks first. Drops, abilities and rerolls are left
// alone, since the handler has already added them to the same record.
void BattleBreakUseCase::Save(BattleBreakSaveData& data, const BattleManager& manager) const {
  auto hero = manager.PlayerManager()->ControlHero();
  data.HeroStatus = RemainingHealth(hero->DataHero()->Uid(), *hero);
  data.SupporterStatus = manager.PlayerManager()->Supporters().Select(
      [](auto& supporter) { return RemainingHealth(supporter->DataSupporter()->Id(), *supporter); });
  // The record is reused for each save, so the old statistics must go first or they would pile up.
  data.Statistics = {};
  for (auto& handler : hero->HeroSkillManager()->ApplyList()) {
    // Skills without a statistics model are left out.
    if (auto model = handler->GetUserStatisticsModel()) data.Statistics.Add(model->ToEntity());
  }
  data.BattleTimeAccel = manager.SceneParam()->BattleTimeAccelMode;
  data.BreakCount = manager.BreakCount;
  data.Time = manager.PlayTime();
  data.MonsterKill = manager.MonsterKill();
  // The remaining waves are worked out from the time stored just above, so that line has to come
  // first.
  data.RemainWave = manager.Stage()->WaveManager()->GetRemainWaveForBattleBreak(data.Time).Select([](auto& wave) {
    auto info = New<WaveInfo>();
    info->id = wave->Master()->id;
    return info;
  });
  data.Exp = manager.SceneParam()->CharacterModel->Exp();
  data.Save();
}

void BattleBreakEventHandler::Initialize(Handle<BattleManager> manager) {
  _manager = manager;
  // The manager is set before this test because the test reads it. Elsewhere than on a boss stage
  // there is no record and nothing is subscribed.
  if (!IsEnable()) return;
  _data = _useCase->Create(*manager->DataWorld());

  // It takes any arguments, so that one handler fits all the end events. The flag keeps a later
  // event from storing the deleted record again.
  auto end = [this](auto...) {
    _useCase->Delete();
    _disable = true;
  };
  manager->OnGameOver().Subscribe(this, end);
  manager->PlayerManager()->OnGameOverTimming().Subscribe(this, end);
  manager->OnGameEnd().Subscribe(this, end);
  manager->OnBattleClear().Subscribe(this, end);

  manager->FieldDrop()->OnGetTreasure().Subscribe(this, [this](Ref<UserTreasureEntity> treasure) {
    _data->DropItems.Add(treasure);
    Write();
  });
  manager->OnSelectRandomAbility().Subscribe(this, [this](Ref<UserCharacterRandomAbility> pick) {
    _data->Abilities.Add(pick);
    Write();
  });
  // The counts and the gem rerolls go to the same list, so both fill one entry for each level.
  WatchRerolls(manager->OnRandomAbilityRerollCount(), _data->RandomAbility, &RandomAbilityBreak::RerollCount);
  WatchRerolls(manager->OnRandomAbilityRerollGem(), _data->RandomAbility, &RandomAbilityBreak::RerollGem);
  WatchRerolls(manager->OnSpecialAbilityRerollCount(), _data->SpecialAbility, &RandomAbilityBreak::RerollCount);
}

void BattleBreakEventHandler::WatchRerolls(Observable<int32_t, int32_t>& rerolls, List<Ref<RandomAbilityBreak>> offers,
                                           int32_t RandomAbilityBreak::* counter) {
  // The count is a total and not an increase: level 2 with count 3 sets that offer's counter to 3,
  // however often it is sent. The first event for a level adds its entry.
  rerolls.Subscribe(this, [this, offers, counter](int32_t level, int32_t count) {
    auto offer = offers.Find([&](auto& known) { return known->Level == level; });
    if (!offer) offers.Add(offer = New<RandomAbilityBreak>());
    offer->Level = level;
    (*offer).*counter = count;
    Write();
  });
}

// Stores the record as it stands in memory; health, time and waves keep the values of the last
// full save.
void BattleBreakEventHandler::Write() const {
  if (!_disable) _data->Save();
}

bool BattleBreakEventHandler::IsEnable() const {
  return _manager && _manager->DataWorld()->WorldType() == E_WorldType::Normal && _manager->DataWorld()->IsBossStage();
}

void BattleBreakEventHandler::Save() {
  // A pause can come where no record was ever made, so the data may be null.
  if (_disable || !_data || !IsEnable()) return;
  auto hero = _manager->PlayerManager()->ControlHero();
  // A dead hero leaves no battle worth keeping, so the record is removed instead of updated.
  if (!hero || hero->IsDie()) return _useCase->Delete();
  _useCase->Save(*_data, *_manager);
}

void BattleBreakEventHandler::OnPause(bool paused) {
  if (paused) Save();
}
