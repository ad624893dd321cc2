/*
 * Describes the grade raises and skill rolls of equipment as offers: what they cost, which texts
 * they show and how their result is drawn. A Draw rolls the result first and returns a function
 * that applies it, or null when nothing fitting can be drawn, so drawing alone leaves the piece as
 * it was. The legendary and abyss windows choose between a raise and a reroll by the target's
 * present grade. The helpers above the classes are shared, so that a drawn skill is checked
 * against those the piece keeps.
 */
#include "ui/equipment/upgrade/EquipGradeUpPopups.h"

#include <algorithm>

#include "base/App.h"
#include "battle/root/BattleEvents.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/equip/DataEquipSkillTree.h"
#include "domain/data/shop/DataPay.h"
#include "domain/rules/reward/EquipGenerateSystem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "engine/core/Format.h"
#include "engine/data/Preferences.h"
#include "framework/save/SaveDataManager.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/WeightedChoice.h"
#include "master/PopupExtension.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_Contents.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/price/CurrencyView.h"

namespace {
// Compared by order as well as for equality, so a higher grade needs a higher number.
constexpr int32_t epicGrade = 4, legendGrade = 5, mythicGrade = 6, abyssGrade = 7;

// The config entry holds the id of the price, not the amount.
Ref<DataPay> PriceOf(E_GlobalConfig payId) { return New<DataPay>(GlobalConfigMaster::GetInt(payId)); }

bool IsGradeUpInService() { return App::Firebase()->Remote()->IsEquipGradeUpSystem(); }

/// The skills that a piece has beside those that are replaced.
List<int32_t> KeptSkills(const UserEquipModel& piece, const DataEquip::Abilities& replaced) {
  // With nothing to replace, the ids of all ability skills of the piece come back.
  return piece.DataEquip()
      ->AbilitySkills()
      .Where([&](auto& ability) { return !replaced.Contains(ability); })
      .Select([](auto& ability) { return ability->EquipSkillId(); });
}

/// From the table of a grade in the piece's skill tree, and none that has no place beside the kept ones; null where the
/// tree has no such table.
List<Ref<UserEquipSkill>> DrawSkills(const UserEquipModel& piece, int32_t grade, int32_t count,
                                     const List<int32_t>& kept) {
  const DataEquipSkillTree tree(piece.DataEquip()->Master()->EquipSkillTree);
  // Skills with an overlap key of 0 rule nothing out, so just the ids of those with a key are
  // handed on.
  return EquipGenerateSystem::GenerateSkills(tree.GetSkillTable(grade), count, 0, kept.Where([](int32_t skillId) {
    return EquipSkillMaster::Get(skillId)->OverlapKey != 0;
  }));
}

Ref<UserEquipSkill> DrawOverSkill(const UserEquipModel& piece, const List<int32_t>& kept) {
  const auto drawn = DrawSkills(piece, legendGrade, 1, kept);
  // The list itself can be null where the tree lacks the table, so that is tested before it is
  // asked whether it's empty.
  return drawn && !drawn.empty() ? drawn.First() : nullptr;
}

/// For missions.
std::function<void()> ReportGradeOf(const Ref<UserEquipModel>& piece) {
  // The grade is read when the report is sent, not when the offer is built, so a raise made in
  // between is counted.
  return [piece] { EquipActions::Events().SendGradeUpEquip(piece->DataEquip()->Grade()); };
}

/// The next grade, with a drawn over skill.
EquipWorkPopup::Offer OfferOfGrade(const Ref<UserEquipModel>& target, int32_t materialCount, Ref<DataPay> price,
                                   E_Localize tip, void (UserEquipModel::*raise)(Ref<UserEquipSkill>)) {
  return {.IsInService = IsGradeUpInService(),
          .MaterialCount = materialCount,
          .Price = std::move(price),
          .Tip = tip,
          .Caption = E_Localize::UPGRADE,
          .Question = E_Localize::AskEquipGradeUp,
          .QuestionWithRefund = E_Localize::AskEquipFusionExistRuby,
          .Draw = [target, raise](const EquipWorkPopup::Pieces&) -> EquipWorkPopup::Change {
            // A raise adds a skill and replaces none, so the new one has to fit beside everything
            // the piece has now.
            const auto skill = DrawOverSkill(*target, KeptSkills(*target, {}));
            if (!skill) return nullptr;
            // The skill is already drawn and copied in here; the method passed as raise decides
            // which grade step it goes into. This lets the legendary and the mythic window share
            // the offer.
            return [target, raise, skill] { (*target.*raise)(skill); };
          },
          .Report = ReportGradeOf(target)};
}
}  // namespace

// ---- Legendary

/// The higher grades once they are open, too: their own windows take a piece that few have by then.
std::vector<EquipWorkPopup::Part> EquipGradeUpPopup::Parts() const {
  auto parts = EquipWorkPopup::Parts();
  for (const Part higher : {Part{E_Contents::EquipMythic, E_Localize::EquipGradeUpMythicTip},
                            Part{E_Contents::EquipAbyss, E_Localize::EquipGradeUpAbyssTip}}) {
    if (PlaySession::IsUnlock(higher.Contents)) parts.push_back(higher);
  }
  return parts;
}

EquipWorkPopup::Offer EquipGradeUpPopup::CurrentOffer() const {
  const Ref<UserEquipModel>& target = _currentEquipModel;
  // Below legendary the offer is a raise; from there on it is a reroll of the over skills. After a
  // successful raise the next call therefore gives the reroll offer.
  if (target->DataEquip()->Grade() < legendGrade) {
    return OfferOfGrade(target, GlobalConfigMaster::GetInt(E_GlobalConfig::LegendUpMaterialCount),
                        PriceOf(E_GlobalConfig::LegendUpNeedPayId), E_Localize::TipLegendUpgrade,
                        &UserEquipModel::OverGradeUp);
  }
  return {.IsInService = IsGradeUpInService(),
          .MaterialCount = GlobalConfigMaster::GetInt(E_GlobalConfig::LegendRerollMaterialCount),
          .Price = PriceOf(E_GlobalConfig::LegendRerollNeedPayId),
          .Tip = E_Localize::TipLegendReroll,
          .Caption = E_Localize::RerollButton,
          .Question = E_Localize::AskEquipGradeReroll,
          .QuestionWithRefund = E_Localize::AskEquipFusionExistRuby,
          .Abilities = {.Over = true, .Locks = true},
          .Draw = [target](const Pieces&) -> Change {
            const auto& overSkills = target->DataEquip()->OverSkills();
            // Unlocked over skills are left out of the kept ones, since they go away. With A
            // locked and B open, A counts as kept along with the main and sub skills, while B
            // doesn't stand in the way of its own successor.
            List<int32_t> kept = KeptSkills(*target, overSkills.Where([](auto& old) { return !old->IsLock(); }));
            const auto skills = overSkills.Select([&](auto& old) {
              // A locked skill goes back in at its own position, so the new list has the same
              // length and order as the old one.
              if (old->IsLock()) return old->ToUserEquipSkill();
              const auto drawn = DrawOverSkill(*target, kept);
              if (drawn) kept.Add(drawn->SkillId);  // the next one has to fit beside it, too
              return drawn;
            });
            // A single failed draw gives up the whole roll, so that no piece ends up with a gap.
            // The same goes for more skills than the over grade has room for: two skills at over
            // grade 1 give null.
            if (skills.Contains(nullptr) || target->OverGrade() < skills.Count()) return nullptr;
            return [target, skills] { target->RerollOverSkill(skills); };
          }};
}

void EquipGradeUpPopup::Listen() {
  ButtonClickEventHelper::OnClickEvent(_mythicButton).Subscribe(this, [this] {
    return OpenHigherGrade<EquipGradeUpMythicPopup>();
  });
  ButtonClickEventHelper::OnClickEvent(_abyssButton).Subscribe(this, [this] {
    return OpenHigherGrade<EquipGradeUpAbyssPopup>();
  });
  // The window counts as updated when StoreSkillLocks returns true, not at any tap on a lock.
  _abilityView->OnClickOverAbilityLock().Subscribe(this, [this](Ref<DataEquip> shown) {
    if (EquipActions::StoreSkillLocks(_currentEquipModel, *shown, "EquipGradeUp OverAbility Lock")) _isUpdated = true;
  });
}

// The buttons follow the grade and so are set again here with the materials. At grade 4 both are
// hidden; at 5 the mythic one can show, and from 6 on the abyss one, provided their contents are
// unlocked.
Task<> EquipGradeUpPopup::ResetMaterials() {
  const int32_t grade = _currentEquipModel->DataEquip()->Grade();
  const bool hasMythic = PlaySession::IsUnlock(E_Contents::EquipMythic);
  _abilityViewRoot->SetActive(grade >= legendGrade && hasMythic);
  _mythicButton->GetNode().SetActive(grade == legendGrade && hasMythic);
  _abyssButton->GetNode().SetActive(grade >= mythicGrade && PlaySession::IsUnlock(E_Contents::EquipAbyss));
  return EquipWorkPopup::ResetMaterials();
}

Task<bool> EquipGradeUpPopup::MayBeginAsync() {
  const auto skills = _currentEquipModel->DataEquip()->OverSkills();
  const auto locked = std::ranges::count_if(skills.Items(), [](auto& skill) { return skill->IsLock(); });
  // With every over skill locked a roll would change nothing. The test for more than 0 lets an
  // epic piece through, which may have none: there 0 locked equals 0 skills.
  if (locked > 0 && locked == skills.Count()) {
    co_await PopupExtension::ShowOk(App::Popup(), E_Localize::SkillRerollErrorByLock);
    co_return false;
  }
  const std::string warned = ToText(E_Localize::SkillRerollWarning);
  // The warning is about rolling two or more skills with no lock set. The name of its text serves
  // as the key under which the store remembers that it was accepted.
  if (skills.Count() < 2 || locked > 0 || SaveDataManager::Store().GetInt(warned) != 0) co_return true;
  if (!co_await EquipActions::Ask(E_Localize::SkillRerollWarning)) co_return false;
  // Stored after a yes, so a player who declines is warned again the next time.
  SaveDataManager::Store().SetInt(warned, 1);
  co_return true;
}

// Opens the window of a higher grade for the same piece. If that one reports a change, this one is
// marked as updated and closes too, as its own view of the piece is out of date. The template can
// stay in this source file because Listen, which uses it, is here as well.
template <class Window>
Task<> EquipGradeUpPopup::OpenHigherGrade() {
  if (_isProcess) co_return;
  if (co_await OpenWindow<Window>(_currentEquipModel)) {
    _isUpdated = true;
    _closeButton->Click();
  }
}

// ---- Mythic

EquipWorkPopup::Offer EquipGradeUpMythicPopup::CurrentOffer() const {
  Offer offer = OfferOfGrade(_currentEquipModel, GlobalConfigMaster::GetInt(E_GlobalConfig::MythicUpMaterialCount),
                             PriceOf(E_GlobalConfig::MythicUpNeedPayId), E_Localize::TipMythicUpgrade,
                             &UserEquipModel::MythicGradeUp);
  // Set here and not in the shared offer, because the legendary window goes on to rerolls after
  // its raise.
  offer.IsLast = true;
  return offer;
}

// ---- Abyssal

EquipWorkPopup::Offer EquipGradeUpAbyssPopup::CurrentOffer() const {
  const Ref<UserEquipModel>& target = _currentEquipModel;
  // Decides between the first raise and a reroll for count, price and texts alike. The draw is the
  // same for both.
  const bool isFirst = target->DataEquip()->Grade() < abyssGrade;
  return {.IsInService = IsGradeUpInService(),
          .MaterialCount = GlobalConfigMaster::GetInt(isFirst ? E_GlobalConfig::AbyssUpMaterialCount
                                                              : E_GlobalConfig::AbyssRerollMaterialCount),
          .Price = isFirst ? PriceOf(E_GlobalConfig::AbyssUpNeedPayId) : PriceOf(E_GlobalConfig::AbyssRerollNeedPayId),
          .Tip = isFirst ? E_Localize::ShortTipAbyssUpgrade : E_Localize::ShortTipAbyssReroll,
          .Caption = isFirst ? E_Localize::UPGRADE : E_Localize::AbyssRerollButton,
          .Question = isFirst ? E_Localize::AskEquipAbyssGradeUp : E_Localize::AskEquipAbyssReroll,
          .QuestionWithRefund = E_Localize::AskEquipAbyssExistRuby,
          .Draw = [target](const Pieces& materials) -> Change {
            WeightedChoice<Ref<UserEquipSkill>> choice;
            for (auto& material : materials) {
              // Positions start again at 1 for each material, so the weight depends on a skill's
              // place within its own piece. With weights of 100, 100 and 50, two materials of
              // three skills sum to 500, and the third skill of either has a chance of 50 in 500,
              // or 10%.
              int32_t position = 0;
              for (auto& skill : material->DataEquip()->MainSkills()) {
                choice.Add(skill->ToUserEquipSkill(),
                           GlobalConfigMaster::GetInt(Format("AbyssUpSkillWeight_{0}", ++position), 100));
              }
            }
            // Materials without main skills, or with weights of 0 throughout, leave nothing to
            // choose from.
            if (choice.Sum() < 1) return nullptr;
            // The choice is made while the function is being built, so applying it later can't
            // give a different skill.
            return [target, skill = choice.Choice().first] { target->AbyssGradeUp(skill); };
          },
          .Report = ReportGradeOf(target)};
}

Task<> EquipGradeUpAbyssPopup::ResetMaterials() {
  // The base runs first, so the tip set below has the last word. Without an abyss skill the tip
  // stays as the base left it.
  co_await EquipWorkPopup::ResetMaterials();
  const auto& skills = _currentEquipModel->DataEquip()->AbyssSkills();
  if (!skills.empty())
    _tipText->SetText(Localize::GetWithArgs(E_Localize::ShortTipAbyssReroll, skills.First()->DescResult()));
}

// ---- New sub skills

EquipWorkPopup::Offer EquipRenewalPopup::CurrentOffer() const {
  const Ref<UserEquipModel>& target = _currentEquipModel;
  const Ref<SDKFirebaseRemote>& remote = App::Firebase()->Remote();
  // A super user gets in even while the system is switched off for others.
  return {.IsInService = remote->IsSuperUser() || remote->IsEquipRenewalSystem(),
          .MaterialCount = GlobalConfigMaster::GetInt(E_GlobalConfig::EquipRenewalMaterialCount),
          .Price = Runes(GlobalConfigMaster::GetInt(E_GlobalConfig::RenewRuneItemId),
                         GlobalConfigMaster::GetInt(E_GlobalConfig::EquipRenewalNeedRune)),
          .TooPoor = E_Localize::NotEnoughRenewalRune,
          .Tip = E_Localize::EquipRenewalTip,
          .Caption = E_Localize::EquipRenewalButton,
          .Question = E_Localize::AskEquipRenewal,
          .QuestionWithRefund = E_Localize::AskEquipFusionExistRuby,
          .Abilities = {.Sub = true},
          .Draw = [target](const Pieces&) -> Change {
            // The count stays what the piece has now, and the table is the epic one whatever its
            // grade. The old sub skills aren't among the kept ones, as the whole set is replaced.
            const auto skills = DrawSkills(*target, epicGrade, target->SubSkillCount(),
                                           KeptSkills(*target, target->DataEquip()->SubSkills()));
            if (!skills) return nullptr;
            return [target, skills] { target->RerollSubSkill(skills); };
          },
          .Report =
              [] {
                PlaySession::CurrentUser()->AddEquipRenewalCount();
                EquipActions::Events().SendEquipRenewal();
              },
          .IsLast = true};
}
