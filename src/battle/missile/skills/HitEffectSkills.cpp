#include <cmath>
#include <numbers>

#include "battle/character/allies/GoCharacterPet.h"
#include "battle/character/effects/RadiusDamageHandler.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/GoMissileBase.h"
#include "battle/missile/MissileManager.h"
#include "battle/missile/MissileShooter.h"
#include "battle/missile/skills/MissileSkillBase.h"
#include "battle/missile/skills/MissileSkillFactory.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/ITeamManager.h"
#include "battle/stage/teams/NeutralManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/attack/DataMissile.h"
#include "domain/data/attack/DataMissileSkill.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "engine/core/Numbers.h"
#include "engine/core/Random.h"
#include "engine/core/Waits.h"
#include "engine/physics/Collider.h"
#include "master/attack/MissilePropertyMaster.h"
#include "master/attack/RadiusDamageMaster.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/companion/PetMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_MissileSkillType.h"

namespace {

// Their rows name all that they do: an effect to carry, and a timed effect for those they hit.
/// Puts the row's timed effect on whoever is hit, and its effect on the missile.
using MissileSkillDrainHp = MissileSkillBase;
/// Puts the row's timed effect on whoever is hit, and its effect on the missile.
using MissileSkillEnchant = MissileSkillBase;

/// Where a contact was. A hit of the second hit box has no collider, but its victim.
Node* TouchedNode(const Collider* collider, const GoCharacterBase* character) {
  if (collider) return &collider->GetNode();
  return character ? &character->GetNode() : nullptr;
}

/// Fires a script at each contact: with obstacles where `Param1` is 0, with targets where it is 1, else with both.
class MissileSkillExplosion : public MissileSkillBase {
  void OnCollisionObstacleEvent(Collider& collider) override {
    if (Data()->Param1() != 1) Explode(collider.GetNode());
  }
  void OnAttackEvent(Collider* collider, GoCharacterBase* character) override {
    if (Node* touched = TouchedNode(collider, character); touched && Data()->Param1() != 0) Explode(*touched);
  }

  void Explode(Node& touched) {
    GoMissileBase& missile = Parent();
    Node& node = missile.GetNode();
    const DamageParameter& own = *missile.DamageParam();
    auto damage =
        New<DamageParameter>(E_DamageType::Missile, own.Attack(), &node, 0, own.Critical, own.CriticalDamageRate,
                             own.AttackRate, DamageParameter::DamageCalculateType::Normal, 0);
    damage->Dealer = own.Dealer;
    missile.MissileShooter()
        ->ShootAsync(node.Position(), node.Forward(), missile.Manager()->Script(Row().TargetId), damage,
                     missile.InheritCount() + 1, touched.Position(), &touched)
        .Forget();
  }
};

/// A hurting area that travels with the missile.
class MissileSkillRadiusDamage : public MissileSkillBase {
  void OnShootEvent(GoMissileBase& missile) override {
    MissileSkillBase::OnShootEvent(missile);
    auto area = RadiusDamageMaster::Get(Row().TargetId);
    if (!area) return;
    _radiusHandler = New<RadiusDamageHandler>();
    _radiusHandler->SetShooter(missile.MissileShooter());
    _radiusHandler->InitializeAsync(area, missile.DamageParam(), &missile.GetNode(), missile.MyTeam()).Forget();
  }
  void OnDestroyEvent(GoMissileBase&) override {
    if (auto handler = std::exchange(_radiusHandler, nullptr)) handler->Dispose();
  }

  Ref<RadiusDamageHandler> _radiusHandler;
};

/// A charged attack puts its effect on whom it touches, whether the hit then counts or not.
class MissileSkillChargeAttackTimeEffect : public MissileSkillBase {
  void Initialize(GoMissileBase& missile, Ref<DataMissileSkill> data) override {
    MissileSkillBase::Initialize(missile, std::move(data));
    if (!missile.DamageParam()->IsChargeAttack()) return;
    auto row = TimeEffectMaster::Get(Row().TargetId);
    if (!row) return;
    _effect = New<DataTimeEffect>(row, Level(), nullptr, 0);
    _effect->SetCustomValue(missile.DamageParam()->Attack());
    _effect->SetTeam(missile.MyTeam());
  }
  void OnAttackEvent(Collider*, GoCharacterBase* character) override {
    if (_effect && character) character->ApplyTimeEffect(_effect);
  }
  void ReleaseFlight() override { _effect = nullptr; }

  Ref<DataTimeEffect> _effect;
};

/// One of the places that pets of a kind may take. It is held from the call on, so that hits of one frame can't pass
/// the limit.
class SummonPlace {
public:
  SummonPlace(Handle<MissileManager> manager, int32_t petId) : _manager(std::move(manager)), _petId(petId) {
    ++_manager->SummonedPets(_petId);
  }
  ~SummonPlace() {
    if (_manager) --_manager->SummonedPets(_petId);
  }
  SummonPlace(const SummonPlace&) = delete;

private:
  Handle<MissileManager> _manager;
  int32_t _petId;
};

Handle<GoCharacterHero> MasterOfSummons(E_Team team) {
  BattleManager& battle = *BattleManager::Instance();
  if (team == E_Team::Player) return battle.PlayerManager()->ControlHero();
  auto& neutrals = battle.NeutralManager()->Characters();
  return neutrals.empty() ? nullptr : dynamic_cast<GoCharacterHero*>(neutrals.First().get());
}

/// Without a master nobody comes.
Task<> SummonForAWhileAsync(Ref<DataCharacterPet> data, Vec3 position, E_Team team, int32_t lifeMs,
                            int32_t keyForDamageCollect) {
  Handle<BattleManager> battle = BattleManager::Instance();
  SummonPlace place(battle->MissileManager(), data->Id());
  auto prefab = co_await battle->PrefabCache()->GetOrLoadAsync("Pet/" + data->Prefab());
  if (!prefab) prefab = co_await battle->PrefabCache()->GetOrLoadAsync("Character/" + data->Prefab());
  if (!prefab || !battle || !MasterOfSummons(team)) co_return;

  Handle<Node> figure = prefab->CopyTo(*battle->WorldRoot());
  figure->SetPosition(position);
  auto pet = figure->Ensure<GoCharacterPet>();
  co_await pet->InitializeAsync(data, battle->MissileManager());
  if (auto master = MasterOfSummons(team)) {
    pet->SetMaster(master, keyForDamageCollect);
    pet->StartAI().Forget();
    co_await DelayMs(lifeMs);
  }
  if (figure) figure->Destroy();
}

/// A pet appears beside the target for `Param2` ms, with `SkillValue` thousandths of its master's attack; it fails with
/// the chance of `Param1`. There may be `Param3` at once.
class MissileSkillSummonPet : public MissileSkillBase {
  void OnAttackEvent(Collider* collider, GoCharacterBase* character) override {
    GoMissileBase& missile = Parent();
    const Handle<Node> executor = missile.DamageParam()->Executor;
    Handle<GoCharacterBase> summoner = executor ? executor->Get<GoCharacterBase>() : nullptr;
    Node* touched = TouchedNode(collider, character);
    if (!summoner || !touched || Random::Shared().Range(0, 1000) < Row().Param1) return;
    const int32_t petId = ParseInt32(Row().TargetId).value_or(0);
    auto row = missile.Manager()->SummonedPets(petId) < Row().Param3 ? PetMaster::Get(petId) : nullptr;
    if (!row) return;

    float angle = float(Random::Shared().Range(0, 360)) * std::numbers::pi_v<float> / 180;
    auto pet = New<DataCharacterPet>(row, 0);
    pet->SetAttack(Row().SkillValue);  // in thousandths of its master's
    Vec3 position = touched->Position() + Vec3(std::cos(angle), 0, std::sin(angle));
    SummonForAWhileAsync(pet, position, missile.MyTeam(), Row().Param2, Data()->AbilityGroup()).Forget();
  }
};

}  // namespace

void MissileSkillFactory::AddHitEffects() {
  using enum E_MissileSkillType;
  Add<MissileSkillDrainHp>(DrainHp);
  Add<MissileSkillEnchant>(Enchant);
  Add<MissileSkillExplosion>(Explosion);
  Add<MissileSkillRadiusDamage>(RadiusDamage);
  Add<MissileSkillChargeAttackTimeEffect>(ChargeAttackTimeEffect);
  Add<MissileSkillSummonPet>(SummonPet);
}
