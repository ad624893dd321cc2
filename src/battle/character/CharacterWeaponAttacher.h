#pragma once
#include <string>

#include "engine/scene/Component.h"

class DataEquipWeapon;
class Prefab;

/// Hangs the model of a weapon into a figure's hands: daggers into both, a bow into the left, all others into the
/// right. A hand is a node "vesk_weapon_root" or "vesk_weapon_root_left" with a child for each kind of weapon; the
/// figure's own weapon, "vesk_weapon_base", gives way.
class CharacterWeaponAttacher : public Component {
public:
  Task<> InitialzeAsync(Ref<DataEquipWeapon> dataEquipWeapon, Handle<Node> characterRoot);
  /// The same model stays where it is. Of changes that overlap, the last one counts.
  Task<> ChangeAsync(Ref<DataEquipWeapon> dataEquipWeapon);
  void Show();
  void Hide();

  const Ref<DataEquipWeapon>& Data() const { return _data; }
  const Handle<Node>& Weapon() const { return _weapon; }
  const Handle<Node>& Weapon_Left() const { return _weaponLeft; }

private:
  Ref<DataEquipWeapon> _data;
  Handle<Node> _weapon, _weaponLeft;
  Handle<Node> _weaponRoot, _weaponRoot_left, _baseWeapon;
  std::string _weaponKey;  // of the model that hangs there or is being loaded
  int32_t _changes = 0;
};
