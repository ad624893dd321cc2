/*
 * Builds heroes, pets and supporters through one shared routine and keeps the lists of companions.
 * MakeAsync loads a prefab, places a copy in the battle world and initializes its character, and
 * the callers then register the result. Supporters stand both in their own list and among the
 * team's characters, while pets have just their own list. Subclasses hear of supporters through
 * two hooks.
 */
#include "battle/stage/teams/HeroTeam.h"

#include "base/App.h"
#include "battle/character/allies/GoCharacterPet.h"
#include "battle/character/allies/GoCharacterSupporter.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/NeutralManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/companion/DataCharacterSupporter.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "engine/scene/Prefab.h"
#include "framework/assets/IAssetLoader.h"
#include "master/define/CharacterEnums.h"

HeroTeam::~HeroTeam() = default;

Handle<HeroTeam> HeroTeam::Of(const GoCharacterHero& hero) {
  auto battle = BattleManager::Instance();
  // Heroes of any team but the neutral one belong to the player's side.
  if (hero.MyTeam() == E_Team::Neutral) return battle->NeutralManager();
  return battle->PlayerManager();
}

Handle<GoCharacterBase> HeroTeam::GetClosestCharacter(Handle<GoCharacterBase> self,
                                                      Handle<GoCharacterBase> exclusive) const {
  // Pets aren't in this list, so they are not found as the closest character.
  return ClosestLiving(_teams, self->GetNode().Position(), self.get(), exclusive.get());
}

// The arguments are taken by value, because the coroutine still uses them after its waits.
template <class Character, class Data>
Task<Handle<Character>> HeroTeam::MakeAsync(std::string folder, Ref<Data> data, Vec3 pos, std::string layer) {
  std::string path = folder + data->Prefab();
  auto prefab = co_await App::Loader()->LoadAsync<Prefab>(path);
  if (!prefab) throw std::runtime_error("there is no figure " + path);

  auto figure = prefab->Copy();
  // The height is dropped: (3, 2, 5) becomes (3, 0, 5).
  figure->SetPosition(pos * Vec3(1, 0, 1));  // beside a hero who is leaping, perhaps
  if (!layer.empty()) figure->SetLayer(layer);
  figure->SetParent(BattleManager::Instance()->WorldRoot().get());
  Handle<Character> character = figure->template Add<Character>();
  try {
    co_await character->InitializeAsync(data, _missileManager);
  } catch (...) {
    // The copy is already in the world by now, so a failed setup has to remove it before the error
    // goes on to the caller.
    figure->Destroy();
    throw;
  }
  co_return character;
}

Task<Handle<GoCharacterHero>> HeroTeam::MakeHeroAsync(Ref<DataCharacterHero> data, Vec3 pos, std::string layer) {
  return MakeAsync<GoCharacterHero>("Character/", data, pos, layer);
}

Task<Handle<GoCharacterPet>> HeroTeam::CreatePetAsync(Ref<DataCharacterPet> data, Vec3 pos) {
  auto pet = co_await MakeAsync<GoCharacterPet>("Pet/", data, pos, "");
  _pets.Add(pet);
  co_return pet;
}

Task<Handle<GoCharacterSupporter>> HeroTeam::CreateSupporterAsync(Ref<DataCharacterSupporter> data, Vec3 pos) {
  auto supporter = co_await MakeAsync<GoCharacterSupporter>("Pet/", data, pos, "");
  _supporters.Add(supporter);
  _teams.Add(supporter);
  // Called once both lists hold the supporter, so an override sees the complete team.
  SupporterJoined(supporter);
  co_return supporter;
}

void HeroTeam::RemovePet(Handle<GoCharacterPet> pet) {
  if (!pet) return;
  pet->StopLogic();
  pet->Stop();
  _pets.Remove(pet);
  pet->GetNode().Destroy();
}

void HeroTeam::RemoveSuppoter(Handle<GoCharacterSupporter> supporter) {
  if (!supporter) return;
  _supporters.Remove(supporter);
  _teams.Remove(supporter);
  // The supporter is off the lists by now but its figure still exists, so an override can use it.
  SupporterLeaves(supporter);
  supporter->ReleaseForDestroy();
  supporter->GetNode().Destroy();
}

Task<> HeroTeam::ReviveAsync(float rate, bool invincible) {
  // Copies are walked, since the lists may change during the waits. Members are revived one after
  // another, and those who aren't heroes are skipped here. Supporters follow in the second loop,
  // and pets are left out.
  for (auto& member : _teams.Copy()) {
    if (auto hero = dynamic_cast<GoCharacterHero*>(member.get())) co_await hero->ReviveAsync(rate, invincible);
  }
  for (auto& supporter : _supporters.Copy()) {
    if (supporter) co_await supporter->ReviveAsync();
  }
}
