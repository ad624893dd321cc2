/*
 * Sends a player's whole state through its forms and expects the same state back: JSON text,
 * stores, the device's save and the cloud. The helpers fill a save with distinct values
 * (FullSave), spread it over stores (StoresOf), and write it to the device and read it again
 * (SavedText), so most checks come down to comparing two JSON texts. Further tests cover marks for
 * partial writes, null and unknown records, the choice between two saves, and damaged or empty
 * ones. Many tests swap the repository in App::Services, because the use cases take their stores
 * from there.
 */
#include <gtest/gtest.h>

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/Player.h"
#include "domain/cloud/database/DB_UserDataUseCase.h"
#include "domain/data/shop/DataMonthlyFee.h"
#include "domain/session/DeviceManager.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/ascend/UserAscendUpgradeEntity.h"
#include "domain/userdata/ascend/UserAscendUpgradeModel.h"
#include "domain/userdata/buff/UserMonthlyFeeEntity.h"
#include "domain/userdata/buff/UserMonthlyFeeModel.h"
#include "domain/userdata/buff/UserMonthlyFeeUseCase.h"
#include "domain/userdata/equip/UserEquipRuneUseCase.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/item/UserItemEntity.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/mission/UserMissionEntity.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "domain/userdata/pet/UserPetUseCase.h"
#include "domain/userdata/recovery/UserRecoveryEntity.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/save/AllStores.h"
#include "domain/userdata/save/DummyLoginUseCase.h"
#include "domain/userdata/save/OfflineSaveData.h"
#include "domain/userdata/save/RaidLocalCacheSaveData.h"
#include "domain/userdata/save/RepositoryMain.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "domain/userdata/stamp/UserTimeStampEntity.h"
#include "domain/userdata/stamp/UserTimeStampModel.h"
#include "domain/userdata/treasure/UserChestLevelEntity.h"
#include "domain/userdata/treasure/UserChestLevelModel.h"
#include "domain/userdata/varkel/UserVarkelAbilityEntity.h"
#include "domain/userdata/varkel/UserVarkelAbilityModel.h"
#include "engine/data/Json.h"
#include "framework/network/ConnectingCounter.h"

namespace {
/// Gives every field of a record a value that no other has, and every list two entries.
struct DistinctFiller : FieldVisitor {
  // Records and lists are renewed before they are filled, and a list's items go through Visit
  // again, so nesting may be of any depth. Everything else is set from text. Bools can only be
  // "true" and are therefore not distinct.
  void Visit(const char*, void* value, const FieldType& type) override {
    if (type.GetKind() == FieldType::Kind::Record) {
      static_cast<const RecordType&>(type).Renew(value)->VisitFields(*this);
    } else if (type.GetKind() == FieldType::Kind::List) {
      auto& list = static_cast<const ListType&>(type);
      list.Renew(value);
      for (int i = 0; i < 2; ++i) Visit("", list.Add(value), list.Item);
    } else {
      // A field that refuses its text fails the test here. Left silently at its default, it would
      // look the same on both sides of a later comparison.
      EXPECT_TRUE(SetFromText(value, type, type.GetKind() == FieldType::Kind::Bool ? "true" : std::to_string(++Next)));
    }
  }
  // Counted up before use, so the first number given is 101. No number is 0, which keeps a filled
  // field apart from an untouched one.
  int32_t Next = 100;
};

Ref<RepositoryStoreLocal> FullSave() {
  auto save = New<RepositoryStoreLocal>();
  DistinctFiller filler;
  save->VisitFields(filler);
  // Too large for a signed 32-bit number, whose limit is 2,147,483,647, but within an unsigned
  // one.
  save->UserData->CurrentCharacterUid = 4'000'000'000;
  // 2^53 + 1 is the smallest positive whole number a double can't hold. If the value passed
  // through one on the way, 9007199254740993 would come back as 9007199254740992.
  save->UserData->Exp = (int64_t(1) << 53) + 1;
  // From here on the filler's numbers are replaced in fields that don't simply come back from the
  // stores. Time, logins, raid and away notes start as what the clock, the device and the local
  // caches give, because the comparisons include them.
  save->SaveTs = App::Ntp()->UnixTimeMs();
  save->Logins = App::Device()->Logins();
  save->Raid = RaidLocalCacheSaveData::Load();
  save->OpenChoice.clear();
  save->RaidReward.clear();
  save->OpenEntry.clear();
  save->OpenCoupons.clear();
  save->LeagueResult.clear();
  save->Away = OfflineSaveData::Load();
  save->AutoSkill = save->AutoDash = 1;
  return save;
}

Ref<RepositoryMain> StoresOf(const Ref<RepositoryStoreLocal>& save) {
  auto stores = New<RepositoryMain>();
  stores->Set(save);
  return stores;
}

// Overwrites the device's save as a side effect, and some tests call it for that alone. The text
// comes from a fresh Load, not from the object that was written.
std::string SavedText(const Ref<IRepository>& stores) {
  New<RepositoryStoreLocal>()->UpdateWithSave(stores);
  return Json::Write(*RepositoryStoreLocal::Load());
}

/// With a field to which only some values can be given.
template <class Entity, class Value>
Ref<Entity> Filled(Value Entity::* field, std::type_identity_t<Value> value) {
  // The type of the value is taken from the field pointer alone, so a plain 1 or a string literal
  // is converted to the field's type. It is assigned after the filling, which would otherwise
  // overwrite it.
  auto record = New<Entity>();
  DistinctFiller filler;
  record->VisitFields(filler);
  record.get()->*field = value;
  return record;
}

// Model comes first because no argument reveals it, while the record's type and the further
// constructor arguments are deduced. A field the model forgets comes back as its default and
// differs from the filler's number.
template <class Model, class Entity, class... More>
void ExpectGivenBack(const Ref<Entity>& record, More... more) {
  EXPECT_EQ(Json::Write(*New<Model>(record, more...)->ToEntity()), Json::Write(*record));
}
}  // namespace

TEST(WholeSave, EveryFieldOfEveryStoreComesBackFromTheDevice) {
  Player player;
  std::string text = Json::Write(*FullSave());
  // The text is first read into a new save, so the way from JSON to records is tested along with
  // the stores and the device.
  EXPECT_EQ(SavedText(StoresOf(Json::Read<Ref<RepositoryStoreLocal>>(text))), text);
}

TEST(WholeSave, AModelThatCopiesItsRecordFieldByFieldForgetsNone) {
  Player player;
  ExpectGivenBack<UserAscendUpgradeModel>(Filled(&UserAscendUpgradeEntity::Id, 1));
  ExpectGivenBack<UserChestLevelModel>(Filled(&UserChestLevelEntity::Key, 1000));
  ExpectGivenBack<UserItemModel>(Filled(&UserItemEntity::ItemId, 50));
  ExpectGivenBack<UserMissionModel>(Filled(&UserMissionEntity::IsRewarded, 1), nullptr);
  ExpectGivenBack<UserMonthlyFeeModel>(Filled(&UserMonthlyFeeEntity::Used, 1), New<DataMonthlyFee>(1));
  ExpectGivenBack<UserRecoveryModel>(Filled(&UserRecoveryEntity::RecoveryType, 1), 0);
  ExpectGivenBack<UserVarkelAbilityModel>(Filled(&UserVarkelAbilityEntity::Index, 1));

  auto stamp = Filled(&UserTimeStampEntity::Key, "SHOP_TIME_SALE");
  stamp->Tick = 1000;  // it keeps only thousands
  ExpectGivenBack<UserTimeStampModel>(stamp);
}

TEST(WholeSave, TheCloudGivesTheSamePlayerBack) {
  Player player{{.online = true}};
  auto full = FullSave();
  // The filler's number would name another server than the one this player is on.
  full->UserData->Server = player.User()->Server();
  // The player's own stores go first and the full ones second, so the second round also has to
  // replace what the first left in the cloud.
  for (Ref<IRepository> stores : {App::Repository(), Ref<IRepository>(StoresOf(full))}) {
    App::Services().Repository = stores;
    auto cloud = New<DB_UserDataUseCase>();
    // Stops the test on failure, since a fetch after a failed second write could only bring back
    // the first round's state.
    ASSERT_TRUE(player.Run(cloud->SaveAsync(false)));
    auto fromCloud = player.Run(cloud->GetAsync());
    EXPECT_EQ(SavedText(StoresOf(fromCloud)), SavedText(stores));
  }
}

TEST(WholeSave, AfterLoadingAPartialWriteCarriesWhatAWholeOneWould) {
  Player player;
  auto stores = StoresOf(FullSave());
  JsonValue whole = JsonValue::Read(SavedText(stores));
  size_t sent = 0;
  // Freshly set stores all count as changed, so this loop meets each of them. A store writes its
  // own key and may add others through MoreToDB, and each must equal the same key of the whole
  // save.
  for (auto& store : stores->GetNeedUpdateDB()) {
    JsonValue::Members children = store->MoreToDB();
    children.emplace_back(store->KeyDB(), store->ToDB());
    for (auto& [key, records] : children) EXPECT_EQ(records.Write(), whole[key].Write()) << key;
    sent += children.size();
  }
  // Counts the keys so that a store missing from the list can't go unnoticed. The eleven others
  // match the fields FullSave sets by hand outside UserData: SaveTs, Logins and the nine from Raid
  // to AutoSkill and AutoDash.
  EXPECT_EQ(sent + 11, whole.As<JsonValue::Members>()->size()) << "all but the save's time and logins, and nine notes";
}

TEST(WholeSave, AChangeDuringAWriteKeepsItsMark) {
  Player player;
  auto stores = StoresOf(FullSave());
  // Setting the stores has marked them all, so the marks are cleared first and the one found at
  // the end can only come from Item.
  for (auto& store : stores->GetNeedUpdateDB()) store->ClearUpdateDB();

  stores->Item()->Add(20, 1);
  // Plays a write that starts now and is confirmed after the second Add. Clearing with the older
  // revision must leave the mark, or the second item would not be sent.
  int64_t items = stores->Item()->Revision();
  stores->Item()->Add(20, 1);
  stores->Item()->ClearUpdateDB(items);
  // A save on the device must not count as a write to the database and clear marks.
  SavedText(stores);
  EXPECT_EQ(stores->GetNeedUpdateDB().Items(), std::vector<Ref<RepositoryNeedUpdateDB>>{stores->Item()});
}

TEST(WholeSave, ANullListKeepsItsStoreAndAnEmptyOneClearsIt) {
  Player player;
  // FullSave puts two entries into every list it doesn't empty, which is why Item still has 2
  // after its null, while Pet's empty list leaves 0.
  auto stores = App::Services().Repository = StoresOf(FullSave());
  stores->Set(Json::Read<Ref<RepositoryStoreLocal>>(
      R"({"UserData": {"Gifts": null, "AdCount": [null]}, "Item": null, "Pet": [], "Treasure": [null, {"Uid": 7}],
          "Character": [{"Uid": 1, "OpenRerolls": [null]}]})"));

  EXPECT_EQ(stores->Item()->GetAll().Count(), 2);
  EXPECT_EQ(stores->Pet()->GetAll().Count(), 0);
  EXPECT_TRUE(stores->Character()->Get(1)->OpenRerolls.empty());
  // The null entry is skipped and the record with uid 7 stays, so the next uid given is 7 + 1 = 8.
  EXPECT_EQ(stores->Treasure()->Add(New<UserTreasureEntity>()), 8u);
  auto user = New<UserDataUseCase>()->GetModel();
  // Gifts was null and the only entry of AdCount was null. Both must still be readable.
  EXPECT_TRUE(user->GiftOpen("welcome"));
  EXPECT_EQ(user->GetAdCount(1), 0);
}

TEST(WholeSave, RowsThatTheTablesHaveLostNeitherStopTheLoadNorLeaveTheSave) {
  Player player;
  auto& stores = App::Repository();
  int32_t pieces = stores->Equip()->GetAll().Count();
  JsonValue save = JsonValue::Read(SavedText(stores));
  // One record more in every list, whose ids name nothing.
  DistinctFiller filler;
  // Ids from 987,001 upwards, which no table row has.
  filler.Next = 987'000;
  auto lost = New<RepositoryStoreLocal>();
  lost->VisitFields(filler);
  JsonValue lostForm = JsonValue::Read(Json::Write(*lost));
  for (auto& [key, records] : *save.As<JsonValue::Members>()) {
    // Takes just the first of the filler's two records. Values that are no lists, such as
    // UserData, are passed over, so two lists inside it are replaced by hand below.
    if (auto* list = records.As<JsonValue::List>()) list->push_back(lostForm[key][size_t(0)]);
  }
  save.Ensure("UserData").Ensure("SkillAttack") = JsonValue::List{987'654};
  save.Ensure("UserData").Ensure("LabAbilty") = lostForm["UserData"]["LabAbilty"];
  stores->Set(Json::Read<Ref<RepositoryStoreLocal>>(save.Write()));

  EXPECT_TRUE(PlaySession::CurrentHero());
  // The unknown hero isn't listed, just as the unknown pieces don't add to the count taken before.
  // For the other kinds it is enough that listing them doesn't throw.
  EXPECT_EQ(New<UserCharacterUseCase>()->GetAll().Count(), 1);
  EXPECT_EQ(New<UserEquipUseCase>()->GetAll().Count(), pieces);
  EXPECT_TRUE(New<UserEquipRuneUseCase>()->GetAll().empty());
  EXPECT_NO_THROW(New<UserPetUseCase>()->GetAll());
  EXPECT_NO_THROW(New<UserMainSkillUseCase>()->GetAll(true));
  EXPECT_NO_THROW(New<UserItemUseCase>()->GetAll());
  EXPECT_NO_THROW(New<UserMonthlyFeeUseCase>()->GetAll());

  JsonValue after = JsonValue::Read(SavedText(stores));
  for (auto& [key, records] : *save.As<JsonValue::Members>()) {
    if (auto* list = records.As<JsonValue::List>(); list && key != "Logins") {
      // Exactly one: the unknown record was neither dropped nor doubled. It is searched for by
      // value, so its place in the list doesn't matter. Logins is left out because it belongs to
      // the device and not to the stores.
      EXPECT_EQ(std::ranges::count(*after[key].As<JsonValue::List>(), list->back()), 1) << key;
    }
  }
}

TEST(WholeSave, GoesOnFromAnOlderStateOnly) {
  // Builds a save from just the three things the decision rests on here: the logins, the time and
  // the play time.
  auto save = [](std::initializer_list<const char*> logins, int64_t time, int32_t playTime = 0) {
    auto store = New<RepositoryStoreLocal>();
    store->UserData = New<UserDataEntity>();
    store->UserData->PlayTime = playTime;
    for (const char* login : logins) store->Logins.Add(login);
    store->SaveTs = time;
    return store;
  };
  EXPECT_TRUE(save({"a", "b"}, 1)->GoesOnFrom(*save({"a"}, 2)));  // whose clock was ahead
  // The same pair the other way round. The save that lacks login "b" doesn't go on from the one
  // that has it, though its time is later.
  EXPECT_FALSE(save({"a"}, 2)->GoesOnFrom(*save({"a", "b"}, 1)));
  // With equal logins the later time decides, and if that fails, a longer play time.
  EXPECT_TRUE(save({"a"}, 2)->GoesOnFrom(*save({"a"}, 1)));
  EXPECT_FALSE(save({"a"}, 1)->GoesOnFrom(*save({"a"}, 2)));     // fetched once, and never played
  EXPECT_TRUE(save({"a"}, 1, 60)->GoesOnFrom(*save({"a"}, 2)));  // the clock was set back
  // Without any login on either side, even a later time proves nothing.
  EXPECT_FALSE(save({}, 2)->GoesOnFrom(*save({}, 1)));
}

TEST(WholeSave, OneThatCantBeReadIsSetAsideAndOutlivesTheNextSave) {
  Player player;
  SavedText(App::Repository());
  std::string good = SaveDataManager::Store().GetText(RepositoryStoreLocal::SaveKey());

  // The first text is half the good one, cut at a multiple of four characters: a size of 1001
  // gives 1001 / 8 * 4 = 500. The second was never a save.
  for (std::string damaged : {good.substr(0, good.size() / 8 * 4), std::string("not a save!")}) {
    SaveDataManager::Store().SetText(RepositoryStoreLocal::SaveKey(), damaged);
    EXPECT_FALSE(RepositoryStoreLocal::IsExist());
    // Load still returns an object for an unreadable save, so callers have to look at UserData to
    // learn that nothing was loaded.
    EXPECT_FALSE(RepositoryStoreLocal::Load()->UserData);

    SavedText(App::Repository());
    EXPECT_TRUE(RepositoryStoreLocal::IsExist());
    // Closing makes the next Store() open afresh, so the text set aside must really have been
    // stored. In the second round it must be the newer damaged text and no longer the first.
    SaveDataManager::CloseStore();
    EXPECT_EQ(SaveDataManager::Store().GetText(RepositoryStoreLocal::UnreadableKey()), damaged);
  }
}

TEST(WholeSave, EmptyStoresNeverReplaceIt) {
  Player player;
  std::string before = SavedText(App::Repository());
  // Stores that were never filled make the write throw before it touches the device, so the save
  // from above is still there word for word.
  EXPECT_ANY_THROW(New<RepositoryStoreLocal>()->UpdateWithSave(New<RepositoryMain>()));
  EXPECT_EQ(Json::Write(*RepositoryStoreLocal::Load()), before);
}

TEST(DummyLogin, MakesADressedHeroOrLoadsTheSaveAndGivesGemsEitherWay) {
  Player player;
  RepositoryStoreLocal::Delete();
  // With neither a save nor filled stores, the first login has to create the player.
  App::Services().Repository = New<RepositoryMain>();
  player.Run(New<DummyLoginUseCase>()->LoginAsync());

  auto user = PlaySession::CurrentUser();
  EXPECT_EQ(user->Gem(), 9999);
  std::vector<uint32_t> worn;
  for (auto uid : PlaySession::CurrentHero()->ToEntity()->Equips) worn.push_back(uid);
  EXPECT_EQ(worn, (std::vector<uint32_t>{4, 6, 5, 7, 8, 9}));

  // Leaves 999 gems. The second login must bring them back to exactly 9999, so it can't simply add
  // 9999, which would give 10998.
  user->RemoveGem(9000);
  user->AddCoin(5);
  New<UserDataUseCase>()->Update(user);
  SavedText(App::Repository());
  // Empty stores again, so the 5 coins can only come from the device's save.
  App::Services().Repository = New<RepositoryMain>();
  player.Run(New<DummyLoginUseCase>()->LoginAsync());
  EXPECT_EQ(PlaySession::CurrentUser()->Gem(), 9999);
  EXPECT_EQ(PlaySession::CurrentUser()->Coin(), 5);
  // Whatever the two logins counted up as connecting has been counted down again.
  EXPECT_EQ(ConnectingCounter::ConnectCount().Get(), 0);
}
