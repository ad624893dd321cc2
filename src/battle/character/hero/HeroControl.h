#pragma once
#include <optional>

#include "engine/core/Routine.h"
#include "engine/core/Subject.h"
#include "engine/core/Vector.h"

class Collider;
class GoCharacterBase;
class GoCharacterHero;
class IHeroController;
class Node;
struct InputInfo;

/// Turns the player's finger into a hero's moves. By the player's option, a drag steers it like a stick (pad mode), or
/// a tap picks a foe or a place to walk to. A double touch dashes in both.
class HeroControl : public Object {
public:
  explicit HeroControl(Handle<GoCharacterHero> hero) : _hero(std::move(hero)) {}

  /// The ring under the hero that shows where the pad points; it may have none.
  void SetMark(Handle<Node> mark) { _controlMark = std::move(mark); }
  void ShowMark(bool isShown);
  void TurnMark();

  void On(Handle<IHeroController> controller);
  void Off();
  /// No longer hears the finger; all else stays.
  void StopListening();
  const Handle<IHeroController>& Controller() const { return _controller; }
  /// Between `Off` and the next `On`.
  bool IsTakenAway() const { return _isTakenAway; }
  bool IsTouching() const { return _isTouch; }

  /// Where the pad pointed last, in pad mode and once it has been used.
  std::optional<Vec3> SteeredDirection() const;
  void ForgetSteeredDirection() { _lastPadDirectionCheck = false; }

  bool IsPathMoving() const { return _coPathMove && _coPathMove->IsRunning(); }
  void StopPathMove();

private:
  struct Touch {
    bool IsStart = true;     ///< The next input is the first of a touch.
    bool IsPadMove = false;  ///< This touch has moved the hero.
    float SinceTargetSearch = 0;
    Vec3 Pick{0};  ///< The place that was tapped last.
  };

  void Steer(const InputInfo& input);
  void DashByTouch();
  void ReleasePad();
  void Tap(Vec3 screenPosition);
  static Handle<Collider> FoeAt(Vec3 point);
  void TurnOn(Handle<GoCharacterBase> foe);
  void WalkTo(Vec3 point);
  Routine PathMove(Vec3 point);
  void StopAll();

  Handle<GoCharacterHero> _hero;
  Handle<IHeroController> _controller;
  Handle<Node> _controlMark;
  Handle<Routine::State> _coPathMove;
  Subscriptions _disposableController;
  Touch _touch;
  Vec3 _lastPadDirection{0};
  bool _isPadMode = true, _isTouch = false, _lastPadDirectionCheck = false, _isTakenAway = false;
};
