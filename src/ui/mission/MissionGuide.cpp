#include "ui/mission/MissionGuide.h"

#include "base/App.h"
#include "base/screen/SystemTextView.h"
#include "base/screen/TutorialBox.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/timer/DataContentsControl.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "engine/core/Waits.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/define/AppEnums.h"
#include "master/define/E_Contents.h"
#include "master/define/E_Localize.h"
#include "master/define/E_Mission.h"
#include "master/define/ItemEnums.h"
#include "ui/hero/CharacterPanel.h"
#include "ui/main/BattleUI.h"
#include "ui/main/controls/CommonMenuButtonView.h"
#include "ui/main/side/ContentsButton.h"
#include "ui/main/side/PatrolButtonView.h"
#include "ui/main/side/SideMenu.h"
#include "ui/main/stage/StageProgressInfoView.h"
#include "ui/modes/dungeon/DungeonMenu.h"
#include "ui/shop/ShopPanel.h"

namespace {
BattleUI& GuidedScreen() { return *BattleUI::Instance(); }

/// False while its content is closed.
bool Press(SideEntry entry) {
  const SideButton& button = GuidedScreen().Side(entry);
  if (ContentsButton::Refuses(button.GetNode())) return false;
  button.Button()->Click();
  return true;
}

void OpenTab(E_CommonMenu menu) { GuidedScreen().CommonMenu()->InvokeButton(menu); }

/// The hint waits for the tab's panel to come up, which may take as long as a save. Who taps again meanwhile gets no
/// second one: some open a window.
template <class Panel, class Hint>
Task<> OpenTabWithHint(E_CommonMenu menu, int32_t waitMs, Clock clock, Hint hint) {
  static bool isOnTheWay = false;
  if (isOnTheWay) co_return;
  const FlagScope onTheWay(isOnTheWay);
  OpenTab(menu);
  co_await DelayMs(waitMs, clock);
  co_await Until([] { return !BattleUI::Instance() || !GuidedScreen().Tabs().IsMainButtonLock(); });
  if (!BattleUI::Instance()) co_return;
  if (Handle<Panel> panel = GuidedScreen().Tabs().Find<Panel>(); panel && panel->IsShow()) hint(*panel);
}

template <class Hint>
Task<> OpenHeroTab(int32_t waitMs, Hint hint) {
  return OpenTabWithHint<CharacterPanel>(E_CommonMenu::Character, waitMs, Clock::Game, hint);
}

Task<> OpenShopAt(void (ShopPanel::*hint)()) {
  return OpenTabWithHint<ShopPanel>(E_CommonMenu::Shop, 300, Clock::Real, [hint](ShopPanel& shop) { (shop.*hint)(); });
}

Task<> PointAtEquipSlot(int32_t slot) {
  if (slot >= int32_t(E_EquipSlot::Ring)) co_return OpenTab(E_CommonMenu::Character);
  co_await OpenHeroTab(300, [slot](CharacterPanel& panel) { panel.PlayEquipTutorial(slot); });
}

Task<> PointFor(Handle<Node> pointer, int32_t ms) {
  pointer->SetActive(true);
  co_await DelayMs(ms, Clock::Real);
  if (pointer) pointer->SetActive(false);
}

Task<> PointAtBoss() {
  auto& ui = GuidedScreen();
  if (ui.StageProgress()->IsBossReady()) co_return co_await PointFor(ui.FirstTutorialBossButtonFocus(), 3000);
  ui.SystemText()->ShowTextAsync(E_Localize::TutorialPlayNormalFirstKill, 2.5f, E_FrameColor::Blue).Forget();
}

/// For the kinds that are done here, and those without a way.
Task<> GuideOnField(E_Mission kind) {
  switch (kind) {
    case E_Mission::MonsterKill:
    case E_Mission::MonsterCombo:
    case E_Mission::UserLevel: OpenTab(E_CommonMenu::Battle); break;
    case E_Mission::PlayNormal:
    case E_Mission::BossKill:
    case E_Mission::StageClearCount:
    case E_Mission::StageClearTarget:
    case E_Mission::StageClearTargetCount:
    case E_Mission::WorldClear:
    case E_Mission::WorldClearCount: co_await PointAtBoss(); break;
    case E_Mission::AutoBattle: co_await PointFor(GuidedScreen().TutorialAutoBattleFocus(), 3500); break;
    case E_Mission::UseSkill:
    case E_Mission::AutoSkill: co_await PointFor(GuidedScreen().TutorialAutoSkillFocus(), 3500); break;
    case E_Mission::FarmingDungeonClear: MissionGuide::ShowFarmingDungeon(); break;
    default: break;
  }
}

bool ShowChallengeTower(int32_t key) {
  if (ContentsButton::Refuses(E_Contents::Challenge)) return false;
  DungeonMenu::ShowChallengeTowerOf(key).Forget();
  return true;
}
}  // namespace

void MissionGuide::ShowFarmingDungeon() {
  if (ContentsButton::Refuses(E_Contents::Dungeon)) return;
  DungeonMenu::ShowFarmingDungeon().Forget();
}

Task<bool> MissionGuide::MoveAsync(Ref<UserMissionModel> mission, std::function<void()> bareField) {
  using enum E_Mission;
  auto& ui = GuidedScreen();
  const DataMission& data = *mission->Data();
  switch (data.Mission()) {
    case UpgradeEquip:
    case UpgradeEquipTarget:
    case ChangeEquip: co_await PointAtEquipSlot(data.Param()); break;
    case UpgradeEquipRubyLevel: co_await PointAtEquipSlot(int32_t(E_EquipSlot::Weapon)); break;
    case VarkelUpgrade:
      if (ContentsButton::Refuses(E_Contents::VarkelUpgrade)) co_return false;
      co_await OpenHeroTab(100, [](CharacterPanel& panel) { panel.ToturialVarkelBox()->Play(3).Forget(); });
      break;
    case CharacterGrowLevelUp: co_await OpenHeroTab(100, std::mem_fn(&CharacterPanel::PlayCharacterSelect)); break;
    case PetUpgradeTarget:
      co_await OpenHeroTab(100, [](CharacterPanel& panel) { panel.SelectPetAsync(0).Forget(); });
      break;
    case EquipSkill:
    case FusionEquip: OpenTab(E_CommonMenu::Fusion); break;
    case SkillUpgrade:
    case SkillUpgradeTarget:
    case SkillAwaken: OpenTab(E_CommonMenu::Skill); break;
    case UseShopEquip: co_await OpenShopAt(&ShopPanel::TutorialBoxGachaEquip); break;
    case UseShopSkill:
    case UseShopPet: co_await OpenShopAt(&ShopPanel::TutorialBoxGachaSkill); break;
    case UseGem:
    case UseEnergy:
    case UseShopPayGacha:
    case UseShopPackage:
    case UseShopPurchase:
    case PlayGacha: OpenTab(E_CommonMenu::Shop); break;
    case PlayLeague:
      if (ContentsButton::Refuses(E_Contents::League)) co_return false;
      OpenTab(E_CommonMenu::League);
      break;
    case Ascend:
    case AscendTarget:
    case UpgradeAscend:
    case UpgradeAscendTarget: co_return Press(SideEntry::Ascend);
    case PlayDungeon:
    case PlayDungeonGroup:
    case PlayChallenge:
    case PlayDefence:
    case PlayNoDieBoss:
    case PlayWorldType: co_return Press(SideEntry::Dungeon);
    case ChallengeTowerClear: co_return ShowChallengeTower(data.Param());
    case PlayRaid:
    case RaidCreate:
    case RaidJoin: co_return Press(SideEntry::Raid);
    case LabAbility: co_return Press(SideEntry::LabAbility);
    case Patrol:
      if (ContentsButton::Refuses(E_Contents::Patrol)) co_return false;
      ui.PatrolButtonView()->InvokeButton();
      break;
    case UseItem: ui.Side(SideEntry::ItemInventory).Click(); break;
    default:
      bareField();
      co_await GuideOnField(data.Mission());
      co_return false;
  }
  co_return true;
}
