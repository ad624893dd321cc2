/*
 * Tries passive skills in small battles and checks that they change what they should and leave
 * nothing behind. A KindTrial repeats one action each second for twelve seconds while a reader at
 * the end of each frame adds up many readings by name. TrialOf runs one with or without an
 * ability, and ExpectDifference compares the sums. A table pairs kinds with the action that wakes
 * them and the reading that betrays them. The catalogue tests look further: which kinds can be
 * had, how gear, weapons and power estimates behave, and whether random builds get through a
 * fight.
 */
#include <gtest/gtest.h>
#include <regex>
#include <set>

#include "battle/Battle.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/status/CooltimeManager.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/GoCollisionAttacker.h"
#include "battle/missile/GoMissileBase.h"
#include "battle/missile/MissileManager.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "battle/rules/BattleTally.h"
#include "battle/skill/HeroSkillKinds.h"
#include "battle/skill/HeroSkillPower.h"
#include "battle/skill/SkillField.h"
#include "battle/skill/active/ActiveSkillRow.h"
#include "battle/stage/MissileBlocker.h"
#include "battle/view/input/IHeroController.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "domain/rules/reward/EquipGenerateSystem.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/ability/EquipSkillTableMaster.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_HeroSkillType.h"
#include "master/hero/HeroAbilityMaster.h"
#include "master/hero/HeroSkillMaster.h"
#include "master/stage/EnemyMaster.h"
#include "tools/players/SamplePlayers.h"

namespace {

/// What happens again and again for twelve seconds, between three monsters that don't act.
ENUM(Doing, Standing, Healthy, Fighting, Casting, Holding, Dashing, Walking, Suffering, Shot, Evading, Bumping, Winning,
     Poisoned, Dying, Killing, Gaining)

class KindTrial : public SkillField {
public:
  // The doing decides what Act does each second and how the hero starts. The abilities are picked
  // before Skills().Reset(), which takes passive skills away again, while the active skills that
  // Cast looks up stay in the hero's data.
  explicit KindTrial(Doing doing)
      : SkillField(
            {.sample = E_SamplePlayer::FirstWorld, .stepsPerSecond = 30, .waves = false, .prepare = AsBossStage}),
        _doing(doing) {
    for (int32_t ability : {303000, 301000, 302000, 304000, 306000, 305000, 10600, 11300}) Pick(ability);
    Skills().Reset();
    // The first of the three matters most: the hero targets it, the blows of Touch come from it,
    // and the enemy readings are its own.
    for (Vec3 offset : {Vec3(0, 0, 1.8f), Vec3(-3, 0, 0.5f), Vec3(2, 0, 4)}) _posts.push_back(Post(offset, 30));
    Hero()->SetTarget(_posts[0]);
    // A hero with 1000 hit points starts at 450. That wakes kinds that need low ones and leaves
    // room for healing to show, while Healthy keeps its hit points for kinds that need high ones.
    if (doing != Doing::Healthy) Status().SetHp(Status().MaxHp() * 45 / 100);
    Enemies().OnEnemyDamage().Subscribe(&Battle(), [this](auto&) { _sums["hits"] += 1; });
    Hero()->OnAutoAttackStart().Subscribe(&Battle(), [this](auto&&...) { _sums["shots on the move"] += 1; });
    // Some bonuses last for one attack.
    Hero()->MissileShooter()->OnCreate().Subscribe(&Battle(), [this](auto&&) {
      // A bonus that is gone by the end of the frame would escape Read, so it is caught when the
      // shot is made.
      _sums["attack at a shot"] = std::max<double>(_sums["attack at a shot"], double(Status().Atk()));
      _sums["critical at a shot"] = std::max<double>(_sums["critical at a shot"], Status().Critical());
    });
  }

  /// Reads the power of the skill's first shot, in percent of the hero's attack, as "strike".
  void WatchShots(const Ref<DataHeroSkill>& skill) {
    // Only the first shot counts. With 300 damage against a skill attack of 200 the strike is 150.
    // If the skill never shoots, the entry is missing and later reads as 0.
    Hero()->GetShooterForHeroSkill(skill)->OnCreate().SubscribeOnce(&Battle(), [this](auto&& missile) {
      _sums["strike"] = double(missile->DamageParam()->AttackWithDamageRate()) / double(Status().AtkSkill()) * 100;
    });
  }

  /// Each reading summed over all frames, and as "most …" its largest. `family` is the group whose damage counts as
  /// "dealt".
  Stats Watch(int32_t family) {
    if (_doing == Doing::Fighting || _doing == Doing::Walking || _doing == Doing::Dashing) LetHeroFight();
    // Starts a cool-down that Read follows as "waiting". Kinds that shorten cool-downs make the
    // sum of its remaining time smaller.
    Hero()->Cootime()->Use(Healing);
    Subscription reading = EveryFrameEnd().Subscribe([this] { Read(); });
    for (int32_t second = 0; second < 12; ++second) {
      double end = Time::Now() + 1;
      Act(second);
      PlayUntil([&] { return Time::Now() >= end; });
    }
    // Damage can be booked in two places: collected for the family, or totalled by the family's
    // shooter, which may not exist. The sum covers both.
    auto shooter = Hero()->GetShooterForRandomAbility(family);
    _sums["dealt"] = double(Hero()->GetCustomDamageCollect(family) + (shooter ? shooter->DamageTotal() : 0));
    return _sums;
  }

private:
  static constexpr int32_t Healing = 71;
  static void AsBossStage(SceneParam& param) { param.DataWorld->SetBossStage(); }

  void Cast(int32_t id) {
    Status().ResetMana();
    auto skill = Hero()->DataHero()->ActiveSkills().Find([&](auto& active) { return active->Id() == id; });
    Hero()->SkillAsync(skill).Forget();
    // Counts the casts in which the skill runs another script than its master row names, which is
    // how a replaced skill shows.
    _sums["recast"] += skill->MissileScriptId() != skill->Master()->MissileScript;
  }

  // Hands the hero a hit directly, so nothing has to fly or collide. The first post is named as
  // the source, so a kind that strikes back shows in "enemy hp", which is read from that post.
  void Touch(E_DamageType type, int64_t attack) {
    auto attacker = Node::Create("blow")->Add<GoCollisionAttacker>();
    attacker->Initialize(New<DamageParameter>(type, attack, &_posts[0]->GetNode()), 0, [](auto) { return true; });
    Hero()->CollisionEventHandler()->Receive(*attacker, *_posts[0]->Collider());
  }

  // Deals exactly the victim's hit points in one blow. The damage type names a sort of skill that
  // changes with the second. Act calls it for second and second + 1, so second 0 gives normal and
  // hold, second 1 hold and special, and the twelve seconds give eight kills of each sort.
  void KillOne(int32_t second) {
    using enum E_DamageType;
    auto victim = Dummy("Goblin", Hero()->Position() + Vec3(5, 0, 0));
    victim->ForceDamage(victim->CurrentHp(),
                        {AttackSkill, std::array{SkillNormal, SkillHold, SkillSpecial}[second % 3]}, false, true);
  }

  void Act(int32_t second) {
    float side = second % 2 ? -1 : 1;
    // With the mana spent, gains in mana show and kinds that need little of it wake. Fighting and
    // Healthy keep theirs for kinds that spend mana or need much.
    if (_doing != Doing::Fighting && _doing != Doing::Healthy) Status().UseMana(Status().MaxMana());
    switch (_doing) {
      case Doing::Standing: return;
      case Doing::Healthy: return Hero()->Heal(1, false);
      case Doing::Fighting:
        _posts[0]->GetNode().SetPosition(Hero()->Position() + Vec3(0, 0, 1.8f));  // it follows, as foes do
        // From second 6 to second 11 the hero has 500 more, so that critical hits come more often
        // for the kinds that wait for them. The same 500 go off again, else ExpectNothingStays
        // would find them.
        return Status().ApplyCriticalUp(second == 6 ? 500 : second == 11 ? -500 : 0);
      case Doing::Casting: return Cast(std::array{31, 41, 21, 51, 61}[second % 5]);
      case Doing::Holding: return Cast(11);
      case Doing::Dashing:
        Status().ReduceDashCooltime(100);
        return Hero()->Dash(Hero()->Position() + Right * side, 1).Forget();
      case Doing::Walking: return second % 4 == 0 ? Drag({second % 8 ? -1 : 1, -0.1f}, 1.7) : void();
      case Doing::Suffering: return Hurt(10);
      case Doing::Shot: return Touch(E_DamageType::Missile, 30);
      case Doing::Evading:
        // Raised for this one blow and lowered before the frame ends, so Read never sees it in
        // "evasion".
        Status().ApplyEvasion(1000);
        Touch(E_DamageType::Missile, 1);
        return Status().ApplyEvasion(-1000);
      case Doing::Bumping: return Touch(E_DamageType::BodyAttack, 30);
      case Doing::Winning: return Battle().SendBattleClear();
      case Doing::Poisoned:
        for (auto name : {"Poison", "Slow"}) {
          auto effect = New<DataTimeEffect>(TimeEffectMaster::Get(name), 1, nullptr, 0);
          effect->SetParent(100, E_Team::Enemy);
          Hero()->ApplyTimeEffect(effect);
        }
        return;
      // The blow comes in the last second and is ten times what the hero can bear, so "hp" tells
      // what the ability does once it falls.
      case Doing::Dying: return second == 11 ? Hurt(Status().MaxHp() * 10) : void();
      case Doing::Killing: KillOne(second); return KillOne(second + 1);
      case Doing::Gaining: return Battle().Tally().AddExp(1);
    }
  }

  // Summing over frames lets even a brief effect show: 10 more attack for three seconds, at 30
  // frames each, adds about 900 to "attack".
  void Read() {
    for (auto& [name, value] : StatsOf(Status())) {
      _sums[name] += value;
      _sums["most " + name] = std::max(_sums["most " + name], value);
    }
    _sums["hp"] += double(Status().Hp());
    _sums["mana"] += Status().Mana();
    _sums["waiting"] += Hero()->Cootime()->GetRemainTime(Healing);
    _sums["boss reduction"] += Hero()->GetDamageReduce({E_DamageType::Boss});
    _sums["monster bonuses"] += Hero()->DataHero()->DamageBonus().Count();
    _sums["height"] += Hero()->CharacterRoot()->Position().y;
    _sums["company"] += Battle().PlayerManager()->Pets().Count() + Battle().PlayerManager()->Supporters().Count();
    _sums["shields"] += double(Battle().Mono()->GetNode().GetAllBelow<MissileBlocker>().size());
    _sums["enemy time"] += BattleTime::GetTimeScale(E_Team::Enemy);
    _sums["enemy hp"] += double(_posts[0]->CurrentHp());
    _sums["enemy attack"] += double(_posts[0]->Status()->Atk());
    _sums["enemy speed"] += _posts[0]->Status()->MoveSpeed();
    _sums["enemy afflictions"] += _posts[0]->TimeEffect()->CurrentEffects().Count();
    _sums["skill levels"] += Hero()->DataHero()->GetMainSkillLevelByHeroSkill(301);
    for (auto& piece : Hero()->DataHero()->Equips()) _sums["gear levels"] += piece->Level();
    // Uses the dash as soon as it is ready, so a shorter cool-down gives a higher count. In
    // Dashing, Act dashes by itself, so nothing is counted there. Because of this return, new
    // readings belong above it.
    if (_doing == Doing::Dashing || !Status().IsDashReady()) return;
    _sums["dashes"] += 1;
    Status().UseDash();
  }

  Doing _doing;
  std::vector<Handle<GoCharacterEnemy>> _posts;
  Stats _sums;
};

// One row says that while this is done, each of the kinds listed moves this reading. The reading
// must be a name that KindTrial writes into its sums: with a misspelt one both runs read 0, and
// the test fails for want of a difference.
struct TellingEffect {
  Doing While;
  std::string Reading;  ///< It rises, or with a minus in front falls.
  std::vector<std::string> Kinds;
};

const std::vector<TellingEffect>& TellingEffects() {
  using enum Doing;
  // Where a kind does damage of its own, "dealt" is the reading. Where it changes a stat, that
  // stat is, and its name also decides whether the percentage in the text is checked. Listing a
  // kind twice under one doing would give two tests the same name.
  static const std::vector<TellingEffect> all{
      {Standing,
       "dealt",
       {"MissileBySec", "RepeatMissileRandomTarget", "SameElementMissile", "DistanceUnderMissile", "RotationAround",
        "RadiusDamage"}},
      {Standing,
       "attack",
       {"TimeEffectBySec", "ConvertSkillToAttack", "DamageUpByManaRate", "ManaUnderConditionUp", "MoveStatusUpBySec",
        "MoveToAttack", "AttackUpUntilDamage"}},
      {Standing, "skill attack", {"ConvertAttackToSkill", "MoveToSkill"}},
      {Standing, "critical", {"NoHitStatusUpBySec"}},
      {Standing, "hp", {"RecoveryHealSec", "MaxHpUpWithHeal"}},
      {Standing,
       "-mana cost",
       {"ManaReduceActiveSKillAll", "ManaReduceActiveSkill", "ManaReduceHoldSkill", "ManaReduceNormalSkill",
        "ManaReduceSpecialSkill"}},
      {Standing, "-cool-down", {"CooltimeReduce"}},
      {Standing, "power", {"SkillPropertyUp", "SkillPropertyUpByManaRate"}},
      {Standing, "same power", {"SamePropertyUp"}},
      {Standing, "haste", {"SkillPropertyCooltimeReduce"}},
      {Standing, "family power", {"RandomAbilityUpgrade"}},
      {Standing, "boss reduction", {"DamageReduce"}},
      {Standing, "monster bonuses", {"MonsterDamageBonus"}},
      {Standing, "height", {"Levitation"}},
      {Standing, "company", {"SummonPet", "SummonSupporter"}},
      {Standing, "shields", {"Guardian"}},
      {Standing, "skill levels", {"MainSkillLevelUp"}},
      {Standing,
       "gear levels",
       {"EquipLevelAll", "EquipLevelWeapon", "EquipLevelArmor", "EquipLevelHelmet", "EquipLevelBoots"}},
      {Standing, "enemy afflictions", {"RangeTimeEffect"}},
      {Standing, "-enemy attack", {"DistanceUnderAttackDown"}},
      {Standing, "-enemy speed", {"DistanceUnderMoveSpeedDown", "AllCharacterMoveSpeedUp"}},
      {Healthy, "attack", {"HpOverAttackUp", "HpOverAttackNormalUp"}},
      {Healthy, "skill attack", {"HpOverAttackSkillUp", "ManaOverConditionUp"}},
      {Healthy, "attack speed", {"HpOverAttackSpeedUp"}},
      {Healthy, "critical", {"HpOverCriticalUp"}},
      {Healthy, "critical damage", {"HpOverCriticalDamageUp"}},
      {Healthy, "recovery", {"HpOverRecoveryHpUp"}},
      {Healthy, "mana recovery", {"HpOverRecoveryManaUp"}},
      {Healthy, "reduction", {"HpOverDamageReduce"}},
      {Fighting,
       "dealt",
       {"AttackCountMissile", "AttackCountMissileMotion", "AttackCountMissileByWeapon", "AttackProbMissile",
        "ConvertSkillToAttackSpecial", "CriticalMissile", "EnemyHitMissile"}},
      {Fighting, "hits", {"Missile"}},
      {Fighting, "attack", {"AttackCountTimeEffect"}},
      {Fighting, "attack at a shot", {"AttackNormalUseMana"}},
      {Fighting, "critical at a shot", {"AttackCountCriticalUp"}},
      {Fighting, "attack speed", {"CriticalHitTimeEffect"}},
      {Fighting, "critical", {"EnemyHitTimeEffect"}},
      {Fighting, "hp", {"EnemyHitLifeSteal"}},
      {Fighting, "-waiting", {"AttackCountReduceCooltime", "CriticalReduceCooltime"}},
      {Fighting, "dashes", {"AttackCountReduceDashCooltime"}},
      {Fighting, "enemy afflictions", {"EnemyHitDebuff", "MissileAndStatus"}},
      {Casting,
       "dealt",
       {"ActiveSkillMissileProb", "ActiveSkillMissileTarget", "ActiveSkillMissileTargetRandom",
        "ActiveSkillMissileCount", "ActiveSkillMissileByManaRate"}},
      {Casting, "attack", {"ActiveSkillTimeEffect", "ChangeActiveSkillTimeEffectNormal"}},
      {Casting, "skill attack", {"ActiveSkillTimeEffectProb"}},
      {Casting, "attack speed", {"ChangeActiveSkillTimeEffectNormalNoMotion"}},
      {Casting, "critical", {"ChangeActiveSkillTimeEffectNoMotion"}},
      {Casting, "reduction", {"ChangeActiveSkillTimeEffect"}},
      {Casting, "recast", {"ChangeActiveSkill", "ChangeActiveSkillNormal", "ChangeActiveSkillNormalNoMotion"}},
      {Casting, "-waiting", {"ActiveSkillReduceCooltime"}},
      {Casting, "-mana cost", {"ActiveSkillBless"}},
      {Casting, "dashes", {"ActiveSkillDashCooltime"}},
      {Casting, "skill attack", {"StatisticsActiveSkill"}},
      {Holding, "dealt", {"ActiveSkillMissileHoldRepeatTime", "ActiveSkillMissileHoldRepeatTimeRandom"}},
      {Dashing, "dealt", {"DashMoveMissile", "DashStartEndMissile", "DashSkillMissile"}},
      {Dashing, "critical damage", {"DashSkillTimeEffect"}},
      {Dashing, "hp", {"DashSkillHeal"}},
      {Dashing, "mana", {"DashSkillHealMana"}},
      {Dashing, "-waiting", {"DashSkillReduceCooltime"}},
      {Dashing, "-mana cost", {"DashSkillBless"}},
      {Dashing, "speed", {"StatisticsDash"}},
      {Walking, "dealt", {"MoveChargeAttack", "MoveMissileByDistance", "MoveMissileBySec"}},
      {Walking, "shots on the move", {"MoveAutoAttack"}},
      {Walking, "recovery", {"MoveRecoveryHp"}},
      {Walking, "mana recovery", {"MoveRecoveryMana"}},
      {Walking, "reduction", {"MoveDamageReduce"}},
      {Walking, "power", {"MoveProperty"}},
      {Walking, "attack speed", {"DistanceUnderNotExistEnemyAttackSpeedUp"}},
      {Suffering, "attack", {"HpUnderAttackUp", "HpUnderAttackNormalUp"}},
      {Suffering, "skill attack", {"HpUnderAttackSkillUp"}},
      {Suffering, "attack speed", {"HpUnderAttackSpeedUp"}},
      {Suffering, "critical", {"HpUnderCriticalUp"}},
      {Suffering, "critical damage", {"HpUnderCriticalDamageUp", "StatisticsPlayerHit"}},
      {Suffering, "skill critical damage", {"HpUnderCriticalDamageSkill"}},
      {Suffering, "recovery", {"HpUnderRecoveryHpUp"}},
      {Suffering, "mana recovery", {"HpUnderRecoveryManaUp"}},
      {Suffering, "reduction", {"HpUnderDamageReduce", "PlayerHitTimeEffect"}},
      {Suffering, "hp", {"PlayerHitHeal"}},
      {Suffering, "mana", {"PlayerHitHealMana"}},
      {Suffering, "-waiting", {"PlayerHitReduceCooltime"}},
      {Suffering, "dashes", {"PlayerHitDashCooltime"}},
      {Shot, "-enemy hp", {"Thorns", "ThornsMissile"}},
      {Shot, "-enemy time", {"TimeStopByDamage"}},
      {Shot, "hp", {"IgnoreFirstDamage"}},
      {Evading, "-waiting", {"EvasionReduceCooltime"}},
      {Evading, "attack", {"EvasionTimeEffect"}},
      {Bumping, "hp", {"FixedBodyAttackDamage"}},
      {Winning, "hp", {"BattleClearHealSelf", "BattleClearHealAll"}},
      {Poisoned, "hp", {"IgnoreDotDamage"}},
      {Poisoned, "speed", {"IgnoreMoveSpeedDown"}},
      {Dying, "hp", {"LastPowerTimeEffect"}},
      {Killing, "attack speed", {"EnemyKillTimeEffect"}},
      {Killing, "attack", {"StatisticsEnemyKill"}},
      {Killing, "hp", {"EnemyKillHeal"}},
      {Killing,
       "mana",
       {"EnemyKillManaHealByHold", "EnemyKillManaHealBySpecial", "EnemyKillManaHealByNormal",
        "EnemyKillManaHealBySkill"}},
      {Killing, "-waiting", {"EnemyKillReduceCooltime"}},
      {Gaining, "attack speed", {"ExpGetTimeEffect"}},
  };
  return all;
}

/// Abilities that use more of their kind than the first of it.
struct RichAbility {
  Doing While;
  std::string Reading;
  int32_t Id;
};
const std::vector<RichAbility> richAbilities{{Doing::Fighting, "enemy afflictions", 35000},
                                             {Doing::Killing, "attack", 35100},
                                             {Doing::Fighting, "dealt", 35200},
                                             {Doing::Fighting, "dealt", 35300},
                                             {Doing::Casting, "dealt", 35400},
                                             {Doing::Casting, "dealt", 35500},
                                             {Doing::Casting, "attack speed", 35600},
                                             {Doing::Dashing, "dealt", 35700},
                                             {Doing::Fighting, "dealt", 35800},
                                             {Doing::Casting, "dealt", 35900},
                                             {Doing::Casting, "skill critical", 32600},
                                             {Doing::Killing, "super critical", 32700},
                                             {Doing::Fighting, "weapon attack", 32800},
                                             {Doing::Fighting, "hits", 33000},
                                             {Doing::Suffering, "evasion", 33100},
                                             {Doing::Evading, "mana recovery", 33200},
                                             {Doing::Fighting, "power", 33300}};

/// The first ability of each kind.
std::unordered_map<std::string, int32_t> AbilitiesByKind() {
  Player player;  // there are tables only in a game
  std::unordered_map<std::string, int32_t> abilities;
  // Rows are taken in table order and try_emplace keeps what is there, so the first ability of a
  // kind wins. Rows that lead to no hero skill are passed over.
  for (auto& row : EquipSkillMaster::GetList()) {
    auto skill = row->SkillType == "HeroSkill" ? HeroSkillMaster::Get(row->SkillId) : nullptr;
    if (skill) abilities.try_emplace(skill->SkillType, row->id);
  }
  return abilities;
}

struct Outcome {
  SkillField::Stats Sums;
  std::string Text;  ///< Of the ability.
};

/// What the readings are with this ability of the game, or with none.
Outcome TrialOf(Doing doing, int32_t ability, int32_t luck = 0) {
  KindTrial trial(doing);
  // The dice are reset once the battle is built and before the ability is picked, so two trials
  // with the same luck start alike and differ by the ability.
  Random::Shared().Reset(luck);
  std::string text;
  if (ability != 0) {
    auto data = DataCharacterAbility::Create(ability);
    text = data->DescDetailForRandomAbilityResultOnly() + " " + data->DescPoint();
    text = std::regex_replace(text, std::regex("<[^>]*>"), "");
    // Must come before the pick, so that the first shot isn't missed if the ability fires at once.
    trial.WatchShots(DataHeroSkill::Of(data, nullptr));
    trial.Pick(ability);
  }
  // The family is the id rounded down to hundreds, so 10601 would give 10600. The sums are taken
  // before ExpectNothingStays strips the hero, and that check runs for trials without an ability
  // too.
  Outcome outcome{trial.Watch(ability - ability % 100), text};
  trial.ExpectNothingStays();
  return outcome;
}

/// Some abilities act by one blow in ten, so they are tried until a difference shows.
Outcome ExpectDifference(Doing doing, int32_t ability, SkillField::Stats& without, const std::string& reading,
                         bool falls = false) {
  // Only the trials with the ability are repeated, each with other dice; the one without it stays
  // the same. When the last shows no difference either, the failure names the ability and the
  // caller still gets an outcome.
  constexpr int32_t mostTrials = 10;
  for (int32_t luck = 0;; ++luck) {
    Outcome with = TrialOf(doing, ability, luck);
    const double difference = with.Sums[reading] - without[reading];
    if (falls ? difference < 0 : difference > 0) return with;
    if (luck < mostTrials) continue;
    ADD_FAILURE() << ability << " changes nothing";
    return with;
  }
}

/// By how many percent a stat has risen at the most. Chances and factors are percentages themselves.
double GainOf(const std::string& stat, SkillField::Stats& with, SkillField::Stats& without) {
  // Three scales meet here. A critical chance counts in tenths of a percent, so 100 to 150 is a
  // gain of 5. Reductions and damage factors are fractions, so 0.1 to 0.15 is 5 as well. The rest
  // is relative: an attack of 200 that reaches 230 gains 15, which needs a value above 0 without
  // the ability.
  const double before = without["most " + stat], after = with["most " + stat];
  if (stat.ends_with("critical") || stat == "evasion") return (after - before) / 10;
  if (stat == "reduction" || stat == "weapon attack" || stat.ends_with("critical damage"))
    return (after - before) * 100;
  return (after / before - 1) * 100;
}

/// Many abilities tell last what they add to a stat, and some for how long. Some add it several times.
void ExpectWhatItsTextSays(const std::string& text, double gain) {
  std::smatch promise;
  // Matches "+10% for" anywhere, and "+10%" or "by 10%" at the very end. A text without such a
  // promise passes unchecked.
  if (!std::regex_search(text, promise, std::regex(R"((\+|by )([\d.]+)%( for|\s*$))"))) return;
  const double each = std::stod(promise[2]);
  // With "up to" the bonus may have come several times: a gain of 29 at 10 each rounds to 3 times,
  // so 30 is expected, and 29 lies within the 4 allowed. At least one is expected, even if the
  // gain rounds to none.
  const double times = text.contains("up to") ? std::max(1.0, std::round(gain / each)) : 1;
  EXPECT_NEAR(gain, each * times, 4) << text;
}

/// The hero's talents and their like make shots a little stronger than that.
void ExpectItsShotsToHitAsHardAsItsTextSays(const std::string& text, double strike) {
  std::smatch promise;
  // A strike of 0 means that no shot was seen. Otherwise the percentage after the word Damage is
  // compared as a ratio: 156 against a promised 150 is 1.04 and passes, 165 is 1.1 and fails.
  if (strike == 0 || !std::regex_search(text, promise, std::regex(R"(Damage\D*([\d.]+)%)"))) return;
  EXPECT_NEAR(strike / std::stod(promise[1]), 1, 0.06) << text;
}

/// One kind, or one of the rich abilities: a test each, so that who adds a kind need not wait for all others.
struct KindCase {
  Doing While;
  std::string Reading, Kind;
  int32_t Id = 0;  ///< 0 for the first ability of the kind.
};

// Flattens both tables into one list. A rich ability isn't listed by its kind, so it gets a name
// such as Ability35000, which must stay free of spaces because it becomes part of a test name.
std::vector<KindCase> KindCases() {
  std::vector<KindCase> cases;
  for (auto& effect : TellingEffects()) {
    for (auto& kind : effect.Kinds) cases.push_back({effect.While, effect.Reading, kind});
  }
  for (auto& [doing, reading, ability] : richAbilities) {
    cases.push_back({doing, reading, Format("Ability{0}", ability), ability});
  }
  return cases;
}

class PassiveKinds : public testing::TestWithParam<KindCase> {};

// Runs the same doing without the ability and with it. First the reading must move in the
// direction given; then, where the text states a number, the size is checked too. What is left
// behind is checked inside each TrialOf.
TEST_P(PassiveKinds, HasTheEffectThatItsTextTellsAndLeavesNothingBehind) {
  auto& [doing, sign, kind, id] = GetParam();
  const bool falls = sign.starts_with('-');
  const std::string reading = sign.substr(falls);
  auto without = TrialOf(doing, 0).Sums;
  // Every kind in TellingEffects needs an ability in the tables: for one without, the lookup
  // yields 0, and TrialOf takes 0 as no ability.
  auto [with, text] = ExpectDifference(doing, id ? id : AbilitiesByKind()[kind], without, reading, falls);
  // Only readings from StatsOf have a "most" entry. Others, such as "dealt" or "hp", are sums with
  // no percentage to compare.
  const bool isStat = with.contains("most " + reading) && !reading.ends_with("power");  // which sums properties
  if (isStat) ExpectWhatItsTextSays(text, GainOf(reading, with, without));
  ExpectItsShotsToHitAsHardAsItsTextSays(text, with["strike"]);
}

INSTANTIATE_TEST_SUITE_P(While, PassiveKinds, testing::ValuesIn(KindCases()),
                         [](auto& test) { return ToText(test.param.While) + "_" + test.param.Kind; });

TEST(PassiveCatalogue, EachRowIsOfTheKindThatItNames) {
  Player player;
  for (const auto& row : HeroSkillMaster::GetList()) {
    for (int32_t level : {1, row->MaxLevel})
      EXPECT_EQ(ToText(DataHeroSkill(row, level, 0).SkillType()), row->SkillType);
  }
}

/// Else nobody would see whether a new kind does anything.
TEST(PassiveCatalogue, EachKindThatAnAbilityHasIsTried) {
  // The first gives the hero an active skill. The others need lower hit points, or more kills of one sort, than a trial
  // has: PassiveRulesTest tries them.
  std::set<std::string> tried{"ActiveSkillAdd", "HpUnderRecoveryHpCustom", "StatisticsKillByActiveSkill",
                              "StatisticsKillByAttackNormal"};
  for (auto& effect : TellingEffects()) tried.insert(effect.Kinds.begin(), effect.Kinds.end());
  for (auto& [kind, ability] : AbilitiesByKind()) {
    // Kinds that AllHeroSkillKinds doesn't list are passed over, so a new kind has to be tried as
    // soon as it is listed there and an ability has it.
    if (!AllHeroSkillKinds().Has(ParseEnum<E_HeroSkillType>(kind))) continue;
    EXPECT_TRUE(tried.contains(kind)) << "TellingEffects lacks " << kind << ", the kind of ability " << ability;
  }
}

TEST(PassiveCatalogue, AllThatCanActAloneCanBeHadAndTheOthersByNobody) {
  Player player;
  std::set<std::string> offered;
  auto offer = [&](int32_t ability) {
    auto row = EquipSkillMaster::Get(ability);
    if (row->SkillType == "HeroSkill") offered.insert(HeroSkillMaster::Get(row->SkillId)->SkillType);
  };
  constexpr int32_t specialChoices = 100002;  // which no stage shows
  for (auto& row : EquipSkillTableMaster::GetList()) {
    if (row->GroupKey != specialChoices) offer(row->TargetId);
  }
  for (auto& row : HeroAbilityMaster::GetList()) offer(row->EquipSkillId);

  const std::set<std::string_view> needSecondHero{"ShareDamage",
                                                  "AttackCountMissileByPartner",
                                                  "PartnerAttackByTime",
                                                  "DistanceUnderMissileByPartner",
                                                  "DistanceUnderExplosionByPartner",
                                                  "DamageReduceByPartnerDead",
                                                  "PlayerHitPartnerHeal"};
  const std::set<std::string_view> haveNoEffect{"DropHealByTrapDamage", "PetAttackUp", "VIPTicket"};
  for (auto& [name, value] : MembersOf(E_HeroSkillType{}).All()) {
    if (!AllHeroSkillKinds().Has(E_HeroSkillType(value))) continue;
    // Each kind must be in just one camp: offered, or listed above as needing a second hero or
    // having no effect. The test fails for a kind that nobody offers, and for a listed one that
    // can be had after all.
    EXPECT_NE(offered.contains(std::string(name)), needSecondHero.contains(name) || haveNoEffect.contains(name))
        << name;
  }
  for (const char* name :
       {"EquipLevelRunes", "RerollCountAdd", "RandomAbilitySlotAdd", "RandomAbilitySlotAttack",
        "RandomAbilitySlotSupport", "RandomAbilitySlotActive", "BossEquipDrop", "EquipStatusUp", "EquipStatusUpHp"}) {
    EXPECT_TRUE(offered.contains(name)) << name;  // these change the hero's data, without a handler
  }
}

/// Only one of them would act.
TEST(PassiveCatalogue, NoPieceOfGearChangesTheSameSkillInTwoWays) {
  constexpr int32_t epicWeapons = 1104, subSkills = 4;
  Player player;
  int32_t changes = 0;
  for (int32_t seed = 1; seed <= 3000; ++seed) {
    // Starts empty for each seed, as two changes clash only on the same piece of gear. Param1
    // tells which skill is changed, so a second insert of the same value is a clash.
    std::set<int32_t> changed;
    for (auto& drawn : EquipGenerateSystem::GenerateSkills(epicWeapons, subSkills, seed)) {
      auto skill = HeroSkillMaster::Get(EquipSkillMaster::Get(drawn->SkillId)->SkillId);
      if (!skill || !skill->SkillType.starts_with("ChangeActiveSkill")) continue;
      ++changes;
      EXPECT_TRUE(changed.insert(skill->Param1).second) << skill->HeroSkillId << " with the seed " << seed;
    }
  }
  // Without this the test would pass even if no drawn skill were of these kinds.
  EXPECT_GT(changes, 100);
}

/// Whichever of the two was picked first.
TEST(PassiveCatalogue, WhatStrengthensAbilitiesReachesThoseThatTheHeroHasAlready) {
  auto abilities = AbilitiesByKind();
  auto dealt = [](Doing doing, int32_t ability, int32_t power) {
    KindTrial trial(doing);
    Random::Shared().Reset(1);
    trial.Pick(ability);
    // The power comes after the pick here, so it has to reach a skill that the hero holds already.
    // The fixed dice make the runs with power 0 and 1000 comparable.
    for (auto name : {"AutoCast", "Trigger"}) trial.Status().ApplySkillPropertyUp(SkillPropertyId(name), power);
    // Skills without a property can't be strengthened through one, so they report 0 and the loop
    // below leaves them out.
    const bool hasProperty = HeroSkillMaster::Get(EquipSkillMaster::Get(ability)->SkillId)->Property != 0;
    return hasProperty ? trial.Watch(ability - ability % 100)["dealt"] : 0;
  };
  for (auto& effect : TellingEffects()) {
    if (effect.Reading != "dealt") continue;
    for (auto& kind : effect.Kinds) {
      const double before = dealt(effect.While, abilities[kind], 0);
      // A kind that dealt nothing is skipped, which also avoids a division by zero. The bound is a
      // ratio: from 1000 damage, more than 1600 is wanted.
      if (before > 0) EXPECT_GT(dealt(effect.While, abilities[kind], 1000) / before, 1.6) << kind;
    }
  }
}

/// The shots of one attack fly side by side, and a small foe stands in the way of few of them.
TEST(PassiveCatalogue, EachLevelOfMoreShotsAtOnceHurtsASingleFoeMoreWithEveryWeapon) {
  constexpr int32_t moreShots = 10400, swordOfGradeFour = 11401, weapons = 6;
  for (int32_t weapon = swordOfGradeFour; weapon < swordOfGradeFour + weapons; ++weapon) {
    SkillField field{{.sample = E_SamplePlayer::FirstWorld, .stepsPerSecond = 30, .waves = false}};
    auto hero = field.Hero()->DataHero();
    hero->ChangeEquip(DataEquip::Create(weapon, 1), hero->Weapon());
    // Takes critical hits out, whose luck would blur the small steps between levels.
    field.Status().ApplyCriticalUp(-1000);
    // A copy, so that the change stays out of the shared table. The resistance to knockback keeps
    // the foe from being pushed away from the shots.
    auto row = New<EnemyMaster>(*EnemyMaster::Get("Goblin"));
    row->KnockbackResist = 1000;
    auto foe = field.Dummy(New<DataCharacterEnemy>(row, 1), field.Hero()->Position() + Forward * 1.8f);
    foe->Reinforce(1, 100000);
    field.LetHeroFight();
    int64_t least = 0;
    for (int32_t level = 0; level <= EquipSkillMaster::Get(moreShots)->MaxLevel; ++level) {
      if (level > 0) field.Pick(moreShots);
      field.Play(1);
      const int64_t before = foe->CurrentHp();
      field.Play(30);  // some thirty attacks: one more or less hardly counts
      const int64_t dealt = before - foe->CurrentHp();
      // The exchange hands back the previous level's damage and stores the new one, so each level
      // has to beat the one before. Level 0, the weapon without the ability, has to beat 0.
      EXPECT_GT(dealt, std::exchange(least, dealt))
          << ToText(hero->DataEquipWeapon()->WeaponType()) << " at level " << level;
    }
  }
}

/// Some begin where a hit lands, which for a swing isn't where it comes from.
TEST(PassiveCatalogue, WhatChangesEverySwingAndShotHurtsACrowdMoreWithEveryWeapon) {
  constexpr int32_t swordOfGradeFour = 11401, weapons = 6;
  auto dealt = [](int32_t weapon, int32_t ability) {
    SkillField field{{.sample = E_SamplePlayer::FirstWorld, .stepsPerSecond = 30, .waves = false}};
    auto hero = field.Hero()->DataHero();
    hero->ChangeEquip(DataEquip::Create(weapon, 1), hero->Weapon());
    auto row = New<EnemyMaster>(*EnemyMaster::Get("Goblin"));
    row->KnockbackResist = 1000;
    std::vector<Handle<GoCharacterEnemy>> crowd;
    // Six foes stand in a ring, at 0, 60 and so on to 300 degrees, so an effect that goes off to
    // any side finds one to hit.
    for (float angle = 0; angle < 360; angle += 60) {
      Vec3 post = field.Hero()->Position() + Rotate(AngleAxis(angle, Up), Forward * 1.8f);
      crowd.push_back(field.Dummy(New<DataCharacterEnemy>(row, 1), post));
      crowd.back()->Reinforce(1, 100000);
    }
    if (ability != 0) field.Pick(ability);
    Random::Shared().Reset(1);
    field.LetHeroFight();
    field.Play(6);
    int64_t lost = 0;
    for (auto& foe : crowd) lost += foe->Status()->MaxHp() - foe->CurrentHp();
    return lost;
  };
  for (int32_t weapon = swordOfGradeFour; weapon < swordOfGradeFour + weapons; ++weapon) {
    const int64_t without = dealt(weapon, 0);
    for (int32_t ability : {14000, 14100, 14200, 14300, 15000, 15100, 15200})
      EXPECT_GT(dealt(weapon, ability), without) << ability << " with " << weapon;
  }
}

TEST(PassiveCatalogue, EstimatesNeedNoBattleAndFollowHowOftenAKindFires) {
  Player player;
  auto hero = DataCharacterHero::CreateHeroForIcon(11);
  auto estimate = [&](const Ref<HeroSkillMaster>& row) {
    return double(New<HeroSkillPower>()->GetBattleRate(New<DataHeroSkill>(row, 1, 0), hero));
  };
  for (auto& row : HeroSkillMaster::GetList()) EXPECT_GE(estimate(row), 0) << row->HeroSkillId;

  double attacks = hero->AtkSpeed() / 100.0;
  // Expected shots a second. A Param1 of 4000 is a period in milliseconds, hence 0.25. One of 4 is
  // a count of attacks, so 1.5 attacks a second give 1.5 / 4 = 0.375. Two of the kinds are weighed
  // with 0.3 on top.
  for (auto [kind, param1, timesASecond] : {std::tuple{"MissileBySec", 4000, 0.25},
                                            {"MoveMissileBySec", 4000, 0.25 * 0.3},
                                            {"AttackCountMissile", 4, attacks / 4},
                                            {"AttackCountMissileByWeapon", 4, attacks / 4 * 0.3}}) {
    auto row = New<HeroSkillMaster>();
    std::tie(row->SkillType, row->SkillValue, row->Param1) = std::tuple(kind, 100000, param1);
    EXPECT_NEAR(estimate(row), 100 * double(hero->Atk()) * timesASecond, 1) << kind;
  }
}

TEST(PassiveCatalogue, RandomBuildsFightWithoutAFaultAndLeaveNothingBehind) {
  // Every second seed is a boss stage. The seed sets the battle, the shuffle and the levels, so a
  // failure can be run again.
  for (int32_t seed = 1; seed <= 12; ++seed) {
    SCOPED_TRACE(seed);
    SkillField field{
        {.stage = 6, .boss = seed % 2 == 0, .sample = E_SamplePlayer::FirstWorld, .seed = seed, .stepsPerSecond = 30}};
    auto deck = EquipSkillTableMaster::By<&EquipSkillTableMaster::GroupKey>(100001).Copy();
    Random random(seed);
    random.Shuffle(deck.Items());
    field.Skills().Initialize({});
    field.LetHeroFight();
    field.Hero()->AutoDash();
    for (int32_t i = 0; i < 20; ++i) {
      int32_t ability = deck[size_t(i)]->TargetId;
      // Counts down to 0 inclusive, so a roll of 0 picks the ability once and a roll of 2 three
      // times.
      for (int32_t level = random.Range(0, EquipSkillMaster::Get(ability)->MaxLevel); level >= 0; --level)
        field.Pick(ability);
      field->ActiveSkills()->AutoSkill(field.Hero());
      if (i % 5 == 0) field.Drag({random.Range(-1.0f, 1.0f), 1}, 1.6);
      field.Play(1.5);
      // A stat that runs off to infinity, turns into no number or drops below 0 ends the test at
      // once, close to the pick that caused it.
      for (auto& [name, value] : field.StatsOf(field.Status())) ASSERT_TRUE(std::isfinite(value) && value >= 0) << name;
      // A bound on missiles in flight catches builds whose shots keep setting off more shots.
      ASSERT_LT(field->MissileManager()->FieldMissiles().size(), 1500u);
      // At the thirteenth ability the hero is killed on purpose, so that the skills also go
      // through a death. The check below revives it, and does the same for a hero who fell in the
      // fight.
      if (i == 12) {
        field.Kill(field.Hero());
        field.Play(2);
      }
      if (field.Hero()->IsDie()) field.Run(field.Hero()->ReviveAsync(1, true));
    }
    EXPECT_GT(field.Enemies().EnemyKillCount(), 0);
    field.ExpectNothingStays();
    // Sets the skills up once more after all were taken away and plays on, so a fault in starting
    // anew would show before the battle closes.
    field.Skills().Initialize({});
    field.Play(1);
    field.Close();
  }
}

}  // namespace
