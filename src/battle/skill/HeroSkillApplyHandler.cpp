/*
 * Shared machinery for passive skills: it turns a skill's data into a handler, runs it on a hero
 * and undoes it again. Generate makes and initialises the handler, Apply stores the hero and calls
 * the kind's Begin, and Release ends the subscriptions, the timer, the attached effect and the
 * bonuses. Between these, the kind's triggers ask CanActive and the cool-down flag before they
 * act. The estimate of battle rate needs just the skill and the hero's data, so it also works
 * without a hero.
 */
#include "battle/skill/HeroSkillApplyHandler.h"

#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/status/CooltimeManager.h"
#include "battle/missile/MissileManager.h"
#include "battle/skill/HeroSkillKinds.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/userdata/team/UserStatisticsModel.h"
#include "engine/core/Random.h"
#include "master/ProjectUtil.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"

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
  // A hero's own data wins over the argument, which counts only when there is no hero.
  _dataHero = hero ? hero->DataHero() : dataHero;
  skill->SetLink(Handle<ISkillOwner>(hero));
  skill->SetLink(_dataHero);
}

void HeroSkillApplyHandler::Apply(Handle<GoCharacterHero> hero, bool isFirstApply) {
  _hero = hero;
  _isFirstApply = isFirstApply;
  // Without a limit CanActive doesn't look at the count, so there is nothing to reset at the start
  // of a game.
  if (_data->LimitActiveCount() > 0) Listen(TheBattle().OnGameStart(), [this] { _currentActiveCount = 0; });
  Begin();
}

void HeroSkillApplyHandler::Release() {
  // Set first, so that an effect still loading in AttachEffectAsync goes back to the pool when it
  // arrives.
  _isReleased = true;
  // The triggers end before the bonuses are taken back, so that none of them can switch a bonus on
  // again afterwards.
  _listening.Dispose();
  _disposeCooltimeTimer.Dispose();
  auto effect = std::exchange(_attachEffect, {});
  if (effect && BattleManager::IsExist()) BattleManager::Instance()->EffectPool()->Return(effect);
  End();
  // The bonus changes reach into the hero's status, so they can't be undone once the hero has
  // gone.
  if (!_hero) return;
  // A bonus that is already off ignores this, so nothing is subtracted twice.
  for (auto& bonus : _bonuses) bonus.Set(false);
}

const Object* HeroSkillApplyHandler::HeroObject() const { return &*_hero; }

// Damage per use, divided by the seconds between uses and then weighted. A damage rate of 1.5 with
// 200 attack every 5 seconds and a usage weight of 1 gives 60; a BattleRateWeight of 500 halves
// that to 30.
int64_t HeroSkillApplyHandler::GetBattleRate() const {
  auto attack = float(GetDamageType() != E_HeroAttackType::Normal ? _dataHero->AtkSkill() : _dataHero->Atk());
  float cooltime = GetCooltimeForBattleRate();
  // Guards the division; a skill without a cool-down is rated as if used five times a second.
  if (cooltime <= 0) cooltime = 0.2f;
  float value = GetDamageRate() * attack / cooltime * GetUsageWeight();
  int32_t weight = _data->Master()->BattleRateWeight;
  if (weight > 0) value *= DataCharacterExtension::ConvertIntToRate(weight);
  return RoundEven64(value);
}

float HeroSkillApplyHandler::GetCooltimeForBattleRate() const {
  return GlobalConfigMaster::GetFloat(E_GlobalConfig::HeroSkillBattleRateCooltimeBase);
}

float HeroSkillApplyHandler::GetUsageWeight() const {
  // A skill type without an entry of its own falls back to 1000 thousandths, a weight of 1.
  return DataCharacterExtension::ConvertIntToRate(GlobalConfigMaster::GetInt(_data->Master()->SkillType, 1000));
}

float HeroSkillApplyHandler::GetDamageRate() const {
  return DataCharacterExtension::ConvertIntToRate(_data->SkillValue());
}

bool HeroSkillApplyHandler::CanActive() const {
  auto battle = BattleManager::Instance();
  // Relies on the order of the phases: Moving and whatever follows it refuse the skill.
  if (!battle || battle->Phase() == BattlePhase::Preparing || battle->Phase() >= BattlePhase::Moving) return false;
  return _data->LimitActiveCount() == 0 || _currentActiveCount < _data->LimitActiveCount();
}

bool HeroSkillApplyHandler::IsMainHero() const {
  auto battle = BattleManager::Instance();
  if (!_hero || !battle) return false;
  return _hero->MyTeam() == E_Team::Neutral || battle->HeroMainData()->HeroId() == _hero->DataHero()->HeroId();
}

// The beat runs on regardless of when the skill fires. With 3000 ms, a firing 2.9 seconds into a
// beat is ready again about 0.1 seconds later. The ready flag starts true, so the first firing
// needn't wait.
void HeroSkillApplyHandler::SetCooltimeChecker(int32_t milliseconds) {
  _disposeCooltimeTimer.Dispose();
  // With the timer disposed and none started, IsCooltimeReady stays true.
  if (milliseconds == 0) return;
  float cooltime = DataCharacterExtension::ConvertIntToTime(milliseconds);
  auto beat = [this, cooltime, period = GetTriggerCooltimeByHero(cooltime), elapsed = 0.0f]() mutable {
    elapsed += BattleTime::DeltaTime();
    if (elapsed <= period) return;
    _isCooltimeReady = true;
    elapsed = 0;
    // Read anew for each beat, so a changed reduction takes effect from the next one.
    period = GetTriggerCooltimeByHero(cooltime);
  };
  _disposeCooltimeTimer = EveryFrame().Subscribe(HeroObject(), beat);
}

float HeroSkillApplyHandler::GetTriggerCooltimeByHero(float seconds) const {
  int32_t reduce = _data->CooltimeReduceBySkillProperty();
  // The reduction applies only while the global switch is 1. A reduction of 200 then turns 10
  // seconds into 8.
  if (reduce <= 0 || GlobalConfigMaster::GetInt(E_GlobalConfig::ApplyTriggerCooltimeReduce) != 1) return seconds;
  return seconds - DataCharacterExtension::ConvertIntToRate(reduce) * seconds;
}

float HeroSkillApplyHandler::GetResultCooltimeByHero(float seconds, float activeSeconds) const {
  int32_t reduce = _data->CooltimeReduceBySkillProperty();
  if (reduce < 1) return seconds;
  // With 10 seconds, 4 of them active, and a reduction of 500, half of the other 6 goes and 7
  // remain.
  return seconds - (seconds - activeSeconds) * DataCharacterExtension::ConvertIntToRate(reduce);
}

float HeroSkillApplyHandler::GetDashCooltime() const {
  // The reduction is capped before use: with a limit of 0.5, a reduction of 700 still leaves half
  // the weapon's dash cool-down.
  float reduce = std::min(GlobalConfigMaster::GetFloat(E_GlobalConfig::LimitDashCooltimeReduce),
                          DataCharacterExtension::ConvertIntToRate(_dataHero->DashCoolTimeReduce()));
  return (1 - reduce) * _dataHero->DataEquipWeapon()->WeaponMaster()->DashCoolTime;
}

std::pair<float, float> HeroSkillApplyHandler::GetParamToTimeTwo(int32_t param) {
  // Both halves count tenths of a second. For 1234, integer division gives 1200 ms and the
  // remainder 34 gives 3400 ms.
  return {DataCharacterExtension::ConvertIntToTime(param / 100 * 100),
          DataCharacterExtension::ConvertIntToTime(param % 100 * 100)};
}

void HeroSkillApplyHandler::ApplyTimeEffect(const std::string& name) { StaticApplyTimeEffect(name, _hero, _data); }

// The hero must exist once the name has a row, since its attack and team are put behind the effect
// before it is applied.
void HeroSkillApplyHandler::StaticApplyTimeEffect(const std::string& name, Handle<GoCharacterHero> hero,
                                                  const Ref<DataHeroSkill>& data) {
  auto master = name.empty() ? nullptr : TimeEffectMaster::Get(name);
  if (!master) return;
  auto effect = New<DataTimeEffect>(master, 1, data->LinkedEquip(), 0);
  effect->SetLinkAbility(data->LinkedAbility());
  effect->SetParent(hero->Status()->Atk(), hero->MyTeam());
  hero->ApplyTimeEffect(effect);
}

// The name is taken by value because it is needed again after the wait for loading.
Task<> HeroSkillApplyHandler::AttachEffectAsync(std::string effectName) {
  if (effectName.empty() || !_hero) co_return;
  // Found by the name that is given to a new effect below, so a second request for it doesn't load
  // another copy.
  if (auto shown = _hero->AttachEffectRoot()->Child(effectName)) {
    _attachEffect = shown;
    co_return;
  }
  auto effect = co_await GoCharacterBase::CreateEffect(effectName);
  if (!effect) co_return;
  // Release has already run or the hero is gone, so nobody would return this effect later.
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

int32_t HeroSkillApplyHandler::PropertyAmount(int32_t param) const {
  if (param <= 0) return 0;
  // With a pure value of 40, 500 gives 20 and 1000 the full 40, while 3000 gives a flat 3.
  return param > 1000 ? RoundEven(Rate(param)) : PerMille(param, PureValue());
}

std::vector<SkillPropertyId> HeroSkillApplyHandler::Properties(const std::string& names) {
  if (names.empty()) return {};
  auto parts = ProjectUtil::GetStringToSplitValue(names, '/');
  // A name without a slash is one property.
  if (parts.Count() < 2) return {SkillPropertyId(names)};
  return parts.Select([](auto& name) { return SkillPropertyId(name); }).Items();
}

float HeroSkillApplyHandler::UsageWeightOr(int32_t absent) const {
  return Rate(GlobalConfigMaster::GetInt(Data()->Master()->SkillType, absent));
}

List<Handle<GoCharacterHero>> HeroSkillApplyHandler::Squad() const {
  if (_hero->MyTeam() == E_Team::Neutral) return {_hero};
  return TheBattle().PlayerManager()->Heroes();
}

Handle<GoCharacterHero> HeroSkillApplyHandler::Partner() const {
  return Squad().Find([this](auto& hero) { return hero != _hero; });
}

bool HeroSkillApplyHandler::IsControlHero() const { return TheBattle().PlayerManager()->ControlHero() == _hero; }

bool HeroSkillApplyHandler::IsBoss(const GoCharacterBase* character) {
  auto* enemy = dynamic_cast<const GoCharacterEnemy*>(character);
  return enemy && enemy->IsBoss();
}

Handle<GoCharacterBase> HeroSkillApplyHandler::LiveTarget() const { return _hero->LiveTarget(); }

// The product clears the height: (3, 2, 5) becomes (3, 0, 5).
Vec3 HeroSkillApplyHandler::GroundPosition() const { return _hero->Position() * Vec3(1, 0, 1); }

bool HeroSkillApplyHandler::PassesAnyChance(int32_t thousandths) {
  return thousandths <= 0 || Random::Shared().Chance(thousandths);
}

HeroSkillApplyHandler::Change HeroSkillApplyHandler::AttackUp(int32_t share) const {
  // Both amounts are captured here, so taking the bonus back subtracts what was added even if the
  // base stats have changed since. A share of 100 on a base attack of 500 is 50 each way.
  return [this, normal = PerMille(share, Status().BaseAtk()),
          skill = PerMille(share, Status().BaseAtkSkill())](Sign sign) {
    Status().ApplyAttackUp(E_HeroAttackType::Normal, sign * normal);
    Status().ApplyAttackUp(E_HeroAttackType::Skill, sign * skill);
  };
}

HeroSkillApplyHandler::Bonus& HeroSkillApplyHandler::MakeShownBonus(Change change) {
  // Bonus calls this only when its state flips, so each icon added is matched by one removal.
  return MakeBonus([this, change = std::move(change)](Sign sign) {
    change(sign);
    auto& icons = TheBattle().TimeEffectView();
    if (sign.Factor > 0) {
      icons->Add(_hero, Data());
    } else {
      icons->Remove(_hero, Data());
    }
  });
}

Ref<DataTimeEffect> HeroSkillApplyHandler::MakeEffect(const std::string& name) const {
  auto effect = DataTimeEffect::TryCreate(Data(), name);
  // Records the attack as it is now; an effect that is kept and reused gets the current one
  // through Renew.
  if (effect) effect->SetParent(Status().Atk(), _hero->MyTeam());
  return effect;
}

Ref<DataTimeEffect> HeroSkillApplyHandler::MakeSecondEffect() const {
  return Data()->SkillId2().empty() ? nullptr : MakeEffect(Data()->SkillId2());
}

void HeroSkillApplyHandler::Renew(const Ref<DataTimeEffect>& effect) const {
  if (!effect) return;
  effect->SetParent(Status().Atk(), _hero->MyTeam());
  _hero->ApplyTimeEffect(effect);
}

void HeroSkillApplyHandler::CutCooltimes(bool byShare) const {
  if (byShare) {
    // A value of 200 cuts by a fifth here, and by 0.2 seconds in the other branch.
    _hero->Cootime()->ReduceCoolTimeByPercent(ValueRate());
  } else {
    _hero->Cootime()->ReduceCoolTime(Seconds(Value()));
  }
}

const Ref<MissileShooter>& HeroSkillApplyHandler::Shooter() {
  // Made on first use and then kept for the handler's lifetime, so the first call needs a living
  // hero.
  if (!_shooter) _shooter = _hero->GetShooterForHeroSkill(Data());
  return _shooter;
}

const std::string& HeroSkillApplyHandler::AnyScriptId() const {
  // Draws 0 or 1, and draws nothing where the row has no second script.
  bool isSecond = !Data()->SkillId2().empty() && Random::Shared().Range(0, 2) == 1;
  return isSecond ? Data()->SkillId2() : Data()->SkillId();
}

Ref<DamageParameter> HeroSkillApplyHandler::MakeDamage(E_HeroAttackType type, float rate) const {
  return _hero->GetDamageParam(type, E_ActiveSkillCategory::Other, rate, false);
}

const Ref<DataMissileScript>& HeroSkillApplyHandler::Script(const std::string& id) {
  return TheBattle().MissileManager()->Script(id);
}

SkillVolley HeroSkillApplyHandler::Load(const std::string& scriptId, const Ref<DamageParameter>& damage) {
  return {_hero, Shooter(), Script(scriptId), damage};
}
