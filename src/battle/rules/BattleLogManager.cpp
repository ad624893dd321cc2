/*
 * Records what happens to the heroes by listening to their events, to the battle's clear and to
 * relic gains. Start hooks up each hero through Watch; the handlers pass finished text to Log or,
 * for hits, store raw numbers, and both ways end in the capped list of the log data. AddMapInfo
 * stands apart: it takes a snapshot when called, and needs Start to have run, since it reads the
 * manager kept there.
 */
#include "battle/rules/BattleLogManager.h"

#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "master/define/AttackEnums.h"
#include "master/hero/HeroMaster.h"

void BattleLogManager::Start(BattleManager& manager) {
  _manager = &manager;
  Stop();
  for (auto& hero : manager.PlayerManager()->Heroes()) Watch(hero);
  auto user = manager.SceneParam()->UserModel;
  // The coins held now are copied into the handler. The gain goes into TargetId and the total into
  // LogValue: 500 at the start and 620 at the clear give 120 and 620.
  _dispose.Add(manager.OnBattleClear().Subscribe([this, user, atStart = user->Coin()] {
    Log(BattleLogType::GetCoin, Format("Get Coin (Total {0})", user->Coin()), user->Coin() - atStart, user->Coin());
  }));
  _dispose.Add(manager.PlayerManager()->OnAddHeroSkill().Subscribe([this](Ref<DataHeroSkill> skill) {
    Log(BattleLogType::RelicGet, "Relic Add " + skill->Name(), skill->Master()->id, 0);
  }));
}

void BattleLogManager::Watch(Handle<GoCharacterHero> hero) {
  auto row = hero->DataHero()->Master();
  _dispose.Add(hero->OnDamageAfter().Subscribe([this, hero, row](const DamageInfo& hit) {
    if (hero->IsDie()) return;
    auto& status = *hero->StatusHero();
    auto types = hit.DamageTypes.Items();
    _data.Add({.TimeTick = DateTime::UtcNow().Ticks(),
               .LogType = BattleLogType::Damaged,
               .TargetId = row->id,
               .LogValue = hit.Damage,
               .Hp = status.Hp(),
               .MaxHp = status.MaxHp(),
               .Cause = types.empty() ? E_DamageType::Unknown : types.front()});
  }));
  _dispose.Add(hero->OnDieBefore().Subscribe(
      [this, row](auto&&...) { Log(BattleLogType::Die, "Die " + row->Name, row->id, 0); }));
  // Revivals share the Die type with deaths, so only the text tells them apart.
  _dispose.Add(
      hero->OnRevive().Subscribe([this, row](auto) { Log(BattleLogType::Die, "Revive " + row->Name, row->id, 0); }));
}

void BattleLogManager::Log(BattleLogType type, std::string log, int64_t targetId, int64_t value) {
  _data.Add({DateTime::UtcNow().Ticks(), type, std::move(log), targetId, value});
}

void BattleLogManager::AddMapInfo() {
  auto hero = _manager->PlayerManager()->ControlHero();
  auto row = hero->DataHero()->Master();
  auto& status = *hero->StatusHero();
  // Fractions are stored as whole numbers: critical damage of 1.5 becomes 1500, a speed of 3.25
  // becomes 325. Sub stays unset.
  _data.MapInfoLogs.push_back({.TimeTick = DateTime::UtcNow().Ticks(),
                               .Main = {.Id = row->id,
                                        .Name = row->Name,
                                        .Atk = status.Atk(),
                                        .AtkSpeed = status.AtkSpeed(),
                                        .Hp = status.Hp(),
                                        .MaxHp = status.MaxHp(),
                                        .Critical = status.Critical(),
                                        .CriticalDamage = RoundEven(status.CriticalDamageRate() * 1000),
                                        .MoveSpeed = RoundEven(status.MoveSpeed() * 100)}});
}
