#pragma once
#include "battle/stage/gimmicks/GoGimmickBase.h"
#include "engine/core/Subject.h"
#include "engine/physics/Collider.h"
#include "engine/physics/SphereCollider.h"
#include "master/define/CharacterEnums.h"

/// A sphere that knows who of one team stands in it, for skills that act on an area. The neutral team's takes
/// everybody.
class GoGimmickAreaField : public GoGimmickBase {
  Handle<SphereCollider> _collider;
  FIELDS(_collider)

public:
  /// Seconds of the team's time.
  Task<> InitializeAsync(E_Team applyTeam, float lifetime, float repeatTime);
  void SetRadius(float radius) { _collider->SetRadius(radius); }
  /// All who are inside leave; there is no end event.
  void Release();

  /// Not for one who becomes active inside, though that one is listed.
  Observable<Handle<GoCharacterBase>>& OnEnter() { return _subjectEnter; }
  Observable<const List<Handle<GoCharacterBase>>&>& OnStayRepeat() { return _subjectStay; }
  Observable<Handle<GoCharacterBase>>& OnExit() { return _subjectExit; }
  /// Its time is over, and everybody has left.
  Observable<>& OnEnd() { return _subjectEnd; }

private:
  void OnDestroy() override { Release(); }
  Handle<GoCharacterBase> Considered(const Collider& other) const;
  Handle<GoCharacterBase> Admit(const Collider& other);
  void CountTime(float lifetime, float repeatTime);

  E_Team _applyTeam = E_Team::Player;
  List<Handle<GoCharacterBase>> _applyCharacters;
  float _age = 0, _sinceRepeat = 0;
  Subscriptions _disposables;
  Subject<Handle<GoCharacterBase>> _subjectEnter, _subjectExit;
  Subject<const List<Handle<GoCharacterBase>>&> _subjectStay;
  Subject<> _subjectEnd;
};
