/*
 * Turns stored log entries into readable text or comma-separated lines, and limits how many
 * entries stay in memory. Hits are kept as bare numbers and worded only when the log is read,
 * while other entries carry finished text. Both whole-log outputs open with the same map section
 * and differ in how the entries below it are written.
 */
#include "battle/rules/BattleLogData.h"

#include "engine/core/DateTime.h"
#include "engine/core/Format.h"
#include "engine/core/Lines.h"
#include "master/define/AttackEnums.h"

namespace {
std::string LocalTimeText(int64_t ticks) { return DateTime::FromTicks(ticks, DateKind::Utc).ToLocal().ToText(); }

// The member function to call is passed in, so one loop serves both entry types and both formats.
template <class Entry>
std::string LogLines(const std::deque<Entry>& entries, std::string (Entry::*text)() const) {
  std::string lines;
  for (auto& entry : entries) AddLine(lines, (entry.*text)());
  return lines;
}
}  // namespace

std::string BattleLogEntity::Text() const {
  if (LogType != BattleLogType::Damaged) return Log;
  return Format("HP({0}/{1}) By {2}.", Hp, MaxHp, ToText(Cause));
}

std::string BattleLogEntity::ToString() const {
  return Format("{0} : {1} > {2}. TargetId {3}, LogValue {4}", LocalTimeText(TimeTick), ToText(LogType), Text(),
                TargetId, LogValue);
}

std::string BattleLogEntity::ToCsv() const {
  return Format("{0}, {1}, {2}, {3}, {4}", LocalTimeText(TimeTick), ToText(LogType), Text(), TargetId, LogValue);
}

std::string BattleCharacterInfoEntity::ToString() const {
  return Format("HeroId {0} {1} : Hp {2}/{3}, Atk {4}, AtkSpeed {5}, Critical {6}, MoveSpeed {7}", Id, Name, Hp, MaxHp,
                Atk, AtkSpeed, Critical, MoveSpeed);
}

std::string BattleMapInfoEntity::ToString() const {
  return Format("{0} : Start World Key {1}\n[Main] {2}\n[Sub] {3}", LocalTimeText(TimeTick), WorldKey, Main.ToString(),
                Sub ? Sub->ToString() : "");
}

void BattleLogData::Add(BattleLogEntity line) {
  // The oldest line leaves before the new one enters, so with 1000 lines held the next call drops
  // the first and the size stays 1000.
  if (Logs.size() >= MostLines) Logs.pop_front();
  Logs.push_back(std::move(line));
}

std::string BattleLogData::ToString() const {
  return "<BattleLog MapInfoLogs>\n" + LogLines(MapInfoLogs, &BattleMapInfoEntity::ToString) + "\n<Log>\n" +
         LogLines(Logs, &BattleLogEntity::ToString);
}

std::string BattleLogData::ToCsv() const {
  return "<BattleLog MapInfoLogs>\n" + LogLines(MapInfoLogs, &BattleMapInfoEntity::ToString) + "\n\n<CSV Log>\n" +
         BattleLogEntity::GetCsvHeader() + "\n" + LogLines(Logs, &BattleLogEntity::ToCsv);
}
