/*
 * Answers whether one content is open for one player and builds the texts that explain it. The
 * constructor parses the row's texts once; the player's counters, the clock and the remote
 * settings are read again by each query that needs them. IsUnlock requires every gate to be
 * passed: admin lock, remote opening time, start date and the player's counter. Message walks the
 * time gates first and returns the text of the first one still shut, so both have to agree on what
 * a gate is.
 */
#include "domain/data/timer/DataContentsControl.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/world/DataWorld.h"
#include "domain/userdata/account/UserDataModel.h"
#include "master/config/ContentsControlMaster.h"
#include "master/define/E_Contents.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"

namespace {
/// A text that is no date counts as long ago.
DateTime OpeningDate(const std::string& text) {
  // No date at all becomes the Unix epoch, a start that has long passed, without asking the
  // parser.
  if (text.empty()) return DateTime::FromUnixSeconds(0);
  return DateTime::Parse(text, "yyyy/MM/dd HH:mm:ss", DateKind::Utc).value_or(DateTime());
}

std::string OpeningMessage(DateTime opening) {
  // Local time is used just for the printed date. The day count compares two UTC times; converting
  // one side would shift it by the zone's offset.
  return Localize::GetWithArgs(E_Localize::ContentsLockByDateTime2, ProjectUtil::GetTimeFormatShort(opening.ToLocal()),
                               ProjectUtil::GetD_DayShort(opening, App::Ntp()->UtcNow()));
}
}  // namespace

// The row is copied into _master, not moved, because _startDate is initialized later and still
// reads the parameter.
DataContentsControl::DataContentsControl(Ref<ContentsControlMaster> master, Ref<UserDataModel> user)
    : _condition(ParseEnum<E_Condition>(master->Condition)),
      _contents(ParseEnum(master->Contents, E_Contents::Unknown)),
      _isLockByAdmin(master->IsLock > 0),
      _master(master),
      _user(std::move(user)),
      _startDate(OpeningDate(master->StartDate)) {}

bool DataContentsControl::IsUnlock() const {
  // A super user passes a row with IsLock 1 whatever its dates and condition; a row with IsLock 2
  // is locked for them too. This reads the row itself, so SetIsLockByAdmin doesn't change who gets
  // past.
  if (_master->IsLock == 1 && App::Firebase()->Remote()->IsSuperUser()) return true;
  return !_isLockByAdmin && IsRemoteOpenTimeCheck() && ProjectUtil::IsStartTime(_startDate, App::Ntp()->UtcNow()) &&
         IsConditionMet();
}

// Looks at the player's progress alone, without locks or dates, which lets Message tell a lock
// from a missing counter. Thresholds are inclusive: Param1 3 is met at world 3.
bool DataContentsControl::IsConditionMet() const {
  int32_t needed = _master->Param1;
  switch (_condition) {
    case E_Condition::Stage:
      // Whoever has ascended while that opened earlier still has points to spend.
      if (_contents == E_Contents::Ascend && _user->AscendCount() > 0) return true;
      return _user->BestRecordStageTotal() >= needed;
    case E_Condition::Ascend: return _user->AscendCount() >= needed;
    case E_Condition::Quest: return _user->LastQuestIndex() >= needed;
    case E_Condition::World: return _user->BestRecordWorld() >= needed;
    case E_Condition::UserLevel: return _user->Level() >= needed;
    // ComingSoon ends here and stays shut whatever Param1 says.
    default: return false;
  }
}

// Equality is meant to catch the moment of reaching the count: with Param1 2 it holds at 2
// ascensions and no longer at 3, while IsConditionMet stays true.
bool DataContentsControl::IsAscendUnlock() const {
  return _condition == E_Condition::Ascend && _master->Param1 == _user->AscendCount();
}

int64_t DataContentsControl::GetRemoteOpenTime() const {
  if (_contents != E_Contents::League && _contents != E_Contents::Raid) return 0;
  auto server = App::Firebase()->Remote()->GetCurrentSever();
  // Without a current server the result is 0, which IsRemoteOpenTimeCheck treats as already open.
  if (!server) return 0;
  return _contents == E_Contents::League ? server->LeagueOpen : server->RaidOpen;
}

// The comparison is strict, so the content is still shut in the very millisecond of its opening.
bool DataContentsControl::IsRemoteOpenTimeCheck() const { return GetRemoteOpenTime() < App::Ntp()->UnixTimeMs(); }

std::string DataContentsControl::UnlockMessage() const {
  // The key uses the row's own text instead of the parsed enum, so contents that parse to Unknown
  // keep distinct keys.
  return Localize::Get("ContentsUnlockFormat" + _master->Contents, "None");
}

std::string DataContentsControl::Message() const {
  // The remote time comes before the row's date: if both lie ahead, the player reads the remote
  // one.
  if (!IsRemoteOpenTimeCheck()) return OpeningMessage(DateTime::FromUnixMs(GetRemoteOpenTime()));
  if (!ProjectUtil::IsStartTime(_startDate, App::Ntp()->UtcNow())) return OpeningMessage(_startDate);
  // To name what the player has reached already would be no reason.
  if (_isLockByAdmin && IsConditionMet()) return Localize::Get(E_Localize::ServiceTemporaryMaintenance);
  return ConditionMessage();
}

std::string DataContentsControl::ConditionMessage() const {
  int32_t needed = _master->Param1;
  switch (_condition) {
    case E_Condition::Stage: {
      // Param1 counts stages across all worlds, as BestRecordStageTotal does, and is split here
      // into the pair the player knows.
      auto [world, stage] = DataWorld::GetStageToWorld(needed);
      return Localize::GetWithArgs(E_Localize::ContentsLockFormatStage, world, stage);
    }
    case E_Condition::Ascend: return Localize::GetWithArgs(E_Localize::ContentsLockFormatAscendCount, needed);
    // The other conditions find their text by name, so a new one needs a matching text but no case
    // here.
    default: return Localize::WithArgs(Localize::Get("ContentsLockFormat" + ToText(_condition)), needed);
  }
}
