/*
 * Switches automatic boss battles on and off. The visible mark is the state itself: ToggleAsync
 * reads it, sets the opposite through Initialize, tells the subscribers, and only then may show
 * the popups, one after the other.
 */
#include "ui/main/stage/AutoBossBattleButton.h"

#include "base/App.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/hero/FightingHero.h"

namespace {

Task<> WarnOfFullBagAsync() {
  int32_t count = UserEquipUseCase::GetEquipInventoryCount();
  int32_t limit = GlobalConfigMaster::GetInt(E_GlobalConfig::MaxEquipInventory);
  // With a rate of 0.9 and a limit of 200 the warning starts at 180 pieces.
  if (float(count) < GlobalConfigMaster::GetFloat(E_GlobalConfig::WarningEquipInventoryRate) * float(limit)) co_return;
  co_await PopupExtension::ShowOkText(
      App::Popup(), Localize::GetWithArgs(E_Localize::AutoBattleTipWithWarningInventory, count, limit));
}

Task<> ExplainToBeginnerAsync() {
  int32_t beginnerSeconds = GlobalConfigMaster::GetInt(E_GlobalConfig::ShowAutoBattleTipPlayTime);
  // From this play time on the tip isn't shown any more.
  if (PlaySession::CurrentUser()->PlayTime() >= beginnerSeconds) co_return;
  co_await PopupExtension::ShowOk(App::Popup(), E_Localize::AutoBattleTip, "",
                                  GlobalConfigMaster::GetInt(E_GlobalConfig::AutoBattleTipCloseTime));
}

}  // namespace

void AutoBossBattleButton::Initialize(bool isOn) {
  _txtAutoBattleOff->SetActive(true);
  _autoBattleMark->SetActive(isOn);
  _failMark->SetActive(false);
  // Every toggle comes through here as well, so the click is subscribed only once.
  if (_clicks.IsActive()) return;
  _clicks = ButtonClickEventHelper::OnClickEvent(_autoBattleButton).Subscribe(this, [this] { return ToggleAsync(); });
}

// With the mark hidden the next press counts as switching on, and Initialize then clears the fail
// mark.
void AutoBossBattleButton::SetFail() {
  _failMark->SetActive(true);
  _txtAutoBattleOff->SetActive(false);
  _autoBattleMark->SetActive(false);
}

Task<> AutoBossBattleButton::ToggleAsync() {
  const bool turnsOn = !_autoBattleMark->IsSelfActive();
  const bool speaks = turnsOn && FightingHero::IsOnIdleStage();  // a boss fight would go on behind a window, unseen
  // A failed check leaves the mark as it was and sends nothing. Switching off, or switching on
  // away from the idle stage, skips it.
  if (speaks && !UserEquipUseCase::CheckInventoryCount(true)) co_return;
  Initialize(turnsOn);
  _subjectToggle.Send(turnsOn);  // before the windows, behind which the battle may end
  if (!speaks) co_return;
  co_await WarnOfFullBagAsync();
  co_await ExplainToBeginnerAsync();
}
