/*
 * Runs an endless round of waves. One routine moves the camp to the next stop, starts a spawning
 * routine for each group and waits until the counted falls reach the wave's size. The count comes
 * by event: each monster is subscribed to in the arena's OnFirstEnter, and its falls end up in
 * CountFallen. Start must run before monsters enter, or their falls go uncounted and the wave
 * never ends.
 */
#include "sample/battle/Campaign.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/path/PathGrid.h"
#include "sample/battle/Arena.h"
#include "sample/battle/Props.h"
#include "sample/sounds/SoundBox.h"

namespace {
Handle<Campaign> running;
}

Campaign& Campaign::Current() { return *running; }

void Campaign::Awake() { running = this; }

void Campaign::Start() {
  Arena::Current().OnFirstEnter().Subscribe(this, [this](Handle<Fighter> fighter) {
    if (fighter->GetSide() == Side::Monsters) fighter->OnFall().Subscribe(this, [this] { CountFallen(); });
  });
  StartRoutine(March());
}

Routine Campaign::March() {
  for (size_t stop = 0;; stop = (stop + 1) % _stops.size()) {
    _camp->SetPosition(_stops[stop]->Position());
    _stage.Set(_stage + 1);
    _waveSize = _fallen = 0;
    _progress.Set(0);
    for (auto& group : GetNode().GetAll<MonsterGroup>()) {
      // Planned monsters count at once, not when they appear, so the wave can't end between two
      // arrivals. Groups of 10 and 5 make 15.
      _waveSize += group->Count;
      StartRoutine(Send(group));
    }
    while (_fallen < _waveSize) {
      const double end = Time::Now() + _patience;
      // Each fall ends the wait, so the patience starts anew from there.
      co_await Until([this, end, before = _fallen] { return _fallen != before || Time::Now() >= end; });
      if (Time::Now() >= end) GoForStraggler();
    }
    Celebrate();
    co_await Delay(_rest);
  }
}

Routine Campaign::Send(Handle<MonsterGroup> group) {
  co_await Delay(group->Delay);
  for (int32_t i = 0; i < group->Count; ++i) {
    Summon(group->Monster);
    co_await Delay(group->Every);
  }
}

void Campaign::Summon(const std::string& monster) {
  Random& luck = Random::Shared();
  // A width of 8 gives x from -4 to 4 around the camp.
  const Vec3 place(luck.Range(-_width, _width) * 0.5f, 0, luck.Range(_distance.x, _distance.y));
  // Where even the big ones can stand.
  const PathSpot spot = PathGrid::Active()->Graph("Large").NearestWalkable(_camp->Position() + place);
  Handle<Node> node = Props::Rent(monster, spot.Position);
  // Turned before it is activated, because activation lets Fighter::OnEnable enter it into the
  // arena.
  node->SetForward(-Forward);
  node->SetActive(true);
}

void Campaign::GoForStraggler() {
  constexpr float near = 4;
  auto& monsters = Arena::Current().Fighters(Side::Monsters);
  // For a monster at z 30 the camp goes to z 26, in the middle of the field. If none stands in the
  // arena yet, it stays.
  if (!monsters.empty()) _camp->SetPosition({0, 0, monsters.front()->GetNode().Position().z - near});
}

void Campaign::CountFallen() {
  // Set before the event goes out, so its listeners read the new share: 3 of 15 is 0.2.
  _progress.Set(float(++_fallen) / float(_waveSize));
  _subjectFall.Send();
}

void Campaign::Celebrate() {
  SoundBox::Play("se_win", 0.7f);
  for (auto& hero : Arena::Current().Fighters(Side::Heroes)) {
    hero->Heal(INT32_MAX);
    hero->Figure().SetTrigger("Win");
  }
}
