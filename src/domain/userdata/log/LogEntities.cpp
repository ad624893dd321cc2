/*
 * Turns log records into Korean text, a one-line header and a longer message. The record kinds
 * override both, and share the helpers for items, counts and origin; the words for the extra
 * numbers come from GetExInfo and GetExInfoForHeader. Server, Version and Device aren't stored
 * with a record, so its store must have listed it through GetAll first, or they read 0 and empty.
 */
#include "domain/userdata/log/LogEntities.h"

#include "base/time/ProjectUtilTime.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/data/world/DataWorld.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/core/Format.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/ConstExtension.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"

namespace {
/// The epic count of a draw or a fusion, in the colour of that grade where there are any.
std::string EpicText(int32_t count) {
  // Without epic results the count stays uncoloured, so a coloured one stands out. Where the
  // config has no colour for the grade, opaque white is used.
  if (count <= 0) return Format("획득에픽 {0}", count);
  return Format("<color={0}>획득에픽{1}</color>", GlobalConfigMaster::GetString("EquipGradeColor_4", "#ffffffff"),
                count);
}

std::string ItemBlock(const List<Ref<Item>>& lines) {
  std::string block = "아이템 정보\n";
  // The heading stays even where the record has no list.
  if (!lines) return block;
  for (auto& line : lines) block += UserLogItemEntity::GetItemInfo(*line) + "\n";
  return block;
}

std::string OriginText(const LogEntityBase& record) {
  return Format("\n\n기기 {0}\n버전{1} ", record.Device, record.Version);
}

const char* HeldLabel(int32_t gachaType) {
  // A draw keeps its shop item type where other records keep their event. Equipment packs are
  // counted in pieces of equipment, the rest as a plain total.
  auto type = E_ShopItemType(gachaType);
  return type == E_ShopItemType::EquipPack || type == E_ShopItemType::PayEquipPack ? "현재장비개수" : "현재 전체개수";
}

std::string CountedLine(const std::string& name, const Item& item) {
  return Format("{0} {1}({2})", name, item.Cnt, item.My);
}

std::string SkillLine(const Item& item) {
  auto skill = New<DataMainSkill>(item.Id, 0, 0);
  if (!skill->Master()) return Format("Unknown Skill {0}", item.Id);
  // A single card shows just what is held: count 1 with 12 held gives "name (12)", count 3 gives
  // "name 3(12)".
  return item.Cnt == 1 ? Format("{0} ({1})", skill->GetNameWithColor(), item.My)
                       : CountedLine(skill->GetNameWithColor(), item);
}

std::string AbilityNames(const List<int64_t>& ids) {
  std::string names;
  // Starts at 1 because the first number of a best stage record is the stage, not an ability. Ids
  // without a row are skipped.
  for (size_t i = 1; i < ids.size(); ++i) {
    if (auto row = EquipSkillMaster::Get(int32_t(ids[i])))
      names += New<DataCharacterAbility>(row, 0, 1, 0, 0, 0)->Name() + ", ";
  }
  return names;
}
}  // namespace

std::string LogEntityBase::GetHeader() const { return Format("[{0}]", Server) + GetEventName(); }

std::string LogEntityBase::GetTime() const {
  return ProjectUtil::GetTimeFormatFull(DateTime::FromUnixMs(Ts).ToLocal());
}

std::string LogEntityBase::GetEventName() const { return UserLogUseCase::GetEventName(E_LogEvent(Ev)); }

std::string UserLogEntity::GetHeader() const {
  auto event = E_LogEvent(Ev);
  // Relies on the purchase events standing side by side in E_LogEvent; an event put between them
  // would get this header too. Str goes into the header here, while other events show it in the
  // message.
  if (event >= E_LogEvent::PurchaseInit && event <= E_LogEvent::PurchaseConnectError) {
    return Format("[{0}] {1} {2} {3}", Server, GetEventName(), Str, GetExInfoForHeader());
  }
  if (event == E_LogEvent::ExecuteDoctor) return Format("[{0}] {1} {2}", Server, GetEventName(), Str);
  return LogEntityBase::GetHeader() + " " + GetExInfoForHeader();
}

std::string UserLogEntity::GetMessage() const {
  // Takes the base header, because this record's own one already holds a short form of the same
  // numbers and they would appear twice.
  if (E_LogEvent(Ev) == E_LogEvent::BestStageStatus) return LogEntityBase::GetHeader() + " " + GetExInfo();
  std::string values = Ex && E_LogEvent(Ev) == E_LogEvent::BestStage ? AbilityNames(Ex) : JoinEx(0, ", ");
  return GetHeader() + "\nEx " + values + Str + OriginText(*this);
}

std::string UserLogItemEntity::GetHeader() const {
  std::string header = LogEntityBase::GetHeader() + GetMiddle() + GetExInfoForHeader() + " ";
  int32_t lines = It ? It.Count() : 0;
  if (E_LogEvent(Ev) == E_LogEvent::BestStage) {
    // The stage is stored as one running number and is split into world and stage for display.
    // This takes the place of the first item.
    auto [world, stage] = DataWorld::GetStageToWorld(GetEx(0));
    header += Format("월드{0}-{1} ", world, stage);
  } else if (lines > 0) {
    header += GetItemInfo(*It.First());
  }
  // The header names one item and counts the others: three lines give the first and "외 2".
  return lines > 1 ? header + Format(" 외 {0} ", lines - 1) : header;
}

std::string UserLogItemEntity::GetMessage() const {
  // GetExInfoForHeader leaves these two events empty, so their equipment uids are added here.
  bool isReturn = E_LogEvent(Ev) == E_LogEvent::ReturnRuby || E_LogEvent(Ev) == E_LogEvent::ReturnRubyMain;
  return GetHeader() + "\n" + ItemBlock(It) + (isReturn ? GetExInfo() : "") + OriginText(*this);
}

std::string UserLogItemEntity::GetItemInfo(const Item& item) {
  switch (auto type = E_ItemType(item.Tp)) {
    case E_ItemType::Coin:
    case E_ItemType::Gem:
    case E_ItemType::Ruby:
    case E_ItemType::AscendPoint:
    case E_ItemType::Mileage:
    case E_ItemType::UserExp:
    case E_ItemType::Energy:
    // These are single balances without an id of their own, so the name is found through the item
    // id that belongs to the type.
    case E_ItemType::PayGem: return CountedLine(New<DataItem>(ConstExtension::ConvertItemId(type), 0)->Name(), item);
    case E_ItemType::Item: return CountedLine(New<DataItem>(item.Id, 0)->Name(), item);
    case E_ItemType::Skill: return SkillLine(item);
    case E_ItemType::Equip:
      if (auto equip = DataEquip::Create(item.Id)) {
        // For equipment Cnt is the level and My the uid: level 5 with uid 77 reads "name (77)
        // LV:5", and level 1 is left out. An id that can't be created falls through to the plain
        // type name.
        return Format(item.Cnt == 1 ? "{0} ({1})" : "{0} ({1}) LV:{2}", equip->GetNameWithColor(), item.My, item.Cnt);
      }
      [[fallthrough]];
    default: return CountedLine(ToText(type), item);
  }
}

std::string UserLogItemEntity::GetMiddle() const {
  auto event = E_LogEvent(Ev);
  // Neither word fits a started battle or a best stage.
  if (event == E_LogEvent::BattleStart || event == E_LogEvent::BestStage) return "";
  bool isUse = event >= E_LogEvent::UseBoost && event < E_LogEvent::UseRuneAbyss &&
               event != E_LogEvent::UseSpecialSkillReroll && event != E_LogEvent::UseEquipRenewal;
  return isUse ? " 사용 " : " 획득 ";
}

bool UserLogItemEntity::IsSameEx(const List<int32_t>& extras) const {
  // Length and order count as well. A missing list on either side means not the same, even if both
  // are missing.
  return Ex && extras && std::ranges::equal(Ex.Items(), extras.Items());
}

std::string UserLogGachaEntity::GetHeader() const {
  // The event name isn't used, as Ev is a shop item type here. Gems and tickets read -1 where the
  // record has none.
  return Format("[{0}]가챠 타입 [{1}] {2} 가챠횟수{3}/ {4}{5}  젬{6} 티켓{7}", Server, ToText(E_ShopItemType(Ev)),
                EpicText(Ep), Cnt, HeldLabel(Ev), My, GetEx(0), GetEx(1));
}

std::string UserLogGachaEntity::GetMessage() const {
  return Format(
      "[{0}]가챠 타입[{1}] \n획득에픽{2} \n가챠횟수 {3} {4}{5} 젬{6} 티켓{7} 확률테이블{8} 상자키{9} 상자레벨{10}"
      "상자경험치{11}\n\n기기 {12}\n버전 {13}\n\n{14}",
      Server, ToText(E_ShopItemType(Ev)), Ep, Cnt, HeldLabel(Ev), My, GetEx(0), GetEx(1), GetEx(2), GetEx(3), GetEx(4),
      GetEx(5), Device, Version, ItemBlock(It));
}

std::string UserLogFusionEntity::GetHeader() const {
  // Ev is the grade that was fused. The epic count is plain here and coloured in the message, the
  // other way round from a draw.
  return Format("[{0}]장비합성 등급{1} 획득에픽{2} 획득장비수{3} 장비전체{4}", Server, Ev, Ep, Cnt, My);
}

std::string UserLogFusionEntity::GetMessage() const {
  return Format("[{0}]장비합성 등급{1} {2} 획득장비수{3} 현재장비개수{4}\n\n기기 {5}\n버전 {6}\n\n{7}", Server, Ev,
                EpicText(Ep), Cnt, My, Device, Version, ItemBlock(It));
}
