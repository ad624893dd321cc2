/*
 * Registers the shows of ability offers, popups and the lab panel. Each step puts the current hero
 * or user into a fitting state, opens its window and, where needed, waits and taps until the
 * wanted view stands. Offers are started with Forget, so the step can go on and tap while they are
 * open. Shows that need another start than usual name it as the last argument.
 */
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "master/ability/RandomAbilityLevelTableMaster.h"
#include "master/define/SkillEnums.h"
#include "tools/driver/Driver.h"
#include "tools/gallery/Gallery.h"
#include "ui/ability/AbilityInfoPopups.h"
#include "ui/ability/AbilityOffers.h"
#include "ui/ability/LabAbilityPanel.h"
#include "ui/ability/RandomAbilitySelectInfoPopup.h"
#include "ui/ability/SelectRandomAbilityPopup.h"
#include "ui/main/PanelManager.h"

namespace {

using ShownGroup = E_RandomAbilityTableType;

/// A hero in the middle of a run, whose next offer is due.
Ref<UserCharacterModel> HeroWithPicks() {
  // Changes the current hero itself and not a copy, so a caller may drop the result, as the first
  // show does.
  auto hero = PlaySession::CurrentHero();
  hero->InitializeSelectRandomAbility(nullptr);
  // The same id stands twice on purpose of the list: each entry becomes a pick of its own, seven
  // in all, from three groups.
  const std::pair<int32_t, ShownGroup> picks[] = {{11000, ShownGroup::Default}, {11000, ShownGroup::Default},
                                                  {13400, ShownGroup::Bonus},   {10000, ShownGroup::Default},
                                                  {11200, ShownGroup::Default}, {13000, ShownGroup::Special},
                                                  {13100, ShownGroup::Special}};
  for (auto [id, group] : picks) {
    auto pick = New<UserCharacterRandomAbility>();
    pick->Ability = DataCharacterAbility::Create(id)->ToUserEquipSkill();
    // The list holds what was offered with the pick, so the chosen id must be among the three.
    pick->List = List<int32_t>{10100, id, 12000};
    pick->Group = int32_t(group);
    hero->AddSelectRandomAbility(pick);
  }
  return hero;
}

// The offer is not awaited, so its cards get two seconds before the tap. Indices start at 0:
// card[1] is the second.
void MarkSecondCard(Driver& game) {
  game.Wait(2);
  game.Tap("cards/card[1]");
}

// A story may stand in the way both before the lab is opened and after it, hence the two skips.
void ShowLab(Driver& game) {
  Starts::SkipStory(game);
  game.Tap("lab");
  game.Wait(1);
  Starts::SkipStory(game);
}

}  // namespace

void AddAbilityShows(Gallery& gallery) {
  gallery.Add("RandomAbilitySelectPanel", [](Driver& game) {
    HeroWithPicks();
    AbilityOffers::ShowRandomAbilitySelect().Forget();
    MarkSecondCard(game);
  });
  gallery.Add(
      "RandomAbilitySelectPanel-Bonus",
      [](Driver& game) {
        AbilityOffers::ShowRandomAbilitySelectForBonus(ShownGroup::Bonus, 1).Forget();
        game.Wait(2);
      },
      Starts::NewPlayer);
  gallery.Add("SpecialAbilitySelectPanel", [](Driver& game) {
    AbilityOffers::ShowOneSpecialOffer(PlaySession::CurrentUser(), PlaySession::CurrentHero(), 0).Forget();
    MarkSecondCard(game);
  });
  gallery.Add("SelectRandomAbilityPopup", [](Driver& game) {
    game.Open<SelectRandomAbilityPopup>(100001, PlaySession::CurrentUser(), PlaySession::CurrentHero());
    // This is the seventh offer, so the popup has to list at least that many for the id given.
    game.Tap("offers/offer[6]");
  });
  gallery.Add("AbilityInfoPopup", [](Driver& game) { game.Open<AbilityInfoPopup>(HeroWithPicks()); });
  gallery.Add("RandomAbilityInfoPopup",
              [](Driver& game) { game.Open<RandomAbilityInfoPopup>(DataCharacterAbility::Create(10002), true); });
  gallery.Add("RandomAbilitySelectInfoPopup", [](Driver& game) {
    game.Open<RandomAbilitySelectInfoPopup>(HeroWithPicks());
    game.Wait(1);
  });
  gallery.Add("GetRandomAbilityPopup", [](Driver& game) { game.Open<GetRandomAbilityPopup>(List<int32_t>{10400}); });
  gallery.Add("LabAbilityPanel", ShowLab, Starts::FirstWorldBattle);
}
