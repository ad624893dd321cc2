#pragma once
#include <string>

#include "engine/core/Map.h"

enum class E_EquipType : int32_t;
enum class E_UnionTable : int32_t;
class DataUnionLevelTable;

/// Builds each level table once; reached as `App::LevelTable()`. A table keeps the zero count of the first request for
/// its name. Answers are never null: a table without rows is not `IsValid`.
class UnionLevelTableManager : public Object {
public:
  Ref<DataUnionLevelTable> Get(E_UnionTable table, int32_t zeroCount = 0);
  Ref<DataUnionLevelTable> Get(const std::string& table, int32_t zeroCount = 0);
  /// A group of `SimpleLevelTableMaster`.
  Ref<DataUnionLevelTable> Get(int32_t id);
  /// The prices of a kind of equipment, in tens.
  Ref<DataUnionLevelTable> GetEquip(E_EquipType equipType);

  void Clear();

private:
  Map<std::string, Ref<DataUnionLevelTable>> _caches;
  Map<E_UnionTable, Ref<DataUnionLevelTable>> _cachesForMember;
  Map<int32_t, Ref<DataUnionLevelTable>> _cachesForId;
};
