#pragma once
#include "domain/userdata/save/StoredRecord.h"

// The records inside the account's lists. Times are Unix ms.

struct BestStageEntity : StoredRecord {
  int32_t Key = 0;  ///< The season or the difficulty.
  int32_t BestWorld = 0, BestStageIndex = 0, Kill = 0, IsClear = 0;
  FIELDS(Key, BestWorld, BestStageIndex, Kill, IsClear)
};

/// A purchase for real money.
struct PurchaseLog : StoredRecord {
  std::string Key, Tid;  ///< The store's ids of product and transaction.
  int32_t ShopId = 0;
  int64_t Ts = 0;
  int32_t P = 0;         ///< Platform.
  int32_t PlayTime = 0;  ///< Of the account by then; 0 in older saves, as the next one.
  int32_t Goods = 0;     ///< The reward group that it has brought.
  FIELDS(Key, Tid, ShopId, Ts, P, PlayTime, Goods)
};

/// A purchase in the mileage or special shop.
struct ShopLog : StoredRecord {
  int32_t Id = 0;
  std::string Tid;
  int64_t Ts = 0;
  FIELDS(Id, Tid, Ts)
};

struct UserLabAbility : StoredRecord {
  int32_t Id = 0, Level = 0;
  FIELDS(Id, Level)
};

/// The highest level cleared in one challenge tower.
struct UserStageBest : StoredRecord {
  int32_t Id = 0, Stage = 0;
  FIELDS(Id, Stage)
};

/// The highest stage reached in one dungeon, and the best that was done there.
struct UserDungeonScore : StoredRecord {
  int32_t Id = 0, Stage = 0, Score = 0;
  int32_t BossHp = 0;  ///< The least that was left, in thousandths.
  int32_t Clear = 0;
  FIELDS(Id, Stage, Score, BossHp, Clear)
};

/// The best stage of defence (id 1) or no-die boss (2), and its score.
struct UserStageBestScore : StoredRecord {
  int32_t Id = 0, Stage = 0, Score = 0;
  FIELDS(Id, Stage, Score)
};

/// How often one advert was watched today.
struct UserAdCount : StoredRecord {
  int32_t Id = 0, Count = 0;
  FIELDS(Id, Count)
};

/// The record with this id, or null.
template <class T>
Ref<T> FindRecord(const List<Ref<T>>& records, int32_t id) {
  return records.Find([id](const Ref<T>& record) { return record->Id == id; });
}

/// The record with this id; an empty one is appended where there is none.
template <class T>
Ref<T> EnsureRecord(const List<Ref<T>>& records, int32_t id) {
  if (auto record = FindRecord(records, id)) return record;
  records.Add(New<T>());
  records.Last()->Id = id;
  return records.Last();
}
