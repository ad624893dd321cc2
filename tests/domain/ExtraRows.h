#pragma once
#include <string>

#include "framework/master/MasterLoader.h"
#include "master/config/GlobalConfigMaster.h"

/// Lets a test put rows of its own into the tables, so that it doesn't rest on the game's balance. Make it after the
/// player, and add a table's rows before anything searches that table. They go with it.
struct ExtraRows {
  ExtraRows() { MasterLoader::ClearCacheAll(); }
  ~ExtraRows() { MasterLoader::ClearCacheAll(); }

  /// An empty row, in the place of any with this key.
  template <class Row, class Key>
  Ref<Row> Add(const Key& key) {
    auto row = New<Row>();
    Row::GetDictionary().Set(key, row);
    return row;
  }
  /// For tables that are read as lists.
  template <class Row>
  Ref<Row> Add() {
    auto row = Add<Row>(++_lastId);
    if constexpr (requires { row->id; }) row->id = _lastId;
    return row;
  }

  void Config(const std::string& key, float value) {
    auto row = Add<GlobalConfigMaster>(key);
    row->ValueInt = int32_t(value);
    row->ValueFloat = value;
  }

private:
  int32_t _lastId = 90'000'000;
};
