#pragma once
#include "engine/core/DateTime.h"
#include "engine/core/Fields.h"

class DataRewardGroup;

/// A reward that a gift names itself.
struct CustomItem : Record {
  std::string ItemType;  ///< `E_ItemType`.
  int32_t ItemId = 0, Count = 0;
  FIELDS(ItemType, ItemId, Count)
};

/// A gift of the operators, in the player's language.
class DataRemoteGiftEntity : public Object {
public:
  struct DTO : Record {
    std::string GiftId;
    std::string Desc, En, Es, Jp, Cn, Ru;  ///< The first is Korean.
    int32_t RewardId = 0;                  ///< Below 1: `RewardItems` count.
    std::string StartDate, EndDate;        ///< "yyyy/MM/dd HH:mm:ss", or with dashes. Without an end it never shows.
    int32_t Ver = 0;                       ///< The oldest app version that may see it.
    int64_t EndTs = 0;
    int32_t Iap = 0;
    List<Ref<CustomItem>> RewardItems;
    FIELDS(GiftId, Desc, En, Es, Jp, Cn, Ru, RewardId, StartDate, EndDate, Ver, EndTs, Iap, RewardItems)
  };

  explicit DataRemoteGiftEntity(const Ref<DTO>& dto);

  const std::string& GiftId() const { return _dto->GiftId; }
  int32_t RewardId() const { return _dto->RewardId; }
  int32_t Version() const { return _dto->Ver; }
  bool IsIAP() const { return _dto->Iap == 1; }
  DateTime StartTime() const { return _startTime; }
  DateTime EndTime() const { return _endTime; }
  /// Null for a gift that is only a letter.
  const Ref<DataRewardGroup>& RewardGroups() const { return _rewardGroups; }
  bool IsShow() const;

  const std::string& Desc() const { return _desc; }
  /// More than the mailbox's row shows.
  bool IsLongDesc() const;
  std::string GetDescShort() const;

private:
  Ref<DTO> _dto;
  std::string _desc;
  DateTime _startTime, _endTime;
  Ref<DataRewardGroup> _rewardGroups;
};
