#include "battle/skill/HeroSkillKinds.h"
#include "battle/skill/active/ActiveSkillRow.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "domain/ports/ISkillOwner.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_HeroSkillType.h"
#include "master/define/SkillEnums.h"

namespace {

/// The hero can cast this active skill.
class HeroSkillApplyActiveSkillAdd : public Passive<Stacking::Free, Strongest::Value> {
  void Begin() override {
    Grant([this](Sign) {
      for (auto& skill : DataHero()->ActiveSkills()) skill->SetLinkHero(Handle<ISkillOwner>(_hero));
      if (_hero->MyTeam() != E_Team::Player) return;
      _hero->UpdateActiveSkills();
      if (auto& row = TheBattle().ActiveSkills()) row->UpdateViews();
    });
  }
};

/// Only stands in the list of skills.
using HeroSkillApplyActiveSkillLevelUp = Passive<Stacking::Free, Strongest::Value>;

/// The active skill of `Param1` costs less mana, in thousandths.
class HeroSkillApplyActiveSkillManaReduce : public Passive<Stacking::OnePerId, Strongest::Param1> {
  void Begin() override {
    Grant([this, rate = ValueRate()](Sign sign) { Status().ApplyActiveSkillManaReduce(Param1(), sign * rate); });
  }
};

/// The active skills of a category, or all of them, cost less mana, in thousandths.
class HeroSkillApplyActiveSkillManaReduceByCategory : public Passive<Stacking::OnePerType, Strongest::Value> {
public:
  template <class... Categories>
  explicit HeroSkillApplyActiveSkillManaReduceByCategory(Categories... categories) : _categories{categories...} {}

private:
  void Begin() override {
    Grant([this, rate = ValueRate()](Sign sign) {
      for (auto category : _categories) Status().ApplyActiveSkillManaReduce(category, sign * rate);
    });
  }

  std::vector<E_ActiveSkillCategory> _categories;
};

/// Shorter cool-downs, in thousandths. `Param1` tells whose: 0 of all skills but held ones, 1 of the category whose
/// number is `Param2`, 2 of the skill whose id is `Param2`, 3 of the dash.
class HeroSkillApplyCooltimeReduce : public Passive<Stacking::OnePerType, Strongest::Param1> {
  enum class ReduceType { ActiveSkillAll, ActiveSkillCategory, ActiveSkillId, Dash };

  void Begin() override {
    Grant([this, rate = ValueRate()](Sign sign) { Reduce(sign * rate); });
  }

  void Reduce(float rate) const {
    switch (ReduceType(Param1())) {
      case ReduceType::ActiveSkillAll:  // but for held ones
        Status().ApplyActiveSkillCooltimeReduce(E_ActiveSkillCategory::Normal, rate);
        return Status().ApplyActiveSkillCooltimeReduce(E_ActiveSkillCategory::Special, rate);
      case ReduceType::ActiveSkillCategory:
        return Status().ApplyActiveSkillCooltimeReduce(E_ActiveSkillCategory(Param2()), rate);
      case ReduceType::ActiveSkillId: return Status().ApplyActiveSkillCooltimeReduce(Param2(), rate);
      case ReduceType::Dash: return Status().ApplyDashCooltimeReduce(rate);
    }
  }
};

/// Makes the active skill of `Param1` fire another script, with `Param2` thousandths less cool-down and `Param3` less
/// mana.
class ActiveSkillRework : public Passive<Stacking::OnePerId> {
public:
  ActiveSkillRework(E_HeroAttackType attackType, bool noMotion) : _attackType(attackType), _noMotion(noMotion) {}

protected:
  void Rework(const std::string& script) {
    Grant([this, script](Sign sign) {
      if (sign.Factor > 0) {
        _hero->ChangeActiveSkillMissileScript(Param1(), script, Value(), _attackType, _noMotion);
      } else {
        _hero->ClearChangeActiveSkillMissileScript(Param1(), script);
      }
      if (Param2() > 0) Status().ApplyActiveSkillCooltimeReduce(Param1(), sign * Rate(Param2()));
      if (Param3() > 0) Status().ApplyActiveSkillManaReduce(Param1(), sign * Rate(Param3()));
    });
  }
  template <class Handler>
  void OnItsCast(Handler handler) {
    Listen(_hero->OnActiveSkillForHeroSkill(), [this, handler](const Ref<DataHeroActiveSkill>& cast) {
      if (cast->Id() == Param1()) handler();
    });
  }

private:
  E_HeroAttackType _attackType;
  bool _noMotion;
};

class HeroSkillApplyChangeActiveSkill : public ActiveSkillRework {
public:
  using ActiveSkillRework::ActiveSkillRework;

private:
  void Begin() override {
    Rework(Data()->SkillId());
    OnItsCast([this] { Act([&] { ApplyTimeEffect(Data()->SkillId2()); }); });
  }
};

/// Its timed effect grows with the skill's level, and comes only to the hero whom the player steers.
class HeroSkillApplyChangeActiveSkillTimeEffect : public ActiveSkillRework {
public:
  using ActiveSkillRework::ActiveSkillRework;

private:
  void Begin() override {
    Rework(Data()->SkillId2());
    auto effect = MakeEffect();
    if (!effect) return;
    OnItsCast([this, effect] {
      if (IsControlHero()) Act([&] { Renew(effect); });
    });
  }
};

}  // namespace

void AddActiveSkillModifierHandlers(HeroSkillKinds& kinds) {
  using enum E_HeroSkillType;
  kinds.Add<HeroSkillApplyActiveSkillAdd>(ActiveSkillAdd);
  kinds.Add<HeroSkillApplyActiveSkillLevelUp>(MainSkillLevelUp);
  kinds.Add<HeroSkillApplyCooltimeReduce>(CooltimeReduce);
  kinds.Add<HeroSkillApplyActiveSkillManaReduce>(ManaReduceActiveSkill);

  using Category = E_ActiveSkillCategory;
  using Cheaper = HeroSkillApplyActiveSkillManaReduceByCategory;
  kinds.Add<Cheaper>(ManaReduceActiveSKillAll, Category::Normal, Category::Hold, Category::Special);
  kinds.Add<Cheaper>(ManaReduceHoldSkill, Category::Hold);
  kinds.Add<Cheaper>(ManaReduceNormalSkill, Category::Normal);
  kinds.Add<Cheaper>(ManaReduceSpecialSkill, Category::Special);

  using Changed = HeroSkillApplyChangeActiveSkill;
  kinds.Add<Changed>(ChangeActiveSkill, E_HeroAttackType::Skill, /*noMotion*/ false);
  kinds.Add<Changed>(ChangeActiveSkillNormal, E_HeroAttackType::Normal, false);
  kinds.Add<Changed>(ChangeActiveSkillNormalNoMotion, E_HeroAttackType::Normal, true);

  using WithEffect = HeroSkillApplyChangeActiveSkillTimeEffect;
  kinds.Add<WithEffect>(ChangeActiveSkillTimeEffect, E_HeroAttackType::Skill, /*noMotion*/ false);
  kinds.Add<WithEffect>(ChangeActiveSkillTimeEffectNoMotion, E_HeroAttackType::Skill, true);
  kinds.Add<WithEffect>(ChangeActiveSkillTimeEffectNormal, E_HeroAttackType::Normal, false);
  kinds.Add<WithEffect>(ChangeActiveSkillTimeEffectNormalNoMotion, E_HeroAttackType::Normal, true);
}
