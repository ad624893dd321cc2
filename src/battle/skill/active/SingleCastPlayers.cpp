#include "battle/character/CharacterAnimation.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatus.h"
#include "battle/root/BattleSound.h"
#include "battle/skill/active/ActiveSkillKinds.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/config/GlobalConfigMaster.h"

namespace {

/// Acts once, at the first skill event of its motion or at once without one, and puts its timed effects on the hero.
class SingleCastPlayer : public ActiveSkillPlayerBase {
protected:
  virtual void Act(Vec3 position, Handle<Node> bone) = 0;
  virtual bool FacesTarget() const = 0;

private:
  Task<> ProcessAsync() override {
    auto target = ChooseTarget();
    if (_data->MotionIndex() < 1) {
      OnEventSkill(ShootPosition(), nullptr);
    } else {
      _hero->Stop();
      if (target && FacesTarget()) _hero->LookAtDirect(target->GetNode().Position());
      co_await _hero->Animation()->AttackAsync(_data->MotionIndex());
    }
    ApplySkillTimeEffect();
    ApplySecondTimeEffect();
    co_await GuardAsync([this] { return _isShoot; });
  }

  void OnEventSkill(Vec3 position, Handle<Node> bone) override {
    if (!std::exchange(_isShoot, true)) Act(position, bone);
  }

  void ApplySecondTimeEffect() {
    auto& id = _data->Master()->ParamString;
    auto master = id.empty() ? nullptr : TimeEffectMaster::Get(id);
    if (!master) return;
    auto effect = New<DataTimeEffect>(master, _data->Level(), nullptr, 0);
    if (GlobalConfigMaster::GetInt(E_GlobalConfig::ShowActiveSkillSubTimeEffect, 0) == 1) {
      effect->SetMainSkillId(_data->IdForMainSKill());
    }
    _hero->ApplyTimeEffect(effect);
  }

  bool _isShoot = false;
};

/// Fires the skill's script, where it has one.
class ActiveSkillPlayerDefault : public SingleCastPlayer {
  bool FacesTarget() const override { return true; }
  void Act(Vec3 position, Handle<Node> bone) override {
    if (_missileScript) _hero->ShootSkillMissile(_data, _missileScript, position, bone, SkillRate());
  }
};

/// Heals a share of the hero's hit points; at or below `Param1` of them, `Param2` times as much.
class ActiveSkillPlayerHeal : public SingleCastPlayer {
  bool FacesTarget() const override { return false; }
  void Act(Vec3, Handle<Node>) override { Heal(); }

  void Heal() {
    if (_hero->IsDie()) return;
    float rate = SkillRate();
    float threshold = DataCharacterExtension::ConvertIntToRate(_data->Master()->Param1);
    float factor = DataCharacterExtension::ConvertIntToRate(_data->Master()->Param2);
    if (threshold > 0 && factor > 0 && threshold >= _hero->Status()->GetHpInfo().Rate) rate *= factor;
    SoundExtension::PlayBattleSe("se_skill_heal", 0.6f);
    _hero->HealByRate(rate);
  }
};

}  // namespace

void AddSingleCastPlayers(ActiveSkillKinds& kinds) {
  kinds.Add<ActiveSkillPlayerDefault>(E_ActiveSkillType::Default);
  kinds.Add<ActiveSkillPlayerHeal>(E_ActiveSkillType::Heal);
}
