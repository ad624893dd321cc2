/*
 * Pins down how ConstExtension turns ids, names and enum values into one another, with plain calls
 * that need no tables or fixture. What has no counterpart gives a fallback value and no error, so
 * a caller can't tell it from a real match. For the same reason the way from an id to a kind and
 * back may not end where it began, while directions do survive the round trip.
 */
#include "master/define/ConstExtension.h"
#include "master/define/E_AbilitySkillType.h"
#include "master/define/EquipEnums.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/define/StageEnums.h"

#include <gtest/gtest.h>

TEST(ConstExtension, CurrenciesTurnIntoItemsAndBackWhereBothKnowThem) {
  struct Row {
    int32_t id;
    E_PayType pay;
    E_ItemType item;
  };
  // Different ids can share a pay type: 7 and 9 both give Item, though 9 is UserExp as an item.
  // The other way round, 99 is Ads as a pay type but only the general Item as an item.
  for (auto [id, pay, item] : {Row{1, E_PayType::Coin, E_ItemType::Coin},
                               {6, E_PayType::Mileage, E_ItemType::Mileage},
                               {7, E_PayType::Item, E_ItemType::Item},
                               {9, E_PayType::Item, E_ItemType::UserExp},
                               {10, E_PayType::Energy, E_ItemType::Energy},
                               {99, E_PayType::Ads, E_ItemType::Item},
                               {999, E_PayType::PayGem, E_ItemType::PayGem}}) {
    EXPECT_EQ(ConstExtension::ConvertPayType(id), pay) << id;
    EXPECT_EQ(ConstExtension::ConvertyItemType(id), item) << id;
  }
  EXPECT_EQ(ConstExtension::ConvertItemId(E_PayType::VarkelPoint), 7);
  // Id 10 gives the pay type Energy, but that pay type gives 0; only the item type leads back to
  // 10.
  EXPECT_EQ(ConstExtension::ConvertItemId(E_PayType::Energy), 0);
  EXPECT_EQ(ConstExtension::ConvertItemId(E_ItemType::Energy), 10);
}

TEST(ConstExtension, NamesThatNobodyKnowsBecomeTheUsualKind) {
  EXPECT_EQ(ConstExtension::ConvertEquipSlot("Rune"), E_EquipSlot::Rune);
  EXPECT_EQ(ConstExtension::ConvertEquipSlot("weapon"), E_EquipSlot::Ring);
  // MaxSlot is a member of the enum, yet its name isn't taken for a slot. The fallbacks differ: an
  // unknown name becomes the slot Ring, but MaxSlot becomes the type Weapon.
  EXPECT_EQ(ConstExtension::ConvertEquipSlot("MaxSlot"), E_EquipSlot::Ring);
  EXPECT_EQ(ConstExtension::ConvertEquipType(E_EquipSlot::Rune), E_EquipType::Rune);
  EXPECT_EQ(ConstExtension::ConvertEquipType(E_EquipSlot::MaxSlot), E_EquipType::Weapon);
  EXPECT_EQ(ConstExtension::ConvertAbilitySkillType(""), E_AbilitySkillType::HeroSkill);
  EXPECT_EQ(ConstExtension::ConvertAbilitySkillType("4"), E_AbilitySkillType::DamageReduce);
}

TEST(ConstExtension, DirectionsKeepTheirSide) {
  for (auto direction : {E_Direction4::Up, E_Direction4::Down, E_Direction4::Left, E_Direction4::Right}) {
    auto back = ConstExtension::ReverseDirection(direction);
    EXPECT_EQ(ConstExtension::ReverseDirection(back), direction);
    EXPECT_EQ(ConstExtension::ConvertWorldVector(back), -ConstExtension::ConvertWorldVector(direction));
    EXPECT_EQ(ConstExtension::ConvertDirection4(ConstExtension::ConvertRoomStartPosition(direction)), direction);
  }
  // The loop above would also pass if all directions were turned by the same angle; this ties Up
  // to Forward.
  EXPECT_EQ(ConstExtension::ConvertWorldVector(E_Direction4::Up), Forward);
}
