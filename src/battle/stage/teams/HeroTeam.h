#pragma once
#include "battle/stage/teams/ITeamManager.h"
#include "engine/core/Task.h"

class DataCharacterHero;
class DataCharacterPet;
class DataCharacterSupporter;
class GoCharacterPet;
class GoCharacterSupporter;
class MissileManager;
class Node;

/// A side that is made of heroes with their pets and supporters: the player's and the neutral one. A skill that
/// summons takes its caster's, whichever that is: `HeroTeam::Of(hero)->CreatePetAsync(…)`.
///
/// A creation fails where the figure is missing or can't be set up; nothing of it stays then.
class HeroTeam : public ITeamManager {
public:
  ~HeroTeam() override;
  /// The side of the running battle for which the hero fights.
  static Handle<HeroTeam> Of(const GoCharacterHero& hero);

  const Members& Characters() const override { return _teams; }
  using ITeamManager::GetClosestCharacter;
  Handle<GoCharacterBase> GetClosestCharacter(Handle<GoCharacterBase> self,
                                              Handle<GoCharacterBase> exclusive = {}) const override;
  const List<Handle<GoCharacterPet>>& Pets() const { return _pets; }
  const List<Handle<GoCharacterSupporter>>& Supporters() const { return _supporters; }

  // The caller gives a new companion its master and its target, and starts it.
  Task<Handle<GoCharacterPet>> CreatePetAsync(Ref<DataCharacterPet> data, Vec3 pos);
  Task<Handle<GoCharacterSupporter>> CreateSupporterAsync(Ref<DataCharacterSupporter> data, Vec3 pos);
  // These destroy it; one that has gone is ignored.
  void RemovePet(Handle<GoCharacterPet> pet);
  void RemoveSuppoter(Handle<GoCharacterSupporter> supporter);

  /// The heroes get up with this share of their hit points, and the supporters with all of theirs.
  Task<> ReviveAsync(float rate, bool invincible);

protected:
  explicit HeroTeam(Handle<MissileManager> missileManager) : _missileManager(std::move(missileManager)) {}

  /// Set up, but in no list yet. An empty layer leaves that of the figure.
  Task<Handle<GoCharacterHero>> MakeHeroAsync(Ref<DataCharacterHero> data, Vec3 pos, std::string layer = "");
  virtual void SupporterJoined(Handle<GoCharacterSupporter> supporter) {}
  virtual void SupporterLeaves(Handle<GoCharacterSupporter> supporter) {}

  Members _teams;  ///< Heroes and supporters.
  List<Handle<GoCharacterPet>> _pets;
  List<Handle<GoCharacterSupporter>> _supporters;

private:
  template <class Character, class Data>
  Task<Handle<Character>> MakeAsync(std::string folder, Ref<Data> data, Vec3 pos, std::string layer);

  Handle<MissileManager> _missileManager;
};
