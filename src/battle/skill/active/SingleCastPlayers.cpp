#include "base/sound/SoundExtension.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattlePrefabCache.h"
#include "battle/root/BattleSound.h"
#include "battle/skill/active/ActiveSkillKinds.h"
#include "battle/skill/active/ActiveSkillPlayerBase.h"
#include "battle/stage/gimmicks/GoGimmickAreaField.h"
#include "battle/stage/gimmicks/GoGimmickBlackHole.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_ActiveSkillType.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/SkillEnums.h"

namespace {
/// Fires the skill's script, where it has one, and puts its timed effects on the hero.
class ActiveSkillPlayerDefault : public ActiveSkillPlayerBase {
  virtual bool FacesTarget() const { return true; }

  Task<> ProcessAsync() override {
    auto target = _hero->LiveTarget();
    if (_data->MotionIndex() >= 1) {
      _hero->Stop();
      if (target && FacesTarget()) _hero->LookAtDirect(target->Position());
    }
    co_await ActAsync();
    ApplySkillTimeEffect();
    ApplySecondTimeEffect(GlobalConfigMaster::GetInt(E_GlobalConfig::ShowActiveSkillSubTimeEffect) == 1);
    co_await GuardAsync([this] { return _isShoot; });
  }
};

/// Heals a share of the hero's hit points, `Param2` thousandths of that where no more than `Param1` thousandths are
/// left.
class ActiveSkillPlayerHeal : public ActiveSkillPlayerDefault {
  float FewHp() const { return DataCharacterExtension::ConvertIntToRate(Row().Param1); }
  float FactorAtFewHp() const { return DataCharacterExtension::ConvertIntToRate(Row().Param2); }
  const std::string& Effect() const { return Row().ParamString2; }

  bool FacesTarget() const override { return false; }

  void Act(Vec3, Handle<Node>) override {
    if (_hero->IsDie()) return;
    float rate = SkillRate();
    if (FewHp() >= _hero->Status()->GetHpInfo().Rate && FactorAtFewHp() > 0) rate *= FactorAtFewHp();
    SoundExtension::PlayBattleSe("se_skill_heal", 0.6f);
    _hero->PlayEffect(Effect());
    _hero->HealByRate(rate);
  }
};

/// Leaves the prefab of `ParamString` on the field for `Param4` ms, at the scale of `Param5`; it acts each `Param3` ms.
class FieldPlacingPlayer : public ActiveSkillPlayerBase {
protected:
  /// Gives the target that it has turned to.
  Task<Handle<GoCharacterBase>> OpenAsync() {
    auto target = FaceTarget();
    co_await ActAsync();
    ApplySkillTimeEffect();
    co_await GuardAsync([this] { return _isShoot; });
    co_return target;
  }

  /// Empty where there is no such prefab.
  Task<Handle<Node>> PlaceAsync(Vec3 position) {
    auto prefab = co_await BattleManager::Instance()->PrefabCache()->GetOrLoadAsync("Prefab/" + Row().ParamString);
    if (!prefab) co_return nullptr;
    auto field = prefab->CopyTo(*BattleManager::Instance()->WorldRoot());
    field->SetPosition(position);
    field->SetLocalScale(DataCharacterExtension::ConvertIntToRate(Row().Param5));
    co_return field;
  }

  float Period() const { return DataCharacterExtension::ConvertIntToTime(Row().Param3); }
  float LifeTime() const { return DataCharacterExtension::ConvertIntToTime(Row().Param4); }
};

/// On the target. It pulls foes in with the speed `Param2` and hurts them by the attack, with `Param1` 1 by the skill
/// attack.
class ActiveSkillPlayerBlackHole : public FieldPlacingPlayer {
  E_HeroAttackType AttackType() const { return Row().Param1 == 1 ? E_HeroAttackType::Skill : E_HeroAttackType::Normal; }
  int32_t PullSpeed() const { return Row().Param2; }

  Task<> ProcessAsync() override {
    auto target = co_await OpenAsync();
    auto field = target ? co_await PlaceAsync(target->Position()) : nullptr;
    if (!field) co_return;
    auto hole = field->Get<GoGimmickBlackHole>();
    co_await hole->InitializeAsync(_hero->MyTeam(), PullSpeed());
    hole->SetHero(_hero, _data->Key());
    if (Period() > 0)
      hole->SetDamage(_hero->GetDamageParam(AttackType(), E_ActiveSkillCategory::Special, SkillRate(), false),
                      Period());
    hole->SetLifeCycle(LifeTime());
  }
};

/// Under the hero. It heals its side, and those inside take `Param1` thousandths less damage.
class ActiveSkillPlayerHealField : public FieldPlacingPlayer {
  float DamageCut() const { return DataCharacterExtension::ConvertIntToRate(Row().Param1); }

  Task<> ProcessAsync() override {
    co_await OpenAsync();
    auto field = co_await PlaceAsync(_hero->Position() + Up * 0.3f);
    if (!field) co_return;
    auto area = field->Get<GoGimmickAreaField>();
    co_await area->InitializeAsync(_hero->MyTeam(), LifeTime(), Period());
    area->OnStayRepeat().Subscribe(area.get(), [rate = SkillRate()](auto& inside) {
      for (auto& character : inside) {
        if (character && !character->IsDie()) character->HealByRate(rate);
      }
    });
    if (DamageCut() > 0) Shelter(*area, DamageCut());
    area->OnEnd().Subscribe(area.get(), [field] { field->Destroy(); });
    EveryFrame().Subscribe(area.get(), [area, hero = _hero] {
      if (hero) return;
      area->Release();
      area->GetNode().Destroy();
    });
  }

  /// Only those who got the cut lose it: the area also lets go of some whom it never announced.
  static void Shelter(GoGimmickAreaField& area, float cut) {
    List<Handle<GoCharacterBase>> sheltered;
    area.OnEnter().Subscribe(&area, [=](Handle<GoCharacterBase> character) {
      sheltered.Add(character);
      character->Status()->ApplyDamageReduce(cut);
    });
    area.OnExit().Subscribe(&area, [=](Handle<GoCharacterBase> character) {
      if (character && sheltered.Remove(character)) character->Status()->ApplyDamageReduce(-cut);
    });
  }
};
}  // namespace

void AddSingleCastPlayers(ActiveSkillKinds& kinds) {
  kinds.Add<ActiveSkillPlayerDefault>(E_ActiveSkillType::Default);
  kinds.Add<ActiveSkillPlayerHeal>(E_ActiveSkillType::Heal);
  kinds.Add<ActiveSkillPlayerBlackHole>(E_ActiveSkillType::BlackHole);
  kinds.Add<ActiveSkillPlayerHealField>(E_ActiveSkillType::HealField);
}
