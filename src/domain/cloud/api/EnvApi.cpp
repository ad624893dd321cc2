/*
 * Fetches the live environment's addresses and installs them for the game's later requests and
 * downloads.
 */
#include "domain/cloud/api/EnvApi.h"

#include "base/App.h"
#include "framework/config/Config.h"
#include "master/url/UrlByServer.h"

namespace Api::Env::Connect {
Task<Ref<Response>> UseCase::ConnectAsync() {
  auto request = New<Request>();
  request->Stage = "LIVE";
  // The request goes to whatever `BaseURL` holds, so it must name the connect service first and
  // the game server only after the answer.
  Config::Instance()->Network->BaseURL = ConnectUrl::Url;
  auto response = co_await request->ConnectAsync();

  auto url = New<UrlByServer>();
  url->SetContentBundleUrl(response->ResourceUrl);
  url->SetMasterUrl(response->MasterUrl);
  Config::Instance()->Network->BaseURL = response->ApiURL;
  App::SetUrl(url);
  co_return response;
}
}  // namespace Api::Env::Connect
