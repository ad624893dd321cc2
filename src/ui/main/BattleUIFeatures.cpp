#include "ui/ability/AbilityFeature.h"
#include "ui/ascension/AscensionTypes.h"
#include "ui/equipment/EquipmentTypes.h"
#include "ui/hero/HeroTypes.h"
#include "ui/items/ItemTypes.h"
#include "ui/main/BattleUI.h"
#include "ui/main/side/EventSelection.h"
#include "ui/mission/MissionTypes.h"
#include "ui/modes/ModeTypes.h"
#include "ui/settings/SettingTypes.h"
#include "ui/shop/ShopTypes.h"
#include "ui/skill/SkillTypes.h"

// Each feature brings its side buttons, badges and tabs to the main screen by one function of its own folder, called
// with one line: `WireShop(*this);`. See "The main screen" in docs/content.md.
void BattleUI::WireFeatures() {
  WireHeroes(*this);
  WireAscension(*this);
  WireMissions(*this);
  WireItems(*this);
  WireSettings(*this);
  WireModes(*this);
  EventSelection::Wire(*this);
  WireAbilities(*this);
  WireShop(*this);
  WireSkills(*this);
  WireEquipment(*this);
}
