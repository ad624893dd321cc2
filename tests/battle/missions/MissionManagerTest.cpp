/*
 * Takes the mission manager through its life: beginning missions from master rows, counting,
 * claiming, crossing days and being released. Tests that need exact rows swap the table with
 * UseMissions before BeginMissions, and the others run on the regular rows. Calling BeginMissions
 * again stands for the next battle, after which models are fetched anew by id. CompleteAsync is
 * the claim, and its result tells whether it succeeded.
 */
#include <gmock/gmock.h>

#include "base/App.h"
#include "base/time/NTP.h"
#include "battle/missions/MissionField.h"
#include "battle/missions/MissionManager.h"
#include "battle/root/BattleField.h"
#include "domain/data/mission/DataMission.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "domain/userdata/mission/UserMissionUseCase.h"
#include "engine/core/Calendar.h"
#include "engine/core/Format.h"
#include "engine/core/TimeSpan.h"
#include "engine/core/Waits.h"
#include "framework/network/ConnectingCounter.h"
#include "master/define/E_Mission.h"
#include "master/define/MissionEnums.h"
#include "master/mission/MissionMaster.h"

using testing::ElementsAre;

namespace {
// Replaces the whole table, so missions not named here don't exist for the test. The caller puts
// the commas between rows.
void UseMissions(const std::string& rows) { ReplaceRows<MissionMaster>(&MissionMaster::MissionId, "[" + rows + "]"); }

// One kill completes such a mission. Text in more lands right behind the target value, so it must
// begin with a comma.
std::string KillMission(int32_t id, const char* category, int32_t group = 0, int32_t index = 0,
                        const std::string& more = "") {
  return Format(
      R"({{"MissionId":{0},"Category":"{1}","Group":{2},"index":{3},"MissionType":"MonsterKill","TargetValue":1{4}}})",
      id, category, group, index, more);
}

// Keeps the order of the manager's list, which ElementsAre then checks too.
std::vector<int32_t> Listed(const MissionField& field, E_MissionCategory category) {
  return field.Missions().GetList(category).Select([](auto& model) { return model->MissionId(); }).Items();
}

void PassDays(int32_t days) { Calendar::Skip(TimeSpan::FromDays(days)); }
}  // namespace

TEST(MissionManager, QuestsFollowEachOtherAndEachIsClaimedOnce) {
  MissionField field;
  UseMissions(KillMission(1, "Quest", 1, 1) + "," + KillMission(2, "Quest", 1, 2));
  field.BeginMissions();
  std::vector<int32_t> told;
  // Subscribed after the missions began, so the first quest isn't reported. The claims then tell 2
  // and 0, where 0 stands for no quest left.
  auto listening =
      field.Missions().OnUpdateQuest().Subscribe([&](auto quest) { told.push_back(quest ? quest->MissionId() : 0); });

  for (int32_t id : {1, 2}) {
    auto quest = field.Missions().CurrentQuest()->Model();
    EXPECT_EQ(quest->MissionId(), id);
    EXPECT_FALSE(field.Run(field.Missions().CompleteAsync(quest)));
    field.KillSlime();
    EXPECT_TRUE(field.Run(field.Missions().CompleteAsync(quest)));
    // A claim counts once: it is refused before the kill, accepted after it and refused again.
    EXPECT_FALSE(field.Run(field.Missions().CompleteAsync(quest)));
    // The next battle must go on with the following quest, without bringing back the claimed one
    // or telling of a quest again.
    field.BeginMissions();
  }
  EXPECT_THAT(told, ElementsAre(2, 0));
  EXPECT_FALSE(field.Missions().CurrentQuest());
}

TEST(MissionManager, AQuestAsksForNothingThatAnotherMissionHasSeenDone) {
  MissionField field;
  UseMissions(KillMission(1, "Quest", 1, 1) + "," + KillMission(2, "Quest", 1, 2) + "," + KillMission(1001, "Daily"));
  field.BeginMissions();
  field.KillSlime();
  field.Run(field.Missions().CompleteAsync(field.Missions().CurrentQuest()->Model()));
  EXPECT_EQ(field.Missions().CurrentQuest()->Model()->MissionId(), 2);
  // The one kill came before quest 2 was open, but daily mission 1001 saw it, so the quest opens
  // complete.
  EXPECT_TRUE(field.Missions().CurrentQuest()->Model()->IsComplete());
}

TEST(MissionManager, ADeedOfTheFirstDayIsRememberedForTheQuestThatWillAskForIt) {
  // These read what the player has.
  const std::set<std::string> known = {"CharacterGrowLevelUp", "LabAbility",       "PetUpgradeTarget",
                                       "SkillUpgradeTarget",   "StageClearTarget", "UpgradeAscendTarget",
                                       "UpgradeEquipTarget"};
  MissionField field;
  field.BeginMissions();
  const auto tallies = MissionMaster::By<&MissionMaster::Category>("Tally");
  for (auto& quest : MissionMaster::By<&MissionMaster::Category>("Quest")) {
    // Quests with index 1 are skipped, and so are the types that can be read from the player's
    // state. The rest need a Tally row with the same type and Param whose handler is live from the
    // first battle, or deeds done before the quest opens would be lost.
    if (quest->index == 1 || known.contains(quest->MissionType)) continue;
    auto tally =
        tallies.Find([&](auto& row) { return row->MissionType == quest->MissionType && row->Param == quest->Param; });
    EXPECT_TRUE(tally && field.Missions().HandlerOf(tally->MissionId)) << quest->MissionId << " " << quest->MissionType;
  }
}

TEST(MissionManager, StagesWonBeforeFightsWereCountedCountForTheQuestThatAsksForFights) {
  auto quests = MissionMaster::By<&MissionMaster::Category>("Quest");
  const auto fights = quests.Find([](auto& row) { return row->MissionType == "PlayNormal"; });
  // The quest must be filled both when the player already stands at it and when it opens by
  // claiming the one before.
  for (bool standsThere : {false, true}) {
    SCOPED_TRACE(standsThere);
    MissionField field;
    field.User()->CheckBestStage(New<DataWorld>(1, 4, 0, false), 1, true, 0, 0);
    // Picks the quest to stand at by id, which relies on the quest before having the id one lower.
    New<UserMissionUseCase>()->Add(fights->MissionId - (standsThere ? 0 : 1));
    field.BeginMissions();
    if (!standsThere) {
      auto before = field.Missions().CurrentQuest()->Model();
      // Fills the earlier quest without playing it, so that it can be claimed at once.
      before->Set(before->Data()->TargetValue());
      ASSERT_TRUE(field.Run(field.Missions().CompleteAsync(before)));
    }
    EXPECT_EQ(field.Missions().CurrentQuest()->Model()->MissionId(), fights->MissionId);
    EXPECT_EQ(field.Missions().CurrentQuest()->Model()->Current(), fights->TargetValue);
  }
}

TEST(MissionManager, TwoClaimsThatWaitForTheServersTimeSucceedOnce) {
  MissionField field;
  UseMissions(KillMission(1001, "Daily"));
  field.BeginMissions();
  field.KillSlime();
  // Sets off a time request, so that both claims below have to wait for the answer.
  App::Ntp()->GetTimestamp();
  auto first = field.Missions().CompleteAsync(field.Mission(1001));
  auto second = field.Missions().CompleteAsync(field.Mission(1001));
  EXPECT_FALSE(first.IsDone());
  EXPECT_GE(ConnectingCounter::ConnectCount().Get(), 2);
  EXPECT_TRUE(field.Run(first));
  // Both claims passed their start while the mission was still open. The second fails only if the
  // claimed state is looked at again after the wait.
  EXPECT_FALSE(field.Run(second));
  // Each waiting claim must give back its connection count, the refused one included.
  EXPECT_EQ(ConnectingCounter::ConnectCount().Get(), 0);
}

TEST(MissionManager, OnlyTheFirstOpenMissionOfAGroupCountsAndTheLastStaysListed) {
  MissionField field;
  // The rows come in reverse, so listing 11 first shows that the index decides and not the order
  // in the table.
  UseMissions(KillMission(12, "Challenge", 1, 2) + "," + KillMission(11, "Challenge", 1, 1));
  field.BeginMissions();
  int32_t notices = 0;
  auto listening = field.Missions().OnNotifyMissionComplete().Subscribe([&](auto) { ++notices; });

  for (int32_t id : {11, 12}) {
    EXPECT_THAT(Listed(field, E_MissionCategory::Challenge), ElementsAre(id));
    EXPECT_FALSE(field.Missions().IsCompleteAny(E_MissionCategory::Challenge));
    // Only the listed mission may count this kill. If 12 counted along with 11, it would be
    // complete at the top of the next round.
    field.KillSlime();
    EXPECT_TRUE(field.Missions().IsCompleteAny(E_MissionCategory::Challenge));
    EXPECT_TRUE(field.Run(field.Missions().CompleteAsync(field.Mission(id))));
  }
  EXPECT_EQ(notices, 2);
  field.BeginMissions();
  // The last mission of the group stays listed after its claim, even in the next battle, but no
  // longer counts as ready to claim.
  EXPECT_THAT(Listed(field, E_MissionCategory::Challenge), ElementsAre(12));
  EXPECT_FALSE(field.Missions().IsCompleteAny(E_MissionCategory::Challenge));
}

TEST(MissionManager, KillsReachTheStoreWithTheBattlesSaveAndEndWithItsRelease) {
  for (bool isSceneGone : {false, true}) {
    MissionField field;
    UseMissions(KillMission(1001, "Daily"));
    field.BeginMissions();
    field.KillSlime();
    // A kill changes only the live model. The stored count stays 0 until the battle saves.
    EXPECT_EQ(field.Stored(1001)->Current, 0);
    field->SaveRepositoryWithoutServer();
    EXPECT_EQ(field.Stored(1001)->Current, 1);
    // A battle can end by being cleared or by moving to another scene, and both ways must drop the
    // handlers.
    isSceneGone ? field->Clear() : field.Run(field->Field().ReleaseForSceneMove());
    EXPECT_FALSE(field.Missions().HandlerOf(1001));
  }
}

TEST(MissionManager, DaysAndWeeksBringNewMissionsAndExpiredOnesAreRefused) {
  for (bool isRunning : {true, false}) {
    MissionField field;
    UseMissions(KillMission(1, "Daily") + "," + KillMission(2, "Weekly") + "," + KillMission(3, "Challenge") + "," +
                KillMission(4, "CreateTime", 0, 0, R"(,"CheckTime":200000)"));
    field.BeginMissions();
    field.KillSlime();
    field->SaveRepositoryWithoutServer();
    // The days add up over the calls, 0, 1 and 8 in total. One round checks the time in the
    // running battle, the other begins the missions anew, and both must give the same counts.
    auto countsAfter = [&](int32_t days) {
      PassDays(days);
      isRunning ? field.Run(field.Missions().CheckMissionByTime()) : field.BeginMissions();
      return List<int32_t>{1, 2, 3, 4}.Select([&](int32_t id) { return field.Mission(id)->Current(); }).Items();
    };
    EXPECT_THAT(countsAfter(0), ElementsAre(1, 1, 1, 1));
    EXPECT_THAT(countsAfter(1), ElementsAre(0, 1, 1, 1));
    // Seven more days are sure to cross into a new week, so the weekly mission starts over too,
    // while the Challenge count stays.
    EXPECT_THAT(countsAfter(7), ElementsAre(0, 0, 1, 1));
    field.KillSlime();
    EXPECT_EQ(field.Mission(2)->Current(), 1);

    auto ended = field.Mission(4);
    EXPECT_TRUE(ended->IsComplete());
    EXPECT_FALSE(field.Missions().IsCompleteAny(E_MissionCategory::CreateTime));  // no badge leads to it
    // The mission is complete but its time has run out, so the claim is refused.
    EXPECT_FALSE(field.Run(field.Missions().CompleteAsync(ended)));
  }
}

TEST(MissionManager, EachMidnightOfASceneThatLastsForDaysBringsNewMissions) {
  MissionField field;
  // The event lasts exactly the day after the next UTC midnight, so it must show up in the second
  // round and in no other.
  const int64_t midnight = App::Ntp()->UtcNow().Date().AddDays(1).UnixMs();
  const std::string tomorrow = Format(R"(,"Start":{0},"End":{1})", midnight, midnight + 86'400'000);
  UseMissions(KillMission(1, "Daily") + "," + KillMission(1401, "Period", 0, 0, tomorrow));
  field.BeginMissions();
  for (int32_t day : {1, 2, 3}) {
    field.KillSlime();
    EXPECT_EQ(field.Mission(1)->Current(), 1) << day;
    const auto event = Listed(field, E_MissionCategory::Period);
    EXPECT_EQ(event.size(), day == 2 ? 1u : 0u) << day;
    if (day == 2) EXPECT_EQ(field.Mission(1401)->Current(), 1);
    PassDays(1);
    // Nothing calls the time check here: the running scene gets two seconds on the real clock to
    // notice the new day by itself.
    field.Run(Delay(2, Clock::Real));
    EXPECT_EQ(field.Mission(1)->Current(), 0) << day;
  }
  EXPECT_FALSE(field.Stored(1401));
}

TEST(MissionManager, ABattleThatHasEndedBeginsNothingOnceTheServersTimeIsKnown) {
  MissionField field;
  const int64_t now = App::Ntp()->UnixTimeMs();
  UseMissions(KillMission(1401, "Period", 0, 0, Format(R"(,"Start":{0},"End":{1})", now, now + 86'400'000)));
  field.BeginMissions();
  App::Ntp()->GetTimestamp();  // as a game does that comes back to the front
  // Has to wait for the time requested above, which leaves room to end the battle in between. The
  // event is within its period, so the check would have a reason to begin it.
  auto check = field.Missions().CheckMissionByTime();
  EXPECT_FALSE(check.IsDone());
  field->Clear();
  field.Run(check);
  EXPECT_FALSE(field.Missions().HandlerOf(1401));
}

TEST(MissionManager, AnEventIsIssuedOnceAlsoToThoseWhoPlayBeforeItBegins) {
  MissionField field;
  const int64_t start = App::Ntp()->UnixTimeMs() + 86'400'000;
  const std::string period = Format(R"(,"Start":{0},"End":{1})", start, start + 3 * 86'400'000);
  UseMissions(KillMission(1401, "Period", 0, 0, period) + "," + KillMission(1402, "Period", 0, 0, period));
  field.BeginMissions();
  field.BeginMissions();
  field.KillSlime();
  // The event starts a day from now, so beginning twice and killing leave nothing in the store.
  EXPECT_FALSE(field.Stored(1401));

  PassDays(2);
  field.BeginMissions();
  field.KillSlime();
  EXPECT_EQ(field.Mission(1402)->Current(), 1);

  // Five days have passed by now, and the event ended after four.
  PassDays(3);
  field.BeginMissions();
  EXPECT_FALSE(field.Stored(1401));
  // Puts the end 30 days later, so the event is open again, yet it must not be issued a second
  // time. The LL keeps 2,592,000,000 ms from overflowing an int.
  MissionMaster::Get(1401)->End += 30LL * 86'400'000;
  field.BeginMissions();
  EXPECT_THAT(Listed(field, E_MissionCategory::Period), ElementsAre());
}

TEST(MissionManager, SpecialMissionsFollowEachOtherForTenYears) {
  MissionField field;
  auto listed = [&] {
    field.BeginMissions();
    return Listed(field, E_MissionCategory::Period);
  };
  std::vector<int32_t> before = listed();
  for (int32_t days : {3, 14, 365, 8 * 365, 14}) {
    PassDays(days);
    const std::vector<int32_t> now = listed();
    ASSERT_FALSE(now.empty()) << days;
    // After 3 days the same missions are still up, while each of the longer steps must bring
    // others.
    EXPECT_EQ(now == before, days < 14);
    before = now;

    auto mission = field.Mission(now.front());
    mission->Set(mission->Data()->TargetValue());
    EXPECT_TRUE(field.Run(field.Missions().CompleteAsync(mission)));
    EXPECT_FALSE(field.Run(field.Missions().CompleteAsync(mission)));
    EXPECT_EQ(listed(), now);
    // Fetched again after the next battle began, the claimed mission must still refuse, so the
    // claim doesn't live in the old model alone.
    EXPECT_FALSE(field.Run(field.Missions().CompleteAsync(field.Mission(now.front()))));
  }
}

TEST(MissionManager, EveryKindThatCanCountHasARowAndLockedContentsHideTheirs) {
  MissionField field;
  std::set<std::string> kinds;
  for (auto& row : MissionMaster::GetList()) kinds.insert(row->MissionType);
  // Walks the enum by number up to UpgradeAbyss, so a kind added behind that one isn't checked
  // until this bound moves. EquipSkill is the one kind expected to have no row.
  for (int32_t number = 0; number <= int32_t(E_Mission::UpgradeAbyss); ++number) {
    const std::string kind(ToText(E_Mission(number)));
    EXPECT_EQ(kinds.contains(kind), kind != "EquipSkill") << kind;
  }
  field.BeginMissions();
  const auto daily = Listed(field, E_MissionCategory::Daily);
  EXPECT_THAT(daily, testing::IsSupersetOf({1001, 1002, 1003, 1005, 1010}));
  for (int32_t locked : {1004, 1006, 1007, 1008, 1009}) EXPECT_THAT(daily, testing::Not(testing::Contains(locked)));
}

TEST(MissionManager, WhatTheWindowHidesLightsNoBadge) {
  MissionField field;
  field.BeginMissions();
  int32_t told = 0;
  Subscriptions listening;
  listening.Add(field.Missions().OnNotifyMissionComplete().Subscribe([&](const Ref<UserMissionModel>&) { ++told; }));
  // The locked mission goes first: it has a handler and can be completed, but must give no badge
  // and no notice. It stays complete in the second round, where the open mission brings the only
  // notice.
  for (bool isLocked : {true, false}) {
    const auto mission = field.Mission(isLocked ? 1009 : 1001);
    mission->Set(mission->Data()->TargetValue());
    ASSERT_TRUE(mission->IsComplete());
    EXPECT_EQ(field.Missions().IsCompleteAny(E_MissionCategory::Daily), !isLocked);
    EXPECT_EQ(told, isLocked ? 0 : 1);
  }
}
