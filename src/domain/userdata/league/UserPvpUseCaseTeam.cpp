/*
 * Gathers what other players get to see of the current player in the league and writes it to the
 * cloud database under the player's uid. GetMyPvpUserData reads the session's user and hero and
 * the growth use cases at the moment of the call, SetPvpUserData sends the result, and AutoUpload
 * does the same behind a server switch and a timestamp. Nothing is cached here, so an upload
 * carries the state at its start.
 */
#include "base/App.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/ranking/DB_PvpUserUseCase.h"
#include "domain/cloud/ranking/Ranker.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/league/LeagueRecords.h"
#include "domain/rules/score/Formula.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/ascend/UserAscendCharacterEntityExtension.h"
#include "domain/userdata/ascend/UserAscendCharacterRepository.h"
#include "domain/userdata/ascend/UserAscendCharacterUseCase.h"
#include "domain/userdata/ascend/UserAscendStatusModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeEntity.h"
#include "domain/userdata/ascend/UserAscendUpgradeModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeUseCase.h"
#include "domain/userdata/buff/UserBuffAdsRepository.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/league/UserPvpUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "domain/userdata/varkel/UserVarkelAbilityModel.h"
#include "domain/userdata/varkel/UserVarkelAbilityUseCase.h"
#include "domain/userdata/varkel/UserVarkelUpgradeEntity.h"
#include "domain/userdata/varkel/UserVarkelUpgradeModel.h"
#include "domain/userdata/varkel/UserVarkelUpgradeUseCase.h"
#include "master/define/E_TIMESTAMP.h"

namespace {
/// Others need to know the levels, not what they have cost.
template <class Entity, class Model>
List<Ref<Entity>> PublishedLevels(const List<Ref<Model>>& models) {
  // Entity is named by the caller and Model follows from the argument. The entries are new
  // objects, so a later level-up in a model doesn't reach a team that is still on its way.
  List<Ref<Entity>> levels;
  for (auto& model : models) {
    levels.Add(New<Entity>());
    levels.Last()->Id = model->Id();
    levels.Last()->Level = model->Level();
  }
  return levels;
}
}  // namespace

Ref<DataPlayerPVPDTO> UserPvpUseCase::GetMyPvpUserData() const {
  auto stores = App::Repository();
  auto user = PlaySession::CurrentUser();
  auto hero = PlaySession::CurrentHero();

  auto team = New<DataPlayerPVPDTO>();
  team->nick = user->NickName();
  team->uid = Ranker::Uid();
  // The rate is worked out for the hero now in play, the same one that goes first into Characters
  // below.
  team->battle_rate = App::Formula()->GetMyBattleRate(hero->DataCharacter());
  team->win = user->LeagueWin();
  team->lose = user->LeagueLose();
  team->pt = user->PlayTime();
  // Network time in milliseconds, so the stamp doesn't hang on the device's clock.
  team->ts = App::Ntp()->UnixTimeMs();
  team->ver = App::AppVersion();

  // The hero in play comes first. The last ascended character follows where GetLast finds one, so
  // the list has one or two entries.
  team->Characters.Add(UserAscendCharacterEntityExtension::Create(hero, user));
  if (auto ascended = New<UserAscendCharacterUseCase>()->GetLast()) {
    team->Characters.Add(UserAscendCharacterEntityExtension::Create(ascended, user));
  }
  auto ascension = New<UserAscendUpgradeUseCase>();
  team->AscendUpgrades = PublishedLevels<UserAscendUpgradeEntity>(ascension->GetAll());
  team->AscendStatus = PublishedLevels<UserAscendStatusEntity>(ascension->GetAllStatus());
  team->VarkelUpgrades = PublishedLevels<UserVarkelUpgradeEntity>(New<UserVarkelUpgradeUseCase>()->GetAll());
  // Only the ability slot now chosen is published, with its abilities as the model holds them.
  team->VarkelAbilities = New<UserVarkelAbilityUseCase>()->GetModel(user->CurrentAbilitySlot())->Abilities();
  for (auto& skill : New<UserMainSkillUseCase>()->GetHaveSkills(hero)) {
    team->HaveSkills.Add(skill->ToEntity());
  }
  team->BuffAds = stores->BuffAds()->GetAll();
  return team;
}

Task<> UserPvpUseCase::SetPvpUserData() {
  auto team = GetMyPvpUserData();
  co_await New<DB_PvpUserUseCase>()->SetPvpUserDataAsync(team->uid, team);
}

Task<> UserPvpUseCase::AutoUpload() {
  auto server = App::Firebase()->Remote()->GetCurrentSever();
  // Stops without server data, with the switch at 0, or while the player has no ascended
  // character. SetPvpUserData itself doesn't ask for any of these.
  if (!server || server->AutoLeagueUpload == 0 || App::Repository()->AscendCharacter()->GetAll().empty()) co_return;

  auto stamps = New<UserTimeStampUseCase>();
  // Offline it leaves before the stamp is set, so the turn isn't used up and a later call can try
  // again.
  if (!stamps->IsDue(E_TIMESTAMP::AUTO_LEAGUE_UPLOAD) || !ProjectUtil::IsNetworkable()) co_return;
  // Stamped before the upload is awaited: the stamp counts the attempt, and a call that comes in
  // meanwhile already finds it set.
  stamps->Stamp(E_TIMESTAMP::AUTO_LEAGUE_UPLOAD);
  co_await SetPvpUserData();
}
