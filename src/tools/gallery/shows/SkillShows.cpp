#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "master/hero/HeroSkillMaster.h"
#include "master/text/Localize.h"
#include "tools/driver/Driver.h"
#include "tools/gallery/Gallery.h"
#include "ui/main/PanelManager.h"
#include "ui/skill/ActiveSkillSelectSlotPopup.h"
#include "ui/skill/DamageMeterPopup.h"
#include "ui/skill/MainSkillEquipInfoPopup.h"
#include "ui/skill/SelectSkillListPopup.h"
#include "ui/skill/SkillAwakenConfirmPopup.h"
#include "ui/skill/SkillDetailPopup.h"
#include "ui/skill/SkillListView.h"
#include "ui/skill/SkillNotePopups.h"
#include "ui/skill/SkillPanel.h"

namespace {

List<Ref<UserMainSkillModel>> AllSkills() {
  return New<UserMainSkillUseCase>()->GetAll(PlaySession::CurrentHero(), true);
}

Ref<UserMainSkillModel> ShownSkill() { return SkillListView::FindSkill(AllSkills(), 105); }

void ShowSkillTab(Driver& game) {
  auto panel = PanelManager::Instance()->GetPanel<SkillPanel>();
  game.Await(panel->OpenAsync());
}

/// The table keeps no icons and texts of its own: this row borrows them.
void ShowRelic(Driver& game) {
  auto row = HeroSkillMaster::Get("SecondWind");
  row->Icon = DataCharacterAbility::Create(11100)->Icon();
  row->Name = DataCharacterAbility::Create(11100)->Name();
  row->Desc = DataCharacterAbility::Create(11100)->DescHeader();
  game.Open<RelicDetailPopup>(New<DataHeroSkill>(row, 1, 0));
}

const DamageMeterPopup::Damages shownDamages{
    {0, 5200450}, {104, 9120033}, {12100, 3400720}, {2011, 1200300}, {105, 1830}};

}  // namespace

void AddSkillShows(Gallery& gallery) {
  gallery.Add("SkillPanel", ShowSkillTab, Starts::FirstWorldPlayer);
  gallery.Add(
      "SkillPanel-Active",
      [](Driver& game) {
        ShowSkillTab(game);
        game.Tap("activeTab");
        game.Wait(0.5);
        for (auto& cell : Scenes::FindAll<SkillListViewItemChild>()) cell->GetNode().Find("new")->SetActive(true);
      },
      Starts::FirstWorldPlayer);
  gallery.Add("SkillDetailPopup", [](Driver& game) { game.Open<SkillDetailPopup>(ShownSkill()); });
  gallery.Add(
      "SkillDetailPopup-NotOwned",
      [](Driver& game) {
        auto skill = AllSkills().Find([](auto& any) { return any->Level() == 0 && !any->CanAwakening(); });
        game.Open<SkillDetailPopup>(skill);
      },
      Starts::FirstWorldPlayer);
  gallery.Add("SkillDetailPopup-Look", [](Driver& game) { game.Open<SkillDetailPopup>(AllSkills().Last()->Data()); });
  gallery.Add("SkillAwakenConfirmPopup", [](Driver& game) { game.Open<SkillAwakenConfirmPopup>(ShownSkill()); });
  gallery.Add("ActiveSkillSelectSlotPopup", [](Driver& game) {
    game.Open<ActiveSkillSelectSlotPopup>(List<Ref<UserMainSkillModel>>{ShownSkill()}, 2, 4);
  });
  gallery.Add("SelectSkillListPopup", [](Driver& game) {
    game.Open<SelectSkillListPopup>(UserMainSkillUseCase::DataOf(AllSkills()), Localize::Get("SelecteSkillListTitle"),
                                    Localize::Get("SelecteSkillListTip"));
    game.Wait(1);
    game.Tap("skills/skill[5]");
  });
  const auto openEquipped = [](Driver& game) { game.Open<MainSkillEquipInfoPopup>(PlaySession::CurrentHero()); };
  gallery.Add("MainSkillEquipInfoPopup", openEquipped);
  gallery.Add("MainSkillEquipInfoPopup-New", openEquipped, Starts::NewPlayer);
  gallery.Add("MainSkillListViewPopup", [](Driver& game) { game.Open<MainSkillListViewPopup>(AllSkills()); });
  gallery.Add("ActiveSkillDetailPopup",
              [](Driver& game) { game.Open<ActiveSkillDetailPopup>(AllSkills().Last()->Data()); });
  gallery.Add("RelicDetailPopup", ShowRelic);
  gallery.Add("DamageMeterPopup", [](Driver& game) {
    game.Open<DamageMeterPopup>(nullptr, PlaySession::CurrentHero()->DataCharacter()->DataEquipWeapon(), shownDamages,
                                true);
  });
}
