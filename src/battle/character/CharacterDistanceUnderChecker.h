#pragma once

enum class E_Team : int32_t;
class GoCharacterBase;

/// Tells when living characters of a team come within a distance of a node, and when they leave or die.
class CharacterDistanceUnderChecker : public Object {
public:
  void Start(E_Team targetTeam, Handle<Node> parent, float checkDistance);
  /// Releases everybody it has seen, also those who never came near.
  void Dispose();

  Observable<Handle<GoCharacterBase>>& OnActive() { return _subjectActive; }
  Observable<Handle<GoCharacterBase>>& OnRelease() { return _subjectRelease; }

private:
  Map<Handle<GoCharacterBase>, bool> _activeList;
  Subject<Handle<GoCharacterBase>> _subjectActive, _subjectRelease;
  Subscription _dispose;
};
