#pragma once
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "sample/battle/MonsterGroup.h"

/// Leads the squad from stop to stop, for ever: at each a wave of monsters comes, made of the groups on this node.
class Campaign : public Component {
public:
  static Campaign& Current();

  /// Counts up with each wave.
  const Reactive<int32_t>& Stage() const { return _stage; }
  /// The part of the wave that has fallen.
  const Reactive<float>& Progress() const { return _progress; }
  Observable<>& OnMonsterFall() { return _subjectFall; }

protected:
  void Awake() override;
  void Start() override;

private:
  Routine March();
  Routine Send(Handle<MonsterGroup> group);
  void Summon(const std::string& monster);
  void GoForStraggler();
  void CountFallen();
  void Celebrate();

  Handle<Node> _camp;
  std::vector<Handle<Node>> _stops;
  float _width = 8;        // of the line on which monsters appear …
  Vec2 _distance{13, 20};  // … and how far beyond the stop, from and to
  float _rest = 2;         // seconds after a wave
  float _patience = 15;    // seconds without a fallen monster, until the squad goes looking
  FIELDS(_camp, _stops, _width, _distance, _rest, _patience)

private:
  Reactive<int32_t> _stage = 0;
  Reactive<float> _progress = 0;
  Subject<> _subjectFall;
  int32_t _waveSize = 0, _fallen = 0;
};
