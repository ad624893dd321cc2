#include "ui/Ui.h"

#include "engine/core/TypeRegistry.h"
#include "ui/ability/AbilityTypes.h"
#include "ui/ascension/AscensionTypes.h"
#include "ui/chat/ChatTypes.h"
#include "ui/equipment/EquipmentTypes.h"
#include "ui/hero/HeroTypes.h"
#include "ui/items/ItemTypes.h"
#include "ui/kit/KitTypes.h"
#include "ui/main/MainTypes.h"
#include "ui/main/PanelManager.h"
#include "ui/main/stage/CharacterTextAnimationPanel.h"
#include "ui/mission/MissionTypes.h"
#include "ui/modes/ModeTypes.h"
#include "ui/modes/ranking/ServerEventView.h"
#include "ui/modes/ranking/TopRankerView.h"
#include "ui/reward/RewardTypes.h"
#include "ui/reward/result/ResultTypes.h"
#include "ui/settings/SettingTypes.h"
#include "ui/settings/account/ServerButton.h"
#include "ui/settings/account/ServerSelectPopup.h"
#include "ui/settings/account/TermOfServicePopup.h"
#include "ui/settings/account/UserNameChangePopup.h"
#include "ui/shop/ShopTypes.h"
#include "ui/skill/SkillTypes.h"

void Ui::RegisterTypes() {
  auto& types = TypeRegistry::Shared();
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
  types.Add<CharacterTextAnimationPanel>();
  types.Add<PanelManager>();
  types.Add<UserNameChangePopup, TermOfServicePopup, ServerButton, ServerSelectPopup, ServerSelectPopupItem>();
  types.Add<ServerEventView, ServerEventInfoPopup, TopRankerView, TopRankerViewItem>();
}
