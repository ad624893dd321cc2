/*
 * Changes a hero at random during a battle and checks that nothing stale stays and nothing is
 * missed. After each change the hero in use is compared with a copy from the stored data, and
 * after each round of eight the acting skills with those of a fresh start. Both sides are turned
 * into multisets of text lines, so a failure names the lines that are too much or missing. The
 * changes go through the user models and use cases, and some must also be passed on to the running
 * battle.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <set>

#include "base/App.h"
#include "battle/Field.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/skill/HeroSkillApplyHandler.h"
#include "battle/skill/HeroSkillManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/character/CharacterStatusEntity.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/growth/DataVarkelUpgrade.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/rules/reward/EquipGenerateSystem.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/ascend/UserAscendUpgradeModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeUseCase.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterRepository.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/pet/UserPetModel.h"
#include "domain/userdata/pet/UserPetUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "domain/userdata/varkel/UserVarkelAbilityUseCase.h"
#include "domain/userdata/varkel/UserVarkelUpgradeModel.h"
#include "domain/userdata/varkel/UserVarkelUpgradeUseCase.h"
#include "engine/core/Format.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_AbilitySkillType.h"
#include "master/define/EquipEnums.h"
#include "master/define/SkillEnums.h"

namespace {
using Lines = std::multiset<std::string>;

// Walks over all members of the status enum, so a status added later is compared too. Those for
// which the hero has no entity are left out on both sides.
Lines Described(const Ref<DataCharacterHero>& hero) {
  Lines lines;
  for (auto& [name, value] : MembersOf(E_CharacterStatus{}).All()) {
    auto status = CharacterStatusEntityExtension::GetStatusEntity(hero, E_CharacterStatus(value));
    if (status) lines.insert(Format("{0} {1}", name, status->GetString()));
  }
  for (auto& ability : hero->Abilities())
    lines.insert(Format("ability {0} level {1}", ability->EquipSkillId(), ability->Level()));
  for (auto& skill : hero->ActiveSkills()) lines.insert(Format("skill {0} level {1}", skill->Id(), skill->Level()));
  return lines;
}

Lines Acting(const HeroSkillManager& skills) {
  Lines lines;
  for (auto& handler : skills.ApplyList())
    lines.insert(Format("{0} by {1}", handler->Data()->SelfKey(), handler->Data()->SkillValuePure()));
  return lines;
}

// Compares how often each line occurs, not just whether it does: three copies now against one anew
// report the line as too much three times. Equal sets give an empty text.
std::string Difference(const Lines& now, const Lines& anew) {
  std::string text;
  for (auto& line : now) text += anew.count(line) < now.count(line) ? "too much: " + line + "\n" : "";
  for (auto& line : anew) text += now.count(line) < anew.count(line) ? "missing: " + line + "\n" : "";
  return text;
}

/// A late player who changes the hero in the midst of a battle, as the windows do.
class ChangingHero : public Field {
public:
  ChangingHero() : Field({.sample = E_SamplePlayer::Late, .waves = false}) {
    // Six kinds with five pieces each give thirty pieces to choose from.
    for (int32_t kind : {11401, 12401, 13401, 14401, 15401, 16401}) MakeGearWithSkills(kind);
  }

  /// Does one thing, and says which.
  std::string Change() {
    static const std::pair<std::string, void (ChangingHero::*)()> changes[] = {
        {"growth", &ChangingHero::Grow},      {"another hero", &ChangingHero::ChangeHero},
        {"gear", &ChangingHero::Wear},        {"experience", &ChangingHero::Learn},
        {"a pet", &ChangingHero::ChangePet},  {"a pick", &ChangingHero::Pick},
        {"training", &ChangingHero::Train},   {"ascension", &ChangingHero::BuyUpgrade},
        {"a card", &ChangingHero::ChangeCard}};
    auto& [name, change] = changes[_dice() % std::size(changes)];
    (this->*change)();
    // Stores the change, as the comparison with the loaded hero would otherwise read the state
    // before it.
    _heroes->Update(Mine());
    return name;
  }

  // Sets the live model against the copy that the use case gives for the same Uid.
  std::string DifferenceFromLoaded() const {
    return Difference(Described(Mine()->DataCharacter()), Described(_heroes->GetCopy(Mine()->Uid())->DataCharacter()));
  }
  /// The next battle's skills take the place of the present ones.
  std::string DifferenceFromNextBattle() const {
    auto& skills = *Hero()->HeroSkillManager();
    // Described before the reset, since the same manager is then emptied and filled anew. It stays
    // in that fresh state, so the next round starts from it.
    const Lines now = Acting(skills);
    skills.Reset();
    skills.Initialize({});
    return Difference(now, Acting(skills));
  }

private:
  const Ref<UserCharacterModel>& Mine() const { return Battle().SceneParam()->CharacterModel; }
  template <class List>
  auto AnyOf(const List& list) {
    // The list must not be empty, as the remainder by zero is undefined. The element is returned
    // by value, so a temporary list may be passed.
    return list[int32_t(_dice() % list.size())];
  }

  void MakeGearWithSkills(int32_t kind) {
    auto gear = New<UserEquipUseCase>();
    // Seeds count up from 1 until five pieces carry a hero skill. Nothing else ends the loop, so
    // the kind must be able to yield such pieces.
    for (int32_t seed = 1, made = 0; made < 5; ++seed) {
      auto piece = EquipGenerateSystem::Generate(0, kind, seed);
      auto abilities = New<UserEquipModel>(piece, 0)->DataEquip()->AbilitySkills();
      if (!abilities.Find([](auto& ability) { return ability->SkillType() == E_AbilitySkillType::HeroSkill; }))
        continue;
      _gear.Add(gear->GetModel(gear->Add(piece)));
      ++made;
    }
  }

  void ShareAbilities() { Mine()->UpdateAllCharacterAbility(_heroes->GetAllCharacterAbilities()); }
  void Grow() {
    Mine()->GrowLevelUp();
    // Stored before ShareAbilities, which collects the abilities of all heroes from the use case.
    _heroes->Update(Mine());
    Battle().SendUpgradeCharacterGrowLevel(Mine()->GrowLevel());
    ShareAbilities();
  }
  // The battle takes over the hero last, when the model has its new data and the shared abilities.
  // The draw may also hit the present hero.
  void ChangeHero() {
    auto next = AnyOf(App::Repository()->Character()->GetAll());
    auto& user = Battle().SceneParam()->UserModel;
    Mine()->ChangeHero(next, nullptr);
    user->ChangeCharacter(next->Uid);
    New<UserDataUseCase>()->Update(user);
    ShareAbilities();
    Run(Battle().PlayerManager()->ChangeHero(Mine()->DataCharacter()));
  }
  void Wear() {
    auto piece = AnyOf(_gear);
    // The slot follows from the type of the piece, so a piece drawn later for the same slot
    // replaces it.
    Mine()->SetEquip(E_EquipSlot(piece->DataEquip()->EquipType()), piece);
  }
  void Learn() { Mine()->AddExp(3'000'000); }
  void ChangePet() { Mine()->ChangePet(AnyOf(New<UserPetUseCase>()->GetAll()), int32_t(_dice() % 2)); }
  void Pick() {
    auto families = EquipSkillMaster::GetList().Where([](auto& row) { return row->RandomAbilityType != 0; });
    auto pick = New<UserCharacterRandomAbility>();
    pick->Ability = New<UserEquipSkill>();
    // Dividing and multiplying again rounds the id down to the first of its family: with a family
    // size of 10, 1234 would become 1230.
    pick->Ability->SkillId = AnyOf(families)->id / DataCharacterAbility::FamilySize * DataCharacterAbility::FamilySize;
    auto isSame = [&](auto& other) { return other->EquipSkillId() == pick->Ability->SkillId; };
    // An ability already picked is not added twice; the change then does nothing.
    if (!Mine()->SelectAbilitySkills().Find(isSame)) Mine()->AddSelectRandomAbility(pick);
  }
  void Train() {
    auto training = New<UserVarkelUpgradeUseCase>();
    auto line = AnyOf(training->GetAll());
    // A finished line starts over, so the test also covers values that fall.
    line->Data()->IsMaxLevel() ? line->Reset() : line->Upgrade(1);
    training->Update(line);
    // The model gets the whole list after the update, and then the abilities open for the current
    // slot set.
    Mine()->UpdateVarkelUpgrade(training->GetAll());
    const int32_t set = Battle().SceneParam()->UserModel->CurrentAbilitySlot();
    Mine()->UpdateVarkelAbility(New<UserVarkelAbilityUseCase>()->GetOpenAbilities(set));
  }
  void BuyUpgrade() {
    auto upgrades = New<UserAscendUpgradeUseCase>();
    auto upgrade = AnyOf(upgrades->GetAll());
    if (!upgrade->Data()->IsMaxLevel()) upgrade->Upgrade(1);
    upgrades->Update(upgrade);
    Mine()->UpdateAscendUpgrade(upgrades->GetAll(), upgrades->GetAllStatus());
  }
  /// Puts one in or takes it out.
  void ChangeCard() {
    UserMainSkillUseCase cards;
    auto& user = *Battle().SceneParam()->UserModel;
    auto card = AnyOf(cards.GetHaveSkills(Mine()));
    const E_MainSkillSlot kind = card->Data()->SlotType();
    // Taken before the change, because the card pushed out of the slot is looked up in it
    // afterwards.
    auto before = cards.OpenSlots(user, *Mine(), kind);
    const int32_t slot = int32_t(_dice() % before.size());
    const bool isIn = before.Contains(card->Id());
    isIn ? user.UnEquipMainSkill(kind, card->Id()) : user.SetMainSkill(kind, card->Id(), slot);
    cards.ApplyTo(Mine(), Battle().SceneParam()->UserModel);

    auto& skills = *Hero()->HeroSkillManager();
    // What leaves is the card itself when it was in, otherwise the former holder of the slot,
    // which may be none.
    auto out = isIn ? card : cards.GetModel(before[slot]);
    // The running battle does not learn of the cards from the model here, so its skills are
    // changed by hand, the old one out before the new one comes in.
    if (out) skills.RemoveSkillByRandomAbility(out->Data()->Ability());
    if (!isIn) skills.AddSkillByRandomAbility(card->Data()->Ability());
  }

  std::mt19937 _dice;  // the same each time
  Ref<UserCharacterUseCase> _heroes = New<UserCharacterUseCase>();
  List<Ref<UserEquipModel>> _gear;
};
}  // namespace

// One hero goes through all 120 changes, so faults that need several changes together can show.
// The first difference ends the test, and the message lists the changes of the present round in
// order.
TEST(HeroChanges, LeaveTheHeroAsItWouldBeLoadedAndWouldEnterTheNextBattle) {
  ChangingHero hero;
  for (int32_t round = 0; round < 15; ++round) {
    std::string changes;
    for (int32_t change = 0; change < 8; ++change) {
      changes += hero.Change() + ", ";
      ASSERT_EQ(hero.DifferenceFromLoaded(), "") << "after " << changes;
    }
    ASSERT_EQ(hero.DifferenceFromNextBattle(), "") << "after " << changes;
  }
}
