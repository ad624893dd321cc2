/*
 * Moves the whole save between the game's stores and the device, and judges how two saves relate.
 * `UpdateWithSave` collects the records of all stores, adds the time, the logins and the device's
 * own notes, and writes the result. `Load` reads it back and puts an unreadable save under a
 * second key. `GoesOnFrom` relies on the logins, play time and save time that were stamped at
 * saving. `ForgetFuture` pulls times that lie ahead back to the present.
 */
#include "domain/userdata/save/RepositoryStoreLocal.h"

#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "base/time/NTP.h"
#include "domain/session/DeviceManager.h"
#include "domain/userdata/save/AllStores.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/OfflineSaveData.h"
#include "domain/userdata/save/OpenClaim.h"
#include "domain/userdata/save/RaidLocalCacheSaveData.h"
#include "engine/core/Log.h"

namespace {
// One signal for the whole program, not for each record: `OnSaving` hands it out and
// `UpdateWithSave` sends it.
Subject<> saving;

// Lowers the given time field to `latest` at most and never raises it. A null list or a null
// record is passed over.
template <class Entity>
void Limit(const List<Ref<Entity>>& records, int64_t Entity::* time, int64_t latest) {
  if (!records) return;
  for (auto& record : records) {
    if (record) (*record).*time = std::min((*record).*time, latest);
  }
}
}  // namespace

Ref<RepositoryStoreLocal> RepositoryStoreLocal::Load() {
  auto save = SaveData::Load();
  // Two cases end here: a save with an account, and a device that has no save, where the record
  // comes back without `UserData`. What goes on below exists but has no account in it.
  if (save->UserData || !SaveData::IsExist()) return save;

  LogWarning("the save on this device can't be read and is set aside");
  Preferences& store = SaveDataManager::Store();
  // The text is copied before `Delete` removes it. There is a single key for this, so a later
  // unreadable save replaces an earlier one.
  store.SetText(UnreadableKey(), store.GetText(SaveKey()));
  Delete();
  return New<RepositoryStoreLocal>();
}

std::string RepositoryStoreLocal::UnreadableKey() { return SaveKey() + ".unreadable"; }

Observable<>& RepositoryStoreLocal::OnSaving() { return saving; }

bool RepositoryStoreLocal::UpdateWithSave(Ref<IRepository> repository) {
  if (!repository) {
    repository = App::Repository();
    // Sent before the first store is read, so that what the listeners write back still gets into
    // this save. With a repository passed in, nothing is sent.
    saving.Send();
  }
  UserData = repository->User()->Get();
  // Thrown before anything is written, so the save on the device stays. This record has lost its
  // `UserData` by then and shouldn't be used further.
  if (!UserData) throw std::logic_error("nobody has logged in: empty stores must not replace the player's save");

  PVP = repository->PVP()->Get();
  Character = repository->Character()->GetAll();
  Equip = repository->Equip()->GetAll();
  Item = repository->Item()->GetAll();
  RefillItem = repository->Item()->GetRefillAll();
  Recovery = repository->Recovery()->GetAll();
  Skill = repository->Skill()->GetAll();
  DailyTicket = repository->DailyTicket()->GetAll();
  AscendUpgrade = repository->AscendUpgrade()->GetAll();
  AscendStatus = repository->AscendUpgrade()->GetAllStatus();
  AscendCharacter = repository->AscendCharacter()->GetAll();
  TimeStamp = repository->TimeStamp()->GetAll();
  Mission = repository->Mission()->GetAll();
  Treasure = repository->Treasure()->GetAll();
  EventPass = repository->EventPass()->GetAll();
  Pet = repository->Pet()->GetAll();
  VarkelUpgrade = repository->VarkelUpgrade()->GetAll();
  VarkelAbility = repository->VarkelAbility()->GetAll();
  Preset = repository->Preset()->GetAll();
  Rune = repository->Rune()->GetAll();
  Statistics = repository->Statistics()->GetAll();
  MonthlyFee = repository->MonthlyFee()->GetAll();
  BuffAds = repository->BuffAds()->GetAll();
  ChestLevel = repository->ChestLevel()->GetAll();
  Challenge = repository->Challenge()->GetAll();

  SaveTs = App::Ntp()->UnixTimeMs();
  Logins = App::Device()->Logins();
  Raid = RaidLocalCacheSaveData::Load();
  OpenChoice = OpenClaim::Find(OpenClaim::Ascension);
  RaidReward = OpenClaim::Find(OpenClaim::RaidReward);
  OpenEntry = OpenClaim::Find(OpenClaim::BattleEntry);
  OpenCoupons = OpenClaim::Find(OpenClaim::Coupon);
  LeagueResult = OpenClaim::Find(OpenClaim::LeagueResult);
  Away = OfflineSaveData::Load();
  AutoSkill = OptionSaveData::Instance()->AutoSkill ? 2 : 1;
  AutoDash = OptionSaveData::Instance()->AutoDash ? 2 : 1;
  // After a handover the device isn't written to and the result is still true. So true doesn't
  // prove that a write took place.
  return App::Device()->HasHandedOver() || Save();
}

bool RepositoryStoreLocal::GoesOnFrom(const RepositoryStoreLocal& other) const {
  if (!UserData || !other.UserData || !Logins || !other.Logins || other.Logins.empty()) return false;
  // The other state's last login must occur in this history: [a, b, c] goes on from [a, b], but
  // [a, b] doesn't go on from [a, b, c]. With the same last login, play time decides first and
  // save time only on a tie: (500, 90) goes on from (500, 80), while (400, 99) doesn't.
  if (!Logins.Contains(other.Logins.Last())) return false;
  // A device that only fetched a save, and was closed, has an older state of the same login. The clock may have been
  // set back during that.
  return Logins.Last() != other.Logins.Last() ||
         std::pair(UserData->PlayTime, SaveTs) >= std::pair(other.UserData->PlayTime, other.SaveTs);
}

/// It may be this clock that is wrong, and behind: what lasts for some days from its beginning keeps that, or passes
/// and the missions of the first weeks would be over as soon as the clock is right.
void RepositoryStoreLocal::ForgetFuture(DateTime now) {
  // `UserData` must be there. The units differ from field to field: milliseconds here, seconds for
  // the buffs and recoveries, ticks for the time stamps.
  UserData->PatrolTs = std::min(UserData->PatrolTs, now.UnixMs());
  UserData->BuffCoinTime = std::min(UserData->BuffCoinTime, now.UnixSeconds());
  UserData->BuffExpTime = std::min(UserData->BuffExpTime, now.UnixSeconds());
  Limit(TimeStamp, &UserTimeStampEntity::Tick, now.Ticks());
  Limit(Recovery, &UserRecoveryEntity::StampTime, now.UnixSeconds());
}

// A new field has to be named here as well as filled in `UpdateWithSave`, or it won't travel with
// the save.
void RepositoryStoreLocal::VisitFields(FieldVisitor& visitor) {
  EACH(FIELDS_ONE, UserData, PVP, Character, Equip, Item, RefillItem, Recovery, Skill, DailyTicket, AscendUpgrade,
       AscendStatus, AscendCharacter, TimeStamp, Mission, Treasure, EventPass, Pet, VarkelUpgrade, VarkelAbility,
       Preset, Rune, Statistics, MonthlyFee, BuffAds, ChestLevel, Challenge, SaveTs, Logins, Raid, OpenChoice,
       RaidReward, OpenEntry, OpenCoupons, LeagueResult, Away, AutoSkill, AutoDash)
}
