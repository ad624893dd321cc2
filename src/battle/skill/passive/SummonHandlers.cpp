/*
 * Lets two passive skills bring a pet or a supporter into the hero's team. The shared base decides
 * when to summon and when to let go, while each subclass looks up its master row, awaits the
 * team's creation of the companion and keeps the handle. Because creation is asynchronous, the
 * skill may end before it finishes, and a release flag settles that case.
 */
#include "battle/character/allies/GoCharacterCompanion.h"
#include "battle/character/allies/GoCharacterPet.h"
#include "battle/character/allies/GoCharacterSupporter.h"
#include "battle/root/BattleUtil.h"
#include "battle/skill/HeroSkillKinds.h"
#include "battle/stage/teams/HeroTeam.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/companion/DataCharacterSupporter.h"
#include "engine/core/Random.h"
#include "master/companion/PetMaster.h"
#include "master/companion/SupporterMaster.h"
#include "master/define/E_HeroSkillType.h"

namespace {

/// Keeps the companion whose id is `SkillId` beside the hero, at level `Param1`. To a hero who lies fallen when it is
/// due, it comes with the revival. One that has fallen itself is up again in the next battle.
class Summoner : public Passive<Stacking::OnePerId> {
protected:
  virtual Task<> SummonAsync(int32_t id) = 0;
  virtual void Dismiss() = 0;
  virtual void Raise() {}

  template <class Companion, class Row>
  Ref<Companion> MakeData(const Ref<Row>& row) const {
    auto data = New<Companion>(row, Param1());
    data->SetAttackFactor(ValueRate());
    return data;
  }

  Vec3 AnyPlaceOf(int32_t count) const {
    auto places = TheBattle().Util()->GetCirclePosition(_hero->Position(), count, 1.5f);
    return places[size_t(Random::Shared().Range(0, places.Count()))];
  }

  /// Gone again where the skill has left while the companion was being made.
  void Enlist(GoCharacterCompanion& companion) {
    // End may have run during the creation, when the handle was still empty, so its Dismiss
    // couldn't reach this companion. Dismiss works on the subclass's handle, which must therefore
    // be stored before this call.
    _isRelease || !_hero ? Dismiss() : companion.Serve(_hero, Data()->ConvertRandomAbilityIdGroup());
  }

  Handle<HeroTeam> _team;

private:
  void Begin() final {
    _team = HeroTeam::Of(*_hero);
    auto summon = [this](auto&&...) { Summon(); };
    AtStart(summon);
    Listen(_hero->OnRevive(), summon);
    Listen(TheBattle().OnGameStart(), [this] { Raise(); });
  }
  void End() final {
    _isRelease = true;
    if (_team) Dismiss();
  }

  void Summon() {
    // The order matters: a fallen hero returns before the flag is set, so a later revival can
    // still summon. After that first summon, further revivals stop here.
    if (_hero->IsDie() || std::exchange(_isSummoned, true)) return;
    // An id that isn't a number summons nothing, and the flag stays set, so it isn't tried again.
    if (auto id = ParseInt32(Data()->SkillId())) SummonAsync(*id).Forget();
  }

  bool _isSummoned = false;
  bool _isRelease = false;
};

class HeroSkillApplySummonPet : public Summoner {
  Task<> SummonAsync(int32_t id) override {
    auto row = PetMaster::Get(id);
    if (!row) co_return;
    _pet = co_await _team->CreatePetAsync(MakeData<DataCharacterPet>(row), AnyPlaceOf(5));
    Enlist(*_pet);
  }
  // The exchange empties the handle, so no removed pet stays referenced.
  void Dismiss() override { _team->RemovePet(std::exchange(_pet, {})); }

  Handle<GoCharacterPet> _pet;
};

class HeroSkillApplySummonSupporter : public Summoner {
  Task<> SummonAsync(int32_t id) override {
    auto row = SupporterMaster::Get(id);
    if (!row) co_return;
    _supporter = co_await _team->CreateSupporterAsync(MakeData<DataCharacterSupporter>(row), AnyPlaceOf(6));
    Enlist(*_supporter);
  }
  void Dismiss() override { _team->RemoveSuppoter(std::exchange(_supporter, {})); }
  void Raise() override {
    // The handle is empty until creation finishes, and a standing supporter is left alone.
    if (_supporter && _supporter->IsDie()) _supporter->ReviveAsync().Forget();
  }

  Handle<GoCharacterSupporter> _supporter;
};

}  // namespace

void AddSummonHandlers(HeroSkillKinds& kinds) {
  kinds.Add<HeroSkillApplySummonPet>(E_HeroSkillType::SummonPet);
  kinds.Add<HeroSkillApplySummonSupporter>(E_HeroSkillType::SummonSupporter);
}
