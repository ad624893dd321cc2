#pragma once
#include "base/scene/SimplePool.h"
#include "battle/root/BattleEvents.h"
#include "battle/root/BattlePhase.h"
#include "battle/root/IBattleScreen.h"
#include "battle/root/IEffectIcons.h"
#include "domain/ports/SaveWays.h"
#include "domain/session/PlaySession.h"

enum class E_CommonMenu : int32_t;
class ActiveSkillRow;
class BattleCamera;
class BattleClock;
class BattleField;
class BattlePrefabCache;
class BattleTally;
class BattleTimeScaleController;
class BattleUtil;
class BuffAdsManager;
class CharacterHpLinkManager;
class DataCharacterHero;
class EnemyManager;
class EventPassManager;
class FieldDropManager;
class FieldOverlay;
class IHeroController;
class MissileManager;
class MissileSkillCooltimeManager;
class MissionManager;
class NeutralManager;
class OverlapAttackManager;
class PlayerManager;
class StageManager;
class WarningAttackGuideManager;
struct BattleDamageLog;

/// The root of one battle, through which everything on the field reaches everything else:
/// `BattleManager::Instance()->EnemyManager()`. Its scene owns it. `Field()` builds, starts and takes down what it
/// holds; until then the managers are null.
class BattleManager : public PlaySession, public BattleEvents, public SaveWays {
public:
  /// From a character's feet to where its shots start.
  static constexpr Vec3 DefalutShootPosUp{0, 1, 0};

  /// From the start of a battle's set-up until `Clear`.
  static const Handle<BattleManager>& Instance() { return _instance; }
  static bool IsExist() { return bool(_instance); }
  /// Whom the player controls in the running battle. Null also without a battle, and before it has heroes.
  static Handle<GoCharacterHero> PlayersHero();

  BattleManager();
  ~BattleManager() override;
  /// The scene has gone.
  void Clear();

  BattleField& Field() const { return *_field; }
  BattleTally& Tally() const { return *_tally; }
  BattleClock& Clock() const { return *_clock; }
  // There from the start, and empty until they are initialised.
  const Ref<MissionManager>& Mission() const { return _mission; }
  const Ref<::EventPassManager>& EventPassManager() const { return _eventPassManager; }

  // ---- Who is on the field
  const Ref<::PlayerManager>& PlayerManager() const { return _playerManager; }
  const Ref<::EnemyManager>& EnemyManager() const { return _enemyManager; }
  const Ref<::NeutralManager>& NeutralManager() const { return _neutralManager; }
  const Ref<::MissileManager>& MissileManager() const { return _missileManager; }
  const Ref<StageManager>& Stage() const { return _stage; }
  const Ref<FieldDropManager>& FieldDrop() const { return _fieldDrop; }
  const Ref<WarningAttackGuideManager>& WaringGuide() const { return _waringGuide; }
  const Ref<::OverlapAttackManager>& OverlapAttackManager() const { return _overlapAttackManager; }
  const Ref<CharacterHpLinkManager>& HpLinkManager() const { return _hpLinkManager; }
  const Ref<::MissileSkillCooltimeManager>& MissileSkillCooltimeManager() const { return _missileSkillCooltimeManager; }
  const Ref<BuffAdsManager>& BuffManager() const { return _buffManager; }
  const Ref<ActiveSkillRow>& ActiveSkills() const { return _activeSkills; }
  const Ref<::DataWorld>& DataWorld() const { return _dataWorld; }
  void SetDataWorld(Ref<::DataWorld> world) { _dataWorld = std::move(world); }
  /// Of the hero that the battle was opened with.
  Ref<DataCharacterHero> HeroMainData() const;

  // ---- Tools
  const Ref<BattleUtil>& Util() const { return _util; }
  const Ref<BattlePrefabCache>& PrefabCache() const { return _prefabCache; }
  const Ref<SimplePool>& EffectPool() const { return _effectPool; }
  const Ref<SimplePool>& OtherPool() const { return _otherPool; }
  const Ref<BattleTimeScaleController>& TimeScale() const { return _timeScale; }
  const Ref<IHeroController>& Controller() const { return _controller; }
  const Handle<BattleCamera>& Camera() const { return _camera; }
  /// The parent of the stage's objects and characters.
  Handle<Node> WorldRoot() const;
  /// The owner of what is to last as long as the battle's scene, and the host of its routines.
  const Handle<PlainBehaviour>& Mono() const { return _mono; }
  void PlayBgm() const;

  // ---- The screen. The two ports are never null; the overlay is where nobody watches.
  const Ref<IBattleScreen>& UI() const { return _ui; }
  const Ref<IEffectIcons>& TimeEffectView() const { return _timeEffectView; }
  const Handle<FieldOverlay>& Overlay() const { return _overlay; }
  void SetUI(Ref<IBattleScreen> screen) { _ui = std::move(screen); }
  void SetTimeEffectView(Ref<IEffectIcons> icons) { _timeEffectView = std::move(icons); }
  void SetOverlay(Handle<FieldOverlay> overlay) { _overlay = std::move(overlay); }
  /// The field is in front. Otherwise a menu covers it, and its camera is off.
  bool IsBattleScreenMode() const { return _isBattleScreenMode; }
  void SetBattleScreenMode(bool on);
  /// Lets the controlled hero dash and cast by itself, as far as the options say so.
  void CheckAutoButton();

  // ---- Where the battle stands
  BattlePhase Phase() const { return _phase; }
  /// Only a later phase can be entered.
  BattleTurn Enter(BattlePhase phase);
  /// For whoever has moved to another stage in the same scene, which is built from now on.
  BattleTurn PrepareAnew();
  bool IsBossRushMode() const { return _isBossRushMode; }

  // ---- Of the tally and the clock, for those on the field
  void AddCoin(int32_t coin, float addRate);
  int32_t GetComboBonus() const;
  int64_t Score() const;
  int32_t MonsterKill() const;
  int32_t MonsterKillCombo() const;
  float BattleTimeRate() const;
  /// Halts the play time, as during a boss's entrance.
  void SetPauseEvent(bool on);

  // ---- Saving
  // All begin with what is live in the battle.
  Task<bool> SaveRepository(bool showConnect, bool forceServer, bool fakeConnect) override;
  /// On the device, at once.
  void SaveRepositoryWithoutServer();
  /// From now on this battle writes nothing.
  void SetDisableSave() { _isDisableSave = true; }
  bool IsDisableSave() const { return _isDisableSave; }

  E_CommonMenu CurrentMenu;
  int32_t BreakCount = 0;
  List<Ref<BattleDamageLog>> BattleDamageLogs;

private:
  friend class BattleField;
  friend class BattleTurn;

  BattleTurn Go(BattlePhase phase);

  static inline Handle<BattleManager> _instance;

  Ref<::DataWorld> _dataWorld;
  Ref<BattleUtil> _util;
  Ref<BattlePrefabCache> _prefabCache;
  Ref<SimplePool> _effectPool, _otherPool;
  Ref<BattleTimeScaleController> _timeScale;
  Ref<IHeroController> _controller;
  Handle<BattleCamera> _camera;
  Handle<PlainBehaviour> _mono;

  Ref<::MissileManager> _missileManager;
  Ref<::EnemyManager> _enemyManager;
  Ref<::NeutralManager> _neutralManager;
  Ref<::PlayerManager> _playerManager;
  Ref<StageManager> _stage;
  Ref<FieldDropManager> _fieldDrop;
  Ref<WarningAttackGuideManager> _waringGuide;
  Ref<::OverlapAttackManager> _overlapAttackManager;
  Ref<CharacterHpLinkManager> _hpLinkManager;
  Ref<::MissileSkillCooltimeManager> _missileSkillCooltimeManager;
  Ref<BuffAdsManager> _buffManager;
  Ref<ActiveSkillRow> _activeSkills;

  Ref<BattleField> _field;
  Ref<BattleTally> _tally;
  Ref<BattleClock> _clock;
  Ref<MissionManager> _mission;
  Ref<::EventPassManager> _eventPassManager;

  Ref<IBattleScreen> _ui = New<IBattleScreen>();
  Ref<IEffectIcons> _timeEffectView = New<IEffectIcons>();
  Handle<FieldOverlay> _overlay;

  BattlePhase _phase = BattlePhase::Preparing;
  int32_t _turn = 0;
  bool _isBossRushMode = false, _isDisableSave = false, _isBattleScreenMode = true;
};
