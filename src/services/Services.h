#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

/// The far side of the game: realtime database, sign-in, game server, files, time and remote settings, behind one
/// address. The game opens one in its own process, without any set-up; `./serve` runs the same for several players.
///
///   Services services({.DataFolder = Files::HomeFolder() + "/server"});
///   services.Address()  // "http://127.0.0.1:41234", and below it:
///
///   /db/PATH.json       the database                  /files/…        what the content build made
///   /auth/accounts:…    sign-in, and /auth/token      /settings.json  remote settings
///   /game/live_qv/…     the game server               /time           the time, as text
///
/// It works on threads of its own. All that players have lies in the data folder, and what was acknowledged is there
/// after a kill at any moment. Beside the database stand two files for people: "settings.json" and "coupons.json".
///
/// Where the settings name a hosted "Database" at the start, the data moves there and games are sent after it.
/// Accounts, logins and rankings are still made here.
class Services {
public:
  struct Options {
    std::string DataFolder;
    std::string Host = "127.0.0.1";
    uint16_t Port = 0;                       ///< 0 takes a free one.
    std::vector<std::string> Proxies = {};   ///< On other machines; those on this one are known.
    std::string ContentFolder, StoreFolder;  ///< Empty: those beside the program.
    std::string OperatorKey;     ///< Whoever sends it as their session may read and write everything; empty for nobody.
    std::string DatabaseSecret;  ///< Of a hosted database. Empty: DATABASE_SECRET of the environment.
    std::string OldDatabaseSecret = {};  ///< Of the one that held the data until now; else OLD_DATABASE_SECRET.
    bool IsForOne = false;  ///< A player alone: a damaged database is replaced by a copy of some minutes ago.
  };

  /// Throws a `std::runtime_error` that tells why it can't start: the port is taken, another server has the folder, the
  /// database is damaged.
  explicit Services(Options options);
  ~Services();
  Services(const Services&) = delete;

  const std::string& Address() const { return _address; }

private:
  struct Parts;
  std::unique_ptr<Parts> _parts;
  std::string _address;
};
