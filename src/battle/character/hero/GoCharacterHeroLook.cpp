/*
 * Dresses the hero: rims and materials, the weapon and its motions, flying height, layers and HP
 * bar. _rimColor and _isLevitation carry a choice from one call to later ones. A change of weapon
 * takes the longest path: it halts him, waits for the new motions and the weapon, and sends him to
 * fight again.
 */
#include "base/App.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/CharacterWeaponAttacher.h"
#include "battle/character/CollisionEventHandler.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/hero/HeroControl.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/root/BattleManager.h"
#include "battle/view/overlay/FieldOverlay.h"
#include "battle/view/overlay/HeroHpBar.h"
#include "battle/view/overlay/HpGaugeBar.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "engine/core/Waits.h"
#include "engine/render/components/MeshRenderer.h"
#include "framework/assets/IAssetLoader.h"
#include "master/define/CharacterEnums.h"

namespace {
constexpr float OwnShadowRimSize = 1.82f, CrowdDepth = 8;
}

void GoCharacterHero::SetEnemy(E_Team team) {
  _myTeam = team;
  _control->ShowMark(false);
  // Kept for SetShadowRenderAsync, which sets the rim anew with this colour and so has to come
  // after SetEnemy to show it.
  _rimColor = CharacterLook::OpponentRimColor;
  _look->SetRestingRim(CharacterLook::OpponentRimSize, _rimColor);
  if (HpBar()) HpBar()->GetNode().Get<HeroHpBar>()->MarkOpponent();
}

Task<> GoCharacterHero::SetShadowRenderAsync(bool isMyTeam) {
  std::string path = isMyTeam ? "Material/ShadowMaterial" : "Material/ShadowMaterial_Enemy";
  auto material = co_await App::Loader()->LoadAsync<Material>(path);
  for (auto& renderer : CharacterModeling()->GetAllBelow<MeshRenderer>(true)) renderer->SetMaterial(0, material);
  _look->SetRestingRim(isMyTeam ? OwnShadowRimSize : CharacterLook::OpponentRimSize, _rimColor);
}

void GoCharacterHero::SetLevitationMode() {
  _isLevitation = true;
  TakeOwnHeight();
  // The layer is chosen by the team at this moment, so the team has to be set first.
  GetNode().SetLayer(_myTeam == E_Team::Player ? "PlayerFlying" : "EnemyFlying");
}

float GoCharacterHero::OwnHeight() const { return _isLevitation ? 1 : GoCharacterBase::OwnHeight(); }

void GoCharacterHero::HideCharacter() { CharacterRoot()->SetActive(false); }
void GoCharacterHero::ShowCharacter() { CharacterRoot()->SetActive(true); }

Task<> GoCharacterHero::ChangeNormalAsync() {
  _weaponAttacher->Show();
  CollisionEventHandler()->GetNode().SetLayer(_isLevitation ? "PlayerFlying" : "Player");
  ShowWeaponMotions();
  co_return;
}

Task<> GoCharacterHero::ChangeWeaponAsync(Ref<DataEquipWeapon> weapon) {
  // New motions begin upright: who has fallen takes them when he rises.
  if (IsDie()) co_await Until([this] { return IsDestroyed() || !IsDie(); });
  // The wait also ends when the hero is destroyed, and then his parts mustn't be touched.
  if (IsDestroyed()) co_return;
  // Ends what the old mode has begun, so that no attack plays on while its motions are exchanged;
  // AttackMode below leads out of Halted again.
  Enter(Mode::Halted);
  co_await TakeMotionsOfAsync(weapon);
  co_await _weaponAttacher->ChangeAsync(_dataHero->DataEquipWeapon());
  // Renderers that came with the new weapon lack the value that StandOut sets.
  StandOut();
  ShowWeaponMotions();
  AttackMode(true);
}

Task<> GoCharacterHero::TakeMotionsOfAsync(Ref<DataEquipWeapon> weapon) {
  co_await Animation()->ChangeAnimator(weapon->Animation(), _dataHero->ExWeaponAnimation());
  // The speed is applied again after a change of motions, both here and in ShowWeaponMotions.
  ApplyAttackSpeed(_statusHero->AtkSpeed());
}

/// A crowd or an effect close before the hero doesn't cover him.
void GoCharacterHero::StandOut() {
  for (auto& part : CharacterModeling()->GetAllBelow<MeshRenderer>(true)) {
    part->EditValues().SetFloat("_Nearness", CrowdDepth);
  }
}

void GoCharacterHero::ShowWeaponMotions() {
  Animation()->SetWeaponAnimation(_dataHero->DataEquipWeapon()->WeaponType());
  ApplyAttackSpeed(_statusHero->AtkSpeed());
}

Handle<HpGaugeBar> GoCharacterHero::CreateHpBar(Ref<DataCharacter>) {
  auto overlay = BattleManager::Instance()->Overlay();
  if (!overlay) return nullptr;
  auto bar = overlay->SpawnHeroHp(AsGaugeOwner());
  // Not kept in _growth, so the bar shows new levels even after IgnoreEventForBossStage, when
  // levelling no longer heals.
  _dataHero->OnLevelUp().Subscribe(this, [this, bar] { bar->UpdateLevel(_dataHero->Level()); });
  if (auto heroBar = bar->Get<HeroHpBar>(); heroBar && heroBar->DashView()) {
    // The dash view is handed _statusHero, so CreateStatusManager has to run before this. The bar
    // is returned without waiting for the view.
    heroBar->DashView()->InitializeAsync(_statusHero).Forget();
  }
  return bar;
}

Handle<Node> GoCharacterHero::HeadIconRoot() const { return HpBar() ? HpBar()->GetNode().Find("iconRoot") : nullptr; }
