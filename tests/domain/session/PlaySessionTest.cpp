/*
 * Checks which objects last and which are replaced while battles open and close, caches are
 * cleared and saves are reloaded, and also how scene parameters are filled and how the test Player
 * answers dialogs. The models of user, hero and energy stay the same objects from one session to
 * the next. A reload makes a new user model, and storing the old one is refused, so code may keep
 * that model across battles but must fetch it again after a reload.
 */
#include <gmock/gmock.h>

#include "base/time/NTP.h"
#include "domain/Player.h"
#include "domain/cloud/social/ChatManagerSelector.h"
#include "domain/data/world/DataWorld.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/session/AppDomain.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "framework/assets/IAssetLoader.h"
#include "master/PopupExtension.h"
#include "master/define/E_Contents.h"
#include "master/define/StageEnums.h"
#include "master/stage/WorldMaster.h"

TEST(PlaySession, EverybodyHasTheSamePlayerThroughAllBattles) {
  Player player{{.coins = 100}};
  auto heroes = New<UserCharacterUseCase>();
  const auto user = PlaySession::CurrentUser();
  const auto hero = PlaySession::CurrentHero();
  const auto energy = PlaySession::CurrentEnergy();
  // No session is open yet, so the answer must not need one.
  EXPECT_FALSE(PlaySession::IsUnlock(E_Contents::Chat));

  auto first = player.OpenSession();
  user->AddCoin(5);
  // The next battle opens before the old one has gone.
  auto second = New<PlaySession>();
  second->Open(New<SceneParam>());
  // By now App::Session is the second one, and closing the first must not clear it.
  first->Close();
  EXPECT_EQ(App::Session(), second.get());
  second = nullptr;

  EXPECT_EQ(PlaySession::CurrentUser(), user);
  EXPECT_EQ(heroes->GetModel(hero->Uid()), hero);
  EXPECT_EQ(PlaySession::CurrentEnergy(), energy);
  EXPECT_EQ(player.Coins(), 105);

  // Storing a copy could overwrite what the live model has gained since, so it throws, as storing
  // an outdated model does below.
  EXPECT_THROW(heroes->Update(heroes->GetCopy(hero->Uid())), std::logic_error);
  player.Reload();
  EXPECT_NE(PlaySession::CurrentUser(), user);
  EXPECT_THROW(player.Store(user), std::logic_error);
}

TEST(PlaySession, APlainSaveWritesTheLiveModelsToTheDevice) {
  Player player{{.coins = 100, .session = true}};
  // The test doesn't store the user after this, so the 123 reaches the device only if the save
  // itself collects the live model.
  player.User()->AddCoin(23);
  EXPECT_TRUE(player.Run(IBattleProgress::Current().SaveToCloud()));
  EXPECT_EQ(RepositoryStoreLocal::Load()->UserData->Coin, 123);
  player.Reload();
  EXPECT_EQ(player.Coins(), 123);
}

TEST(SceneParam, ANormalStageIsIdleAndAnAscensionIsABossRush) {
  Player player;
  auto normal = New<SceneParam>(), rush = New<SceneParam>(), league = New<SceneParam>();
  player.Run(normal->InitializeNormalStageAsync(1, 10));
  player.Run(rush->InitializeAscendAsync());
  // Null is accepted here and still leads to a league world.
  player.Run(league->InitializeLeagueAsync(nullptr));

  EXPECT_TRUE(normal->DataWorld->IsParkingStage());
  // Time runs on while the stages are set up, hence the tolerance of a second.
  EXPECT_NEAR(normal->StartTime, App::Ntp()->UnixTime(), 1);
  EXPECT_FALSE(rush->DataWorld->IsParkingStage());
  EXPECT_TRUE(rush->IsBossRushMode);
  EXPECT_EQ(league->DataWorld->WorldType(), E_WorldType::League);
}

TEST(AppDomain, TheLoaderOutlivesAClearedCacheWithTheManagerThatDownloads) {
  Player player;
  auto loader = App::Loader();
  auto bundles = App::ContentBundle();
  auto levels = App::LevelTable();
  // Anyone who kept the level table from before this call holds an outdated one, while the loader
  // and the bundle manager stay valid.
  App::ClearCache();
  EXPECT_EQ(App::Loader(), loader);
  EXPECT_EQ(App::ContentBundle(), bundles);
  EXPECT_NE(App::LevelTable(), levels);
}

TEST(Player, AnswersDialogsAndSignsIn) {
  Player player{{.online = true}};
  // The test player says no until AnswersYes is set, and keeps the text of each dialog in the
  // order of appearance.
  EXPECT_FALSE(player.Run(PopupExtension::ShowYesNoText(App::Popup(), "Sure?")));
  player.AnswersYes = true;
  EXPECT_TRUE(player.Run(PopupExtension::ShowYesNoText(App::Popup(), "Really?")));
  player.Run(PopupExtension::ShowOkText(App::Popup(), "Done"));
  EXPECT_THAT(player.Dialogs, testing::ElementsAre(testing::HasSubstr("Sure?"), testing::HasSubstr("Really?"),
                                                   testing::HasSubstr("Done")));
}
