#pragma once
#include <memory>

#include "services/http/HttpExchange.h"
#include "services/players/Accounts.h"

class JsonValue;

/// Sign-in in the form of hosted identity services: "accounts:signUp", "accounts:signInWithPassword",
/// "accounts:update", "accounts:lookup", "accounts:delete" and "token", each a POST.
class SignInService {
public:
  explicit SignInService(Accounts& accounts) : _accounts(accounts) {}

  /// The path begins behind the service's own address.
  void Handle(const std::shared_ptr<HttpExchange>& exchange, std::string_view path);

private:
  void Refresh(const std::shared_ptr<HttpExchange>& exchange);
  void LookUp(const std::shared_ptr<HttpExchange>& exchange, const std::string& uid);

  Accounts& _accounts;
  // From one address:
  PeerLimit _newAccounts{20, 24 * 3600};  // each may fill its share of the database
  PeerLimit _passwords{30, 60};           // each takes long to be tried
};
