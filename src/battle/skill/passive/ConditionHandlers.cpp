/*
 * Passive skills that switch a bonus on and off with the hero's state: its hit points, its mana,
 * whether it moves, or whether it has been hit. Each handler makes its bonus once in `Begin` and
 * then sets it from events or in each frame. The same state is often set again and again, so they
 * count on a bonus acting only when its state changes. Its change runs with a sign, and what is
 * taken away must equal what was added. One handler uses its bonus merely as a flag and heals in
 * ticks meanwhile.
 */
#include "battle/skill/HeroSkillKinds.h"
#include "engine/core/Waits.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_HeroSkillType.h"
#include "master/define/E_TimeEffect.h"
#include "master/define/SkillEnums.h"

namespace {

/// Raises one stat while hit points or mana are on one side of `Param1` thousandths. The amount is fixed at the start.
class ConditionUp : public Passive<> {
public:
  // The default serves the subclasses that pick their stat later in `Begin`, or that raise none.
  explicit ConditionUp(E_TimeEffect status = E_TimeEffect::Attack) : _status(status) {}

protected:
  float Threshold() const { return Rate(Param1()); }
  // Cast before dividing, because a division of whole numbers would give 0 for anything below full
  // hit points.
  float HpRate() const { return float(Status().Hp()) / float(Status().MaxHp()); }

  // The amount is worked out here once and captured, so switching off removes just what switching
  // on added, even if the base stat has changed meanwhile. `_status` must be final before this
  // call: `Raise` reads it again at each switch.
  Bonus& MakeRaise() {
    if (_status == E_TimeEffect::Attack) return MakeShownBonus(AttackUp(Value()));
    return MakeShownBonus([this, amount = Amount()](Sign sign) { Raise(sign * amount); });
  }

  E_TimeEffect _status;

private:
  // The stats listed take thousandths of their present value: 200 on a base attack of 1500 gives
  // 300. The others take the skill's value as it is, and `Raise` converts it where a rate is
  // needed.
  int64_t Amount() const {
    switch (_status) {
      using enum E_TimeEffect;
      case AttackNormal: return PerMille(Value(), Status().BaseAtk());
      case AttackSkill: return PerMille(Value(), Status().BaseAtkSkill());
      case AttackSpeed: return PerMille(Value(), Status().BaseAtkSpeed());
      case RecoveryHp: return PerMille(Value(), Status().RecoveryHp());
      default: return Value();
    }
  }

  void Raise(int64_t amount) const {
    // The narrower number is for the setters below that don't take the full amount. It keeps the
    // sign, so a rate of 0.15 is taken back as -0.15.
    const int32_t value = ToInt32(double(amount));
    switch (_status) {
      using enum E_TimeEffect;
      case AttackNormal: return Status().ApplyAttackUp(E_HeroAttackType::Normal, amount);
      case AttackSkill: return Status().ApplyAttackUp(E_HeroAttackType::Skill, amount);
      case AttackSpeed: return Status().ApplyAttackSpeedUp(value);
      case RecoveryHp: return Status().ApplyRecoveryHp(amount);
      case RecoveryMana: return Status().ApplyFinalRecoveryMana(Rate(value));
      case Critical: return Status().ApplyCriticalUp(value);
      case CriticalDamage: return Status().ApplyCriticalDamageUp(Rate(value));
      case CriticalDamageSkill: return Status().ApplyCriticialDamageSkill(Rate(value));
      case DamageReduce: return Status().ApplyDamageReduce(Rate(value));
      case CriticalSkill: return Status().ApplyCriticalSkill(value);
      // A status without a case changes no stat. Plain attack doesn't come here, as `MakeRaise`
      // deals with it.
      default: return;
    }
  }
};

/// Looks at each hit. With `HpUnderCheck` it looks at heals instead to switch off, and does so after a while.
class HeroSkillApplyHpUnderConditionUp : public ConditionUp {
public:
  using ConditionUp::ConditionUp;

private:
  // Nothing is checked at the start, so a hero who begins low gets the raise only with a later
  // event. Without the delay, a heal above the threshold leaves the raise on until the next hit.
  void Begin() override {
    _raise = &MakeRaise();
    bool isDelayed = GlobalConfigMaster::GetInt(E_GlobalConfig::HpUnderCheck) == 1;
    Listen(_hero->OnDamageAfter(), [this, isDelayed](auto&) {
      // With the delay a hit can only switch on; switching off is left to the heals and to a
      // revival.
      if (IsLow() || !isDelayed) Switch(IsLow());
    });
    if (isDelayed) Listen(Status().OnUpdateByHeal(), [this](int64_t) { IsLow() ? Switch(true) : LookAgainLater(); });
    Listen(_hero->OnRevive(), [this](auto&&) { Switch(false); });
  }

  // Exactly at the threshold counts as low: 500 of 1000 hit points with a `Param1` of 500.
  bool IsLow() const { return HpRate() <= Threshold(); }

  void Switch(bool on) {
    // A pending look is dropped when the raise goes on or really goes off. Switching off what is
    // already off leaves it alone.
    if (on || _raise->IsOn()) _delayRelease.Dispose();
    _raise->Set(on);
  }

  void LookAgainLater() {
    // Hit points are read again when the time is up, so a hero who has been hurt below the
    // threshold in between keeps the raise.
    _delayRelease = Timer(GlobalConfigMaster::GetFloat(E_GlobalConfig::HpUnderDelayTime)).Subscribe(this, [this] {
      if (_hero && !IsLow()) Switch(false);
    });
  }

  Bonus* _raise = nullptr;
  Link _delayRelease;  // the latest; earlier ones run on
};

/// On at the start, a heal or a revival that finds the hero healthy; off at a hit that doesn't.
class HeroSkillApplyHpOverConditionUp : public ConditionUp {
public:
  using ConditionUp::ConditionUp;

private:
  void Begin() override {
    auto& raise = MakeRaise();
    // Takes any arguments, since the start and two different events share it. It only ever
    // switches on: a heal that leaves the hero below the threshold changes nothing. The reference
    // captured is to the bonus itself, so it stays good after `Begin` returns.
    auto look = [this, &raise](auto&&...) {
      if (HpRate() >= Threshold()) raise.Set(true);
    };
    AtStart(look);
    Listen(Status().OnUpdateByHeal(), look);
    Listen(_hero->OnRevive(), look);
    Listen(_hero->OnDamageAfter(), [this, &raise](auto&) {
      if (HpRate() < Threshold()) raise.Set(false);
    });
  }
};

/// The stat is that of `SkillId`.
class ManaConditionUp : public ConditionUp {
  virtual bool Holds(float manaRate) const = 0;

  void Begin() override {
    // Has to come before `MakeRaise`, which works out the amount by this status.
    _status = ParseEnum<E_TimeEffect>(Data()->SkillId());
    // Turning the status back into text shows whether the name was really known. If not, the skill
    // ends here without a bonus.
    if (ToText(_status) != Data()->SkillId()) return;
    auto& raise = MakeRaise();
    EachFrame([this, &raise] {
      // With no mana at all there is no share to divide out, and the raise stays as it was.
      if (int32_t most = Status().MaxMana(); most != 0) raise.Set(Holds(float(Status().Mana()) / float(most)));
    });
    // Off for the moment only: the next frame judges the mana afresh.
    Listen(_hero->OnRevive(), [&raise](auto&&) { raise.Set(false); });
  }
};

// Exactly at the threshold the raise is on, here as well as in the opposite kind below.
class HeroSkillApplyManaUnderConditionUp : public ManaConditionUp {
  bool Holds(float manaRate) const override { return manaRate <= Threshold(); }
};

class HeroSkillApplyManaOverConditionUp : public ManaConditionUp {
  bool Holds(float manaRate) const override { return manaRate >= Threshold(); }
};

/// A hit that leaves the hero low starts a heal every `Param2` ms for `Param3` ms; then it rests for `Param4` ms.
class HeroSkillApplyHpUnderRecoveryHpCustom : public ConditionUp {
  // Goes from idle to healing to resting and back to idle. Only a hit starts the healing, so a
  // hero who is still low after the rest waits for the next one. A revival returns to idle from
  // either state.
  void Begin() override {
    // The change is empty: the bonus is only shown, and tells whether the healing is on.
    _healing = &MakeShownBonus([](Sign) {});
    Listen(_hero->OnDamageAfter(), [this](auto&) {
      if (!_isCool && !_healing->IsOn() && HpRate() <= Threshold()) StartHealing();
    });
    Listen(_hero->OnRevive(), [this](auto&&) {
      _healing->Set(false);
      _isCool = false;
    });
    EachFrame([this] {
      if (_healing->IsOn()) {
        GoOnHealing();
      } else if (_isCool) {
        // The same clock measures the healing and the rest, which never overlap. It is set to 0 at
        // the start of each.
        _elapsed += DeltaTime();
        _isCool = _elapsed < Seconds(Param4());
      }
    });
  }

  void StartHealing() {
    _healing->Set(true);
    // Fixed for the whole healing: a value of 50 with 2000 maximum hit points gives 100 a tick,
    // even if the maximum changes. The first tick comes after a full interval, not at once.
    _amount = PerMille(Value(), Status().MaxHp());
    _elapsed = _sinceTick = 0;
  }

  void GoOnHealing() {
    _elapsed += DeltaTime();
    _sinceTick += DeltaTime();
    // Checked before the end of the healing, so a tick due in the last frame is still given. The
    // count restarts from 0 and drops any overshoot, so ticks are never closer together than
    // `Param2`.
    if (_sinceTick >= Seconds(Param2())) {
      _sinceTick = 0;
      _hero->RecoveryHpCustom(_amount);
    }
    if (_elapsed < Seconds(Param3())) return;
    _healing->Set(false);
    _isCool = true;
    _elapsed = 0;
  }

  Bonus* _healing = nullptr;
  int64_t _amount = 0;
  float _elapsed = 0, _sinceTick = 0;
  bool _isCool = false;
};

/// A bonus for as long as the hero moves.
class MovingBonus : public Passive<Stacking::OnePerId> {
protected:
  void WhileMoving(Change change) {
    // The capture makes the bonus once, when the function is handed over; each frame only sets it.
    EachFrame([this, &bonus = MakeShownBonus(std::move(change))] { bonus.Set(_hero->IsMoving()); });
  }
};

/// The stat is that of the kind's name.
class HeroSkillApplyMoveStatusUp : public MovingBonus {
public:
  enum class E_Status { RecoveryHp, RecoveryMana, DamageReduce };
  explicit HeroSkillApplyMoveStatusUp(E_Status status) : _status(status) {}

private:
  void Begin() override {
    // The rate is read once and captured, so stopping takes back exactly what moving gave.
    WhileMoving([this, rate = ValueRate()](Sign sign) {
      if (_status == E_Status::RecoveryHp) Status().ApplyFinalRecoveryHp(sign * rate);
      if (_status == E_Status::RecoveryMana) Status().ApplyFinalRecoveryMana(sign * rate);
      if (_status == E_Status::DamageReduce) Status().ApplyDamageReduce(sign * rate);
    });
  }

  E_Status _status;
};

/// More power for the properties of `SkillId`; with a `Param1`, shorter cool-downs instead.
class HeroSkillApplyMoveProperty : public MovingBonus {
  void Begin() override {
    // The list of properties is read once, but `Param1` and the value are read at each switch, so
    // they have to be the same when the bonus goes off as when it went on.
    WhileMoving([this, properties = Properties(Data()->SkillId())](Sign sign) {
      for (auto property : properties) {
        if (Param1() == 0) {
          Status().ApplySkillPropertyUp(property, sign * PureValue());
        } else {
          Status().ApplySkillPropertyCooltimeReduce(property, sign * PureValue());
        }
      }
    });
  }
};

/// `Param1` thousandths more attack in each battle until the first hit.
class HeroSKillApplyAttackUpUntilDamage : public Passive<Stacking::OnePerId> {
  void Begin() override {
    // `up` outlives the call: switching on renews it, and switching off runs that same change
    // backwards. Renewing it both times could take away a different amount from the one added.
    auto& bonus = MakeBonus([this, up = Change()](Sign sign) mutable {
      if (sign.Factor > 0) up = AttackUp(Param1());  // of the attack that the hero has by now
      up(sign);
    });
    AtStart([&bonus] {
      // Off first, so that a bonus still on from before is taken back and measured anew. Setting
      // it on alone would leave the old amount.
      bonus.Set(false);
      bonus.Set(true);
    });
    Listen(_hero->OnDamage(), [&bonus](auto&) { bonus.Set(false); });
  }
};

}  // namespace

// What follows the kind is handed to the handler's constructor, so one class serves many kinds,
// each with its own stat. Kinds that share a handler differ in nothing else.
void AddConditionHandlers(HeroSkillKinds& kinds) {
  using enum E_HeroSkillType;
  using Under = HeroSkillApplyHpUnderConditionUp;
  kinds.Add<Under>(HpUnderAttackUp, E_TimeEffect::Attack);
  kinds.Add<Under>(HpUnderAttackNormalUp, E_TimeEffect::AttackNormal);
  kinds.Add<Under>(HpUnderAttackSkillUp, E_TimeEffect::AttackSkill);
  kinds.Add<Under>(HpUnderAttackSpeedUp, E_TimeEffect::AttackSpeed);
  kinds.Add<Under>(HpUnderCriticalUp, E_TimeEffect::Critical);
  kinds.Add<Under>(HpUnderCriticalDamageUp, E_TimeEffect::CriticalDamage);
  kinds.Add<Under>(HpUnderCriticalDamageSkill, E_TimeEffect::CriticalDamageSkill);
  kinds.Add<Under>(HpUnderRecoveryHpUp, E_TimeEffect::RecoveryHp);
  kinds.Add<Under>(HpUnderRecoveryManaUp, E_TimeEffect::RecoveryMana);
  kinds.Add<Under>(HpUnderDamageReduce, E_TimeEffect::DamageReduce);
  kinds.Add<HeroSkillApplyHpUnderRecoveryHpCustom>(HpUnderRecoveryHpCustom);

  using Over = HeroSkillApplyHpOverConditionUp;
  kinds.Add<Over>(HpOverAttackUp, E_TimeEffect::Attack);
  kinds.Add<Over>(HpOverAttackNormalUp, E_TimeEffect::AttackNormal);
  kinds.Add<Over>(HpOverAttackSkillUp, E_TimeEffect::AttackSkill);
  kinds.Add<Over>(HpOverAttackSpeedUp, E_TimeEffect::AttackSpeed);
  kinds.Add<Over>(HpOverCriticalUp, E_TimeEffect::Critical);
  kinds.Add<Over>(HpOverCriticalDamageUp, E_TimeEffect::CriticalDamage);
  kinds.Add<Over>(HpOverRecoveryHpUp, E_TimeEffect::RecoveryHp);
  kinds.Add<Over>(HpOverRecoveryManaUp, E_TimeEffect::RecoveryMana);
  kinds.Add<Over>(HpOverDamageReduce, E_TimeEffect::DamageReduce);

  // No stat is given for the two mana kinds, because they read it from the skill's data when they
  // begin.
  kinds.Add<HeroSkillApplyManaUnderConditionUp>(ManaUnderConditionUp);
  kinds.Add<HeroSkillApplyManaOverConditionUp>(ManaOverConditionUp);

  using Moving = HeroSkillApplyMoveStatusUp;
  kinds.Add<Moving>(MoveRecoveryHp, Moving::E_Status::RecoveryHp);
  kinds.Add<Moving>(MoveRecoveryMana, Moving::E_Status::RecoveryMana);
  kinds.Add<Moving>(MoveDamageReduce, Moving::E_Status::DamageReduce);
  kinds.Add<HeroSkillApplyMoveProperty>(MoveProperty);
  kinds.Add<HeroSKillApplyAttackUpUntilDamage>(AttackUpUntilDamage);
}
