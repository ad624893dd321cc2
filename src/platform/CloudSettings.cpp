/*
 * Fetches the settings by HTTP into `_fetched`; a failure throws before that, so the earlier body
 * stays.
 */
#include "platform/CloudSettings.h"

#include "engine/net/HttpRequest.h"
#include "platform/PlatformError.h"

Task<> CloudSettings::FetchAsync() {
  HttpRequest request{.Url = _address, .Timeout = 60};
  auto answer = co_await request.SendAsync();
  if (!answer->Succeeded()) throw PlatformError("no settings: " + answer->Error);
  _fetched = answer->Body;
}
