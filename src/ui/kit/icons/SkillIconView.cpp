/*
 * Fills a skill's cell from its data, or from the player's own skill with level, cards and
 * awakening. The overload for an owned skill first runs the plain one, which hides the gauge, then
 * UpdateView, which shows it again and decides anew whether the level is seen. UpdateView may be
 * called alone later, as long as the skill is the same.
 */
#include "ui/kit/icons/SkillIconView.h"

#include "base/screen/LookTables.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "engine/core/Format.h"
#include "master/hero/MainSkillMaster.h"
#include "ui/kit/UIExtensionIcons.h"

Task<> SkillIconView::InitializeAsync(Ref<DataMainSkill> skill) {
  Show(_mainRoot, true);
  Show(_emptyRoot, false);
  Show(_gaugeRoot, false);
  UIExtension::LoadIcon(_icon, skill);
  ShowGrowth(*skill, skill->Level() >= 1);

  HideSlotMark();
  const auto slot = size_t(skill->SlotType());
  // Slot types count from 1 and marks from 0, so type 2 lights mark 1. A cell with fewer than
  // three marks lights none, which keeps the index in range.
  if (_skillTypeMarks.size() > 2 && slot >= 1 && slot <= 3) Show(_skillTypeMarks[slot - 1], true);
  GetNode().SetActive(true);
  co_return;
}

Task<> SkillIconView::InitializeAsync(Ref<UserMainSkillModel> skill) {
  if (!skill) co_return SetEmpty();
  co_await InitializeAsync(skill->Data());
  UpdateView(skill);
}

void SkillIconView::UpdateView(const Ref<UserMainSkillModel>& skill) {
  const int32_t cards = skill->CardCount();
  // A single card is enough to show the level here, even at level 0.
  ShowGrowth(*skill->Data(), cards > 0 || skill->Level() > 0);
  Show(_gaugeRoot, true);

  const bool isMax = skill->IsMaxAwakenLevel();
  UIExtension::Set(
      _count, isMax ? Format("{0} / <color=red>MAX</color>", cards) : Format("{0} / {1}", cards, skill->NeedCount()));
  if (_levelSlider) _levelSlider->SetValue(isMax ? 0 : float(cards) / float(skill->NeedCount()));
}

// The bonus is added into the number and turns it yellow: level 5 with a bonus of 2 reads Lv.7. A
// skill whose master has a MaxLevel of 0 shows no level text.
void SkillIconView::ShowGrowth(const DataMainSkill& skill, bool showsLevel) {
  const int32_t bonus = skill.AddLevelByHeroSkill();
  Show(_levelRoot, showsLevel);
  UIExtension::SetActive(_level, skill.Master()->MaxLevel != 0);
  UIExtension::Set(_level, bonus < 1 ? Format("Lv.{0}", skill.Level())
                                     : Format("<color=yellow>Lv.{0}</color>", skill.Level() + bonus));
  Show(_awakenRoot, skill.AwakenLevel() > 0);
  UIExtension::Set(_awakenLevel, skill.AwakenLevel());
  _frame->SetColor(SkillGradeColorTable::Get()[skill.Master()->Grade]);
}

void SkillIconView::HideSlotMark() {
  for (auto& mark : _skillTypeMarks) Show(mark, false);
}

void SkillIconView::SetEmpty() {
  Show(_mainRoot, false);
  Show(_emptyRoot, true);
  GetNode().SetActive(true);
}
