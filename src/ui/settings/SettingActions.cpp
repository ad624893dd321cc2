/*
 * Carries out the actions of the settings: saving by hand, coupons, name, language, clearing the
 * cache and restarting. The last three ask first, with a warning if a battle would be lost, and
 * then run `PrepareForTitleAsync`, which ends in `GoToTitle`. With a window open that only sends
 * `_subjectClose`, and the scene changes in `WindowHasClosed`; without one it changes at once.
 * `_isSaving`, `_code` and `_toTitle` carry state between calls.
 */
#include "ui/settings/SettingActions.h"

#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "base/util/ProjectUtilFiles.h"
#include "battle/root/BattleManager.h"
#include "domain/cloud/database/DB_UserDataUseCase.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/cloud/report/DB_LogUseCase.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/world/DataWorld.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/ports/IScenes.h"
#include "domain/rules/pay/NickChangeUseCase.h"
#include "domain/rules/reward/CouponUseCase.h"
#include "domain/session/AppDomain.h"
#include "domain/session/MasterUpdater.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/stamp/UserTimeStampModel.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "engine/core/TypedCode.h"
#include "engine/core/Waits.h"
#include "framework/network/RequestRecords.h"
#include "framework/util/FlagScope.h"
#include "master/PassingMessage.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Language.h"
#include "master/define/E_Localize.h"
#include "master/define/E_TIMESTAMP.h"
#include "master/define/StageEnums.h"
#include "master/text/Localize.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/dialogs/SelectButtonPopup.h"
#include "ui/main/PanelManager.h"
#include "ui/settings/account/CouponPopup.h"
#include "ui/settings/account/UserNameChangePopup.h"

namespace {

Task<> TellToWait(double seconds) {
  return PopupExtension::ShowOkText(App::Popup(), Localize::GetWithArgs(E_Localize::SaveWait, seconds));
}

/// A fight may have begun behind the open window: the automatic battle goes on.
std::string WithLossOfBattle(E_Localize key) {
  const std::string question = Localize::Get(key);
  const BattleManager* battle = BattleManager::IsExist() ? &*BattleManager::Instance() : nullptr;
  if (!battle || battle->IsBossRushMode()) return question;     // the rush goes on
  if (battle->Phase() >= BattlePhase::Ending) return question;  // its result counts
  const Ref<DataWorld> world = battle->DataWorld();
  // Only a normal world can pass for parked: a league battle gets its warning whatever its stage
  // says.
  if (!world || (world->WorldType() == E_WorldType::Normal && world->IsParkingStage())) return question;
  const bool isLeague = world->WorldType() == E_WorldType::League;
  return question + "\n" + Localize::Get(isLeague ? "LeagueBattleLost" : "AskTitleInBattle");
}

/// The battle may end behind the question, or the next one begin.
Task<bool> AskWithLossOfBattle(E_Localize key) {
  // Takes a function, not a finished text, so that the question can be built anew while it stands.
  return AskWhileItHolds(App::Popup(), [key] { return WithLossOfBattle(key); });
}

}  // namespace

SettingActions::SettingActions(Ref<UserDataModel> user) : _user(std::move(user)) {}
SettingActions::~SettingActions() = default;

Task<> SettingActions::SaveAsync() {
  // A second press during a save is answered with a fixed 99, since the stamp to count from is set
  // only after the save.
  if (_isSaving) co_return co_await TellToWait(99);
  auto stamps = New<UserTimeStampUseCase>();
  auto stamp = stamps->GetModel(E_TIMESTAMP::DATA_SAVE_CUSTOM);
  if (!stamp->IsTimeAvailable()) co_return co_await TellToWait(stamp->GetRemainTimeTimespan().TotalSeconds());

  // Set only past both refusals, and cleared on every way out, early returns included.
  const FlagScope saving(_isSaving);
  if (App::Session()) {
    PlaySession::NoteAction("SettingPopup Save");
    if (!co_await IBattleProgress::Current().SaveRepository(true, true, true)) {
      // With the title already ahead the window just closes; otherwise the player is told about
      // the network. Both leave before the stamp, so a failed save doesn't start the wait for the
      // next one.
      if (IScenes::Current().IsTitleAhead()) co_return _subjectClose.Send();
      co_return co_await PopupExtension::ShowOk(App::Popup(), E_Localize::NEED_NETWORK_FUNC);
    }
    if (App::Firebase()->Remote()->GlobalInt()->DisableUserSaveManual == 0)
      co_await New<DB_UserDataUseCase>()->SaveBackupAsync(true);
  }
  stamp->Stamp();
  stamps->Update(stamp);
  New<UserLogUseCase>()->Log(E_LogEvent::SaveByManual);
  co_await New<DB_LogUseCase>()->SaveAsync(true, true);
  co_await PopupExtension::ShowOk(App::Popup(), "GameSaved");
}

Task<> SettingActions::RedeemCouponAsync() {
  if (!App::Session()) co_return;
  // The code typed last goes back into the popup, so one that brought nothing can be corrected. It
  // is cleared only once something was paid.
  _code = TypedCode(co_await OpenWindow<CouponPopup>(_user, _code));
  if (_code.empty()) co_return;
  const auto payments = co_await New<CouponUseCase>()->RedeemAsync(_code);
  if (!payments.empty()) _code.clear();
  for (auto& [of, gems] : payments) {
    const std::string title = payments.size() > 1 ? of : "";  // one from earlier may be among them
    co_await PanelManager::Instance()->ShowReward(PanelManager::AboveWindows(), gems, title);
  }
}

Task<> SettingActions::ChangeNickAsync() {
  if (!_user || !App::Session()) co_return co_await PopupExtension::ShowOk(App::Popup(), E_Localize::NeedToLogin);
  // Empty each time: whoever typed on behind a refused name would pay for both in one.
  const std::string nick = co_await OpenWindow<UserNameChangePopup>(_user->NickName(), false, std::string());
  if (nick.empty() || nick == _user->NickName()) co_return;
  const int32_t price = GlobalConfigMaster::GetInt(E_GlobalConfig::NicknameChangeGem);
  // Checked before the change is asked for. Exactly the price is enough: 100 gems pass for a price
  // of 100.
  if (_user->Gem() < price)
    co_return co_await PopupExtension::ShowOk(App::Popup(), E_Localize::SYSTEM_ERROR_NOT_ENOUGH_GEM);

  const auto change = New<NickChangeUseCase>();
  try {
    if (!co_await change->AskAsync(_user->NickName(), nick, price))
      co_return co_await PopupExtension::ShowOk(App::Popup(), E_Localize::NICKNAME_DUPLICATION_WRONG);
  } catch (const CompletedException&) {
    // `co_await` isn't allowed in a handler, so giving up has to be a plain call. No account
    // change is signalled.
    co_return change->GiveUp(_user->NickName());
  }
  if (!co_await change->TakeAsync(nick, price)) co_return;
  _subjectAccountChange.Send();
}

Task<> SettingActions::ChangeLanguageAsync() {
  // The place in this list is stored as `LanguageIndex` and cast to `E_Language`, so the names
  // must stand in the order of the enum's values.
  const List<std::string> names{Localize::Get(E_Localize::Eng, "English"), Localize::Get(E_Localize::Kor, "한국어"),
                                Localize::Get(E_Localize::Jpn, "日本語"), Localize::Get(E_Localize::Chn, "繁體中文")};
  const int32_t before = OptionSaveData::Instance()->LanguageIndex;
  const int32_t chosen =
      co_await OpenWindow<SelectButtonPopup>(Localize::Get(E_Localize::SYSTEM_SETTING_LANGUAGE), names, before, true);
  if (chosen == before) co_return;
  if (!co_await AskWithLossOfBattle(E_Localize::ASK_CHANGE_LANG)) co_return;
  // Written only after the yes, but before `PrepareForTitleAsync`, which may save the options and
  // go to the title at once.
  OptionSaveData::Instance()->LanguageIndex = chosen;
  PlaySession::NoteAction("Change Language");
  co_await PrepareForTitleAsync(false);
  App::Firebase()->Event()->ChangeLanguage(E_Language(chosen), E_Language(before));
}

Task<> SettingActions::ClearCacheAsync() {
  if (!co_await AskWithLossOfBattle(E_Localize::AskCacheClear)) co_return;
  PlaySession::NoteAction("Cache Clear");
  // Comes before the clearing, so that the battle has been left by the time the cache goes.
  co_await PrepareForTitleAsync(false);
  ProjectUtil::CacheClear();
  MasterUpdater::CopyShippedTables();
  co_await NextFrame();
  App::ClearCache();
}

std::string SettingActions::TitleQuestion() { return WithLossOfBattle(E_Localize::AskTitle); }
Task<bool> SettingActions::AskForTitleAsync() { return AskWithLossOfBattle(E_Localize::AskTitle); }

Task<> SettingActions::RestartAsync() {
  if (!co_await AskForTitleAsync()) co_return;
  PlaySession::NoteAction("Restart");
  co_await PrepareForTitleAsync(true);
  App::ClearCache();
}

Task<> SettingActions::PrepareForTitleAsync(bool saveServer) {
  if (App::Session()) {
    // The cloud save has to finish before the battle is left. Without a session both are skipped,
    // and only the way to the title remains.
    if (saveServer) co_await IBattleProgress::Current().SaveToCloud();
    IScenes::Current().LeaveBattle();
  }
  GoToTitle();
}

void SettingActions::GoToTitle() {
  _toTitle = true;
  // An open window has to close first; `_toTitle` makes `WindowHasClosed` finish the way.
  if (_hasWindow) return _subjectClose.Send();
  // With no window whose closing could save the options, they are saved here, before the scene
  // changes.
  OptionSaveData::Instance()->Save();
  IScenes::Current().ToTitle();
}

void SettingActions::WindowHasClosed() {
  // Lowered on an ordinary close too, so that a later `GoToTitle` changes the scene itself.
  _hasWindow = false;
  if (_toTitle) IScenes::Current().ToTitle();
}
