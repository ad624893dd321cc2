/*
 * Takes the player from a mission to the place where it can be done. MoveAsync first turns down
 * what is closed or must wait for the end of a fight, then closes the lab and branches on the kind
 * of mission. Some kinds open a tab and wait to place a hint on its panel, many are sent by their
 * contents through LeadTo, and those done on the field have it cleared and then point at something
 * there. The result tells the caller whether its own window should still close.
 */
#include "ui/mission/MissionGuide.h"

#include "base/App.h"
#include "base/screen/SystemTextCanvas.h"
#include "base/screen/SystemTextView.h"
#include "base/screen/TutorialBox.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/mission/DataMission.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "engine/core/Waits.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/define/AppEnums.h"
#include "master/define/E_Contents.h"
#include "master/define/E_Localize.h"
#include "master/define/E_Mission.h"
#include "master/define/EquipEnums.h"
#include "ui/ability/LabAbilityPanel.h"
#include "ui/chat/ChatView.h"
#include "ui/hero/CharacterPanel.h"
#include "ui/hero/FightingHero.h"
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

void Press(const std::string& id) { GuidedScreen().Side(id).Click(); }

void OpenTab(E_CommonMenu menu) { GuidedScreen().CommonMenu()->InvokeButton(menu); }

/// The hint waits for the tab's panel to come up, which may take as long as a save. Who taps again meanwhile gets no
/// second one: some open a window.
template <class Panel, class Hint>
Task<> OpenTabWithHint(E_CommonMenu menu, int32_t waitMs, Clock clock, Hint hint) {
  // One flag exists for each pair of panel and hint types. The shop hints all come through the
  // lambda in OpenShopAt and so share one; hints with lambdas of their own don't hold each other
  // up.
  static bool isOnTheWay = false;
  if (isOnTheWay) co_return;
  // Released however the coroutine ends, also when a wait is cancelled; otherwise this hint would
  // never come again.
  const FlagScope onTheWay(isOnTheWay);
  OpenTab(menu);
  co_await DelayMs(waitMs, clock);
  // The screen may go during the wait, and GuidedScreen would then dereference nothing. So its
  // absence ends the wait too, and the next line leaves.
  co_await Until([] { return !BattleUI::Instance() || !GuidedScreen().Tabs().IsMainButtonLock(); });
  if (!BattleUI::Instance()) co_return;
  // The player may have gone to another tab meanwhile, so the hint is given only to a panel that
  // is there and shown.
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
  // From the ring upwards the tab opens without a sign.
  if (slot >= int32_t(E_EquipSlot::Ring)) co_return OpenTab(E_CommonMenu::Character);
  co_await MissionGuide::ShowEquipSlot(slot);
}

/// The weapon, unless that is too simple a piece to be worked on.
int32_t SlotWithWorks() {
  const auto& worn = PlaySession::CurrentHero()->Equips();
  // Empty slots are skipped, and the first worn piece with works wins. With a piece without works
  // in slot 0, nothing in slot 1 and works in slot 2, it gives 2.
  for (int32_t slot = 0; slot < worn.Count(); ++slot) {
    if (worn[slot] && worn[slot]->DataEquip()->HasWorks()) return slot;
  }
  return int32_t(E_EquipSlot::Weapon);
}

Task<> PointFor(Handle<Node> pointer, int32_t ms) {
  pointer->SetActive(true);
  co_await DelayMs(ms, Clock::Real);
  // The screen with the pointer may be gone after the wait.
  if (pointer) pointer->SetActive(false);
}

Task<> ShowLine(E_Localize text) { return GuidedScreen().SystemText()->ShowTextAsync(text, 2.5f, E_FrameColor::Blue); }

Task<> PointAtBoss() {
  auto& ui = GuidedScreen();
  // Until the boss is ready there is no button to tap, so a line of text has to do.
  if (ui.StageProgress()->IsBossReady()) co_return co_await PointFor(ui.FirstTutorialBossButtonFocus(), 3000);
  co_await ShowLine(E_Localize::TutorialPlayNormalFirstKill);
}

Task<> PointAtTraining() {
  return OpenHeroTab(100, [](CharacterPanel& panel) { panel.ToturialVarkelBox()->Play(3).Forget(); });
}

/// The way to each part of the game that is open.
Task<> LeadTo(E_Contents contents) {
  switch (contents) {
    case E_Contents::EquipFusion: co_return OpenTab(E_CommonMenu::Fusion);
    case E_Contents::Skill: co_return OpenTab(E_CommonMenu::Skill);
    case E_Contents::League: co_return OpenTab(E_CommonMenu::League);
    case E_Contents::Shop: co_return OpenTab(E_CommonMenu::Shop);
    case E_Contents::Chat: co_return GuidedScreen().ChatView()->Open();
    case E_Contents::Patrol:
    case E_Contents::PatrolFast: co_return GuidedScreen().PatrolButtonView()->InvokeButton();
    case E_Contents::Ascend:
    case E_Contents::DifficultyHard: co_return Press("ascend");
    case E_Contents::Dungeon:
    case E_Contents::Dungeon_1:
    case E_Contents::Dungeon_2:
    case E_Contents::DefenceDungeon:
    case E_Contents::NoDieBoss:
    // Not awaited, so that MoveAsync ends without waiting for the menu's own task.
    case E_Contents::Challenge: co_return DungeonMenu::Show(contents).Forget();
    case E_Contents::Raid: co_return Press("raid");
    case E_Contents::LabAbility: co_return Press("lab");
    case E_Contents::AdBuff: co_return Press("buffs");
    case E_Contents::GrowEventPass: co_return Press("growth");
    case E_Contents::MonthlyFee: co_return Press("monthly");
    case E_Contents::Ranking: co_return Press("ranking");
    case E_Contents::VarkelUpgrade:
    case E_Contents::VarkelAbilty: co_return co_await PointAtTraining();
    case E_Contents::EquipChangeSkillSystem:
    case E_Contents::EquipRubySystem:
    case E_Contents::EquipLegend:
    case E_Contents::EquipMythic:
    case E_Contents::EquipAbyss:
    case E_Contents::EquipRenewal: co_return co_await PointAtEquipSlot(SlotWithWorks());
    // Nothing is opened for these. As there is no default, the compiler can warn when a new
    // content is missing here.
    case E_Contents::Guild:
    case E_Contents::BattleTimeAccel:
    case E_Contents::Unknown: co_return;
  }
}

/// On the field there is only what the fight shows.
bool IsDoneInAFight(E_Mission kind) {
  return kind == E_Mission::UseSkill || kind == E_Mission::AutoSkill || kind == E_Mission::UseDash;
}

bool RefusesDuringAFight(E_Mission kind) {
  // A dash mission passes even in mid-fight; one that opens a tab, such as UseCoin, gets the
  // message and true.
  if (IsDoneInAFight(kind) || FightingHero::IsOnIdleStage()) return false;
  App::SystemTextCanvas()->ShowIntervalAuto(E_Localize::MissionGuideAfterFight, 0);  // the fight goes on meanwhile
  return true;
}

/// It lists missions too, and would lie over whatever they lead to.
void LeaveLab(const DataMission& mission) {
  // A login mission only brings up a message, so the lab may stay under it.
  const bool leadsAway = mission.Contents() != E_Contents::LabAbility && mission.Mission() != E_Mission::LoginCount;
  const auto lab = GuidedScreen().Panel()->Find<LabAbilityPanel>();
  if (lab && leadsAway) lab->HideAsync().Forget();
}
}  // namespace

void MissionGuide::ShowFarmingDungeon() {
  if (!ContentsButton::Refuses(E_Contents::Dungeon)) DungeonMenu::ShowFarmingDungeon().Forget();
}

Task<> MissionGuide::ShowEquipSlot(int32_t slot) {
  return OpenHeroTab(300, [slot](CharacterPanel& panel) { panel.PlayEquipTutorial(slot); });
}

/// Whatever is asked for, this decides first whether the player can go there now, and says why not.
Task<bool> MissionGuide::MoveAsync(Ref<UserMissionModel> mission, std::function<void()> bareField) {
  const DataMission& data = *mission->Data();
  // The order matters: a closed content is refused before the fight is looked at, so the player
  // isn't told to wait for something that wouldn't open anyway.
  if (ContentsButton::Refuses(data.Contents()) || RefusesDuringAFight(data.Mission())) co_return false;
  // After both checks, so that a refusal leaves the lab open.
  LeaveLab(data);

  auto& ui = GuidedScreen();
  switch (data.Mission()) {
    using enum E_Mission;
    case UpgradeEquip:
    case UpgradeEquipTarget:
    // The mission's parameter is the slot here, while UseCoin goes to the weapon.
    case ChangeEquip: co_await PointAtEquipSlot(data.Param()); break;
    case UseCoin: co_await PointAtEquipSlot(int32_t(E_EquipSlot::Weapon)); break;
    case CharacterGrowLevelUp: co_await OpenHeroTab(100, std::mem_fn(&CharacterPanel::PlayCharacterSelect)); break;
    case PetUpgradeTarget:
      co_await OpenHeroTab(100, [](CharacterPanel& panel) { panel.SelectPetAsync(0).Forget(); });
      break;
    case UseShopEquip:
    case GetEquip: co_await OpenShopAt(&ShopPanel::TutorialBoxGachaEquip); break;
    case UseShopSkill:
    case UseShopPet: co_await OpenShopAt(&ShopPanel::TutorialBoxGachaSkill); break;
    case ChallengeTowerClear: DungeonMenu::ShowChallengeTowerOf(data.Param()).Forget(); break;
    case FarmingDungeonClear: DungeonMenu::ShowFarmingDungeon().Forget(); break;
    case UseEnergy: co_await OpenShopAt(&ShopPanel::MoveToTradeShop); break;  // which is all that takes it
    case UseItem: Press("items"); break;

    case UseGem:
    case UseShopPayGacha:
    case UseShopPackage:
    case UseShopPurchase:
    case PlayGacha:
    case PlayLeague:
    case Ascend:
    case AscendTarget:
    case UpgradeAscend:
    case UpgradeAscendTarget:
    case PlayDungeon:
    case PlayDungeonGroup:
    case PlayChallenge:
    case PlayDefence:
    case PlayNoDieBoss:
    case PlayWorldType:
    case PlayRaid:
    case RaidCreate:
    case RaidJoin:
    case RankStage:
    case RankDefence:
    case RankNoDieBoss:
    case LabAbility:
    case Patrol:
    case VarkelUpgrade:
    case EquipSkill:
    case FusionEquip:
    case SkillUpgrade:
    case SkillUpgradeTarget:
    case SkillAwaken:
    case UpgradeEquipRubyLevel:
    case UpgradeLegend:
    case UpgradeMythic:
    case UpgradeAbyss:
    case UseEquipRenewal:
    // For these kinds the mission's contents decide the way. With contents of Raid, PlayRaid
    // presses "raid".
    case LookAt: co_await LeadTo(data.Contents()); break;

    // Done on the field, or by itself.
    case PlayNormal:
    case BossKill:
    case StageClearCount:
    case StageClearTarget:
    case StageClearTargetCount:
    case WorldClear:
    case WorldClearCount:
      // Whatever covers the field must go before the pointer is shown on it. In the branches with
      // this callback it has done the closing, hence false at their end.
      bareField();
      co_await PointAtBoss();
      co_return false;
    case AutoBattle:
      bareField();
      co_await PointFor(ui.TutorialAutoBattleFocus(), 3500);
      co_return false;
    case UseSkill:
    case AutoSkill:
      bareField();
      co_await PointFor(ui.TutorialAutoSkillFocus(), 3500);
      co_return false;
    case UseDash:
      bareField();
      co_await ShowLine(E_Localize::Tutorial_Dash);
      co_return false;
    case MonsterKill:
    case MonsterCombo:
    case UserLevel:
    case CharacterLevelUp:
      bareField();
      // The hint is about the field, so the battle tab has to be in front.
      OpenTab(E_CommonMenu::Battle);
      co_await ShowLine(E_Localize::MissionGuideFight);
      co_return false;
    // There is nowhere to go: the list stays open behind the message.
    case LoginCount: co_await PopupExtension::ShowOk(App::Popup(), E_Localize::MissionGuideTomorrow); co_return false;
  }
  // Reached by the kinds that led to another place, over which the list would otherwise lie.
  co_return true;
}
