/*
 * Runs a companion that is made invincible during set-up and takes its attack from its hero.
 * InitializeAsync has to come first, as the other methods read the data it stores. UpdateMaster
 * writes the lent attack into that data and from there into the damage of the body collider.
 * OnStartedAsync builds this collider for rows with a body attack and starts the timer that lets
 * it hit again.
 */
#include "battle/character/allies/GoCharacterPet.h"

#include "base/App.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatus.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/GoCollisionAttacker.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "engine/core/FrameLoop.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/scene/Prefab.h"
#include "framework/assets/IAssetLoader.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"

Task<> GoCharacterPet::InitializeAsync(Ref<DataCharacter> data, Handle<MissileManager> missileManager) {
  _cachedData = As<DataCharacterPet>(data);
  co_await SetUpAsync(data, missileManager, Habits::Of(*_cachedData));
  GetNode().SetLayer(data->MoveType() == E_MoveType::Flying ? "PetFlying" : "Pet");
  GetNode().SetTag("Pet");
  SetInvincibilityMode(true);
}

void GoCharacterPet::UpdateMaster(Handle<GoCharacterHero> hero) {
  // The speed comes from the hero's weapon where the row asks for it, and from the global default
  // otherwise.
  int32_t speed = _cachedData->Master()->IsWeaponSpeed == 1
                      ? hero->DataHero()->DataEquipWeapon()->AtkSpeed()
                      : GlobalConfigMaster::GetInt(E_GlobalConfig::PetAttackSpeedDefault);
  _cachedData->SetMaster(AttackLentBy(*hero), speed);
  RenewAttack();
  // The collider keeps the damage parameter it was started with, so a new attack has to be written
  // into that one.
  if (_bodyCollider) _bodyCollider->Get<GoCollisionAttacker>()->DamageParam()->UpdateAttack(BodyAttack());
}

int64_t GoCharacterPet::BodyAttack() const {
  return PerMille(_cachedData->Master()->BodyAttackRate, _cachedData->Atk());
}

Task<> GoCharacterPet::OnStartedAsync() {
  auto row = _cachedData->Master();
  // Without a body attack rate no prefab is loaded and no timer runs.
  if (row->BodyAttackRate <= 0) co_return;
  auto damage = MakeDamageParam(E_DamageType::BodyAttack, BodyAttack());
  auto prefab = co_await App::Loader()->LoadAsync<Prefab>("PetBodyCollider");

  // Starting again replaces the former collider, or two of them would hit.
  if (_bodyCollider) _bodyCollider->Destroy();
  _bodyCollider = prefab->CopyTo(GetNode());
  _bodyCollider->SetLocalPosition(Vec3(0));
  _bodyCollider->SetLocalScale(1);
  auto attacker = _bodyCollider->Get<GoCollisionAttacker>();
  attacker->Initialize(damage, 0, TargetTagTest());
  auto shape = _bodyCollider->Get<CapsuleCollider>();
  // A pet without a capsule leaves the collider at the prefab's size.
  if (auto own = Get<CapsuleCollider>()) {
    shape->SetRadius(own->Radius());
    shape->SetHeight(own->Height());
  }

  // The floor of 0.1 seconds keeps a row with 0 from resetting the collider in every frame.
  float interval = std::max(DataCharacterExtension::ConvertIntToTime(row->BodyAttackIntervalTime), 0.1f);
  _disposableBodyAttack = EveryFrame().Subscribe(this, [this, attacker, interval, timer = 0.0f]() mutable {
    _bodyCollider->SetActive(!_parentHero || !_parentHero->IsDie());
    timer += Time::Delta();
    if (timer < interval) return;
    // The surplus is dropped: with an interval of 0.5 and frames of 0.2 seconds, the reset comes
    // at 0.6.
    timer = 0;
    attacker->ResetCollider();
  });
}
