/*
 * Supplies the ascension side of a shared upgrade window: which item pays, which statuses are
 * listed, and what happens when one is raised. The base class runs the window and calls these
 * overrides; a raise goes to the user data first, then to the hero, the running battle and the
 * log. A second button opens an exchange in which ascension points buy the status points spent
 * here.
 */
#include "ui/ascension/AscendStatusUpPopup.h"

#include "battle/root/BattleManager.h"
#include "domain/data/growth/DataAscendStatus.h"
#include "domain/rules/growth/Ascension.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/ascend/UserAscendStatusModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/text/Localize.h"
#include "ui/ascension/ExchangePopup.h"
#include "ui/kit/OpenWindow.h"

AscendStatusUpPopup::AscendStatusUpPopup()
    : AbilityUpgradePopup("AscendStatusUpPopupTab", E_Localize::MaxAscendStatus) {}

// Not a coroutine itself: the tab and the button are set up at the call, and the caller then
// awaits the base's task.
Task<> AscendStatusUpPopup::ShowAsync() {
  _tabX100->SetActive(GlobalConfigMaster::GetInt(E_GlobalConfig::AscendStatusX100) == 1);
  ButtonClickEventHelper::OnClickEvent(_exchange).Subscribe(this, [this] { return ExchangeAsync(); });
  return AbilityUpgradePopup::ShowAsync();
}

int32_t AscendStatusUpPopup::PointItem() const { return Ascension::StatusPointItem(); }

int32_t AscendStatusUpPopup::MostLevelsAtOnce() const {
  return GlobalConfigMaster::GetInt(E_GlobalConfig::AscendStatusX100Count);
}

List<Ref<DataAbilityUpgrade>> AscendStatusUpPopup::Upgrades() const {
  return New<UserAscendUpgradeUseCase>()->GetAllStatus().Select(
      [](auto& status) -> Ref<DataAbilityUpgrade> { return status->Data(); });
}

// An empty answer means the status counts. The check uses the account's own model, looked up by
// id, and not the row passed in.
std::string AscendStatusUpPopup::WhyUseless(const DataAbilityUpgrade& status) const {
  const UserAscendUpgradeUseCase upgrades;
  if (upgrades.Counts(*upgrades.GetModelStatus(status.Id())->Data())) return "";
  return Localize::WithArgs(Localize::Get("AscendStatusNeedsUpgrade"), status.Name());
}

void AscendStatusUpPopup::Raise(int32_t id, int32_t levels, int64_t price, const Ref<UserItemModel>& points) {
  auto upgrades = New<UserAscendUpgradeUseCase>();
  auto status = upgrades->GetModelStatus(id);
  status->Upgrade(levels, 0);
  upgrades->Update(status);
  // Comes after Update because the hero is rebuilt from the full lists read back here.
  PlaySession::CurrentHero()->UpdateAscendUpgrade(upgrades->GetAll(), upgrades->GetAllStatus());
  if (auto& battle = BattleManager::Instance()) battle->SendAscendStatus(id);
  // The log key joins id and step: id 12 raised by 10 gives 12010. Widening the id first keeps the
  // product in 64 bits.
  New<UserLogUseCase>()->UseItemStack(E_LogEvent::UseAscendStatus, price, points,
                                      int64_t{id} * 1000 + GetCurrentAddLevel(), {id, status->Level()});
}

Task<> AscendStatusUpPopup::ExchangeAsync() {
  co_await OpenWindow<ExchangePopup>(PointItem(), ConstExtension::ConvertItemId(E_ItemType::AscendPoint),
                                     GlobalConfigMaster::GetInt(E_GlobalConfig::AscendExchangeNeedCount),
                                     GlobalConfigMaster::GetInt(E_GlobalConfig::AscendExchangeBlockCount));
  // This window may have been destroyed while the exchange was open, so it is checked before it
  // redraws.
  if (!IsDestroyed()) UpdateView();
}
