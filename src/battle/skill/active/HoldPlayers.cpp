/*
 * Plays the skills that last while their button is held. `HoldPlayer` supplies the parts: a looped
 * motion, beats that pay mana, clocks that tell the passive skills, and waits for the start and
 * the release. Each kind puts them together in its `ProcessAsync`: it sets up the motion and
 * effects, subscribes its beats, and then waits until `IsStopped`. Whatever the parts switch on
 * they register with `AtEnd` or `Listen`, so the order of setting up also fixes the reverse order
 * of undoing. Running out of mana ends a cast through the same flag as letting go.
 */
#include <algorithm>

#include "base/App.h"
#include "base/scene/SimplePool.h"
#include "base/sound/SoundExtension.h"
#include "base/sound/SoundManager.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/CharacterWeaponAttacher.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/missile/GoCollisionAttacker.h"
#include "battle/missile/GoMissileBase.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattlePrefabCache.h"
#include "battle/root/BattleSound.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "battle/skill/active/ActiveSkillKinds.h"
#include "battle/skill/active/ActiveSkillPlayerBase.h"
#include "battle/stage/StageBackgroundManager.h"
#include "battle/stage/StageManager.h"
#include "battle/stage/teams/ITeamManager.h"
#include "domain/data/attack/DataMissileScript.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "engine/core/Waits.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_ActiveSkillType.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/SkillEnums.h"

namespace {
/// Lasts while its button is held and the hero can pay for one more beat of `Param1` ms; 0 means a second.
class HoldPlayer : public ActiveSkillPlayerBase {
protected:
  // A `Param1` of 500 gives a beat of 0.5 s.
  float BeatSeconds() const { return Row().Param1 == 0 ? 1 : DataCharacterExtension::ConvertIntToTime(Row().Param1); }
  bool IsHoldSkill() const final { return true; }
  bool IsUseStartMana() const override { return false; }
  // Replaces the base's single act: here the event just releases `UntilStarted`, and the kind
  // decides what follows.
  void OnEventSkill(Vec3, Handle<Node>) override { _isStart = true; }

  Task<> UntilReleased() {
    return Until([this] { return IsStopped(); });
  }
  Task<> UntilStarted() {
    return Until([this] { return _isStart || IsStopped(); });
  }
  // A skill value of 0 means that no factor is given; taken literally it would multiply the damage
  // by nothing.
  float RateOrOne() const { return _data->SkillValue() == 0 ? 1 : SkillRate(); }

  template <class Handler>
  void EachBeat(Handler beat) {
    // The interval counts from 0 and the beats from 1, which `Heal` and `Charge` rely on. The
    // check is needed because a beat may come between the stop and the moment when the waiting
    // cast notices it.
    Listen(Interval(BeatSeconds()), [=, this](int64_t count) {
      if (!IsStopped()) beat(int32_t(count) + 1);
    });
  }

  /// In the player's time, for as long as `runs` holds.
  void Each(float seconds, std::function<void()> tell, std::function<bool()> runs = nullptr) {
    Listen(EveryFrame(), [=, clock = 0.0f]() mutable {
      // The clock stands still while `runs` fails and goes on from there later. What exceeds
      // `seconds` is dropped: at 1 s, a frame that reaches 1.02 tells and starts again from 0.
      if ((runs && !runs()) || (clock += BattleTime::DeltaTimePlayer()) < seconds) return;
      clock = 0;
      tell();
    });
  }

  void PayMana() { _hero->StatusHero()->UseMana(_data); }
  // Called after paying, it asks about the next beat: with 25 mana at a cost of 10, the first beat
  // leaves 15 and goes on, the second leaves 5 and ends the cast. It can set the flag but doesn't
  // clear one that is set.
  void StopWithoutMana() { _isForceStop = _isForceStop || !_hero->StatusHero()->IsMana(_data); }

  void TellPassiveSkills() {
    _hero->SendActiveSkillEventForHeroSkill(_data);
    _hero->SendActiveSkillEventForMissileProb(_data);
    _hero->SendActiveSkillEventForMissileByHoldRepeat(_data);
  }

  // Two separate clocks, since the passive skills for hero skills and those for missiles are told
  // at different intervals.
  void TellAtOwnPace(float heroSkillSeconds, const std::function<bool()>& runs = nullptr) {
    Each(heroSkillSeconds, [this] { _hero->SendActiveSkillEventForHeroSkill(_data); }, runs);
    Each(
        GlobalConfigMaster::GetFloat(E_GlobalConfig::HoldMissileTimeForMissileProb),
        [this] { _hero->SendActiveSkillEventForMissileProb(_data); }, runs);
  }

  void PlayLoop(int32_t motion) {
    _hero->Animation()->SkillLoop(motion, true);
    // Holds the hero's handle and tests it, as the hero may be gone by the time the cast is
    // undone.
    AtEnd([hero = _hero, motion] {
      if (hero) hero->Animation()->SkillLoop(motion, false);
    });
  }

  /// With empty hands.
  void Channel() {
    FaceTarget();
    PlayLoop(_data->MotionIndex());
    _hero->WeaponAttacher()->Hide();
    AtEnd([hero = _hero] {
      if (hero) hero->WeaponAttacher()->Show();
    });
  }

  Task<> EndChannelAsync() {
    // The loop must be switched off first, or the motion would have no reason to return to the
    // state awaited below. A dead hero isn't waited for.
    UndoAll();
    if (_hero && !_hero->IsDie()) co_await _hero->Animation()->AwaitState({"Locomotion"});
  }

  void KeepFacingFoes() {
    Listen(EveryFrame(), [this, speed = GlobalConfigMaster::GetFloat(E_GlobalConfig::HoldMissileRotationSpeed)] {
      if (auto& target = _hero->LiveTarget()) _hero->LookAtUpdate(target->Position(), speed);
    });
  }

  void CutDamage(int32_t thousandths) {
    float cut = DataCharacterExtension::ConvertIntToRate(thousandths);
    _hero->Status()->ApplyDamageReduce(cut);
    // Takes back the very amount that was added, so other reductions on the hero stay as they are:
    // 200 adds 0.2 and later subtracts 0.2.
    AtEnd([status = _hero->Status(), cut] { status->ApplyDamageReduce(-cut); });
  }

  void LoopSound(const std::string& name) {
    SoundExtension::PlayBattleSeLoop(name);
    AtEnd([name] {
      if (App::Sound()) App::Sound()->StopSe(name);
    });
  }

  /// On the hero, until the end.
  Task<Handle<Node>> CarryEffectAsync(std::string name, Vec3 position) {
    auto battle = BattleManager::Instance();
    auto effect = co_await battle->Util()->CreateEffectAsync(name, position, 0, &_hero->GetNode());
    // The effect comes from a pool, so it is returned rather than destroyed.
    AtEnd([battle, effect] {
      if (battle) battle->EffectPool()->Return(effect);
    });
    co_return effect;
  }

  bool _isStart = false;
};

/// Spins after its target and hurts all around, inside the effect of `ParamString`. The hero takes `Param2` thousandths
/// less damage.
class AcitveSkillPlayerWhirlwind : public HoldPlayer {
  int32_t Shelter() const { return Row().Param2; }
  const std::string& Effect() const { return Row().ParamString; }

  // Pays at the start and again at each beat, unlike the other kinds here.
  bool IsUseStartMana() const override { return true; }

  // Fires the skill's script in addition to the blades. It leaves `_isStart` alone, since this
  // kind doesn't wait for a start.
  void OnEventSkill(Vec3 position, Handle<Node> bone) override {
    if (!_missileScript) return;
    _hero->ShootSkillMissile(_data->Key(), E_ActiveSkillCategory::Hold, _missileScript, position, bone, RateOrOne(),
                             E_HeroAttackType::Skill);
  }

  Task<> ProcessAsync() override {
    FaceTarget();
    PlayLoop(1);
    auto blades = co_await DrawBladesAsync();
    co_await CarryEffectAsync(Effect(), _hero->Position());
    LoopSound("se_whirlwind");
    if (Shelter() > 0) CutDamage(Shelter());

    EachBeat([=, this](int32_t) {
      // One attacker serves the whole cast, so the hero's present attack is written into it before
      // the collider is reset for the next round of hits.
      blades->DamageParam()->UpdateAttack(_hero->GetResultAttackSkill(E_ActiveSkillCategory::Hold));
      blades->ResetCollider();
      PayMana();
      _hero->SendActiveSkillEventForMissileByHoldRepeat(_data);
      StopWithoutMana();
    });
    // The flag lasts until `Chase` takes it, so steering suspends the chase for that frame and it
    // resumes by itself once the finger rests.
    Listen(_hero->OnMoveControl(), [this] { _isSteered = true; });
    Listen(EveryFrame(), [this] { Chase(); });
    // Without a target the clocks stand still, so spinning in an empty field tells the passive
    // skills nothing here.
    TellAtOwnPace(_data->Cooltime(), [this] { return bool(_hero->Target()); });
    co_await UntilReleased();
  }

  Task<Handle<GoCollisionAttacker>> DrawBladesAsync() {
    auto prefab = co_await BattleManager::Instance()->PrefabCache()->GetOrLoadAsync("TriggerCollider");
    auto reach = prefab->CopyTo(_hero->GetNode());
    // Registered right after the copy is made, so the node goes away even if setting up the
    // attacker fails.
    AtEnd([reach] {
      if (reach) reach->Destroy();
    });
    auto damage = _hero->GetDamageParam(E_HeroAttackType::Skill, E_ActiveSkillCategory::Hold, SkillRate(), false);
    auto blades = reach->Add<GoCollisionAttacker>();
    blades->Initialize(damage, 0,
                       [team = _hero->MyTeam()](std::string_view tag) { return BattleUtil::IsTargetTag(team, tag); });
    Listen(blades->OnHit(), [](auto&) {
      SoundExtension::PlayBattleSe("hit_common_1", GlobalConfigMaster::GetFloat(E_GlobalConfig::SeHitVolume));
    });
    // The blades aren't missiles, so their confirmed hits are passed on by hand to the skill's
    // shooter, which counts the blows.
    Listen(blades->OnHitConfirmEvent(),
           [shooter = _hero->GetActiveMissileShooter(_data->Key())](const Handle<GoCharacterBase>& foe, int64_t dealt) {
             shooter->CountBlow(*foe, dealt);
           });
    co_return blades;
  }

  void Chase() {
    if (IsStopped() || std::exchange(_isSteered, false)) return;  // the player's finger comes first
    auto& battle = *BattleManager::Instance();
    auto foes = battle.Util()->GetTargetTeamManager(_hero->MyTeam());
    // A foe farther in takes precedence over the hero's current target, and it becomes the target.
    auto foeFartherIn = battle.Stage()->BackgroundManager()->GetFoeFartherIn(_hero->Position(), *foes);
    if (foeFartherIn) _hero->SetTarget(foeFartherIn);
    auto& target = _hero->LiveTarget();
    // Height is left out: a target 3 to the side, 2 up and 4 ahead gives the way (3, 0, 4), length
    // 5 and direction (0.6, 0, 0.8). Within one unit the hero stands still, which also keeps a
    // zero vector from being normalised.
    Vec3 way = target ? (target->Position() - _hero->Position()) * Vec3(1, 0, 1) : Vec3(0);
    _hero->SetVelocity(glm::length(way) > 1 ? Normalize(way) * _hero->Status()->MoveSpeed() : Vec3(0));
  }

  bool _isSteered = false;
};

/// Heals at each beat: by `Param2` thousandths, and by `Param3` more each time. The hero takes `Param4` thousandths
/// less damage.
class ActiveSkillPlayerHoldHeal : public HoldPlayer {
  float FirstHeal() const { return DataCharacterExtension::ConvertIntToRate(Row().Param2); }
  float HealRise() const { return DataCharacterExtension::ConvertIntToRate(Row().Param3); }
  int32_t Shelter() const { return Row().Param4; }

  Task<> ProcessAsync() override {
    Channel();
    // If the motion's event doesn't come within 3 s the cast is cancelled, and `UntilReleased`
    // below then returns at once.
    co_await GuardAsync([this] { return _isStart; });
    CutDamage(Shelter());
    EachBeat([this](int32_t count) {
      Heal(count);
      SoundExtension::PlayBattleSe("se_skill_heal", 0.6f);
      PayMana();
      TellPassiveSkills();
      StopWithoutMana();
    });
    KeepFacingFoes();
    co_await UntilReleased();
    co_await EndChannelAsync();
  }

  void Heal(int32_t count) {
    // With 100 and 50 thousandths the third beat gives 0.1 + 0.05 * 2 = 0.2. The limit of 1
    // applies before the skill's own factor, so a factor above 1 can still raise the result beyond
    // it.
    float rate = FirstHeal() + HealRise() * float(count - 1);
    BattleManager::Instance()->Util()->CreateEffectAsync("effect_heal", _hero->Position(), 2).Forget();
    _hero->HealByRate(std::clamp(rate, 0.0f, 1.0f) * SkillRate());
  }
};

/// Gains a level at each of three beats, with a script of its own and `Param2` thousandths more damage, and fires at
/// the release.
class ActiveSkillPlayerHoldChargeMissile : public HoldPlayer {
  static constexpr int32_t FullCharge = 3;
  float DamageRise() const { return DataCharacterExtension::ConvertIntToRate(Row().Param2); }

  Task<> ProcessAsync() override {
    _glow = co_await CarryEffectAsync("effect_charge_yellow_loop", _hero->Position());
    if (_glow) {
      // Hidden until the first `Charge`, which sets its size before showing it.
      _glow->SetActive(false);
      _glow->SetLocalPosition({0, 0.6f, 0.8f});
    }
    Channel();
    // Also returns when the button is let go before the motion's event. The lines below still run
    // then, so a short tap pays for level 0 and fires it.
    co_await UntilStarted();
    Charge(0);
    TellPassiveSkills();
    EachBeat([this](int32_t count) {
      // At full charge the beats neither pay nor check the mana, so the shot can be held until the
      // release. A full charge costs four payments: one for level 0 and one for each of the three
      // levels.
      if (count > FullCharge) return;
      _hero->PlayEffect("effect_flash");
      Charge(count);
      StopWithoutMana();
    });
    KeepFacingFoes();
    Each(_data->Cooltime(), [this] { TellPassiveSkills(); });
    co_await UntilReleased();
    // Fires before the channel is undone, while the hero still faces its foe.
    Fire();
    co_await EndChannelAsync();
  }

  void Charge(int32_t level) {
    _level = level;
    SoundExtension::PlayBattleSe("se_charge_1", 0.5f);
    PayMana();
    if (!_glow) return;
    // Level 0 gives 0.6, and the levels after it 0.9, 1.5 and 2.1.
    _glow->SetLocalScale(level == 0 ? 0.6f : float(level) * 0.6f + 0.3f);
    _glow->SetActive(true);
  }

  void Fire() {
    // Indexed by level, so it needs `FullCharge` + 1 entries. A level that names no script keeps
    // the skill's own.
    const std::array scripts{std::string(), Row().ParamString, Row().ParamString2, Row().ParamString3};
    if (!scripts.at(size_t(_level)).empty()) _missileScript = New<DataMissileScript>(scripts.at(size_t(_level)));
    // With a `Param2` of 200, level 3 multiplies the skill's rate by 1 + 0.2 * 3 = 1.6.
    Shoot(ShootPosition(), nullptr, SkillRate() * (1 + DamageRise() * float(_level)));
  }

  Handle<Node> _glow;
  int32_t _level = 0;
};

/// Fires again at each beat, or with `Param5` 1 keeps one missile alive.
class ActiveSkillPlayerHoldMissile : public HoldPlayer {
  // The order matters, because `Param5` is cast straight to it: 0 is `Repeated`, 1 is
  // `Channelled`.
  enum class Mode { Repeated, Channelled };
  static constexpr float MissileWait = 2, FadeSeconds = 0.5f;

  bool Is(Mode mode) const { return Mode(Row().Param5) == mode; }
  const std::string& Sound() const { return Row().ParamString2; }
  bool HasMissile() const {
    // The same missile object may be on the field again for another flight, so the handle alone
    // doesn't prove that it is still this cast's missile.
    return _cacheMissile && _cacheMissile->IsOnField() && _cacheMissile->FlightId() == _flight;
  }

  void OnEventSkill(Vec3 position, Handle<Node> bone) override {
    // An event that comes after the stop would otherwise pay for and fire another shot.
    if (_isForceStop) return;
    _shootPos = position;
    _shootBone = bone;
    if (Is(Mode::Channelled)) {
      // Must be linked before `Shoot` below, or the creation of the missile could pass unseen.
      // `SubscribeOnce` takes the first one created.
      _catching = _hero->GetActiveMissileShooter(_data->Key())
                      ->OnCreate()
                      .SubscribeOnce(this, [this](Handle<GoMissileBase> missile) {
                        _cacheMissile = missile;
                        _flight = missile->FlightId();
                      });
    }
    if (_missileScript) {
      PayMana();
      Shoot(position, bone, RateOrOne());
      TellPassiveSkills();
    }
    _isStart = true;
  }

  Task<> ProcessAsync() override {
    Channel();
    co_await UntilStarted();
    if (!Sound().empty()) LoopSound(Sound());
    EachBeat([this](int32_t) { Repeat(); });
    KeepFacingFoes();
    TellAtOwnPace(GlobalConfigMaster::GetFloat(E_GlobalConfig::HoldMissileActiveTime));
    // Walking and dashing end the cast just as letting go does; `UntilReleased` sees the flag.
    for (auto* moves : {&_hero->OnMoveStart(), &_hero->OnMove(), &_hero->OnDashStart()})
      Listen(*moves, [this] { _isForceStop = true; });
    co_await UntilReleased();

    // Ends motion, sound and beats before the wait for the missile, so they don't run on for up to
    // 2 s. The `UndoAll` inside `EndChannelAsync` then finds nothing left.
    UndoAll();
    // A link still active means that the shot's missile hasn't appeared yet. Leaving now would let
    // it appear later with nobody to end it.
    if (_catching.IsActive()) co_await WhenAny(Delay(MissileWait), Until([this] { return !_catching.IsActive(); }));
    // Not awaited, so the missile fades while the hero already returns to its normal motion.
    if (HasMissile()) DelayDestroy().Forget();
    co_await EndChannelAsync();
  }

  void Repeat() {
    if (Is(Mode::Repeated)) {
      Shoot(_shootPos, _shootBone, RateOrOne());
    } else if (HasMissile()) {
      // The missile stays the same, and just its attack is brought up to date, so bonuses gained
      // while holding take effect. The beat is paid for in both modes.
      _cacheMissile->DamageParam()->UpdateAttack(_hero->GetResultAttackSkill(E_ActiveSkillCategory::Hold));
    }
    PayMana();
    _hero->SendActiveSkillEventForMissileByHoldRepeat(_data);
    StopWithoutMana();
  }

  Task<> DelayDestroy() {
    _cacheMissile->StopParticle();
    co_await Delay(FadeSeconds);
    // Asked again after the fade, since the missile may have ended by itself or begun another
    // flight in that half second.
    if (HasMissile()) _cacheMissile->ForceDestroy(true);
  }

  Handle<GoMissileBase> _cacheMissile;
  int32_t _flight = 0;
  Vec3 _shootPos{0};
  Handle<Node> _shootBone;
  Subscription _catching;
};
}  // namespace

void AddHoldPlayers(ActiveSkillKinds& kinds) {
  kinds.Add<AcitveSkillPlayerWhirlwind>(E_ActiveSkillType::Whirlwind);
  kinds.Add<ActiveSkillPlayerHoldHeal>(E_ActiveSkillType::HoldHeal);
  kinds.Add<ActiveSkillPlayerHoldChargeMissile>(E_ActiveSkillType::HoldChargeMissile);
  kinds.Add<ActiveSkillPlayerHoldMissile>(E_ActiveSkillType::HoldMissile);
}
