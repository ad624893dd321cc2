/*
 * Checks which challenges are open at a given time and what their records keep. GetAll opens those
 * that are due while it lists them, so the order of the calls counts: key 2 ends at 100 yet still
 * shows at 101, since the call at 100 has opened it.
 */
#include "domain/Player.h"
#include "domain/TestRows.h"
#include "domain/userdata/challenge/UserChallengeModel.h"
#include "domain/userdata/challenge/UserChallengeRepository.h"
#include "domain/userdata/challenge/UserChallengeUseCase.h"
#include "master/mode/ChallengeBattleMaster.h"

TEST(Challenges, OpenOnceWhileTheyAreDueAndKeepTheirBeginning) {
  Player player;
  ReplaceRows<ChallengeBattleMaster>(&ChallengeBattleMaster::Key, R"([
      {"Key": 1},
      {"Key": 2, "End": 100},
      {"Key": 3, "End": 99},
      {"Key": 4, "Start": 101}])");
  auto challenges = New<UserChallengeUseCase>(player.User());
  auto keysAt = [&](int64_t now) {
    return challenges->GetAll(now).Select([](auto& open) { return open->Key(); }).Items();
  };
  EXPECT_EQ(challenges->GetModel(3)->Stage(), 0);
  EXPECT_THAT(keysAt(100), testing::ElementsAre(1, 2));
  EXPECT_THAT(keysAt(101), testing::ElementsAre(1, 2, 4));

  // The lower stage comes second and must not replace the best one.
  for (int32_t stage : {3, 2}) {
    auto challenge = challenges->GetModel(1);
    challenge->UpdateBestStage(stage);
    challenges->Update(challenge);
  }
  EXPECT_EQ(challenges->GetModel(1)->Stage(), 3);
  EXPECT_EQ(challenges->GetModel(1)->Create(), 100);
}
