#pragma once
#include <string>
#include <vector>

#include "engine/core/Object.h"

/// Who is signed in to the cloud.
struct CloudUser : Object {
  static constexpr const char* OwnProvider = "cloud";  ///< Each user has this one, whatever else they are linked to.

  std::string Id;
  std::string Email;  ///< Empty for a guest.
  /// Whom the service has forgotten, before this one signed up in their place: it was restored from an old copy.
  std::string Former;
  bool IsNew = false;  ///< Has signed up, and this device knows of no name yet.
  std::vector<std::string> Providers = {OwnProvider};

  bool IsAnonymous() const { return Providers.size() < 2; }
};
