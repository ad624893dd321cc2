#pragma once
#include <memory>
#include <unordered_map>

#include "services/http/HttpExchange.h"
#include "services/players/Rights.h"

/// The realtime database in the REST form of hosted ones, so that a game needs another address and no other code to use
/// one of those. "PATH.json" takes GET, PUT, PATCH, POST and DELETE; with "Accept: text/event-stream" a GET stays open
/// and tells every change.
class DatabaseService {
public:
  DatabaseService(DatabaseHost& database, const Accounts& accounts, PlayerShares& shares, RaidSeats& seats)
      : _database(database), _accounts(accounts), _shares(shares), _seats(seats) {}

  /// The path begins behind the service's own address.
  void Handle(const std::shared_ptr<HttpExchange>& exchange, std::string_view path);

  /// Shows that streams are alive and ends those whose session is over; to be called every half minute.
  void KeepAlive();

private:
  struct Stream {
    std::shared_ptr<HttpExchange> exchange;
    PlayerSession player;
    DataWatches::Subscription subscription;
  };
  struct Request {
    std::shared_ptr<HttpExchange> exchange;
    PlayerSession player;
    DataPath path;
    const HttpCall& Call() const { return exchange->Call(); }
  };

  void Read(const Request& request);
  void Listen(const Request& request);
  void Write(const Request& request, DataNode node);
  void Update(const Request& request);
  void Add(const Request& request);
  /// Null where a chat can take another line of the player.
  const HttpAnswer* RefusalOfLine(const std::string& uid, const std::string& key);
  /// Makes the changes where the player may and has room for them; their paths begin at the base.
  void Store(const Request& request, const DataPath& base, std::vector<DataChange> changes, HttpAnswer answer);
  bool TakeShare(const std::string& uid, const DataPath& base, const std::vector<DataChange>& changes);
  void CloseSurplusStreams(const std::string& listener);

  DatabaseHost& _database;
  const Accounts& _accounts;
  PlayerShares& _shares;
  RaidSeats& _seats;
  Rights _rights{_database, _seats};
  // Of a player, each more than somebody does who only plays. Games show only the newest rooms and lines.
  RateLimit _newRooms{8, 24 * 3600}, _entries{24, 24 * 3600}, _raidWrites{100, 600}, _lines{100, 600};
  std::unordered_map<HttpExchange*, Stream> _streams;
  std::unordered_map<std::string, std::deque<HttpExchange*>> _streamsOf;  // of each listener, the oldest first
};
