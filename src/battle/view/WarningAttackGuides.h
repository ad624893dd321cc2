#pragma once
#include "engine/core/Task.h"
#include "engine/core/Tween.h"
#include "engine/render/components/LineRenderer.h"
#include "engine/render/components/TrailRenderer.h"
#include "engine/scene/Component.h"

/// Shows on the ground where an attack will go, until its owner hides it.
class WarningAttackGuideBase : public Component {
public:
  /// Has ended when it returns.
  virtual Task<> HideAsync();
  Observable<>& OnComplete() { return _subjectComplete; }
  /// Whether what it announces strikes within `margin` of this point.
  virtual bool Covers(Vec3 point, float margin) const = 0;
  /// From its end until what it has announced is over: a shot or a charge has yet to begin then.
  virtual float SecondsToPass() const { return 0.9f; }

  /// The way of a ray at a height of 0.5 that bounces `reflectCount` times at most. Where it meets nothing it goes on
  /// for `maxDistance` hundredths of a unit; with 0 it sees any distance, but the way ends at the last hit.
  static std::vector<Vec3> GetPathByRaycast(Vec3 pos, Vec3 direction, uint32_t layermask, int32_t reflectCount,
                                            std::string_view stopCastByTag, int32_t maxDistance);

private:
  Subject<> _subjectComplete;
};

/// A circle; its prefab is one unit across.
class WarningAttackGuideGround : public WarningAttackGuideBase {
public:
  /// From now on it lies under this one.
  void Follow(Handle<Node> whom);
  bool Covers(Vec3 point, float margin) const override;
  float SecondsToPass() const override { return 0.1f; }
};

/// The way of a shot, drawn anew whenever the shooter turns.
class WarningAttackGuideLine : public WarningAttackGuideBase {
public:
  /// `limitDistance` cuts a line that doesn't bounce; 0 is no limit.
  void Initialize(Handle<Node> shootTrm, float size, uint32_t layerMask, int32_t reflectCount, float customAngle,
                  float limitDistance);
  bool Covers(Vec3 point, float margin) const override;

  FIELDS(_lineRenderer)

private:
  Handle<LineRenderer> _lineRenderer;
  Subscription _aiming;
};

/// Runs ahead of somebody who is about to charge, and starts again whenever they turn within its time.
class WarningAttackGuideTrail : public WarningAttackGuideBase {
public:
  void Initialize(Handle<Node> shootTrm, float moveTime, float size, uint32_t layermask, int32_t maxDistance);
  Task<> HideAsync() override;
  bool Covers(Vec3 point, float margin) const override;

  FIELDS(_trailRenderer)

private:
  void Run(Vec3 from, Vec3 to, float moveTime);

  Handle<TrailRenderer> _trailRenderer;
  Vec3 _from{0}, _to{0};
  Subscription _aiming;
  std::optional<Tween> _tweener;
};
