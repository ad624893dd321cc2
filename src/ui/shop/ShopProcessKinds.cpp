#include "base/App.h"
#include "base/sound/SoundManager.h"
#include "domain/cloud/database/DB_UserDataUseCase.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/cloud/report/DB_LogUseCase.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/data/reward/DataChestLevel.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/shop/DataShop.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/rules/reward/TreasureGenerateSystem.h"
#include "domain/session/MaintenanceHold.h"
#include "domain/session/NetworkErrorHandler.h"
#include "domain/session/PlaySession.h"
#include "domain/store/IAPManager.h"
#include "domain/store/PurchaseDelivery.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "domain/userdata/treasure/ChestDraw.h"
#include "domain/userdata/treasure/UserChestLevelModel.h"
#include "engine/core/Numbers.h"
#include "framework/input/BackKeyBlocker.h"
#include "master/PopupExtension.h"
#include "master/define/E_Localize.h"
#include "master/define/ShopEnums.h"
#include "platform/Platform.h"
#include "ui/shop/ShopProcess.h"

namespace {
using Goods = List<Ref<DataRewardItem>>;

void StoreBuyer() { New<UserDataUseCase>()->Update(PlaySession::CurrentUser()); }
Ref<RewardUseCase> ShopGiver() { return New<RewardUseCase>(PlaySession::CurrentUser(), PlaySession::CurrentHero()); }
Task<bool> UploadShopLog(bool isForce) { return New<DB_LogUseCase>()->SaveAsync(true, isForce); }

/// What the two kinds of draw have in common.
class ShopProcessDraw : public ShopProcessBase {
protected:
  using ShopProcessBase::ShopProcessBase;

  /// Each carries the uid of what it has made.
  Goods Draw(int32_t group) const {
    const auto giver = ShopGiver();
    Goods granted;
    for (auto& treasure : TreasureGenerateSystem::GenerateByGroupId(group, _data->CustomValue())) {
      auto item = New<DataRewardItem>(treasure, true);
      item->SetRewardedUid(giver->Apply(treasure));
      granted.Add(item);
    }
    return granted;
  }

  LogExtras Extras(int32_t group, const UserChestLevelModel& chest) const {
    const int32_t ticket = _data->Master()->TicketId;
    const int64_t tickets = ticket > 0 ? New<UserItemUseCase>()->GetModel(ticket)->Count() : 0;
    return {PlaySession::CurrentUser()->Gem(), tickets, group, chest.Key(), chest.Data()->Level(), chest.Exp()};
  }

  static Task<> SaveAsync(bool isEpic) {
    StoreBuyer();
    if (!App::Firebase()->Remote()->IsGachaSave()) {
      New<RepositoryStoreLocal>()->UpdateWithSave();
      co_return;
    }
    if (co_await New<DB_UserDataUseCase>()->SaveGains()) co_await UploadShopLog(isEpic);
  }
};

class ShopProcessGacha : public ShopProcessDraw {
public:
  explicit ShopProcessGacha(Ref<DataShop> data) : ShopProcessDraw(std::move(data)) {}

  Task<Result> ProcessAsync(bool isFast) override {
    if (!co_await OpenAsync(!isFast)) co_return Result{};

    const ChestDraw chest(_data->TargetId());
    const Goods granted = Draw(chest.TreasureGroupId);
    chest.AddExp(_data->CustomValue());
    PlaySession::CurrentUser()->AddGachaSkillCount(_data->CustomValue());
    SendBuyShop();
    const LogExtras extras = Extras(chest.TreasureGroupId, *chest.Chest);
    co_await SaveAsync(New<UserLogUseCase>()->GachaSkill(_data->ShopItemType(), granted, extras));
    co_return Result{true, granted.Select([](auto& item) { return New<DataRewardItem>(item->TreasureData(), true); })};
  }
};

class ShopProcessGachaEquip : public ShopProcessDraw {
public:
  explicit ShopProcessGachaEquip(Ref<DataShop> data) : ShopProcessDraw(std::move(data)) {}

  Task<Result> ProcessAsync(bool isFast) override {
    if (!co_await OpenAsync(!isFast)) co_return Result{};

    const ChestDraw chest(_data->TargetId());
    chest.AddExp(_data->CustomValue());
    PlaySession::CurrentUser()->AddGachaCount(_data->CustomValue());
    const Goods granted = Draw(chest.TreasureGroupId);
    SendBuyShop();
    const LogExtras extras = Extras(chest.TreasureGroupId, *chest.Chest);
    co_await SaveAsync(New<UserLogUseCase>()->GachaEquip(_data->ShopItemType(), granted, extras));
    co_return Result{true, granted};
  }
};

/// What the rows that sell a reward group have in common.
class ShopProcessGoods : public ShopProcessBase {
protected:
  using ShopProcessBase::ShopProcessBase;

  Goods Give() const {
    const Goods rewards = RewardsOf(*_data)->Rewards();
    const auto giver = ShopGiver();
    for (auto& reward : rewards) giver->Apply(reward);
    return rewards;
  }

  void LogGain(E_LogEvent event, const Goods& rewards) const {
    New<UserLogUseCase>()->GetItem(event, rewards, {_data->ShopId(), _data->TargetId()});
  }

  Task<> SaveAsync() {
    StoreBuyer();
    if (_data->ShopItemType() == E_ShopItemType::TimeSale) {
      New<RepositoryStoreLocal>()->UpdateWithSave();
    } else {
      co_await NetworkErrorHandler::AwaitSave(
          [](bool isShown) { return New<DB_UserDataUseCase>()->SaveAsync(isShown); });
    }
  }
};

class ShopProcessReward : public ShopProcessGoods {
public:
  explicit ShopProcessReward(Ref<DataShop> data) : ShopProcessGoods(std::move(data)) {}

  Task<Result> ProcessAsync(bool) override {
    if (!co_await OpenAsync(true)) co_return Result{};

    const Goods rewards = Give();
    if (_data->ShopItemType() == E_ShopItemType::TimeSale) PlaySession::CurrentUser()->BuyTimeSale(_data->ShopId());
    SendBuyShop();
    co_await SaveAsync();
    LogGain(E_LogEvent::ShopReward, rewards);
    _data->UpdatePayType(PlaySession::CurrentUser());
    co_return Result{true, rewards};
  }
};

/// For the shops whose limits go by the shop log.
class ShopProcessSpecialShop : public ShopProcessGoods {
public:
  ShopProcessSpecialShop(Ref<DataShop> data, E_LogEvent event) : ShopProcessGoods(std::move(data)), _event(event) {}

  Task<Result> ProcessAsync(bool) override {
    if (!co_await OpenAsync(true)) co_return Result{};

    const Goods rewards = Give();
    LogGain(_event, rewards);
    const auto user = PlaySession::CurrentUser();
    user->CleanMileageLog();
    user->AddShopLog(_data);
    co_await SaveAsync();
    co_return Result{true, rewards};
  }

private:
  const E_LogEvent _event;
};

class ShopProcessMileage : public ShopProcessSpecialShop {
public:
  explicit ShopProcessMileage(Ref<DataShop> data) : ShopProcessSpecialShop(std::move(data), E_LogEvent::ShopMileage) {}
};

/// For real money. `IAPManager` gives, logs and saves, since it must do so also for a purchase that outlives the game.
class ShopProcessPurchase : public ShopProcessBase {
public:
  using ShopProcessBase::ShopProcessBase;

  Task<Result> ProcessAsync(bool) override {
    const MaintenanceHold hold;
    const auto remote = App::Firebase()->Remote();
    if (remote->IsCloseIAP()) {
      PopupExtension::ShowOk(App::Popup(), E_Localize::CloseIAP).Forget();
      co_return Result{};
    }
    if (!co_await AskPayAsync() || !CheckNetwork() || _data->PurchaseKey().empty()) co_return Result{};
    if (OwedTransaction().empty() && !CheckSale()) co_return Result{};
    const auto [isBought, transactionId] = co_await PurchaseAsync();
    if (!isBought) co_return Result{};

    App::Sound()->PlaySe("se_purchase");
    App::Firebase()->Event()->Purchase(_data);
    SendBuyShop();
    if (remote->GlobalInt()->DisablePurchaseLogSave != 1) co_await UploadShopLog(true);
    if (auto product = _data->GetProductInfo(); product && remote->GlobalInt()->DisableAppsflyerEvent == 0) {
      App::Platform().Analytics->Send(
          "af_purchase",
          {{"Product", _data->PurchaseKey()}, {"Price", PrintNumber(product->Price)}, {"Currency", product->Currency}});
    }
    co_return Result{true, App::IAP()->RewardsOf(transactionId)};
  }

private:
  Task<std::pair<bool, std::string>> PurchaseAsync() {
    const BackKeyBlocker::Scope blocked;
    if (const std::string owed = OwedTransaction(); !owed.empty()) {
      co_await App::IAP()->CheckPendingProductAsync();
      co_return std::pair(PurchaseDelivery::IsGiven(owed), owed);
    }
    co_return co_await PayUseCase::PurchaseAsync(_data->PurchaseKey());
  }

  /// A pass or a limited row that is paid but not delivered counts against no limit yet. The second try must finish
  /// that purchase, and not sell another.
  std::string OwedTransaction() const {
    if (_data->LimitCount() == 0 && _data->ShopItemType() != E_ShopItemType::MonthlyFee) return "";
    const Ref<StoreProduct> product = _data->GetProductInfo();
    if (!product || !App::IAP()->IsPendingProduct(product) || App::Firebase()->Remote()->IgnorePendingPurchase())
      return "";
    return PurchaseDelivery::IsGiven(product->TransactionId) ? "" : product->TransactionId;
  }
};
}  // namespace

Ref<ShopProcessBase> ShopProcessBase::Create(Ref<DataShop> data) {
  if (data->PayType() == E_PayType::Purchase) return New<ShopProcessPurchase>(data);
  switch (data->ShopItemType()) {
    using enum E_ShopItemType;
    case EquipPack:
    case PayEquipPack:
    case PaySkillPack: return New<ShopProcessGachaEquip>(data);
    case SkillPack:
    case PickupSkillPack: return New<ShopProcessGacha>(data);
    case Mileage: return New<ShopProcessMileage>(data);
    case PayGemShop: return New<ShopProcessSpecialShop>(data, E_LogEvent::ShopPayGem);
    case SpecialShop:
    case MistrelShop:
    case TradeShop: return New<ShopProcessSpecialShop>(data, E_LogEvent::ShopSpecial);
    default: return New<ShopProcessReward>(data);
  }
}
