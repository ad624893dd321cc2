#pragma once
#include <functional>

#include "domain/data/skill/DataHeroActiveSkill.h"
#include "engine/core/Cancellation.h"
#include "engine/core/Vector.h"

class DataMissileScript;
class GoCharacterBase;
class GoCharacterHero;
class Node;

struct HeroActiveSkillMaster;

/// Plays one cast of an active skill and is dropped afterwards. A kind tells what the cast does in `ProcessAsync`, and
/// what happens at the skill events of the hero's motion in `OnEventSkill`. It ends its waits when `IsStopped`.
class ActiveSkillPlayerBase : public Object {
public:
  /// The initialised player of a skill; null for a type that isn't cast.
  static Task<Ref<ActiveSkillPlayerBase>> GenerateAsync(Handle<GoCharacterHero> hero, Ref<DataHeroActiveSkill> data);

  const Ref<DataHeroActiveSkill>& Data() const { return _data; }
  bool IsPlaying() const { return _isPlaying; }
  /// Whether it ends when its button is let go.
  virtual bool IsHoldSkill() const { return false; }
  /// Otherwise the kind pays while it plays, and tells the passive skills itself.
  virtual bool IsUseStartMana() const { return true; }

  virtual Task<> InitializeAsync(Handle<GoCharacterHero> hero, Ref<DataHeroActiveSkill> data);
  /// Begins to listen to the hero's motions.
  void FirstSetting();
  /// The whole cast. Nothing of it stays, also when it has failed.
  Task<> PlayAsync();
  /// Asks the cast to end; it notices within a frame.
  virtual void Stop();

protected:
  /// `bone` is null where the event names none. Unless a kind says otherwise, the first one acts.
  virtual void OnEventSkill(Vec3 position, Handle<Node> bone);
  /// What the cast does once: it fires the skill's script, unless a kind says otherwise.
  virtual void Act(Vec3 position, Handle<Node> bone) { Shoot(position, bone, SkillRate()); }
  virtual Task<> ProcessAsync() = 0;

  bool IsStopped() const { return _isForceStop || _cancellationToken.IsCancelled() || !_hero; }
  const HeroActiveSkillMaster& Row() const;
  /// The skill's value as a factor.
  float SkillRate() const;
  /// One unit above the hero's feet.
  Vec3 ShootPosition() const;
  /// Turns the hero to its target, which may be null.
  Handle<GoCharacterBase> FaceTarget() const;
  /// Nothing without a script.
  void Shoot(Vec3 position, Handle<Node> bone, float damageRate) const;
  /// Plays the skill's motion, whose event acts; without one it acts at once.
  Task<> ActAsync();
  /// The one that the row's first text names.
  void ApplySecondTimeEffect(bool isShownAsSkill) const;
  /// Undoes something however the cast ends, the latest first.
  void AtEnd(std::function<void()> undo) { _undo.push_back(std::move(undo)); }
  /// For a kind that has more to do afterwards.
  void UndoAll();
  /// Subscribes until `UndoAll` or the end of the cast.
  template <class Stream, class Handler>
  void Listen(const Stream& stream, Handler handler) {
    AtEnd([link = stream.Subscribe(this, [this, handler](auto&&... values) mutable -> void {
      Ref<ActiveSkillPlayerBase> keep(this);
      if (_hero) handler(values...);
    })]() mutable { link.Dispose(); });
  }
  /// Puts the skill's own timed effect on the hero.
  void ApplySkillTimeEffect() const;
  /// Waits until the condition holds or the cast is stopped; after 3 s it cancels the cast.
  Task<> GuardAsync(std::function<bool()> isDone);

  CancellationSource _cancellationToken;
  Handle<GoCharacterHero> _hero;
  Ref<DataHeroActiveSkill> _data;
  Ref<DataMissileScript> _missileScript;  ///< Null where the skill names none.
  bool _isForceStop = false, _isShoot = false;

private:
  void StartSetting();
  void EndSetting();

  std::vector<std::function<void()>> _undo;
  bool _isPlaying = false;
  Subscription _disposeEvent;
  Subscriptions _autoStopDispose;
};
