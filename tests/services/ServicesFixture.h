/*
 * Gives a test a running server of its own, a client that talks to the server's address, and
 * helpers for the requests that tests repeat. SignUp reads a player's id and tokens from the
 * answer, and Game sends them along with a call. Restart replaces the server and the client but
 * keeps the data folder, so a test can see what was stored.
 */
#pragma once
#include "Folder.h"
#include "engine/core/Calendar.h"
#include "engine/core/FrameLoop.h"
#include "services/Client.h"
#include "services/Services.h"
#include "services/data/DatabaseHost.h"

/// For tests in which time passes: `Calendar::Skip` ends when the server has done all that is due by then. It stands
/// before the server among the bases.
struct OnSteppedCalendar {
  FrameLoop loop;
  SteppedCalendar calendar{loop};
};

/// A server with an empty data folder, and players who are signed in to it.
class ServicesFixture {
public:
  static constexpr const char* OperatorKey = "the operator's key";

  struct Player {
    std::string Uid, Token, RefreshToken;
    std::string Auth() const { return "?auth=" + Token; }
    std::string Header() const { return "Authorization: Bearer " + Token + "\r\n"; }
  };

  const std::string& Address() const { return _services->Address(); }
  std::string File(const char* name) const { return _folder / (std::string("data/") + name).c_str(); }
  // The old server goes first, so that it no longer holds the database when change opens it. That
  // database is closed at the end of its block, before the new server starts on the same folder.
  void Restart(const std::function<void(DatabaseHost&)>& change = {}) {
    _services.reset();
    if (change) {
      DatabaseHost database(File("players.db"), [](auto) {});
      change(database);
    }
    _services = std::make_unique<Services>(MakeOptions());
    _client = std::make_unique<Client>(Address());
  }

  Client::Answer Ask(std::string_view method, std::string_view path, std::string_view body = "",
                     std::string_view headers = "") {
    return _client->Ask(method, path, body, headers);
  }
  /// Past all rights.
  Client::Answer Operate(std::string_view method, std::string_view path, std::string_view body = "") {
    return Ask(method, path, body, "Authorization: Bearer " + std::string(OperatorKey) + "\r\n");
  }

  Player SignUp(std::string_view body = "{}") { return PlayerOf(Ask("POST", "/auth/accounts:signUp", body)); }
  static Player PlayerOf(const Client::Answer& answer) {
    auto json = answer.Json();
    return {json["localId"].ToString(), json["idToken"].ToString(), json["refreshToken"].ToString()};
  }
  Client::Answer Game(const Player& player, const char* call, JsonValue::Members fields, int server = 1) {
    // The player is named in the body and again by the token in the header, so both have to come
    // from the same Player.
    fields.emplace_back("Common", JsonValue::Members{{"Server", server}, {"Uid", player.Uid}});
    return Ask("POST", std::string("/game/live_qv/") + call, JsonValue(std::move(fields)).Write(), player.Header());
  }

private:
  Services::Options MakeOptions() const { return {.DataFolder = _folder / "data", .OperatorKey = OperatorKey}; }

  // The order matters: the server needs the folder, and the client needs the server's address.
  // They are destroyed the other way round.
  Folder _folder;
  std::unique_ptr<Services> _services = std::make_unique<Services>(MakeOptions());
  std::unique_ptr<Client> _client = std::make_unique<Client>(_services->Address());
};
