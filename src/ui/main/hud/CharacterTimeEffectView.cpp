/*
 * Shows the bonuses of the player's team as icons with stack counts, held in one map by the key of
 * their source. Add, Set and Remove work out the new count; UpdateView then creates the icon or
 * only changes its number, and RemoveAll takes it away. FitTray has to follow whenever the number
 * of icons changes. A tap on the tray gathers the icons' words into one notice.
 */
#include "ui/main/hud/CharacterTimeEffectView.h"

#include <algorithm>

#include "base/screen/LookTables.h"
#include "base/screen/UIExtension.h"
#include "battle/character/GoCharacterBase.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/data/skill/ILinkEquip.h"
#include "engine/core/Format.h"
#include "engine/core/Lines.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/define/CharacterEnums.h"
#include "master/define/EquipEnums.h"
#include "ui/kit/UIExtensionIcons.h"

namespace {
bool HasSource(const Ref<ILinkEquip>& data) {
  return data && (data->LinkedEquip() || data->LinkedAbility() || data->LinkMainSkillId() > 0);
}

bool IsOurs(const Handle<GoCharacterBase>& hero) { return hero && hero->MyTeam() == E_Team::Player; }
}  // namespace

Task<> CharacterTimeEffectViewItem::InitializeAsync(Ref<ILinkEquip> data, int32_t count) {
  _key = data->GetKey();
  // Comes before the first wait: an update that arrives while the icon loads must not be
  // overwritten by this older count.
  UpdateView(count);
  // May be empty for equipment or a skill id; where both are missing, HasSource has made sure that
  // it is there.
  Ref<DataCharacterAbility> ability = data->LinkedAbility();

  if (Ref<DataEquip> equip = data->LinkedEquip()) {
    _equipRoot->SetActive(true);
    UIExtension::LoadIcon(_icon, equip);
    _words = equip->Name();
    // Grade 3 reads entry 3 of the rune table but entry 2 of the other.
    _frame->SetSprite(equip->EquipType() == E_EquipType::Rune ? EquipRuneFrameTable::Get()[equip->Grade()]
                                                              : EquipFrameTable::Get()[equip->Grade() - 1]);
  } else if (data->LinkMainSkillId() > 0 || ability->IsMainSkill()) {
    int32_t id = data->LinkMainSkillId() > 0 ? data->LinkMainSkillId() : ability->IdForMainSKill();
    auto skill = New<DataMainSkill>(id, 0, 0);
    _words = skill->Name();
    co_await _skillView->InitializeAsync(skill);
    _skillView->GetNode().SetActive(true);
  } else {
    const bool holdsItsValue = ability->IsRandomAbility();
    _words = ability->Name() + ": " + (holdsItsValue ? ability->Desc() : ability->DescResult());
    _rabView->GetNode().SetActive(true);
    co_await _rabView->InitializeAsync(ability, 0, false);
  }
}

void CharacterTimeEffectViewItem::UpdateView(int32_t count) {
  _count->GetNode().SetActive(count >= 2);
  if (count >= 2) _count->SetText(Format("x{0}", count));
}

void CharacterTimeEffectView::Awake() {
  ButtonClickEventHelper::OnClickEvent(_tray).Subscribe(
      this, [this] { _notice->ShowTextAsync(Words(), 4, E_FrameColor::Blue).Forget(); });
}

// An unknown key counts as 0, so the first Add gives 1.
int32_t CharacterTimeEffectView::CountOf(const ILinkEquip& data) const { return _bonuses.Get(data.GetKey()).Count; }

void CharacterTimeEffectView::Add(const Handle<GoCharacterBase>& hero, const Ref<ILinkEquip>& data) {
  if (IsOurs(hero) && HasSource(data)) UpdateView(data, CountOf(*data) + 1);
}

void CharacterTimeEffectView::Set(const Handle<GoCharacterBase>& hero, const Ref<ILinkEquip>& data, int32_t count) {
  if (IsOurs(hero) && HasSource(data)) UpdateView(data, count);
}

void CharacterTimeEffectView::Remove(const Handle<GoCharacterBase>& hero, const Ref<ILinkEquip>& data) {
  if (!IsOurs(hero)) return;
  // From 3 stacks 2 stay and the icon is updated; from 1 none stays and the icon goes.
  int32_t left = CountOf(*data) - 1;
  left > 0 ? UpdateView(data, left) : RemoveAll(data);
}

/// By its key alone: the piece of equipment that it came from may be gone by now.
void CharacterTimeEffectView::RemoveAll(const Ref<ILinkEquip>& data) {
  std::string key = data->GetKey();
  if (auto icon = _bonuses.Get(key).Icon) icon->GetNode().Destroy();
  _bonuses.Remove(key);
  FitTray();
}

void CharacterTimeEffectView::Clear() {
  for (auto& [key, bonus] : _bonuses) bonus.Icon->GetNode().Destroy();
  _bonuses.Clear();
  FitTray();
}

std::string CharacterTimeEffectView::Words() const {
  std::string words;
  for (auto& [key, bonus] : _bonuses) AddLine(words, bonus.Icon->Words());
  return words;
}

void CharacterTimeEffectView::FitTray() {
  constexpr int32_t step = 66, margins = 22, mostInARow = 6;
  // Rounds up: 8 icons make 13 / 6 = 2 rows, so the tray is 66 * 6 + 22 = 418 wide and 66 * 2 + 22
  // = 154 high. A single icon gives 88 by 88.
  const int32_t icons = _bonuses.Count(), rows = (icons + mostInARow - 1) / mostInARow;
  UIExtension::SetActive(_tray, icons > 0);
  Box& tray = *Box::Of(_tray->GetNode());
  tray.SetWidth(float(step * std::min(icons, mostInARow) + margins));
  tray.SetHeight(float(step * rows + margins));
}

void CharacterTimeEffectView::UpdateView(const Ref<ILinkEquip>& data, int32_t count) {
  Bonus& bonus = _bonuses.Ensure(data->GetKey());
  bonus.Count = count;
  // A bonus already shown keeps its icon, and the tray its size; only the number changes.
  if (bonus.Icon) return bonus.Icon->UpdateView(count);

  bonus.Icon = _iconTemplate->GetNode().CopyTo(*_root)->Get<CharacterTimeEffectViewItem>();
  bonus.Icon->GetNode().SetActive(true);
  bonus.Icon->InitializeAsync(data, count).Forget();
  FitTray();
}
