#include "battle/skill/HeroSkillApplyHandler.h"

#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTime.h"
#include "battle/skill/HeroSkillKinds.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/userdata/team/UserStatisticsModel.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_HeroSkillType.h"
#include "master/define/SkillEnums.h"

Ref<HeroSkillApplyHandler> HeroSkillApplyHandler::Generate(Handle<GoCharacterHero> hero, Ref<DataHeroSkill> skill,
                                                           Ref<DataCharacterHero> dataHero) {
  auto handler = AllHeroSkillKinds().Make(skill->SkillType());
  if (handler) handler->Initialize(hero, skill, dataHero);
  return handler;
}

void HeroSkillApplyHandler::Initialize(Handle<GoCharacterHero> hero, Ref<DataHeroSkill> skill,
                                       Ref<DataCharacterHero> dataHero) {
  _data = skill;
  _hero = hero;
  _dataHero = hero ? hero->DataHero() : dataHero;
  skill->SetLink(Handle<ISkillOwner>(hero));
  skill->SetLink(_dataHero);
}

void HeroSkillApplyHandler::Apply(Handle<GoCharacterHero> hero, bool isFirstApply) { _hero = hero; }

void HeroSkillApplyHandler::Release() {
  _isReleased = true;
  _listening.Dispose();
  _disposeCooltimeTimer.Dispose();
  auto effect = std::exchange(_attachEffect, {});
  if (effect && BattleManager::IsExist()) BattleManager::Instance()->EffectPool()->Return(effect);
}

const Object* HeroSkillApplyHandler::HeroObject() const { return &*_hero; }

int64_t HeroSkillApplyHandler::GetBattleRate() const {
  auto attack = float(GetDamageType() != E_HeroAttackType::Normal ? _dataHero->AtkSkill() : _dataHero->Atk());
  float cooltime = GetCooltimeForBattleRate();
  if (cooltime <= 0) cooltime = 0.2f;
  float value = GetDamageRate() * attack / cooltime * GetUsageWeight();
  int32_t weight = _data->Master()->BattleRateWeight;
  if (weight > 0) value *= DataCharacterExtension::ConvertIntToRate(weight);
  return RoundEven(value);
}

float HeroSkillApplyHandler::GetCooltimeForBattleRate() const {
  return GlobalConfigMaster::GetFloat(E_GlobalConfig::HeroSkillBattleRateCooltimeBase);
}

float HeroSkillApplyHandler::GetUsageWeight() const {
  return DataCharacterExtension::ConvertIntToRate(GlobalConfigMaster::GetInt(ToText(_data->SkillType()), 1000));
}

float HeroSkillApplyHandler::GetDamageRate() const {
  return DataCharacterExtension::ConvertIntToRate(_data->SkillValue());
}

bool HeroSkillApplyHandler::CanActive() const {
  auto battle = BattleManager::Instance();
  if (!battle || battle->Phase() == BattlePhase::Preparing || battle->Phase() >= BattlePhase::Moving) return false;
  return _data->LimitActiveCount() == 0 || _currentActiveCount < _data->LimitActiveCount();
}

bool HeroSkillApplyHandler::IsMainHero() const {
  auto battle = BattleManager::Instance();
  if (!_hero || !battle) return false;
  return _hero->MyTeam() == E_Team::Neutral || battle->HeroMainData()->HeroId() == _hero->DataHero()->HeroId();
}

void HeroSkillApplyHandler::SetCooltimeChecker(int32_t milliseconds) {
  _disposeCooltimeTimer.Dispose();
  if (milliseconds == 0) return;
  float cooltime = DataCharacterExtension::ConvertIntToTime(milliseconds);
  auto beat = [this, cooltime, period = GetTriggerCooltimeByHero(cooltime), elapsed = 0.0f]() mutable {
    elapsed += BattleTime::DeltaTime();
    if (elapsed <= period) return;
    _isCooltimeReady = true;
    elapsed = 0;
    period = GetTriggerCooltimeByHero(cooltime);
  };
  _disposeCooltimeTimer = EveryFrame().Subscribe(HeroObject(), beat);
}

float HeroSkillApplyHandler::GetTriggerCooltimeByHero(float seconds) const {
  int32_t reduce = _data->CooltimeReduceBySkillProperty();
  if (reduce <= 0 || GlobalConfigMaster::GetInt(E_GlobalConfig::ApplyTriggerCooltimeReduce) != 1) return seconds;
  return seconds - DataCharacterExtension::ConvertIntToRate(reduce) * seconds;
}

float HeroSkillApplyHandler::GetResultCooltimeByHero(float seconds, float activeSeconds) const {
  int32_t reduce = _data->CooltimeReduceBySkillProperty();
  if (reduce < 1) return seconds;
  return seconds - (seconds - activeSeconds) * DataCharacterExtension::ConvertIntToRate(reduce);
}

float HeroSkillApplyHandler::GetDashCooltime() const {
  float reduce = std::min(GlobalConfigMaster::GetFloat(E_GlobalConfig::LimitDashCooltimeReduce),
                          DataCharacterExtension::ConvertIntToRate(_dataHero->DashCoolTimeReduce()));
  return (1 - reduce) * _dataHero->DataEquipWeapon()->WeaponMaster()->DashCoolTime;
}

std::pair<float, float> HeroSkillApplyHandler::GetParamToTimeTwo(int32_t param) {
  return {DataCharacterExtension::ConvertIntToTime(param / 100 * 100),
          DataCharacterExtension::ConvertIntToTime(param % 100 * 100)};
}

void HeroSkillApplyHandler::ApplyTimeEffect(const std::string& name) { StaticApplyTimeEffect(name, _hero, _data); }

void HeroSkillApplyHandler::StaticApplyTimeEffect(const std::string& name, Handle<GoCharacterHero> hero,
                                                  const Ref<DataHeroSkill>& data) {
  auto master = name.empty() ? nullptr : TimeEffectMaster::Get(name);
  if (!master) return;
  auto effect = New<DataTimeEffect>(master, 1, data->LinkedEquip(), 0);
  effect->SetLinkAbility(data->LinkedAbility());
  effect->SetParent(hero->Status()->Atk(), hero->MyTeam());
  hero->ApplyTimeEffect(effect);
}

Task<> HeroSkillApplyHandler::AttachEffectAsync(std::string effectName) {
  if (effectName.empty() || !_hero) co_return;
  if (auto shown = _hero->AttachEffectRoot()->Child(effectName)) {
    _attachEffect = shown;
    co_return;
  }
  auto effect = co_await GoCharacterBase::CreateEffect(effectName);
  if (!effect) co_return;
  if (_isReleased || !_hero) {  // while it was loading
    BattleManager::Instance()->EffectPool()->Return(effect);
    co_return;
  }
  effect->SetPosition(_hero->Position() + Up * 0.25f);
  effect->SetActive(true);
  effect->SetName(effectName);
  effect->SetParent(_hero->AttachEffectRoot().get());
  _attachEffect = effect;
}
