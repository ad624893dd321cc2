/*
 * Builds the whole server out of its parts and directs each request to one of them. Services fills
 * in the options that were left empty, then makes Parts, whose constructor opens the database,
 * reads the settings, moves the data if they name a hosted database, sets up the repeated jobs and
 * at last starts HTTP. Requests enter at Handle, which picks a part by the path. Slow rounds such
 * as the ranking are cut into steps that are posted back to the same queue.
 */
#include "services/Services.h"

#include <sys/stat.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <filesystem>

#include "engine/core/Calendar.h"
#include "engine/data/Files.h"
#include "services/DatabaseService.h"
#include "services/GameServer.h"
#include "services/Housekeeping.h"
#include "services/Keeper.h"
#include "services/LeagueDraws.h"
#include "services/Rankings.h"
#include "services/SignInService.h"
#include "services/data/DataStore.h"
#include "services/data/SpareCopy.h"
#include "services/http/HttpServer.h"

using namespace std::chrono_literals;

namespace {
constexpr size_t LargestQuestion = 80 << 10;  // outside the database; receipts are the largest

// Returns the folder so that it can stand within an expression. The rights are set on a folder
// that was there before too: only its owner may enter.
std::string Made(const std::string& folder) {
  std::filesystem::create_directories(folder);
  chmod(folder.c_str(), 0700);
  return folder;
}

std::string BackupOf(const Services::Options& options) { return options.DataFolder + "/players.backup.db"; }

// Runs while the arguments for the database are made, so before it is opened. A player alone gets
// a damaged file replaced; a server for several refuses to start where its database is empty and
// the backup is not.
std::string DatabaseOf(const Services::Options& options) {
  std::string file = Made(options.DataFolder) + "/players.db";
  if (options.IsForOne) {
    SpareCopy::ReplaceDamaged(file);
  } else if (const std::string copy = BackupOf(options);
             Files::Exists(copy) && DataStore(file).IsEmpty() && !DataStore(copy).IsEmpty()) {
    // The next copy, of nothing, would take its place.
    throw DataError(file + " holds nothing. Put " + copy + " in its place, or take that away to begin anew.");
  }
  return file;
}

HttpAnswer TellTime() {
  return {.Body = Calendar::UtcNow().ToText("yyyy-MM-ddTHH:mm:ss.fffZ"), .ContentType = "text/plain"};
}
}  // namespace

// The members are built in the order in which they are declared, whatever the list of the
// constructor says, and are destroyed in reverse. A part therefore has to stand below those it is
// given.
struct Services::Parts {
  explicit Parts(const Options& options)
      : http(options.Host, options.Port, {.Proxies = options.Proxies}),
        database(DatabaseOf(options), post),
        accounts(database, shares, post, options.OperatorKey),
        settings(database, options.DataFolder + "/settings.json", options.ContentFolder + "/Service/Settings.json"),
        game(database, accounts, settings,
             {options.ContentFolder + "/Service/StartingSave.json", options.DataFolder + "/coupons.json"}),
        rankings(database, settings, Seasons::Read(options.ContentFolder, options.StoreFolder)),
        store(options.StoreFolder) {
    // Comes before the jobs are set up, as their intervals and the choice of jobs depend on
    // whether the database is hosted.
    ChooseDatabase(options.DatabaseSecret, options.OldDatabaseSecret);
    http.Every(1s, [this] {
      database.ExpireWrites();
      settings.Refresh();
      seats.FreeUnused();
    });
    // From a hosted one all scores have to be loaded.
    http.Every(database.Hosted() ? 300s : 10s, [this] { keeper.Do([this] { Rank(); }); });
    // Once at the start too, or the first ranking would wait for 10 or 300 seconds.
    http.Post([this] { keeper.Do([this] { Rank(); }); });
    http.Every(1s, [this] { databaseService.KeepAlive(); });
    http.Every(1min, [this] {
      keeper.Do([this] { housekeeping.Sweep(); });
      fights.Forget();
    });
    if (!database.Hosted()) {
      seats.FreeLost();
      accounts.RemoveExpired();
      http.Every(1h, [this] { accounts.RemoveExpired(); });
    }
    accounts.OnSessionsEnd([this](const std::string& uid) { databaseService.EndStreamsOf(uid); });
    if (options.IsForOne) {
      // The file name is copied into the job, as the options are gone when it runs later.
      auto copy = [this, file = options.DataFolder + "/players.db"] { SpareCopy::Renew(file, database.Root()); };
      http.Every(5min, copy);
      http.Post(copy);
    } else {
      auto copy = [this, file = BackupOf(options)] { database.BackUp(file); };
      http.Every(10min, copy);
      http.Post(copy);
    }
    // Last, so that a request finds every part, job and callback in place.
    http.Start([this](const std::shared_ptr<HttpExchange>& exchange) { Handle(exchange); });
  }
  // Stops before any member is destroyed: the jobs and the handler hold a bare pointer to this
  // object.
  ~Parts() { http.Stop(); }

  void ChooseDatabase(const std::string& secret, const std::string& oldSecret) {
    std::string address = settings.Database();
    if (address.empty()) return database.MoveTo(nullptr);
    if (secret.empty()) throw std::runtime_error("DATABASE_SECRET must hold the secret of " + address);
    // Has to come before the move.
    game.NoteWherePlayersAre();
    database.MoveTo(std::make_unique<HostedDatabase>(address, secret, post), oldSecret);
    accounts.SignWith(secret);
    // Refresh calls this only when the settings have changed. With an unchanged file the new
    // database would not be told the places.
    settings.ShareRoots();
  }

  void Rank() {
    database.Fetch(rankings.Places(), [this](bool isFetched) {
      // The two fetches don't wait for each other, and what wasn't fetched is left for the next
      // round.
      if (isFetched && rankings.Begin()) GoOnRanking();
    });
    database.Fetch(league.Places(), [this](bool isFetched) {
      if (isFetched) league.Update();
    });
  }

  /// Requests are served between the steps. A stepped calendar waits for the whole round, so that runs repeat.
  void GoOnRanking() {
    if (Calendar::IsStepped()) return rankings.Update();
    // Each step posts the next one until Step says that nothing is left.
    if (rankings.Step()) http.Post([this] { GoOnRanking(); });
  }

  void Handle(const std::shared_ptr<HttpExchange>& exchange) {
    auto& call = exchange->Call();
    std::string_view path = call.Path;
    auto isBelow = [&](std::string_view place) {
      // Cuts the place off only where it matches: "/db/a.json" becomes "/a.json", while "/dbx" and
      // a bare "/db" stay whole for the tests that follow.
      bool is = path.starts_with(place) && path.substr(place.size()).starts_with('/');
      if (is) path.remove_prefix(place.size());
      return is;
    };
    // Checked ahead of all routes: 80 << 10 is 81920 bytes, and only paths below "/db/" may exceed
    // it.
    if (call.Body.size() > LargestQuestion && !path.starts_with("/db/")) {
      return exchange->Answer(HttpAnswer::Error(413, "The body is too large."));
    }
    bool isGet = call.Method == "GET" || call.Method == "HEAD";
    bool isStream = call.Header("accept").contains("text/event-stream");
    // Has to stand before "/db", which would take the second path. Only this answer fills in
    // "{base}"; a client that wants a stream goes on to the database.
    if (isGet && !isStream && (path == "/settings.json" || path == "/db/union/remote.json")) {
      exchange->Answer(settings.Answer(call));
    } else if (isBelow("/db")) {
      databaseService.Handle(exchange, path);
    } else if (isBelow("/auth")) {
      signIn.Handle(exchange, path);
    } else if (isBelow("/game")) {
      game.Handle(exchange, path);
    } else if (isGet && isBelow("/files")) {
      exchange->Answer(FileAt(path));
    } else if (isGet && path == "/time") {
      exchange->Answer(TellTime());
    } else {
      exchange->Answer(HttpAnswer::Error(404, "Nothing here"));
    }
  }

  /// Names that begin with a dot are no content: neither hidden files nor the way out of the folder.
  HttpAnswer FileAt(std::string_view path) const {
    // The path still has its leading slash, so "/." finds a dot at the start of any name, the
    // first included: "/../x" is refused, "/a..b" is not.
    if (path.contains("/.") || path.contains('\\')) return HttpAnswer::Error(404, "No such file");
    return {.ContentType = "application/octet-stream", .File = store + std::string(path)};
  }

  // Declared first and so destroyed last, as the other parts post their jobs to it.
  HttpServer http;
  DatabaseHost::Post post = [this](std::function<void()> job) { http.Post(std::move(job)); };
  DatabaseHost database;
  PlayerShares shares{database};
  RaidSeats seats{database};
  RaidFights fights{database};
  Accounts accounts;
  Keeper keeper{database};
  Housekeeping housekeeping{database, accounts};
  RemoteSettings settings;
  GameServer game;
  Rankings rankings;
  LeagueDraws league{database, settings};
  SignInService signIn{accounts};
  DatabaseService databaseService{database, accounts, shares, seats, fights};
  std::string store;
  CalendarFollower follower{[this] { http.CatchUp(); }};
};

Services::Services(Options options) {
  if (options.ContentFolder.empty()) options.ContentFolder = Files::PackageFolder();
  if (options.StoreFolder.empty()) {
    // Beside the package folder, not in it: "/opt/game/data" leads to "/opt/game/store".
    options.StoreFolder = (std::filesystem::path(Files::PackageFolder()).parent_path() / "store").string();
  }
  // An option that is given wins over the environment, here and below.
  if (const char* secret = std::getenv("DATABASE_SECRET"); secret && options.DatabaseSecret.empty()) {
    options.DatabaseSecret = secret;
  }
  if (const char* secret = std::getenv("OLD_DATABASE_SECRET"); secret && options.OldDatabaseSecret.empty()) {
    options.OldDatabaseSecret = secret;
  }
  _parts = std::make_unique<Parts>(options);
  // An IPv6 address needs brackets, or its colons would run into the port: "::1" becomes "[::1]".
  std::string host = options.Host.contains(':') ? "[" + options.Host + "]" : options.Host;
  // The port is asked from the server, as an option of 0 doesn't tell which one was taken.
  _address = "http://" + host + ":" + std::to_string(_parts->http.Port());
}

// Stands here because the header only declares Parts, and a unique_ptr needs the complete type to
// delete it.
Services::~Services() = default;
