#pragma once
#include <condition_variable>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

#include "engine/data/DataError.h"

struct sqlite3;
struct sqlite3_backup;

/// The file is none of ours, or a part of it is lost.
struct DamagedStore : DataError {
  using DataError::DataError;
};

/// Keeps the database's writes in a SQLite file: one row for each path that was written, with its JSON and a rising
/// number. A write drops the rows below its path, so the file holds little more than the newest state. Read in the
/// order of their numbers, the rows give the whole tree.
///
/// A thread of its own writes everything that has gathered since the last commit as one transaction. So a disk that
/// manages 200 commits a second still keeps thousands of writes, and none is reported before it lies on the disk.
class DataStore {
public:
  struct Write {
    std::string Path;
    std::string Json;  ///< Or the bytes for which `DataNode::ToStore` has compressed it. "null" removes.
  };
  /// Tells up to which number all is safe. Called on the store's thread.
  using Committed = std::function<void(uint64_t number)>;

  /// Throws `DataError` where the file can't be opened, or a newer version has written it.
  explicit DataStore(const std::string& file);
  ~DataStore();
  DataStore(const DataStore&) = delete;

  /// Reads all of the file, and throws `DamagedStore` where that fails.
  void Check();
  bool IsEmpty();
  void Read(const std::function<void(std::string_view path, std::string_view json)>& receive);
  void Start(Committed committed);
  /// Takes writes that belong together: after a crash all of them are there, or none.
  uint64_t Add(std::vector<Write> writes);
  /// Replaces a file by a copy of this one, which can't be read from outside while it is open here. Writes go on
  /// meanwhile. Until the copy is whole, the old file stays.
  void CopyTo(std::string file);

private:
  struct Statement;

  class Copy;

  void Run();
  /// A piece of the copy, or a new one where there is a wish.
  void GoOnCopying(const std::string& wish);
  void Keep(const std::vector<Write>& writes);
  int64_t FormOfFile();
  void Execute(const std::string& sql);
  void Forget();  // the prepared statements, before the file is closed

  sqlite3* _file = nullptr;
  std::unique_ptr<Statement> _removeBelow, _remove, _insert, _find;
  Committed _committed;
  std::unique_ptr<Copy> _copy;  // the one under way
  std::thread _thread;

  std::mutex _mutex;  // guards what follows
  std::condition_variable _added;
  std::vector<Write> _waiting;
  uint64_t _number = 0;
  std::string _copyWish;  // the file; empty for none
  bool _isStopping = false;
};
