/*
 * Boils a save down to a map of named counts, so that two states of a player can be compared, kept
 * on one line and put into words. Now gathers the stores of the running game into a temporary
 * save, and Saved loads the one on the device; both go through the same constructor, so their
 * names agree. Count and Differences take a missing name as 0. Marks are the counts that TakeMarks
 * and RaiseMarks carry over from another state, and those that end with the day drop out when the
 * days differ.
 */
#include "tools/playtest/Holdings.h"

#include <algorithm>
#include <array>

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataRepository.h"
#include "domain/userdata/save/AllStores.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/core/Format.h"
#include "engine/core/Numbers.h"
#include "master/shop/RecoveryMaster.h"

namespace {
constexpr const char* day = "day";
// Each of these is also among the marks below. The last three are keys that AddAccount forms with
// ToText from the recovery type, so the spelling has to agree with it.
constexpr std::array endWithTheDay = {day, "claimed missions", "FarmingDungeon", "Raid", "RaidCreate"};
constexpr std::array marks = {day,         "claimed missions", "FarmingDungeon", "Raid",  "RaidCreate",  "gifts",
                              "purchases", "ascensions",       "gear uids",      "runes", "rune levels", "chests"};
constexpr std::array smallChange = {"coins", "account experience", "gear levels"};

// Adds up one field over all records, given as a pointer to member; an empty list gives 0. The sum
// is 64 bits wide even where the field is narrower.
template <class Record, class Count>
int64_t Sum(const List<Ref<Record>>& records, Count Record::* count) {
  int64_t sum = 0;
  for (auto& record : records) sum += (*record).*count;
  return sum;
}

/// What the account in play has by now; its record may be a minute old.
Ref<UserDataEntity> AccountNow() {
  // Works on a copy, so that the values of the session don't overwrite the record in the store.
  auto record = New<UserDataEntity>(*App::Repository()->User()->Get());
  const auto user = PlaySession::CurrentUser();
  record->Coin = user->Coin();
  record->Exp = user->Exp();
  record->FreeGem = user->FreeGem();
  record->PayGem = user->PayGem();
  record->Ruby = user->Ruby();
  record->Mileage = user->Mileage();
  record->MileageTotal = user->MileageTotal();
  record->MileageUsed = user->MileageUsed();
  record->AscendPoint = user->AscendPoint();
  record->VarkelPoint = user->VarkelPoint();
  record->AscendCount = user->AscendCount();
  record->IAP = user->IAP();
  record->LabAbilty = user->LabAbility();
  return record;
}
}  // namespace

Holdings Holdings::Now() {
  // Without a repository or a user record there is nothing to count, and AccountNow would
  // dereference a null record.
  if (!App::Repository() || !App::Repository()->User()->Get()) return {};
  const IRepository& stores = *App::Repository();
  RepositoryStoreLocal save;
  save.UserData = AccountNow();
  save.Character = stores.Character()->GetAll();
  save.Equip = stores.Equip()->GetAll();
  save.Rune = stores.Rune()->GetAll();
  save.Item = stores.Item()->GetAll();
  save.Recovery = stores.Recovery()->GetAll();
  save.Skill = stores.Skill()->GetAll();
  save.Pet = stores.Pet()->GetAll();
  save.Mission = stores.Mission()->GetAll();
  save.ChestLevel = stores.ChestLevel()->GetAll();
  save.AscendUpgrade = stores.AscendUpgrade()->GetAll();
  save.AscendStatus = stores.AscendUpgrade()->GetAllStatus();
  save.VarkelUpgrade = stores.VarkelUpgrade()->GetAll();
  return Holdings(save);
}

Holdings Holdings::Saved() {
  const auto save = RepositoryStoreLocal::Load();
  // The constructor dereferences UserData, so a save without it has to become empty holdings here.
  return save->UserData ? Holdings(*save) : Holdings();
}

Holdings::Holdings(const RepositoryStoreLocal& save) {
  AddAccount(save);
  AddGear(save);
  AddGrowth(save);
}

void Holdings::AddAccount(const RepositoryStoreLocal& save) {
  const UserDataEntity& user = *save.UserData;
  _counts["coins"] = user.Coin;
  _counts["account experience"] = user.Exp;
  _counts["free gems"] = user.FreeGem;
  _counts["paid gems"] = user.PayGem;
  _counts["rubies"] = user.Ruby;
  _counts["mileage"] = user.Mileage;
  _counts["mileage earned"] = user.MileageTotal;
  _counts["mileage used"] = user.MileageUsed;
  _counts["ascension points"] = user.AscendPoint;
  _counts["hero points"] = user.VarkelPoint;
  _counts["ascensions"] = user.AscendCount;
  _counts["purchases"] = user.IAP.Count();
  _counts["research"] = Sum(user.LabAbilty, &UserLabAbility::Level);
  _counts["gifts"] = user.Gifts.Count();
  // The day is kept as the ticks of its midnight in UTC. It serves as a count like the others and,
  // just below, as the limit for today's missions.
  const int64_t today = _counts[day] = App::Ntp()->UtcNow().Date().Ticks();
  // Missions created before today's midnight are left out, so this count starts again each day.
  _counts["claimed missions"] =
      Sum(save.Mission.Where([=](auto& one) { return one->CreateTimeStamp >= today; }), &UserMissionEntity::IsRewarded);
  for (auto& item : save.Item) _counts["item " + std::to_string(item->ItemId)] = item->Count;
  for (auto type : {E_RecoveryType::FarmingDungeon, E_RecoveryType::Raid, E_RecoveryType::RaidCreate}) {
    const auto points = save.Recovery.Find([=](auto& one) { return one->RecoveryTypeEnum() == type; });
    _counts[ToText(type)] = points ? points->CurrentPoint : RecoveryMaster::Get(ToText(type))->MaxPoint;  // still full
  }
}

void Holdings::AddGear(const RepositoryStoreLocal& save) {
  // The sum of the uids shows an exchange that the number of pieces hides: losing uid 8 and
  // gaining uid 9 leaves "gear" as it was but raises this by 1.
  _counts["gear uids"] = Sum(save.Equip, &UserEquipEntity::Uid);
  // Equipment and runes share the "gear" counts: 5 pieces and 3 runes make 8. The additions rely
  // on a new map entry starting at 0. The runes get counts of their own below, because those are
  // marks.
  for (auto& pieces : {save.Equip, save.Rune}) {
    _counts["gear"] += pieces.Count();
    _counts["gear levels"] += Sum(pieces, &UserEquipEntity::Level);
    _counts["gear over levels"] += Sum(pieces, &UserEquipEntity::OverLevel);
    _counts["gear grades"] += Sum(pieces, &UserEquipEntity::OverGrade);
  }
  _counts["runes"] = save.Rune.Count();
  _counts["rune levels"] = Sum(save.Rune, &UserEquipEntity::Level);
  _counts["chests"] = Sum(save.ChestLevel, &UserChestLevelEntity::Exp);
}

void Holdings::AddGrowth(const RepositoryStoreLocal& save) {
  _counts["heroes"] = save.Character.Count();
  _counts["hero growth"] = Sum(save.Character, &UserCharacterEntity::GrowLevel);
  _counts["skill cards"] = Sum(save.Skill, &UserMainSkillEntity::Count);
  _counts["skill levels"] = Sum(save.Skill, &UserMainSkillEntity::Level);
  _counts["awakenings"] = Sum(save.Skill, &UserMainSkillEntity::ALevel);
  _counts["pet cards"] = Sum(save.Pet, &UserPetEntity::CardCount);
  _counts["pet levels"] = Sum(save.Pet, &UserPetEntity::Level);
  _counts["ascension upgrades"] = Sum(save.AscendUpgrade, &UserAscendUpgradeEntity::Level);
  _counts["status levels"] = Sum(save.AscendStatus, &UserAscendStatusEntity::Level);
  _counts["hero upgrades"] = Sum(save.VarkelUpgrade, &UserVarkelUpgradeEntity::Level);
}

int64_t Holdings::Count(const std::string& name) const {
  const auto count = _counts.find(name);
  // Looks up without inserting, so asking for a name doesn't change what operator== compares. An
  // entry of 0 and a missing one look alike here, but not to operator==.
  return count == _counts.end() ? 0 : count->second;
}

void Holdings::TakeMarks(const Holdings& other) {
  // A mark that the other lacks is written as 0, so afterwards each mark has an entry here.
  for (const char* name : marks) _counts[name] = other.Count(name);
}

void Holdings::RaiseMarks(const Holdings& other) {
  // The day is itself among the names that end with the day, so with different days it stays as it
  // is, along with the counts that belong to it.
  const bool isNewDay = Count(day) != other.Count(day);
  for (const char* name : marks) {
    // The string_view makes find compare the text; two const char* would be compared as addresses.
    if (isNewDay && std::ranges::find(endWithTheDay, std::string_view(name)) != endWithTheDay.end()) continue;
    // Marks only go up: 3 gifts here and 5 there become 5, while 5 here and 3 there stay 5.
    _counts[name] = std::max(Count(name), other.Count(name));
  }
}

Holdings Holdings::WithoutSmallChange() const {
  Holdings rest = *this;
  for (const char* name : smallChange) rest._counts.erase(name);
  return rest;
}

std::string Holdings::Write() const {
  std::string line;
  // The map is sorted, so equal holdings give equal lines, such as "coins=5;rubies=2;". Read
  // splits at these two signs, so no name may contain "=" or ";".
  for (auto& [name, count] : _counts) line += name + "=" + std::to_string(count) + ";";
  return line;
}

Holdings Holdings::Read(std::string_view line) {
  Holdings read;
  // Takes one entry up to its semicolon and cuts it off the front. Text after the last semicolon
  // is ignored, so a line that was cut short loses its unfinished entry.
  for (size_t end; (end = line.find(';')) != line.npos; line.remove_prefix(end + 1)) {
    const std::string_view entry = line.substr(0, end);
    const size_t middle = entry.find('=');
    // A value that isn't a number is read as 0, and a name that comes twice keeps its last value.
    read._counts[std::string(entry.substr(0, middle))] = ParseInt64(entry.substr(middle + 1)).value_or(0);
  }
  return read;
}

std::map<std::string, std::pair<int64_t, int64_t>> Holdings::Differences(const Holdings& other) const {
  std::map<std::string, std::pair<int64_t, int64_t>> counts;
  // A name that only one side has leaves the other half of its pair at 0. Coins of 5 here and none
  // there give (5, 0), and a 0 against a missing name is dropped below as equal.
  for (auto& [name, count] : _counts) counts[name].first = count;
  for (auto& [name, count] : other._counts) counts[name].second = count;
  if (Count(day) != other.Count(day)) {
    // Tickets and claimed missions of different days can't be compared, and the day itself would
    // otherwise always show up as a difference.
    for (const char* name : endWithTheDay) counts.erase(name);
  }
  std::erase_if(counts, [](auto& both) { return both.second.first == both.second.second; });
  return counts;
}

std::string Holdings::Against(const Holdings& other) const {
  std::string text;
  for (auto& [name, both] : Differences(other))
    text += Format("{0}{1} {2} instead of {3}", text.empty() ? "" : ", ", name, both.first, both.second);
  return text;
}
