#pragma once
#include <memory>

#include "services/RateLimit.h"
#include "services/RemoteSettings.h"
#include "services/http/HttpExchange.h"

class JsonValue;

/// What the game asks its own server: login, new accounts, coupons, nicknames, purchases. Each call is a POST of JSON
/// and carries the player's session; a refusal has status 400 and a record with its code.
///
/// Operators decide a player's next login by a number at "account/PLAYER/login_code/SERVER" in the database: 2 after
/// they have repaired the save there and 3 after they have rolled it back, each good for once; 1000 to 1999 pauses
/// logins and shows what lies above 1000 as the seconds to wait; 99 bans the player. As long as there is a number, no
/// game can write the save.
class GameServer {
public:
  struct FilePaths {
    std::string StartingSave;  ///< The save that a new player begins with, as JSON.
    /// {"CODE": {"Gem": 100, "Group": "opening", "Until": 1800000000}}; may be edited and missing.
    std::string Coupons;
  };

  GameServer(DatabaseHost& database, const Accounts& accounts, const RemoteSettings& settings, FilePaths files);

  /// The path begins behind the service's own address.
  void Handle(const std::shared_ptr<HttpExchange>& exchange, std::string_view path);
  /// For the rules of a hosted database: logins do so, too, but those who play already don't log in again.
  void NoteWherePlayersAre();

private:
  struct Request;

  void Login(const Request& request);
  void Create(const Request& request);
  void UseCoupon(const Request& request);
  void ChangeNick(const Request& request);
  void CheckReceipt(const Request& request);
  void TellAddresses(const std::shared_ptr<HttpExchange>& exchange) const;

  void FetchNicks(const Request& request, DatabaseHost::Done done) const;
  int64_t CodeOfDevice(const Request& request) const;
  void FitNickToSave(const Request& request, int64_t code, std::vector<DataChange>& changes) const;
  DatabaseHost::Done AnswerLogin(const Request& request, int64_t code, int64_t count, std::string session) const;
  JsonValue FindCoupon(const std::string& code) const;
  bool IsNickFree(const Request& request, const std::string& nick) const;
  void SetNick(const Request& request, const std::string& nick, std::vector<DataChange>& changes) const;
  std::string NewSupportId() const;
  DatabaseHost::Done AnswerCreated(const Request& request) const;

  DatabaseHost& _database;
  const Accounts& _accounts;
  const RemoteSettings& _settings;
  FilePaths _files;
  RateLimit _calls{600, 24 * 3600};  // of a player: most leave something behind
};
