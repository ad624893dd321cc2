#pragma once
#include "engine/core/Subject.h"

enum class E_EquipSlot : int32_t;
enum class E_SpecialGameMode : int32_t;
class DataShop;
class DataWorld;
class GoCharacterHero;
class UserMainSkillModel;
struct UserCharacterRandomAbility;

/// The news of a battle, for missions, skills, logs and the screen: how the fight goes, and what the player has done in
/// the windows. `BattleManager` has them as its own.
class BattleEvents {
public:
  // ---- The course of the battle
  Observable<>& OnGameStart() { return _subjectGameStart; }
  Observable<>& OnBattleClear() { return _subjectBattleClear; }
  Observable<>& OnBattleClearAfter() { return _subjectBattleClearAfter; }
  Observable<>& OnGameOver() { return _subjectGameOver; }
  Observable<>& OnGameEnd() { return _subjectGameEnd; }
  Observable<E_SpecialGameMode>& OnPlaySpecialMode() { return _subjectPlaySpecialMode; }
  /// The field is in front, or a menu has covered it.
  Observable<bool>& OnBattleScreen() { return _subjectBattleCameraOn; }
  /// Each second of game time.
  Observable<>& OnUpdateSec() { return _subjectUpdateSec; }
  void SendGameStart() { _subjectGameStart.Send(); }
  void SendBattleClear() { _subjectBattleClear.Send(); }
  void SendBattleClearAfter() { _subjectBattleClearAfter.Send(); }
  void SendGameOver() { _subjectGameOver.Send(); }
  void SendGameEnd() { _subjectGameEnd.Send(); }
  void SendPlaySpecialMode(E_SpecialGameMode mode) { _subjectPlaySpecialMode.Send(mode); }

  // ---- The ends that the field finds. Whoever runs the battle's flow takes it from there.
  /// The last wave is beaten, and a hero lives.
  Observable<>& OnStageComplete() { return _subjectStageComplete; }
  /// The last hero has fallen, outside the league.
  Observable<>& OnAllDead() { return _subjectAllDead; }
  /// In each frame at or past the stage's limit, until the clock is stopped.
  Observable<>& OnTimeUp() { return _subjectTimeUp; }

  // ---- Gains
  Observable<int32_t>& OnGetCoin() { return _subjectGetCoin; }
  Observable<int32_t>& OnGetScore() { return _subjectGetScore; }
  Observable<>& OnGetHeroExp() { return _subjectGetHeroExp; }
  Observable<int32_t>& OnCharacterLevel() { return _subjectCharacterLevelUp; }
  Observable<int32_t>& OnMonsterCombo() { return _subjectMonsterCombo; }
  /// From 0 to 1.
  Observable<float>& OnStageProgress() { return _subjectStageProgress; }
  void SendCharacterLevelUp(int32_t level) { _subjectCharacterLevelUp.Send(level); }

  // ---- What the player has done in the windows, sent when the user's data holds it
  Observable<Ref<DataWorld>>& OnFastClear() { return _subjectFastClear; }
  Observable<E_EquipSlot, int32_t>& OnUpgradeEquip() { return _subjectUpgradEquip; }
  Observable<E_EquipSlot>& OnCheckedEquipSlot() { return _subjectCheckedEquipSlot; }
  Observable<int32_t>& OnUpgradeAscend() { return _subjectUpgradeAscend; }
  Observable<int32_t>& OnEquipFusion() { return _subjectFusionEquip; }
  Observable<Ref<DataShop>>& OnBuyShop() { return _subjectBuyShop; }
  Observable<int32_t>& OnGradeUpEquip() { return _subjectGradeUpEquip; }
  Observable<>& OnShopOpen() { return _subjectOpenShop; }
  Observable<>& OnEquipRewnewal() { return _subjectEquipRenewal; }
  Observable<int32_t>& OnVarkelUpgrade() { return _subjectVarkelUpgrade; }
  Observable<int32_t>& OnAscendStatus() { return _subjectAscendStatus; }
  Observable<int32_t>& OnUpgradeCharacterGrowLevel() { return _subjectUpgradeCharacterGrowLevel; }
  Observable<int32_t>& OnUpgradeEquipRubyLevel() { return _subjectUpgradeEquipRuby; }
  Observable<int32_t>& OnSkillUpgrade() { return _subjectMainSkillUpgrade; }
  Observable<>& OnSkillUpdate() { return _subjectMainSkillUpdate; }
  Observable<Ref<UserMainSkillModel>>& OnSkillAwaken() { return _subjectMainSkillAwaken; }
  Observable<Ref<UserCharacterRandomAbility>>& OnSelectRandomAbility() { return _subjectSelectRandomAbility; }
  // The offer's level, and its rerolls so far.
  Observable<int32_t, int32_t>& OnRandomAbilityRerollGem() { return _subjectRandomAbilityRerollGem; }
  Observable<int32_t, int32_t>& OnRandomAbilityRerollCount() { return _subjectRandomAbilityReroll; }
  Observable<int32_t, int32_t>& OnSpecialAbilityRerollCount() { return _subjectSpecialAbilityReroll; }
  Observable<bool>& OnAutoBattleToggle() { return _subjectAutoBattleToggle; }
  Observable<bool>& OnAutoSkillToggle() { return _subjectAutoSkillToggle; }

  void SendFastClear(Ref<DataWorld> world) { _subjectFastClear.Send(std::move(world)); }
  void SendUpgradeEquip(E_EquipSlot slot, int32_t level) { _subjectUpgradEquip.Send(slot, level); }
  /// Takes the slot's "new" mark off first.
  void SendCheckedEquipSlot(E_EquipSlot slot);
  void SendUpgradeAscend(int32_t level) { _subjectUpgradeAscend.Send(level); }
  void SendEquipFusion(int32_t count) { _subjectFusionEquip.Send(count); }
  void SendBuyShop(Ref<DataShop> shop) { _subjectBuyShop.Send(std::move(shop)); }
  void SendGradeUpEquip(int32_t grade) { _subjectGradeUpEquip.Send(grade); }
  void SendShopOpen() { _subjectOpenShop.Send(); }
  void SendChangeEquipSkill() { _subjectChangeEquipSkill.Send(); }
  void SendEquipRenewal() { _subjectEquipRenewal.Send(); }
  void SendVarkelUpgrade(int32_t id) { _subjectVarkelUpgrade.Send(id); }
  void SendAscendStatus(int32_t id) { _subjectAscendStatus.Send(id); }
  void SendUpgradeCharacterGrowLevel(int32_t level) { _subjectUpgradeCharacterGrowLevel.Send(level); }
  void SendUpgradeEquipRubyLevel(int32_t level) { _subjectUpgradeEquipRuby.Send(level); }
  void SendSkillUpgrade(int32_t level) { _subjectMainSkillUpgrade.Send(level); }
  void SendSkillUpdate() { _subjectMainSkillUpdate.Send(); }
  void SendSkillAwaken(Ref<UserMainSkillModel> skill) { _subjectMainSkillAwaken.Send(std::move(skill)); }
  void SendSelectRandomAbility(Ref<UserCharacterRandomAbility> pick) { _subjectSelectRandomAbility.Send(pick); }
  void SendRandomAbilityRerollGem(int32_t level, int32_t count) { _subjectRandomAbilityRerollGem.Send(level, count); }
  void SendRandomAbilityRerollCount(int32_t level, int32_t count) { _subjectRandomAbilityReroll.Send(level, count); }
  void SendSpecialAbilityRerollCount(int32_t level, int32_t count) { _subjectSpecialAbilityReroll.Send(level, count); }
  void SendAutoBattleToggle(bool on) { _subjectAutoBattleToggle.Send(on); }
  void SendAutoSkillToggle(bool on) { _subjectAutoSkillToggle.Send(on); }

  // ---- For those who keep something of the player's beside the stores
  /// Just before each save: the moment to write it back.
  Observable<>& OnSaving() { return _subjectSaving; }
  /// The field has been emptied for a change of scene.
  Observable<>& OnReleased() { return _subjectReleased; }

  // ---- Nothing raises these at present.
  Observable<>& OnPause() { return _subjectPause; }
  Observable<>& OnContinue() { return _subjectContinue; }
  Observable<>& OnReleaseForSceneMove() { return _subjectReleaseForSceneMove; }
  Observable<int32_t>& OnDecreaseSoul() { return _subjectDeceaseCoin; }
  Observable<Handle<GoCharacterHero>>& OnSwapCharacter() { return _subjectSwap; }

private:
  friend class BattleClock;
  friend class BattleField;
  friend class BattleManager;
  friend class BattleSaver;
  friend class BattleTally;

  Subject<> _subjectGameStart, _subjectBattleClear, _subjectBattleClearAfter, _subjectGameOver, _subjectGameEnd,
      _subjectUpdateSec, _subjectStageComplete, _subjectAllDead, _subjectTimeUp, _subjectGetHeroExp, _subjectOpenShop,
      _subjectChangeEquipSkill, _subjectEquipRenewal, _subjectMainSkillUpdate, _subjectSaving, _subjectReleased,
      _subjectPause, _subjectContinue, _subjectReleaseForSceneMove;
  Subject<int32_t> _subjectGetCoin, _subjectGetScore, _subjectCharacterLevelUp, _subjectMonsterCombo,
      _subjectUpgradeAscend, _subjectFusionEquip, _subjectGradeUpEquip, _subjectVarkelUpgrade, _subjectAscendStatus,
      _subjectUpgradeCharacterGrowLevel, _subjectUpgradeEquipRuby, _subjectMainSkillUpgrade, _subjectDeceaseCoin;
  Subject<int32_t, int32_t> _subjectRandomAbilityRerollGem, _subjectRandomAbilityReroll, _subjectSpecialAbilityReroll;
  Subject<bool> _subjectBattleCameraOn, _subjectAutoBattleToggle, _subjectAutoSkillToggle;
  Subject<float> _subjectStageProgress;
  Subject<E_SpecialGameMode> _subjectPlaySpecialMode;
  Subject<E_EquipSlot, int32_t> _subjectUpgradEquip;
  Subject<E_EquipSlot> _subjectCheckedEquipSlot;
  Subject<Ref<DataWorld>> _subjectFastClear;
  Subject<Ref<DataShop>> _subjectBuyShop;
  Subject<Ref<UserMainSkillModel>> _subjectMainSkillAwaken;
  Subject<Ref<UserCharacterRandomAbility>> _subjectSelectRandomAbility;
  Subject<Handle<GoCharacterHero>> _subjectSwap;
};
