#pragma once
#include "framework/network/Request.h"

struct ConnectUrl {
  static inline std::string Url;  ///< Of the service that knows the environments; ends with "/".
};

/// Asks where an environment has its game server, its bundles and its tables.
namespace Api::Env::Connect {
struct Response : ::Response {
  std::string ApiURL, ResourceUrl, MasterUrl;
  FIELDS(ApiURL, ResourceUrl, MasterUrl)
};

struct Request : ::Request {
  std::string Stage;
  FIELDS(Stage)

  Task<Ref<Response>> ConnectAsync() { return ::Request::ConnectAsync<Response>("api/env/connect"); }
};

struct UseCase : Object {
  /// Switches the game to the addresses of the live environment.
  Task<Ref<Response>> ConnectAsync();
};
}  // namespace Api::Env::Connect
