#pragma once

enum class E_DotDamageType : int32_t;
class DataTimeEffect;
class GoCharacterBase;
class TimeEffectManager;

/// One timed effect on one character: its life, its visuals and the effect that comes with it. The kinds add what it
/// does. It ages in the time of its bearer's team.
class TimeEffectBase : public Object {
public:
  TimeEffectBase();
  ~TimeEffectBase() override;

  const Ref<DataTimeEffect>& Data() const { return _data; }
  Observable<>& OnComplete() { return _subjectComplete; }
  /// Ends it as if its time had run out.
  void ForceRelease();

protected:
  friend class TimeEffectManager;

  virtual void Initialize(Handle<TimeEffectManager> manager, Ref<DataTimeEffect> data, Handle<GoCharacterBase> target);
  /// True where it has absorbed another application of its kind.
  virtual bool Merge(const Ref<DataTimeEffect>& data) { return false; }
  virtual void Apply();
  /// With `isOverwrite` a newer one takes its place.
  virtual void OnDestroy(bool isOverwrite);
  virtual void OnUpdate();
  /// The effect that comes with it is applied once, at the start.
  virtual bool AutoExecuteAddSkill() const { return true; }
  virtual std::optional<E_DotDamageType> DotDamageType() const { return std::nullopt; }
  void ExecuteAddSkill();

  Handle<GoCharacterBase> _target;
  float _curLifeTime = 0;
  bool _flagComplete = false;

private:
  Task<> AttachEffectAsync();

  Ref<DataTimeEffect> _data;
  Handle<TimeEffectManager> _manager;
  bool _showCreateEffect = true, _isBoss = false;
  Subject<> _subjectComplete;
};
