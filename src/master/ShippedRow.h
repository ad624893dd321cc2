#pragma once
#include "framework/master/MasterBase.h"

/// A row of the table that came with this program: after an update the device has older tables until its next download.
/// Null where that one lacks it, too.
template <class T, class K>
Ref<T> ShippedRow(const K& key) {
  static const auto rows = [] {
    auto bytes = MasterLoader::LoadShippedBytes(TypeName<T>());
    return bytes ? MessagePack::Read<Map<K, Ref<T>>>(*bytes) : nullptr;
  }();
  return rows ? rows.Get(key) : nullptr;
}
