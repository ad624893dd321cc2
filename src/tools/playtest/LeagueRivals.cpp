#include "tools/playtest/LeagueRivals.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/data/league/LeagueRecords.h"
#include "domain/userdata/league/UserPvpUseCase.h"
#include "engine/core/Format.h"

void InviteLeagueRivals() {
  constexpr int32_t rivals = 5, firstDraw = 1;
  auto [year, week] = ProjectUtil::GetLeagueTime(App::Ntp()->UtcNow());
  auto kept = PvpSaveData::Load();
  if (kept->IsBattleValid(year, week, firstDraw)) return;
  auto draw = New<DataPvpBattleDTO>();
  for (int32_t i = 1; i <= rivals; ++i) {
    auto rival = New<DataPvpBattleEntityDTO>();
    rival->Data = New<UserPvpUseCase>()->GetMyPvpUserData();
    rival->Data->uid = rival->Data->nick = Format("Rival {0}", i);
    draw->Users.Add(rival);
  }
  kept->SetBattle(year, week, firstDraw, draw);
  kept->Save();
}
