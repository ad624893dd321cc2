/*
 * Fills the components that the equipment windows are made of from data handed in, without
 * changing the equipment itself. Stats and levels are set during the call, while abilities and
 * material cells may finish later in tasks of their own. Besides its widgets, the price button
 * remembers its item id and its running tween. The material slots hold their pieces and icons
 * under one shared index, so both have to change together.
 */
#include "ui/equipment/EquipViews.h"

#include "domain/data/character/CharacterStatusEntity.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/reward/DataItem.h"
#include "domain/rules/growth/GearTrial.h"
#include "domain/rules/growth/UpgradeTable.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "engine/core/Format.h"
#include "engine/core/Palette.h"
#include "master/define/CharacterEnums.h"
#include "master/text/Localize.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/price/MarkPrice.h"

void EquipDetailPopupMainStatusView::Initialize(const CharacterStatusEntity& status) {
  _icon->SetSprite(status.GetIcon());
  // Only a positive attack speed gets the plus; zero, negative values and other stats show their
  // text as it is.
  const bool isGain = status.Type() == E_CharacterStatus::AttackSpeed && status.Value() > 0;  // on top of the hero's
  _textValue->SetText((isGain ? "+" : "") + status.GetString());
  _textType->SetText(Localize::Get(ToText(status.Type())));
}

Task<> EquipDetailPopupMaterialView::InitializeAsync(Ref<UserItemUseCase> itemUseCase, Ref<UpgradeTable> upgradeTable) {
  const auto needed = upgradeTable->NeedItems();
  const auto cells = _materialCaches.Resize(_template, needed.size());
  // Not awaited, so this task may end while the cells are still loading.
  for (size_t i = 0; i < cells.size(); ++i)
    cells[i]->InitializeAsync(itemUseCase->GetModel(needed[i].Item->ItemId())).Forget();
  co_return;
}

Task<> EquipInfoView::ShowAsync(Ref<DataEquip> piece, bool isNew, bool showSkillLock) {
  UpdateStatus(piece);
  ShowLevel(*piece);
  // The note shows only if both are empty: a piece with a skill tree but no main skills goes
  // without it.
  _plainNote->SetActive(piece->MainSkills().empty() && piece->Master()->EquipSkillTree.empty());
  return _abilityView->InitializeAsync(piece, {.Main = true, .Sub = true, .Over = true, .Locks = showSkillLock}, isNew);
}

void EquipInfoView::UpdateStatus(const Ref<DataEquip>& piece) {
  const auto stats = CharacterStatusEntityExtension::GetStatusEntities(piece);
  // Views without a stat are hidden: with 3 views and 2 stats the third goes. Stats beyond the
  // number of views aren't shown.
  for (size_t i = 0; i < _mainStatusViews.size(); ++i) {
    _mainStatusViews[i]->GetNode().SetActive(i < stats.size());
    if (i < stats.size()) _mainStatusViews[i]->Initialize(*stats[i]);
  }
}

void EquipInfoView::ShowLevel(const DataEquip& piece) {
  if (piece.MaxLevel() <= 1) return _levelInfoText->SetText("");
  // Equip level 10 with 2 added and a maximum of 40 reads "Lv.10+2/40", the 2 in colour; with
  // nothing added, level 10 reads "Lv.10/40".
  _levelInfoText->SetText(piece.AddLevel() > 0 ? Format("Lv.{0}+<color=Gain>{1}</color>/{2}", piece.EquipLevel(),
                                                        piece.AddLevel(), piece.MaxLevel())
                                               : Format("Lv.{0}/{1}", piece.Level(), piece.MaxLevel()));
}

void EquipInfoView::ShowLock(bool isLock) {
  _lockMark->SetActive(isLock);
  _unlockMark->SetActive(!isLock);
  _lockButton->GetNode().Get<Image>()->SetColor(isLock ? Palette::Pay : Palette::Other);
}

void EquipInfoView::HideLevelAndLock() {
  _levelInfoText->GetNode().SetActive(false);
  _lockButton->GetNode().SetActive(false);
}

void EquipInfoView::GiveWholeRoom() {
  constexpr float ofNote = 184, most = 1000;
  // Note and abilities must be up to date by now, as both are measured here. A height of 640 is
  // kept, one of 1200 is cut to 1000.
  _room->SetHeight(_plainNote->IsSelfActive() ? ofNote : std::min(_abilityView->WholeHeight(), most));
}

void WornEquipView::Show(const Ref<UserEquipModel>& piece) {
  _icon->GetNode().SetActive(bool(piece));
  _status->Show(piece ? piece->DataEquip() : nullptr);
  // An empty slot can't stay marked as selected.
  if (!piece) return Select(false);
  _icon->Initialize(piece->DataEquip(), true, piece->IsLock());
  _icon->UpdateLevel(piece->Level());
}

void WornEquipView::Compare(const Ref<GearTrial>& trial, const Ref<UserEquipModel>& worn,
                            const Ref<UserEquipModel>& other) {
  _trial->SetActive(worn && other);
  // Returns before `trial` is used, so that may be null while there is nothing to compare.
  if (!worn || !other) return;
  const Ref<DataEquip>& piece = other->DataEquip();
  _gain->ShowGain(trial->Gain(piece));
  // With the worn piece at level 20 and the other at 5, the second line tells the gain as if the
  // other were at 20. At equal levels it has nothing to add and is hidden.
  _raised->SetActive(other->Level() != worn->Level());
  _raisedNote->SetText(Format(Localize::Get("EquipAtWornLevel"), worn->Level()));
  _raisedGain->ShowGain(trial->Gain(piece, worn->Level()));
}

void CostButton::ShowIcon(int32_t itemId) {
  // Loads the icon only when the id changes, so a mere change of price doesn't load it again.
  // `_itemId` starts at 0, so an id of 0 loads nothing at first.
  if (std::exchange(_itemId, itemId) != itemId) UIExtension::LoadIcon(_icon, New<DataItem>(itemId, 0));
}

void CostButton::Show(int32_t itemId, int64_t price) {
  ShowIcon(itemId);
  _price->SetText(std::to_string(price));
  MarkPrice(*_price, itemId, price);
}

void CostButton::ShowNone(int32_t itemId) {
  ShowIcon(itemId);
  _price->SetText("-");
  MarkPrice(*_price, true);
}

void CostButton::Shine() {
  // A tween that still runs is stopped first, or two would drive the same shine.
  if (_tw) _tw->Kill();
  _tw = Tween(this, 0.25f, [this](float place) { _shiny->SetShine(place); }).On(Clock::Real);
}

void EquipMaterialSlots::Reset(int32_t count) {
  // A negative count becomes 0. The fresh nulls let go of the former pieces; with 0 places
  // `IsFull` is true at once.
  _pieces = List(std::vector<Ref<UserEquipModel>>(size_t(std::max(count, 0))));
  for (auto& icon : _materialIcons.Resize(_template, _pieces.size())) icon->SetEmpty();
}

// Taking the second of three pieces out leaves a gap and answers false; the next new piece fills
// that gap and gets true. With no free place nothing changes and the answer is false too, so false
// alone doesn't tell a removal from a refusal.
bool EquipMaterialSlots::Toggle(const Ref<UserEquipModel>& piece) {
  // Free places hold null, hence the test before the uid is read.
  if (auto lying = _pieces.Find([&](auto& each) { return each && each->Uid() == piece->Uid(); })) {
    const int32_t place = _pieces.IndexOf(lying);
    _pieces[place] = nullptr;
    _materialIcons.Shown()[place]->SetEmpty();
    return false;
  }
  const int32_t place = _pieces.IndexOf(nullptr);
  if (place < 0) return false;
  _pieces[place] = piece;
  _materialIcons.Shown()[place]->Initialize(piece->DataEquip(), _showsLevel);
  return true;
}

List<Ref<UserEquipModel>> EquipMaterialSlots::Pieces() const {
  return _pieces.Where([](auto& piece) { return bool(piece); });
}
