/*
 * Turns upgrades of equipment, heroes, skills, pets and research, and some related deeds, into
 * mission counts. Most handlers follow one of three patterns: add one per event, add the amount an
 * event carries, or keep the highest level reached. The last kind reads the player's present state
 * in Watch before it listens, since levels gained earlier send no event now.
 * MakeGrowthMissionHandler picks the class for a mission kind; the handler needs its model before
 * it starts, because Param and Target read from it.
 */
#include "base/App.h"
#include "battle/missions/MissionHandler.h"
#include "battle/missions/MissionKind.h"
#include "battle/root/BattleManager.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/mission/DataMission.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/AccountRecords.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeUseCase.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "domain/userdata/pet/UserPetModel.h"
#include "domain/userdata/pet/UserPetRepository.h"
#include "domain/userdata/pet/UserPetUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "master/define/E_Contents.h"
#include "master/define/E_Mission.h"
#include "master/define/EquipEnums.h"
#include "master/define/MissionEnums.h"
#include "master/item/EquipMaster.h"

// Missions about equipment, heroes, skills and upgrades.
namespace {
template <class Model>
int32_t HighestLevelAmong(const List<Ref<Model>>& models) {
  int32_t highest = 0;
  for (auto& model : models) highest = std::max(highest, model->Level());
  return highest;
}

class MissionHandlerUpgradeEquip : public MissionKind {
  static constexpr int32_t AnySlot = 99;

  void Watch() override {
    // Before the first ascension the highest level is final: the chain of quests would end here.
    const bool isEarlyQuest =
        Data().Category() == E_MissionCategory::Quest && !PlaySession::IsUnlock(E_Contents::Ascend);
    if (isEarlyQuest && IsNothingLeftToLevel()) Reach(Target());
    On(Fight().OnUpgradeEquip(), [this](E_EquipSlot slot, int32_t) {
      if (Param() == int32_t(slot) || Param() == AnySlot) CountHeld();
    });
  }

  // A worn piece of the type in the parameter decides alone; without one, every worn piece must be
  // at its highest level. Empty slots are null entries and hold nothing back.
  bool IsNothingLeftToLevel() const {
    auto& worn = Hero().Equips();
    auto meant =
        worn.Find([this](auto& piece) { return piece && int32_t(piece->DataEquip()->EquipType()) == Param(); });
    if (meant) return meant->IsMaxLevel();
    return std::ranges::all_of(worn, [](auto& piece) { return !piece || piece->IsMaxLevel(); });
  }
};

class MissionHandlerUpgradeEquipTarget : public MissionKind {
  void Watch() override {
    // The worn type is converted to a slot because the event below also names a slot, and both are
    // compared with the same parameter.
    auto piece = Hero().DataCharacter()->Equips().Find([this](auto& worn) {
      return worn && int32_t(DataEquipExtension::ConvertEquipSlot(worn->EquipType())) == Param();
    });
    // A target already met needs no subscription: with a target of 10 and a piece at 12 the count
    // becomes 12 and Watch ends here.
    if (piece && piece->Level() >= Target()) return Reach(piece->Level());
    // Keeps a higher earlier count: after a change from a piece at level 7 to one at level 5 the
    // count stays 7.
    if (piece) RaiseTo(piece->Level());
    On(Fight().OnUpgradeEquip(), [this](E_EquipSlot slot, int32_t level) {
      if (int32_t(slot) == Param()) RaiseTo(level);
    });
  }
};

class MissionHandlerEquip : public MissionKind {
  void Watch() override { CountEach(Hero().OnEquipChange()); }
};

/// No event tells of it: such a mission never counts.
class MissionHandlerEquipSkill : public MissionKind {
  void Watch() override {}
};

class MissionHandlerGetEquip : public MissionKind {
  void Watch() override {
    // Subscribes directly instead of through On, because Subscribe takes a further argument here;
    // the callback therefore has to check for itself that the mission is active.
    _dispose.Add(
        App::Repository()->Equip()->OnAdd().Subscribe(&*Fight().Mono(), [this](const Ref<UserEquipEntity>& piece) {
          auto row = EquipMaster::Get(piece->EquipId);
          // The two grades are added and must match exactly: a row of grade 5 with an over grade
          // of 2 counts for a parameter of 7, not for 5 or 6. An id without a row is ignored.
          if (IsActive() && row && row->Grade + piece->OverGrade == Param()) Count();
        }));
  }
};

class MissionHandlerGradeUpEquip : public MissionKind {
  void Watch() override {
    // Three mission kinds share this handler, so the parameter alone says which grade is meant.
    // Reaching a grade above it doesn't count.
    On(Fight().OnGradeUpEquip(), [this](int32_t grade) {
      if (grade == Param()) Count();
    });
  }
};

class MissionHandlerUseEquipRenewal : public MissionKind {
  void Watch() override { CountEach(Fight().OnEquipRewnewal()); }
};

class MissionHandlerUseFusionEquip : public MissionKind {
  void Watch() override { SumUp(Fight().OnEquipFusion()); }
};

class MissionHandlerUpgradeEquipRubyLevel : public MissionKind {
public:
  // The content named here governs IsReady, which keeps the mission out of the lists. Start
  // doesn't ask it, so the handler listens even while the content is locked.
  MissionHandlerUpgradeEquipRubyLevel() : MissionKind(E_Contents::EquipRubySystem) {}

private:
  void Watch() override { CountEach(Fight().OnUpgradeEquipRubyLevel()); }
};

class MissionHandlerUpgradeAscend : public MissionKind {
  void Watch() override { CountEach(Fight().OnUpgradeAscend()); }
};

class MissionHandlerUpgradeAscendTarget : public MissionKind {
  void Watch() override {
    // With upgrades at 4, 9 and 6 a fresh count starts at 9; a later event of 7 leaves it there,
    // and one of 10 raises it.
    RaiseTo(HighestLevelAmong(New<UserAscendUpgradeUseCase>()->GetAll()));
    On(Fight().OnUpgradeAscend(), [this](int32_t level) { RaiseTo(level); });
  }
};

class MissionHandlerVarkelUpgrade : public MissionKind {
  void Watch() override { CountEach(Fight().OnVarkelUpgrade()); }
};

/// The heroes that have reached a grow level; without one, every step of growth. Those who don't fight count too.
class MissionHandlerCharacterGrowLevel : public MissionKind {
  void Watch() override {
    auto& growth = Fight().OnUpgradeCharacterGrowLevel();
    // Without a level to compare with, nothing is read from the heroes, and each event adds one to
    // the stored count.
    if (Param() == 0) return CountEach(growth);
    Reach(CountGrownHeroes());
    On(growth, [this](int32_t level) {
      // Recounted rather than increased, so for a parameter of 5 a hero who goes from 5 to 6 isn't
      // counted twice. An event below the parameter can't add a hero, and the recount is spared.
      if (level >= Param()) Reach(CountGrownHeroes());
    });
  }

  int32_t CountGrownHeroes() const {
    auto heroes = New<UserCharacterUseCase>()->GetEachOnce();
    return heroes.Where([&](auto& hero) { return hero->GrowLevel >= Param(); }).Count();
  }
};

/// The runs from one ascension to the next in which the hero reaches a level; without one, every level.
class MissionHandlerCharacterLevelUp : public MissionKind {
  void Watch() override {
    On(Hero().OnLevelUp(), [this](int32_t level) {
      if (Param() == 0) return CountHeld();
      // ExtValue remembers the run that was counted last. With a parameter of 100 and two
      // ascensions, level 100 counts and stores 3; level 101 finds 3 and returns; after the third
      // ascension the run is 4, and level 100 counts again. A jump past the asked level counts
      // too.
      const int32_t run = User().AscendCount() + 1;
      if (level < Param() || Model()->ExtValue() == run) return;
      CountHeld();
      Model()->SetExt(run);
    });
  }
};

class MissionHandlerUserLevel : public MissionKind {
  void Watch() override {
    RaiseTo(User().Level());  // the next of a chain may ask for less than the player has
    On(User().OnLevelUp(), [this](int32_t level) { Reach(level); });
  }
};

class MissionHandlerSkillUpgrade : public MissionKind {
  void Watch() override { CountEach(Fight().OnSkillUpgrade()); }
};

class MissionHandlerSkillUpgradeTarget : public MissionKind {
  void Watch() override {
    RaiseTo(HighestLevelAmong(New<UserMainSkillUseCase>()->GetAll(true)));
    On(Fight().OnSkillUpgrade(), [this](int32_t level) { RaiseTo(level); });
  }
};

class MissionHandlerSkillAwaken : public MissionKind {
  void Watch() override { CountEach(Fight().OnSkillAwaken()); }
};

class MissionHandlerPetUpgradeTarget : public MissionKind {
  void Watch() override {
    RaiseTo(HighestLevelAmong(New<UserPetUseCase>()->GetAll()));
    // The repository reports whichever pet is set, not just the strongest; RaiseTo passes over
    // those below the count.
    On(App::Repository()->Pet()->OnSet(), [this](const Ref<UserPetEntity>& pet) { RaiseTo(pet->Level); });
  }
};

/// The highest level that a line of research has reached.
class MissionHandlerLabAbility : public MissionKind {
public:
  MissionHandlerLabAbility() : MissionKind(E_Contents::LabAbility) {}

private:
  void Watch() override {
    // Taken one by one, levels of 3, 8 and 5 leave a fresh count at 8; with no research it stays
    // as it was.
    for (auto& research : User().LabAbility()) RaiseTo(research->Level);
    On(User().OnLabAbilityLevelUp(), [this](int32_t level) { RaiseTo(level); });
  }
};

/// Fast patrols count too, unless the mission has a parameter.
class MissionHandlerPatrol : public MissionKind {
public:
  MissionHandlerPatrol() : MissionKind(E_Contents::Patrol) {}

private:
  void Watch() override {
    CountEach(User().OnPatrolStamp());
    if (Param() == 0) CountEach(User().OnPatrolFast());
  }
};
}  // namespace

Ref<MissionHandler> MakeGrowthMissionHandler(E_Mission mission) {
  switch (mission) {
    case E_Mission::UpgradeEquip: return New<MissionHandlerUpgradeEquip>();
    case E_Mission::UpgradeEquipTarget: return New<MissionHandlerUpgradeEquipTarget>();
    case E_Mission::ChangeEquip: return New<MissionHandlerEquip>();
    case E_Mission::EquipSkill: return New<MissionHandlerEquipSkill>();
    case E_Mission::GetEquip: return New<MissionHandlerGetEquip>();
    case E_Mission::UpgradeLegend:
    case E_Mission::UpgradeMythic:
    case E_Mission::UpgradeAbyss: return New<MissionHandlerGradeUpEquip>();
    case E_Mission::UseEquipRenewal: return New<MissionHandlerUseEquipRenewal>();
    case E_Mission::FusionEquip: return New<MissionHandlerUseFusionEquip>();
    case E_Mission::UpgradeEquipRubyLevel: return New<MissionHandlerUpgradeEquipRubyLevel>();
    case E_Mission::UpgradeAscend: return New<MissionHandlerUpgradeAscend>();
    case E_Mission::UpgradeAscendTarget: return New<MissionHandlerUpgradeAscendTarget>();
    case E_Mission::VarkelUpgrade: return New<MissionHandlerVarkelUpgrade>();
    case E_Mission::CharacterGrowLevelUp: return New<MissionHandlerCharacterGrowLevel>();
    case E_Mission::CharacterLevelUp: return New<MissionHandlerCharacterLevelUp>();
    case E_Mission::UserLevel: return New<MissionHandlerUserLevel>();
    case E_Mission::SkillUpgrade: return New<MissionHandlerSkillUpgrade>();
    case E_Mission::SkillUpgradeTarget: return New<MissionHandlerSkillUpgradeTarget>();
    case E_Mission::SkillAwaken: return New<MissionHandlerSkillAwaken>();
    case E_Mission::PetUpgradeTarget: return New<MissionHandlerPetUpgradeTarget>();
    case E_Mission::LabAbility: return New<MissionHandlerLabAbility>();
    case E_Mission::Patrol: return New<MissionHandlerPatrol>();
    // Null sends MissionHandler::Get on to the next factory, so a kind that isn't named here is no
    // error.
    default: return nullptr;
  }
}
