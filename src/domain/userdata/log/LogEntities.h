#pragma once
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/Item.h"

ENUM(E_LogDataType, Simple, Item, Gacha, Fusion, GachaSkill)

/// One action in the user log. Its texts are for the operators' viewers, and in Korean whatever the player's language.
struct LogEntityBase : StoredRecord {
  int64_t Ts = 0;  ///< Unix milliseconds.
  int32_t Ev = 0;  ///< `E_LogEvent`; of a draw its `E_ShopItemType`, of a fusion its grade.
  FIELDS(Ts, Ev)

  // Those of its store, filled in when that lists it.
  int32_t Server = 0, Version = 0;
  std::string Device;

  virtual std::string GetHeader() const;  ///< One line.
  virtual std::string GetMessage() const { return ""; }
  virtual std::string GetTime() const;
  virtual E_LogDataType DataType() const { return E_LogDataType::Simple; }
  std::string GetEventName() const;
};

/// A record with numbers whose meaning depends on its event.
struct LogEntityBaseEx : LogEntityBase {
  List<int64_t> Ex;
  FIELDS(Ex)

  /// -1 where there is none.
  int64_t GetExLong(int32_t index) const { return Ex && index >= 0 && index < Ex.Count() ? Ex[size_t(index)] : -1; }
  int32_t GetEx(int32_t index) const { return int32_t(GetExLong(index)); }
  int32_t GetLastEx() const { return Ex && !Ex.empty() ? int32_t(Ex.Last()) : 0; }
  /// The numbers in words.
  std::string GetExInfo() const;
  std::string GetExInfoForHeader() const;
  /// The numbers from this one on, each with the ending behind it.
  std::string JoinEx(size_t first, const char* ending) const;
};

struct UserLogEntity : LogEntityBaseEx {
  std::string Str;
  FIELDS(Str)

  std::string GetHeader() const override;
  std::string GetMessage() const override;
};

/// Something was gained or spent.
struct UserLogItemEntity : LogEntityBaseEx {
  List<Ref<Item>> It;
  FIELDS(It)

  std::string GetHeader() const override;
  std::string GetMessage() const override;
  E_LogDataType DataType() const override { return E_LogDataType::Item; }

  static std::string GetItemInfo(const Item& item);
  /// The word for spent or gained.
  std::string GetMiddle() const;
  bool IsSameEx(const List<int32_t>& extras) const;
};

/// A draw of equipment or skills.
struct UserLogGachaEntity : LogEntityBase {
  int32_t Cnt = 0, Ep = 0;  ///< Results, and epic ones among them.
  int32_t My = 0;           ///< Pieces or cards held afterwards.
  List<Ref<Item>> It;       ///< The epic results.
  List<int32_t> Ex;         ///< Gems, tickets, table of odds, and the chest's key, level and experience.
  FIELDS(Cnt, Ep, My, It, Ex)

  std::string GetHeader() const override;
  std::string GetMessage() const override;
  E_LogDataType DataType() const override { return E_LogDataType::Gacha; }

  int32_t GetEx(int32_t index) const { return Ex && index >= 0 && index < Ex.Count() ? Ex[size_t(index)] : -1; }
};

struct UserLogFusionEntity : LogEntityBase {
  int32_t Cnt = 0, Ep = 0, My = 0;  ///< As of a draw.
  List<Ref<Item>> It;
  FIELDS(Cnt, Ep, My, It)

  std::string GetHeader() const override;
  std::string GetMessage() const override;
  E_LogDataType DataType() const override { return E_LogDataType::Fusion; }
};
