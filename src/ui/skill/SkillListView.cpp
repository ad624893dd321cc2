/*
 * Builds one cell per skill from a template and keeps the cells in step with the models
 * afterwards. A tap on a cell's icon sends the model that the cell holds at that moment to the
 * list, which passes it on to its own subscribers. `InitializeAsync` throws the old cells away,
 * while the other methods change the cells in place and match them by skill id.
 */
#include "ui/skill/SkillListView.h"

#include "domain/userdata/skill/UserMainSkillModel.h"
#include "ui/kit/CopyBeside.h"

void SkillListViewItemChild::Awake() {
  _iconView->OnClick().Subscribe(this, [this] {
    _new->SetActive(false);
    _subjectClick.Send(_data);
  });
}

Task<> SkillListViewItemChild::InitializeAsync(Ref<UserMainSkillModel> skill, bool isEquiped, bool hideSlotMark) {
  UnSelect();
  _hideSlotMark = hideSlotMark;
  UpdateView(skill, isEquiped);
  co_return;
}

void SkillListViewItemChild::UpdateView(Ref<UserMainSkillModel> model, bool isEquiped) {
  _data = std::move(model);
  UpdateView(isEquiped);
}

void SkillListViewItemChild::UpdateView(bool isEquiped) {
  // At level 0 with enough cards there is no lock and the cell shines; the badge also needs an
  // awakening level above 0.
  const bool isLearned = _data->Level() > 0, canAwaken = _data->CanAwakening();
  _lock->SetActive(!isLearned && !canAwaken);
  _equiped->SetActive(isEquiped);
  _unObtained->SetActive(!canAwaken && _data->CardCount() <= 0);
  _iconView->InitializeAsync(_data).Forget();
  if (_hideSlotMark) _iconView->HideSlotMark();
  _new->SetActive(canAwaken && _data->AwakenLevel() > 0);
  _shine->StopShine();
  if (canAwaken && !isLearned) _shine->PlayShine(0.7f, 0.6f);
}

Task<> SkillListView::InitializeAsync(Skills skills, List<int32_t> equiped, bool hideSlotMark) {
  // The exchange empties `_cells` first, so the list holds no cell whose node is already
  // destroyed.
  for (auto& cell : std::exchange(_cells, {})) cell->GetNode().Destroy();
  if (!skills) skills = Skills();
  _group->SetActive(skills.Count() > 0);
  for (auto& skill : skills) {
    auto cell = CopyBeside(_template);
    _cells.Add(cell);
    cell->OnClick().Subscribe(this, [this](Ref<UserMainSkillModel> tapped) { _subjectClick.Send(tapped); });
    co_await cell->InitializeAsync(skill, equiped.Contains(skill->Id()), hideSlotMark);
  }
  _scroll->SetVerticalPosition(1);
}

void SkillListView::UpdateView(const Ref<UserMainSkillModel>& model, bool isEquip) {
  for (auto& cell : _cells) {
    if (cell->Data()->Id() == model->Id()) return cell->UpdateView(model, isEquip);
  }
}

void SkillListView::UpdateView(const Skills& skills, const List<int32_t>& equiped) {
  for (auto& cell : _cells) {
    const int32_t id = cell->Data()->Id();
    // With an empty `skills` each lookup gives null, so the cells keep their models and just the
    // equipped marks can change.
    auto model = FindSkill(skills, id);
    cell->UpdateView(model ? model : cell->Data(), equiped.Contains(id));
  }
}

void SkillListView::Select(int32_t id) {
  // An id that no cell has clears the selection.
  for (auto& cell : _cells) cell->Data()->Id() == id ? cell->Select() : cell->UnSelect();
}

Ref<UserMainSkillModel> SkillListView::FindSkill(const Skills& skills, int32_t id) {
  for (auto& skill : skills) {
    if (skill->Id() == id) return skill;
  }
  return nullptr;
}
