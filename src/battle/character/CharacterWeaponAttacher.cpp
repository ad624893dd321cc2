/*
 * Loads a weapon's model and hangs copies of it under the matching child of one or both hand
 * nodes. `InitialzeAsync` must come first, because it finds the hands; without a right hand node,
 * `ChangeAsync` does nothing. Loading takes time, so a counter lets only the latest change put its
 * model in place.
 */
#include "battle/character/CharacterWeaponAttacher.h"

#include "base/App.h"
#include "base/scene/TransformExtensions.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "engine/scene/Prefab.h"
#include "framework/assets/IAssetLoader.h"
#include "master/define/Const.h"
#include "master/define/EquipEnums.h"

namespace {
void ShowWeaponPart(const Handle<Node>& part, bool shows) {
  if (part) part->SetActive(shows);
}

Handle<Node> PutInHand(const Prefab& model, const Handle<Node>& hand, const DataEquipWeapon& weapon) {
  // A missing hand, or one without a child for this weapon, gives null and nothing is hung.
  Handle<Node> slot = hand ? hand->Child(weapon.GetWeaponTransformName()) : nullptr;
  if (!slot) return nullptr;
  Handle<Node> copy = model.CopyTo(*slot);
  TransformExtensions::ResetTransform(*copy, true);
  copy->SetLayer(Const::LAYER_Player, true);
  return copy;
}
}  // namespace

Task<> CharacterWeaponAttacher::InitialzeAsync(Ref<DataEquipWeapon> dataEquipWeapon, Handle<Node> characterRoot) {
  _data = dataEquipWeapon;
  _weaponRoot = characterRoot->Find("vesk_weapon_root");
  if (!_weaponRoot) co_return;
  _weaponRoot_left = characterRoot->Find("vesk_weapon_root_left");
  _baseWeapon = GetNode().Find("vesk_weapon_base");

  if (_data->Prefab().empty()) co_return ShowWeaponPart(_baseWeapon, false);
  if (_weaponRoot->Child(_data->GetWeaponTransformName())) co_await ChangeAsync(dataEquipWeapon);
}

Task<> CharacterWeaponAttacher::ChangeAsync(Ref<DataEquipWeapon> dataEquipWeapon) {
  if (!_weaponRoot) co_return;
  _data = dataEquipWeapon;
  // The key is set before loading begins, so asking again for a model still on its way doesn't
  // load it twice.
  if (!_weaponKey.empty() && _weaponKey == _data->Prefab()) co_return;

  int32_t change = ++_changes;
  if (_weapon) _weapon->Destroy();
  if (_weaponLeft) _weaponLeft->Destroy();
  _weaponKey = _data->Prefab();
  if (_weaponKey.empty()) co_return;

  ShowWeaponPart(_baseWeapon, false);
  auto model = co_await App::Loader()->LoadAsync<Prefab>("EquipWeapon/" + _weaponKey);
  // If change 2 starts while change 1 loads, change 1 finds 2 in the counter and leaves the hands
  // alone.
  if (change != _changes) co_return;
  // Without clearing the key, another try with the same weapon would count as done.
  if (!model) co_return _weaponKey.clear();

  E_WeaponType type = dataEquipWeapon->WeaponType();
  if (type != E_WeaponType::Bow) _weapon = PutInHand(*model, _weaponRoot, *dataEquipWeapon);
  if (type == E_WeaponType::Bow || type == E_WeaponType::Dagger) {
    _weaponLeft = PutInHand(*model, _weaponRoot_left, *dataEquipWeapon);
  }
}

void CharacterWeaponAttacher::Show() {
  ShowWeaponPart(_weaponRoot, true);
  ShowWeaponPart(_weaponRoot_left, true);
  // The figure's own weapon returns only if both hands are empty.
  ShowWeaponPart(_baseWeapon, !_weapon && !_weaponLeft);
}

void CharacterWeaponAttacher::Hide() {
  for (auto& part : {_weaponRoot, _weaponRoot_left, _baseWeapon}) ShowWeaponPart(part, false);
}
