#pragma once
#include <string>

/// What proves to the cloud that a player owns an account elsewhere.
struct Credential {
  std::string Provider;  ///< "google.com"
  std::string Email;
  std::string Secret;
};
