#include <algorithm>
#include <functional>

#include "battle/character/GoCharacterBase.h"
#include "battle/character/effects/TimeEffectBase.h"
#include "battle/character/effects/TimeEffectManager.h"
#include "battle/character/status/CharacterStatus.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "battle/view/overlay/HpGaugeBar.h"
#include "domain/data/attack/DataMissileScript.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/skill/SkillPropertyId.h"
#include "engine/core/Subject.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/E_TimeEffect.h"
#include "master/define/SkillEnums.h"

namespace {
/// Adds an amount to a stat with a sign of 1, and takes the same away with -1.
using StatChange = std::function<void(int32_t sign)>;

template <class Status, class Amount>
StatChange Adds(Status& status, void (Status::*apply)(Amount), Amount amount) {
  return [&status, apply, amount](int32_t sign) { (status.*apply)(amount * Amount(sign)); };
}

StatChange Both(StatChange first, StatChange second) {
  return [first, second](int32_t sign) {
    first(sign);
    second(sign);
  };
}

StatChange HeroAttackUp(CharacterStatusHero& hero, E_HeroAttackType type, int32_t value) {
  const int64_t amount = PerMille(value, type == E_HeroAttackType::Normal ? hero.BaseAtk() : hero.BaseAtkSkill());
  return [&hero, type, amount](int32_t sign) { hero.ApplyAttackUp(type, amount * sign); };
}

/// Of a hero both attacks, each by its own share.
StatChange AttackUp(CharacterStatus& status, int32_t value) {
  auto hero = dynamic_cast<CharacterStatusHero*>(&status);
  if (!hero) return Adds(status, &CharacterStatus::ApplyAttackUp, PerMille(value, status.BaseAtk()));
  return Both(HeroAttackUp(*hero, E_HeroAttackType::Normal, value),
              HeroAttackUp(*hero, E_HeroAttackType::Skill, value));
}

/// The kinds that act on heroes only.
StatChange SettleHeroStat(CharacterStatus& status, const DataTimeEffect& data) {
  using enum E_TimeEffect;
  using Hero = CharacterStatusHero;
  auto hero = dynamic_cast<Hero*>(&status);
  if (!hero) return nullptr;
  int32_t value = data.SkillValue();
  switch (data.EffectType()) {
    /// The normal attack of a hero, in thousandths.
    case AttackNormal: return HeroAttackUp(*hero, E_HeroAttackType::Normal, value);
    /// The skill attack of a hero, in thousandths.
    case AttackSkill: return HeroAttackUp(*hero, E_HeroAttackType::Skill, value);
    /// The dash attack of a hero, in thousandths.
    case AttackDash: return HeroAttackUp(*hero, E_HeroAttackType::Dash, value);
    /// Both attacks of a hero, in thousandths.
    case AttackAll: return AttackUp(status, value);
    /// The damage of a hero's weapon, in thousandths.
    case AttackWeaponBonus: return Adds(*hero, &Hero::ApplyAttackWeaponUp, value);
    /// The critical chance of a hero's skills, in thousandths.
    case CriticalSkill: return Adds(*hero, &Hero::ApplyCriticalSkill, value);
    /// The mana that comes back to a hero, in thousandths.
    case RecoveryMana:
      return Adds(status, &CharacterStatus::ApplyRecoveryMana,
                  RoundEven(DataCharacterExtension::ConvertIntToRate(value) * hero->BaseManaRecovery()));
    /// The power of a hero's skills that have the property of `SkillTypeParam`, in thousandths.
    case SkillPropertyUp:
      return [hero, value, property = SkillPropertyId(data.Master()->SkillTypeParam)](int32_t sign) {
        hero->ApplySkillPropertyUp(property, value * sign);
      };
    default: return nullptr;
  }
}

/// Nothing for the kinds whose presence is all that counts.
StatChange SettleStat(CharacterStatus& status, const DataTimeEffect& data) {
  using enum E_TimeEffect;
  using Status = CharacterStatus;
  int32_t value = data.SkillValue();
  float rate = DataCharacterExtension::ConvertIntToRate(value);
  switch (data.EffectType()) {
    /// The attack, in thousandths.
    case Attack: return AttackUp(status, value);
    /// The attack speed, in thousandths.
    case AttackSpeedUp: return Adds(status, &Status::ApplyAttackSpeedUp, PerMille(value, status.BaseAtkSpeed()));
    /// The critical chance, in thousandths.
    case Critical: return Adds(status, &Status::ApplyCriticalUp, value);
    /// The critical damage, in thousandths.
    case CriticalDamage: return Adds(status, &Status::ApplyCriticalDamageUp, rate);
    /// The chance of super-critical hits, in thousandths.
    case SuperCritical: return Adds(status, &Status::ApplySuperCriticalUp, value);
    /// Less damage taken, in thousandths.
    case DamageReduce: return Adds(status, &Status::ApplyDamageReduce, rate);
    /// The chance to dodge a hit, in thousandths.
    case Evasion: return Adds(status, &Status::ApplyEvasion, value);
    /// The hit points that come back by themselves, in thousandths.
    case RecoveryHp: return Adds(status, &Status::ApplyRecoveryHp, PerMille(value, status.BaseHpRecovery()));
    /// The moving speed, in thousandths; below 0 it is a slowing.
    case MoveSpeed: return Adds(status, &Status::ApplyMoveSpeedUp, rate * status.BaseMoveSpeed());
    /// The speed of moves and attacks, in thousandths of what they are at its start.
    case SpeedUp:
      return Both(Adds(status, &Status::ApplyMoveSpeedUp, rate * status.MoveSpeed()),
                  Adds(status, &Status::ApplyAttackSpeedUp, PerMille(value, status.AtkSpeed())));
    /// Holds it to its place.
    case Snare: return nullptr;
    /// Nothing hurts it.
    case Invincibility: return nullptr;
    /// How loud its shots are, in thousandths.
    case SilenceShootSE: return nullptr;
    /// Nothing stuns, freezes, holds or burns it.
    case StatusImmune: return nullptr;
    default: return SettleHeroStat(status, data);
  }
}

/// Changes a stat while it lasts. The amount is settled at its start.
class TimeEffectStat : public TimeEffectBase {
  void Apply() override {
    TimeEffectBase::Apply();
    if (_flagComplete) return;
    _status = _target->Status();
    _change = SettleStat(*_status, *Data());
    if (_change) _change(1);
  }
  void OnDestroy(bool isOverwrite) override {
    TimeEffectBase::OnDestroy(isOverwrite);
    if (_change) _change(-1);
  }

  Ref<CharacterStatus> _status;
  StatChange _change;
};

/// Hits leave it 1 HP at least, and whom one of them would have killed falls at the end. Its gauge doesn't drop to that
/// within a second and stay there: from the first harm on it sinks evenly until then, or more slowly where hits take
/// less.
class TimeEffectEndurance : public TimeEffectBase {
  void Apply() override {
    TimeEffectBase::Apply();
    if (_flagComplete) return;
    _status = _target->Status();
    _status->ApplyEndurance(1);
    _unharmed = _status->GetHpInfo();
  }
  void OnUpdate() override {
    if (_target->IsInvincibility() || _status->Hp() >= _unharmed.Hp) {
      _harmedFrom = _curLifeTime;
      _unharmed = _status->GetHpInfo();
    }
    const float left = Data()->Time() - _curLifeTime;
    HoldGauge(left > 0 ? left / (Data()->Time() - _harmedFrom) : 0);
    TimeEffectBase::OnUpdate();
  }
  void OnDestroy(bool isOverwrite) override {
    TimeEffectBase::OnDestroy(isOverwrite);
    if (!_status) return;
    _status->ApplyEndurance(-1);
    HoldGauge(0);
    if (_status->IsBeaten()) Ref(_status)->Damaged(_status->Hp());
  }
  void HoldGauge(float share) const {
    if (auto& gauge = _target->HpBar()) gauge->HoldUp(share * _unharmed.Rate, RoundEven64(share * float(_unharmed.Hp)));
  }

  Ref<CharacterStatus> _status;
  CharacterStatus::HpParam _unharmed;
  float _harmedFrom = 0;
};

/// It can't act or move.
class TimeEffectStun : public TimeEffectBase {
  void Apply() override {
    TimeEffectBase::Apply();
    _target->Stun(true);
  }
  void OnDestroy(bool isOverwrite) override {
    TimeEffectBase::OnDestroy(isOverwrite);
    _target->Stun(false);
  }
};

/// It stands still like ice.
class TimeEffectFreeze : public TimeEffectBase {
  void Apply() override {
    TimeEffectBase::Apply();
    _target->SetFreeze(true);
  }
  void OnDestroy(bool isOverwrite) override {
    TimeEffectBase::OnDestroy(isOverwrite);
    if (!_target->TimeEffect()->IsFreeze()) _target->SetFreeze(false);
  }
};

/// All applications of one element are stacks of one effect. The strongest deals its damage once a second.
class TimeEffectDotDamage : public TimeEffectBase {
public:
  explicit TimeEffectDotDamage(const std::string& element)
      : _hasElement(element == "Fire" || element == "Poison" || element == "Lightning") {
    if (_hasElement) _dotType = ParseEnum<E_DotDamageType>(element);
  }

private:
  struct OverlapData {
    Ref<DataTimeEffect> Data;
    float RemainTime;
    int64_t Damage;
    Handle<MissileShooter> Shooter;
  };

  /// Frames rarely add up to a second exactly, and the last tick comes with the end.
  static constexpr float Tolerance = 0.001f;

  std::optional<E_DotDamageType> DotDamageType() const override { return _dotType; }
  bool AutoExecuteAddSkill() const override { return false; }
  void Initialize(Handle<TimeEffectManager> manager, Ref<DataTimeEffect> data,
                  Handle<GoCharacterBase> target) override {
    TimeEffectBase::Initialize(manager, data, target);
    AddStack(data);
  }
  bool Merge(const Ref<DataTimeEffect>& data) override {
    if (_hasElement) AddStack(data);
    return _hasElement;
  }
  void AddStack(const Ref<DataTimeEffect>& data) {
    const int64_t damage = PerMille(data->SkillValue(), data->CustomValueByExternal());
    _overlapDatas.push_back({data, data->Time(), damage, data->Shooter()});
  }

  void OnUpdate() override {
    float seconds = BattleTime::GetDeltaTime(_target->MyTeam());
    _curTime += seconds;
    if (_curTime >= 1 - Tolerance) {
      Tick();
      _curTime -= 1;
    }
    for (auto& stack : _overlapDatas) stack.RemainTime -= seconds;
    std::erase_if(_overlapDatas, [](auto& stack) { return stack.RemainTime <= 0; });
    if (_overlapDatas.empty()) ForceRelease();
  }

  void Tick() {
    if (_target->IsDie() || _target->IsInvincibility()) return;
    const OverlapData strongest = *std::ranges::max_element(_overlapDatas, {}, &OverlapData::Damage);
    auto attack = New<DamageParameter>(DamageType(), strongest.Damage, nullptr);
    attack->SetConditionPropertyUp(strongest.Data->ConditionPropertiesByExternal());
    if (strongest.Shooter) attack->Dealer = strongest.Shooter->Owner();
    const int64_t dealt = _target->DamageByManual(attack);
    if (strongest.Shooter) strongest.Shooter->CountWound(*_target, dealt);
    _target->PlayEffect(Data()->Master()->CustomEffect);
    if (!_target->IsDie()) ExecuteAddSkill();
  }

  E_DamageType DamageType() const {
    if (!_hasElement) return E_DamageType::Unknown;
    if (_dotType == E_DotDamageType::Fire) return E_DamageType::DotDamage_Fire;
    return _dotType == E_DotDamageType::Poison ? E_DamageType::DotDamage_Poison : E_DamageType::DotDamage_Lightning;
  }

  bool _hasElement;
  E_DotDamageType _dotType = E_DotDamageType::Fire;
  float _curTime = 0;
  std::vector<OverlapData> _overlapDatas;
};

/// Fires at its bearer when its time is up or the bearer has died; not where it is replaced.
class TimeEffectDelayExplosion : public TimeEffectBase {
  void Apply() override {
    TimeEffectBase::Apply();
    _damageParam = New<DamageParameter>(
        E_DamageType::Missile, PerMille(Data()->SkillValue(), Data()->CustomValueByExternal()), &_target->GetNode());
    _damageParam->Dealer = Data()->Shooter() ? Data()->Shooter()->Owner() : nullptr;
    _shooter = BattleManager::Instance()->Util()->CreateMissileShooter(Data()->MyTeam(), nullptr);
    _shooter->OnHitConfirmEvent().Subscribe(
        _shooter.get(), [owner = Data()->Shooter()](const Handle<GoCharacterBase>& victim, int64_t damage) {
          if (owner) owner->CountBlow(*victim, damage);
        });
    _dispose.Add(OnComplete().Subscribe([this] { Explode(); }));
    _dispose.Add(_target->OnDie().Subscribe([this](auto&&) { Explode(); }));
  }
  void OnDestroy(bool isOverwrite) override {
    TimeEffectBase::OnDestroy(isOverwrite);
    _dispose.Dispose();
  }
  void Explode() {
    _dispose.Dispose();
    Node& bearer = _target->GetNode();
    auto script = New<DataMissileScript>(Data()->Master()->ExtensionMasterKey);
    _shooter
        ->ShootAsync(bearer.Position(), bearer.Forward(), script, _damageParam, 0, bearer.Position(), &bearer, nullptr)
        .Forget();
  }

  Ref<DamageParameter> _damageParam;
  Ref<MissileShooter> _shooter;
  Subscriptions _dispose;
};

/// Its bearer is invincible. Only forced damage wears it down, and what that overshoots is dealt once more.
class TimeEffectShieldByHpRate : public TimeEffectBase {
  void Apply() override {
    TimeEffectBase::Apply();
    _shieldHp = SizeOf(*Data());
    _dispose.Add(_target->OnDamage().Subscribe([this](const DamageInfo& hit) { _shieldHp -= hit.Damage; }));
    _dispose.Add(_target->OnDamageAfter().Subscribe([this](const DamageInfo& hit) {
      if (_shieldHp < 0) Break(hit);
    }));
  }
  void OnDestroy(bool isOverwrite) override {
    TimeEffectBase::OnDestroy(isOverwrite);
    _dispose.Dispose();
  }
  bool Merge(const Ref<DataTimeEffect>& data) override {
    if (!data->IsOverlap()) return false;
    _shieldHp += SizeOf(*data);
    _curLifeTime = 0;
    return true;
  }
  int64_t SizeOf(const DataTimeEffect& data) const { return PerMille(data.SkillValue(), _target->Status()->MaxHp()); }
  void Break(const DamageInfo& hit) {
    Ref<TimeEffectBase> keep(this);
    _dispose.Dispose();
    _target->ForceDamage(-_shieldHp, hit.DamageTypes, false, false, hit.Dealer);
    ForceRelease();
  }

  int64_t _shieldHp = 0;
  Subscriptions _dispose;
};
}  // namespace

Ref<TimeEffectBase> TimeEffectManager::Create(const DataTimeEffect& data) {
  switch (data.EffectType()) {
    case E_TimeEffect::Stun: return New<TimeEffectStun>();
    case E_TimeEffect::Freeze: return New<TimeEffectFreeze>();
    case E_TimeEffect::DotDamage: return New<TimeEffectDotDamage>(data.Master()->SkillTypeParam);
    case E_TimeEffect::Endurance: return New<TimeEffectEndurance>();
    case E_TimeEffect::DelayExplosion: return New<TimeEffectDelayExplosion>();
    case E_TimeEffect::ShieldByHpRate: return New<TimeEffectShieldByHpRate>();
    default: return New<TimeEffectStat>();
  }
}
