#include "tools/playtest/Holdings.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataRepository.h"
#include "domain/userdata/save/AllStores.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/core/Format.h"
#include "engine/core/Numbers.h"
#include "master/shop/RecoveryMaster.h"

namespace {
constexpr const char *day = "day", *claims = "claimed missions";  // which end with the day

template <class Record, class Count>
int64_t Sum(const List<Ref<Record>>& records, Count Record::* count) {
  int64_t sum = 0;
  for (auto& record : records) sum += (*record).*count;
  return sum;
}
}  // namespace

Holdings Holdings::Now() {
  Holdings now;
  if (!App::Repository() || !App::Repository()->User()->Get()) return now;
  now.AddAccount();
  now.AddGear();
  now.AddGrowth();
  return now;
}

void Holdings::AddAccount() {
  const auto user = PlaySession::CurrentUser();
  _counts["free gems"] = user->FreeGem();
  _counts["paid gems"] = user->PayGem();
  _counts["rubies"] = user->Ruby();
  _counts["mileage"] = user->Mileage();
  _counts["ascension points"] = user->AscendPoint();
  _counts["hero points"] = user->VarkelPoint();
  _counts["ascensions"] = user->AscendCount();
  _counts["purchases"] = user->IAP().Count();
  _counts["research"] = Sum(user->LabAbility(), &UserLabAbility::Level);
  const IRepository& stores = *App::Repository();
  _counts["gifts"] = stores.User()->Get()->Gifts.Count();
  const int64_t today = _counts[day] = App::Ntp()->UtcNow().Date().Ticks();
  _counts[claims] = Sum(stores.Mission()->GetAll().Where([=](auto& one) { return one->CreateTimeStamp >= today; }),
                        &UserMissionEntity::IsRewarded);
  for (auto& item : stores.Item()->GetAll()) _counts["item " + std::to_string(item->ItemId)] = item->Count;
  for (auto type : {E_RecoveryType::FarmingDungeon, E_RecoveryType::Raid, E_RecoveryType::RaidCreate}) {
    const auto points = stores.Recovery()->Get(type);  // there once they are looked at: full till then
    _counts[ToText(type)] = points ? points->CurrentPoint : RecoveryMaster::Get(ToText(type))->MaxPoint;
  }
}

void Holdings::AddGear() {
  const IRepository& stores = *App::Repository();
  const auto pieces = stores.Equip()->GetAll(), runes = stores.Rune()->GetAll();
  _counts["equipment"] = pieces.Count();
  _counts["its uids"] = Sum(pieces, &UserEquipEntity::Uid);
  _counts["its over levels"] = Sum(pieces, &UserEquipEntity::OverLevel);
  _counts["its grades"] = Sum(pieces, &UserEquipEntity::OverGrade);
  _counts["runes"] = runes.Count();
  _counts["their levels"] = Sum(runes, &UserEquipEntity::Level);
  _counts["chests"] = Sum(stores.ChestLevel()->GetAll(), &UserChestLevelEntity::Exp);
}

void Holdings::AddGrowth() {
  const IRepository& stores = *App::Repository();
  const auto heroes = stores.Character()->GetAll();
  const auto skills = stores.Skill()->GetAll();
  const auto pets = stores.Pet()->GetAll();
  _counts["heroes"] = heroes.Count();
  _counts["hero growth"] = Sum(heroes, &UserCharacterEntity::GrowLevel);
  _counts["skill cards"] = Sum(skills, &UserMainSkillEntity::Count);
  _counts["skill levels"] = Sum(skills, &UserMainSkillEntity::Level);
  _counts["awakenings"] = Sum(skills, &UserMainSkillEntity::ALevel);
  _counts["pet cards"] = Sum(pets, &UserPetEntity::CardCount);
  _counts["pet levels"] = Sum(pets, &UserPetEntity::Level);
  _counts["upgrades"] = Sum(stores.AscendUpgrade()->GetAll(), &UserAscendUpgradeEntity::Level) +
                        Sum(stores.AscendUpgrade()->GetAllStatus(), &UserAscendStatusEntity::Level) +
                        Sum(stores.VarkelUpgrade()->GetAll(), &UserVarkelUpgradeEntity::Level);
}

std::string Holdings::Write() const {
  std::string line;
  for (auto& [name, count] : _counts) line += name + "=" + std::to_string(count) + ";";
  return line;
}

Holdings Holdings::Read(std::string_view line) {
  Holdings read;
  for (size_t end; (end = line.find(';')) != line.npos; line.remove_prefix(end + 1)) {
    const std::string_view entry = line.substr(0, end);
    const size_t middle = entry.find('=');
    read._counts[std::string(entry.substr(0, middle))] = ParseInt64(entry.substr(middle + 1)).value_or(0);
  }
  return read;
}

std::string Holdings::Against(const Holdings& other) const {
  std::map<std::string, std::pair<int64_t, int64_t>> counts;
  for (auto& [name, count] : _counts) counts[name].first = count;
  for (auto& [name, count] : other._counts) counts[name].second = count;
  const bool isNextDay = counts[day].first != counts[day].second;
  std::string text;
  for (auto& [name, both] : counts) {
    if (isNextDay && (name == day || name == claims)) continue;
    if (both.first != both.second)
      text += Format("{0}{1} {2} instead of {3}", text.empty() ? "" : ", ", name, both.first, both.second);
  }
  return text;
}

bool Holdings::IsTradeFrom(const Holdings& other, int64_t coins) const {
  bool hasGiven = coins < 0, hasGot = coins > 0;
  for (auto& [name, count] : _counts) {
    const auto before = other._counts.find(name);
    const int64_t held = before == other._counts.end() ? 0 : before->second;
    hasGiven |= count < held;
    hasGot |= count > held;
  }
  return hasGiven && hasGot;
}
