#pragma once
#include "battle/character/effects/TimeEffectBase.h"

enum class E_DotDamageType : int32_t;
enum class E_TimeEffect : int32_t;
class DataTimeEffect;
class GoCharacterBase;

/// The timed effects on one character: decides which take hold and how they combine, and ages them.
class TimeEffectManager : public Object {
public:
  explicit TimeEffectManager(Handle<GoCharacterBase> targetCharacter);
  ~TimeEffectManager() override;

  static bool IsCC(E_TimeEffect type);
  /// Slows and damage over time.
  static bool IsDebuff(const DataTimeEffect& data);
  /// Crowd control and damage over time.
  static bool IsDebuff(E_TimeEffect type);
  static Ref<TimeEffectBase> Create(const DataTimeEffect& data);

  /// One that doesn't take hold leaves no trace.
  void Apply(const Ref<DataTimeEffect>& data);
  /// Each ends as if its time had run out.
  void Clear();
  void ClearDebuff();
  /// The bearer's life is over: they age no more, and no new one takes hold.
  void Stop();
  /// Its effects get icons on the screen.
  void ShowTimeEffectView(bool show) { _showTimeEffectView = show; }
  /// For bosses, who grow used to crowd control.
  void CheckRegistCC(bool check) { _checkRegistCC = check; }

  /// In the order of their coming.
  const List<Ref<TimeEffectBase>>& CurrentEffects() const { return _currentEffects; }
  /// Null where there is none.
  Ref<TimeEffectBase> First(E_TimeEffect type) const;
  /// Whether any of them hangs this effect on its bearer.
  bool ShowsVisual(const std::string& name) const;
  bool IsFreeze() const;
  bool IsStun() const;
  bool IsSnare() const;
  bool IsCantControlState() const { return IsStun() || IsFreeze(); }
  bool IsCCState() const { return IsCantControlState() || IsSnare(); }
  bool IsSilenceShootSE() const;
  bool IsStatusImmune() const;
  bool IsInvincibility() const;
  bool IsExistDotDamage(E_DotDamageType type) const { return _currentDotDamages >> uint32_t(type) & 1; }

private:
  struct CC_Counter {
    float Cooltime = 0;  ///< Seconds since the last one took hold.
    int32_t Count = 0;
  };

  bool Has(E_TimeEffect type) const { return _types >> uint32_t(type) & 1; }
  bool IsImmune(const DataTimeEffect& data) const;
  bool PassesChance(const DataTimeEffect& data) const;
  bool IsUsedTo(const DataTimeEffect& data) const;
  bool IsStackFull(const DataTimeEffect& data) const;
  void CountCC(const DataTimeEffect& data);
  void Remove(const Ref<TimeEffectBase>& effect, bool isOverwrite);
  void ReturnUnusedVisual(const std::string& name) const;
  void Update();
  void UpdateCacheValues();

  Handle<GoCharacterBase> _targetCharacter;
  List<Ref<TimeEffectBase>> _currentEffects;
  Map<int32_t, CC_Counter> _ccCountList;  // by the id of the effect's row
  uint64_t _types = 0;                    // a bit for each kind that is there
  uint32_t _currentDotDamages = 0;        // the same
  bool _showTimeEffectView = false, _checkRegistCC = false, _isStopped = false;
  Subscription _disposeUpdate;
};
