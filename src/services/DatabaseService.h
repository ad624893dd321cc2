#pragma once
#include <memory>
#include <unordered_map>

#include "services/http/HttpExchange.h"
#include "services/players/Rights.h"

/// The realtime database in the REST form of hosted ones, so that a game needs another address and no other code to use
/// one of those. "PATH.json" takes GET, PUT, PATCH, POST and DELETE; with "Accept: text/event-stream" a GET stays open
/// and tells every change.
///
/// Beyond that, ".streams?to=[{"path": …, "orderBy": …}, …]" follows many places on one connection. The "id" of each
/// event is the place's number in the list.
class DatabaseService {
public:
  DatabaseService(DatabaseHost& database, const Accounts& accounts, PlayerShares& shares, RaidSeats& seats,
                  RaidFights& fights)
      : _database(database), _accounts(accounts), _shares(shares), _seats(seats), _fights(fights) {}

  /// The path begins behind the service's own address.
  void Handle(const std::shared_ptr<HttpExchange>& exchange, std::string_view path);

  /// Shows that streams are alive and ends those whose session is over; to be called every second.
  void KeepAlive();
  /// Whoever may go on opens new ones.
  void EndStreamsOf(const std::string& uid);

private:
  struct Stream {
    std::shared_ptr<HttpExchange> exchange;
    PlayerSession player;
    std::vector<DataWatches::Subscription> subscriptions;
    bool isBanned = false;  // when it was opened
  };
  struct Wish {
    DataPath path;
    DataQuery query;
  };
  struct Request {
    std::shared_ptr<HttpExchange> exchange;
    PlayerSession player;
    DataPath path;
    const HttpCall& Call() const { return exchange->Call(); }
  };

  void Read(const Request& request);
  void Listen(const Request& request);
  void ListenToMany(const Request& request);
  void OpenStream(const Request& request, const std::vector<Wish>& wishes, bool isNumbered);
  void End(Stream& stream, const DataWatches::Text& reason);
  void Write(const Request& request, DataNode node);
  void Update(const Request& request);
  void Add(const Request& request);
  /// Null where a chat can take another line of the player.
  const HttpAnswer* RefusalOfLine(const Request& request, const std::string& key);
  /// False where the player is in a room of their own already, with others.
  bool LeaveOwnRooms(const DataPath& rooms, const std::string& uid);
  /// Makes the changes where the player may and has room for them; their paths begin at the base.
  void Store(const Request& request, const DataPath& base, std::vector<DataChange> changes, HttpAnswer answer);
  bool TakeShare(const Request& request, const DataPath& base, const std::vector<DataChange>& changes);
  void CloseSurplusStreams(const std::string& listener);

  DatabaseHost& _database;
  const Accounts& _accounts;
  PlayerShares& _shares;
  RaidSeats& _seats;
  RaidFights& _fights;
  Rights _rights{_database, _seats, _fights};
  // Of a player, each more than somebody does who only plays. Games show only the newest rooms and lines.
  RateLimit _newRooms{8, 24 * 3600}, _entries{24, 24 * 3600}, _raidWrites{100, 600}, _lines{100, 600};
  // The same for all accounts of one client, so that they can't hide what everybody else does.
  PeerLimit _roomsAtHome{20, 24 * 3600}, _linesAtHome{8, 15};
  PeerLimit _largeAtHome{4 << 20, 2};  // bytes of large writes: whoever writes at the same time waits for the same disk
  std::unordered_map<HttpExchange*, Stream> _streams;
  std::unordered_map<std::string, std::deque<HttpExchange*>> _streamsOf;  // of each listener, the oldest first
  std::deque<std::pair<std::chrono::steady_clock::time_point, std::weak_ptr<HttpExchange>>> _signs;  // of life, by time
};
