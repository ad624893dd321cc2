#include "battle/skill/HeroSkillApplyStatusUpBase.h"
#include "battle/skill/HeroSkillKinds.h"
#include "domain/data/world/DataWorld.h"
#include "domain/userdata/team/UserStatisticsModel.h"
#include "domain/userdata/team/UserStatisticsRepository.h"
#include "domain/userdata/team/UserStatisticsUseCase.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_HeroSkillType.h"

namespace {

/// A stack for each `Param1` ms on the move, up to `Param3`, and one less for each `Param2` ms of standing; `Param4` 1
/// swaps the two.
class HeroSkillApplyMoveStatusUpBySec : public HeroSkillApplyStatusUpBase {
  void Begin() override {
    _maxCount = Param3();
    _oldPos = _hero->Position();
    EachFrame([this] {
      if (!_hero->IsActive()) return;
      CountTime();
      if (_gaining >= Seconds(Param1())) {
        _gaining = 0;
        if (!CanActive()) return;
        ActiveSkill();
      }
      if (_losing >= Seconds(Param2())) {
        _losing = 0;
        DeActiveSkill();
      }
    });
  }

  void CountTime() {
    bool isMoving = Distance(std::exchange(_oldPos, _hero->Position()), _hero->Position()) >= 0.001f;
    if (isMoving == (Param4() == 1)) {
      _losing += DeltaTime();
      return;
    }
    _gaining += DeltaTime();
    if (_losing >= 0) _losing -= DeltaTime();
  }

  Vec3 _oldPos{0};
  float _gaining = 0, _losing = 0;
};

/// A stack every `Param1` ms, up to `Param2`; a hit takes them all.
class HeroSkillApplyNoHitStatusUpBySec : public HeroSkillApplyStatusUpBase {
  void Begin() override {
    using enum E_CharacterStatus;
    if (ToText(_status) != Data()->SkillId()) return;
    if (_status == Mana || _status == AttackWeaponBonus) _status = Hp;  // which nothing raises
    _maxCount = Param2();
    EachFrame([this, elapsed = 0.0f]() mutable {
      elapsed += DeltaTime();
      if (!_hero->IsActive() || elapsed < Seconds(Param1())) return;
      elapsed = 0;
      Act([&] { ActiveSkill(); });
    });
    Listen(_hero->OnDamage(), [this](auto&) { Clear(); });
  }
};

/// A stack for every `Param2` events, up to `Param3`. With `Param1` 1 they are counted in this battle only, else for
/// good.
class HeroSkillApplyStatisticsBase : public HeroSkillApplyStatusUpBase {
public:
  Ref<UserStatisticsModel> GetUserStatisticsModel() const override { return _thisGameStatistics; }

protected:
  template <class Stream>
  void Count(const Stream& events) {
    _useCase = New<UserStatisticsUseCase>();
    _counter = CreateUserStatisticsModel();
    Listen(events, [this, world = TheBattle().DataWorld()](auto&&...) {
      if (IsCheckStage(*world) && _hero->IsActive() && CanActive()) CountOne();
    });
  }

private:
  int32_t TargetCount() const { return Param2(); }
  int32_t MaxCount() const { return Param3(); }
  bool IsForThisBattle() const { return Param1() == 1; }
  int32_t StacksOf(const UserStatisticsModel& counter) const {
    return TargetCount() == 0 ? 0 : counter.Count() / TargetCount();
  }
  bool IsCheckStage(const DataWorld& world) const {
    return IsForThisBattle() ? !world.IsParkingStage() : world.IsNormalSurvivorStage();
  }

  Ref<UserStatisticsModel> CreateUserStatisticsModel() {
    auto key = Data()->GetKey();
    auto counter = IsForThisBattle() ? New<UserStatisticsModel>() : CountSoFar(key);
    _thisGameStatistics = New<UserStatisticsModel>(key);
    _maxCount = MaxCount();
    if (!IsForThisBattle()) ActiveSkill(StacksOf(*counter));
    return counter;
  }

  /// A rival's count isn't published with its team. A run fills it within minutes, so it is taken as full.
  Ref<UserStatisticsModel> CountSoFar(const std::string& key) const {
    if (_hero->MyTeam() != E_Team::Neutral) return _useCase->Get(key);
    auto full = New<UserStatisticsModel>();
    full->Add(TargetCount() * MaxCount());
    return full;
  }

  void CountOne() {
    if (_counter->Count() >= TargetCount() * MaxCount()) return;
    _counter->Add();
    _thisGameStatistics->Add();
    int32_t stacks = StacksOf(*_counter);
    if (std::exchange(_oldCount, stacks) != stacks) ActiveSkill(stacks);
    _useCase->Update(_counter);
  }

  Ref<UserStatisticsUseCase> _useCase;
  Ref<UserStatisticsModel> _counter, _thisGameStatistics;
  int32_t _oldCount = 0;
};

/// Counts casts.
class HeroSkillApplyStatisticsActiveSkill : public HeroSkillApplyStatisticsBase {
  void Begin() override { Count(_hero->OnActiveSkill()); }
};

/// Counts dashes.
class HeroSkillApplyStatisticsDash : public HeroSkillApplyStatisticsBase {
  void Begin() override { Count(_hero->OnDashStart()); }
};

/// Counts monsters that die.
class HeroSkillApplyStatisticsEnemyKill : public HeroSkillApplyStatisticsBase {
  void Begin() override { Count(Enemies().OnEnemyDieBefore()); }
};

/// Counts kills by active skills.
class HeroSkillApplyStatisticsKillByActiveSkill : public HeroSkillApplyStatisticsBase {
  void Begin() override { Count(_hero->OnKillByActiveSkill()); }
};

/// Counts kills by normal attacks.
class HeroSkillApplyStatisticsKillByAttackNormal : public HeroSkillApplyStatisticsBase {
  void Begin() override { Count(_hero->MissileShooter()->OnKillEnemy()); }
};

/// Counts hits on the hero.
class HeroSkillApplyStatisticsPlayerHit : public HeroSkillApplyStatisticsBase {
  void Begin() override { Count(_hero->OnDamage()); }
};

}  // namespace

void AddStackingHandlers(HeroSkillKinds& kinds) {
  using enum E_HeroSkillType;
  kinds.Add<HeroSkillApplyMoveStatusUpBySec>(MoveStatusUpBySec);
  kinds.Add<HeroSkillApplyNoHitStatusUpBySec>(NoHitStatusUpBySec);
  kinds.Add<HeroSkillApplyStatisticsActiveSkill>(StatisticsActiveSkill);
  kinds.Add<HeroSkillApplyStatisticsDash>(StatisticsDash);
  kinds.Add<HeroSkillApplyStatisticsEnemyKill>(StatisticsEnemyKill);
  kinds.Add<HeroSkillApplyStatisticsKillByActiveSkill>(StatisticsKillByActiveSkill);
  kinds.Add<HeroSkillApplyStatisticsKillByAttackNormal>(StatisticsKillByAttackNormal);
  kinds.Add<HeroSkillApplyStatisticsPlayerHit>(StatisticsPlayerHit);
}
