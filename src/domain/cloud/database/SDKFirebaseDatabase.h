#pragma once
#include "engine/core/Subject.h"
#include "engine/data/Json.h"
#include "platform/database/DatabaseReference.h"

class MaintenanceWatch;
struct DataRemoteRoot;

/// The realtime database as the game uses it: places below the node of the chosen game server, records instead of JSON,
/// and one way of dealing with a missing network.
///
/// Reads and removals show the connecting indicator, writes where they are asked to. Writes take their data at the call
/// and keep their order. Without a network they wait behind a message; of one that fails, the caller tells the player.
class SDKFirebaseDatabase : public Object {
public:
  SDKFirebaseDatabase();

  void Initialize(Ref<::Database> database);
  /// References made earlier keep their server.
  void SetServer(int32_t index);
  int32_t Server() const { return _server; }
  const Ref<::Database>& Database() const { return _database; }
  /// While a call of this object shows the connecting indicator.
  bool IsOnline() const { return _isOnline; }

  /// Above all game servers.
  DatabaseReference Root() const { return {_database, ""}; }
  DatabaseReference GetServerRoot() const { return Root().Child(_serverPath); }
  DatabaseReference GetCollection(std::string_view collection) const { return GetServerRoot().Child(collection); }
  /// Where this server's raids are: its own node, or one that it shares with other servers.
  DatabaseReference GetRaidRoot() const;
  static std::string GetKeyForDebug(const DatabaseReference& dbref);

  /// For whoever must tell "nothing there" from "no answer": throws where the read fails.
  Task<DatabaseSnapshot> ReadAsync(DatabaseQuery query);

  /// A record is given as a `Ref`. Null, or 0, where there is nothing or it can't be read.
  template <class T, class Result = std::conditional_t<std::is_base_of_v<Object, T>, Ref<T>, T>>
  Task<Result> GetDataAsync(DatabaseQuery query) {
    DatabaseSnapshot node = co_await ReadOrNothingAsync(std::move(query));
    if constexpr (std::is_base_of_v<Object, T>) {
      co_return Decode<T>(node);
    } else {
      co_return node.Exists() ? Json::Read<T>(node.Json()) : T{};
    }
  }
  /// Empty also where it can't be read.
  template <class T>
  Task<Map<std::string, Ref<T>>> GetDataListAsync(DatabaseQuery query) {
    co_return DecodeList<T>(co_await ReadOrNothingAsync(std::move(query)));
  }
  /// Null where the node is missing or holds no record.
  template <class T>
  static Ref<T> Decode(const DatabaseSnapshot& node) {
    return node.Value().As<JsonValue::Members>() ? Json::Read<Ref<T>>(node.Json()) : nullptr;
  }
  /// The children by key, in the order of the query, up to the first one that is no record.
  template <class T>
  static Map<std::string, Ref<T>> DecodeList(const DatabaseSnapshot& node) {
    Map<std::string, Ref<T>> records;
    for (auto& child : node.Children()) {
      Ref<T> record = Decode<T>(child);
      if (!record) break;
      records.Set(child.Key(), record);
    }
    return records;
  }
  Task<Ref<DataRemoteRoot>> GetRemoteRoot();

  // These answer whether it is written.
  Task<bool> SetDataAsync(DatabaseReference dbref, const JsonValue& data, bool showConnect) {
    return SetJsonAsync(std::move(dbref), data.Write(), showConnect);
  }
  template <class T>
  Task<bool> SetDataAsync(DatabaseReference dbref, const Ref<T>& record, bool showConnect) {
    return SetJsonAsync(std::move(dbref), Json::Write(*record), showConnect);
  }
  Task<bool> SetJsonAsync(DatabaseReference dbref, std::string json, bool showConnect);
  /// Replaces the named children and leaves the others.
  Task<bool> UpdateChildAsync(DatabaseReference dbref, JsonValue::Members dic, bool showConnect);
  /// A failure goes unnoticed.
  Task<> RemoveDataAsync(DatabaseReference dbref);

  /// Tells the player once of a maintenance that begins soon.
  void CheckMaintenanceSystemChat();
  /// The minutes left, with each notice of a maintenance.
  Observable<int32_t>& OnServerDownRemainMinte();

private:
  class Online;
  Task<DatabaseSnapshot> ReadOrNothingAsync(DatabaseQuery query);
  Task<bool> WriteAsync(std::function<Task<WriteResult>()> write, bool showConnect);
  Task<> WaitForNetworkAsync();

  Ref<::Database> _database;
  int32_t _server = 1;
  std::string _serverPath;  // empty until a server is chosen
  bool _isOnline = false;
  std::optional<Task<>> _networkWait;
  Ref<MaintenanceWatch> _maintenance;
};
