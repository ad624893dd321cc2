/*
 * Lists the abilities of a piece of equipment as rows copied from hidden models. InitializeAsync
 * throws away the former rows and adds the main, sub and over groups in that order, waiting for
 * each row before the next, which is what makes the flashes follow one another. Clicks on rows are
 * passed on through the view's own subjects. SetDefaultRandomOption reads the piece that
 * InitializeAsync stored, so it has to come after it.
 */
#include "ui/equipment/AbilityView.h"

#include <utility>

#include "base/App.h"
#include "base/sound/SoundManager.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/equip/DataEquipSkillTree.h"
#include "domain/session/PlaySession.h"
#include "engine/core/Palette.h"
#include "engine/ui/InterfaceTweens.h"
#include "engine/ui/layout/Layout.h"
#include "master/define/E_Contents.h"
#include "master/define/E_Localize.h"
#include "ui/kit/UIExtensionIcons.h"

Task<> AbilityViewItemAbility::InitializeAsync(int32_t index, Ref<DataCharacterAbility> ability, bool isNew,
                                               bool showSkillLock) {
  _index = index;
  _ability = ability;
  Select(false);
  if (_icon && !ability->Icon().empty()) UIExtension::LoadIcon(_icon, ability);
  _textUgui->SetText(ability->DescResult());
  // Without a session the lock button stays as the row's model has it.
  if (App::Session())
    UIExtension::SetActive(_lockButton, showSkillLock && PlaySession::IsUnlock(E_Contents::EquipMythic));
  if (_changeMark) _changeMark->SetActive(ability->IsChangeSkill());
  UpdateLock(ability->IsLock());
  GetNode().SetActive(true);

  _new->GetNode().SetActive(isNew);
  if (!isNew) co_return;
  App::Sound()->PlaySe("se_open", 0.7f);
  _new->SetColor(Palette::White);
  // The caller waits for this fade before it adds the next row, so three new rows take about 0.45
  // seconds.
  co_await FadeTo(_new, 0, 0.15f).On(Clock::Real);
}

void AbilityViewItemAbility::Select(bool isSelected) {
  if (_select) _select->SetActive(isSelected);
}

void AbilityViewItemAbility::UpdateLock(bool isLock) {
  // The two marks are switched only in rows that have the button and both marks; other kinds of
  // row ignore the call.
  if (!_lockButton || !_lockMark || !_unlockMark) return;
  _lockMark->SetActive(isLock);
  _unlockMark->SetActive(!isLock);
}

Task<> AbilityViewItemRandom::InitializeAsync() {
  UIExtension::Set(_staticText, E_Localize::EquipRandomOption);
  co_return;
}

void AbilityView::Awake() {
  constexpr float leastRange = 8;
  // With a range of 100, an offset of 92 leaves 8 and the mark still shows; at 93 it goes.
  _list->OnChange().Subscribe(this,
                              [this](Vec2) { _more->SetActive(_list->Range().y - _list->Offset().y >= leastRange); });
}

float AbilityView::WholeHeight() const {
  // Both layouts have to run before the size is read, or rows that were just added would be
  // missing from it.
  Layout::Settle(_list->GetBox());
  Layout::Now(_list->Content());
  return _list->Content().Size().y;
}

Task<> AbilityView::InitializeAsync(Ref<DataEquip> equip, Groups groups, bool isNew) {
  // Showing the same piece again keeps the player's scroll position.
  if (std::exchange(_data, equip) != equip) _list->ScrollTo({0, 0});  // the main ability comes first
  _mainRoot->SetActive(false);
  for (auto& row : std::exchange(_abilityCaches, {})) row->GetNode().Destroy();  // which ends a fill that still flashes
  // A new piece of grade 1 appears without flashes.
  const bool flashes = isNew && equip->Grade() > 1;
  if (groups.Main) co_await AddMainAsync(equip, flashes, groups.Over);
  if (groups.Sub) co_await AddSubAsync(equip, flashes);
  if (groups.Over) co_await AddOverAsync(equip, groups.Locks);
}

AbilityView::Row AbilityView::AddRow(const Row& model, Node& parent) {
  // Returned by value, since a reference into the vector would break when the next row makes it
  // grow.
  return _abilityCaches.emplace_back(model->GetNode().CopyTo(parent)->Get<AbilityViewItemAbility>());
}

Task<> AbilityView::AddMainAsync(Ref<DataEquip> equip, bool flashes, bool withOverSkills) {
  _mainRoot->SetActive(!equip->MainSkills().empty());
  // A copy, so that appending the abyss skills leaves the piece's own list alone.
  auto abilities = equip->MainSkills().Copy();
  abilities.AddRange(equip->AbyssSkills());
  for (int32_t i = 0; i < abilities.Count(); ++i) {
    // Skipping leaves a gap in the indexes: if the second of three is left out, the rows carry 0
    // and 2, which still match the full list.
    if (!withOverSkills && abilities[i]->IsOverSkill()) continue;
    Row row = AddRow(_mainPrefabAbility, *_mainRoot);
    co_await row->InitializeAsync(i, abilities[i], flashes, true);
    row->OnClick().Subscribe(this, [this, row] { _subjectClickMainAbility.Send(row); });
  }
}

Task<> AbilityView::AddSubAsync(Ref<DataEquip> equip, bool flashes) {
  const auto abilities = equip->SubSkills().Copy();
  for (int32_t i = 0; i < abilities.Count(); ++i) {
    co_await AddRow(_prefabAbility, *_root)->InitializeAsync(i, abilities[i], flashes, true);
  }
}

Task<> AbilityView::AddOverAsync(Ref<DataEquip> equip, bool showSkillLock) {
  const auto abilities = equip->OverSkills().Copy();
  for (int32_t i = 0; i < abilities.Count(); ++i) {
    Row row = AddRow(_overPrefabAbility, *_root);
    // Over abilities don't flash, even on a new piece.
    co_await row->InitializeAsync(i, abilities[i], false, showSkillLock);
    row->OnClick().Subscribe(this, [this] { _subjectClickOverAbility.Send(); });
    row->OnLockClick().Subscribe(this, [this, row, equip] {
      // The lock is turned in the ability first; the mark and the listeners then follow that
      // state.
      row->Ability()->SetLock(!row->Ability()->IsLock());
      row->UpdateLock(row->Ability()->IsLock());
      _subjectClickOverAbilityLock.Send(equip);
    });
  }
}

void AbilityView::SetDefaultRandomOption() {
  auto tree = New<DataEquipSkillTree>(_data->Master()->EquipSkillTree);
  for (int32_t grade = 1; grade <= _data->Master()->Grade; ++grade) {
    // A grade without a skill table rolls nothing. Grade 3 with tables for grades 1 and 3 only
    // gives two rows.
    if (tree->GetSkillTable(grade) == 0) continue;
    Handle<Node> row = _prefabOptionRandom->GetNode().CopyTo(*_root);
    row->Get<AbilityViewItemRandom>()->InitializeAsync().Forget();
    row->SetActive(true);
  }
}
