#include "ui/modes/raid/RaidMenu.h"

#include "base/App.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/data/raid/DataRaidRoom.h"
#include "domain/session/PlaySession.h"
#include "engine/core/TypeRegistry.h"
#include "engine/core/Waits.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/define/E_Contents.h"
#include "master/define/E_Localize.h"
#include "ui/kit/OpenWindow.h"
#include "ui/main/BattleUI.h"
#include "ui/main/PanelManager.h"
#include "ui/main/side/SideMenu.h"
#include "ui/main/side/SideNotificationView.h"
#include "ui/modes/raid/RaidCards.h"
#include "ui/modes/raid/RaidCreatePopup.h"
#include "ui/modes/raid/RaidListPopup.h"
#include "ui/modes/raid/RaidPanel.h"
#include "ui/modes/raid/SideNotificationRaid.h"

namespace {
/// On a slow line a second tap must not ask again, or tell again that nobody answers.
Task<> EnterRaidsAsync() {
  static bool isOnTheWay = false;
  if (isOnTheWay) co_return;
  const FlagScope onTheWay(isOnTheWay);
  co_await PanelManager::Instance()->IntroduceAsync(E_Contents::Raid);
  // The line may have been down at the login. Another room would have the player forget theirs, with what it owes them.
  if (!co_await App::Raid()->ReturnAsync())
    co_return co_await PopupExtension::ShowOk(App::Popup(), E_Localize::NEED_NETWORK_FUNC);
  auto room = App::Raid()->CurrentRoomInfo();
  if (!room) room = co_await OpenWindow<RaidListPopup>(PlaySession::CurrentUser(), PlaySession::CurrentHero());
  co_await RaidMenu::ShowRaidPanel(room);
}

/// The raid is over, and the player hasn't come yet for what it has brought them.
bool IsRaidEndWaiting() {
  const RaidManager& raid = *App::Raid();
  return !raid.IsRewarded() && (raid.CurrentRoomInfo()->IsClear() || raid.IsRaidFailed());
}
}  // namespace

void RaidMenu::RegisterTypes() {
  TypeRegistry::Shared()
      .Add<RaidPanel, RaidPanelBattleRoomBoss, RaidPanelBattleRoomItem, RaidPanelUserItem, RaidListPopup,
           RaidListPopupListView, RaidListPopupListViewItem, RaidCreatePopup, RaidBattleReadyPopup,
           SideNotificationRaid>();
}

void RaidMenu::Wire(BattleUI& ui) {
  ui.Side("raid").Wire(EnterRaidsAsync);
  Interval(1, Clock::Real).Subscribe(&ui, [&ui](int64_t) { ui.Side("raid").SetNew(IsRaidEndWaiting()); });
  ui.SideNotification()->RaidButton()->Get<SideNotificationRaid>()->Initialize();
  ui.SideNotification()->OnClickRaid().Subscribe(&ui, EnterRaidsAsync);
}

Task<> RaidMenu::ShowRaidPanel(Ref<DataRaidRoom> room) {
  if (!room || !room->Master()) co_return;
  const Handle<PanelManager> panels = PanelManager::Instance();
  if (!co_await App::Raid()->WaitUntilKnownAsync())
    co_return co_await PopupExtension::ShowOk(App::Popup(), E_Localize::NEED_NETWORK_FUNC);
  co_await PanelManager::UntilUncoveredAsync();
  if (panels) co_await panels->Show<RaidPanel>(room);
}
