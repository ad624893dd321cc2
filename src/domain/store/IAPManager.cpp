/*
 * Takes a real-money purchase from the store's answer through the receipt check to the delivered
 * goods. `InitializeAsync` starts the store and fills the product map, adding purchases that the
 * save lists as open from elsewhere. `PurchaseAsync` first works off pending purchases, then asks
 * the store, whose answer comes back through `ProcessPurchase` or `OnPurchaseFailed`. New and
 * pending purchases both end in `OnSendReceiptAsync`, which gives, saves and confirms in that
 * order. `_purchasingProduct` marks the one being bought and keeps it out of the pending ones.
 */
#include "domain/store/IAPManager.h"

#include "base/App.h"
#include "base/device/UserAccount.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/session/DeviceManager.h"
#include "domain/session/PlaySession.h"
#include "domain/store/PurchaseDelivery.h"
#include "domain/store/ReceiptCheck.h"
#include "domain/userdata/account/AccountRecords.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/core/Format.h"
#include "engine/core/Waits.h"
#include "framework/input/InputBlockController.h"
#include "framework/network/Request.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "platform/Platform.h"
#include "platform/PlatformError.h"
#include "platform/device/Device.h"

namespace {
constexpr float StoreStartSeconds = 8;

/// Goods belong to the player's save on the game server where they were bought.
std::string Buyer() { return Format("{0}/{1}", Request::GetCommonRequest()->Server, UserAccount::Instance()->Uid); }

bool LogsPurchaseDetails() { return GlobalConfigMaster::GetInt(E_GlobalConfig::PurchaseLogDetail) == 1; }
}  // namespace

IAPManager::IAPManager(Ref<Store> store) : _store(std::move(store)), _isEditor(Device::Kind() == DeviceKind::Other) {
  if (!_store) return;
  _store->OnPurchase().Subscribe(this, [this](Ref<StoreProduct> product) { ProcessPurchase(product); });
  _store->OnFailure().Subscribe(this, [this](PurchaseFailure failure) { OnPurchaseFailed(failure); });
}

Task<bool> IAPManager::InitializeAsync(List<std::string> productIds, std::function<void(bool)> onInitialized,
                                       std::function<void()> onError) {
  Completion<bool> ready;
  _initailzeTask = ready;
  _onInitialized = std::move(onInitialized);
  _onError = std::move(onError);
  _dicProducts.Clear();
  // The timer answers the waiting caller but leaves `_onInitialized` in place: a store that starts
  // after 10 s gives the caller false at 8 s and the callback true at 10 s.
  Subscription timeout = Timer(StoreStartSeconds, Clock::Real).Subscribe(this, [ready] { ready.Set(false); });
  StartStoreAsync(productIds.Where([](auto& id) { return !id.empty(); })).Forget();
  co_return co_await ready;
}

Task<> IAPManager::StartStoreAsync(List<std::string> productIds) {
  try {
    // A missing store takes the same way out as one that refuses to start.
    if (!_store) throw PlatformError("the device has no store");
    co_await _store->StartAsync(productIds.Items(), Buyer());
  } catch (const PlatformError& error) {
    if (LogsPurchaseDetails()) {
      New<UserLogUseCase>()->Log(E_LogEvent::PurchaseInitFail,
                                 Format("{0} Purchasing failed to initialize. Reason: {1}", error.Code, error.what()));
    }
    co_return EndInitialize(false);
  }
  OnInitialized();
}

void IAPManager::OnInitialized() {
  _isInitialized = true;
  _dicProducts.Clear();
  for (auto& product : _store->Products()) _dicProducts.Add(product->Id, product);
  for (auto& open : PlaySession::CurrentUser()->Saved().OpenIAP) {
    const auto product = GetProduct(open->Key);
    // A receipt from this device's store keeps its own transaction id. Otherwise the noted id and
    // the receipt flag make the product pending, so that `CheckPendingProductAsync` sends it to
    // the game server.
    if (!product || product->HasReceipt) continue;
    product->TransactionId = open->Tid;  // paid on another device
    product->HasReceipt = true;
  }
  EndInitialize(true);
}

void IAPManager::EndInitialize(bool isReady) {
  // Each is taken out before it is used, so neither can answer twice.
  if (auto tell = std::exchange(_onInitialized, nullptr)) tell(isReady);
  if (auto ready = std::exchange(_initailzeTask, std::nullopt)) ready->Set(isReady);
}

Task<> IAPManager::PurchaseAsync(std::string productId) {
  if (productId.empty() || !_isInitialized) co_return Fail(productId);
  // Nobody is asked for more money while what they have paid for can't come.
  if (!PendingProducts().empty() && !co_await FinishPendingBeforeAsync(productId)) co_return Fail(productId);

  // It must be set before the store is asked, since `ProcessPurchase` delivers nothing but this
  // very object.
  auto product = _purchasingProduct = GetProduct(productId);
  if (!product) co_return Fail(productId);
  BlockInput();
  New<UserLogUseCase>()->Log(E_LogEvent::PurchaseStart, productId);
  _store->Purchase(product);
}

Task<bool> IAPManager::FinishPendingBeforeAsync(std::string productId) {
  _awaitedProductId = productId;
  // Stays true when pending purchases are confirmed unchecked or when an error other than a
  // cancellation is caught, so the new purchase then goes ahead.
  bool isAnswered = true;
  try {
    if (App::Firebase()->Remote()->IgnorePendingPurchase()) {
      ForceConfirmPendingProduct();
    } else {
      isAnswered = co_await CheckPendingProductAsync();
    }
  } catch (const Cancelled&) {
    // The id is cleared on each way out; left behind, it would silence the events of later
    // purchases of this product.
    _awaitedProductId.clear();
    throw;
  } catch (const std::exception&) {
    App::Firebase()->Report(std::current_exception());
  }
  _awaitedProductId.clear();
  co_return isAnswered;
}

void IAPManager::ProcessPurchase(const Ref<StoreProduct>& product) {
  New<UserLogUseCase>()->Log(E_LogEvent::PurchaseSuccess, product->Id);
  // Another product reported here is left for `CheckPendingProductAsync`, which picks it up if it
  // is in `_dicProducts` with a receipt and a transaction id.
  if (product == _purchasingProduct) OnSendReceiptAsync(product, false).Forget();
}

void IAPManager::OnPurchaseFailed(const PurchaseFailure& failure) {
  if (LogsPurchaseDetails() || failure.Reason != PurchaseError::UserCancelled) {
    New<UserLogUseCase>()->Log(E_LogEvent::PurchaseFail, failure.ProductId + " " + ToText(failure.Reason));
  }
  ReceiptCheck::UploadLog();
  // State and input are freed before listeners hear of the failure, so one of them may start the
  // next purchase at once.
  _purchasingProduct = nullptr;
  ReleaseInput();
  Fail(failure.ProductId);
}

/// However it goes, it ends with one of the two events, and with the input free again. Where it is cut short, whoever
/// waits for it doesn't go on either: the next purchase would begin at the title.
Task<bool> IAPManager::OnSendReceiptAsync(Ref<StoreProduct> product, bool wasPending) {
  using enum ReceiptCheck::Verdict;
  // Kept from before the wait: goods must not enter another save if account or server change while
  // the receipt is checked.
  const std::string productId = product->Id, transactionId = product->TransactionId, payer = Buyer();
  bool isGiven = false, isAccepted = false, isCutShort = false;
  auto verdict = Refused;
  try {
    if (product->HasReceipt) verdict = co_await ReceiptCheck::SendAsync(productId, transactionId);
    if (payer != Buyer()) throw Cancelled();  // who has left meanwhile, and finds it at the store again
    const bool isOwed = !PurchaseDelivery::IsGiven(transactionId);
    // The note goes in before the goods. If giving them fails, the save still lists the
    // transaction as open; a refused one loses its note here.
    PurchaseDelivery::NoteOpen(productId, transactionId, isOwed && (verdict == Accepted || verdict == Unanswered));
    if (verdict == GivenElsewhere) _store->Confirm(product);
    if (verdict == NotOurs) _store->LeaveToOthers(product);
    if (isOwed && verdict == Unanswered)
      PopupExtension::ShowOkText(App::Popup(), Localize::Get("PurchaseDelayed")).Forget();
    isAccepted = verdict == Accepted && !App::Device()->HasEnded();  // else the next login gives it
    if (isAccepted) {
      // Goods already in the save aren't given again, but they are saved and confirmed. This
      // finishes a purchase whose save or confirmation failed earlier.
      if (isOwed) _given.Set(transactionId, PurchaseDelivery::Give(productId, transactionId, wasPending));
      isGiven = true;
      // Unless the save succeeds, the purchase stays unconfirmed at the store, while the player
      // still gets the success event.
      if (co_await PurchaseDelivery::SaveAsync()) _store->Confirm(product);
    }
  } catch (const Cancelled&) {  // a change of scene has closed the word of a failed save
    isCutShort = true;
  } catch (const std::exception&) {
    App::Firebase()->Report(std::current_exception());
    if (isAccepted && !isGiven) PopupExtension::ShowOkText(App::Popup(), Localize::Get("PurchaseUndelivered")).Forget();
  }

  if (isCutShort) co_await NextFrame();  // there is none when the app has ended, and then nobody waits for the events
  _purchasingProduct = nullptr;
  ReleaseInput();
  // No event here for the product that `PurchaseAsync` is about to buy; its own outcome follows.
  if (productId != _awaitedProductId) {
    isGiven ? _subjectPurchaseSuccess.Send(productId, transactionId) : Fail(productId);
  }
  if (isCutShort) throw Cancelled();
  co_return verdict != Unanswered;
}

void IAPManager::Fail(const std::string& productId) {
  _subjectPurchaseFail.Send(productId);
  if (_onError) _onError();
}

bool IAPManager::IsPendingProduct(const Ref<StoreProduct>& product) const {
  return product && product != _purchasingProduct && product->HasReceipt && !product->TransactionId.empty();
}

List<Ref<StoreProduct>> IAPManager::PendingProducts() const {
  List<Ref<StoreProduct>> pending;
  for (auto& [id, product] : _dicProducts) {
    if (IsPendingProduct(product)) pending.Add(product);
  }
  return pending;
}

Task<bool> IAPManager::CheckPendingProductAsync() {
  const auto pending = PendingProducts();
  if (pending.empty()) co_return true;

  // What the save holds already, from here or from another device, is only closed at the store.
  const bool isOwed =
      std::ranges::any_of(pending, [](auto& product) { return !PurchaseDelivery::IsGiven(product->TransactionId); });
  if (isOwed) co_await PopupExtension::ShowOk(App::Popup(), E_Localize::PurchasePendingProcess);
  bool isAnswered = true;
  for (auto& product : pending) {
    std::string transactionId = product->TransactionId;
    bool wasOwed = !PurchaseDelivery::IsGiven(transactionId);
    // Needed in each round, because `OnSendReceiptAsync` frees the input when it ends.
    BlockInput();
    isAnswered = co_await OnSendReceiptAsync(product, true);
    if (!isAnswered) break;  // nor would it tell about the others
    // Tells the player about goods given in this round, not about those the save had already.
    if (wasOwed && PurchaseDelivery::IsGiven(transactionId)) {
      PopupExtension::ShowOk(App::Popup(), E_Localize::PurchasePendingComplete).Forget();
    }
  }
  if (!PendingProducts().empty() && _onError) _onError();
  co_return isAnswered;
}

void IAPManager::ForceConfirmPendingProduct() {
  if (Platform* platform = App::Firebase()->Platform()) {
    for (auto& product : PendingProducts()) {
      platform->CrashReports->Log(UserAccount::Instance()->Uid + " : " + product->Id);
    }
  }
  // Without this, `OnInitialized` would turn the notes into pending products again at the next
  // start.
  PlaySession::CurrentUser()->Saved().OpenIAP.Clear();
  ClearAllPendingPurchase();
}

void IAPManager::ClearAllPendingPurchase() {
  for (auto& product : PendingProducts()) _store->Confirm(product);
}

void IAPManager::BlockInput() {
  // `emplace` replaces a block that is still held, so one `ReleaseInput` is enough after several
  // calls.
  if (!_isEditor) _inputBlock.emplace();
}

void IAPManager::ReleaseInput() { _inputBlock.reset(); }
