#include "domain/rules/pay/NickChangeUseCase.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "base/util/ProjectUtilText.h"
#include "domain/cloud/api/UserApi.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/session/DeviceManager.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/save/OpenClaim.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Numbers.h"
#include "engine/core/Waits.h"
#include "framework/network/RequestRecords.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"

namespace {
/// Price, present name and wanted one; empty where no change is under way.
std::vector<std::string> OpenChange() {
  const std::string claim = OpenClaim::Find(OpenClaim::Nick);
  return ProjectUtil::GetStringSplit(claim, claim.contains('\n') ? '\n' : ' ');  // earlier games wrote it in one line
}

void NoteChange(const std::string& current, const std::string& wanted, int32_t price) {
  if (!OpenClaim::NoteNow(OpenClaim::Nick, Format("{0}\n{1}\n{2}", price, current, wanted)))
    LogWarning("the attempt at a name won't outlive a restart");
}

/// Who stays in the game could neither speak nor join a raid before the next start: under the old name the server,
/// which may have given the new one, lets nobody.
Task<> FinishOnceOnlineAsync() {
  const std::string claim = OpenClaim::Find(OpenClaim::Nick);
  constexpr float patience = 20;
  do {
    co_await Delay(patience, Clock::Real);
    if (OpenClaim::Find(OpenClaim::Nick) != claim) co_return;  // the player has tried another one
    if (App::Device()->HasEnded()) co_return;                  // or plays elsewhere, and may have paid for one there
  } while (!App::Session() || !co_await App::Ntp()->CheckInternetAsync());
  co_await New<NickChangeUseCase>()->FinishAsync();
}

void AskForPresentName(const std::string& current) {
  NoteChange(current, current, 0);
  FinishOnceOnlineAsync().Forget();
}
}  // namespace

Task<bool> NickChangeUseCase::AskAsync(std::string current, std::string wanted, int32_t price) {
  NoteChange(current, wanted, price);
  auto request = New<Api::User::ChangeNick::Request>();
  request->CurrentNick = std::move(current);
  request->TargetNick = std::move(wanted);
  request->ErrorHandler = [](const Error&) {
    OpenClaim::Drop(OpenClaim::Nick);
    return false;
  };
  const auto response = co_await request->ConnectAsync();
  if (response->Code == 0) co_return true;
  OpenClaim::Drop(OpenClaim::Nick);
  co_return false;
}

void NickChangeUseCase::GiveUp(const std::string& current) {
  if (!OpenChange().empty()) AskForPresentName(current);
}

void NickChangeUseCase::Keep(const std::string& current) {
  if (OpenChange().empty()) AskForPresentName(current);  // else the server has just heard of the next one
}

Task<bool> NickChangeUseCase::TakeAsync(std::string nick, int32_t price) {
  OpenClaim::Drop(OpenClaim::Nick);
  const auto user = PlaySession::CurrentUser();
  if (price > 0 && !co_await New<PayUseCase>(user, false)->PayAsync(E_PayType::Gem, price)) co_return false;
  PlaySession::NoteAction("Change Nick " + user->NickName() + " > " + nick);
  user->SetUserName(nick);
  New<UserDataUseCase>()->Update(user);
  if (price > 0) New<UserLogUseCase>()->UseItem(E_LogEvent::UseChangeNick, E_ItemType::Gem, price, user->Gem());
  // The server has the name: who goes on elsewhere would find it there, and the gems too.
  IBattleProgress::Current().SendToCloud().Forget();
  co_return true;
}

Task<> NickChangeUseCase::FinishAsync() {
  const auto claim = OpenChange();
  if (claim.empty()) co_return;
  const auto user = PlaySession::CurrentUser();
  if (claim.size() != 3 || claim[1] != user->NickName()) co_return OpenClaim::Drop(OpenClaim::Nick);  // another's
  const std::string old = claim[1], wanted = claim[2];
  int32_t price = ParseInt32(claim[0]).value_or(0);
  try {
    if (user->Gem() < price) {  // spent since: the server, which may have given the name, takes it back
      price = 0;
      if (co_await AskAsync(old, old, price)) {
        co_await TakeAsync(old, price);
        co_return;
      }  // somebody else has the old one by now
    }
    if (co_await AskAsync(old, wanted, price)) co_await TakeAsync(wanted, price);
  } catch (const CompletedException&) {  // the next start tries again
  }
}
