#pragma once
#include "engine/core/List.h"
#include "framework/util/SeedRandom.h"

enum class E_ItemType : int32_t;
class UserCharacterModel;
class UserDataModel;

/// The steps of progress that a player takes over weeks, each in an instant and for free. It works on
/// `App::Repository()`, and each step stores what it has changed. Its own draws are the same in every run.
class Career {
public:
  Career();

  void Grant(E_ItemType type, int32_t id, int64_t count);
  void GrantEveryItem(int64_t count);
  /// From the player's stage to the end of this world, with the experience of each stage.
  void ClearStagesThrough(int32_t world);
  void Ascend();

  /// Until the inventory holds so many.
  void CollectEquipment(int32_t pieces, int32_t highestGrade);
  /// Puts on the best piece of each kind, and levels it as far as its cap lets it.
  void WearBestEquipment(int32_t level);
  /// Raises what is worn by a grade, and by levels bought with rubies.
  void RefineWornEquipment(int32_t overLevel);
  void CollectRunes();
  void CollectHeroes(int32_t growLevel);
  void CollectPets();
  /// Awakens as often as the cards allow, and fills the slots with the best.
  void CollectSkills(int32_t highestGrade, int32_t cards, int32_t level);

  void Research(int32_t level);
  void BuyUpgrades(int32_t level);
  void RollHeroAbilities();
  /// Raises the hero in play, and makes the picks of a run.
  void Fight(int32_t heroLevel, int32_t picks);
  /// What a day of play leaves behind: spent energy and tickets, stamps, counters, a box, opened chests, a league week.
  void PlayADay();
  /// Takes on the missions, passes and challenges that are open, and saves the loadout as the first preset.
  void Settle();

private:
  /// Stores both models and builds the hero anew, with all that the stores give it by now.
  void Store();
  int32_t NextSeed();

  Ref<UserDataModel> _user;
  Ref<UserCharacterModel> _hero;
  Ref<SeedRandom> _random = New<SeedRandom>(1);
};
