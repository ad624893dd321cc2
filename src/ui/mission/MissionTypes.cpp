/*
 * Registers the mission and patrol windows in the shared TypeRegistry, and ties two buttons of the
 * battle's UI to the windows they open.
 */
#include "ui/mission/MissionTypes.h"

#include "base/App.h"
#include "battle/root/BattleManager.h"
#include "engine/core/TypeRegistry.h"
#include "master/define/E_Contents.h"
#include "master/define/MissionEnums.h"
#include "ui/ability/LabAbilityPanel.h"
#include "ui/kit/OpenWindow.h"
#include "ui/main/BattleUI.h"
#include "ui/main/PanelManager.h"
#include "ui/main/side/PatrolButtonView.h"
#include "ui/main/side/SideMenu.h"
#include "ui/mission/MissionPopup.h"
#include "ui/mission/MissionPopupListView.h"
#include "ui/mission/OfflineRewardPopup.h"
#include "ui/mission/PatrolFastPopup.h"
#include "ui/mission/PatrolPopup.h"
#include "ui/mission/PatrolRewardView.h"
#include "ui/mission/RecoveryPopups.h"

void RegisterMissionTypes() {
  auto& types = TypeRegistry::Shared();
  types.Add<MissionPopup, MissionPopupListView, MissionPopupListViewItem>();
  types.Add<OfflineRewardPopup, PatrolPopup, PatrolFastPopup, PatrolRewardView>();
  types.Add<RecoverySelectPopup, RecoverySelectPopupItem, RecoveryChargePopup>();
}

void WireMissions(BattleUI& ui) {
  // Mission() is asked for at the touch, so the window gets what the battle has by then. The
  // handler holds ui by reference, so ui must outlive it.
  ui.Side("missions").Wire([&ui] { return OpenWindow<MissionPopup>(ui.Battle()->Mission()); });
  ui.PatrolButtonView()->Wire([]() -> Task<> {
    // Awaited first, so the patrol window opens only once the introduction has ended.
    co_await PanelManager::Instance()->IntroduceAsync(E_Contents::Patrol);
    co_await OpenWindow<PatrolPopup>();
  });
}
