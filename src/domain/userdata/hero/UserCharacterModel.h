#pragma once
#include "domain/data/hero/HeroAbilitySources.h"
#include "engine/core/Subject.h"
#include "framework/util/LevelTable.h"

enum class E_EquipSlot : int32_t;
enum class E_EquipType : int32_t;
enum class E_MainSkillSlot : int32_t;
class DataCharacterAbility;
class DataCharacterHero;
class DataMainSkill;
class DataRewardItem;
struct HeroMaster;
struct UserAbilityRerolls;
class UserAscendStatusModel;
class UserAscendUpgradeModel;
struct UserCharacterEntity;
struct UserCharacterRandomAbility;
class UserEquipModel;
class UserPetModel;
class UserVarkelUpgradeModel;

/// One owned hero with all that it wears, has picked and is granted. Every change goes through it, so that the stats in
/// `DataCharacter` stay right. `UserCharacterUseCase` makes it and stores it back.
/// In the lists of slots an empty slot is a null entry.
class UserCharacterModel : public Object {
public:
  using Abilities = HeroAbilitySources::Abilities;
  using EquipSlots = List<Ref<UserEquipModel>>;
  using PetSlots = List<Ref<UserPetModel>>;
  using Picks = List<Ref<UserCharacterRandomAbility>>;
  using AscendUpgrades = List<Ref<UserAscendUpgradeModel>>;
  using AscendStatuses = List<Ref<UserAscendStatusModel>>;
  using VarkelUpgrades = List<Ref<UserVarkelUpgradeModel>>;
  using MainSkills = List<Ref<DataMainSkill>>;

  /// The picks come from `entity`, not from `sources`.
  UserCharacterModel(const Ref<UserCharacterEntity>& entity, const EquipSlots& equips, const PetSlots& pets,
                     const EquipSlots& runes, HeroAbilitySources sources);
  /// Becomes what the constructor would make of these. Those who listen stay.
  void Reset(const Ref<UserCharacterEntity>& entity, const EquipSlots& equips, const PetSlots& pets,
             const EquipSlots& runes, HeroAbilitySources sources);

  /// `ChangeHero` replaces it.
  const Ref<DataCharacterHero>& DataCharacter() const { return _dataCharacter; }
  uint32_t Uid() const { return _uid; }
  int32_t HeroId() const;
  int32_t Grade() const;
  /// Of the last ascension, in Unix milliseconds; 0 for none.
  int64_t AscendTs() const { return _ascendTs; }
  Ref<UserCharacterEntity> ToEntity() const;

  /// Goes on as another owned hero with its own grow level, but with this level, loadout and picks. `appearance` may be
  /// null.
  void ChangeHero(const Ref<UserCharacterEntity>& target, const Ref<UserCharacterEntity>& appearance);
  Observable<>& OnChangeHero() { return _subjectChangeHero; }
  /// The hero whose look is shown.
  int32_t CurrentHeroId() const { return _currentHeroId; }
  void SetAppearance(int32_t heroId);
  void UnAppearance();
  /// Back to level 1 without picks. It changes what is stored, not the stats: `UserCharacterUseCase::Renew` does that.
  void ResetForAscend();

  int32_t Level() const { return _level; }
  int32_t MaxLevel() const;
  bool IsMaxLevel() const { return _level >= MaxLevel(); }
  /// All that was gained since level 1.
  uint32_t Exp() const { return _exp; }
  LevelTable::Result GetLevelInfo() const { return _levelTable.Calculate(_exp); }
  /// Adds the hero's bonus to it. Tells whether a level was gained.
  bool AddExp(int32_t exp);
  void SetExp(uint32_t exp);
  void LevelUp();
  /// Sends each new level.
  Observable<int32_t>& OnLevelUp() { return _subjectLevelup; }
  /// Sends the change, without the bonus.
  Observable<int32_t>& OnUpdateExp() { return _subjectExp; }

  int32_t GrowLevel() const { return _growLevel; }
  bool IsMaxGrowLevel() const;
  /// The caller pays. Does nothing at the cap.
  void GrowLevelUp();
  /// What the grow levels have cost.
  List<Ref<DataRewardItem>> GetUsedItem() const;
  /// Sends the hero's id and its new grow level.
  Observable<int32_t, int32_t>& OnGrowLevelUp() { return _subjectGrowLevelup; }

  const EquipSlots& Equips() const { return _equips; }
  Ref<UserEquipModel> GetEquip(E_EquipSlot slot) const { return _equips[size_t(slot)]; }
  /// False where the piece doesn't fit the slot.
  bool SetEquip(E_EquipSlot slot, Ref<UserEquipModel> newEquip);
  bool IsSlotEmpty(E_EquipType type) const;
  /// Of the pieces that can be levelled.
  int32_t GetEquipLevelAvg() const;
  /// Sends the piece taken off, which may be null, and the one put on.
  Observable<Ref<UserEquipModel>, Ref<UserEquipModel>>& OnEquipChange() { return _subjectEquipChanged; }

  static int32_t RuneSlotCount();
  const EquipSlots& Runes() const { return _runes; }
  Ref<UserEquipModel> GetEquipRune(int32_t slot) const { return _runes[slot]; }
  /// A rune that is worn already trades places with that of the slot.
  void ChangeRune(int32_t slot, Ref<UserEquipModel> rune);
  void UnEquipRune(int32_t slot);
  /// After a worn rune's level has changed.
  void UpdateRune(const Ref<UserEquipModel>& rune);
  bool IsExistRuneByGroupId(int32_t groupId, int32_t excludeSlot) const;

  const PetSlots& Pets() const { return _pets; }
  List<int32_t> PetIds() const;
  /// A pet that is carried already trades places with that of the slot.
  void ChangePet(Ref<UserPetModel> pet, int32_t slot);
  void UnEquipPet(int32_t slot);
  /// After a carried pet's level has changed.
  void UpdatePet();

  /// Takes the slots of a preset; the stats follow with the `ChangeHero` that must come next.
  void ResetForPreset(EquipSlots equips, PetSlots pets, EquipSlots runes);

  /// The abilities picked in this run: the special ones, and all others.
  const Abilities& SelectAbilitySkills() const { return _sources.RandomPicks; }
  const Abilities& SelectSpecialAbilitySkills() const { return _sources.SpecialPicks; }
  /// The same as they are stored.
  Picks SelectAbilitySkillsForDTO() const;
  Picks SelectSpecialAbilitySkillsForDTO() const;
  /// `group` is an `E_RandomAbilityTableType`; special picks aren't counted.
  int32_t GetSelectAbilityCount(int32_t group) const;
  int32_t SelectAbilitySkillCount() const;
  int32_t SelectAbilitySkillBonusCount() const;
  /// Whether a further pick could bring nothing.
  bool IsRandomAbilityMax() const;
  void AddSelectRandomAbility(Ref<UserCharacterRandomAbility> ability);
  /// Of this group's offer that is still open: its pick ends them.
  Ref<UserAbilityRerolls> OpenRerolls(int32_t group) const;
  void AddReroll(int32_t group, bool isPaid);
  /// Replaces the picks (null for none) without telling `DataCharacter`.
  void InitializeSelectRandomAbility(const Picks& randomAbility);

  void UpdateAllCharacterAbility(const Abilities& abilities);
  void UpdateLabAbility(const Abilities& abilities);
  void UpdateAccountAbility(const Abilities& abilities);
  void UpdateVarkelAbility(const Abilities& abilities);
  void UpdateBuffAbility(const Abilities& abilities);
  void UpdateAscendUpgrade(const AscendUpgrades& upgrades, const AscendStatuses& status);
  void UpdateVarkelUpgrade(const VarkelUpgrades& upgrades);
  void UpdateUpgrades(const AscendUpgrades& ascends, const AscendStatuses& ascendstatus, const VarkelUpgrades& varkel);
  /// The equipped main skills, of all slots or of one, and all that are owned.
  void UpdateMainAbility(const MainSkills& skills, const MainSkills& haveSkills);
  void UpdateMainAbility(E_MainSkillSlot slot, const MainSkills& skills, const MainSkills& haveSkills);

private:
  void InitializeData(const Ref<HeroMaster>& master);
  void UpdateUpgradesFromStores();
  /// The experience may be that of a higher level than upgrades allow.
  void LimitLevel();

  Ref<DataCharacterHero> _dataCharacter;
  uint32_t _uid = 0, _exp = 0;
  int32_t _level = 0, _growLevel = 0, _currentHeroId = 0;
  int64_t _ascendTs = 0;
  LevelTable _levelTable;

  EquipSlots _equips, _runes;
  PetSlots _pets;
  Picks _userSelectAbilitySkills;
  List<Ref<UserAbilityRerolls>> _openRerolls;
  HeroAbilitySources _sources;

  Subject<int32_t> _subjectLevelup, _subjectExp;
  Subject<int32_t, int32_t> _subjectGrowLevelup;
  Subject<> _subjectChangeHero;
  Subject<Ref<UserEquipModel>, Ref<UserEquipModel>> _subjectEquipChanged;
};
