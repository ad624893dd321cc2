#pragma once
#include <optional>

#include "engine/core/Routine.h"
#include "engine/core/Subject.h"
#include "engine/core/Vector.h"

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

  /// Hears this finger from now on, in the way that the player has chosen.
  void Listen(Handle<IHeroController> controller);
  const Handle<IHeroController>& Controller() const { return _controller; }

  /// Where the pad pointed last, in pad mode and once it has been used.
  std::optional<Vec3> SteeredDirection() const;
  void ForgetSteeredDirection() { _lastPadDirectionCheck = false; }

  /// Each dash is the hero's own until the player asks for it.
  void BeginDash() { _leadsDash = false; }
  /// After a dash: false where the player hasn't asked for it. Else the hero goes on to where they have sent it.
  bool LeadsOnAfterDash();

private:
  void Steer(const InputInfo& input);
  void Release(Vec3 screenPosition);
  void Tap(Vec3 screenPosition);
  /// A closed one that lies there: whoever taps it wants it, also where foes stand around it.
  static std::optional<Vec3> ChestAt(Vec3 point);
  /// The foremost whose figure the player looks at there, or else the nearest that stands beside the place.
  Handle<GoCharacterBase> FoeAt(Vec3 ground, Vec3 eye, Vec3 look) const;
  void TurnOn(Handle<GoCharacterBase> foe);
  void FightOn();
  void WalkTo(Vec3 point);
  Routine PathMove(Vec3 point);
  void DashOut();
  /// The player leads the hero away from where it stands.
  void Flee();
  /// Lasts until the blow that is announced there has fallen, and tells where it has missed the hero.
  Routine Escape(Vec3 leftPlace);
  /// It would run back under that blow.
  bool HasToStayAway() const;
  void GoBackToTheFight(bool findsTarget);
  Routine StandAside();

  Handle<GoCharacterHero> _hero;
  Handle<IHeroController> _controller;
  Handle<Node> _controlMark;
  Subscriptions _disposableController;
  Vec3 _lastPadDirection{0}, _pick{0};
  float _sinceTargetSearch = 0;
  Handle<Routine::State> _escape;
  bool _picksFoe = false, _leadsDash = false;
  bool _isPadMode = true, _isTouch = false, _isPadMove = false, _lastPadDirectionCheck = false;
};
