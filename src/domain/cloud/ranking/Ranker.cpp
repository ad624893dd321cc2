/*
 * Answers who the player is for the score writers: uid from the account, nickname from the user
 * store, hero from the store or the running session. A config value decides whether the chosen
 * appearance goes before the hero in play.
 */
#include "domain/cloud/ranking/Ranker.h"

#include "base/App.h"
#include "base/device/UserAccount.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataRepository.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

namespace {
// Uid 0 means no hero and is never looked up.
Ref<UserCharacterEntity> OwnedHero(uint32_t uid) { return uid ? App::Repository()->Character()->Get(uid) : nullptr; }
}  // namespace

std::string Ranker::Uid() { return UserAccount::Load()->Uid; }

std::string Ranker::Nick() { return App::Repository()->User()->Get()->Nickname; }

bool Ranker::ShowsAppearance() { return GlobalConfigMaster::GetInt(E_GlobalConfig::RankerShowApperance) == 1; }

int32_t Ranker::StoredHeroId(bool prefersAppearance) {
  auto user = App::Repository()->User()->Get();
  auto hero = prefersAppearance ? OwnedHero(user->AppearanceCharacterUid) : nullptr;
  // Also reached when the appearance hero is set but no longer found among the owned ones.
  if (!hero) hero = OwnedHero(user->CurrentCharacterUid);
  return hero ? hero->HeroId : 0;
}

int32_t Ranker::ShownHeroId() {
  if (!App::Session()) return StoredHeroId(ShowsAppearance());
  // The session supplies the uid, but the hero behind it comes from the store; if it isn't there,
  // the hero in battle is shown.
  auto appearance = ShowsAppearance() ? OwnedHero(PlaySession::CurrentUser()->AppearanceCharacterUid()) : nullptr;
  return appearance ? appearance->HeroId : PlaySession::CurrentHero()->HeroId();
}
