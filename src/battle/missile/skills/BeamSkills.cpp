#include <algorithm>

#include "base/scene/SimplePool.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/missile/GoMissileBase.h"
#include "battle/missile/flight/GoMissileSkillMoveLazer.h"
#include "battle/missile/skills/MissileSkillBase.h"
#include "battle/missile/skills/MissileSkillFactory.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattlePrefabCache.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/teams/ITeamManager.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Numbers.h"
#include "engine/core/Subject.h"
#include "engine/scene/Prefab.h"
#include "master/attack/MissilePropertyMaster.h"
#include "master/define/E_MissileSkillType.h"

namespace {

/// Hangs `Param1` beams on the missile, which reach for the nearest foes for a while. Their hits count as the
/// missile's, for `SkillValue` thousandths of it. They hurt every `Param2` ms and are up to `Param3` hundredths long.
class MissileSkillMoveLazer : public MissileSkillBase {
  static constexpr float AimInterval = 0.1f, SweepSeconds = 10, ReturnSeconds = 2;

  void OnShootEvent(GoMissileBase& missile) override {
    MissileSkillBase::OnShootEvent(missile);
    SetUpAsync(missile.FlightId()).Forget();
  }

  Task<> SetUpAsync(int32_t flight) {
    auto prefab = co_await BattleManager::Instance()->PrefabCache()->GetOrLoadAsync(Row().TargetId);
    if (!prefab || !Parent().IsOnField() || Parent().FlightId() != flight) co_return;
    for (int32_t i = 0; i < Row().Param1; ++i) Hang(*prefab);
    _curTime = _sinceAim = 0;
    _isSweeping = false;
    _updateDispose = EveryFrame().Subscribe(&Parent(), [this] { Sweep(BattleTime::GetDeltaTime(Parent().MyTeam())); });
  }

  void Hang(Prefab& prefab) {
    SimplePool& pool = *BattleManager::Instance()->OtherPool();
    Handle<Node> object = pool.Rent(&prefab.Template());
    auto beam = object->Get<GoMissileSkillMoveLazer>();
    if (!beam) return pool.Return(object);
    object->SetParent(&Parent().GetNode(), false);
    object->SetLocalPosition(Vec3(0));
    object->SetActive(true);
    beam->Initialize(float(Data()->Param2()) * 0.001f, float(Data()->Param3()) * 0.01f, Parent(),
                     float(Data()->SkillValue()) * 0.001f);
    beam->DeActive();
    _hits.Add(beam->HitBox()->OnHitConfirmEvent().Subscribe(
        [this](Handle<GoCharacterBase> character, int64_t damage) { Parent().OnHitConfirm(*character, damage); }));
    _caches.push_back(beam);
  }

  /// In the frames nearest to its moments: at twelve a second an arrow would be past its first foes before it aims.
  void Sweep(float delta) {
    _curTime += delta;
    _sinceAim += delta;
    if (_sinceAim + delta / 2 < AimInterval) return;
    _sinceAim -= AimInterval;
    if (!std::exchange(_isSweeping, true)) {
      for (auto& beam : _caches) beam->Active();
    }
    Aim();
    if (_curTime <= SweepSeconds) return;
    _updateDispose.Dispose();
    for (auto& beam : _caches) beam->DeActive();
  }

  /// Distances count in whole units; of equals, the foe who came first.
  void Aim() {
    static std::vector<std::pair<int32_t, size_t>> nearest;
    nearest.clear();
    const Vec3 position = Parent().GetNode().Position();
    auto& foes = BattleManager::Instance()->Util()->GetTargetTeamManager(Parent().MyTeam())->Characters();
    for (size_t i = 0; i < foes.size(); ++i) {
      if (foes[i] && foes[i]->IsInTheFight()) nearest.emplace_back(ToInt32(Distance(position, foes[i]->Position())), i);
    }
    const size_t aimed = std::min(_caches.size(), nearest.size());
    std::ranges::partial_sort(nearest, nearest.begin() + std::ptrdiff_t(aimed));
    for (size_t i = 0; i < _caches.size(); ++i) _caches[i]->SetTarget(i < aimed ? foes[nearest[i].second] : nullptr);
  }

  /// The beams leave the missile at once, since that may fly again before they are back in their pool.
  void OnDestroyEvent(GoMissileBase&) override {
    _updateDispose.Dispose();
    _hits.Dispose();
    for (auto& beam : std::exchange(_caches, {})) {
      beam->Clear();
      beam->GetNode().SetParent(nullptr, false);
      beam->GetNode().SetActive(false);
      BattleManager::Instance()->OtherPool()->ReturnDelay(&beam->GetNode(), ReturnSeconds);
    }
  }

  std::vector<Handle<GoMissileSkillMoveLazer>> _caches;
  Subscription _updateDispose;
  Subscriptions _hits;
  float _curTime = 0, _sinceAim = 0;
  bool _isSweeping = false;
};

}  // namespace

void MissileSkillFactory::AddBeams() { Add<MissileSkillMoveLazer>(E_MissileSkillType::MoveLazer); }
