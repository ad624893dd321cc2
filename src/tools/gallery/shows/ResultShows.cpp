#include "base/App.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/PlaySession.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/item/UserItemEntity.h"
#include "domain/userdata/item/UserItemModel.h"
#include "master/define/EquipEnums.h"
#include "master/define/ItemEnums.h"
#include "master/text/Localize.h"
#include "tools/driver/Driver.h"
#include "tools/gallery/Gallery.h"
#include "tools/players/SampleGear.h"
#include "ui/main/PanelManager.h"
#include "ui/mission/OfflineRewardPopup.h"
#include "ui/reward/EarnedRewards.h"
#include "ui/reward/result/BattleContinuePopup.h"
#include "ui/reward/result/CharacterLevelUpAnimationPanel.h"
#include "ui/reward/result/DontGiveUpPopup.h"
#include "ui/reward/result/GameResultPanel.h"

namespace {
List<Ref<DataRewardItem>> BattleSpoils() {
  auto gear = New<DataRewardItem>(1, E_ItemType::Treasure, 1);
  gear->OpenChest();
  return {New<DataRewardItem>(E_ItemType::Coin, 84000), New<DataRewardItem>(E_ItemType::UserExp, 320),
          New<DataRewardItem>(E_ItemType::Item, 20, 12), gear};
}

Ref<DataWorld> PlayedWorld() { return App::Session()->SceneParam()->DataWorld; }

void ShowContinue(Driver& game, int64_t itemsHeld, int32_t secondsLeft) {
  auto item = New<UserItemModel>(New<UserItemEntity>(14, itemsHeld));
  game.Open<BattleContinuePopup>(PlaySession::CurrentUser(), item, true, secondsLeft, 10, false);
}

/// The longest reason of a defeat.
std::string FallToARage() {
  return Format(Localize::Get("GameOverBossFormat"), Localize::Get("Enemy_GoblinChief"), 100) + "\n" +
         Localize::Get("GameOverRage");
}
}  // namespace

void AddResultShows(Gallery& gallery) {
  gallery.Add("GameClearPanel", [](Driver& game) {
    const List<Ref<DataRewardItem>> first{New<DataRewardItem>(E_ItemType::Gem, 300)};
    auto panel = PanelManager::Instance()->MakeResult<GameClearPanel>();
    panel->InitializeAsync(PlayedWorld(), BattleSpoils(), 83.5f, 214, first, true).Forget();
    game.Wait(2);
  });
  gallery.Add("GameOverPanel", [](Driver& game) {
    auto panel = PanelManager::Instance()->MakeResult<GameOverPanel>();
    panel->TellReason(FallToARage());
    panel->TellWaitingPicks(45);
    panel->InitializeAsync(PlayedWorld(), BattleSpoils(), 41, 96, 0.4f, false).Forget();
    game.Wait(2);
  });
  gallery.Add("BossRushOverPanel", [](Driver& game) {
    auto panel = PanelManager::Instance()->MakeResult<BossRushOverPanel>();
    panel->InitializeAsync(PlayedWorld(), BattleSpoils(), 150, 312, 0.4f, false).Forget();
    game.Wait(2);
  });
  gallery.Add("UserLevelUpPanel", [](Driver& game) {
    EarnedRewards::ShowUserLevelUp(11, 12).Forget();
    game.Wait(1);
  });
  gallery.Add("CharacterLevelUpAnimationPanel", [](Driver& game) {
    auto panel = PanelManager::Instance()->Make<CharacterLevelUpAnimationPanel>();
    panel->InitializeAsync(PlaySession::CurrentUser(), 24, PlaySession::CurrentHero()).Forget();
    game.Wait(4);
  });
  gallery.Add("BattleContinuePopup", [](Driver& game) { ShowContinue(game, 0, 25); });
  gallery.Add("BattleContinuePopup-Item", [](Driver& game) { ShowContinue(game, 2, 90); });
  gallery.Add("DontGiveUpPopup", [](Driver& game) {  // with all of its advice
    constexpr int32_t commonRing = 15101;
    PlaySession::CurrentHero()->SetEquip(E_EquipSlot::Ring, SampleGear::Give(commonRing, 1).First());
    const std::string longQuest = Format(Localize::Get("MissionPlayDungeonGroup"), 3);
    game.Open<DontGiveUpPopup>(PlaySession::CurrentUser(), PlaySession::CurrentHero(),
                               PlayedWorld()->WorldName() + "\n" + FallToARage(),
                               Format(Localize::Get("DefeatAdviceTask"), longQuest));
  });
  gallery.Add("OfflineRewardPopup", [](Driver& game) { game.Open<OfflineRewardPopup>(5240, 1284000, 7, 312); });
  gallery.Add("OfflineRewardPopup-NoChests", [](Driver& game) { game.Open<OfflineRewardPopup>(80, 640, 0, 1440); });
}
