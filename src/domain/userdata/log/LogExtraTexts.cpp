/*
 * Puts the extra numbers of a log record into words. GetExInfo chooses by event: those that need a
 * name from the master tables or a choice of wording have their own case, and the rest use a plain
 * format from NumberFormatOf. FillExtras does the filling for most of them. What a number means
 * depends on its place and the event, so code that writes a record must keep to the order read
 * here. GetExInfoForHeader gives the same text, shortened for a few events.
 */
#include "domain/userdata/log/LogEntities.h"

#include "domain/cloud/api/E_StatusCode.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/growth/DataAscendStatus.h"
#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/growth/DataVarkelUpgrade.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/data/world/DataWorld.h"
#include "master/define/ShopEnums.h"
#include "master/growth/AscendStatusMaster.h"
#include "master/growth/AscendUpgradeMaster.h"
#include "master/growth/VarkelUpgradeMaster.h"
#include "master/item/EquipMaster.h"
#include "master/mission/MissionMaster.h"
#include "master/stage/WorldMaster.h"
#include "master/text/Localize.h"

namespace {
using LogRecord = LogEntityBaseEx;

/// Fills {0}, {1} … with the record's numbers, and {20}, {21} … with the texts.
std::string FillExtras(const LogRecord& record, std::string_view format,
                       std::initializer_list<std::string> texts = {}) {
  // Texts start at a fixed place so that their placeholders don't shift with the length of the
  // record. With the numbers 3 and 7, {0} is 3, {1} is 7, {2} to {19} are -1 and {20} is the first
  // text.
  constexpr int32_t firstText = 20;
  std::vector<FormatArgument> arguments;
  // GetEx cuts to 32 bits. Larger values have to be read with GetExLong, as HeroStatusText does.
  for (int32_t i = 0; i < firstText; ++i) arguments.emplace_back(record.GetEx(i));
  arguments.insert(arguments.end(), texts.begin(), texts.end());
  return Format(format, std::span<const FormatArgument>(arguments));
}

/// The texts that hold nothing but numbers; empty for other events.
std::string_view NumberFormatOf(E_LogEvent event) {
  using enum E_LogEvent;
  // A format here can use {0} to {19} only, since no texts are passed with it. A new event that
  // needs a looked-up name belongs in GetExInfo instead.
  switch (event) {
    case UserLevel: return "유저레벨 {0}";
    case Patrol: return "순찰시간 {0}분";
    case PatrolFast: return "빠른순찰횟수 {0}";
    case MonthlyFee: return "월정액ID {0},받은횟수 {1}";
    case MonthlyFeeStart: return "월정액시작 ID {0},받은횟수 {1}";
    case RankEvent: return "랭킹{0}";
    case ShopMileage:
    case ShopPurchase:
    case ShopPurchasePending:
    case ShopReward:
    case ShopPayGem:
    case ShopSpecial: return "ShopId {0} RewardId {1}";
    case LeagueResult: return "{0}위, 획득RewardID {1}";
    case LeagueUp: return "리그등급 {0}";
    case ChestLevel: return "가챠레벨 {0}";
    case EventPass: return "이벤트(기금):{0},순서{1}/패스{2}";
    case Gift: return "Id {0}";
    case OfflineReward: return "월드{0}-{1}";
    case KickByAdmin: return "Status {0}";
    case BuffAdsActive: return "KEY {0} 남은횟수{1}";
    case BuffAdsLevelup: return "KEY {0} LEVEL{1}";
    case EquipRuneSell: return "분해개수 {0} 남은부적개수 {1} > {2}";
    case EquipRuneAddSlot: return "슬롯 {0}";
    case BattleStartSpecial: return "던전(특수){0}";
    case RaidStart: return "월드{0}-{1} 방번호{2}";
    case RaidFail: return "레이드레벨{0} 남은티켓{1}";
    case PvpEnd: return "내점수{0} 상대점수{1} 결과점수{2} 이번주점수{3}";
    case UseCharacterGrowLevel: return "성장레벨 {0} 캐릭Id {1}";
    case UseLab: return "연구ID{0} 레벨{1}";
    case UseBattleContinue: return "플레이타임 {0}";
    case UseVarkelPointReset: return "돌려받은 포인트 {0}";
    case UseExchange:
    case UseExchangeAscendPoint: return "변환개수 ({0})";
    default: return "";
  }
}

std::string DifficultyName(const LogRecord& record) {
  // The events that use this keep the difficulty as their third number: 1 looks up
  // "WorldDifficulty_1".
  return Localize::Get(Format("WorldDifficulty_{0}", record.GetEx(2)));
}

/// What a run of repeated uses has added to the extras.
std::string RunSuffix(int32_t length) {
  // A missing number reads -1 and gives nothing, 0 marks the start of a run, and 5 reads "반복
  // 중첩횟수5".
  return length < 0 ? "" : length == 0 ? "시작" : Format("반복 중첩횟수{0}", length);
}

/// `ofMode` for a battle outside the normal worlds, with the name of its world as {20}; otherwise `ofWorld`.
std::string BattleText(const LogRecord& record, std::string_view ofMode, std::string ofWorld) {
  auto rows = WorldMaster::By<&WorldMaster::World>(record.GetEx(0));
  // A world that isn't in the table is treated like a normal one. The caller has built `ofWorld`
  // in either case, so it must not depend on the mode.
  if (rows.empty() || rows.First()->WorldType == "Normal") return ofWorld;
  return FillExtras(record, ofMode, {New<DataWorld>(rows.First(), 1, 1)->WorldName()});
}

std::string BreakText(const LogRecord& record) {
  // Shared by header and message. The numbers from the ninth on aren't used here; GetExInfo adds
  // them for the message.
  return FillExtras(record, "월드{0}-{1} {20} 플레이타임{3},몬스터킬{4}, 남은체력{5}, 컨티뉴{6}, 컨티뉴시간{7}",
                    {DifficultyName(record)});
}

std::string MissionText(int32_t id) {
  // Id 0 isn't looked up. Where there is no row, the text keeps the bare id.
  auto row = id != 0 ? MissionMaster::Get(id) : nullptr;
  return row ? Format("미션ID{0} [{1}]", id, New<DataMission>(row)->Desc()) : Format("미션ID{0}", id);
}

std::string HeroStatusText(const LogRecord& record) {
  // Critical values are stored in tenths of a percent: 255 is shown as 25.5.
  auto percent = [&](int32_t index) { return record.GetEx(index) * 0.1; };
  // The order shown isn't the order stored: the two levels lead the text but are the numbers 9 and
  // 10. Damage and health are read in 64 bits, as they may outgrow 32.
  return Format(
      "\n영웅레벨: {0} lv\n성장레벨: +{1}\n==============\n무기피해: {2}\n스킬피해: {3}\n체력: {4}\n마나: {5}\n"
      "이동속도: {6}\n치명타: {7} %\n치명타피해: {8} %\n스킬치명타: {9} %\n스킬치명타피해: {10} %\n",
      record.GetEx(9), record.GetEx(10), record.GetExLong(0), record.GetExLong(1), record.GetExLong(2), record.GetEx(3),
      record.GetEx(4), percent(5), percent(6), percent(7), percent(8));
}

std::string MainSkillName(int32_t key) {
  auto skill = New<DataMainSkill>(key, 0, 0);
  // The master row is checked before the ability is asked for; without either, the id stands in
  // for the name.
  return skill->Master() && skill->DisplayAbility() ? skill->DisplayAbility()->Name() : Format("Id {0}", key);
}

/// Of a `Data` that is made of a row, a level and a bonus on its highest level.
template <class Data, class Master>
std::string UpgradeName(int32_t id) {
  auto row = Master::Get(id);
  return row ? New<Data>(row, 0, 0)->Name() : Format("ID {0}", id);
}

std::string EquipLevelText(const LogRecord& record) {
  // The numbers are the equipment's id, its level and its uid. With an unknown id the level and
  // uid are still shown, so the piece can be traced.
  auto row = EquipMaster::Get(record.GetEx(0));
  return FillExtras(record, "[{20}] {21} 레벨 {1} UID ({2})",
                    {row ? row->EquipType : "Unknown", row ? DataEquip::GetNameWithColor(row->id) : "Unknown"});
}

std::string AscendShopText(const LogRecord& record) {
  auto row = AscendUpgradeMaster::Get(record.GetEx(0));
  // Without a row the id takes the place of the name and the level stays.
  return row ? FillExtras(record, "{20} 레벨{1}", {New<DataAscendUpgrade>(row, 0)->Name()})
             : FillExtras(record, "Id{0} 레벨{1}");
}

std::string EnergyRefillText(const LogRecord& record) {
  // An item record without numbers adds nothing, since its item line already tells the gain.
  if (record.DataType() == E_LogDataType::Item && record.GetEx(0) < 0) return "";
  // With a single number it is the count of uses. Otherwise the second is the way of paying, and
  // the third and fourth are the energy before and after.
  if (record.GetEx(1) < 0) return FillExtras(record, "사용횟수 {0}");
  return FillExtras(record, "{20}, 에너지 {2}=>{3}", {ToText(E_PayType(record.GetEx(1)))});
}
}  // namespace

std::string LogEntityBaseEx::GetExInfo() const {
  using enum E_LogEvent;
  // In the first format {20} is the name of the mode's world, which BattleText supplies; the
  // second shows the world by its number.
  constexpr auto modeResult = "{20}-{1} 플레이타임 {2}초 몬스터킬 {3}",
                 worldResult = "월드{0}-{1} 플레이타임 {3}초 몬스터킬 {4}";
  // Turns literals and strings alike into std::string, so that cases can mix them. Without texts
  // the list is empty.
  auto fill = [this](std::string_view format, auto... texts) {
    return FillExtras(*this, format, {std::string(texts)...});
  };

  switch (auto event = E_LogEvent(Ev)) {
    case GameClear:
      // The sixth number is 1 for an automatic battle. The numbers 2, 14, 1, 95, 310, 1 give world
      // 2-14, the name of difficulty 1, the mark "[자동]", 95 seconds and 310 kills.
      return BattleText(*this, "{20}-{1} 플레이타임 {3}초 몬스터킬 {4}",
                        fill("월드{0}-{1}({20}) {21} 플레이타임 {3}초 몬스터킬 {4}", DifficultyName(*this),
                             GetEx(5) == 1 ? "[자동]" : ""));
    case GameOver: return BattleText(*this, modeResult, fill("월드{0}-{1} 플레이타임 {2}초 몬스터킬 {3}"));
    case DungeonResult: return BattleText(*this, modeResult, fill(worldResult));
    case DungeonResultFast: return BattleText(*this, "던전 소탕 {20}-{1}", fill(worldResult));
    case BattleGiveUp:
    case BattleStart: return fill("월드{0}-{1} {20}", DifficultyName(*this));
    // The waves to resume with begin at the ninth number, so the heading appears only if there are
    // more than eight.
    case BattleStartBreak: return BreakText(*this) + (Ex && Ex.Count() > 8 ? "\n재개 웨이브\n" + JoinEx(8, ", ") : "");
    case RaidClear: return fill("레이드레벨{0}, 레이드 {20}", GetEx(1) == 1 ? "방장" : "참가자");
    case BestStageStatus: return HeroStatusText(*this);

    case Login: return fill("상태: {20}, {1}", ToText(E_StatusCode(GetEx(0))));
    case Quest:
    case Mission: return MissionText(GetEx(0));

    case ReturnRuby:
    // JoinEx prints the uids in full 64 bits, where FillExtras would cut them.
    case ReturnRubyMain: return "장비UID " + JoinEx(0, ",");
    case EquipSell:
    case UseRune:
    case UseRuneMythic:
      // Here the uid comes first and the equipment's id second. Without a row the text stays
      // empty.
      return EquipMaster::Get(GetEx(1)) ? fill("{20} UID({0})", DataEquip::GetNameWithColor(GetEx(1))) : "";
    // The level reached is {0}, the chance {1} and the uid {3}; the third number decides between
    // success and failure.
    case UseEquipRubyUpgrade: return fill("장비UID({3}) 강화레벨 {0} 확률{1} {20}", GetEx(2) == 1 ? "<성공>" : "실패");
    case UseEquipLevelUp: return EquipLevelText(*this);

    case SkillAwaken: return fill("스킬각성 레벨{0} {20} 사용전{2} 남은개수{3}", MainSkillName(GetEx(1)));
    case UseSkillLevelUp: return fill("스킬강화 레벨 {0} {20} {21}", MainSkillName(GetEx(1)), RunSuffix(GetEx(2)));
    case UseRandomSkillReroll:
    // Both numbers are needed; if one is missing, an empty text is better than a count of -1.
    case UseSpecialSkillReroll: return GetEx(0) < 0 || GetEx(1) < 0 ? "" : fill("남은횟수 {0}, 캐릭터최대 {1}");

    case UseAscendShop: return AscendShopText(*this);
    case UseAscendStatus:
      // A run length of 0 shows nothing here, while the points and abilities below show it as a
      // start.
      return fill("{20}, 레벨 {1} {21}", UpgradeName<DataAscendStatus, AscendStatusMaster>(GetEx(0)),
                  GetEx(2) < 1 ? "" : RunSuffix(GetEx(2)));
    case UseVarkelPoint:
      return fill("{20}, 레벨 {1} {21}", UpgradeName<DataVarkelUpgrade, VarkelUpgradeMaster>(GetEx(0)),
                  RunSuffix(GetEx(2)));
    case UseVarkelAbility:
      return fill("변경슬롯개수 {0} {20} {21}", GetEx(1) == 1 ? "높은등급" : "낮은등급", RunSuffix(GetEx(2)));
    case UseRecoveryEnergy: return EnergyRefillText(*this);
    // Events without a format get an empty one, and so an empty text.
    default: return fill(NumberFormatOf(event));
  }
}

std::string LogEntityBaseEx::GetExInfoForHeader() const {
  switch (E_LogEvent(Ev)) {
    case E_LogEvent::ReturnRuby:
    // The list of uids may be long, so it is kept for the message.
    case E_LogEvent::ReturnRubyMain: return "";
    case E_LogEvent::BattleStartBreak: return BreakText(*this);
    case E_LogEvent::BestStageStatus:
      // A shorter choice that leaves out mana and the critical values, to fit one line.
      return Format(" 영웅레벨: {0} lv, 성장레벨: +{1}, 무기피해: {2}, 스킬피해: {3}, 체력: {4}, 이동속도: {5}",
                    GetEx(9), GetEx(10), GetExLong(0), GetExLong(1), GetExLong(2), GetEx(4));
    default: return GetExInfo();
  }
}

std::string LogEntityBaseEx::JoinEx(size_t first, const char* ending) const {
  std::string text;
  // The ending follows the last number too: 5 and 9 with ", " give "5, 9, ". A missing list gives
  // an empty text.
  for (size_t i = first; Ex && i < Ex.size(); ++i) text += std::to_string(Ex[i]) + ending;
  return text;
}
