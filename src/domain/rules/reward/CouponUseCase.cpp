#include "domain/rules/reward/CouponUseCase.h"

#include "base/App.h"
#include "base/device/UserAccount.h"
#include "base/time/NTP.h"
#include "domain/cloud/api/UserApi.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/DeviceManager.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/save/OpenClaim.h"
#include "engine/core/Log.h"
#include "engine/core/Numbers.h"
#include "framework/network/RequestRecords.h"

Task<Ref<DataRewardItem>> CouponUseCase::RedeemAsync(std::string code) {
  co_await FinishAsync();
  const int64_t attempt = App::Ntp()->UnixTimeMs();
  if (!OpenClaim::NoteNow(OpenClaim::Coupon, std::to_string(attempt) + " " + code))
    LogWarning("the attempt at a coupon won't outlive a restart");
  co_return co_await ConnectAsync(code, attempt, false);
}

Task<> CouponUseCase::FinishAsync() {
  const std::string claim = OpenClaim::Find(OpenClaim::Coupon);
  const size_t middle = claim.find(' ');
  if (middle == claim.npos) co_return;
  co_await ConnectAsync(claim.substr(middle + 1), ParseInt64(claim.substr(0, middle)).value_or(0), true);
}

Task<Ref<DataRewardItem>> CouponUseCase::ConnectAsync(std::string code, int64_t attempt, bool isQuiet) {
  auto request = New<Api::User::Coupon::Request>();
  request->Coupon = std::move(code);
  request->Device = UserAccount::Load()->Device;
  request->Session = App::Device()->SessionProof();
  request->Attempt = attempt;
  request->ErrorHandler = [isQuiet](const Error&) {
    OpenClaim::Drop(OpenClaim::Coupon);
    return isQuiet;
  };
  Ref<Api::User::Coupon::Response> response;
  try {
    response = co_await request->ConnectAsync();
  } catch (const CompletedException&) {
  }
  if (!response) co_return nullptr;

  OpenClaim::Drop(OpenClaim::Coupon);
  auto reward = New<DataRewardItem>(E_ItemType::Gem, response->Gem);
  New<RewardUseCase>(PlaySession::CurrentUser(), PlaySession::CurrentHero())->ApplyAndSave(reward);
  New<UserLogUseCase>()->GetItem(E_LogEvent::Coupon, reward);
  // The server has struck the code off: a login on another device would lose gems that only this one knows of.
  IBattleProgress::Current().SendToCloud().Forget();
  co_return reward;
}
