#pragma once
#include <string>

/// What proves to the cloud that a player owns an account elsewhere.
struct Credential {
  static constexpr const char* Google = "google.com";

  std::string Provider = Google;
  std::string Email;
  std::string Secret;
};
