/*
 * Puts a store purchase to the game server and turns the answer into a verdict. `SendAsync` can
 * turn away a short transaction id at once; otherwise it awaits `AskAboutReceiptAsync`, which
 * sends the request under its own timeout and answers null on a failed connection. Refusals pass
 * through `ReportRefusal` before the verdict is returned, while an accepted receipt leaves only a
 * log entry. The goods themselves are not given here.
 */
#include "domain/store/ReceiptCheck.h"

#include "base/App.h"
#include "base/device/UserAccount.h"
#include "domain/cloud/api/ShopApi.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/cloud/report/DB_LogUseCase.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/core/Format.h"
#include "framework/config/AppInfo.h"
#include "framework/config/Config.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"

namespace {
// Also the code of the first row below: whether it means a refusal depends on whose transaction
// the answer names.
constexpr int32_t ReceiptIsKnown = 1;
constexpr uint32_t NoTransactionCode = 99;

/// By their codes, from 1. The player isn't told of others.
constexpr struct {
  E_Localize Text;
  const char* Reason;
} ReceiptRefusals[] = {{E_Localize::PurchaseErrorAlreadyExist, "AlreadyExist"},
                       {E_Localize::PurchaseErrorInvalidReceipt, "InvalidReceipt"},
                       {E_Localize::PurchaseErrorServiceUnavailable, "ServiceUnavailable"}};

/// Requests wait longer for the server while it lives.
struct PurchasePatience {
  PurchasePatience() { _network->Timeout = GlobalConfigMaster::GetInt(E_GlobalConfig::PurchaseConnectTimeout); }
  ~PurchasePatience() { _network->Timeout = _usual; }

private:
  // Set before the constructor's body runs, and held so that the destructor can write to the same
  // config.
  Ref<NetworkConfig> _network = Config::Instance()->Network;
  int32_t _usual = GlobalConfigMaster::GetInt(E_GlobalConfig::DefaultNetworkTimeout);
};

/// Null where no answer came. Telling the player so is up to the handlers of network errors.
Task<Ref<Api::Shop::Purchase::Response>> AskAboutReceiptAsync(std::string productId, std::string transactionId) {
  // Lives in the coroutine's frame across the await, so the usual timeout returns after an answer
  // and after an exception alike.
  PurchasePatience patience;
  auto request = New<Api::Shop::Purchase::Request>();
  request->Receipt = transactionId;
  request->AppId = AppInfo::Identifier;
  request->PurchaseKey = productId;
  New<UserLogUseCase>()->Log(E_LogEvent::PurchaseConnect, productId);
  try {
    co_return co_await request->ConnectAsync();
  } catch (const RequestException&) {
    co_return nullptr;
  } catch (const CompletedException&) {
    co_return nullptr;
  }
}

void ReportRefusal(int32_t code, std::string log) {
  // Only the upper end is checked here: the caller passes codes above 0, so `code - 1` can't fall
  // below the first row. Code 2 gives "InvalidReceipt"; code 4 is only logged.
  if (code <= int32_t(std::size(ReceiptRefusals))) {
    auto [text, reason] = ReceiptRefusals[code - 1];
    PopupExtension::ShowErrorAsync(App::Popup(), text, uint32_t(code)).Forget();
    App::Firebase()->Event()->PurchaseError(UserAccount::Instance()->Uid, reason);
    log += Format(" {0}", reason);
  }
  // Written before the upload, which sends the player's log.
  New<UserLogUseCase>()->Log(E_LogEvent::PurchaseConnectError, log);
  ReceiptCheck::UploadLog();
}
}  // namespace

Task<ReceiptCheck::Verdict> ReceiptCheck::SendAsync(std::string productId, std::string transactionId) {
  // An id of up to two characters ends here without a request, but only while the remote switch is
  // 1.
  if (App::Firebase()->Remote()->GlobalInt()->TidNullCheck == 1 && transactionId.size() < 3) {
    PopupExtension::ShowErrorAsync(App::Popup(), "SYSTEM_ERROR_NETWORK_COMMON", NoTransactionCode).Forget();
    co_return Verdict::Refused;
  }
  auto answer = co_await AskAboutReceiptAsync(productId, transactionId);
  if (!answer) co_return Verdict::Unanswered;
  // Comes before any look at `Code`, so such a receipt causes no popup and no error log.
  if (answer->GivenElsewhere == 1) co_return Verdict::GivenElsewhere;

  std::string log = Format("{0}Res Code:{1}", productId, answer->Code);
  // The server names the purchase only to the player who has made it.
  bool isOwn = answer->Code == ReceiptIsKnown && answer->Product && answer->Product->transactionId == transactionId;
  // Code 1 passes only with the same transaction id, codes from 2 never do, and 0 or less needs no
  // product.
  if (answer->Code > 0 && !isOwn) {
    ReportRefusal(answer->Code, log);
    co_return answer->Code == ReceiptIsKnown ? Verdict::NotOurs : Verdict::Refused;
  }
  // The product can still be null here, after a code of 0 or less.
  std::string accepted = answer->Product ? answer->Product->productId : "";
  log += " " + accepted;
  if (accepted != productId) log += "! product not equal : " + accepted;
  New<UserLogUseCase>()->Log(E_LogEvent::ShopPurchaseBefore, log);
  co_return Verdict::Accepted;
}

void ReceiptCheck::UploadLog() {
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::SendPurchaseLogDirect) != 1) return;
  // Not awaited, so the caller goes on while the log is being saved.
  New<DB_LogUseCase>()->SaveAsync(false, true).Forget();
}
