/*
 * Enters the component classes of the main screen into the shared TypeRegistry with one call. The
 * headers above supply the classes that are named below as template arguments, and several headers
 * supply more than one of them. No component is created here and no state is kept; what the call
 * leaves behind lives in the registry.
 */
#include "ui/main/MainTypes.h"

#include "engine/core/TypeRegistry.h"
#include "ui/main/BattleUI.h"
#include "ui/main/CommonUIRootView.h"
#include "ui/main/MainPanelSwitch.h"
#include "ui/main/PanelManager.h"
#include "ui/main/controls/ActiveSkillButtonManager.h"
#include "ui/main/controls/BattlePauseView.h"
#include "ui/main/controls/CommonMenuButtonView.h"
#include "ui/main/controls/HeroSkillViews.h"
#include "ui/main/controls/ScreenSaverView.h"
#include "ui/main/hud/BattleSupporterView.h"
#include "ui/main/hud/CharacterTimeEffectView.h"
#include "ui/main/hud/ComboViews.h"
#include "ui/main/hud/QuestMissionView.h"
#include "ui/main/hud/TreasureInfoView.h"
#include "ui/main/hud/WayForFighters.h"
#include "ui/main/side/ContentsButton.h"
#include "ui/main/side/PatrolButtonView.h"
#include "ui/main/side/SceneHeaderView.h"
#include "ui/main/side/SideMenu.h"
#include "ui/main/side/SideNotificationView.h"
#include "ui/main/side/SideSubMenuBox.h"
#include "ui/main/side/UserInfoView.h"
#include "ui/main/stage/AutoBossBattleButton.h"
#include "ui/main/stage/CharacterTextAnimationPanel.h"
#include "ui/main/stage/StageBanners.h"
#include "ui/main/stage/StageCover.h"
#include "ui/main/stage/StageProgressInfoView.h"
#include "ui/main/stage/TopBars.h"
#include "ui/main/stage/WorldDifficultySelectPopup.h"

// A component added to this screen gets its header above and its name in one of these lists. The
// lists roughly follow the folders of the includes: the screen itself, controls, skills, stage,
// side and hud.
void RegisterMainTypes() {
  auto& types = TypeRegistry::Shared();
  // Taken by reference above, so that all the calls add to the one shared registry and not to a
  // copy.
  types.Add<BattleUI, MainPanelSwitch, PanelManager, CommonUIRootView>();
  types.Add<CommonMenuButtonView, CommonMenuButtonViewItem, BattlePauseView, ScreenSaverView>();
  types.Add<ActiveSkillButtonManager, ActiveSkillButtonView, GetSkillInfoView, HeroSkillLotteryView,
            HeroSkillLotteryViewItem>();
  types.Add<TopBars, StageCover, StageProgressInfoView, AutoBossBattleButton, BossWarning, BossRushSceneMoveAnimation,
            WorldDifficultySelectPopup, CharacterTextAnimationPanel>();
  types.Add<SideMenu, SideButton, SideSubMenuBox, SideNotificationView, SideNotificationViewItem, PatrolButtonView,
            ContentsButton, LocalizeTextLabel, UserInfoView, SceneHeaderView>();
  types.Add<QuestMissionView, WayForFighters, ComboKillView, MonsterComboView, CharacterTimeEffectView,
            CharacterTimeEffectViewItem, BattleSupporterGroupView, BattleSupporterView, TreasureInfoView,
            SanctuaryInfoView>();
}
