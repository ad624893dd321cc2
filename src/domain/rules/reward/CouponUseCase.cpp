#include "domain/rules/reward/CouponUseCase.h"

#include <algorithm>
#include <cctype>

#include "base/App.h"
#include "base/device/UserAccount.h"
#include "base/time/NTP.h"
#include "base/util/ProjectUtilText.h"
#include "domain/cloud/api/UserApi.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/DeviceManager.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/save/OpenClaim.h"
#include "engine/core/Lines.h"
#include "engine/core/Log.h"
#include "engine/core/Numbers.h"
#include "framework/network/RequestRecords.h"
#include "framework/save/SaveDataManager.h"
#include "master/define/ItemEnums.h"

namespace {
/// A claim is the time of the first attempt, and the code. Capital letters don't count, as for the server.
std::string CodeOf(const std::string& claim) { return claim.substr(claim.find(' ') + 1); }

bool IsFor(const std::string& claim, std::string_view code) {
  const auto upper = [](unsigned char c) { return std::toupper(c); };
  return std::ranges::equal(CodeOf(claim), code, {}, upper, upper);
}

/// All that were made on this device, a line each. Only refused ones are dropped.
std::vector<std::string> Claims() { return ProjectUtil::GetStringSplit(OpenClaim::Find(OpenClaim::Coupon), '\n'); }

/// It reaches the device with the next save.
void Add(const std::string& claim) {
  std::string claims = OpenClaim::Find(OpenClaim::Coupon);
  AddLine(claims, claim);
  OpenClaim::Note(OpenClaim::Coupon, claims);
}

void Drop(const std::string& claim) {
  const std::vector<std::string> all = Claims();
  OpenClaim::Drop(OpenClaim::Coupon);
  for (auto& other : all) {
    if (other != claim) Add(other);
  }
}

void AddUnknown(const std::string& claim) {
  if (std::ranges::count(Claims(), claim) == 0) Add(claim);
}

/// The save remembers each that was paid, among the gifts. The claim itself stays: where another device has gone on
/// from an earlier save, the gems are owed once more.
constexpr std::string_view mark = "Coupon ";
std::string MarkOf(const std::string& claim) { return std::string(mark) + claim; }

std::vector<std::string> FindOwed() {
  std::vector<std::string> claims = Claims();
  std::erase_if(claims, [](auto& claim) { return PlaySession::CurrentUser()->IsGiftOpened(MarkOf(claim)); });
  return claims;
}
}  // namespace

Task<std::vector<CouponUseCase::Payment>> CouponUseCase::RedeemAsync(std::string code) {
  std::vector<std::string> owed = FindOwed();
  // The same code once more goes on with the earlier attempt: that may have used it up, and only its answer was lost.
  if (std::ranges::none_of(owed, [&](auto& claim) { return IsFor(claim, code); })) {
    owed.push_back(std::to_string(App::Ntp()->UnixTimeMs()) + " " + code);
    Add(owed.back());
    if (!SaveDataManager::Store().Flush()) LogWarning("the attempt at a coupon won't outlive a restart");
    // Where no answer comes, and this device is gone, the player's other ones finish it.
    IBattleProgress::Current().SendToCloud().Forget();
  }
  std::vector<Payment> payments;
  for (auto& claim : owed) {
    if (const auto gems = co_await ConnectAsync(claim, !IsFor(claim, code))) payments.push_back({CodeOf(claim), gems});
  }
  co_return payments;
}

void CouponUseCase::Owe(const List<std::string>& gifts) {
  for (auto& gift : gifts) {
    if (gift.starts_with(mark)) AddUnknown(gift.substr(mark.size()));
  }
}

void CouponUseCase::Owe(const std::string& claims) {
  for (auto& claim : ProjectUtil::GetStringSplit(claims, '\n')) AddUnknown(claim);
}

Task<> CouponUseCase::FinishAsync() {
  for (auto& claim : FindOwed()) co_await ConnectAsync(claim, true);
}

Task<Ref<DataRewardItem>> CouponUseCase::ConnectAsync(std::string claim, bool isQuiet) {
  auto request = New<Api::User::Coupon::Request>();
  request->Coupon = CodeOf(claim);
  request->Device = UserAccount::Load()->Device;
  request->Session = App::Device()->SessionProof();
  request->Attempt = ParseInt64(claim.substr(0, claim.find(' '))).value_or(0);
  request->ErrorHandler = [claim, isQuiet](const Error& error) {
    // A login elsewhere is no word about the coupon, which an earlier attempt may have used up.
    if (error.Code != uint32_t(ErrorCode::UnknownError)) Drop(claim);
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
