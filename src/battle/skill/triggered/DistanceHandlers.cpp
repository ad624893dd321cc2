#include "battle/character/GoCharacterBase.h"
#include "battle/character/status/CharacterStatus.h"
#include "battle/root/BattlePrefabCache.h"
#include "battle/skill/HeroSkillKinds.h"
#include "battle/skill/SkillVolley.h"
#include "engine/core/Object.h"
#include "engine/scene/Prefab.h"
#include "master/define/E_HeroSkillType.h"
#include "master/define/SkillEnums.h"

namespace {

/// Watches the monster that is nearest in whole units, of equals the earliest, for coming within `Param1` hundredths.
/// Who is still to appear isn't near yet.
class NearestWatcher : public Passive<> {
protected:
  bool IsAnyEnemy() const {
    return std::ranges::any_of(Foes().Characters().Items(), [](auto& foe) { return foe && !foe->IsDie(); });
  }

  /// Null where the nearest is dead or too far.
  GoCharacterBase* Intruder() const {
    auto distance = [from = _hero->Position()](auto& enemy) { return Distance(from, enemy->Position()); };
    GoCharacterBase* nearest = nullptr;
    int32_t least = INT32_MAX;
    for (auto& enemy : Foes().Characters()) {
      if (!enemy || !enemy->IsActive()) continue;
      int32_t whole = RoundEven(distance(enemy));
      if (whole >= least) continue;
      least = whole;
      nearest = enemy.get();
    }
    return nearest && !nearest->IsDie() && distance(nearest) <= Units(Param1()) ? nearest : nullptr;
  }
};

/// Fires at the intruder for `Param2` thousandths, every `Param3` ms at the most. A ghost is a hero who lives and is
/// off the field, which none is at present.
class HeroSkillApplyDistanceUnderMissile : public NearestWatcher {
public:
  explicit HeroSkillApplyDistanceUnderMissile(SkillExecutor skillTarget) : _skillTarget(skillTarget) {}

private:
  float GetCooltimeForBattleRate() const override { return Seconds(Param3()); }

  void Begin() override {
    EachFrame([this, script = Script(Data()->SkillId()), elapsed = Seconds(Param3())]() mutable {
      bool isExecutor = _hero->IsActive() == (_skillTarget == SkillExecutor::ControlHero);
      if (_hero->IsDie() || !isExecutor || !CanActive() || !IsAnyEnemy()) return;
      elapsed += DeltaTime();
      auto* intruder = elapsed < Seconds(Param3()) ? nullptr : Intruder();
      if (!intruder) return;
      elapsed = 0;
      SkillVolley volley{_hero, Shooter(), script, MakeDamage(E_HeroAttackType::Normal, Rate(Param2()))};
      Act([&] { volley.FireAt(*intruder, _hero->Position()); });
    });
  }

  SkillExecutor _skillTarget;
};

/// Meant for ghosts, and without an effect.
using HeroSkillApplyDistanceUnderExplosionByPartner = Passive<>;

/// `Param2` thousandths more attack speed while nobody intrudes.
class HeriSkillApplyDistanceUnderNotExistEnemyAttackSpeedUp : public NearestWatcher {
  void Begin() override {
    int32_t speed = PerMille(Param2(), Status().BaseAtkSpeed());
    auto& bonus = MakeBonus([this, speed](Sign sign) { Status().ApplyAttackSpeedUp(sign * speed); });
    EachFrame([this, &bonus] {
      if (_hero->IsActive() && IsAnyEnemy()) bonus.Set(!Intruder());
    });
  }
};

/// An aura: each living monster within `Param1` hundredths is weakened and marked until it leaves. It rests while the
/// hero is dead.
class HeroSkillApplyDistanceUnderApplyAllBase : public Passive<Stacking::OnePerType> {
  virtual std::string AttackEffectName() const { return "fx_character_poison"; }
  /// What entering does to this enemy; leaving takes it back.
  virtual Change OnActive(CharacterStatus& enemy) const = 0;

  struct Inmate {
    Handle<GoCharacterBase> Enemy;
    int32_t Life;
    Bonus Weakness;
    Handle<Node> Mark;
    bool IsSameLife() const { return Enemy && Enemy->LifeNumber() == Life; }
  };

  void Begin() final { ApplyAsync().Forget(); }
  void End() final {
    _isOver = true;
    for (auto& inmate : std::exchange(_inside, {})) OnRelease(inmate);
  }

  Task<> ApplyAsync() {
    _mark = co_await TheBattle().PrefabCache()->GetOrLoadAsync("Effect/" + AttackEffectName());
    if (_isOver) co_return;
    EachFrame([this] {
      if (_hero->IsActive()) Scan();
    });
  }

  void Scan() {
    auto isInRange = [from = _hero->Position(), range = Units(Param1())](const GoCharacterBase& enemy) {
      return !enemy.IsDie() && Distance(from, enemy.Position()) <= range;
    };
    std::erase_if(_inside, [&](Inmate& inmate) {
      bool stays = inmate.IsSameLife() && inmate.Enemy->GetNode().IsActive() && isInRange(*inmate.Enemy);
      if (!stays) OnRelease(inmate);
      return !stays;
    });
    for (auto& enemy : Foes().Characters().Copy()) {
      if (!enemy || !enemy->GetNode().IsActive() || !isInRange(*enemy)) continue;
      auto known = std::ranges::find(_inside, enemy, &Inmate::Enemy);
      Inmate& inmate = known != _inside.end() ? *known : Admit(enemy);
      if (inmate.Mark) inmate.Mark->SetPosition(enemy->Position());
    }
  }

  Inmate& Admit(const Handle<GoCharacterBase>& enemy) {
    auto mark = _mark ? TheBattle().EffectPool()->Rent(&_mark->Template()) : nullptr;
    if (mark) {
      mark->SetPosition(enemy->Position());
      mark->SetActive(true);
    }
    _inside.push_back({enemy, enemy->LifeNumber(), Bonus(OnActive(*enemy->Status())), mark});
    _inside.back().Weakness.Set(true);
    return _inside.back();
  }

  static void OnRelease(Inmate& inmate) {
    if (inmate.IsSameLife()) inmate.Weakness.Set(false);
    if (inmate.Mark) TheBattle().EffectPool()->Return(inmate.Mark);
  }

  Ref<Prefab> _mark;
  std::vector<Inmate> _inside;
  bool _isOver = false;
};

/// It attacks less hard, by the skill's value in thousandths.
class HeroSkillApplyDistanceUnderAttackDown : public HeroSkillApplyDistanceUnderApplyAllBase {
  Change OnActive(CharacterStatus& enemy) const override {
    const int64_t loss = PerMille(Value(), enemy.Atk());
    auto* rival = dynamic_cast<CharacterStatusHero*>(&enemy);
    if (!rival) return [&enemy, loss](Sign sign) { enemy.ApplyAttackUp(sign * -loss); };
    return [rival, loss, ofSkill = PerMille(Value(), rival->AtkSkill())](Sign sign) {
      rival->ApplyAttackUp(E_HeroAttackType::Normal, sign * -loss);
      rival->ApplyAttackUp(E_HeroAttackType::Skill, sign * -ofSkill);
    };
  }
};

/// It moves `Param2` thousandths more slowly.
class HeroSkillApplyDistanceUnderMoveSpeedDown : public HeroSkillApplyDistanceUnderApplyAllBase {
  Change OnActive(CharacterStatus& enemy) const override {
    return [&enemy, loss = Rate(Param2())](Sign sign) { enemy.AddMoveSpeedRate(sign * -loss); };
  }
};

}  // namespace

void AddDistanceHandlers(HeroSkillKinds& kinds) {
  using enum E_HeroSkillType;
  kinds.Add<HeroSkillApplyDistanceUnderMissile>(DistanceUnderMissile, SkillExecutor::ControlHero);
  kinds.Add<HeroSkillApplyDistanceUnderMissile>(DistanceUnderMissileByPartner, SkillExecutor::Ghost);
  kinds.Add<HeroSkillApplyDistanceUnderExplosionByPartner>(DistanceUnderExplosionByPartner);
  kinds.Add<HeriSkillApplyDistanceUnderNotExistEnemyAttackSpeedUp>(DistanceUnderNotExistEnemyAttackSpeedUp);
  kinds.Add<HeroSkillApplyDistanceUnderAttackDown>(DistanceUnderAttackDown);
  kinds.Add<HeroSkillApplyDistanceUnderMoveSpeedDown>(DistanceUnderMoveSpeedDown);
}
