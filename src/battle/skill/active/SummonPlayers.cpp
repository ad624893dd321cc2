#include "battle/character/CharacterAnimation.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/character/allies/GoCharacterCompanion.h"
#include "battle/character/allies/GoCharacterPet.h"
#include "battle/character/allies/GoCharacterSupporter.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/skill/active/ActiveSkillKinds.h"
#include "battle/skill/active/ActiveSkillPlayerBase.h"
#include "battle/stage/teams/HeroTeam.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/companion/DataCharacterSupporter.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "engine/core/Random.h"
#include "engine/core/Waits.h"
#include "engine/ui/BoxFields.h"
#include "master/companion/PetMaster.h"
#include "master/companion/SupporterMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_ActiveSkillType.h"

namespace {
/// Each skill event of its motion calls the companion with the id `Param1` for `Param3` ms. `ParamString` and
/// `ParamString2` show its coming and its going.
class SummonPlayer : public ActiveSkillPlayerBase {
protected:
  int32_t CompanionId() const { return Row().Param1; }
  int32_t ServiceMs() const { return Row().Param3; }
  const std::string& ComingEffect() const { return Row().ParamString; }
  const std::string& LeavingEffect() const { return Row().ParamString2; }

  virtual Task<> SummonAsync() = 0;

  static Vec3 FreeSpotNear(Vec3 point) {
    return BattleManager::Instance()->Util()->GetNearestPositionWithCheckSphere(point, 0.3f);
  }
  Vec3 SpotAhead() const { return FreeSpotNear(_hero->Position() + _hero->GetNode().Forward()); }

  /// False where it has gone before its time was up.
  Task<bool> ServeAsync(Handle<GoCharacterCompanion> companion) {
    Show(ComingEffect(), *companion);
    companion->Serve(_hero, _data->Key());
    co_await DelayMs(ServiceMs());
    if (!companion) co_return false;
    companion->PauseLogic();
    companion->Stop();
    co_return true;
  }

  static void Show(const std::string& effect, const GoCharacterBase& at) {
    BattleManager::Instance()->Util()->CreateEffectAsync(effect, at.Position(), 2).Forget();
  }

private:
  Task<> ProcessAsync() final { return ActAsync(); }
  void OnEventSkill(Vec3, Handle<Node>) final { SummonAsync().Forget(); }
};

/// It attacks with a share of the hero's attack: the skill's value, or `Param2` where that is 0.
class ActiveSkillPlayerSummonPet : public SummonPlayer {
  int32_t AttackShare() const { return _data->SkillValue() > 0 ? _data->SkillValue() : Row().Param2; }

  Task<> SummonAsync() override {
    auto row = PetMaster::Get(CompanionId());
    if (!row) co_return;
    auto data = New<DataCharacterPet>(row, 0);
    data->SetAttack(AttackShare());
    auto team = HeroTeam::Of(*_hero);
    auto pet = co_await team->CreatePetAsync(data, SpotAhead());
    pet->GetNode().SetForward(_hero->GetNode().Forward());
    if (!co_await ServeAsync(pet)) co_return;
    Show(LeavingEffect(), *pet);
    team->RemovePet(pet);
  }
};

/// Its place by `Param2`: 0 ahead of the hero, 1 beside the target, 2 on it, above 100 near any foe, if possible within
/// so many hundredths. With `Param4` 1 it falls before it goes. `Param5` hundredths are its own range.
class ActiveSkillPlayerSummonSupporter : public SummonPlayer {
  /// Above `NearFoes` it is a distance within which it prefers a foe.
  enum Placement { BesideTarget = 1, OnTarget = 2, NearFoes = 100 };
  int32_t Where() const { return Row().Param2; }
  bool FallsBeforeItGoes() const { return Row().Param4 == 1; }
  float OwnRange() const { return DataCharacterExtension::ConvertIntToDistance(Row().Param5); }

  Task<> SummonAsync() override {
    auto row = SupporterMaster::Get(CompanionId());
    if (!row) co_return;
    ApplySkillTimeEffect();
    auto data = New<DataCharacterSupporter>(row, _data->Level());
    data->SetAttackFactor(SkillRate());
    auto team = HeroTeam::Of(*_hero);
    auto supporter = co_await team->CreateSupporterAsync(data, Spot());
    if (OwnRange() > 0) supporter->SetCustomRange(OwnRange());
    if (!co_await ServeAsync(supporter)) co_return;
    if (FallsBeforeItGoes() && !supporter->IsDie()) co_await supporter->Animation()->DieAsync(3);
    Show(LeavingEffect(), *supporter);
    team->RemoveSuppoter(supporter);
  }

  Vec3 Spot() const {
    int32_t rule = Where();
    Handle<GoCharacterBase> foe;
    if (rule > NearFoes) foe = AnyFoe(DataCharacterExtension::ConvertIntToDistance(rule));
    if (rule == BesideTarget || rule == OnTarget)
      foe = BattleManager::Instance()->Util()->GetTargetForAI(E_TargetForAI::CurrentTarget, _hero);
    if (!foe) return SpotAhead();
    return rule == OnTarget ? foe->Position() : FreeSpotNear(foe->Position());
  }

  Handle<GoCharacterBase> AnyFoe(float preferredWithin) const {
    auto foes =
        BattleManager::Instance()->Util()->GetTargetTeamManager(_hero->MyTeam())->Characters().Where([](auto& foe) {
          return foe && foe->IsInTheFight();
        });
    Random::Shared().Shuffle(foes);
    auto near = foes.Find([&](auto& foe) { return Distance(foe->Position(), _hero->Position()) < preferredWithin; });
    return near || foes.empty() ? near : foes.First();
  }
};
}  // namespace

void AddSummonPlayers(ActiveSkillKinds& kinds) {
  kinds.Add<ActiveSkillPlayerSummonPet>(E_ActiveSkillType::SummonPet);
  kinds.Add<ActiveSkillPlayerSummonSupporter>(E_ActiveSkillType::SummonSupporter);
}
