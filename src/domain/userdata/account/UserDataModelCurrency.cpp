/*
 * Changes the account's currencies and tells listeners about it. Each change goes through Shift,
 * which keeps the balance in range and reports the real difference; then the subjects send the new
 * balance. Events that carry an amount give the one asked for, which can be more than what really
 * moved. The removers don't refuse when there is too little: they stop at 0, so callers that need
 * the full price check BalanceOf first.
 */
#include <limits>

#include "domain/data/shop/StagePrice.h"
#include "domain/userdata/account/CoinCap.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/item/UserItemEntity.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/log/GoodsMoves.h"
#include "engine/core/Numbers.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/Const.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/ShopEnums.h"

namespace {
/// Moves a balance, which stays between 0 and its cap however large the step.
template <class T>
void Shift(const char* good, T& balance, __int128 step, int64_t cap = std::numeric_limits<T>::max()) {
  // The sum is made in 128 bits, so a huge step can't overflow before it is cut to range. With 90
  // held, a cap of 100 and a step of 20, the balance becomes 100 and the reported move is 10. A
  // balance already above a lowered cap drops to the cap at the next change, even when the step is
  // 0.
  const T before = std::exchange(balance, T(std::max<__int128>(0, std::min<__int128>(balance + step, cap))));
  TellMove(good, int64_t(balance) - before);
}

/// Events carry amounts in 32 bits.
int32_t EventAmount(int64_t count) { return ToInt32(double(count)); }

int32_t MaxAscendPoint() { return GlobalConfigMaster::GetInt(E_GlobalConfig::MaxAscendPoint); }
}  // namespace

// An empty result means the pay type has no balance here, which is not the same as holding 0. Gem
// covers free and paid gems together, PayGem the paid ones alone.
std::optional<int64_t> UserDataModel::BalanceOf(E_PayType type) const {
  switch (type) {
    case E_PayType::Gem: return Gem();
    case E_PayType::PayGem: return PayGem();
    case E_PayType::Coin:
    case E_PayType::CoinStage: return Coin();
    case E_PayType::AscendPoint: return AscendPoint();
    case E_PayType::Ruby: return Ruby();
    case E_PayType::Mileage: return Mileage();
    case E_PayType::VarkelPoint: return VarkelPoint();
    default: return std::nullopt;
  }
}

// The limit is configured as text; if that doesn't parse, the number here applies.
int64_t CoinCap() { return ParseInt64(GlobalConfigMaster::GetString(E_GlobalConfig::MaxCoin)).value_or(99999999); }

void UserDataModel::AddCoin(int64_t count) {
  Shift("coins", _saved->Coin, count, CoinCap());
  FootPrint();
  _subjectCoin.Send(Coin());
}

void UserDataModel::RemoveCoin(int64_t count) {
  // With 30 coins and a count of 50, the balance ends at 0 and the reported move is -30, yet the
  // decrease event says 50.
  Shift("coins", _saved->Coin, -count, CoinCap());
  _subjectDecreaseCoin.Send(EventAmount(count));
  _subjectCoin.Send(Coin());
}

void UserDataModel::UpdateCoin(int64_t coin) {
  // Setting is done as a step from the present balance, so the cap and the report apply here too.
  // The difference is widened first, as it may not fit 64 bits.
  Shift("coins", _saved->Coin, __int128(coin) - Coin(), CoinCap());
  _subjectCoin.Send(Coin());
}

void UserDataModel::AddRuby(int64_t count) {
  Shift("rubies", _saved->Ruby, count);
  _subjectRuby.Send(Ruby());
  _subjectAddRuby.Send(EventAmount(count));
}

void UserDataModel::RemoveRuby(int64_t count) {
  Shift("rubies", _saved->Ruby, -count);
  _subjectRuby.Send(Ruby());
}

// Added as doubles, since two 32-bit balances can exceed 32 bits together; a double holds that sum
// exactly.
int32_t UserDataModel::Gem() const { return ToInt32(double(FreeGem()) + PayGem()); }

void UserDataModel::AddGem(int64_t count, bool isPurchase) {
  isPurchase ? Shift("paid gems", _saved->PayGem, count) : Shift("free gems", _saved->FreeGem, count);
  _subjectGem.Send(Gem());
  _subjectPayGem.Send(PayGem());
  _subjectAddGem.Send(EventAmount(count));
}

void UserDataModel::RemoveGem(int64_t count) {
  // Free gems go first. This must be worked out before they are taken: with 30 free, 100 paid and
  // a count of 50, 20 is left for the paid ones, giving 0 and 80. Read afterwards, FreeGem would
  // be 0 and all 50 would be charged again.
  int64_t beyondFree = std::max<int64_t>(0, count - FreeGem());
  Shift("free gems", _saved->FreeGem, -count);
  Shift("paid gems", _saved->PayGem, -beyondFree);
  SendGemDecrease(count);
}

void UserDataModel::RemovePayGem(int64_t count) {
  Shift("paid gems", _saved->PayGem, -count);
  SendGemDecrease(count);
}

void UserDataModel::SendGemDecrease(int64_t count) {
  _subjectDecreaseGem.Send(EventAmount(count));
  _subjectGem.Send(Gem());
  _subjectPayGem.Send(PayGem());
}

void UserDataModel::AddAscendPoint(int64_t count) {
  Shift("ascension points", _saved->AscendPoint, count, MaxAscendPoint());
  _subjectAscendPoint.Send(AscendPoint());
  _subjectAddAscendPoint.Send(EventAmount(count));
}

void UserDataModel::RemoveAscendPoint(int64_t count) {
  Shift("ascension points", _saved->AscendPoint, -count, MaxAscendPoint());
  _subjectAscendPoint.Send(AscendPoint());
}

void UserDataModel::AddVarkelPoint(int64_t count) {
  Shift("hero points", _saved->VarkelPoint, count);
  _subjectVarkelPoint.Send(VarkelPoint());
}

void UserDataModel::RemoveVarkelPoint(int64_t count) { AddVarkelPoint(-count); }

void UserDataModel::AddMileage(int64_t count) {
  Shift("mileage", _saved->Mileage, count);
  // The earned total isn't lowered by spending; RemoveMileage counts that separately.
  Shift("mileage earned", _saved->MileageTotal, count);
  _subjectMileage.Send(Mileage());
}

void UserDataModel::RemoveMileage(int64_t count) {
  // Comes before the balance is lowered, so that only what is really there counts as used: 30 held
  // and 50 asked adds 30.
  Shift("mileage used", _saved->MileageUsed, std::min<int64_t>(count, Mileage()));
  Shift("mileage", _saved->Mileage, -count);
  _subjectMileage.Send(Mileage());
}

List<Ref<UserItemModel>> UserDataModel::GetItemForInventory() const {
  List<Ref<UserItemModel>> items;
  // Rubies are listed only when there are some, ascension points even at 0. The entities hold the
  // amounts of this moment and don't follow later changes.
  if (Ruby() >= 1) items.Add(New<UserItemModel>(New<UserItemEntity>(Const::ITEM_ID_RUBY, Ruby())));
  items.Add(New<UserItemModel>(New<UserItemEntity>(Const::ITEM_ID_ASCEND_POINT, AscendPoint())));
  return items;
}

int32_t UserDataModel::GetStageCoinForLastWorld(int32_t count) const {
  return StagePrice(LastWorld(), LastStageIndex(), count);
}
