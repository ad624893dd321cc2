#include "domain/rules/reward/CouponUseCase.h"

#include <algorithm>
#include <cctype>

#include "base/App.h"
#include "base/device/UserAccount.h"
#include "base/time/NTP.h"
#include "domain/cloud/api/UserApi.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/DeviceManager.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/save/OpenClaim.h"
#include "engine/core/Log.h"
#include "engine/core/Numbers.h"
#include "framework/network/RequestRecords.h"
#include "master/define/ItemEnums.h"

namespace {
/// A claim is the time of the first attempt, and the code. Capital letters don't count, as for the server.
bool IsFor(std::string_view claim, std::string_view code) {
  const size_t middle = claim.find(' ');
  const auto upper = [](unsigned char c) { return std::toupper(c); };
  return middle != std::string_view::npos && std::ranges::equal(claim.substr(middle + 1), code, {}, upper, upper);
}

/// The save remembers each that was paid, among the gifts. The claim itself stays on the device: where another one has
/// gone on from an earlier save, the gems are owed once more.
std::string MarkOf(const std::string& claim) { return "Coupon " + claim; }

std::string FindOwed() {
  const std::string claim = OpenClaim::Find(OpenClaim::Coupon);
  return claim.contains(' ') && !PlaySession::CurrentUser()->IsGiftOpened(MarkOf(claim)) ? claim : "";
}
}  // namespace

Task<Ref<DataRewardItem>> CouponUseCase::RedeemAsync(std::string code) {
  // The same code once more goes on with the earlier attempt: that may have used it up, and only its answer was lost.
  if (const std::string open = FindOwed(); IsFor(open, code)) co_return co_await ConnectAsync(open, false);
  co_await FinishAsync();
  // The device notes only one: where that can't be finished yet, the player hears why.
  if (const std::string open = FindOwed(); !open.empty()) co_return co_await ConnectAsync(open, false);
  const std::string claim = std::to_string(App::Ntp()->UnixTimeMs()) + " " + code;
  if (!OpenClaim::NoteNow(OpenClaim::Coupon, claim)) LogWarning("the attempt at a coupon won't outlive a restart");
  co_return co_await ConnectAsync(claim, false);
}

Task<> CouponUseCase::FinishAsync() {
  if (const std::string claim = FindOwed(); !claim.empty()) co_await ConnectAsync(claim, true);
}

Task<Ref<DataRewardItem>> CouponUseCase::ConnectAsync(std::string claim, bool isQuiet) {
  const size_t middle = claim.find(' ');
  auto request = New<Api::User::Coupon::Request>();
  request->Coupon = claim.substr(middle + 1);
  request->Device = UserAccount::Load()->Device;
  request->Session = App::Device()->SessionProof();
  request->Attempt = ParseInt64(claim.substr(0, middle)).value_or(0);
  request->ErrorHandler = [isQuiet](const Error& error) {
    // A login elsewhere is no word about the coupon, which an earlier attempt may have used up.
    if (error.Code != uint32_t(ErrorCode::UnknownError)) OpenClaim::Drop(OpenClaim::Coupon);
    return isQuiet;
  };
  Ref<Api::User::Coupon::Response> response;
  try {
    response = co_await request->ConnectAsync();
  } catch (const CompletedException&) {
  }
  // Between two logins it stays owed: nobody goes on from the state that would have the gems.
  const auto user = PlaySession::CurrentUser();
  if (!response || App::Device()->HasEnded() || !user->GiftOpen(MarkOf(claim))) co_return nullptr;

  auto reward = New<DataRewardItem>(E_ItemType::Gem, response->Gem);
  New<RewardUseCase>(user, PlaySession::CurrentHero())->ApplyAndSave(reward);
  New<UserLogUseCase>()->GetItem(E_LogEvent::Coupon, reward);
  // The server has struck the code off: who goes on elsewhere would have to wait for the gems until they are back.
  IBattleProgress::Current().SendToCloud().Forget();
  co_return reward;
}
