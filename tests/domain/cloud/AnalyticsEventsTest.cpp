/*
 * Sends analytics events from an online player and reads them back from the report files in the
 * home folder, to see which values go out as quoted texts and which as bare numbers.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "domain/Player.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/data/Files.h"

TEST(AnalyticsEvents, TellRoundedValuesAsTextsAndCountsAsNumbers) {
  Player player{{.session = true, .online = true}};
  auto events = App::Firebase()->Event();
  events->GameClear(App::Session()->SceneParam()->DataWorld, player.Hero()->DataCharacter());
  events->Ascend(37, player.Hero()->DataCharacter(), 2);
  events->OfflineReward(150, false);
  events->OfflineReward(210, true);
  events->SelectLeague(nullptr);
  events->FusionEquip(3, false);
  // The events are looked for in the files only after this time has passed.
  player.Play(30);

  std::vector<std::string> lines;
  for (auto& entry : std::filesystem::directory_iterator(Files::HomeFolder() + "/platform/reports")) {
    if (!entry.path().filename().string().starts_with("analytics")) continue;
    std::ifstream file(entry.path());
    for (std::string line; std::getline(file, line);) lines.push_back(line);
  }
  auto event = [](const char* name, const char* values) {
    // The name is matched with both quotes, so OfflineReward doesn't also match OfflineReward2x.
    return testing::AllOf(testing::HasSubstr('"' + std::string(name) + '"'), testing::HasSubstr(values));
  };
  // Six calls give five lines, since a null league sends nothing. Stage 37 becomes "30". The times
  // are in sixtieths with halves going to the even number: 150 is 2.5 and gives "2", 210 is 3.5
  // and gives "4".
  EXPECT_THAT(lines,
              testing::ElementsAre(event("GameClear_Normal", R"("Stage":"0","BattlePower":"0")"),
                                   event("Ascend", R"("Stage":"30","BattlePower":"0","AscendCount":2)"),
                                   event("OfflineReward", R"("Time":"2")"), event("OfflineReward2x", R"("Time":"4")"),
                                   event("FusionEquip10x", R"("Grade":3)")));
}
