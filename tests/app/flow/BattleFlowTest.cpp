/*
 * Plays whole battles in a running game and checks what the player sees, keeps and loses when
 * fights, scenes and modes end. A test starts a game from one of the states in Starts, steers it
 * by taps or by direct calls to BattleFlow and the battle, and lets game time pass with Wait,
 * WaitUntil or DismissUntil before it asserts. Config is changed after the game has begun, or
 * inside its start function. A move may replace BattleManager and BattleFlow, so tests keep a
 * Handle to the old one and take its turning empty as the sign that its scene is gone. The helpers
 * at the top bring a hero's fall, a boss, a boss rush or a countable chest.
 */
#include "BattleGame.h"
#include "app/flow/BattleFlow.h"
#include "app/flow/ending/GameOver.h"
#include "app/flow/ending/SceneMoves.h"
#include "app/flow/ending/StageClear.h"
#include "app/title/ScTitlePresenter.h"
#include "base/device/FlashMemory.h"
#include "base/device/OptionSaveData.h"
#include "base/device/PerformanceController.h"
#include "base/screen/TutorialBox.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/status/CharacterStatus.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missions/MissionHandler.h"
#include "battle/missions/MissionManager.h"
#include "battle/root/BattleField.h"
#include "battle/root/BattleTimeScaleController.h"
#include "battle/rules/BattleBreakSaveData.h"
#include "battle/rules/BattleClock.h"
#include "battle/stage/drops/FieldDropManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "domain/TestRows.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/league/DataPvpBattle.h"
#include "domain/data/league/LeagueRecords.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/raid/DataRaidRoom.h"
#include "domain/data/timer/DataContentsControl.h"
#include "domain/data/world/DataDungeonBattle.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/growth/AscendUseCase.h"
#include "domain/rules/growth/Ascension.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/rules/growth/OpenAscension.h"
#include "domain/session/PlaySession.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/league/UserPvpUseCase.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "domain/userdata/treasure/UserTreasureRepository.h"
#include "engine/core/Waits.h"
#include "engine/data/Content.h"
#include "engine/data/Files.h"
#include "engine/data/JsonValue.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Interface.h"
#include "engine/ui/input/Pointer.h"
#include "framework/assets/IAssetLoader.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/save/SaveDataManager.h"
#include "master/PopupExtension.h"
#include "master/config/ContentsControlMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/AttackEnums.h"
#include "master/define/E_Contents.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/define/StageEnums.h"
#include "master/mission/MissionMaster.h"
#include "master/mode/DungeonBattleMaster.h"
#include "master/stage/EnemyMaster.h"
#include "master/stage/StageBattleMaster.h"
#include "master/stage/StageWaveMaster.h"
#include "master/stage/WorldMaster.h"
#include "ui/ability/AbilityOffers.h"
#include "ui/kit/effects/SlideToUnlockRx.h"
#include "ui/main/IScreenMoves.h"
#include "ui/main/PanelManager.h"
#include "ui/main/controls/BattlePauseView.h"
#include "ui/main/controls/ScreenSaverView.h"
#include "ui/main/hud/QuestMissionView.h"
#include "ui/main/side/SideNotificationView.h"
#include "ui/main/stage/StageProgressInfoView.h"
#include "ui/main/stage/WorldDifficultySelectPopup.h"
#include "ui/mission/MissionPopup.h"
#include "ui/reward/EarnedRewards.h"
#include "ui/reward/RewardPanel.h"
#include "ui/reward/result/DontGiveUpPopup.h"
#include "ui/reward/result/GameResultPanel.h"
#include "ui/reward/result/ModeResultPanels.h"

namespace {

// Takes ten times the full health in one go, so no healing in between can save the hero. No dealer
// is given; where the text must name an attacker, LetTheHeroBeStruckDown is used instead.
void LetTheHeroFall(BattleGame& game) {
  game.Wait(2);
  game.Hero()->Status()->Damaged(game.Hero()->Status()->MaxHp() * 10);
}

// The names are looked for as parts of the text. An empty set gives false, so a test that has met
// no enemy fails instead of passing by accident.
bool NamesOneOf(const std::set<std::string>& enemies, const std::string& reason) {
  return std::ranges::any_of(enemies, [&](auto& name) { return reason.contains(name); });
}

/// By the next blow that lands. Answers the names of those who may have dealt it.
std::set<std::string> LetTheHeroBeStruckDown(BattleGame& game) {
  // Grows at every poll, because new enemies may join the field before the blow lands. It
  // therefore holds suspects, not the culprit, and callers can check no more than that one of them
  // is named.
  std::set<std::string> enemies;
  game.WaitUntil(
      [&] {
        auto& status = *game.Hero()->Status();
        // Leaves exactly one point: of 500 it takes 499, and at 1 it takes nothing. The last point
        // has to fall to an enemy's own blow, so that the defeat has a dealer. It is repeated
        // because the hero may recover between two polls.
        if (status.Hp() > 1) status.Damaged(status.Hp() - 1);
        // Comes before the question whether the hero is dead, so the enemies of the poll that ends
        // the wait are noted too.
        for (auto& enemy : game.Battle().EnemyManager()->FieldEemies()) enemies.insert(enemy->Data()->Name());
        return game.Hero()->IsDie();
      },
      60, "a blow");
  return enemies;
}

/// Fells who comes before it.
Handle<GoCharacterEnemy> WaitForBoss(BattleGame& game) {
  // Stays empty until a boss is on the field, which is why the wait tests the handle before it
  // asks the boss anything.
  Handle<GoCharacterEnemy> boss;
  game.WaitUntil(
      [&] {
        // Walks a copy, since felling an enemy may change the field's own list during the loop.
        for (auto& enemy : game.Battle().EnemyManager()->FieldEemies().Copy()) {
          // The cast relies on whoever stands on the field being a GoCharacterEnemy; the result is
          // used at once.
          Handle<GoCharacterEnemy> monster = dynamic_cast<GoCharacterEnemy*>(enemy.get());
          // The cast to void gives both branches of the conditional the same type, as Fell returns
          // nothing.
          monster->IsBoss() ? void(boss = monster) : game.Fell(*enemy);
        }
        // Being on the field isn't enough: the wait goes on until the boss has begun to act, so
        // callers get one that can strike.
        return boss && boss->IsStartAI();
      },
      60, "the boss");
  return boss;
}

// Calls the boss's stage and clears the way there. The boss that comes back is alive and already
// acting.
Handle<GoCharacterEnemy> MeetBoss(BattleGame& game) {
  game.GoToBoss();
  return WaitForBoss(game);
}

// The word also names the wait, so a timeout tells which window failed to come.
void WinUntilAWindowSays(BattleGame& game, const std::string& word) {
  game.WaitUntil(
      [&] {
        // Done again at each poll, as a stage may send further enemies, or its boss, after the
        // first have fallen.
        for (auto& enemy : game.Battle().EnemyManager()->FieldEemies().Copy()) game.Fell(*enemy);
        // A window has to be open as well; the same word elsewhere on the screen doesn't count.
        return App::Popup()->IsPopup() && game.Shows(word);
      },
      60, word);
}

/// As after an ascension from this stage.
/// Gives the stage where it begins.
int32_t BeginRush(BattleGame& game, int32_t world, int32_t stage, bool isGivenUp = false) {
  // Fixes the length of a rush, so that tests can end one with SetPlayTime(600).
  SetConfig("AscendBossTime", 600);
  // The stage has to be set before the move, as the stage returned at the end is read from the
  // same user data.
  game.User().UpdateLastStage(AscendUseCase::GetAscendStageData(world, stage), 0);
  OpenAscension::Begin(0, isGivenUp);
  // The running field is reserved and then released to the end before the move to the rush begins;
  // each step is awaited in turn.
  game.Battle().Field().ReserveSceneMove();
  game.Await(game.Battle().Field().ReleaseForSceneMove());
  game.Await(IScreenMoves::Current().MoveToSceneForBossRush());
  // Turns world and index into one running number over ten stages a world: 9-4 is 84 and 10-10 is
  // 100. CurrentStage counts in the same way, so the two can be compared.
  return DataWorld::GetStageCount(game.User().LastWorld(), game.User().LastStageIndex());
}

// Any stage above the first one counts as a jump, however many stages it skips.
void RushUntilAJump(BattleGame& game, int32_t world, int32_t stage) {
  const int32_t first = BeginRush(game, world, stage);
  game.WaitUntil([&] { return game.IsOn([&](auto& each) { return each.CurrentStage() > first; }); }, 120, "a jump");
}

constexpr int32_t ChestToken = 7;  // which nothing else gives here

// Adds the tokens already in the bag to the chests that still hold one. Opening a chest moves its
// token from the second count to the first and leaves the sum alone, so tests needn't care whether
// it has been opened.
int64_t OwnedTokens() {
  return New<UserItemUseCase>()->GetModel(ChestToken)->Count() +
         App::Repository()->Treasure()->GetAll().Where([](auto& chest) { return chest->ItemId == ChestToken; }).Count();
}

void DropToken(BattleGame& game) {
  auto find = New<UserTreasureEntity>();
  // A value of 1 makes a closed chest, counted as one entry, weigh the same in OwnedTokens as the
  // token it yields.
  find->ItemType = int32_t(E_ItemType::Item), find->ItemId = ChestToken, find->ItemValue = 1;
  // Nobody awaits the drop, so the chest may still be on its way when the caller goes on. Tests
  // that end a battle around it build on that.
  game.Battle().FieldDrop()->DropTreasureAsync(game.Hero()->Position(), find).Forget();
}

/// Answers once the rewards of a victory show.
class LateLoader : public IAssetLoader {
public:
  // Keeps the real loader alive and passes requests on to it after the delay.
  explicit LateLoader(Ref<IAssetLoader> loader) : _loader(std::move(loader)) {}
  // The path is taken by value because the coroutine still needs it after it has been suspended.
  // Whatever is asked for here waits for GameClearPanel, so the panel's own assets mustn't go
  // through this loader, or each would wait for the other.
  Task<Ref<Object>> FindAsync(std::string path, const AssetKind* kind) override {
    co_await Until(BattleGame::IsUp<GameClearPanel>);
    co_return co_await _loader->FindAsync(path, kind);
  }

private:
  Ref<IAssetLoader> _loader;
};
}  // namespace

// Follows a first session from the story through the tutorial to the first victory, with a restart
// in the middle of the story.
TEST(BattleFlow, ANewcomerHearsTheStoryLearnsToSteerAndBeatsTheFirstBoss) {
  BattleGame game(Starts::NewBattle);
  EXPECT_TRUE(game.Ui().Panel()->IsStoryShow());
  game.CloseAndRestart();  // before it has been read
  game.WaitUntil([&] { return game.Ui().Panel()->IsStoryShow(); }, 10, "the story once more");
  // The battle must not have begun behind the story.
  EXPECT_EQ(game.Battle().Phase(), BattlePhase::Preparing);
  Starts::SkipStory(game);
  game.Wait(30);
  EXPECT_TRUE(game.Shows(Localize::Get(E_Localize::Tutorial_Move)));
  EXPECT_FALSE(game.Shows("boss"));
  EXPECT_GT(game.User().Coin(), 0);

  game.Await(IBattleProgress::Current().ReloadHeroAsync(PlaySession::CurrentHero(), {}));  // as a loadout does
  game.PassTutorial();
  EXPECT_EQ(game.User().TutorialStep(), 20);
  game.GoToBoss();

  // The warning has to be up before the boss falls; otherwise the check that it is gone would
  // prove nothing.
  game.WaitUntil([&] { return game.Shows(Localize::Get(E_Localize::Tutorial_BossAttack)); }, 60, "the boss's warning");
  for (auto& enemy : game.Battle().EnemyManager()->FieldEemies().Copy()) {
    game.Fell(*enemy);
  }
  EXPECT_FALSE(game.Ui().SystemTextSub()->IsShow());  // the warning would stand over the fallen boss

  game.WaitUntil(game.IsUp<GameClearPanel>, 180, "the victory");
  game.DismissUntilIdle();
  // One victory moves the idle stage on from index 1 to 2, while the record counts the stages won,
  // which is 1.
  EXPECT_EQ(game.Battle().DataWorld()->StageIndex(), 2);
  EXPECT_EQ(game.User().BestRecordStageTotal(), 1);
}

TEST(BattleFlow, TheWayToTheBossThatIsDoneStaysDone) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.User().UpdateLastStage(1, 1);
  game.CloseAndRestart();
  // Asks for the view anew at each call, because the restart replaces the one from before.
  const auto progress = [&] { return game.Ui().StageProgress()->CurrentProgress(); };
  // Above 0.3 a loss of progress would be plain to see, and below 1 there is still some way left
  // to go.
  game.WaitUntil([&] { return progress() > 0.3f && progress() < 1; }, 60, "some kills");
  const float before = progress();
  game.CloseAndRestart();
  game.Wait(1);
  // Not an exact match: kills in the second after the restart may already have added to it.
  EXPECT_GE(progress(), before);
}

// Runs once with a hero who is struck down and once with a clock that runs out, as the two give
// different reasons but the same way back.
TEST(BattleFlow, ALostBossLeadsBackWithAdviceAndEndsTheAutomaticBattle) {
  for (bool isTimeUp : {false, true}) {
    BattleGame game(Starts::NewBattle);
    game.PassTutorial();
    App::FlashMemory()->SetAutoBattle(true);
    // In the round with a blow, experience is added in steps of 5 until a choice of ability waits,
    // so the hint about waiting picks has something to show.
    auto hero = PlaySession::CurrentHero();
    while (!isTimeUp && AbilityOffers::PendingCount(hero) == 0) hero->AddExp(5);
    game.GoToBoss();
    // Read before the defeat, since afterwards the battle is on the idle stage and would give
    // another name.
    const std::string stage = game.Battle().DataWorld()->WorldName();
    std::set<std::string> attackers;
    if (isTimeUp) {
      // Far beyond the stage's limit, so the next check of the clock ends the fight.
      game.Battle().SetPlayTime(10'000);
      game.WaitUntil([&] { return game.Shows(Localize::Get("BattleTimeUp")); }, 5, "the reason");
    } else {
      attackers = LetTheHeroBeStruckDown(game);
    }
    game.WaitUntil([&] { return game.Shows("defeat/tip"); }, 20, "the defeat");
    EXPECT_EQ(game.Shows("waitingPicks"), AbilityOffers::PendingCount(hero) > 0);
    // Read while the panel stands, because it closes by itself and the advice is compared with
    // this text later.
    const std::string reason = game.TextOf("reason");
    EXPECT_TRUE(isTimeUp ? reason.starts_with(Localize::Get("BattleTimeUp")) : NamesOneOf(attackers, reason)) << reason;
    game.WaitUntil(game.IsUp<DontGiveUpPopup>, 30, "the advice");  // the panel closes by itself
    game.Wait(1);
    // The advice puts the stage's name on a line before the very reason that the panel gave.
    EXPECT_EQ(game.TextOf("reason"), stage + "\n" + reason);
    const int32_t picks = AbilityOffers::PendingCount(hero);
    // The line about picks must be there when some are waiting and absent when none are, so the
    // comparison covers both.
    EXPECT_EQ(game.Shows(Format(Localize::Get("DefeatAdvicePicks"), picks)), picks > 0);
    // A quest that is done leads to the advice to claim it, an open one to the advice that
    // describes its task.
    auto& quest = *game.Battle().Mission()->CurrentQuest()->Model();
    EXPECT_EQ(game.TextOf("advice"), quest.IsComplete()
                                         ? Localize::Get("DefeatAdviceQuest")
                                         : Format(Localize::Get("DefeatAdviceTask"), quest.Data()->Desc()));
    EXPECT_TRUE(game.IsOn(&DataWorld::IsParkingStage));
    // A lost boss doesn't move the road on: the index is still 1, where a victory would make it 2.
    EXPECT_EQ(game.Battle().DataWorld()->StageIndex(), 1);
    EXPECT_FALSE(App::FlashMemory()->AutoBattle);
    // With no saved break left, the next start has no lost fight to resume.
    EXPECT_FALSE(BattleBreakSaveData::IsExist());
  }
}

TEST(BattleFlow, TheQuestsCardMakesWayForAFight) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  // The card hangs below a group that fades. Exactly 1 means fully shown, so a fade that is still
  // running counts as not drawn.
  const auto isDrawn = [&] { return game.Ui().QuestView()->GetNode().Parent()->Get<CanvasGroup>()->Alpha() == 1; };
  EXPECT_TRUE(isDrawn());
  MeetBoss(game);
  const auto quest = game.Battle().Mission()->CurrentQuest()->Model();
  // Completes the quest by hand, so there is a reward that a stray tap on the card could claim.
  quest->Set(quest->Data()->TargetValue());
  game.Wait(0.5);
  EXPECT_FALSE(isDrawn());
  EXPECT_ANY_THROW(game.Tap(game.Ui().QuestView()->GetNode().Name()));  // nobody claims by a tap that meant the ground

  // The hero mustn't fall, as the test needs the fight to end in a victory.
  game.Hero()->Status()->SetNoDieMode();
  game.WaitUntil([] { return BattleGame::Battle().Phase() == BattlePhase::Ending; }, 180, "the end");
  // Holds on to this battle's group, so that the wait looks at the card of the fight that is
  // ending and not at a later one.
  const auto& way = *game.Ui().QuestView()->GetNode().Parent()->Get<CanvasGroup>();
  // Ends on whichever comes first. Had the card come up before the panel, the alpha would be above
  // 0 and the next check would fail.
  game.WaitUntil([&] { return BattleGame::IsUp<GameClearPanel>() || way.Alpha() > 0; }, 20, "the victory");
  EXPECT_EQ(way.Alpha(), 0) << "it has come up under a finger that still fights";
  game.DismissUntilIdle();
  game.WaitUntil(isDrawn, 5, "the card");
}

// The boss is met before the hero falls, so the other enemies are out of the way and the last line
// of the reason depends on its rage.
TEST(BattleFlow, WhoFallsToABossIsToldToDodgeOrWhereItRagedToDealMoreDamage) {
  for (auto [isRaging, advice] : {std::pair{false, "GameOverMarks"}, {true, "GameOverRage"}}) {
    BattleGame game(Starts::NewBattle);
    game.PassTutorial();
    auto boss = MeetBoss(game);
    // Set right before the fall, so the boss still rages when the reason is put together.
    if (isRaging) boss->SetRaging();
    LetTheHeroBeStruckDown(game);
    game.WaitUntil([&] { return game.Shows("defeat/tip"); }, 20, "the defeat");
    EXPECT_TRUE(game.TextOf("reason").ends_with("\n" + Localize::Get(advice))) << game.TextOf("reason");
  }
}

// Sets up the damage blow by blow, so that each line of the defeat's text can be foretold.
TEST(BattleFlow, ADefeatTellsHowNearTheBossWasToItsEndAndWhoHasHurtMost) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  auto boss = MeetBoss(game);
  // The boss must not strike on its own, or the shares of damage dealt below would no longer be
  // right.
  boss->StopLogic();
  // An eighth is 12.5 percent, which the text shows as 13.
  boss->Status()->SetHp(boss->Status()->MaxHp() / 8);
  auto strike = [&](const Ref<DataCharacter>& dealer, double share) {
    // A share of the hero's full health: 0.7 of 1000 makes an attack of 700.
    const auto attack = ToInt64(share * double(game.Hero()->Status()->MaxHp()));
    auto blow = New<DamageParameter>(E_DamageType::Missile, attack, nullptr);
    blow->Dealer = dealer;
    game.Hero()->DamageByManual(blow);
  };
  const auto wasp = New<DataCharacterEnemy>(EnemyMaster::Get("Wasp"), 1);
  // The wasp takes 0.7 of the health. The boss then strikes with five times the whole, but no more
  // than 0.3 is left to take. The wasp is therefore the one who has hurt most, although the boss
  // dealt the last blow with a far higher attack.
  strike(wasp, 0.7);
  strike(boss->Data(), 5);
  game.WaitUntil([&] { return game.Shows("defeat/tip"); }, 20, "the defeat");
  // Expects three lines in this order: the boss with its rest of health, the attacker, and the
  // advice.
  EXPECT_EQ(game.TextOf("reason"), Format(Localize::Get("GameOverBossFormat"), boss->Data()->Name(), 13) + "\n" +
                                       Format(Localize::Get("GameOverAttackerFormat"), wasp->Name()) + "\n" +
                                       Localize::Get("GameOverGuards"));
}

// Both names must appear, the boss of the stage and the reaper that dealt the blow, but the advice
// at the end is the one for reapers.
TEST(BattleFlow, NobodyIsToldToStrikeTheReaper) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  const auto boss = MeetBoss(game);
  const auto reaper = New<DataCharacterEnemy>(EnemyMaster::Get("DeathReaper"), 1);
  // Marked before it is created on the field, so the enemy that appears is a reaper from the
  // start.
  reaper->SetReaper();
  game.Await(game.Battle().EnemyManager()->CreateEnemy(reaper, boss->Position()));
  auto blow = New<DamageParameter>(E_DamageType::Missile, 10 * game.Hero()->Status()->MaxHp(), nullptr);
  blow->Dealer = reaper;
  game.Hero()->DamageByManual(blow);
  game.WaitUntil([&] { return game.Shows("defeat/tip"); }, 20, "the defeat");
  const std::string reason = game.TextOf("reason");
  EXPECT_TRUE(reason.contains(boss->Data()->Name()) && reason.contains(reaper->Name())) << reason;
  EXPECT_TRUE(reason.ends_with("\n" + Localize::Get("GameOverReaper"))) << reason;
}

// A trap has no dealer, so no line names an attacker; the boss's state still decides the advice.
TEST(BattleFlow, WhoFallsToATrapReadsOnlyOfTheBossesRage) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  MeetBoss(game)->SetRaging();
  auto hero = game.Hero();
  // The blow needs a node as its source, and the battle's own stands in for the trap.
  Handle<Node> trap = &game.Battle().Mono()->GetNode();
  hero->DamageByManual(New<DamageParameter>(E_DamageType::GroundTrap, 10 * hero->Status()->MaxHp(), trap));
  game.WaitUntil([&] { return game.Shows("defeat/tip"); }, 20, "the defeat");
  const std::string reason = game.TextOf("reason");
  // Cuts off the first line and wants the rest to be the advice alone, so a line about an attacker
  // in between would fail. Without a line break, find gives npos, npos + 1 wraps to 0 and the
  // whole text is compared.
  EXPECT_EQ(reason.substr(reason.find('\n') + 1), Localize::Get("GameOverRage"));
}

TEST(BattleFlow, AStoryThatIsDueAfterADefeatIsOverBeforeTheAdviceLeadsAnywhere) {
  // Both ways back to the idle stage are tried, with the config for staying in one scene off and
  // on.
  for (int32_t isSameScene : {0, 1}) {
    SCOPED_TRACE(isSameScene);
    BattleGame game(Starts::FirstWorldBattle);
    SetConfig("MoveSameScene", isSameScene);
    Starts::SkipStory(game);
    game.GoToBoss();
    List<int32_t> told = game.User().StoryStamp();
    told.Remove(game.Battle().Contents()->GetContentsControl(E_Contents::Dungeon)->Master()->StoryStamp);
    LetTheHeroFall(game);
    // Waits for the idle stage with the story on top of it, the moment when the advice could
    // wrongly push in.
    game.DismissUntil([&] { return game.IsOn(&DataWorld::IsParkingStage) && game.Ui().Panel()->IsStoryShow(); });
    game.Wait(1);
    // One second later there is still no window: the advice is held back until the story has been
    // read.
    EXPECT_FALSE(App::Popup()->IsPopup());

    Starts::SkipStory(game);
    game.WaitUntil(game.IsUp<DontGiveUpPopup>, 5, "the advice");
    game.Tap(Localize::Get(E_Localize::GiveUpEquipUpgrade));
    game.Wait(1);
    // The button leads to the hero's page, where a tutorial box waits and no second story gets in
    // its way.
    EXPECT_TRUE(game.Ui().Tabs().IsShow(E_CommonMenu::Character));
    EXPECT_TRUE(game.Find("sheet")->GetBelow<TutorialBox>()) << "which points at the gear";
    EXPECT_FALSE(game.Ui().Panel()->IsStoryShow());
  }
}

// Checks the order of two windows after a rush: first the choice of difficulty, then the advice.
TEST(BattleFlow, AfterARushThatWasGivenUpTheAdviceWaitsForWhatTheAscensionHasToSay) {
  BattleGame game(Starts::LateBattle);
  game.DismissUntilIdle();
  BeginRush(game, 3, 5);
  game.WaitUntil([&] { return game.IsOn(&DataWorld::IsBossStage); }, 20, "the rush");
  IScreenMoves::Current().GiveUpAsync().Forget();
  game.DismissUntil(game.IsUp<WorldDifficultySelectPopup>);
  EXPECT_FALSE(game.IsUp<DontGiveUpPopup>());
  game.Tap("hard");
  // The question for confirmation is answered if it comes, and the test goes on without it
  // otherwise.
  if (game.Shows("yes")) game.Tap("yes");
  game.DismissUntil(game.IsUp<DontGiveUpPopup>);
}

TEST(BattleFlow, TheAutomaticBattleIsSwitchedInTheMiddleOfAFightWhichNoWindowCovers) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  App::FlashMemory()->SetAutoBattle(true);
  game.GoToBoss();
  // The battle starts with the automatic on, so the first tap must turn it off and the second on
  // again.
  for (bool isOn : {false, true}) {
    game.Tap("autoBattle");
    EXPECT_EQ(App::FlashMemory()->AutoBattle, isOn);
    EXPECT_FALSE(App::Popup()->IsPopup());
  }
}

TEST(BattleFlow, TheTutorialGoesOnWhereAnotherBattleHasInterruptedIt) {
  BattleGame game(Starts::NewBattle);
  Starts::SkipStory(game);
  const std::string move = Localize::Get(E_Localize::Tutorial_Move), dash = Localize::Get(E_Localize::Tutorial_Dash);
  ASSERT_TRUE(game.Shows(move));
  // Taps to the left and right of the screen's middle in turn, 80 away, once a second and at most
  // 20 times, until the next step of the tutorial shows.
  for (int attempt = 0; attempt < 20 && !game.Shows(dash); ++attempt) {  // a touch on a monster isn't a step
    Pointer::Tap(Vec2(Interface::ScreenSize()) * 0.5f + Vec2(attempt % 2 ? 80 : -80, 0));
    game.Wait(1);
  }
  // Takes the first special world that isn't the idle stage's, to leave the tutorial between two
  // of its steps.
  const auto undying = WorldMaster::By<&WorldMaster::WorldType>("NoDieBoss").First();
  IScreenMoves::Current().MoveToSceneForSpecialWorld(undying->World).Forget();
  game.WaitUntil([&] { return game.IsOn([](auto& world) { return !world.IsParkingStage(); }); }, 20,
                 "the other battle");
  IScreenMoves::Current().GiveUpAsync().Forget();
  game.WaitUntil([&] { return game.IsOn(&DataWorld::IsParkingStage); }, 20, "the idle stage");
  game.Wait(1);
  // Back on the idle stage the tutorial stands at the dash, the step it had reached, and doesn't
  // begin again with moving.
  EXPECT_FALSE(game.Shows(move));
  EXPECT_TRUE(game.Shows(dash));
}

// Lets the hero die while the player is giving up, so that two ends of the same battle meet. One
// way back must still lead to the idle stage.
TEST(BattleFlow, AFallWhileTheHeroGivesUpKeepsNobodyFromTheIdleStage) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.GoToBoss();
  const Handle<BattleManager> battle = BattleManager::Instance();
  // Strikes from within the event of the end itself, the point at which both ends overlap.
  battle->OnGameOver().Subscribe(battle.get(), [&] { game.Hero()->Status()->Damaged(game.Hero()->Status()->MaxHp()); });
  game.Tap("pause");
  game.Tap("giveUp");
  game.TapAndGo("yes");
  // Between two scenes there may be no battle at all, so an instance has to exist and also differ
  // from the old one.
  game.WaitUntil([&] { return BattleManager::Instance() && BattleManager::Instance() != battle; }, 20,
                 "the next scene");
  Starts::WaitForBattle(game);
  EXPECT_TRUE(game.Shows("autoBattle"));
  EXPECT_TRUE(game.Battle().DataWorld()->IsParkingStage());
  // The fight that was given up must not be offered again at the next start.
  EXPECT_FALSE(BattleBreakSaveData::IsExist());
}

TEST(BattleFlow, AChestOnItsWayToTheHeroIsKeptUnlessTheFightIsGivenUp) {
  BattleGame game(Starts::LateBattle);
  game.DismissUntilIdle();
  // One way for a battle to end: whether it needs a boss's stage, how many dropped tokens survive
  // it and the call that brings it about.
  struct End {
    const char* Name;
    bool IsOfBossStage;
    int32_t Kept;
    std::function<void()> Come;
  };
  // In three of the four ends the chest in flight still counts for one token; giving up is the one
  // that forfeits it.
  const End ends[] = {
      {"the boss is called", false, 1,
       [] { BattleFlow::Current()->Scenes().MoveToSceneForBossStage(0, false).Forget(); }},
      {"the hero falls", true, 1, [&] { game.Hero()->Status()->Damaged(game.Hero()->Status()->MaxHp() * 10); }},
      {"the time is up", true, 1, [&] { game.Battle().SetPlayTime(600); }},
      {"the player gives up", true, 0, [] { BattleFlow::Current()->Over().GiveUpAsync().Forget(); }}};
  for (auto& [name, isOfBossStage, kept, come] : ends) {
    SCOPED_TRACE(name);
    // The first end leads onto a boss's stage by itself, so the second finds the hero there
    // already. After a lost boss the game is back on the idle stage and the boss has to be called
    // again.
    if (isOfBossStage && game.Battle().DataWorld()->IsParkingStage()) game.GoToBoss();
    game.Wait(1);
    const int64_t before = OwnedTokens();
    DropToken(game);
    // Long enough for the drop to begin, short enough that the chest should still be flying when
    // the end comes.
    game.Wait(0.1);
    // Turns empty when the scene is replaced, which the wait below needs to tell the next battle
    // from this one.
    const Handle<BattleFlow> flow = BattleFlow::Current();
    come();
    // Any stage will do, since the ends lead to different ones; what matters is that the old flow
    // is gone and a new battle runs.
    game.DismissUntil([&] { return !flow && game.IsOn([](auto&) { return true; }); });
    EXPECT_EQ(OwnedTokens(), before + kept);
  }
}

TEST(BattleFlow, CoinsThatFlyToTheHeroCountWhereTheBossIsCalled) {
  BattleGame game(Starts::LateBattle);
  game.DismissUntilIdle();
  constexpr int32_t flying = 300;  // more than fall meanwhile
  // The worth of a coin is read before the move, as the boss's stage may set another.
  const int64_t before = game.User().Coin(), worth = game.Battle().DataWorld()->BaseCoin();
  for (int32_t i = 0; i < flying; ++i) game.Battle().FieldDrop()->DropCoin(game.Hero()->Position());
  const Handle<BattleFlow> flow = BattleFlow::Current();
  flow->Scenes().MoveToSceneForBossStage(0, false).Forget();
  game.WaitUntil([&] { return !flow && game.IsOn([](auto&) { return true; }); }, 20, "the boss");
  // At least the flying coins must have been added: 300 coins worth 50 each make 15000. Others
  // that fall meanwhile may raise the sum further.
  EXPECT_GE(game.User().Coin(), before + flying * worth);
}

// Delays the chest's picture until the rewards are on show, and checks that the chest is neither
// lost nor paid twice.
TEST(BattleFlow, AChestWhoseIconComesAfterTheVictoryIsWonOnce) {
  BattleGame game(Starts::LateBattle);
  game.DismissUntilIdle();
  game.GoToBoss();
  const int64_t before = OwnedTokens();
  const Ref<IAssetLoader> loader = App::Loader();
  // The slow loader is in place for the drop alone. The panel and the rest of the game go on with
  // the real one, otherwise the victory that it waits for might never show.
  App::Services().Loader = New<LateLoader>(loader);
  DropToken(game);
  App::Services().Loader = loader;
  // Starts the victory directly, without a fight, so the time between drop and panel stays short.
  BattleFlow::Current()->Clear().BattleClearProcess().Forget();
  game.DismissUntil(BattleGame::IsUp<GameClearPanel>);
  // Gives the late picture time to arrive and the chest time to be counted, so that a second
  // payment would show up too.
  game.Wait(5);
  game.DismissUntilIdle();
  EXPECT_EQ(OwnedTokens(), before + 1);
}

TEST(BattleFlow, AReviewIsThankedForOnceAndTheBattleGoesOn) {
  // Runs as the game's start, because the settings have to lie on disk and the review's stage has
  // to be set before the battle comes up.
  BattleGame game([](Driver& driver) {
    // Starts from the settings the game ships with and replaces just the two pages, so the rest
    // keeps its real values.
    JsonValue settings = JsonValue::Read(*Content::Read("Service/Settings.json"));
    for (auto* page : {"app_url_and_live", "app_url_ios_live"})
      settings.Ensure("single").Ensure(page) = JsonValue("http://127.0.0.1/");
    ASSERT_TRUE(Files::Write(Files::HomeFolder() + "/server/settings.json", settings.Write()));
    Starts::LateGame(driver);
    SetConfig("AppReviewStage", 1);
    Starts::WaitForBattle(driver);
  });
  Starts::SkipStory(game);
  const int32_t gems = game.User().Gem();
  game.Tap("more");
  // Two quick taps must pay the 100 gems once; a reward for each would give 200.
  game.DoubleTap("review/button");
  game.DismissUntil([&] { return game.Shows("no"); }, 20);
  game.Tap("no");
  // The clock is compared after the window has closed, to see that the battle no longer stands
  // still.
  const float time = game.Battle().PlayTime();
  game.Wait(2);
  EXPECT_GT(game.Battle().PlayTime(), time);
  EXPECT_EQ(game.User().Gem(), gems + 100);
  EXPECT_FALSE(game.Shows("review"));
  // After a restart both the gems and the missing button must be as before, so the thanks have
  // been saved.
  game.Restart();
  EXPECT_EQ(game.User().Gem(), gems + 100);
  EXPECT_FALSE(game.Shows("review"));
}

// A fall on the idle stage starts new waves in the same battle; no scene changes and the automatic
// battle stays on.
TEST(BattleFlow, AFallOnTheIdleStageCostsNothingAndTheAutomaticBattleGoesOn) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  const Handle<BattleManager> battle = BattleManager::Instance();
  App::FlashMemory()->SetAutoBattle(true);
  LetTheHeroFall(game);
  game.WaitUntil([&] { return battle->Phase() == BattlePhase::Ending; }, 10, "the fall");
  game.WaitUntil([&] { return game.Shows(Localize::Get("IdleFallTip")); }, 3, "the advice");
  // While the next waves are being prepared, each poll strikes the hero with a huge blow. The idle
  // stage must come back all the same, with the hero alive.
  const auto goesOnUnderBlows = [&] {
    if (game.IsOn(&DataWorld::IsParkingStage)) return true;
    // In the phase of the ending the hero is down already, so no blow is dealt then.
    if (battle->Phase() != BattlePhase::Ending)
      game.Hero()->DamageByManual(New<DamageParameter>(E_DamageType::Missile, 1'000'000'000, nullptr));
    return false;
  };
  game.WaitUntil(goesOnUnderBlows, 10, "the next waves");
  // The same instance shows that the waves were begun again without a new scene.
  EXPECT_EQ(BattleManager::Instance(), battle);
  EXPECT_FALSE(game.Hero()->IsDie());
  game.WaitUntil([&] { return game.IsOn(&DataWorld::IsBossStage); }, 180, "the boss, called without a touch");
}

TEST(BattleFlow, AHeroWhoFallsAtOnceInTheNextWavesRisesAgain) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  const Handle<BattleManager> battle = BattleManager::Instance();
  LetTheHeroFall(game);
  // The first fall comes from the helper above, the second from inside the loop in the very moment
  // the fight resumes. The second round then waits once more, so both falls must be followed by
  // new waves.
  for (int32_t fall = 1; fall <= 2; ++fall) {
    game.WaitUntil([&] { return battle->Phase() != BattlePhase::Fighting; }, 10, "the fall");
    game.WaitUntil([&] { return battle->Phase() == BattlePhase::Fighting; }, 20, "the next waves");
    EXPECT_FALSE(game.Hero()->IsDie());
    if (fall == 1) game.Hero()->Status()->Damaged(game.Hero()->Status()->MaxHp() * 10);
  }
}

TEST(BattleFlow, TheAutomaticBattleWaitsWhileThePlayerLooksAtWhatChestsHeld) {
  BattleGame game(Starts::LateBattle);
  // The boss must be ready beforehand, so that only the open window keeps the automatic battle
  // from calling it.
  game.DismissUntil([&] { return game.IsOn(&DataWorld::IsParkingStage) && game.Ui().StageProgress()->IsBossReady(); });
  SetConfig("TreasureDivideCount", 1);  // that one window shows
  // Adds a twin for each chest, so that there is more than one window's worth to open.
  for (auto& chest : App::Repository()->Treasure()->GetAll()) {
    const auto another = New<UserTreasureEntity>(*chest);
    // Adding yields the id under which the twin is stored; it has to be set before the chest goes
    // to the side of the screen.
    another->Uid = App::Repository()->Treasure()->Add(another);
    game.Ui().SideNotification()->AddTreasureAsync(another).Forget();
  }
  game.Tap("autoBattle");
  game.DismissUntil([] { return !App::Popup()->IsPopup(); });
  game.Tap("chest");
  game.WaitUntil([&] { return game.Ui().Panel()->IsShowRewardPanel(); }, 10, "what they held");
  // With the boss ready, fifteen seconds would be ample for the call; the window holds it back.
  game.Wait(15);
  EXPECT_TRUE(game.Ui().Panel()->IsShowRewardPanel());
  EXPECT_TRUE(game.IsOn(&DataWorld::IsParkingStage));

  // Who has looked away finds them still there, and the battle further on.
  game.WaitUntil([&] { return game.IsOn(&DataWorld::IsBossStage); }, 60, "the boss, called behind them");
  // Turns empty once this panel closes, which tells it apart from the next one that follows.
  const Handle<RewardPanel> first = PanelManager::AboveWindows()->GetBelow<RewardPanel>();
  ASSERT_TRUE(first);
  game.DismissUntil([&] { return !first; });
  game.Wait(0.5);
  EXPECT_TRUE(game.Ui().Panel()->IsShowRewardPanel()) << "what the others held";
  game.DismissUntil([&] { return !game.Ui().Panel()->IsShowRewardPanel(); });
  EXPECT_TRUE(game.IsOn(&DataWorld::IsBossStage));
}

TEST(BattleFlow, TheChestsOfElitesOnTheIdleStageWaitAtItsSideAlsoAfterARestart) {
  BattleGame game(Starts::LateBattle);
  // Raises the chance of an elite's chest, so that the test doesn't hang on luck.
  SetConfig("ReinforceEnemyTreasureProb", 1000);
  for (auto& wave : StageWaveMaster::GetList()) {
    // A wave that waits for a number of kills comes at once with 0.
    if (wave->ConditionType == "KillOver") wave->ConditionValue = 0;
  }
  // Looks for a stored chest of the kind that this stage's elites drop. The kind is read from the
  // stage at each call.
  auto waiting = [] {
    const int32_t kind = BattleGame::Battle().DataWorld()->Master()->ReinforceTreasureGroupKey;
    return bool(App::Repository()->Treasure()->GetAll().Find([&](auto& chest) { return chest->TreasureId == kind; }));
  };
  // Clears away stories and reward panels until the idle stage is free, then waits for its battle.
  // It is used at the start, after the restart and after each chest opened.
  auto comeIn = [&] {
    game.DismissUntil([&] {
      const auto& panels = game.Ui().Panel();
      return game.IsOn(&DataWorld::IsParkingStage) && !panels->IsStoryShow() && !panels->IsShowRewardPanel();
    });
    Starts::WaitForBattle(game);
  };
  comeIn();
  EXPECT_FALSE(waiting());
  // The test may take a while to meet an elite, and the hero mustn't fall meanwhile.
  game.Hero()->Status()->SetNoDieMode();
  game.WaitUntil(
      [&] {
        for (auto& enemy : game.Battle().EnemyManager()->Characters().Copy()) {
          // Elites alone are felled by the test. An entry may be empty or already dead, so both
          // are ruled out first.
          if (enemy && !enemy->IsDie() && As<DataCharacterEnemy>(enemy->Data())->IsReinforce()) game.Fell(*enemy);
        }
        return waiting();
      },
      60, "an elite's chest");
  game.CloseAndRestart();
  comeIn();
  EXPECT_TRUE(waiting());
  // Opens chest after chest until none waits at the side; each window is dismissed before the next
  // tap.
  while (game.Shows("chest")) {
    game.Tap("chest");
    game.Wait(1);
    comeIn();
  }
  EXPECT_FALSE(waiting());
}

// Follows the screen saver from the idle stage onto a boss's stage and expects the resting mode to
// last through the change and through a window.
TEST(BattleFlow, BehindTheScreenSaverEveryStageRunsAtRest) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.Tap("autoBattle");
  game.WaitUntil([] { return !App::Popup()->IsPopup(); }, 15, "the end of its explanation");
  game.Ui().ShowScreenSaver(0);
  game.WaitUntil([&] { return game.IsOn(&DataWorld::IsBossStage); }, 180, "the boss, called without a touch");
  EXPECT_FALSE(game.Battle().IsBattleScreenMode());
  EXPECT_EQ(PerformanceController::CurrentType(), PerformanceType::ScreenSaver);
  // When a window closes, the battle's screen mode would normally come back. Behind the screen
  // saver it must not, so this one opens and ends by itself there.
  PopupExtension::ShowOkText(App::Popup(), "Closes by itself", 42, 1).Forget();
  game.Wait(3);
  EXPECT_FALSE(game.Battle().IsBattleScreenMode());

  game.Ui().HideScreenSaver();
  // Once the screen saver goes, both the screen mode and the performance return to what a fight
  // needs.
  EXPECT_TRUE(game.Battle().IsBattleScreenMode());
  EXPECT_EQ(PerformanceController::CurrentType(), PerformanceType::Default);
}

TEST(BattleFlow, OnlyWhoOpensAWindowHearsThatTheAutomaticBattleWaits) {
  BattleGame game(Starts::NewBattle);
  // A short interval, so that a message held back for being too recent can't be mistaken for one
  // that was rightly left out.
  SetConfig("AutoBattlePauseMsgInterval", 1);
  game.PassTutorial();
  game.Tap("autoBattle");
  game.Wait(5);
  // Gives the message a second to appear before looking for it.
  auto tells = [&] {
    game.Wait(1);
    return game.Shows(Localize::Get(E_Localize::AutoBattlePauseByInput));
  };
  // A window that the game opens by itself brings no message; the missions below, opened by the
  // player's tap, do.
  PopupExtension::ShowOkText(App::Popup(), "By the game", 42, 1).Forget();
  EXPECT_FALSE(tells());
  // The first window must be gone, so that the second check rests on the tap alone.
  game.WaitUntil([] { return !App::Popup()->IsPopup(); }, 10, "its end");
  game.Tap("missions/button");
  EXPECT_TRUE(tells());
}

TEST(BattleFlow, AtABattlesEndNoWindowSaysThatTheAutomaticBattleWaits) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.Tap("autoBattle");
  game.WaitUntil([] { return !App::Popup()->IsPopup(); }, 15, "the end of its explanation");
  // Enters the last phase directly. There is nothing left to wait for at that point, so a window
  // opened now needs no message.
  game.Battle().Enter(BattlePhase::Ending);
  game.Tap("missions/button");
  game.Wait(1);
  EXPECT_FALSE(game.Shows(Localize::Get(E_Localize::AutoBattlePauseByInput)));
}

TEST(BattleFlow, TheScreenSaverTellsOfALostBossUntilThePlayerIsBack) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.Tap("autoBattle");
  game.Ui().ShowScreenSaver(0);
  game.WaitUntil([&] { return game.IsOn(&DataWorld::IsBossStage); }, 180, "the boss, called without a touch");
  LetTheHeroFall(game);
  game.WaitUntil([&] { return game.IsOn(&DataWorld::IsParkingStage); }, 30, "the idle stage");
  game.Wait(5);
  // The text gives world 1 and stage 1, where the boss was lost, and still stands after five
  // seconds on the idle stage.
  EXPECT_TRUE(game.Shows(Localize::GetWithArgs(E_Localize::AutoBattleFailFormat, 1, 1)));
  game.Ui().HideScreenSaver();
  // Shown a second time after the player has been back, the screen saver must have forgotten the
  // defeat.
  game.Ui().ShowScreenSaver(0);
  game.Wait(1);
  EXPECT_FALSE(game.Shows(Localize::GetWithArgs(E_Localize::AutoBattleFailFormat, 1, 1)));
}

TEST(BattleFlow, WhereNobodyHasStruckTheHeroDownTheAdviceNamesTheStageAlone) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.GoToBoss();
  const std::string stage = game.Battle().DataWorld()->WorldName();
  // Neither a source nor a dealer is given, so there is nobody to name and the reason is the
  // stage's name without a second line.
  game.Hero()->DamageByManual(New<DamageParameter>(E_DamageType::Missile, 1'000'000, nullptr));
  game.DismissUntil(game.IsUp<DontGiveUpPopup>);
  game.Wait(1);
  EXPECT_EQ(game.TextOf("reason"), stage);
}

static void RestAfterTenSeconds() {
  SetConfig("ScreenSaverTime", 10);
  // Lets the screen saver come by time, whatever the option was before.
  OptionSaveData::Instance()->IsIgnoreSleep = false;
}

/// The player has put the device down, and the hero can't fall.
static void LeaveTheHeroToABoss(BattleGame& game) {
  game.PassTutorial();
  RestAfterTenSeconds();
  App::FlashMemory()->SetAutoBattle(true);
  game.GoToBoss();
  // Comes after the call, because the mode has to be on the hero who faces the boss.
  game.Hero()->Status()->SetNoDieMode();
}

TEST(BattleFlow, TheScreenSaverWaitsForTheEndOfAFight) {
  BattleGame game(Starts::NewBattle);
  LeaveTheHeroToABoss(game);
  // Five seconds beyond the time set for the screen saver; the fight alone keeps it away.
  game.Wait(15);
  ASSERT_TRUE(game.IsOn(&DataWorld::IsBossStage));
  EXPECT_FALSE(App::ScreenSaver()->IsShow());

  game.Ui().Pause()->ShowAsync().Forget();  // nothing is to be seen of it any more
  game.Wait(2);
  EXPECT_TRUE(App::ScreenSaver()->IsShow());
  game.Ui().HideScreenSaver();
  // The pause has to end before the enemies are felled, so that the fight can run to its victory.
  game.Ui().Pause()->HideAsync().Forget();
  game.Wait(1);
  for (auto& enemy : game.Battle().EnemyManager()->FieldEemies().Copy()) game.Fell(*enemy);
  game.WaitUntil([] { return App::ScreenSaver()->IsShow(); }, 60, "the screen saver");
  // The screen saver comes after the fight, when the battle is already back on the idle stage.
  EXPECT_TRUE(game.Battle().DataWorld()->IsParkingStage());
}

TEST(BattleFlow, WhoWakesTheScreenSaverAfterALostBossHearsWhatHasBeatenTheHero) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  App::FlashMemory()->SetAutoBattle(true);
  game.GoToBoss();
  const std::string stage = game.Battle().DataWorld()->WorldName();
  // The player is away before the hero falls, so the advice has nobody to speak to and is kept for
  // later.
  game.Ui().ShowScreenSaver(0);
  const std::set<std::string> attackers = LetTheHeroBeStruckDown(game);
  game.WaitUntil([&] { return game.IsOn(&DataWorld::IsParkingStage); }, 30, "the idle stage");
  game.Wait(5);
  // Even five seconds after the return to the idle stage the advice stays hidden behind the screen
  // saver.
  EXPECT_FALSE(game.IsUp<DontGiveUpPopup>());
  game.Ui().HideScreenSaver();
  game.WaitUntil(game.IsUp<DontGiveUpPopup>, 10, "the advice");
  game.Wait(1);
  const std::string reason = game.TextOf("reason");
  // The advice that comes late still knows the stage and who struck the hero, although that battle
  // is over.
  EXPECT_TRUE(reason.starts_with(stage + "\n") && NamesOneOf(attackers, reason)) << reason;
}

TEST(BattleFlow, ABossLostOnHardSaysAtOnceThatTheRoadIsNormalAgain) {
  for (int32_t isSameScene : {0, 1}) {
    SCOPED_TRACE(isSameScene);
    BattleGame game(Starts::LateBattle);
    SetConfig("MoveSameScene", isSameScene);
    game.DismissUntilIdle();
    game.User().SetDifficulty(1);
    game.GoToBoss();
    game.Battle().SetPlayTime(10'000);
    // Put together before any time passes, while the battle still has the name of the hard stage.
    // The three lines are the stage, the reason and the word that the difficulty is back to
    // normal.
    const std::string word = Format("{0}\n{1}\n{2}", game.Battle().DataWorld()->WorldName(),
                                    Localize::Get("BattleTimeUp"), Localize::Get(E_Localize::GameOverToDifficultyZero));
    // Stops at the word or at the advice, whichever is first. If the advice came without the word,
    // the next check fails instead of the wait running out.
    game.DismissUntil([&] { return game.Shows(word) || game.IsUp<DontGiveUpPopup>(); });
    EXPECT_TRUE(game.Shows(word));
  }
}

TEST(BattleFlow, TheWordAtTheEndOfTheRoadWaitsForWhoIsAwayWithoutHoldingThemUp) {
  BattleGame game(Starts::LateBattle);  // at 10-10
  game.GoToBoss();
  App::FlashMemory()->SetAutoBattle(true);
  const std::string word = Localize::Get(E_Localize::MaxStageWaitForNextUpdate);
  WinUntilAWindowSays(game, word);
  // The player leaves with the window still open; the battle must return to the idle stage without
  // an answer to it.
  game.Ui().ShowScreenSaver(0);
  game.WaitUntil([&] { return game.IsOn(&DataWorld::IsParkingStage); }, 60, "the idle stage");
  game.Ui().HideScreenSaver();
  game.Wait(1);
  // The word is there for the player's return and hasn't been lost behind the screen saver.
  EXPECT_TRUE(game.Shows(word));
}

// On hard the last stage has a text of its own, as there is no harder road to point to.
TEST(BattleFlow, NobodyIsSentToHardFromItsEnd) {
  BattleGame game(Starts::LateBattle);
  game.User().SetDifficulty(1);
  game.GoToBoss();
  WinUntilAWindowSays(game, Localize::Get("EndOfHardRoad"));
}

TEST(BattleFlow, TheScreenSaverTellsWhereAWindowHoldsTheBattle) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.Battle().TimeScale()->SetGlobalTimeScale("RandomAbility", 0);  // as the choice of an ability does
  game.Ui().ShowScreenSaver(0);
  game.Wait(1);
  // With the battle standing still, the usual line with world 1 and stage 1 must not be shown as
  // if it went on.
  EXPECT_FALSE(game.Shows(Localize::GetWithArgs(E_Localize::StageProgressFormat, 1, 1)));
}

TEST(BattleFlow, TheScreenSaverComesAlsoWhereARequestRunsAtItsTime) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  RestAfterTenSeconds();
  // The request counts as running for as long as this object lives; the optional lets the test end
  // it at a chosen moment.
  std::optional<Connecting> request(std::in_place);
  game.Wait(15);
  EXPECT_FALSE(App::ScreenSaver()->IsShow());
  request.reset();
  // Two seconds are enough after the request has ended: the ten seconds aren't counted from the
  // start again.
  game.Wait(2);
  EXPECT_TRUE(App::ScreenSaver()->IsShow());
}

TEST(BattleFlow, AFullBagEndsTheAutomaticBattleWithOneMessageAlsoBehindTheScreenSaver) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.Tap("autoBattle");
  // The tap brings up an explanation first, and the switch is not on until that is over.
  game.WaitUntil([] { return App::FlashMemory()->AutoBattle; }, 20, "the end of its tip");
  // A limit of -1 makes even an empty bag count as full.
  SetConfig("MaxEquipInventory", -1);
  game.Ui().ShowScreenSaver(0);
  game.WaitUntil([] { return !App::FlashMemory()->AutoBattle; }, 180, "the full bag");
  // Leaves time for further messages to pile up, so that the single tap below proves there was
  // just one.
  game.Wait(10);
  game.Ui().HideScreenSaver();
  game.Tap("ok");
  game.Wait(1);
  EXPECT_FALSE(App::Popup()->IsPopup());
}

TEST(BattleFlow, WhatOpensBehindTheScreenSaverIsAnnouncedWhenThePlayerIsBack) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  App::FlashMemory()->SetAutoBattle(true);
  game.Ui().ShowScreenSaver(0);
  // Notes what is open now. The ascension written next opens more, and the difference is the news
  // to be told.
  game.Battle().Contents()->StampForDiff();
  game.User().Saved().AscendCount = 1;
  game.Await(EarnedRewards::ShowUserLevelUp(1, 1));
  const Handle<BattleManager> before = BattleManager::Instance();
  BattleFlow::Current()->Scenes().MoveToSceneForNormalStage(false, E_StartPanel::None).Forget();
  // The news has to outlive a whole change of scene, so the old battle must be gone before the
  // checks.
  game.WaitUntil([&] { return !before && game.IsOn(&DataWorld::IsParkingStage); }, 20, "the next battle");
  game.Wait(1);
  EXPECT_FALSE(App::Popup()->IsPopup());
  // Sliding to unlock is the player's own way back, and it is what releases the news.
  Scenes::FindFirst<SlideToUnlockRx>()->Unlock();
  game.WaitUntil([] { return App::Popup()->IsPopup(); }, 5, "the news");
}

TEST(BattleFlow, WhatAFightOpensAfterThePlayerHasGoneIsAnnouncedWhenTheyAreBack) {
  BattleGame game(Starts::NewBattle);
  LeaveTheHeroToABoss(game);
  // Past the ten seconds after which the player counts as gone, though the fight still keeps the
  // screen saver away.
  game.Wait(12);
  game.Battle().Contents()->StampForDiff();
  game.User().Saved().AscendCount = 1;
  game.Battle().SetPlayTime(10'000);
  bool isToldToNobody = false;
  game.WaitUntil(
      [&] {
        // Remembers a window seen at any poll, so one that opened and closed again unseen by the
        // player is caught too.
        isToldToNobody = isToldToNobody || App::Popup()->IsPopup();
        return App::ScreenSaver()->IsShow() && game.IsOn(&DataWorld::IsParkingStage);
      },
      60, "the screen saver");
  game.Wait(2);
  EXPECT_FALSE(isToldToNobody || App::Popup()->IsPopup());
  Scenes::FindFirst<SlideToUnlockRx>()->Unlock();
  game.WaitUntil([] { return App::Popup()->IsPopup(); }, 5, "the news");
}

TEST(BattleFlow, OnTheWayToTheNextBattleTheTitleIsNotAhead) {
  BattleGame game(Starts::NewBattle);
  const Handle<BattleManager> before = BattleManager::Instance();
  BattleFlow::Current()->Scenes().MoveToSceneForNormalStage(false, E_StartPanel::None).Forget();
  // Kept true once it was seen, since the title might be announced for a moment during the change.
  bool isTitleAhead = false;
  game.WaitUntil(
      [&] {
        isTitleAhead = isTitleAhead || IScenes::Current().IsTitleAhead();
        return !before && BattleManager::IsExist();
      },
      20, "the next battle");
  EXPECT_FALSE(isTitleAhead);
  // The counterpart: on a real way to the title the same question must answer yes, so the check
  // above isn't empty.
  IScenes::Current().ToTitle();
  EXPECT_TRUE(IScenes::Current().IsTitleAhead());
}

TEST(BattleFlow, TheMissionsThatNoClaimWouldReachAnyMoreCloseWithTheirBattle) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  // Opens the window on the missions of this battle, which are replaced together with it.
  game.Open<MissionPopup>(game.Battle().Mission());
  const Handle<BattleManager> before = BattleManager::Instance();
  BattleFlow::Current()->Scenes().MoveToSceneForNormalStage(false, E_StartPanel::None).Forget();
  bool isCalledRenewal = false;
  game.WaitUntil(
      [&] {
        // Watches the whole change, as the message about renewed missions would be wrong even for
        // a moment.
        isCalledRenewal = isCalledRenewal || game.Shows(Localize::Get("MissionRenewed"));
        return !before && game.IsOn(&DataWorld::IsParkingStage);
      },
      20, "the next battle");
  EXPECT_FALSE(game.IsUp<MissionPopup>());
  EXPECT_FALSE(isCalledRenewal) << "their rewards are still there";
}

TEST(BattleFlow, InOneSceneTheBossFollowsTheIdleStageAndTheIdleStageTheBoss) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  SetConfig("MoveSameScene", 1);
  // The same field for all stages, so that a move needs no other scenery and can stay in the
  // scene.
  for (auto& stage : StageBattleMaster::GetList()) stage->StagePrefab = "GreenHollow";
  const Handle<BattleManager> battle = BattleManager::Instance();
  const int64_t tokens = OwnedTokens();
  // Drops the token at the moment the boss is called, when the idle stage is about to be cleared.
  game.Ui().StageProgress()->OnClickBoss().SubscribeOnce(battle.get(), [&] { DropToken(game); });
  game.GoToBoss();
  EXPECT_EQ(OwnedTokens(), tokens + 1);
  game.Hero()->Status()->SetNoDieMode();
  game.WaitUntil(game.IsUp<GameClearPanel>, 180, "the victory");
  game.DismissUntilIdle();
  // The battle's instance has lasted through boss and victory, which shows that no new scene was
  // loaded.
  EXPECT_EQ(BattleManager::Instance(), battle);
  EXPECT_EQ(battle->DataWorld()->StageIndex(), 2);
  const int32_t kills = battle->MonsterKill();
  // Kills that go on rising show that waves really come again on the idle stage.
  game.DismissUntil([&] { return battle->MonsterKill() > kills; });
}

TEST(BattleFlow, InOneSceneTheBossIsAsHardAsChosenAndTheIdleStageBehindItIsNot) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  SetConfig("MoveSameScene", 1);
  for (auto& stage : StageBattleMaster::GetList()) stage->StagePrefab = "GreenHollow";
  game.User().SetDifficulty(1);
  game.GoToBoss();
  EXPECT_EQ(game.Battle().DataWorld()->Difficulty(), 1);
  game.Fell(*game.Hero());
  game.DismissUntilIdle();
  // The difficulty chosen for the boss belongs to that fight; the idle stage in the same scene
  // goes back to 0.
  EXPECT_EQ(game.Battle().DataWorld()->Difficulty(), 0);
}

TEST(BattleFlow, TheIdleStageGoesOnWhileABossInOneSceneWaitsForThePlayer) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  SetConfig("MoveSameScene", 1);
  // Checks for the move every 0.05, so the call comes soon after the automatic battle is on.
  SetConfig("SameSceneAutoSceneMoveCheckTime", 0.05);
  game.DismissUntil([&] { return game.Ui().StageProgress()->IsBossReady(); }, 180);
  game.DismissUntil([] { return !App::Popup()->IsPopup() && !BattleGame::Ui().Panel()->IsStoryShow(); });
  bool isCalled = false;
  // Tells the call for the boss from the move itself, which the open window holds up.
  game.Ui().StageProgress()->OnClickBoss().SubscribeOnce(&game.Ui(), [&] { isCalled = true; });
  game.Tap("autoBattle");
  PopupExtension::ShowOkText(App::Popup(), "a window").Forget();
  game.WaitUntil([&] { return isCalled; }, 10, "the call");
  game.Wait(3);
  const int64_t tokens = OwnedTokens();
  DropToken(game);
  game.Wait(3);
  // The boss has been called but hasn't come. This fall belongs to the idle stage, so no panel of
  // defeat may follow.
  game.Fell(*game.Hero());
  game.Wait(5);
  EXPECT_FALSE(game.IsUp<GameOverPanel>());
  EXPECT_TRUE(game.IsOn(&DataWorld::IsParkingStage));
  game.Fell(*game.Hero());
  // The window is closed while the waves are ending after a second fall, the narrowest moment for
  // the waiting move to go through.
  game.WaitUntil([&] { return game.Battle().Phase() > BattlePhase::Fighting; }, 10, "the end of the waves");
  game.Tap("ok");
  game.WaitUntil([] { return BattleGame::IsOn(&DataWorld::IsBossStage); }, 20, "the boss");
  // The token dropped while the call was pending is there once, after two falls and the move.
  EXPECT_EQ(OwnedTokens(), tokens + 1);
}

TEST(BattleFlow, EveryOtherModeIsEnteredSettledAndLeftForTheIdleStage) {
  BattleGame game(Starts::LateBattle);
  // Asks for the current flow at each call, because every mode ends in a new one. The return type
  // is written out so that a reference comes back.
  auto moves = []() -> SceneMoves& { return BattleFlow::Current()->Scenes(); };
  // Gives back a function that carries its own copy of the type, to be called later from the table
  // below.
  auto special = [=](std::string type) {
    return [=] {
      return moves().MoveToSceneForSpecialWorld(
          WorldMaster::GetList().Find([&](auto& row) { return row->WorldType == type; })->World);
    };
  };
  // Captures nothing, so the coroutine depends on no variable of the test while it is suspended.
  auto league = []() -> Task<> {
    auto books = New<UserPvpUseCase>();
    auto team = New<DataPvpBattleEntityDTO>();
    team->Data = books->GetMyPvpUserData();
    auto opponent = New<DataPvpBattleEntity>(team);
    // The league must know the opponent as ready before the move to the battle begins.
    co_await books->SetReadyBattle(books->GetModel(), opponent, 1);
    co_await BattleFlow::Current()->Scenes().MoveToSceneForLeague(opponent);
  };
  auto dungeon = [=] {
    return moves().MoveToSceneForDungeonBattle(New<DataDungeonBattle>(DungeonBattleMaster::GetList()[0]));
  };
  auto raid = [=] {
    auto room = DataRaidRoom::CreateRoom(PlaySession::CurrentUser(), PlaySession::CurrentHero(), 1, false, 0);
    return moves().MoveToSceneForRaid(New<DataRaidRoom>(room, "room")->BattleRooms().Last());
  };
  // Each row holds the mode, the way into it and the panel that the idle stage should open with
  // afterwards.
  const std::tuple<E_WorldType, std::function<Task<>()>, E_StartPanel> modes[] = {
      {E_WorldType::FarmingDungeon, special("FarmingDungeon"), E_StartPanel::Farming},
      {E_WorldType::Defence, special("Defence"), E_StartPanel::Defence},
      {E_WorldType::NoDieBoss, special("NoDieBoss"), E_StartPanel::NoDie},
      {E_WorldType::Challenge, special("Challenge"), E_StartPanel::Challenge},
      {E_WorldType::Dungeon, dungeon, E_StartPanel::Dungeon},
      {E_WorldType::Raid, raid, E_StartPanel::Raid},
      {E_WorldType::League, league, E_StartPanel::None}};

  SaveDataManager::Store().SetInt("LastDefenceDungeon", 1);
  for (auto& [type, enter, panel] : modes) {
    SCOPED_TRACE(ToText(type));
    game.Await(enter());
    game.WaitUntil([&] { return game.IsOn([&](auto& world) { return world.WorldType() == type; }); }, 20, "the mode");
    game.Wait(5);
    if (type == E_WorldType::NoDieBoss) {
      // This mode must tell its goal before the test goes on to the end.
      game.WaitUntil([&] { return game.Shows(Localize::Get("NoDieBossDamageTip")); }, 20, "the goal");
    }
    game.DismissUntil([&] { return game.IsOn(&DataWorld::IsParkingStage); }, 600);
    EXPECT_EQ(game.Battle().SceneParam()->StartPanel, panel);
    // The next mode is entered from a running idle stage, so the battle has to be up first.
    Starts::WaitForBattle(game);
  }
  EXPECT_GT(game.User().BestDefenceScore(), 0);
  EXPECT_GT(game.User().BestNoDieBossScore(), 0);
  EXPECT_EQ(SaveDataManager::Store().GetInt("LastDefenceDungeon"), -1);  // the panel offers the level that has opened
}

TEST(BattleFlow, WhoFallsAtTheGateLearnsWhatWasMissing) {
  const auto levels = WorldMaster::By<&WorldMaster::WorldType>("Defence");
  // Takes the lowest and the highest level, since the highest has no next one to fall short of.
  for (auto& gate : {levels.First(), levels.Last()}) {
    BattleGame game(Starts::LateBattle);
    game.Await(BattleFlow::Current()->Scenes().MoveToSceneForSpecialWorld(gate->World));
    game.WaitUntil([&] { return game.IsOn([&](auto& world) { return world.World() == gate->World; }); }, 20,
                   "the gate");
    game.Wait(5);
    LetTheHeroFall(game);
    game.WaitUntil(game.IsUp<DefenceResultPanel>, 30, "the result");
    game.Wait(1);
    // The line may be absent altogether; an empty text then stands for it.
    const std::string reason = game.Shows("reason") ? game.TextOf("reason") : "";
    // The two sides must agree: kills to the next level are told at the first gate and not at the
    // last.
    EXPECT_EQ(reason.contains("Kills to the next level: "), gate != levels.Last()) << reason;
  }
}

TEST(BattleFlow, AMaintenanceSendsThePlayerToTheTitleWithWhatTheyHaveEarned) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.Wait(20);
  // Puts the server into maintenance; the running battle has to find out by itself within 17
  // seconds.
  App::Firebase()->Remote()->GetCurrentSever()->Status = 2;
  game.WaitUntil([&] { return game.Battle().Phase() == BattlePhase::Left; }, 17, "the check");
  // Read after the battle has been left, so these are the sums that the restart has to bring back.
  const int64_t coins = game.User().Coin();
  const uint32_t experience = PlaySession::CurrentHero()->Exp();
  game.Wait(1);
  EXPECT_TRUE(game.Shows(Localize::Get(E_Localize::ServerMaintenance)));
  game.WaitUntil(game.IsUp<ScTitlePresenter>, 11, "the title");
  game.Restart();
  EXPECT_GE(game.User().Coin(), coins);
  EXPECT_GE(PlaySession::CurrentHero()->Exp(), experience);
}

TEST(BattleFlow, WhoHasGoneToTheTitleAheadOfAMaintenanceAndPlaysAgainStays) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  const auto set = [](int32_t status) { App::Firebase()->Remote()->GetCurrentSever()->Status = status; };
  set(2);
  game.WaitUntil([&] { return game.Battle().Phase() == BattlePhase::Left; }, 17, "the check");
  // The player goes to the title before the maintenance sends them there.
  IScenes::Current().ToTitle();
  game.WaitUntil([&] { return game.Shows("start"); }, 5, "the title");
  set(0);
  game.TapAndGo("start");
  Starts::WaitForBattle(game);
  // Time enough for the old order to the title to strike late; it must have lapsed with the battle
  // it was meant for.
  game.Wait(10);
  EXPECT_FALSE(game.IsUp<ScTitlePresenter>());
}

TEST(BattleFlow, TheBossRushJumpsAheadUntilItsTimeIsUp) {
  BattleGame game(Starts::LateBattle);
  PlaySession::CurrentUser()->Saved().AscendCount = 1;
  RushUntilAJump(game, 1, 5);
  EXPECT_EQ(Time::Scale(), 1.5f);
  const int32_t reached = game.Battle().DataWorld()->CurrentStage();

  game.Wait(2);
  // Reaches the 600 that BeginRush has set as the length of a rush, which ends it now.
  game.Battle().SetPlayTime(600);
  // The number shown has to be the kills of the whole rush, not those of its last stage.
  game.WaitUntil([&] { return game.IsUp<GameOverPanel>() && game.Shows(std::to_string(game.Battle().MonsterKill())); },
                 20, "the kills of all its stages");
  const WorldStage goal = DataWorld::GetStageToWorld(Ascension::RushEnd());
  EXPECT_TRUE(game.Shows(Format(Localize::Get("BossRushShortTip"), goal.World, goal.StageIndex)));
  EXPECT_TRUE(game.Shows("rushOver/rewards")) << "its coins";
  game.DismissUntil([&] { return game.Shows(Localize::Get("ContentsUnlockFormatVarkelAbilty")); });
  game.DismissUntil([&] { return game.IsOn(&DataWorld::IsParkingStage); });
  EXPECT_FALSE(game.Battle().IsBossRushMode());
  EXPECT_EQ(Time::Scale(), 1);
  // The idle stage is the one the rush has reached, while the stage noted for the ascension is the
  // rush's goal, which lies further on.
  EXPECT_EQ(game.Battle().DataWorld()->CurrentStage(), reached);
  EXPECT_GT(Ascension::RushEnd(), reached);  // those in between pay nothing once more
  EXPECT_EQ(game.User().LastAscendStage(), Ascension::RushEnd());
}

TEST(BattleFlow, ABossThatIsBeatenInTheLastSecondOfARushCounts) {
  BattleGame game(Starts::LateBattle);
  PlaySession::CurrentUser()->Saved().AscendCount = 1;
  RushUntilAJump(game, 1, 5);
  const int32_t reached = game.Battle().DataWorld()->CurrentStage();
  // Belongs to a boss that is about to fall, so the reference is used at once and not after the
  // wait.
  CharacterStatus& boss = *WaitForBoss(game)->Status();
  boss.Damaged(boss.MaxHp());
  // No time passes between the last blow and the end of the clock, so both meet in the same moment
  // and the victory has to win.
  game.Battle().SetPlayTime(600);
  game.WaitUntil([&] { return game.IsUp<GameOverPanel>(); }, 60, "the end");
  EXPECT_GT(game.Battle().DataWorld()->CurrentStage(), reached);
}

namespace {
/// Thirteen stages at each victory, however long the boss lasts.
void LetRushesLeapFar(BattleGame& game, int32_t bestWorld, int32_t bestStage) {
  SetConfig("AscendJumpStage", 13);
  // The bounds lie at the full 600 of a rush, so every boss beaten within it counts as beaten
  // fast.
  SetConfig("AscendJumpTimeMin", 600);
  SetConfig("AscendJumpTimeMax", 601);
  for (auto key : {"EnemyPowHp", "EnemyPowAttack"}) SetConfig(key, 1);
  // The record decides where a rush must stop, so each test picks its own.
  game.User().Saved().BestRecordWorld = bestWorld;
  game.User().Saved().BestRecordStageIndex = bestStage;
}
}  // namespace

TEST(BattleFlow, CardAndSkillsStayUnderTheFingerWhenABossStageBegins) {
  BattleGame game(Starts::LateBattle);
  game.DismissUntilIdle();
  const auto places = [&] { return std::pair(game.Find("quest")->Position(), game.Find("skills")->Position()); };
  const auto before = places();
  game.GoToBoss();
  // The places have to match exactly, so that a finger already on its way still meets the same
  // control.
  EXPECT_EQ(places(), before);
}

TEST(BattleFlow, TheBossRushEndsAtTheFirstStageThatWasNeverWon) {
  BattleGame game(Starts::LateBattle);
  LetRushesLeapFar(game, 1, 9);
  // A record of 1-9 makes 9 stages won, so the first unwon is 10. A leap of 13 would go past it
  // and has to be cut short there.
  const int32_t firstUnwon = game.User().BestRecordStageTotal() + 1;
  BeginRush(game, 1, 5);
  game.DismissUntil([&] { return game.IsOn(&DataWorld::IsParkingStage); });
  EXPECT_FALSE(game.Battle().IsBossRushMode());
  EXPECT_EQ(game.Battle().DataWorld()->CurrentStage(), firstUnwon);
  EXPECT_EQ(game.User().LastAscendStage(), firstUnwon);
  EXPECT_EQ(game.User().BestRecordStageIndex(), 9);  // nobody has fought there yet
}

TEST(BattleFlow, ABossRushPaysNothingBehindARunThatWasGivenUp) {
  for (bool isGivenUp : {false, true}) {
    BattleGame game(Starts::LateBattle);
    LetRushesLeapFar(game, 1, 9);
    game.User().Saved().AscendCount = 5;
    // Coins and the number of chests together, so that a reward of either kind shows as a
    // difference.
    auto owned = [] { return std::pair(BattleGame::User().Coin(), App::Repository()->Treasure()->GetAll().Count()); };
    BeginRush(game, 1, 5, isGivenUp);
    // Taken when the rush has already begun, so that what the start itself changes isn't counted.
    const auto before = owned();
    game.WaitUntil(game.IsUp<GameOverPanel>, 120, "the rush's end");
    // One comparison for both rounds: nothing may change after a run that was given up, and
    // something must change otherwise.
    EXPECT_EQ(owned() == before, isGivenUp);
    EXPECT_EQ(game.User().LastAscendStage(), game.User().BestRecordStageTotal() + 1);
  }
}

TEST(BattleFlow, ABossRushIsHeldInTheStageItselfWhereItsArenaIsMissing) {
  BattleGame game(Starts::LateBattle);
  // Names an arena that doesn't exist, to make the rush fall back on the stage's own field.
  AddRow<GlobalConfigMaster>("AscendBattleStagePrefab")->ValueString = "Missing";
  BeginRush(game, 1, 5);
  game.WaitUntil([&] { return game.IsOn(&DataWorld::IsBossStage); }, 20, "the rush");
  EXPECT_TRUE(game.Battle().IsBossRushMode());
  // The arena that can't be found is expected to raise errors, so they are taken here and don't
  // count against the test.
  game.TakeErrors();
}

TEST(BattleFlow, TheBossRushLeadsUpToTheVeryLastStage) {
  BattleGame game(Starts::LateBattle);
  SetConfig("AscendBackStageRate", 0.97);
  // A record of 10-9 is stage 99, so the first unwon stage is 100, which is also the last of all.
  LetRushesLeapFar(game, 10, 9);
  BeginRush(game, 10, 10);
  game.DismissUntil([&] { return game.IsOn(&DataWorld::IsParkingStage); });
  EXPECT_EQ(game.Battle().DataWorld()->CurrentStage(), 100);
}

TEST(BattleFlow, WhoHasWonAllStagesIsLedToTheFirstThatIsNewOnHard) {
  for (int32_t wonOnHard : {0, 84}) {
    BattleGame game(Starts::LateBattle);
    LetRushesLeapFar(game, 10, 10);
    // Stage 9-4 with difficulty 1 is number 84 on hard. The other round leaves the hard road
    // without a victory.
    if (wonOnHard > 0) game.User().CheckBestStage(New<DataWorld>(9, 4, 1, true), 1, true, 0, 0);
    BeginRush(game, 10, 10);
    game.DismissUntil([&] { return game.IsOn(&DataWorld::IsParkingStage); });
    // Without a victory on hard 70 is the least that counts, which leads to 71; with 84 won there
    // it leads to 85.
    EXPECT_EQ(game.Battle().DataWorld()->CurrentStage(), std::max(wonOnHard, 70) + 1);
  }
}

TEST(BattleFlow, ADoubleTapClaimsOneQuestWhichAKillDoesNotBringBack) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  // Asks anew each time, as the current quest changes with a claim and its object with a restart.
  auto quest = [&] { return game.Battle().Mission()->CurrentQuest()->Model(); };
  const int32_t first = quest()->MissionId();
  game.DismissUntil([&] { return quest()->IsComplete(); });
  game.DoubleTap(game.Ui().QuestView()->GetNode().Name());
  // Exactly one further: a second claim by the same double tap would land two further.
  EXPECT_EQ(quest()->MissionId(), first + 1);
  const int32_t gems = game.User().Gem();
  game.Restart();
  // After the restart the claimed quest is still behind the player and its gems haven't been paid
  // again.
  EXPECT_EQ(quest()->MissionId(), first + 1);
  EXPECT_EQ(game.User().Gem(), gems);
}

TEST(BattleFlow, ATapClaimsAlsoTheNextQuestsThatWereDoneBeforeTheyWereAskedFor) {
  BattleGame game(Starts::LateBattle);
  constexpr int32_t lastBeforeGear = 17, lastOfGear = 21;  // whose levels a late player has reached long ago
  auto& missions = *game.Battle().Mission();
  // Fills the current quest up to its target and hands it back, so that the loop below can claim
  // it straight away.
  auto finish = [&] {
    auto quest = missions.CurrentQuest()->Model();
    quest->Set(quest->Data()->TargetValue());
    return quest;
  };
  while (missions.CurrentQuest()->Model()->MissionId() < lastBeforeGear) game.Await(missions.CompleteAsync(finish()));
  // Quest 17 is completed but not claimed; the tap does that. Quests 18 to 21 are done already for
  // so late a player, so the same tap has to carry on to the one after them.
  finish();
  Starts::SkipStory(game);
  game.Tap(game.Ui().QuestView()->GetNode().Name());
  game.Wait(1);
  EXPECT_GT(missions.CurrentQuest()->Model()->MissionId(), lastOfGear);
  EXPECT_FALSE(missions.CurrentQuest()->Model()->IsComplete());
}

TEST(BattleFlow, WhoHasDoneTheLastQuestIsToldWhyItsCardIsGone) {
  BattleGame game(Starts::LateBattle);
  auto& missions = *game.Battle().Mission();
  const int32_t last =
      MissionMaster::GetList().Where([](auto& row) { return row->Category == "Quest"; }).Last()->MissionId;
  for (;;) {
    auto quest = missions.CurrentQuest()->Model();
    quest->Set(quest->Data()->TargetValue());
    // Leaves before the claim, so that the last quest is done but its reward is still to be taken
    // by the tap.
    if (quest->MissionId() == last) break;
    game.Await(missions.CompleteAsync(quest));
  }
  Starts::SkipStory(game);
  game.Tap(game.Ui().QuestView()->GetNode().Name());
  game.DismissUntil([&] { return game.Shows(Localize::Get("QuestsAllDone")); }, 20);
  // Without a quest left the card goes away, and the text before it has said why.
  EXPECT_FALSE(game.Ui().QuestView()->GetNode().IsActive());
}

TEST(BattleFlow, ANewDayOnTheIdleStageBringsTheAdvertsBack) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  game.Wait(6);
  game.User().AddAdCount(1);
  game.Wait(10);
  // Ten seconds on the same day leave the count alone, so the reset below must come from the new
  // day.
  EXPECT_EQ(game.User().GetAdCount(1), 1);
  game.Skip(TimeSpan::FromDays(1));
  game.Wait(6);
  EXPECT_EQ(game.User().GetAdCount(1), 0);
}

TEST(BattleFlow, TheFieldStaysInSightBehindWindowsAndComesBackAfterThem) {
  // Drawing is switched on here because the test looks at a pixel; a small screen keeps that
  // cheap.
  TestGame game({.Start = Starts::NewBattle, .Screen = {135, 240}, .Pictures = true});
  Starts::SkipStory(game);
  game.Wait(1);
  // Two windows at once, so that the return of the field is tied to the last one and not to the
  // first that closes.
  for (const char* title : {"First", "Second"}) App::Popup()->ShowOk(title, "").Forget();
  game.Wait(1);
  // The battle's screen mode is off behind the windows, yet the picture must still show the field.
  EXPECT_FALSE(BattleGame::Battle().IsBattleScreenMode());
  // Takes a point in the middle of the width, 67 of 135, at a height of 80.
  const Color ground = game.Picture().At(67, 80);
  EXPECT_GT(ground.G, 0.12f) << "grass under the veil, which on black is half as bright";

  // Closes them together and without awaiting, so the second that follows has to be enough for
  // both.
  for (auto& window : Scenes::FindAll<PopupBase>()) window->HideAsync().Forget();
  game.Wait(1);
  EXPECT_TRUE(BattleGame::Battle().IsBattleScreenMode());
}
