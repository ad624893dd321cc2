/*
 * Loads the account into a working model, writes it back as a record, and handles experience and
 * levels. The best records live in two lists of `UserBestStage` while the model exists; everything
 * else stays in `_saved`. `ToEntity` joins the two again.
 */
#include "domain/userdata/account/UserDataModel.h"

#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "base/device/UserAccount.h"
#include "base/time/NTP.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/log/GoodsMoves.h"
#include "domain/userdata/save/OwnCopy.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

namespace {
LevelTable AccountLevelTable() {
  int32_t group = GlobalConfigMaster::GetInt(E_GlobalConfig::UserLevelTableId);
  int32_t maxLevel = GlobalConfigMaster::GetInt(E_GlobalConfig::UserLevelMax);
  return LevelTable(New<DataUnionLevelTable>(group, 0)->GetTotalTable(maxLevel, 1));
}
}  // namespace

UserDataModel::UserDataModel(const Ref<UserDataEntity>& entity)
    : _saved(OwnCopy(entity)), _levelTable(AccountLevelTable()) {
  // Must precede the loops below, as `UserBestStage` reads each record without a null check.
  DropHoles(_saved->SeasonRecords, _saved->Difficult, _saved->IAP, _saved->OpenIAP, _saved->OwedIAP, _saved->ShopLog,
            _saved->LabAbilty, _saved->ChallengeScore, _saved->DungeonScore, _saved->SpecialScore, _saved->AdCount);

  for (auto& record : _saved->SeasonRecords) _seasonBestStages.Add(New<UserBestStage>(record));
  for (auto& record : _saved->Difficult) _difficultyRecords.Add(New<UserBestStage>(record));
  // `ToEntity` appends the best records to a copy of `_saved`; left in here, they would be saved
  // twice.
  _saved->SeasonRecords.Clear();
  _saved->Difficult.Clear();

  // The saves of 2024 held weeks without their year.
  for (int32_t& week : _saved->WeekLoginStamp.Items()) {
    // Week 7 becomes 202407, which is above 99 and so isn't changed again at the next load.
    if (week <= 99) week += 202400;
  }
}

Ref<UserDataEntity> UserDataModel::ToEntity() {
  // Stamped before the copy is taken, so that the copy carries the new time.
  FootPrint();
  auto entity = OwnCopy(_saved);
  for (auto& record : _seasonBestStages) entity->SeasonRecords.Add(record->ToEntity());
  for (auto& record : _difficultyRecords) entity->Difficult.Add(record->ToEntity());

  entity->Gem = FlagGem() == 1 ? 0 : Gem();
  // From here on only the copy is filled in; `_saved` keeps the values it was loaded with.
  entity->Device = UserAccount::Instance()->Device;
  entity->Language = OptionSaveData::Instance()->LanguageIndex;
  entity->Version = App::AppVersion();
  entity->Platform = PlatformCode;
  return entity;
}

void UserDataModel::SetUserName(std::string userName) {
  _saved->Nickname = userName;
  _subjectUserName.Send(userName);
}

void UserDataModel::FootPrint() { _saved->FootPrintTs = App::Ntp()->UnixTimeMs(); }

LevelTable::Result UserDataModel::GetLevelInfo() const { return _levelTable.Calculate(Exp()); }

bool UserDataModel::AddExp(int64_t exp) {
  if (Level() >= int32_t(_levelTable.MaxLevel())) return false;
  _saved->Exp += exp;
  TellMove("account experience", exp);
  // Worked out from the total that already includes the gain.
  int32_t target = int32_t(GetLevelInfo().Level);
  _subjectExp.Send(ToInt32(double(exp)));

  // One step at a time, so `OnLevelUp` fires for each level: from 3 to a target of 6 it sends 4, 5
  // and 6.
  if (Level() >= target) return false;
  while (Level() < target) LevelUp();
  return true;
}

void UserDataModel::LevelUp() {
  // Raised before it is sent, so listeners get the new level; at the highest level nothing is
  // sent.
  if (Level() < int32_t(_levelTable.MaxLevel())) _subjectLevelup.Send(++_saved->Level);
}
