/*
 * Builds the player's stores, fills them from a loaded save and tells which of them the cloud
 * still lacks. The constructor makes each store empty and also enters it in one shared list. `Set`
 * hands every store its records from the save and then marks the whole list as changed.
 * `GetNeedUpdateDB` filters that same list, so right after a `Set` it returns all the stores, and
 * later just those whose revision is ahead of the last one written.
 */
#include "domain/userdata/save/RepositoryMain.h"

#include "domain/userdata/save/AllStores.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"

RepositoryMain::RepositoryMain() {
  _user = New<UserDataRepository>();
  _character = New<UserCharacterRepository>();
  _equip = New<UserEquipRepository>();
  _item = New<UserItemRepository>();
  _recovery = New<UserRecoveryRepository>();
  _dailyTicket = New<UserDailyTicketRepository>();
  _treasure = New<UserTreasureRepository>();
  _skill = New<UserMainSkillRepository>();
  _ascendUpgrade = New<UserAscendUpgradeRepository>();
  _ascendCharacter = New<UserAscendCharacterRepository>();
  _pvp = New<UserPvpRepository>();
  _timeStamp = New<UserTimeStampRepository>();
  _mission = New<UserMissionRepository>();
  _eventPass = New<UserEventPassRepository>();
  _pet = New<UserPetRepository>();
  _varkelUpgrade = New<UserVarkelUpgradeRepository>();
  _varkelAbility = New<UserVarkelAbilityRepository>();
  _preset = New<UserPresetRepository>();
  _rune = New<UserEquipRuneRepository>();
  _statistics = New<UserStatisticsRepository>();
  _monthlyFee = New<UserMonthlyFeeRepository>();
  _buffAds = New<UserBuffAdsRepository>();
  _chestLevel = New<UserChestLevelRepository>();
  _challenge = New<UserChallengeRepository>();

  // A store must stand in this list as well as in its own member: one left out would neither be
  // marked by `Set` nor be found by `GetNeedUpdateDB`, so its changes would not be reported for
  // the cloud.
  _updateDBs = {_user,    _character,     _equip,           _item,   _recovery,  _dailyTicket, _treasure,
                _skill,   _ascendUpgrade, _ascendCharacter, _pvp,    _timeStamp, _mission,     _eventPass,
                _pet,     _varkelUpgrade, _varkelAbility,   _preset, _rune,      _statistics,  _monthlyFee,
                _buffAds, _chestLevel,    _challenge};
}

Task<> RepositoryMain::InitializeAsync() { co_return; }

void RepositoryMain::Set(const Ref<RepositoryStoreLocal>& store) {
  // Checked before the first store is touched, so a refused save leaves the present state as it
  // was.
  if (!store->UserData) throw std::invalid_argument("a save without an account can't be loaded");
  InPlay() = {};
  _user->Set(store->UserData);
  _character->Set(store->Character);
  _equip->Set(store->Equip);
  _item->Set(store->Item);
  // The item store takes two lists of different record types, and so does the one for ascend
  // upgrades below. Both calls are needed to load such a store completely.
  _item->Set(store->RefillItem);
  _recovery->Set(store->Recovery);
  _skill->Set(store->Skill);
  _ascendUpgrade->Set(store->AscendUpgrade);
  _ascendUpgrade->Set(store->AscendStatus);
  _ascendCharacter->Set(store->AscendCharacter);
  _timeStamp->Set(store->TimeStamp);
  _treasure->Set(store->Treasure);
  _dailyTicket->Set(store->DailyTicket);
  _pvp->Set(store->PVP);
  _mission->Set(store->Mission);
  _eventPass->Set(store->EventPass);
  _pet->Set(store->Pet);
  _varkelUpgrade->Set(store->VarkelUpgrade);
  _preset->Set(store->Preset);
  _rune->Set(store->Rune);
  _statistics->Set(store->Statistics);
  _monthlyFee->Set(store->MonthlyFee);
  _varkelAbility->Set(store->VarkelAbility);
  _buffAds->Set(store->BuffAds);
  _chestLevel->Set(store->ChestLevel);
  _challenge->Set(store->Challenge);
  // The device's save may be ahead of the cloud's: a write of some stores alone would mix the two.
  for (auto& loaded : _updateDBs) loaded->SetNeedUpdateDB(true);
}

// The result holds the stores themselves, and asking clears no mark. That is left to whoever has
// written them, with the revision noted beforehand.
List<Ref<RepositoryNeedUpdateDB>> RepositoryMain::GetNeedUpdateDB() const {
  return _updateDBs.Where([](auto& store) { return store->NeedUpdateDB(); });
}
