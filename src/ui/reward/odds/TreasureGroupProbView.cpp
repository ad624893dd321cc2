/*
 * Lists the grades of a treasure group, each with its chance in percent. The view finds the rows
 * of the group, works out their shares from the weights and hands each to an item.
 * `InitializeAsync` sets a group at once with its title, while `UpdateAsync` can let the numbers
 * run from the old chances to the new. For that, each item remembers the rate it was last given.
 */
#include "ui/reward/odds/TreasureGroupProbView.h"

#include <stdexcept>

#include "base/screen/LookTables.h"
#include "domain/data/reward/DataTreasure.h"
#include "engine/core/Color.h"
#include "engine/core/Easing.h"
#include "engine/core/Format.h"
#include "engine/core/Palette.h"
#include "engine/core/Tween.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/item/TreasureGroupMaster.h"
#include "master/text/Localize.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/reward/odds/TreasureProbDetailPopup.h"

namespace {
constexpr Color noChanceColor{0.5f, 0.5f, 0.5f, 1}, risenChanceColor{1, 235 / 255.f, 4 / 255.f, 1};

List<Ref<TreasureGroupMaster>> GradesOf(int32_t groupId) {
  return TreasureGroupMaster::By<&TreasureGroupMaster::GroupKey>(groupId);
}

// The weight of the row against that of its whole group: with weights 60, 30 and 10 the second
// gets 30 / 100 = 0.3. A group whose weights add up to 0 gives 0 instead of a division by it.
float ShareOf(const TreasureGroupMaster& row) {
  int32_t sum = 0;
  for (auto& grade : GradesOf(row.GroupKey)) sum += grade->Weight;
  return sum > 0 ? float(row.Weight) / float(sum) : 0;
}
}  // namespace

void TreasureGroupProbViewItem::ShowGrade(int32_t grade) {
  // Grade 0 has no frame, as the table begins with grade 1 at index 0; the frame and text stay as
  // they were.
  if (grade == 0) return;
  _frame->SetSprite(EquipFrameTable::Get()[grade - 1]);
  _grade->SetText(Localize::Get(Format("EquipGrade_{0}", grade)));
}

// Takes a fraction: 0.125 shows as 12.5%.
void TreasureGroupProbViewItem::ShowRate(float rate) { _prob->SetText(Format("{0:N1}%", rate * 100)); }

void TreasureGroupProbViewItem::Initialize(const Ref<TreasureGroupMaster>& row, float rate) {
  UpdateView(row, rate, false);
  // Set for both cases, since a row that is used again may still be grey from a group where it had
  // no chance.
  _prob->SetColor(rate <= 0 ? noChanceColor : Palette::White);
}

void TreasureGroupProbViewItem::UpdateView(const Ref<TreasureGroupMaster>& row, float rate, bool isAnimation) {
  ShowGrade(row->GuideGrade);
  // Tweens of an earlier update would go on writing the text and colour over the new ones.
  Tween::KillAll(this);
  if (_currentRate > 0) _prob->SetColor(Palette::White);  // a flash that was cut short would stay
  const float from = std::exchange(_currentRate, rate);
  if (!isAnimation) return ShowRate(rate);

  const bool rises = rate > from;
  if (rises) {
    _prob->SetColor(risenChanceColor);
    // Red is 1 in both colours, so only green and blue move. The easing holds the yellow for most
    // of the time and turns white near the end.
    Tween(this, 0.3f,
          [this](float t) {
            _prob->SetColor({1, std::lerp(risenChanceColor.G, 1.f, t), std::lerp(risenChanceColor.B, 1.f, t), 1});
          })
        .Ease(Easing::InExpo)
        .On(Clock::Real);
  } else if (rate <= 0) {
    _prob->SetColor(noChanceColor);
  }
  // A rise counts up slowly enough to be noticed, 0.5 seconds; a fall or an unchanged rate takes
  // 0.15.
  Tween(this, rises ? 0.5f : 0.15f, [this, from, rate](float t) {
    ShowRate(std::lerp(from, rate, t));
  }).On(Clock::Real);
}

void TreasureGroupProbView::Awake() {
  // The detail button is optional: without one there is nothing to bind.
  if (!_btn_detail) return;
  ButtonClickEventHelper::OnClickEvent(_btn_detail).Subscribe(this, [this] {
    return OpenWindow<TreasureProbDetailPopup>(_title->GetText(), _groupId);
  });
}

Task<> TreasureGroupProbView::InitializeAsync(std::string title, int32_t groupId) {
  _groupId = groupId;
  UIExtension::LoadIcon(_icon, New<DataTreasure>(groupId));
  const auto grades = GradesOf(groupId);
  const auto rows = _caches.Resize(_prefab, grades.size());
  for (size_t i = 0; i < rows.size(); ++i) rows[i]->Initialize(grades[i], ShareOf(*grades[i]));
  _title->SetText(title);
  co_return;
}

// Leaves the title as it is, unlike `InitializeAsync`.
Task<> TreasureGroupProbView::UpdateAsync(int32_t groupId, bool isAnimation) {
  const auto grades = GradesOf(groupId);
  // Checked before anything changes, so an unknown group leaves the view on the one it shows.
  if (grades.empty()) throw std::invalid_argument(Format("there is no treasure group {0}", groupId));

  _groupId = groupId;
  UIExtension::LoadIcon(_icon, New<DataTreasure>(groupId));
  const auto rows = _caches.Resize(_prefab, grades.size());
  for (size_t i = 0; i < rows.size(); ++i) rows[i]->UpdateView(grades[i], ShareOf(*grades[i]), isAnimation);
  co_return;
}
