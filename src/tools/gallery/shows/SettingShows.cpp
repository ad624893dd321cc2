#include "base/App.h"
#include "base/device/PerformanceController.h"
#include "base/device/ScreenResolutionController.h"
#include "base/device/UserAccount.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/RepositoryLogStore.h"
#include "domain/userdata/log/UserLogRepository.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "master/define/ItemEnums.h"
#include "master/text/Localize.h"
#include "tools/driver/Driver.h"
#include "tools/gallery/Gallery.h"
#include "ui/settings/LanguageSelectPopup.h"
#include "ui/settings/OptionListPopups.h"
#include "ui/settings/OptionsPopup.h"
#include "ui/settings/SettingPopup.h"
#include "ui/settings/account/CouponPopup.h"
#include "ui/settings/account/LogPopup.h"

namespace {

void ShowOwnLog(Driver& game) {
  auto log = New<UserLogUseCase>();
  log->Log(E_LogEvent::Login);
  log->GetItem(E_LogEvent::Coupon, New<DataRewardItem>(E_ItemType::Gem, 300));
  log->Log(E_LogEvent::SaveByManual);
  auto store = New<RepositoryLogStore>();
  store->Set(App::LogRepository());
  game.Open<LogPopup>(UserAccount::Instance()->Uid, store->GetAll(), 1);
  game.Wait(0.5);
}

}  // namespace

void AddSettingShows(Gallery& gallery) {
  gallery.Add("SettingPopup", [](Driver& game) { game.Open<SettingPopup>(PlaySession::CurrentUser(), false); });
  gallery.Add("SettingIngamePopup", [](Driver& game) { game.Open<SettingIngamePopup>(); });
  gallery.Add("CouponPopup", [](Driver& game) { game.Open<CouponPopup>(PlaySession::CurrentUser()); });
  gallery.Add("LanguageSelectPopup", [](Driver& game) { game.Open<LanguageSelectPopup>(Localize::Language()); });
  gallery.Add("GraphicsListPopup", [](Driver& game) {
    using enum PerformanceType;
    game.Open<GraphicsListPopup>(List<PerformanceType>{HighQuality, Default, LowQuality, BatterySave});
    game.Wait(1);
  });
  gallery.Add("ResolutionListPopup", [](Driver& game) {
    using enum ResolutionType;
    game.Open<ResolutionListPopup>(List<ResolutionType>{High, Middle, Low});
    game.Wait(1);
  });
  gallery.Add("LogPopup", ShowOwnLog);
}
