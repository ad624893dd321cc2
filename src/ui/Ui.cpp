/*
 * Gathers the register functions of the ui features in one call. The one for abilities, for
 * example, adds its component classes to the shared `TypeRegistry`. A new feature with component
 * classes of its own needs its include and its call here.
 */
#include "ui/Ui.h"

#include "ui/ability/AbilityTypes.h"
#include "ui/ascension/AscensionTypes.h"
#include "ui/chat/ChatTypes.h"
#include "ui/equipment/EquipmentTypes.h"
#include "ui/hero/HeroTypes.h"
#include "ui/items/ItemTypes.h"
#include "ui/kit/KitTypes.h"
#include "ui/main/MainTypes.h"
#include "ui/mission/MissionTypes.h"
#include "ui/modes/ModeTypes.h"
#include "ui/reward/RewardTypes.h"
#include "ui/reward/result/ResultTypes.h"
#include "ui/settings/SettingTypes.h"
#include "ui/shop/ShopTypes.h"
#include "ui/skill/SkillTypes.h"

void Ui::RegisterTypes() {
  RegisterKitTypes();
  RegisterRewardTypes();
  RegisterMainTypes();
  RegisterHeroTypes();
  RegisterAscensionTypes();
  RegisterResultTypes();
  RegisterChatTypes();
  RegisterModeTypes();
  RegisterMissionTypes();
  RegisterItemTypes();
  RegisterSettingTypes();
  RegisterShopTypes();
  RegisterEquipmentTypes();
  RegisterAbilityTypes();
  RegisterSkillTypes();
}
