#pragma once
#include <string_view>

#include "engine/core/Color.h"
#include "engine/core/Vector.h"

enum class E_AbilitySkillType : int32_t;
enum class E_Direction4 : int32_t;
enum class E_EquipSlot : int32_t;
enum class E_EquipType : int32_t;
enum class E_ItemType : int32_t;
enum class E_PayType : int32_t;
enum class E_ReinforceColor : int32_t;
enum class E_RoomStartPosition : int32_t;
enum class E_TimeEffect : int32_t;

/// How kinds, ids and names turn into each other. Currencies are items as well, but not each has all forms: mind that
/// energy has no id as a price and that hero points come back as a plain item.
struct ConstExtension {
  /// 0 where the kind is no currency.
  static int32_t ConvertItemId(E_PayType type);
  static int32_t ConvertItemId(E_ItemType type);
  /// `Item` for every id that is no currency.
  static E_PayType ConvertPayType(int32_t itemId);
  static E_ItemType ConvertyItemType(int32_t itemId);
  static E_ItemType ConvertItemType(E_PayType type);
  static E_ItemType ConvertItemType(std::string_view name);
  static bool IsCurrencyItemType(E_ItemType type);

  /// By name or number; `HeroSkill` for anything else.
  static E_AbilitySkillType ConvertAbilitySkillType(std::string_view name);
  /// `Ring` for every other name.
  static E_EquipSlot ConvertEquipSlot(std::string_view name);
  static E_EquipType ConvertEquipType(E_EquipSlot slot);

  static E_Direction4 ReverseDirection(E_Direction4 direction);
  static E_RoomStartPosition ConvertRoomStartPosition(E_Direction4 direction);
  static E_Direction4 ConvertDirection4(E_RoomStartPosition position);
  static Vec3 ConvertWorldVector(E_Direction4 direction);  ///< Over the ground.
  static Vec3 ConvertWorld2DVector(E_Direction4 direction);
  static Int2 ConvertWorld2DVectorInt(E_Direction4 direction);

  /// White for no colour.
  static Color ConvertColor(E_ReinforceColor color);
  /// Whether an effect takes away control: stun, freeze and snare.
  static bool IsCC(E_TimeEffect effect);
};
