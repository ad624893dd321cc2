/*
 * Builds the cloud services unconnected, so that they can be handed out from the start, and
 * InitializeAsync later joins them to the parts of the platform. Report and Reported send caught
 * errors to the crash reports, which takes effect once a platform is set.
 */
#include "domain/cloud/database/SDKFirebase.h"

#include "base/App.h"
#include "domain/cloud/account/SDKFirebaseAuth.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/cloud/social/SDKFirebaseMessage.h"
#include "framework/network/Request.h"
#include "platform/Platform.h"

SDKFirebase::SDKFirebase()
    : _event(New<SDKFirebaseEvent>()),
      _auth(New<SDKFirebaseAuth>()),
      _database(New<SDKFirebaseDatabase>()),
      _remote(New<SDKFirebaseRemote>()),
      _dynamicLink(New<SDKFirebaseDynamicLink>()),
      _message(New<SDKFirebaseMessage>()) {}

Task<int32_t> SDKFirebase::InitializeAsync() {
  _platform = App::Services().Platform;
  if (!_platform) co_return Unavailable;
  try {
    _event->Initialize(_platform->Analytics);
    _auth->Initialize(_platform->Account);
    _remote->Initialize(_platform->Settings);
    _database->Initialize(_platform->Database);
    // The token is asked for at each call of the giver, so none is kept here.
    Request::SetSessionGiver([account = Handle<Account>(_platform->Account)] { return account->TokenAsync(); });
    _message->Initailze(*_platform->Push);
    const auto token = co_await _platform->Push->GetTokenAsync();
    _message->SetToken(token);
  } catch (const std::exception&) {
    // What was connected before the error stays connected, and IsInitialized already answers true.
    co_return OtherFailure;
  }
  co_return Available;
}

void SDKFirebase::Report(const std::exception_ptr& error) const {
  if (_platform) _platform->CrashReports->Report(error);
}

Task<> SDKFirebase::Reported(Task<> work) const {
  try {
    co_await work;
  } catch (const Cancelled&) {
    // Caught first, so that a cancellation reaches the caller and isn't reported as an error.
    throw;
  } catch (const std::exception&) {
    Report(std::current_exception());
  }
}
