/*
 * Draws the building blocks of the interface on one sheet and registers the general dialogs one by
 * one. The sheet is a prefab whose nodes are found by name, and each gets real data from the
 * masters or from the current player. Some views are awaited and others are only started, so the
 * sheet ends with a wait that gives the latter time to fill. The dialogs need no such setup and
 * are opened directly with sample arguments.
 */
#include "base/App.h"
#include "base/screen/LookTables.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/companion/DataCharacterSupporter.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/reward/DataTreasure.h"
#include "domain/data/shop/DataPay.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/pet/UserPetModel.h"
#include "domain/userdata/pet/UserPetUseCase.h"
#include "domain/userdata/recovery/UserRecoveryEntity.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/lists/RecyclingList.h"
#include "engine/ui/widgets/RawImage.h"
#include "master/companion/SupporterMaster.h"
#include "master/define/Const.h"
#include "master/define/E_Language.h"
#include "master/define/ItemEnums.h"
#include "master/growth/AscendUpgradeMaster.h"
#include "master/text/Localize.h"
#include "tools/driver/Driver.h"
#include "tools/gallery/Gallery.h"
#include "ui/kit/dialogs/BuyConfirmPayPopup.h"
#include "ui/kit/dialogs/BuyConfirmPaySlidePopup.h"
#include "ui/kit/dialogs/BuyConfirmPopup.h"
#include "ui/kit/dialogs/ContentsOpenPopup.h"
#include "ui/kit/dialogs/SelectButtonPopup.h"
#include "ui/kit/icons/CharacterAbilityIconView.h"
#include "ui/kit/icons/CharacterIconView.h"
#include "ui/kit/icons/CharacterStatusView.h"
#include "ui/kit/icons/EquipIconView.h"
#include "ui/kit/icons/ItemIconView.h"
#include "ui/kit/icons/PetIconView.h"
#include "ui/kit/icons/SkillIconView.h"
#include "ui/kit/icons/SupporterIconView.h"
#include "ui/kit/icons/UICharacter3DView.h"
#include "ui/kit/price/CurrencyView.h"
#include "ui/kit/price/PayNeedCountView.h"
#include "ui/kit/recovery/RecoveryTimerView.h"
#include "ui/reward/RewardListView.h"

namespace {
// Each cell is found by its name in the prefab and used without a check, so a renamed node or a
// missing view component breaks the whole sheet. Filled cells stand beside empty ones for
// equipment, skill and pet, to show both states. The started tasks are not awaited here; the
// caller's final wait covers them.
void FillKitCells(const Node& sheet) {
  sheet.Find("weapon")->Get<EquipIconView>()->Initialize(DataEquip::Create(11401, 45, 0, 0, 12, 1), true, true);
  sheet.Find("rune")->Get<EquipIconView>()->Initialize(DataEquip::Create(17103, 9, 0, 0, 0, 0));
  sheet.Find("slot")->Get<EquipIconView>()->SetEmpty();
  sheet.Find("hero")->Get<CharacterIconView>()->InitiailzeAsync(PlaySession::CurrentHero()).Forget();
  sheet.Find("item")->Get<ItemIconView>()->InitializeAsync(New<DataItem>(20, 1250)).Forget();
  sheet.Find("ability")
      ->Get<CharacterAbilityIconView>()
      ->InitiailzeAsync(DataCharacterAbility::Create(3001), true)
      .Forget();
  // The first skill is taken from the player's own list, as is the first pet below, so the player
  // of this show must have at least one of each.
  sheet.Find("skill")->Get<SkillIconView>()->InitializeAsync(New<UserMainSkillUseCase>()->GetAll().First()).Forget();
  sheet.Find("noSkill")->Get<SkillIconView>()->SetEmpty();
  sheet.Find("pet")->Get<PetIconView>()->InitializeAsync(New<UserPetUseCase>()->GetAll().First()).Forget();
  sheet.Find("noPet")->Get<PetIconView>()->SetEmpty();
  sheet.Find("supporter")
      ->Get<SupporterIconView>()
      ->InitializeAsync(New<DataCharacterSupporter>(SupporterMaster::Get(1), 3))
      .Forget();
}

void ShowKit(Driver& game) {
  // The canvas comes first because the sheet is copied beneath it and is made of interface views.
  auto canvas = Prefab::Load("Prefab/UI/PanelCanvas")->CopyTo(Scenes::Active()->Top());
  auto sheet = Prefab::Load("Prefab/Gallery/Kit")->CopyTo(*canvas);
  const auto hero = PlaySession::CurrentHero()->DataCharacter();
  FillKitCells(*sheet);

  auto energy = PlaySession::CurrentEnergy();
  // The points are used before the timer view gets the model, so the view starts out with some
  // missing.
  energy->UsePoint(40);
  sheet->Find("energy")->Get<BaseRecoveryTimerView>()->Initialize(energy);
  sheet->Find("entries")->Get<BaseRecoveryTimerView>()->Initialize(
      New<UserRecoveryUseCase>()->GetModel(E_RecoveryType::Raid));
  // The rewards use different constructors: Coin and Gem take one number after the type, Equip,
  // Skill and Pet take two, and the treasure has a number in front of its type. Mind the order
  // when adding one, since numbers are easily swapped without a compile error.
  game.Await(sheet->GetBelow<RewardListView>()->InitializeAsync(
      {New<DataRewardItem>(E_ItemType::Coin, 12500000), New<DataRewardItem>(E_ItemType::Gem, 300),
       New<DataRewardItem>(E_ItemType::Equip, 11301, 1), New<DataRewardItem>(E_ItemType::Skill, 106, 5),
       New<DataRewardItem>(E_ItemType::Pet, 2, 1), New<DataRewardItem>(1, E_ItemType::Treasure, 1)}));
  sheet->Find("stats")->Get<CharacterStatusView>()->Initialize(hero);
  game.Await(UIExtension::Create3dViewAsync(sheet->Find("figure")->Get<RawImage>(), hero));
  // Filling with zero shows the list as it looks without entries.
  sheet->Find("list")->Get<RecyclingList>()->Fill(0);
  // The same price view appears twice, with a three-digit number here and a seven-digit one below,
  // so the layout is seen at both widths.
  sheet->Find("cheap")->GetBelow<PayNeedCountView>()->Show(1, 500);
  sheet->Find("dear")->GetBelow<PayNeedCountView>()->Show(2, 9000000);
  game.Wait(0.5);
}

// Each call builds a new object, so the two arguments of the slide popup are equal in content but
// separate.
Ref<DataAscendUpgrade> UpgradeOnOffer() { return New<DataAscendUpgrade>(AscendUpgradeMaster::Get(1), 5); }
}  // namespace

void AddKitShows(Gallery& gallery) {
  gallery.Add("Kit", ShowKit);
  gallery.Add("CurrencyView", [](Driver& game) {
    // The view is a shared instance and is shown directly, not opened as a popup, so the show
    // awaits it and then adds its own half second.
    game.Await(CurrencyView::Instance()->ShowAsync());
    game.Wait(0.5);
  });
  gallery.Add("BuyConfirmPayPopup", [](Driver& game) {
    game.Open<BuyConfirmPayPopup>("", New<DataRewardItem>(E_ItemType::Equip, 11401, 1), New<DataPay>(4));
  });
  gallery.Add("BuyConfirmPaySlidePopup",
              [](Driver& game) { game.Open<BuyConfirmPaySlidePopup>(UpgradeOnOffer(), UpgradeOnOffer()); });
  gallery.Add("ContentsOpenPopup", [](Driver& game) {
    game.Open<ContentsOpenPopup>("EquipFusion", Localize::Get("ContentsUnlockFormatEquipFusion"), 5);
  });
  gallery.Add("BuyConfirmPopup-Refill",
              [](Driver& game) { game.Open<BuyConfirmPopup>(E_RecoveryType::Raid, 60, 3, 1); });
  gallery.Add("BuyConfirmPopup-Chest", [](Driver& game) {
    game.Open<BuyConfirmPopup>(Localize::Get("TreasureName_1"), Localize::Get("TreasureDesc_1"), New<DataTreasure>(1),
                               Const::ITEM_ID_PAY_GEM, 300, true);
  });
  gallery.Add("SelectButtonPopup", [](Driver& game) {
    List<SelectButtonEntity> languages;
    // The last field is true for Chn alone, so the four entries carry false, false, false, true.
    // The name and the icon come from tables looked up by the language itself, so the order here
    // affects only the order of the buttons.
    for (auto language : {E_Language::Eng, E_Language::Kor, E_Language::Jpn, E_Language::Chn}) {
      languages.Add(
          {Localize::GetLanguageNameText(language), LanguageIconTable::Get()[language], language == E_Language::Chn});
    }
    game.Open<SelectButtonPopup>(Localize::Get("SYSTEM_POPUP_TITLE_DEFAULT"), languages, 1, true);
  });
  gallery.Add("SelectButtonListPopup", [](Driver& game) {
    List<std::string> names;
    // Items are built with a count of zero just to read their names. Id 4 is left out, so row and
    // id part from there: the row at index 2 is id 3, but the row at index 3 is id 5. That makes
    // thirteen names.
    for (int32_t id : {1, 2, 3, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14}) names.Add(New<DataItem>(id, 0)->Name());
    game.Open<SelectButtonListPopup>(Localize::Get("SYSTEM_POPUP_TITLE_DEFAULT"), names, 2);
  });
}
