/*
 * Signs a test player in by filling the stores directly. `LoginAsync` tries the device's save
 * first, and makes an account only where that holds no user data. For a new account the equipment
 * is stored first, because the hero refers to its pieces by the uids that `AddEquip` returns.
 */
#include "domain/userdata/save/DummyLoginUseCase.h"

#include "base/App.h"
#include "domain/rules/reward/EquipGenerateSystem.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/save/AllStores.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "domain/userdata/team/UserTeamEntity.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/time/UnixTime.h"
#include "master/config/StartUserMaster.h"

namespace {
constexpr int32_t TestGems = 9999;

Ref<UserDataEntity> NewTestAccount() {
  auto user = New<UserDataEntity>();
  user->Nickname = "test";
  user->Level = user->LastWorld = user->LastStageIndex = 1;
  // Has to match the uid that `MakeAccount` gives the hero.
  user->CurrentCharacterUid = 1;
  user->FreeGem = TestGems;
  user->FlagGem = 1;
  return user;
}
}  // namespace

Task<> DummyLoginUseCase::LoginAsync(bool) {
  Connecting connecting;
  if (!LoadLocalSave()) MakeAccount();
  co_return;
}

bool DummyLoginUseCase::LoadLocalSave() {
  auto save = RepositoryStoreLocal::Load();
  // Leaves before any store is touched, so that `MakeAccount` doesn't mix with parts of a save.
  if (!save->UserData) return false;
  UserDataUseCase::GetModel(save->UserData);  // splits an old balance of gems now, which would later undo the next line
  save->UserData->FreeGem = TestGems;

  // Only the stores named here are filled; others, such as `Pet` or `Mission`, keep what they
  // have.
  auto& stores = App::Repository();
  stores->User()->Set(save->UserData);
  stores->Character()->Set(save->Character);
  stores->Equip()->Set(save->Equip);
  stores->Item()->Set(save->Item);
  stores->Recovery()->Set(save->Recovery);
  stores->Skill()->Set(save->Skill);
  stores->AscendUpgrade()->Set(save->AscendUpgrade);
  stores->AscendCharacter()->Set(save->AscendCharacter);
  stores->TimeStamp()->Set(save->TimeStamp);
  stores->PVP()->Set(save->PVP);
  stores->Rune()->Set(save->Rune);
  return true;
}

void DummyLoginUseCase::MakeAccount() {
  auto start = StartUserMaster::Get("Default");
  // Spare pieces: their uids are dropped, and so the hero below doesn't wear them.
  for (int32_t spare : {12101, 13101, 14101}) AddEquip(spare);
  uint32_t weapon = AddEquip(start->Weapon), armor = AddEquip(start->Armor), helmet = AddEquip(start->Helmet),
           boots = AddEquip(start->Boots), ring = AddEquip(start->Ring), necklace = AddEquip(start->Necklace);

  // No server tells the time here, so the device's clock does.
  UnixTime::SetNow(DateTime::UtcNow().UnixSeconds());
  auto& stores = App::Repository();
  stores->User()->Set(NewTestAccount());
  stores->PVP()->Set(New<UserPvpEntity>());

  auto hero = New<UserCharacterEntity>();
  hero->Uid = 1;
  hero->Level = 1;
  hero->HeroId = start->Hero;
  // The helmet stands before the armor here, unlike in the order in which they were added above.
  hero->Equips = {weapon, helmet, armor, boots, ring, necklace};
  stores->Character()->Set(hero);

  auto recovery = New<UserRecoveryEntity>();
  // With this entity in the store, `UserRecoveryUseCase::GetModel` finds the kind of value 1 with
  // 10 points instead of starting it full.
  recovery->RecoveryType = 1;
  recovery->CurrentPoint = 10;
  stores->Recovery()->Set(recovery);
}

uint32_t DummyLoginUseCase::AddEquip(int32_t equipId) {
  return App::Repository()->Equip()->Add(EquipGenerateSystem::Generate(0, equipId, 0));
}

void DummyLoginUseCase::AddItem(int32_t itemId, int32_t count) {
  App::Repository()->Item()->Set(New<UserItemEntity>(itemId, count));
}

// Only builds the team; storing it is up to the caller.
Ref<UserTeamEntity> DummyLoginUseCase::GetTeam(int32_t index, uint32_t main, uint32_t sub) const {
  auto team = New<UserTeamEntity>();
  team->Index = index;
  team->Main = main;
  team->Sub = sub;
  return team;
}
