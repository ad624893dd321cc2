/*
 * Translates between price kinds, item kinds, item ids, names, directions and colours, without any
 * state of its own. Conversions between kinds and ids are written out as switches, each with its
 * own list of cases, so a new currency has to be added to each one that should know it. Enums that
 * share member names are matched through their text instead. Unknown input does not fail in these
 * functions: it ends in a fallback, which callers cannot tell from a real result of the same
 * value.
 */
#include "master/define/ConstExtension.h"

#include "engine/core/Numbers.h"
#include "master/define/CharacterEnums.h"
#include "master/define/Const.h"
#include "master/define/E_AbilitySkillType.h"
#include "master/define/E_TimeEffect.h"
#include "master/define/EquipEnums.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/define/StageEnums.h"

// Two kinds may share an id, so the way back is not exact: `CoinStage` gives 1, and
// `ConvertPayType` turns 1 into `Coin`.
int32_t ConstExtension::ConvertItemId(E_PayType type) {
  switch (type) {
    case E_PayType::Coin:
    case E_PayType::CoinStage: return Const::ITEM_ID_COIN;
    case E_PayType::Gem: return Const::ITEM_ID_GEM;
    case E_PayType::AscendPoint: return Const::ITEM_ID_ASCEND_POINT;
    case E_PayType::Ruby: return Const::ITEM_ID_RUBY;
    case E_PayType::Mileage: return Const::ITEM_ID_MILEAGE;
    case E_PayType::VarkelPoint: return Const::ITEM_ID_VARKELPOINT;
    case E_PayType::Ads: return Const::ITEM_ID_ADS;
    case E_PayType::PayGem: return Const::ITEM_ID_PAY_GEM;
    default: return 0;
  }
}

// Unlike the overload for prices, this one knows `UserExp` and `Energy`, which give 9 and 10.
int32_t ConstExtension::ConvertItemId(E_ItemType type) {
  switch (type) {
    case E_ItemType::Coin:
    case E_ItemType::CoinStage: return Const::ITEM_ID_COIN;
    case E_ItemType::Gem: return Const::ITEM_ID_GEM;
    case E_ItemType::AscendPoint: return Const::ITEM_ID_ASCEND_POINT;
    case E_ItemType::Ruby: return Const::ITEM_ID_RUBY;
    case E_ItemType::Mileage: return Const::ITEM_ID_MILEAGE;
    case E_ItemType::UserExp: return Const::ITEM_ID_EXP;
    case E_ItemType::Energy: return Const::ITEM_ID_ENERGY;
    case E_ItemType::PayGem: return Const::ITEM_ID_PAY_GEM;
    default: return 0;
  }
}

E_PayType ConstExtension::ConvertPayType(int32_t itemId) {
  switch (itemId) {
    case Const::ITEM_ID_COIN: return E_PayType::Coin;
    case Const::ITEM_ID_GEM: return E_PayType::Gem;
    case Const::ITEM_ID_ASCEND_POINT: return E_PayType::AscendPoint;
    case Const::ITEM_ID_RUBY: return E_PayType::Ruby;
    case Const::ITEM_ID_MILEAGE: return E_PayType::Mileage;
    case Const::ITEM_ID_ENERGY: return E_PayType::Energy;
    case Const::ITEM_ID_ADS: return E_PayType::Ads;
    case Const::ITEM_ID_PAY_GEM: return E_PayType::PayGem;
    default: return E_PayType::Item;
  }
}

// The cases differ from those of `ConvertPayType`: 9 is `UserExp` here but `Item` there, and 99 is
// `Item` here but `Ads` there.
E_ItemType ConstExtension::ConvertyItemType(int32_t itemId) {
  switch (itemId) {
    case Const::ITEM_ID_COIN: return E_ItemType::Coin;
    case Const::ITEM_ID_GEM: return E_ItemType::Gem;
    case Const::ITEM_ID_ASCEND_POINT: return E_ItemType::AscendPoint;
    case Const::ITEM_ID_RUBY: return E_ItemType::Ruby;
    case Const::ITEM_ID_MILEAGE: return E_ItemType::Mileage;
    case Const::ITEM_ID_EXP: return E_ItemType::UserExp;
    case Const::ITEM_ID_ENERGY: return E_ItemType::Energy;
    case Const::ITEM_ID_PAY_GEM: return E_ItemType::PayGem;
    default: return E_ItemType::Item;
  }
}

// Goes from kind to kind without an id in between. Kinds that are not listed, `Ads` among them,
// become `Item`.
E_ItemType ConstExtension::ConvertItemType(E_PayType type) {
  switch (type) {
    case E_PayType::Gem: return E_ItemType::Gem;
    case E_PayType::Coin: return E_ItemType::Coin;
    case E_PayType::AscendPoint: return E_ItemType::AscendPoint;
    case E_PayType::Ruby: return E_ItemType::Ruby;
    case E_PayType::Mileage: return E_ItemType::Mileage;
    case E_PayType::PayGem: return E_ItemType::PayGem;
    case E_PayType::Energy: return E_ItemType::Energy;
    default: return E_ItemType::Item;
  }
}

E_ItemType ConstExtension::ConvertItemType(std::string_view name) { return ParseEnum(name, E_ItemType::Item); }

// A narrower set than the kinds that have an id: `PayGem`, `Energy` and `UserExp` convert to ids
// but do not count here.
bool ConstExtension::IsCurrencyItemType(E_ItemType type) {
  return type == E_ItemType::Coin || type == E_ItemType::Gem || type == E_ItemType::Ruby ||
         type == E_ItemType::AscendPoint || type == E_ItemType::Mileage;
}

E_AbilitySkillType ConstExtension::ConvertAbilitySkillType(std::string_view name) {
  // Numbers go first, since tables may hold either form: "1" gives `StatusByLevel`, just as its
  // name does.
  if (auto number = ParseInt32(name)) return E_AbilitySkillType(*number);
  return ParseEnum(name, E_AbilitySkillType::HeroSkill);
}

E_EquipSlot ConstExtension::ConvertEquipSlot(std::string_view name) {
  E_EquipSlot slot = ParseEnum(name, E_EquipSlot::Ring);
  // `MaxSlot` is a member, so its name parses like a slot's, yet it is only a bound. `Rune` stands
  // after it and passes unchanged.
  return slot == E_EquipSlot::MaxSlot ? E_EquipSlot::Ring : slot;
}

// Goes by name because the numbers part after `Necklace`: `Rune` is 7 as a slot but 6 as a type,
// and a cast would turn `MaxSlot`, 6, into `Rune`. By name, `MaxSlot` finds no partner and gives
// `Weapon`.
E_EquipType ConstExtension::ConvertEquipType(E_EquipSlot slot) { return ParseEnum(ToText(slot), E_EquipType::Weapon); }

E_Direction4 ConstExtension::ReverseDirection(E_Direction4 direction) {
  switch (direction) {
    case E_Direction4::Up: return E_Direction4::Down;
    case E_Direction4::Left: return E_Direction4::Right;
    case E_Direction4::Right: return E_Direction4::Left;
    // `Down` arrives here, as does any value outside the four directions.
    default: return E_Direction4::Up;
  }
}

// Relies on both enums spelling their members alike. Renaming one in a single enum still compiles,
// but that direction then gives `Center`.
E_RoomStartPosition ConstExtension::ConvertRoomStartPosition(E_Direction4 direction) {
  return ParseEnum(ToText(direction), E_RoomStartPosition::Center);
}

E_Direction4 ConstExtension::ConvertDirection4(E_RoomStartPosition position) {
  // A position without a direction of the same name gives `Up`.
  return ParseEnum(ToText(position), E_Direction4::Up);
}

// The base of both vector forms below: a step of length one, with y growing upwards. The zero step
// for an unknown direction passes on to them.
Int2 ConstExtension::ConvertWorld2DVectorInt(E_Direction4 direction) {
  switch (direction) {
    case E_Direction4::Up: return {0, 1};
    case E_Direction4::Down: return {0, -1};
    case E_Direction4::Left: return {-1, 0};
    case E_Direction4::Right: return {1, 0};
    default: return {0, 0};
  }
}

Vec3 ConstExtension::ConvertWorld2DVector(E_Direction4 direction) {
  Int2 plane = ConvertWorld2DVectorInt(direction);
  return {plane.x, plane.y, 0};
}

Vec3 ConstExtension::ConvertWorldVector(E_Direction4 direction) {
  Int2 plane = ConvertWorld2DVectorInt(direction);
  // The plane's y becomes depth: `Up` is {0, 1} in the plane and {0, 0, 1} over the ground, where
  // `ConvertWorld2DVector` gives {0, 1, 0}.
  return {plane.x, 0, plane.y};
}

Color ConstExtension::ConvertColor(E_ReinforceColor color) {
  switch (color) {
    case E_ReinforceColor::Blue: return Color::Hex(0x0000FF);
    case E_ReinforceColor::Red: return Color::Hex(0xFF0000);
    case E_ReinforceColor::Green: return Color::Hex(0x00FF00);
    // Not the pure colour: 0xFFEB04 is red 255, green 235 and blue 4.
    case E_ReinforceColor::Yellow: return Color::Hex(0xFFEB04);
    case E_ReinforceColor::Orange: return Color::Hex(0xFF8000);
    case E_ReinforceColor::Cyan: return Color::Hex(0x00FFFF);
    case E_ReinforceColor::Puple: return Color::Hex(0xB500FF);
    default: return {};
  }
}

// The effects are named one by one, so a new one that takes away control counts only once it is
// added here.
bool ConstExtension::IsCC(E_TimeEffect effect) {
  return effect == E_TimeEffect::Stun || effect == E_TimeEffect::Freeze || effect == E_TimeEffect::Snare;
}
