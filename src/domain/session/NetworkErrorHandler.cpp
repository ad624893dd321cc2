/*
 * Maps error codes to dialogs and decides what a failed save means for the running battle.
 * `InitializeErrorHandler` registers the handlers, which either ask whether to try again or show a
 * message, and some then go to the title. `AwaitSave` and `CheckSaveAsync` form the side of the
 * saves: the first starts one and waits only on a line that answers, the second acts on its
 * result.
 */
#include "domain/session/NetworkErrorHandler.h"

#include "base/App.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/ports/IScenes.h"
#include "engine/core/Format.h"
#include "framework/assets/FileDownloader.h"
#include "framework/input/InputBlockController.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/network/Request.h"
#include "framework/network/RequestRecords.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "platform/database/Database.h"

namespace {
Task<> ShowNetworkErrorAsync(std::string key, uint32_t code) {
  // Blocked input would leave the player unable to close the dialog, so the block is lifted before
  // it is shown.
  InputBlockController::ForceRelease();
  return PopupExtension::ShowErrorAsync(App::Popup(), std::move(key), code);
}

Task<> ShowErrorPopupAsync(uint32_t code, bool isTitle) {
  ConnectingCounter::ForceRelease();
  const std::string own = Format("SYSTEM_ERROR_NETWORK_CODE_{0}", code);
  // A key without a text comes back unchanged, which is how a code without a message of its own is
  // told. Code 1234 looks for SYSTEM_ERROR_NETWORK_CODE_1234 and, if that comes back as it is,
  // gets the common message.
  const bool isKnown = Localize::Get(own, Localize::Language()) != own;
  co_await ShowNetworkErrorAsync(isKnown ? own : "SYSTEM_ERROR_NETWORK_COMMON", code);
  if (isTitle) IScenes::Current().ToTitle();
}

Task<> ShowNotFoundUser(uint32_t code) {
  co_await ShowNetworkErrorAsync("SYSTEM_ERROR_NETWORK_NOT_FOUND_USER", code);
  IScenes::Current().ToTitle();
}

/// The title leads nowhere without an answer. Whoever plays can go on: what was asked is finished later.
Task<bool> ShowRetryErrorPopupAsync(RequestException error) {
  // During play the answer to the question decides about another try; with the title ahead the
  // player only reads the error, and the request is repeated in any case.
  if (!IScenes::Current().IsTitleAhead()) {
    InputBlockController::ForceRelease();
    ConnectingCounter::ForceRelease();
    co_return co_await PopupExtension::ShowYesNo(App::Popup(), "AskNetworkRetry");
  }
  co_await ShowNetworkErrorAsync("SYSTEM_ERROR_NETWORK_CONNECT", error.Code);
  co_return true;
}

Task<bool> ShowRetryFileDownloadErrorPopupAsync(RequestException) {
  co_await NetworkErrorHandler::ShowDownloadErrorAsync();
  // Another try follows every time the dialog is closed; the player can't decline it.
  co_return true;
}

// `show` is a plain function pointer, so only lambdas without captures fit. The handler doesn't
// wait for the dialog, which therefore gets the code by value and not the exception.
void ReactTo(std::initializer_list<ErrorCode> codes, Task<> (*show)(uint32_t code)) {
  for (ErrorCode code : codes) {
    Request::AddErrorHandler(uint32_t(code),
                             ErrorHandler([show](const RequestException& error) { show(error.Code).Forget(); }));
  }
}
}  // namespace

void NetworkErrorHandler::InitializeErrorHandler() {
  using enum ErrorCode;
  constexpr uint32_t badGateway = 502, unavailable = 503, gatewayTimeout = 504;  // the server itself is away
  for (uint32_t code : {uint32_t(TIME_OUT), badGateway, unavailable, gatewayTimeout})
    Request::AddErrorHandler(code, RetryConfirmErrorHandler(ShowRetryErrorPopupAsync));
  ReactTo({UnknownError, BLACK_USER}, [](uint32_t code) { return ShowErrorPopupAsync(code, true); });
  ReactTo({NOT_FOUND_USER}, ShowNotFoundUser);
  // A refused coupon is no reason to leave, so the player stays where they are after the message.
  ReactTo({COUPON_NOT_FOUND, COUPON_USED, COUPON_USED_SAME_TYPE, COUPON_EXPIRED},
          [](uint32_t code) { return ShowErrorPopupAsync(code, false); });
  ReactTo({NICKNAME_DUPLICATION_WRONG},
          [](uint32_t code) { return ShowNetworkErrorAsync("NICKNAME_DUPLICATION_WRONG", code); });
  FileDownloader::SetRetryConfirm(ShowRetryFileDownloadErrorPopupAsync);
}

Task<> NetworkErrorHandler::ShowDownloadErrorAsync() { return ShowNetworkErrorAsync("SYSTEM_ERROR_FILE_DOWNLOAD", 0); }

bool NetworkErrorHandler::IsLineDead() {
  const auto& database = App::Firebase()->Database()->Database();
  // False without any network too: a dead line means that the device reports a network and the
  // database still doesn't answer.
  return database && !database->IsAnswering() && ProjectUtil::IsNetworkable();
}

Task<bool> NetworkErrorHandler::AwaitSave(std::function<Task<bool>(bool isShown)> save) {
  // The save is started in both cases and learns through its argument whether to show itself. On a
  // dead line the result is false at once, even if the save gets through later.
  const bool waits = !IsLineDead();
  auto saving = save(waits);
  if (waits) co_return co_await saving;
  saving.Forget();
  co_return false;
}

Task<bool> NetworkErrorHandler::CheckSaveAsync(SaveKind kind, bool isWritten) {
  // Without the server the title couldn't be left again, and the device has it all.
  if (!ProjectUtil::IsNetworkable() || IsLineDead()) co_return isWritten;
  // The setting names the kind that leads to the title: with 1 a failed `Record` does and `Parts`
  // pass quietly, with 0 it is the other way round, and with any other value, such as 2, neither
  // does.
  const int32_t tells = kind == SaveKind::Record ? 1 : 0;
  if (isWritten || GlobalConfigMaster::GetInt(E_GlobalConfig::SaveFailToTitle) != tells) co_return isWritten;
  // With the title ahead already, a further failure is only reported to the caller, without a
  // second dialog.
  if (IScenes::Current().IsTitleAhead()) co_return false;
  IScenes::Current().LeaveBattle();
  co_await PopupExtension::ShowLast(App::Popup(), Localize::Get(E_Localize::MoveTitleBySaveError));
  IScenes::Current().ToTitle();
  co_return false;
}
