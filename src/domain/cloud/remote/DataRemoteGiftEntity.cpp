#include "domain/cloud/remote/DataRemoteGiftEntity.h"

#include <algorithm>

#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "base/time/NTP.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "engine/core/Format.h"
#include "engine/core/Utf16.h"
#include "engine/data/DataError.h"
#include "master/define/E_Language.h"

namespace {
constexpr int32_t shortestGiftText = 4, longestGiftRow = 256, giftRowLines = 3;

const std::string& GiftTextOf(const DataRemoteGiftEntity::DTO& gift) {
  // Two letters can say it all in these languages, and would hide the gift from those who speak them.
  auto orEnglish = [&](const std::string& text) -> const std::string& {
    return Utf16::Length(text) < shortestGiftText ? gift.En : text;
  };
  switch (E_Language(OptionSaveData::Instance()->LanguageIndex)) {
    case E_Language::Kor: return orEnglish(gift.Desc);
    case E_Language::Jpn: return orEnglish(gift.Jp);
    case E_Language::Chn: return orEnglish(gift.Cn);
    default: return gift.En;
  }
}

/// The earliest of all dates where it can't be read.
DateTime GiftDate(std::string_view text) {
  auto date = DateTime::Parse(text, "yyyy/MM/dd HH:mm:ss", DateKind::Utc);
  return date ? *date : DateTime::Parse(text, "yyyy-MM-dd HH:mm:ss", DateKind::Utc).value_or(DateTime());
}

bool CanBeGranted(const DataRewardGroup& group, bool isFromTables) {
  return std::ranges::all_of(group.Rewards().Items(), [](auto& reward) { return reward->IsInTables(); }) &&
         !(isFromTables && group.Rewards().empty());
}

/// The place of the line break behind the last line that a row shows; `npos` where all lines fit.
size_t EndOfGiftRow(const std::string& text) {
  size_t end = text.find('\n');
  for (int32_t line = 1; line < giftRowLines && end != text.npos; ++line) end = text.find('\n', end + 1);
  return end;
}
}  // namespace

DataRemoteGiftEntity::DataRemoteGiftEntity(const Ref<DTO>& dto)
    : _dto(dto),
      _desc(GiftTextOf(*dto)),
      _startTime(dto->StartDate.empty() ? App::Ntp()->UtcNow().AddSeconds(-5) : GiftDate(dto->StartDate)),
      _endTime(GiftDate(dto->EndDate)) {
  if (dto->RewardId >= 1) {
    _rewardGroups = New<DataRewardGroup>(dto->RewardId);
  } else if (dto->RewardItems && !dto->RewardItems.empty()) {
    _rewardGroups = New<DataRewardGroup>(dto->RewardItems);
  }
  // The operators may have put it into newer tables. It would count as opened, and what it holds would be lost.
  if (_rewardGroups && !CanBeGranted(*_rewardGroups, dto->RewardId >= 1))
    throw DataError(Format("gift {0} holds something that these tables don't have", dto->GiftId));
}

bool DataRemoteGiftEntity::IsShow() const {
  if (Utf16::Length(_desc) < shortestGiftText || App::AppVersion() < Version()) return false;
  DateTime now = App::Ntp()->UtcNow();
  return _startTime < now && now < _endTime;
}

bool DataRemoteGiftEntity::IsLongDesc() const {
  return Utf16::Length(_desc) > longestGiftRow || EndOfGiftRow(_desc) != _desc.npos;
}

std::string DataRemoteGiftEntity::GetDescShort() const {
  if (size_t end = EndOfGiftRow(_desc); end != _desc.npos) return _desc.substr(0, end) + "...";
  return Utf16::Length(_desc) > longestGiftRow ? Utf16::Sub(_desc, 0, longestGiftRow - 2) + ".." : _desc;
}
