/*
 * Works out how many picks a hero is owed, shows the offers and stores the answers. No counter of
 * open picks is kept: they follow from level and hero data, less the picks stored so far, so a row
 * that was broken off resumes where it stopped. For a random offer `NextOffer` finds the table
 * row, `RunGenerator` brings the generator to the right place, a panel returns the pick, and
 * `GivePick` hands it to the hero and the battle. `HoldBattle` stops the battle around a whole row
 * of offers.
 */
#include "ui/ability/AbilityOffers.h"

#include "base/App.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTimeScaleController.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/ability/ProjectUtilAbilities.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/rules/ability/DeckRandomAbililtyUseCase.h"
#include "domain/rules/reward/EquipGenerateSystem.h"
#include "domain/session/GoAppWatcher.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/core/FrameLoop.h"
#include "framework/util/SeedRandom.h"
#include "master/ability/RandomAbilityLevelTableMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/SkillEnums.h"
#include "ui/ability/RandomAbilitySelectPanel.h"
#include "ui/ability/SelectRandomAbilityPopup.h"
#include "ui/ability/SpecialAbilitySelectPanel.h"
#include "ui/kit/OpenWindow.h"
#include "ui/main/PanelManager.h"

namespace {

using OfferGroup = E_RandomAbilityTableType;

int32_t OffersEarned(const UserCharacterModel& character) {
  return RandomAbilityLevelTableMaster::GetList(character.Level(), OfferGroup::Default).Count();
}

/// Null where the group has none left for this hero.
Ref<RandomAbilityLevelTableMaster> NextOffer(const UserCharacterModel& character, OfferGroup group) {
  if (group != OfferGroup::Special && character.IsRandomAbilityMax()) return nullptr;
  const int32_t chosen = character.GetSelectAbilityCount(int32_t(group));
  // Default rows go by the hero's level. In the other groups the number of the pick stands in for
  // it: with 2 chosen the table is asked for 3, and the third row is the offer. With fewer rows
  // the group is used up.
  auto rows =
      RandomAbilityLevelTableMaster::GetList(group == OfferGroup::Default ? character.Level() : chosen + 1, group);
  return chosen < rows.Count() ? rows[chosen] : nullptr;
}

/// What the hero's abilities add to each run, by the group that it is offered from.
std::vector<std::pair<OfferGroup, int32_t>> BonusPicks(const DataCharacterHero& hero) {
  return {{OfferGroup::Bonus, hero.StartRandomSkillCount()},
          {OfferGroup::AttackOnly, hero.StartAttackSkillCount()},
          {OfferGroup::ActiveSkillOnly, hero.StartActiveSkillCount()},
          {OfferGroup::SupportOnly, hero.StartSupportSkillCount()}};
}

/// The generator of the run, after so many sets of cards.
Ref<SeedRandom> RunGenerator(const UserDataModel& user, const UserCharacterModel& character, OfferGroup group,
                             int32_t draws) {
  // Where `AscendTs` is 0, the user's `CreateTs` is the start. `Bonus` is seeded one higher, so it
  // doesn't run through the same sequence as the default offers.
  const int64_t start = character.AscendTs() != 0 ? character.AscendTs() : user.CreateTs();
  auto generator = New<SeedRandom>(int32_t(start + (group == OfferGroup::Bonus ? 1 : 0)));
  for (int32_t draw = 0; draw < draws; ++draw) generator->RandomForSeedIndex();
  return generator;
}

void GivePick(UserCharacterModel& character, const Ref<UserCharacterRandomAbility>& pick) {
  character.AddSelectRandomAbility(pick);
  // Without a battle the pick is still the hero's; only the sending and the saving fall away.
  auto battle = BattleManager::Instance();
  if (!battle) return;
  battle->SendSelectRandomAbility(pick);
  battle->SaveInPassing().Forget();  // a long row of offers holds the idle stage, and with it the regular save
}

}  // namespace

DisposeObject AbilityOffers::HoldBattle(const std::string& layer) {
  auto battle = BattleManager::Instance();
  if (!battle) return {nullptr, nullptr};
  auto hold = [battle, layer] { battle->TimeScale()->SetGlobalTimeScale(layer, 0); };
  auto goOn = [battle, layer] {
    // The battle or its time scale may be gone by the time the hold is let go.
    if (battle && battle->TimeScale()) battle->TimeScale()->RestoreGlobalTimeScale(layer);
  };
  hold();
  Link watching = EveryFrame().Subscribe(&*battle->Mono(), [battle, hold, goOn] {
    // While the player is away the battle runs on, and the first frame after the return holds it
    // again, unless it has reached its end by then.
    if (App::Watcher()->HasPlayerGone()) return goOn();
    if (battle->Phase() < BattlePhase::Ending) hold();  // whoever is back reads on in peace
  });
  return {nullptr, [goOn, watching]() mutable {
            // Without this the next frame would hold the battle again.
            watching.Dispose();
            goOn();
          }};
}

int32_t AbilityOffers::PendingCount(const Ref<UserCharacterModel>& character) {
  const DataCharacterHero& hero = *character->DataCharacter();
  const int32_t freeChoices = std::max(0, hero.StartSelectAllCount() - character->SelectAbilitySkillCount());
  int32_t pending = freeChoices;
  // Draws the next offer as a test and drops its cards. If there are some, all missing picks of
  // the group count, otherwise none.
  auto add = [&](OfferGroup group, int32_t due) {
    const int32_t missing = due - character->GetSelectAbilityCount(int32_t(group));
    auto offer = missing > 0 ? NextOffer(*character, group) : nullptr;
    if (offer && !Draw(PlaySession::CurrentUser(), character, *offer, 1).empty()) pending += missing;
  };
  // With 2 free choices open, 4 offers earned and nothing picked yet, 2 are left as default
  // offers, which makes 4 pending before the bonuses.
  add(OfferGroup::Default, OffersEarned(*character) - freeChoices);  // which take the place of the first offers
  for (auto [group, count] : BonusPicks(hero)) add(group, count);
  return pending;
}

Task<> AbilityOffers::ShowAllPending() {
  co_await ShowRandomAbilitySelect_All();
  for (auto [group, count] : BonusPicks(*PlaySession::CurrentHero()->DataCharacter())) {
    co_await ShowRandomAbilitySelectForBonus(group, count);
  }
  co_await ShowRandomAbilitySelect();
  co_await ShowSpecialAbilitySelect();
}

Task<> AbilityOffers::ShowRandomAbilitySelect() {
  return ShowRandomAbilitySelectForBonus(OfferGroup::Default, OffersEarned(*PlaySession::CurrentHero()));
}

Task<> AbilityOffers::ShowRandomAbilitySelectForBonus(E_RandomAbilityTableType group, int32_t targetCount) {
  auto character = PlaySession::CurrentHero();
  const int32_t chosen = character->GetSelectAbilityCount(int32_t(group));
  if (chosen >= targetCount) co_return;

  auto held = HoldBattle("RandomAbility");
  // `targetCount` is a total, not an addition: with 1 chosen and 3 wanted, the offers with index 1
  // and 2 are shown. One hold spans them, so the battle doesn't move in between.
  for (int32_t index = chosen; index < targetCount; ++index) {
    co_await ShowOneRandomOffer(PlaySession::CurrentUser(), character, index, group);
  }
}

Task<> AbilityOffers::ShowOneRandomOffer(Ref<UserDataModel> user, Ref<UserCharacterModel> character, int32_t index,
                                         E_RandomAbilityTableType group) {
  auto offer = NextOffer(*character, group);
  if (!offer) co_return;

  int32_t draws = 0;
  for (auto& pick : character->SelectAbilitySkillsForDTO()) {
    // A pick has used up its first set of cards and one more for each reroll: picks with 0 and 2
    // rerolls make 1 + 3 = 4 sets to skip. Those of other groups don't count.
    if (pick->Group == int32_t(group)) draws += pick->RerollCount + 1;
  }

  auto panel = PanelManager::Instance()->GetPanel<RandomAbilitySelectPanel>();
  auto pick =
      co_await panel->ShowAsync(group, user, character, index, RunGenerator(*user, *character, group, draws), offer);
  if (!pick) co_return;
  // Has to be set before `GivePick` stores it, since later draws are counted by the group of the
  // stored picks.
  pick->Group = int32_t(group);
  GivePick(*character, pick);
}

Task<> AbilityOffers::ShowRandomAbilitySelect_All() {
  auto character = PlaySession::CurrentHero();
  const int32_t missing = character->DataCharacter()->StartSelectAllCount() - character->SelectAbilitySkillCount();
  if (missing <= 0) co_return;

  auto held = HoldBattle("RandomAbility");
  const int32_t table = GlobalConfigMaster::GetInt(E_GlobalConfig::RandomAbilityAllTableId);
  for (int32_t made = 0; made < missing; ++made) {
    auto pick = New<UserCharacterRandomAbility>();
    pick->Ability = co_await OpenWindow<SelectRandomAbilityPopup>(table, PlaySession::CurrentUser(), character);
    // No choice ends the whole row. What is missing stays due, since it is counted from the stored
    // picks.
    if (!pick->Ability) co_return;
    // No set of cards was dealt here, so the list holds the pick alone.
    pick->List = List<int32_t>{pick->Ability->SkillId};
    GivePick(*character, pick);
  }
}

Task<> AbilityOffers::ShowOneSpecialOffer(Ref<UserDataModel> user, Ref<UserCharacterModel> character, int32_t index) {
  const int32_t chosen = character->SelectSpecialAbilitySkillsForDTO().Count();
  auto rows = RandomAbilityLevelTableMaster::GetList(character->Level(), OfferGroup::Special);
  if (chosen >= rows.Count()) co_return;

  // One step for each special pick so far; rerolls aren't added here, unlike in
  // `ShowOneRandomOffer`.
  auto generator = RunGenerator(*user, *character, OfferGroup::Special, chosen);
  auto panel = PanelManager::Instance()->GetPanel<SpecialAbilitySelectPanel>();
  if (auto pick = co_await panel->ShowAsync(user, character, index, generator, rows[chosen])) {
    GivePick(*character, pick);
  }
}

List<Ref<UserEquipSkill>> AbilityOffers::Draw(const Ref<UserDataModel>& user, const Ref<UserCharacterModel>& character,
                                              const RandomAbilityLevelTableMaster& offer, int32_t seed,
                                              const List<int32_t>& refused) {
  const auto& held = character->SelectAbilitySkills();
  List<int32_t> families;
  // Lists each family once, however many of its abilities the hero holds.
  for (auto& ability : held) {
    if (!families.Contains(ability->ConvertRandomAbilityIdGroup()))
      families.Add(ability->ConvertRandomAbilityIdGroup());
  }
  const auto fullKinds = ProjectUtil::GetRandomAbilityMaxTypes(character->DataCharacter(), held);
  auto drawFrom = [&](const List<int32_t>& deck) {
    auto cards =
        EquipGenerateSystem::RandomAbility(deck, offer.EquipSkillTable, offer.Count, seed, {}, fullKinds, families);
    // Null becomes an empty list, so that the cards can be counted and added to below.
    return cards ? cards : List<Ref<UserEquipSkill>>();
  };
  // The deck is the default one whatever group the offer is from; what sets offers apart here is
  // the table and the count in their row.
  const auto deck = New<DeckRandomAbililtyUseCase>(user, character)->GetDeck(OfferGroup::Default);
  const auto cards = drawFrom(deck.Where([&](int32_t id) { return !refused.Contains(id); }));
  if (cards.Count() >= offer.Count) return cards;
  const auto isDealt = [&](int32_t id) { return bool(cards.Find([id](auto& card) { return card->SkillId == id; })); };
  // The second draw takes the same seed but leaves out the cards just dealt, so it can't repeat
  // them, while refused ones are back in. For a count of 3 with 1 card dealt, its first 2 are
  // added.
  for (auto& card : drawFrom(deck.Where([&](int32_t id) { return !isDealt(id); }))) {
    if (cards.Count() < offer.Count) cards.Add(card);
  }
  return cards;
}
