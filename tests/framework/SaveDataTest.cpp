/*
 * Checks that records are saved encrypted, come back after the store is closed, and survive damage
 * and a full disk. A record's key is made from the save prefix and its type name, and its text is
 * encrypted JSON in Base64. CloseStore makes the next Load read from the disk instead of memory.
 */
#include "framework/save/SaveData.h"

#include "FullDisk.h"
#include "engine/data/Ciphers.h"
#include "framework/DeviceFixture.h"

namespace {
struct Purse : SaveData<Purse> {
  int64_t Coins = 5;
  List<std::string> Names;
  FIELDS(Coins, Names)
  TYPE(Game.Purse)
};
struct Options : SaveData<Options> {
  int32_t Language = 0;
  FIELDS(Language)
  TYPE(Brisolt.UserData.Option.OptionSaveData)
};
}  // namespace

struct SaveDataTest : DeviceTest {};

TEST_F(SaveDataTest, ARecordComesBackEvenInANewStoreAndIsNeverReadable) {
  EXPECT_EQ(Purse::Load()->Coins, 5);
  // Loading a record that is absent gives the defaults and does not create it.
  EXPECT_FALSE(Purse::IsExist());

  auto purse = New<Purse>();
  purse->Coins = 1'234'567'890'123;
  purse->Names = {"gold"};
  purse->Save();
  std::string first = SaveDataManager::Store().GetText(Purse::SaveKey());
  purse->Save();
  // Saving the same contents twice gives different text, so equal records cannot be told by their
  // look.
  EXPECT_NE(SaveDataManager::Store().GetText(Purse::SaveKey()), first);
  EXPECT_EQ(Ciphers::FromBase64(first)->find("Coins"), std::string::npos);
  // The prefix and the type name are joined without anything between them.
  EXPECT_EQ(Purse::SaveKey(), Ciphers::ToBase64("LIVEGame.Purse"));
  EXPECT_EQ(SaveDataManager::Crypto()->Decrypt(*Ciphers::FromBase64(first)),
            R"({"Coins":1234567890123,"Names":["gold"]})");

  SaveDataManager::CloseStore();
  EXPECT_EQ(Purse::Load()->Coins, 1'234'567'890'123);
  EXPECT_EQ(Purse::Load()->Names[0], "gold");
}

TEST_F(SaveDataTest, EachServerHasItsOwnRecordsButOneSetOfOptions) {
  New<Purse>()->Save();
  New<Options>()->Save();
  SaveDataManager::SetSaveKeyPrefix("1");
  EXPECT_FALSE(Purse::IsExist());
  // The prefix is not part of the key for the options, so they are found under any server.
  EXPECT_TRUE(Options::IsExist());
}

TEST_F(SaveDataTest, ADamagedRecordLoadsAsANewOne) {
  auto purse = New<Purse>();
  purse->Coins = 9;
  purse->Save();
  std::string value = SaveDataManager::Store().GetText(Purse::SaveKey());
  const std::string cut = value.substr(0, 20), noBase64 = "no base64 !";
  // Keeps the length but overwrites the last 30 characters, so the text still looks whole and only
  // its contents are wrong.
  const std::string altered = value.substr(0, value.size() - 30) + std::string(30, 'A');
  for (const std::string& damaged : {cut, noBase64, altered}) {
    SaveDataManager::Store().SetText(Purse::SaveKey(), damaged);
    EXPECT_EQ(Purse::Load()->Coins, 5) << damaged;
  }
}

TEST_F(SaveDataTest, AFullDiskIsToldAndLeavesTheLastSave) {
  auto purse = New<Purse>();
  purse->Coins = 9;
  purse->Save();
  {
    FullDisk full(200'000);
    purse->Coins = 10;
    // 500,000 characters cannot fit on a disk that takes 200,000 bytes.
    purse->Names = {std::string(500'000, 'n')};
    int32_t refusals = 0;
    auto told = SaveDataManager::OnRefused().Subscribe([&] { ++refusals; });
    EXPECT_FALSE(purse->Save());
    EXPECT_EQ(refusals, 1);
    // Closed while the disk is still full, so the refused record cannot be written late and the
    // next Load shows what the disk holds.
    SaveDataManager::CloseStore();
  }
  EXPECT_EQ(Purse::Load()->Coins, 9);
  // The object still holds 10 after the refusal, so saving it again is enough once there is room.
  purse->Save();
  SaveDataManager::CloseStore();
  EXPECT_EQ(Purse::Load()->Coins, 10);
}
