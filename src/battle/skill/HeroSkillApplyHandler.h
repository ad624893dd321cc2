#pragma once
#include <functional>
#include <list>
#include <string>
#include <utility>

#include "base/Base.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "battle/skill/SkillVolley.h"
#include "battle/stage/teams/EnemyManager.h"
#include "domain/data/attack/DataMissileScript.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "domain/data/skill/SkillPropertyId.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Subject.h"
#include "engine/core/Time.h"
#include "engine/ui/widgets/Effect.h"
#include "master/define/SkillEnums.h"

class UserStatisticsModel;

/// Carries out one passive skill. `Apply` makes it act on a hero and `Release` undoes all that.
///
/// A kind of skill derives from it and says in `Begin`, in the words below, what it listens to and what it gives; the
/// release ends all that by itself, and takes back exactly what was given:
///
///   class HeroSkillApplyEvasionReduceCooltime : public Passive<Stacking::OnePerType> {
///     void Begin() override {
///       Listen(_hero->OnEvasion(), [this] { Act([&] { CutCooltimes(false); }); });
///     }
///   };
///
/// One that is made for an estimate of combat power has hero data but no hero, and is never applied.
class HeroSkillApplyHandler : public Object {
public:
  /// The initialised handler of a skill; null for a type that has none. Takes a hero, or else its data.
  static Ref<HeroSkillApplyHandler> Generate(Handle<GoCharacterHero> hero, Ref<DataHeroSkill> skill,
                                             Ref<DataCharacterHero> dataHero);

  const Ref<DataHeroSkill>& Data() const { return _data; }
  const Ref<DataCharacterHero>& DataHero() const { return _dataHero; }

  virtual void Initialize(Handle<GoCharacterHero> hero, Ref<DataHeroSkill> skill, Ref<DataCharacterHero> dataHero);
  /// `isFirstApply`: the skill joins during play, not with the hero's set-up.
  void Apply(Handle<GoCharacterHero> hero, bool isFirstApply);
  void Release();
  /// What a skill that counts has counted in this game; null for the others.
  virtual Ref<UserStatisticsModel> GetUserStatisticsModel() const { return nullptr; }

  // Whether it acts beside a later skill of the same row or type. Where not, the higher value stays, on a tie the old.
  virtual bool IsOverlapSameId() const { return true; }
  virtual bool IsOverlapSameType() const { return true; }
  virtual int32_t CompareValue() const { return _data->Level(); }

  // The estimate: damage a second, weighted.
  virtual int64_t GetBattleRate() const;
  virtual E_HeroAttackType GetDamageType() const { return E_HeroAttackType::Skill; }
  virtual float GetCooltimeForBattleRate() const;  ///< Seconds between uses.
  virtual float GetUsageWeight() const;
  virtual float GetDamageRate() const;

  /// Whether a battle runs and the skill has firings left.
  virtual bool CanActive() const;
  void AddActiveCount() { ++_currentActiveCount; }
  /// A league opponent is that of its own side.
  bool IsMainHero() const;

  /// Starts a beat at which the skill becomes ready again, whenever it has fired in between; 0 for always ready.
  void SetCooltimeChecker(int32_t milliseconds);
  bool IsCooltimeReady() const { return !_disposeCooltimeTimer.IsActive() || _isCooltimeReady; }
  void ResetCooltime() { _isCooltimeReady = false; }
  // Seconds, less what the skill's properties take off.
  float GetTriggerCooltimeByHero(float seconds) const;
  /// Only what lies above the active time shrinks.
  float GetResultCooltimeByHero(float seconds, float activeSeconds) const;
  float GetDashCooltime() const;
  /// Two times in seconds from one number: 1234 is 1.2 and 3.4.
  static std::pair<float, float> GetParamToTimeTwo(int32_t param);

  // A name that is empty or has no row applies nothing.
  void ApplyTimeEffect(const std::string& name);
  static void StaticApplyTimeEffect(const std::string& name, Handle<GoCharacterHero> hero,
                                    const Ref<DataHeroSkill>& data);

  /// Shows an effect at the hero's feet until the release; one of this name that is there already is taken over.
  Task<> AttachEffectAsync(std::string effectName);

protected:
  /// Plus while a bonus is given, minus while it is taken back.
  struct Sign {
    int32_t Factor;
    int32_t operator*(int32_t amount) const { return Factor * amount; }
    int64_t operator*(int64_t amount) const { return Factor * amount; }
    float operator*(float amount) const { return float(Factor) * amount; }
  };
  using Change = std::function<void(Sign)>;

  /// A change of the hero that is on or off.
  class Bonus {
  public:
    explicit Bonus(Change change) : _change(std::move(change)) {}
    bool IsOn() const { return _isOn; }
    void Set(bool on) {
      if (std::exchange(_isOn, on) != on) _change(Sign{on ? 1 : -1});
    }

  private:
    Change _change;
    bool _isOn = false;
  };

  /// A pause on the game's clock that counts from the last use, at first from the clock's start.
  struct Stamp {
    double Last = 0;
    bool IsOlderThan(int32_t milliseconds) const { return Time::Now() - Last > Seconds(milliseconds); }
    void Renew() { Last = Time::Now(); }
  };

  virtual void Begin() {}
  /// For what is neither a subscription nor a bonus. The hero may have gone.
  virtual void End() {}
  /// Whether the skill has joined during play.
  bool IsFirstApply() const { return _isFirstApply; }

  // ---- The row's numbers
  int32_t Param1() const { return Data()->Param1(); }
  int32_t Param2() const { return Data()->Param2(); }
  int32_t Param3() const { return Data()->Param3(); }
  int32_t Param4() const { return Data()->Param4(); }
  int32_t Param5() const { return Data()->Param5(); }
  int32_t Value() const { return Data()->SkillValue(); }
  int32_t PureValue() const { return Data()->SkillValuePure(); }
  float ValueRate() const { return Rate(Value()); }
  static float Rate(int32_t thousandths) { return DataCharacterExtension::ConvertIntToRate(thousandths); }
  static float Seconds(int32_t milliseconds) { return DataCharacterExtension::ConvertIntToTime(milliseconds); }
  static float Units(int32_t hundredths) { return DataCharacterExtension::ConvertIntToDistance(hundredths); }
  static E_HeroAttackType SkillDamageIf(int32_t flag) {
    return flag == 1 ? E_HeroAttackType::Skill : E_HeroAttackType::Normal;
  }
  /// A number up to 1000 is thousandths of the skill's pure value, a larger one thousandths of a point.
  int32_t PropertyAmount(int32_t param) const;
  /// So many thousandths of the skill's pure value, of a base stat.
  int64_t ShareOf(int64_t base, int32_t share) const {
    return RoundEven64(Rate(PureValue()) * Rate(share) * float(base));
  }
  /// The properties of a list such as "Fire/Ice".
  static std::vector<SkillPropertyId> Properties(const std::string& names);
  /// For `GetUsageWeight`, with another default in thousandths.
  float UsageWeightOr(int32_t absent) const;

  // ---- Who is around
  static BattleManager& TheBattle() { return *BattleManager::Instance(); }
  static EnemyManager& Enemies() { return *TheBattle().EnemyManager(); }
  /// All whom the hero's side fights: monsters, and in the league the other hero.
  ITeamManager& Foes() const { return *TheBattle().Util()->GetTargetTeamManager(_hero->MyTeam()); }
  NearbyEnemies Nearby(NearbyEnemies::Edge edge) const { return {_hero->MyTeam(), _hero->Position(), edge}; }
  CharacterStatusHero& Status() const { return *_hero->StatusHero(); }
  /// The heroes of its side. A league opponent has none but itself.
  List<Handle<GoCharacterHero>> Squad() const;
  /// The first other hero of the squad; null for one who fights alone.
  Handle<GoCharacterHero> Partner() const;
  bool IsControlHero() const;
  bool IsOwnHit(const DamageInfo& hit) const { return hit.Executor.get() == &_hero->GetNode(); }
  static bool IsBoss(const GoCharacterBase* character);
  /// The hero's target while that lives, else the best there is; may be null.
  Handle<GoCharacterBase> LiveTarget() const;
  Vec3 GroundPosition() const;

  // ---- Triggers
  /// Subscribes until the release, or until the hero or the handler has gone. Takes streams, filters and timers.
  template <class Stream, class Handler>
  Link Listen(const Stream& stream, Handler handler) {
    Link link = stream.Subscribe(HeroObject(), std::move(handler));
    _listening.Add(link);
    return link;
  }
  /// At the game's start, and at once where the skill or the hero comes during play.
  template <class Handler>
  void AtStart(Handler handler) {
    Listen(TheBattle().OnGameStart(), handler);
    if (IsFirstApply() || CanActive()) handler();
  }
  template <class Handler>
  void EachFrame(Handler handler) {
    Listen(EveryFrame(), std::move(handler));
  }
  /// Of the hero's team.
  float DeltaTime() const { return BattleTime::GetDeltaTime(_hero->MyTeam()); }
  /// For rows in which a chance of 0 stands for none that would have to be passed.
  static bool PassesAnyChance(int32_t thousandths);
  /// Runs the effect and counts it, where the skill may act.
  template <class Effect>
  bool Act(Effect effect) {
    if (!CanActive()) return false;
    effect();
    AddActiveCount();
    return true;
  }
  /// The same once in each beat of `SetCooltimeChecker`.
  template <class Effect>
  void ActIfReady(Effect effect) {
    if (IsCooltimeReady() && Act(effect)) ResetCooltime();
  }

  // ---- Effects
  /// Off at first, and after the release. It lasts as long as the handler.
  Bonus& MakeBonus(Change change) { return _bonuses.emplace_back(std::move(change)); }
  /// One whose skill has an icon on the screen while it is on.
  Bonus& MakeShownBonus(Change change);
  /// More of both attacks, each by its own share in thousandths. The amounts are fixed now.
  Change AttackUp(int32_t share) const;
  /// On until the release.
  void Grant(Change change) { MakeBonus(std::move(change)).Set(true); }
  /// The timed effect of this name, or the skill's own, at the skill's level; null where there is no row.
  Ref<DataTimeEffect> MakeEffect(const std::string& name = "") const;
  /// That of `SkillId2`, which may be empty.
  Ref<DataTimeEffect> MakeSecondEffect() const;
  /// Puts it on the hero, with the hero's present attack behind it. Null does nothing.
  void Renew(const Ref<DataTimeEffect>& effect) const;
  /// Shortens all cool-downs of active skills by the skill's value: thousandths of their length, or milliseconds.
  void CutCooltimes(bool byShare) const;
  void CutDashCooltime() const { Status().ReduceDashCooltime(Seconds(Value())); }

  // ---- Missiles
  /// The one that credits the skill's group of abilities.
  const Ref<MissileShooter>& Shooter();
  static const Ref<DataMissileScript>& Script(const std::string& id);
  /// `SkillId`; where the row has a second one, either with even odds.
  const std::string& AnyScriptId() const;
  Ref<DamageParameter> MakeDamage(E_HeroAttackType type, float rate) const;
  /// Adds the hero's present bonuses against monsters to the damage.
  SkillVolley Load(const std::string& scriptId, const Ref<DamageParameter>& damage);
  SkillVolley Load(const std::string& scriptId, E_HeroAttackType type, float rate) {
    return Load(scriptId, MakeDamage(type, rate));
  }
  /// With the damage type and the rate that the estimate knows.
  SkillVolley Load(const std::string& scriptId) { return Load(scriptId, GetDamageType(), GetDamageRate()); }

  Handle<GoCharacterHero> _hero;
  Handle<Node> _attachEffect;
  int32_t _currentActiveCount = 0;
  bool _isCooltimeReady = true;

private:
  const Object* HeroObject() const;

  Ref<DataHeroSkill> _data;
  Ref<DataCharacterHero> _dataHero;
  Subscription _disposeCooltimeTimer;
  Subscriptions _listening;
  bool _isReleased = false;
  std::list<Bonus> _bonuses;
  Ref<MissileShooter> _shooter;
  bool _isFirstApply = false;
};

/// Who carries a skill out: the hero on the field, or one who waits beside it.
enum class SkillExecutor { ControlHero, Ghost };

/// Whether several skills of a kind act side by side, and by what the strongest is found where not.
enum class Stacking { Free, OnePerId, OnePerType };
enum class Strongest { Level, Param1, Value };

template <Stacking Rule = Stacking::Free, Strongest By = Strongest::Level, class Base = HeroSkillApplyHandler>
class Passive : public Base {
public:
  bool IsOverlapSameId() const override { return Rule == Stacking::Free; }
  bool IsOverlapSameType() const override { return Rule != Stacking::OnePerType; }
  int32_t CompareValue() const override {
    if (By == Strongest::Level) return this->Data()->Level();
    return By == Strongest::Param1 ? this->Param1() : this->Value();
  }
};
