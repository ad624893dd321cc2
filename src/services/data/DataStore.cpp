/*
 * Keeps the newest writes in an SQLite table, one row for each path, by a thread of its own. `Add`
 * puts writes in line under the mutex; `Run` takes over what waits, `Keep` stores it in one
 * transaction, and `_committed` then hears the number of the newest `Add` included. Writes that
 * fail stay with the thread and are tried again. Copies are made by the same thread, a step in
 * each round, so that writes get their turn in between. `Read` gives the rows back in the order in
 * which they were written, which rebuilds the data.
 */
#include "services/data/DataStore.h"

#include <sqlite3.h>
#include <sys/stat.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <ranges>
#include <set>

#include "engine/core/Log.h"
#include "services/data/DataPath.h"

namespace {
constexpr auto RetryDelay = std::chrono::seconds(1);
constexpr int PagesAStep = 256;  // of a copy, while writes wait: 1 MB
constexpr int RowsAStep = 16;    // that are read again
constexpr int64_t Form = 2;      // of the file, and one more with each that earlier versions can't read

[[noreturn]] void FailByDamage(sqlite3* file, std::string_view reason) {
  throw DamagedStore(std::string(sqlite3_db_filename(file, "main")) + " is damaged: " + std::string(reason) + ".");
}

[[noreturn]] void Fail(sqlite3* file) {
  // The low byte is the primary code; extended codes carry their details above it.
  const int reason = sqlite3_errcode(file) & 255;
  if (reason == SQLITE_BUSY) throw DataError("Another server uses the data folder.");
  if (reason == SQLITE_CORRUPT || reason == SQLITE_NOTADB) FailByDamage(file, sqlite3_errmsg(file));
  throw DataError(std::string("The database fails: ") + sqlite3_errmsg(file));
}

/// Of each place only the newest write is of use. While the disk is full, all of them would fill the memory.
void DropOutdated(std::vector<DataStore::Write>& writes) {
  // Going from the newest to the oldest, a write is dropped if its own place or one above it has
  // been written later. Of "a/b", "a", "a/c" the last two stay: "a" replaces "a/b", but came
  // before "a/c".
  std::set<std::string> newer;
  auto isOutdated = [&](const DataPath& path) {
    for (DataPath place = path;; place = place.Parent()) {
      if (newer.contains(place.ToText())) return true;
      if (place.IsRoot()) return false;
    }
  };
  std::vector<DataStore::Write> kept;
  for (auto& write : writes | std::views::reverse) {
    if (isOutdated(write.Path)) continue;
    newer.insert(write.Path);
    kept.push_back(std::move(write));
  }
  // Back to the order of writing: were "a" stored after "a/c", it would delete it.
  std::ranges::reverse(kept);
  writes = std::move(kept);
}
}  // namespace

// Owns a prepared statement that can be run many times. Bound texts aren't copied, so they must
// live until the statement has run. `Step` resets it after the last row or a failure; who stops at
// a row before has to reset it before binding anew.
struct DataStore::Statement {
  Statement(sqlite3* file, const char* sql) : file(file) {
    if (sqlite3_prepare_v2(file, sql, -1, &statement, nullptr) != SQLITE_OK) Fail(file);
  }
  ~Statement() { sqlite3_finalize(statement); }
  Statement(const Statement&) = delete;

  Statement& Bind(int index, std::string_view text) {
    sqlite3_bind_text64(statement, index, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8);
    return *this;
  }
  Statement& BindBytes(int index, std::string_view bytes) {
    // As a blob the bytes are kept as they are, even in a column declared as text.
    sqlite3_bind_blob64(statement, index, bytes.data(), bytes.size(), SQLITE_STATIC);
    return *this;
  }
  /// True while there is a row.
  bool Step() {
    int result = sqlite3_step(statement);
    if (result == SQLITE_ROW) return true;
    sqlite3_reset(statement);
    if (result != SQLITE_DONE) Fail(file);
    return false;
  }
  // The view points into SQLite's memory and ends with the next `Step`, a reset or the end of the
  // statement.
  std::string_view Bytes(int column) const {
    auto* bytes = static_cast<const char*>(sqlite3_column_blob(statement, column));
    return {bytes, size_t(sqlite3_column_bytes(statement, column))};
  }

  int64_t Integer(int column) const { return sqlite3_column_int64(statement, column); }

  sqlite3* file;
  sqlite3_stmt* statement = nullptr;
};

/// A copy under way. It takes in what is written to the original meanwhile. Where the disk has lost a part of that, the
/// copy lacks it too: only one that can be read takes the place of the last.
class DataStore::Copy {
public:
  Copy(sqlite3* original, std::string file) : _name(std::move(file)), _partName(_name + ".part") {
    // A part left behind by an interrupted copy would otherwise be opened as the target.
    std::filesystem::remove(_partName);
    if (sqlite3_open(_partName.c_str(), &_part) == SQLITE_OK) {
      chmod(_partName.c_str(), 0600);
      _steps = sqlite3_backup_init(_part, "main", original, "main");
    }
    if (_steps) return;
    const std::string reason = sqlite3_errmsg(_part);
    // No destructor runs for an object whose constructor throws, so the handles are closed here,
    // after the message has been read from them.
    Close();
    throw DataError(reason);
  }
  ~Copy() {
    Close();
    std::error_code none;
    std::filesystem::remove(_partName, none);
  }
  Copy(const Copy&) = delete;

  /// False when it is whole.
  bool Step() {
    if (_steps) {
      const int result = sqlite3_backup_step(_steps, PagesAStep);
      // More pages are left. Any other result but `SQLITE_DONE` throws and so ends the copy.
      if (result == SQLITE_OK) return true;
      sqlite3_backup_finish(std::exchange(_steps, nullptr));
      if (result != SQLITE_DONE) throw DataError(sqlite3_errstr(result));
      _rows = std::make_unique<Statement>(_part, "SELECT json FROM writes");
    }
    // Reads the finished copy through, 16 rows a step. A row that can't be read makes `Step` throw
    // before the rename, and the last copy stays in its place.
    for (int row = 0; row < RowsAStep; ++row) {
      if (_rows->Step()) {
        _rows->Bytes(0);
        continue;
      }
      Close();
      std::filesystem::rename(_partName, _name);
      return false;
    }
    return true;
  }

private:
  void Close() {
    // SQLite doesn't close a file that still has statements or backups, so these go first. The
    // handles are set to null, which lets the destructor call this again after a finished copy.
    _rows.reset();
    sqlite3_backup_finish(std::exchange(_steps, nullptr));
    sqlite3_close(std::exchange(_part, nullptr));
  }

  std::string _name, _partName;
  sqlite3* _part = nullptr;
  sqlite3_backup* _steps = nullptr;
  std::unique_ptr<Statement> _rows;  // once all is copied
};

DataStore::DataStore(const std::string& file) {
  if (sqlite3_open(file.c_str(), &_file) != SQLITE_OK) {
    std::string reason = sqlite3_errmsg(_file);
    // Even a failed open leaves a handle that has to be closed, but only after its message has
    // been read.
    sqlite3_close(_file);
    throw DataError(file + " can't be opened: " + reason);
  }
  chmod(file.c_str(), 0600);  // players' data is nobody else's on this machine
  try {
    sqlite3_busy_timeout(_file, 5000);
    // The exclusive lock is held until the file is closed: another server waits the 5 seconds set
    // above, then fails as busy. With `FULL`, a commit returns only once it is synced to the disk.
    Execute("PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL");
    const int64_t form = FormOfFile();
    // An older server would take what it can't read for something else, and give it out.
    if (form > Form) throw DataError(file + " has been written by a newer version, which alone can read it.");
    Execute(
        "CREATE TABLE IF NOT EXISTS writes (number INTEGER PRIMARY KEY, path TEXT NOT NULL UNIQUE, json TEXT NOT "
        "NULL)");
    if (form < Form) Execute("PRAGMA user_version = " + std::to_string(Form));
    // "0" follows "/": between them lies everything below a path.
    _removeBelow = std::make_unique<Statement>(_file, "DELETE FROM writes WHERE path > ?1 || '/' AND path < ?1 || '0'");
    _remove = std::make_unique<Statement>(_file, "DELETE FROM writes WHERE path = ?1");
    _insert = std::make_unique<Statement>(
        _file,
        "INSERT INTO writes (number, path, json) VALUES ((SELECT ifnull(max(number), 0) + 1 FROM writes), ?1, ?2)");
    _find = std::make_unique<Statement>(_file, "SELECT 1 FROM writes WHERE path = ?1");
  } catch (...) {
    // The statements have to be gone before the file can be closed, and members would be destroyed
    // only after this block.
    Forget();
    sqlite3_close(_file);
    throw;
  }
}

DataStore::~DataStore() {
  {
    // Under the lock, the flag can't slip in between the thread's look at it and its falling
    // asleep, which would lose the wake-up.
    std::lock_guard lock(_mutex);
    _isStopping = true;
  }
  _added.notify_one();
  if (_thread.joinable()) _thread.join();
  // Only after the join, since the thread uses the statements and the copy without a lock.
  Forget();
  sqlite3_close(_file);
}

void DataStore::Forget() {
  // The copy reads from `_file`, so it must end before that is closed.
  _copy.reset();
  for (auto* statement : {&_removeBelow, &_remove, &_insert, &_find}) statement->reset();
}

int64_t DataStore::FormOfFile() {
  Statement version(_file, "PRAGMA user_version");
  return version.Step() ? version.Integer(0) : 0;
}

void DataStore::Execute(const std::string& sql) {
  if (sqlite3_exec(_file, sql.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK) Fail(_file);
}

void DataStore::Check() {
  Statement check(_file, "PRAGMA quick_check(1)");
  if (check.Step() && check.Bytes(0) != "ok") FailByDamage(_file, check.Bytes(0));
}

bool DataStore::IsEmpty() { return !Statement(_file, "SELECT 1 FROM writes LIMIT 1").Step(); }

void DataStore::Read(const std::function<void(std::string_view path, std::string_view json)>& receive) {
  // A row for "a/b" that stands beside one for "a" is the later write and has the higher number,
  // so whoever applies the rows in this order ends with the right value.
  Statement rows(_file, "SELECT path, json FROM writes ORDER BY number");
  while (rows.Step()) receive(rows.Bytes(0), rows.Bytes(1));
}

void DataStore::Start(Committed committed) {
  // Set before the thread starts, because `Run` calls it without a lock.
  _committed = std::move(committed);
  _thread = std::thread([this] { Run(); });
}

// Counts calls, not writes. If calls 5, 6 and 7 are stored together, only 7 is reported, and it
// stands for the earlier ones too.
uint64_t DataStore::Add(std::vector<Write> writes) {
  std::lock_guard lock(_mutex);
  for (auto& write : writes) _waiting.push_back(std::move(write));
  _added.notify_one();
  return ++_number;
}

void DataStore::CopyTo(std::string file) {
  std::lock_guard lock(_mutex);
  // Replaces a wish that the thread hasn't taken yet.
  _copyWish = std::move(file);
  _added.notify_one();
}

void DataStore::Run() {
  std::vector<Write> writes;
  bool hasFailed = false;
  for (;;) {
    uint64_t number;
    std::string copyWish;
    {
      std::unique_lock lock(_mutex);
      // After a failure only stopping ends the pause early; new writes wait with the old ones.
      if (hasFailed) _added.wait_for(lock, RetryDelay, [this] { return _isStopping; });
      // A copy under way keeps the thread from sleeping, so each round takes it one step further.
      _added.wait(lock,
                  [&] { return _isStopping || !_waiting.empty() || !writes.empty() || !_copyWish.empty() || _copy; });
      // On stopping, what still waits is stored in one more round, unless the last try has failed.
      // An unfinished copy is given up.
      if (_isStopping && (hasFailed || (_waiting.empty() && writes.empty()))) return;
      // Behind those that failed before, so that the order of writing holds. The lock ends with
      // this block, and `Add` never waits for the disk.
      for (auto& write : _waiting) writes.push_back(std::move(write));
      _waiting.clear();
      number = _number;
      copyWish.swap(_copyWish);
    }
    try {
      if (!writes.empty()) {
        Keep(writes);
        writes.clear();
        _committed(number);
      }
      hasFailed = false;
    } catch (const DataError& error) {  // a full disk, for instance: they stay in line until there is room
      if (!hasFailed) LogError(error.what());
      hasFailed = true;
      DropOutdated(writes);
    }
    GoOnCopying(copyWish);
  }
}

void DataStore::GoOnCopying(const std::string& wish) {
  try {
    // A wish that comes while a copy is under way is dropped.
    if (!wish.empty() && !_copy) _copy = std::make_unique<Copy>(_file, wish);
    if (_copy && !_copy->Step()) _copy.reset();
  } catch (const std::exception& error) {
    // A failed copy costs only itself: its part is removed, and the thread goes on with the
    // writes.
    _copy.reset();
    LogError(std::string("The database can't be copied: ") + error.what());
  }
}

void DataStore::Keep(const std::vector<Write>& writes) {
  // Takes the write lock at once instead of at the first change.
  Execute("BEGIN IMMEDIATE");
  try {
    for (auto& [path, json] : writes) {
      if (path.empty()) {
        Execute("DELETE FROM writes");
      } else {
        // What lies below goes with the old value: for "a/b" that is "a/b/c", but neither "a/b"
        // itself nor "a/bc".
        _removeBelow->Bind(1, path).Step();
        _remove->Bind(1, path).Step();
      }
      // A removal needs a row only where one above still holds the old value.
      bool isNeeded = json != "null";
      // Looks for a row above, nearest first: for "a/b/c" at "a/b", "a" and the root. If "a" has
      // one, a null row is stored, which overrides it on reading; if none has, deleting was
      // enough.
      for (size_t end = path.rfind('/'); !isNeeded && !path.empty(); end = path.rfind('/', end - 1)) {
        isNeeded = _find->Bind(1, end == path.npos ? "" : std::string_view(path).substr(0, end)).Step();
        // A hit leaves the statement at its row, and it can't be bound again before a reset.
        sqlite3_reset(_find->statement);
        if (end == path.npos) break;
      }
      if (isNeeded) _insert->Bind(1, path).BindBytes(2, json).Step();
    }
    Execute("COMMIT");
  } catch (...) {
    // Not through `Execute`, which could throw and hide the first error. The rollback undoes the
    // whole batch, so `Run` can try all of it again.
    sqlite3_exec(_file, "ROLLBACK", nullptr, nullptr, nullptr);
    throw;
  }
}
