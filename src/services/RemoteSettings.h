#pragma once
#include <ctime>
#include <string>

#include "services/http/HttpCall.h"
#include "services/players/Rights.h"

/// The settings that steer all games at run time: server list, versions, notices and switches. They stand in a file
/// that people edit while the server runs; within a second the new ones are served, here and in the database. A file
/// with a mistake is reported, and the old settings stay.
///
/// "{base}" in the file is the server's own address, as the asking client knows it.
class RemoteSettings {
public:
  static constexpr const char* Place = DatabaseHost::SettingsPlace;

  /// Begins with a copy of the original where there is no file yet. As long as nobody edits that, a new original
  /// replaces it; afterwards the log tells what it lacks.
  RemoteSettings(DatabaseHost& database, std::string file, const std::string& original);

  HttpAnswer Answer(const HttpCall& call) const;
  /// To be called every second.
  void Refresh();
  /// Tells a hosted database, whose rules need it, where games play: below game servers, and places that those share.
  void ShareRoots();

  /// The address of the hosted database; empty where the data is with this server.
  std::string Database() const { return _database[DataPath(Place) / "Database"].ToText(); }
  std::vector<int64_t> Servers() const;
  bool HasServer(int64_t number) const { return FindServer(number) != nullptr; }
  /// The game server's season of the stage ranking; 0 without one.
  int64_t SeasonOf(int64_t server) const;
  /// Whether a game server is under maintenance for this player: not for those whom the settings let in nevertheless,
  /// nor for a version of the game that is under review.
  bool IsClosed(const std::string& server, const std::string& uid, std::string_view appVersion) const;
  /// Whether a nickname holds a word that the settings forbid.
  bool IsBadNick(std::string_view nick) const;

private:
  const DataNode* FindServer(int64_t number) const;

  DatabaseHost& _database;
  std::string _file;
  std::pair<int64_t, int64_t> _state;  // of the file when it was read: time, size
};
