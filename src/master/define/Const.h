/*
 * Gathers the texts and numbers by which code refers to tags, layers, assets, items, table groups
 * and server paths. Nothing here runs: the values are compile-time constants, so they can serve as
 * case labels, as `ConstExtension` uses the item ids to turn ids into kinds. Ids listed in one
 * such switch must differ. The texts are plain pointers, so compare them by content: == between
 * two of them compares addresses.
 */
#pragma once
#include <cstdint>

/// Fixed names and numbers that tables, assets and code share.
struct Const {
  // A prefix ends in an underscore, so the rest of the name follows directly: "voice_" and "01"
  // give "voice_01".
  static constexpr const char* PREFIX_VOICE = "voice_";
  static constexpr const char* PLAIN_MONO_ROOT_NAME = "plain_mono_";
  static constexpr int32_t MAX_LEVEL_MONSTER = 100;
  static constexpr int32_t MAX_REINFORCE_ENEMY_PROB = 800;

  // Tags of scene objects.
  static constexpr const char* TAG_Missile = "Missile";
  static constexpr const char* TAG_Player = "Player";
  static constexpr const char* TAG_Enemy = "Enemy";
  static constexpr const char* TAG_Neutral = "Neutral";
  static constexpr const char* TAG_Wall = "Wall";
  static constexpr const char* TAG_Obstacle = "Obstacle";
  static constexpr const char* TAG_Water = "Water";
  static constexpr const char* TAG_Trap = "Trap";
  static constexpr const char* TAG_Pet = "Pet";
  static constexpr const char* TAG_Supporter = "Supporter";

  // Layers of physics and drawing.
  static constexpr const char* LAYER_PlayerGhost = "PlayerGhost";
  static constexpr const char* LAYER_Player = "Player";
  static constexpr const char* LAYER_PlayerFlying = "PlayerFlying";
  // There is one enemy tag but five enemy layers. A test for this layer alone leaves out enemies
  // on the flying, fixed, water and shadowless ones.
  static constexpr const char* LAYER_Enemy = "Enemy";
  // The text has an underscore that the constant's name lacks.
  static constexpr const char* LAYER_EnemyNoShadow = "Enemy_NoShadow";
  static constexpr const char* LAYER_EnemyFlying = "EnemyFlying";
  static constexpr const char* LAYER_EnemyFixed = "EnemyFixed";
  static constexpr const char* LAYER_EnemyWalkOnTheWater = "EnemyWalkOnTheWater";
  static constexpr const char* LAYER_Missile = "Missile";
  static constexpr const char* LAYER_Neutral = "Neutral";
  static constexpr const char* LAYER_Pet = "Pet";
  static constexpr const char* LAYER_PetFlying = "PetFlying";
  static constexpr const char* LAYER_Supporter = "Supporter";
  static constexpr const char* SORTING_LAYER_STAGE_FIELDOBJECT = "StageFieldObject";

  // The screen that layouts are made for, and the tilt of the battle camera in degrees.
  static constexpr int32_t ReferenceScreenWidth = 1080;
  // Upright, 9 to 16: 1080 / 1920 = 0.5625.
  static constexpr int32_t ReferenceScreenHeight = 1920;
  static constexpr float WorldObjectAngleX = 0.0;
  static constexpr float WorldCameraAngleX = 50.0;

  // Names inside the atlases of stage assets.
  static constexpr const char* STAGE_ASSET_ATLAS_TILE_NAME = "Tile";
  static constexpr const char* STAGE_ASSET_TOP_NAME = "Top";
  static constexpr const char* STAGE_ASSET_BOTTOM_NAME = "Bottom";
  static constexpr const char* STAGE_ASSET_SIDE_LEFT_NAME = "SideLeft";
  static constexpr const char* STAGE_ASSET_SIDE_RIGHT_NAME = "SideRight";
  // The constant puts the top first, the text puts the side first: "SideLeftTop". The text is what
  // has to match the asset.
  static constexpr const char* STAGE_ASSET_SIDE_TOP_LEFT_NAME = "SideLeftTop";
  static constexpr const char* STAGE_ASSET_SIDE_TOP_RIGHT_NAME = "SideRightTop";
  static constexpr const char* STAGE_ASSET_ATLAS_SPRITE_NAME = "Sprites";
  static constexpr const char* STAGE_ASSET_BLOCK_NAME = "Block";

  // Sounds of hits.
  static constexpr const char* SE_HIT_PLAYER = "";
  static constexpr const char* SE_HIT_ENEMY = "hit_common_1";

  static constexpr const char* NC_KEY_AI_TARGET = "target";

  // Items that rules name: currencies first. 99 is both "continue" and "advert".
  static constexpr int32_t ITEM_ID_COIN = 1;
  static constexpr int32_t ITEM_ID_GEM = 2;
  // Separate from `ITEM_ID_GEM`: `ConstExtension` turns 2 into `Gem` and 999 into `PayGem`, so
  // code that means both kinds of gem has to check both ids.
  static constexpr int32_t ITEM_ID_PAY_GEM = 999;
  static constexpr int32_t ITEM_ID_GACHA_EQUIP = 1001;
  static constexpr int32_t ITEM_ID_GACHA_SKILL = 1002;
  static constexpr int32_t ITEM_ID_ASCEND_POINT = 3;
  static constexpr int32_t ITEM_ID_CONTINUE = 99;
  static constexpr int32_t ITEM_ID_RUBY = 5;
  static constexpr int32_t ITEM_ID_MILEAGE = 6;
  static constexpr int32_t ITEM_ID_VARKELPOINT = 7;
  // Known as an item but not as a price: `ConvertyItemType` turns 9 into `UserExp`, while
  // `ConvertPayType` turns it into `Item`.
  static constexpr int32_t ITEM_ID_EXP = 9;
  static constexpr int32_t ITEM_ID_ENERGY = 10;
  static constexpr int32_t ITEM_ID_RUBY_RESET = 1101;
  static constexpr int32_t ITEM_ID_ADS_REMOVE = 9001;
  // Shares its number with `ITEM_ID_CONTINUE`, so one switch cannot have a case for both: the
  // compiler rejects the duplicate. `ConvertPayType` lists this one, so 99 comes back as `Ads`
  // whichever of the two was meant.
  static constexpr int32_t ITEM_ID_ADS = 99;
  static constexpr int32_t ITEM_ID_COIN_BOOST = 1003;
  static constexpr int32_t ITEM_ID_EXP_BOOST = 1004;

  static constexpr int32_t BuildNumber_Major = 1;
  static constexpr int32_t BuildNumber_Minor = 0;
  // `StartUserMaster` has a field for each slot, `ActiveSkill1` to `ActiveSkill4`; a fifth slot
  // would have none there.
  static constexpr int32_t ActiveSkillSlotCount = 4;
  static constexpr int32_t MaxEquipGrade = 4;
  static constexpr int32_t LabAbilityMainGroupId = 1;
  static constexpr int32_t SKILL_ID_MUTEKI = 104;
  static constexpr int32_t MORE_TEX_ASCEND = 2001;

  // Groups of `SimpleLevelTableMaster` and, for VARKEL, of prices.
  static constexpr int32_t LV_TABLE_OVER_GRADE_ATTACK = 4001;
  // The groups for grade and for level run in the same order, 1000 apart: this one, 4002, pairs
  // with 5002.
  static constexpr int32_t LV_TABLE_OVER_GRADE_SKILL = 4002;
  static constexpr int32_t LV_TABLE_OVER_GRADE_HP = 4003;
  static constexpr int32_t LV_TABLE_OVER_GRADE_HP_RECOVER = 4004;
  static constexpr int32_t LV_TABLE_OVER_LEVEL_ATTACK = 5001;
  static constexpr int32_t LV_TABLE_OVER_LEVEL_SKILL = 5002;
  static constexpr int32_t LV_TABLE_OVER_LEVEL_HP = 5003;
  static constexpr int32_t LV_TABLE_OVER_LEVEL_HP_RECOVER = 5004;
  // These four follow the order of `E_EquipSlot`: `Weapon` is 0 there and 5101 here, `Boots` is 3
  // there and 5104 here. `Ring` and `Necklace` have no group in this list.
  static constexpr int32_t LV_TABLE_OVER_LEVEL_WEAPON_SUB = 5101;
  static constexpr int32_t LV_TABLE_OVER_LEVEL_HELMET_SUB = 5102;
  static constexpr int32_t LV_TABLE_OVER_LEVEL_ARMOR_SUB = 5103;
  static constexpr int32_t LV_TABLE_OVER_LEVEL_BOOTS_SUB = 5104;
  static constexpr int32_t TABLE_VARKEL_ABILITY_PRICE = 100;
  static constexpr int32_t TABLE_VARKEL_ABILITY_PROB = 101;

  static constexpr int32_t LEVEL_REWARD_ID_USER_LEVEL = 1;

  // Preferences that hold the version of downloaded content.
  static constexpr const char* MasterVersionKey = "MasterVersion";
  // The stored key differs from the constant's name. With another text, a version saved under the
  // present one would no longer be found.
  static constexpr const char* ContentBundleVersionKey = "AssetbundleVersion";

  // Paths of requests to the game server.
  static constexpr const char* Api = "live_qv/login";
  // Like the other paths, this has no leading slash, so whoever joins it to a server address has
  // to supply the separator.
  static constexpr const char* ApiCreate = "live_qv/create";
  // Receipts have one path per store, so the caller has to choose by the store that issued the
  // receipt.
  static constexpr const char* ApiPurchase_Apple = "live_qv/receipt_ios";
  static constexpr const char* ApiPurchase_Google = "live_qv/receipt_and";
  static constexpr const char* ApiChangeNick = "live_qv/change_nick";
  static constexpr const char* ApiCoupon = "live_qv/coupon";
};
