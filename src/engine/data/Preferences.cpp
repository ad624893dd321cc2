/*
 * Keeps all preferences in memory and saves the changed ones to a SQLite file. The constructor
 * loads every row; from then on the getters look only at the map, and changes just note their
 * keys. Flush writes those keys in one transaction, and they stay noted until it succeeds, so a
 * failed save is tried again with the next one. A damaged file is set aside and a new one filled
 * from memory.
 */
#include "engine/data/Preferences.h"

#include <sqlite3.h>

#include <filesystem>
#include <future>

#include "engine/core/Log.h"

/// The file. SQLite keeps a journal of changes (WAL) beside it: a flush appends the changed values there without
/// waiting for the device, which a kill of the app can't undo. Carrying the journal over into the file does wait, 20 ms
/// and more, so that a thread of its own does it and no frame.
class Preferences::Database {
public:
  ~Database() {
    // The order matters: the carrying over ends first, then the statements go, because SQLite
    // won't close a connection that still has some. Finalizing null does nothing, which covers an
    // Open that failed halfway.
    if (_transfer.valid()) _transfer.wait();
    for (sqlite3_stmt* statement : {_set, _remove}) sqlite3_finalize(statement);
    sqlite3_close(_file);
  }

  bool Open(const std::string& path) {
    _path = path;
    // Answers true so that it can stand in the chain below. Setting a hook also replaces SQLite's
    // own automatic checkpoint, which would run within a commit.
    auto listen = [this] { return sqlite3_wal_hook(_file, NoteJournal, this), true; };
    // Stops at the first failure, whose code stays in `_result`. The page size must come before
    // the journal mode, since it can't be changed once WAL is on.
    return Succeeds(sqlite3_open(path.c_str(), &_file)) && Succeeds(sqlite3_busy_timeout(_file, 500)) &&
           Run("PRAGMA page_size = 16384") && Run("PRAGMA journal_mode = WAL") && Run("PRAGMA synchronous = NORMAL") &&
           listen() && Run("PRAGMA journal_size_limit = 16777216") &&
           Run("CREATE TABLE IF NOT EXISTS preferences (key TEXT PRIMARY KEY, value)") &&
           Prepare("INSERT INTO preferences VALUES (?, ?) ON CONFLICT (key) DO UPDATE SET value = excluded.value",
                   _set) &&
           Prepare("DELETE FROM preferences WHERE key = ?", _remove);
  }

  // `_remove` is prepared last, so it is set only if all of Open succeeded.
  bool IsOpen() const { return _remove; }

  /// Reads a file that can't be opened for sharing: that takes room on the disk for the journal's index, even to read.
  bool ReadAlone(const std::string& path, std::unordered_map<std::string, Value>& values) {
    // Without the flag to create, a missing file is an error. The locking mode must be set before
    // the first read, so that the journal's index stays in this process's memory.
    return Succeeds(sqlite3_open_v2(path.c_str(), &_file, SQLITE_OPEN_READWRITE, nullptr)) &&
           Run("PRAGMA locking_mode = EXCLUSIVE") && ReadAll(values);
  }

  /// Hands over each value; stops early where the file is damaged.
  bool ReadAll(std::unordered_map<std::string, Value>& values) {
    sqlite3_stmt* rows = nullptr;
    if (!Prepare("SELECT key, value FROM preferences", rows)) return false;
    while ((_result = sqlite3_step(rows)) == SQLITE_ROW) values.insert_or_assign(TextAt(rows, 0), ValueAt(rows));
    sqlite3_finalize(rows);
    // Any other code is the error that ended the loop, kept for IsDamaged and Reason. Rows read
    // before it remain in `values`.
    return _result == SQLITE_DONE;
  }

  // Takes the write lock at once, so waiting for another connection happens here and not at the
  // first change.
  bool Begin() { return Run("BEGIN IMMEDIATE"); }
  bool Commit() {
    if (!Run("COMMIT")) return false;
    // Only asks, without waiting. Replacing the future of a running task would block until that
    // task ends.
    bool isRunning = _transfer.valid() && _transfer.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
    if (_journalPages > MostJournalPages && !isRunning) _transfer = std::async(std::launch::async, Transfer, _path);
    return true;
  }
  // Goes past Succeeds on purpose: `_result` must keep the failure that led here.
  void Cancel() { sqlite3_exec(_file, "ROLLBACK", nullptr, nullptr, nullptr); }

  bool Set(const std::string& key, const Value& value) {
    Bind(_set, 1, key);
    if (auto* text = std::get_if<std::string>(&value)) Bind(_set, 2, *text);
    if (auto* integer = std::get_if<int32_t>(&value)) sqlite3_bind_int(_set, 2, *integer);
    if (auto* real = std::get_if<float>(&value)) sqlite3_bind_double(_set, 2, *real);
    return Step(_set);
  }

  bool Remove(const std::string& key) {
    Bind(_remove, 1, key);
    return Step(_remove);
  }

  // The low byte is the basic code, also within an extended one: 267 & 255 is 11, SQLITE_CORRUPT.
  bool IsDamaged() const { return (_result & 255) == SQLITE_CORRUPT || (_result & 255) == SQLITE_NOTADB; }
  std::string Reason() const { return sqlite3_errstr(_result); }

private:
  static constexpr int MostJournalPages = 1000;  // 16 MB

  static void Transfer(std::string path) {
    sqlite3* file = nullptr;
    if (sqlite3_open(path.c_str(), &file) == SQLITE_OK) {
      // The statement opens the journal first. The function of the same name doesn't: on a new connection it does
      // nothing.
      sqlite3_exec(file, "PRAGMA wal_checkpoint(PASSIVE)", nullptr, nullptr, nullptr);
    }
    // Also after a failed open, which usually leaves a handle to release.
    sqlite3_close(file);
  }

  // SQLite calls this within the commit, so it only notes the journal's length; Commit looks at it
  // right afterwards.
  static int NoteJournal(void* database, sqlite3*, const char*, int pages) {
    static_cast<Database*>(database)->_journalPages = pages;
    return SQLITE_OK;
  }

  bool Succeeds(int result) {
    _result = result;
    return result == SQLITE_OK || result == SQLITE_DONE;
  }
  bool Run(const char* command) { return Succeeds(sqlite3_exec(_file, command, nullptr, nullptr, nullptr)); }
  bool Prepare(const char* command, sqlite3_stmt*& statement) {
    return Succeeds(sqlite3_prepare_v2(_file, command, -1, &statement, nullptr));
  }
  bool Step(sqlite3_stmt* statement) {
    int result = sqlite3_step(statement);
    // Makes the statement ready for the next key. The result is taken before, since that is the
    // one to judge.
    sqlite3_reset(statement);
    sqlite3_clear_bindings(statement);
    return Succeeds(result);
  }
  static void Bind(sqlite3_stmt* statement, int place, const std::string& text) {
    // SQLITE_STATIC means that no copy is made: the text must live until Step has run and cleared
    // the bindings.
    sqlite3_bind_text64(statement, place, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8);
  }
  static std::string TextAt(sqlite3_stmt* row, int column) {
    auto* text = reinterpret_cast<const char*>(sqlite3_column_text(row, column));
    // The text is fetched before its size, because fetching may convert the value and the size is
    // that of the converted form.
    return std::string(text ? text : "", sqlite3_column_bytes(row, column));
  }
  static Value ValueAt(sqlite3_stmt* row) {
    // The column has no declared type, so each value comes back in the kind in which it was
    // stored.
    switch (sqlite3_column_type(row, 1)) {
      case SQLITE_INTEGER: return int32_t(sqlite3_column_int(row, 1));
      case SQLITE_FLOAT: return float(sqlite3_column_double(row, 1));
      default: return TextAt(row, 1);
    }
  }

  std::string _path;
  std::future<void> _transfer;
  int _journalPages = 0;
  sqlite3* _file = nullptr;
  sqlite3_stmt *_set = nullptr, *_remove = nullptr;
  int _result = SQLITE_OK;
};

Preferences::Preferences(std::string path) : _path(std::move(path)) {
  std::error_code error;
  std::filesystem::create_directories(std::filesystem::path(_path).parent_path(), error);
  _database = std::make_unique<Database>();
  if (_database->Open(_path) && _database->ReadAll(_values)) return;

  LogError("Can't open " + _path + ": " + _database->Reason());
  // Whatever was read before the damage is in `_values` and goes into the new file. If that fails,
  // the keys stay noted for the next Flush.
  if (_database->IsDamaged()) {
    (void)(Renew() && Write());
    return;
  }
  // Closes the failed connection before the file is read another way. The new one isn't open, so
  // Write will try to open it again.
  _database = std::make_unique<Database>();
  bool isThere = std::filesystem::exists(_path, error);
  // A missing file just means no values yet. One that exists but can't be read must not pass for
  // that.
  if (isThere && !Database().ReadAlone(_path, _values)) throw std::runtime_error("Can't read " + _path);
}

Preferences::~Preferences() { (void)Flush(); }

std::string Preferences::GetText(const std::string& key, std::string_view absent) const {
  auto found = _values.find(key);
  // A value of another kind counts as absent; nothing is converted.
  auto* text = found == _values.end() ? nullptr : std::get_if<std::string>(&found->second);
  return text ? *text : std::string(absent);
}

int32_t Preferences::GetInt(const std::string& key, int32_t absent) const {
  auto found = _values.find(key);
  auto* integer = found == _values.end() ? nullptr : std::get_if<int32_t>(&found->second);
  return integer ? *integer : absent;
}

float Preferences::GetFloat(const std::string& key, float absent) const {
  auto found = _values.find(key);
  auto* real = found == _values.end() ? nullptr : std::get_if<float>(&found->second);
  return real ? *real : absent;
}

void Preferences::Set(const std::string& key, Value value) {
  auto [entry, isNew] = _values.try_emplace(key);
  // A new key is noted even if its value equals the default that try_emplace has just made;
  // otherwise it would never reach the file.
  if (!isNew && entry->second == value) return;
  entry->second = std::move(value);
  _changed.insert(key);
}

void Preferences::Delete(const std::string& key) {
  // The key is noted though its value is gone: that is how Write knows to delete the row.
  if (_values.erase(key)) _changed.insert(key);
}

void Preferences::DeleteAll() {
  DeleteWhere([](auto&) { return true; });
}

void Preferences::DeleteWhere(const std::function<bool(const std::string& key)>& fits) {
  std::erase_if(_values, [&](auto& entry) {
    const bool goes = fits(entry.first);
    if (goes) _changed.insert(entry.first);
    return goes;
  });
}

bool Preferences::Flush() {
  if (_changed.empty() || Write()) return true;
  LogError("Can't save " + _path + ": " + _database->Reason());
  // Only damage gets a second try, with a new file that takes all values.
  return _database->IsDamaged() && Renew() && Write();
}

bool Preferences::Write() {
  if (!_database->IsOpen()) {
    _database = std::make_unique<Database>();
    if (!_database->Open(_path)) return false;
  }
  if (!_database->Begin()) return false;
  for (auto& key : _changed) {
    auto value = _values.find(key);
    // What counts is the state now, not the steps to it: a key set and then deleted costs one
    // removal.
    if (value == _values.end() ? _database->Remove(key) : _database->Set(key, value->second)) continue;
    _database->Cancel();
    return false;
  }
  if (!_database->Commit()) {
    // A commit that fails can leave the transaction open, and the next BEGIN would then fail too.
    _database->Cancel();
    return false;
  }
  _changed.clear();
  return true;
}

/// Sets a damaged file aside. All values are in memory, so the new one takes them over.
bool Preferences::Renew() {
  // Closes the old connection, so that the files aren't in use while they are renamed.
  _database = std::make_unique<Database>();
  std::error_code error;
  // The journal has to move along, or it would lie beside the new file as if it belonged to it.
  // Files that don't exist are passed over, and those set aside earlier are replaced.
  for (const char* suffix : {"", "-wal", "-shm"}) {
    std::filesystem::rename(_path + suffix, _path + ".damaged" + suffix, error);
  }
  // Keys already noted for removal stay in the set; in the new file their removal finds no row and
  // does no harm.
  for (auto& [key, value] : _values) _changed.insert(key);
  return _database->Open(_path);
}
