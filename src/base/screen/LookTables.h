/*
 * Gives each kind of picture or colour a table type of its own, while the lookup comes from the
 * base templates. Each class hands itself to its base as the first argument, so tables with the
 * same key type, such as those by `int32_t`, still have separate bases.
 */
#pragma once
#include "framework/ui/tables/ColorTableBase.h"
#include "framework/ui/tables/SpriteTableBase.h"

// Declared without their values, which spares this header their definitions; whoever names a value
// includes the definition. The underlying type given here has to be the one in the definition, or
// the two don't compile together.
enum class E_ActiveSkillCategory : int32_t;
enum class E_AscendUpgradeType : int32_t;
enum class E_CharacterStatus : int32_t;
enum class E_Language : int32_t;
enum class E_MainSkillSlot : int32_t;
enum class E_PayType : int32_t;
enum class E_RandomAbilitySlot : int32_t;
enum class E_RoomType : int32_t;
enum class E_WeaponType : int32_t;

// The picture or colour of each kind of thing, so that no view names art itself: `PayIconTable::Get()[E_PayType::Gem]`.

class AscendUpgradeTypeTable : public SpriteTableBase<AscendUpgradeTypeTable, E_AscendUpgradeType> {};
class CommonIconTable : public SpriteTableBase<CommonIconTable, E_CharacterStatus> {};
/// By the grade less one.
class EquipFrameTable : public SpriteTableBase<EquipFrameTable, int32_t> {};
/// By the grade itself.
class EquipRuneFrameTable : public SpriteTableBase<EquipRuneFrameTable, int32_t> {};
class EquipWeaponIconTable : public SpriteTableBase<EquipWeaponIconTable, E_WeaponType> {};
class LanguageIconTable : public SpriteTableBase<LanguageIconTable, E_Language> {};
class PayIconTable : public SpriteTableBase<PayIconTable, E_PayType> {};
/// By the number of the `E_RandomAbilitySlot`.
class RandomAbilityFrameTable : public SpriteTableBase<RandomAbilityFrameTable, int32_t> {};
class SkillSlotTypeIconTable : public SpriteTableBase<SkillSlotTypeIconTable, E_MainSkillSlot> {};
class StageRoomTypeIconTable : public SpriteTableBase<StageRoomTypeIconTable, E_RoomType> {};

class ActiveSkillColorTable : public ColorTableBase<ActiveSkillColorTable, E_ActiveSkillCategory> {};
// Takes the enum itself, where `RandomAbilityFrameTable` takes the slot's number.
class RandomAbilityTypeColorTable : public ColorTableBase<RandomAbilityTypeColorTable, E_RandomAbilitySlot> {};
class SkillGradeColorTable : public ColorTableBase<SkillGradeColorTable, int32_t> {};
