/*
 * Checks the ranking boards from the score a player sends to the rank they are shown, and the
 * calendar of ranking events. Scores are packed into single numbers, written to the server by the
 * use cases or straight by Rival, and ordered by the server after a while, so each change is
 * followed by LetServerRank before it is read back. RankingUseCase and RankManager keep what they
 * have read for some time, which is why many checks expect an old list until time passes or the
 * reading is forced.
 */
#include <gtest/gtest.h>

#include "domain/OnlinePlayer.h"
#include "domain/cloud/database/DB_UserDataUseCase.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/ranking/DB_RankingUseCase.h"
#include "domain/cloud/ranking/DB_UserDefenceScoreUseCase.h"
#include "domain/cloud/ranking/DB_UserNoDieBossScoreUseCase.h"
#include "domain/cloud/ranking/DB_UserStageScoreUseCase.h"
#include "domain/cloud/ranking/RankManager.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/mission/DataRankEvent.h"
#include "domain/rules/score/RankEventUseCase.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/net/Network.h"
#include "master/define/E_Localize.h"
#include "master/define/MissionEnums.h"
#include "master/mission/RankEventMaster.h"
#include "master/text/Localize.h"

namespace {
struct Boards : testing::Test {
  OnlinePlayer player;
  Ref<RankingUseCase> rankings = New<RankingUseCase>();
  // Read through the app, so the player has to be declared, and thus built, before it.
  int32_t season = App::Firebase()->Remote()->GetCurrentSever()->Season;

  // The server ranks by itself now and then; twelve seconds of play give it the time for it.
  void LetServerRank() { player.Play(12); }
  // Writes the record of somebody who isn't playing here. It carries the current season, like the
  // player's own scores on the stage board.
  void Rival(const char* board, const std::string& uid, int64_t score) {
    player.Put(Format("1/{0}/{1}", board, uid),
               JsonValue::Members{{"Nick", uid}, {"Score", score}, {"Season", season}});
  }
  static std::string Names(const List<Ref<DataRank>>& ranks) {
    std::string names;
    for (auto& rank : ranks) names += rank->Nick() + " ";
    return names;
  }
};
}  // namespace

TEST(RankingKeys, PackTheirParts) {
  Player player;
  using Stage = DB_UserStageScoreUseCase;
  // World 3, stage 12, a clear and 345 kills give 3 * 100,000,000 + 12 * 1,000,000 + 100,000 +
  // 345. Kills have five digits, so 99,999 is the most that doesn't run into the flag for the
  // clear. The last row no longer fits into 32 bits.
  for (auto [parts, score] : {std::pair{Stage::Parts{3, 12, true, 345}, 312'100'345ll},
                              {{1, 0, false, 0}, 100'000'000ll},
                              {{500, 99, false, 99'999}, 50'099'099'999ll}}) {
    EXPECT_EQ(Stage::GetScore(parts.World, parts.StageIndex, parts.Kill, parts.IsClear), score);
    EXPECT_EQ(Stage::ParsingScore(score), parts);
  }
  // The level counts thousands of millions; the 123 below it doesn't change it.
  EXPECT_EQ(DB_UserDefenceScoreUseCase::GetLevel(5'000'000'123), 5);
  EXPECT_EQ(DB_UserNoDieBossScoreUseCase::GetScore(20, 1.5f, 1000), 1800);
}

TEST_F(Boards, ThePlayersStageRankFollowsTheirScore) {
  for (auto [uid, world] : {std::pair{"w5", 5}, {"w4", 4}, {"w2", 2}, {"w1", 1}}) {
    Rival("user_stage_score", uid, world * 100'000'000ll);
  }
  LetServerRank();
  player.Run(App::Rank()->InitializeAsync(player.Uid()));
  // The rivals are ranked, but the player has sent no score yet and so has no rank.
  EXPECT_FALSE(App::Rank()->CurrentRankStage());
  std::vector<int32_t> heard;
  Subscription listening = App::Rank()->OnStageRank().Subscribe([&](int32_t rank) { heard.push_back(rank); });
  auto ladder = New<DB_UserStageScoreUseCase>();

  // Makes 312,100,057, which lies between w4 and w2, hence the first rank heard, 3.
  player.Run(ladder->UpdateAsync(New<UserBestStage>(season, 3, 12, 57, 1)));
  LetServerRank();
  auto mine = player.Run(rankings->GetMyRank(E_Ranking::Stage, false));
  EXPECT_EQ(mine->ScoreForDisplay(), Localize::GetWithArgs(E_Localize::StageRankingWinFormat, 3, 12, 57));
  EXPECT_EQ(mine->HeroId(), player.Hero()->HeroId());
  EXPECT_EQ(Names(App::Rank()->TopRankers()), "w5 w4 w2 ");  // read less than a minute ago

  player.Play(60);
  // World 6 and stage 1 without clear or kills make 601,000,000, more than the 500,000,000 of w5,
  // so the second rank heard is 1.
  player.Run(ladder->UpdateAllAsync(New<UserBestStage>(season, 6, 1, 0, 0), nullptr));
  LetServerRank();
  EXPECT_EQ(heard, (std::vector{3, 1}));
  EXPECT_EQ(Names(App::Rank()->TopRankers()), "Ann w5 w4 ");
  EXPECT_EQ(player.Run(ladder->GetScoreAsync())->Score(), 601'000'000);
  player.Run(ladder->RemoveAsync());
  EXPECT_FALSE(player.Run(ladder->GetScoreAsync()));

  // The manager lives on when the player changes, and must not show Ann's rank to Bo.
  player.BecomeAnother("Bo");
  player.Run(App::Rank()->InitializeAsync(player.Uid()));
  EXPECT_FALSE(App::Rank()->CurrentRankStage());
}

TEST_F(Boards, ARankingIsKeptUntilItIsDueOrForced) {
  auto top = [&](bool isForced) { return player.Run(rankings->GetTopRank(E_Ranking::Defence, false, isForced)); };
  EXPECT_EQ(Names(top(false).first), "");
  player.Run(New<DB_UserDefenceScoreUseCase>()->UpdateAsync(5, 123));
  LetServerRank();
  // Had the empty list from before been kept, Ann would be missing here.
  EXPECT_EQ(Names(top(false).first), "Ann ");  // an empty one isn't kept

  Rival("user_defence_score", "b", 6'000'000'000);
  LetServerRank();
  auto [kept, mine] = top(false);
  // The server already has b in front, but the list kept is shown until a forced reading fetches
  // the new one.
  EXPECT_EQ(Names(kept), "Ann ");
  EXPECT_EQ(mine->ScoreForDisplay(), Localize::GetWithArgs(E_Localize::DefenceRankScoreFormat, 5, 123));
  EXPECT_EQ(kept[0]->ScoreForDisplay(), mine->ScoreForDisplay());
  EXPECT_EQ(Names(top(true).first), "b Ann ");

  Rival("user_defence_score", "c", 7'000'000'000);
  LetServerRank();
  // The player is third by now, behind c and b, yet the rank is kept like the list; a day later it
  // is due and read again.
  EXPECT_EQ(player.Run(rankings->GetMyRank(E_Ranking::Defence, false))->Rank(), 2);
  player.SkipDays(1);
  EXPECT_EQ(player.Run(rankings->GetMyRank(E_Ranking::Defence, false))->Rank(), 3);
  EXPECT_EQ(Names(top(false).first), "c b Ann ");

  // Makes what is kept due, so the readings below really try the line and don't just repeat it.
  player.SkipDays(1);
  for (auto signal : {Network::Signal::None, Network::Signal::LosesAnswers}) {
    Network::SetSignal(signal);
    // A forced reading that fails gives an empty list but doesn't overwrite the one kept, so the
    // unforced one after it still shows the three names.
    EXPECT_EQ(Names(top(true).first), "");
    EXPECT_EQ(player.Run(rankings->GetMyRank(E_Ranking::Defence, false))->Rank(), 3);
    EXPECT_EQ(Names(top(false).first), "c b Ann ");
    EXPECT_EQ(top(false).second->Rank(), 3);
  }
  // The signal belongs to the network as a whole, not to this player, so it is put right before
  // the test ends.
  Network::SetSignal(Network::Signal::Good);
}

TEST_F(Boards, TheServerRanksTheBossOverAllServersAndTheHardStagesFromTheSave) {
  auto boss = New<DB_UserNoDieBossScoreUseCase>();
  player.Run(boss->UpdateAsync(2, 1800, 20));
  auto user = player.User();
  // No score is sent for the hard stages: the record goes into the save, and the server takes the
  // ranking from there.
  user->DifficultyRecords().Add(New<UserBestStage>(1, 3, 12, 45, 0));
  player.Store(user);
  ASSERT_TRUE(player.Run(New<DB_UserDataUseCase>()->SaveAsync(false)));
  LetServerRank();

  for (bool isGlobal : {false, true}) {
    auto [top, mine] = player.Run(rankings->GetTopRank(E_Ranking::NoDieBoss, isGlobal, true));
    // On the board of all servers the uid carries the server's number, as two servers may use the
    // same one. The player's own entry comes back without it.
    EXPECT_EQ(top[0]->Uid(), player.Uid() + (isGlobal ? "_1" : ""));
    EXPECT_EQ(std::pair(mine->Uid(), mine->Score()), std::pair(player.Uid(), int64_t(1800)));
  }
  EXPECT_EQ(player.Run(rankings->GetMyRank(E_Ranking::StageHard, false))->ScoreForDisplay(),
            Localize::GetWithArgs(E_Localize::StageRankingLoseFormat, 3, 12, 45));

  player.Run(boss->RemoveAsync());
  EXPECT_TRUE(player.Get("1/user_nodieboss_score").IsNull());
  // Removing the score clears the server's own board only; the entry among all servers stays.
  EXPECT_FALSE(player.Get("union/user_nodieboss_score").IsNull());
}

TEST(RankEvent, IsOpenFromItsStartToBeforeItsEnd) {
  Player player;
  auto last = RankEventMaster::GetList().Last();
  auto events = New<RankEventUseCase>();
  player.SkipTo(DateTime::FromUnixMs(last->Start));
  EXPECT_EQ(events->GetEvent()->Key(), last->Key);
  // At the very millisecond of the end the event is over, so one that begins there doesn't overlap
  // with it.
  player.SkipTo(DateTime::FromUnixMs(last->End));
  EXPECT_FALSE(events->IsEvent());
}

TEST(RankEvent, TheNextBeginsWhereOneEndsForTenYears) {
  Player player;
  auto event = New<RankEventUseCase>()->GetEvent();
  const int64_t begin = event->Start();
  std::set<int32_t> keys;
  // Goes from event to event by jumping to the end of each, until nothing follows. Each key may
  // come up once, and neighbours must rank different things.
  do {
    EXPECT_TRUE(keys.insert(event->Key()).second);
    player.SkipTo(DateTime::FromUnixMs(event->End()));
    auto next = New<RankEventUseCase>()->GetEvent();
    if (!next) break;
    EXPECT_EQ(next->Start(), event->End());
    EXPECT_NE(next->RankingType(), event->RankingType());
    event = next;
  } while (true);
  // In milliseconds, nine years of 365 days are 283,824,000,000, beyond 32 bits, hence the LL on
  // the first factor.
  EXPECT_GT(event->End() - begin, 9LL * 365 * 86'400'000);
}
