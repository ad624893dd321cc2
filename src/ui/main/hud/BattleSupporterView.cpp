/*
 * Keeps one entry for each supporter added: AddAsync copies the hidden template and binds the
 * copy, and Remove finds it by its supporter and destroys it. Health arrives by subscription,
 * while death and the revive countdown are read each frame.
 */
#include "ui/main/hud/BattleSupporterView.h"

#include "battle/character/allies/GoCharacterSupporter.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatus.h"
#include "domain/data/companion/DataCharacterSupporter.h"
#include "engine/core/Format.h"

Task<> BattleSupporterView::InitializeAsync(Handle<GoCharacterSupporter> supporter) {
  // Set before the icon loads, so Remove can find this entry while that still runs.
  _data = supporter;
  auto showHealth = [this](const CharacterStatus::HpParam& hp) { _levelSlider->SetValue(hp.Rate); };
  // Shows the present health without waiting for the first update.
  showHealth(supporter->Status()->GetHpInfo());
  supporter->Status()->OnUpdateHp().Subscribe(this, showHealth);
  _dieMark->SetActive(false);
  _iconView->OnClick().Subscribe(this, [supporter] {
    if (supporter && supporter->MasterHero()) supporter->MoveTo(Handle<GoCharacterBase>(supporter->MasterHero()));
  });
  return _iconView->InitializeAsync(supporter->DataSupporter());
}

void BattleSupporterView::Update() {
  if (!_data) return;
  _dieMark->SetActive(_data->IsDie());
  if (!_data->IsDie()) return;
  const auto reviveTime = float(_data->DataSupporter()->ReviveTime());  // 0 for those who don't stand up by themselves
  // With a revive time of 10 and 4 already gone it shows 6.
  _cooltimeText->SetText(reviveTime > 0 ? Format("{0:N0}", reviveTime - _data->CurrentReviveCooltime()) : "");
}

Task<> BattleSupporterGroupView::InitializeAsync() {
  _prefab->GetNode().SetActive(false);
  co_return;
}

Task<> BattleSupporterGroupView::AddAsync(Handle<GoCharacterSupporter> supporter) {
  auto entry = _prefab->GetNode().CopyTo(*_root)->Get<BattleSupporterView>();
  // The template is inactive, and so is its copy until here.
  entry->GetNode().SetActive(true);
  _list.Add(entry);  // at once: the supporter may leave while its icon loads
  return entry->InitializeAsync(supporter);
}

void BattleSupporterGroupView::Remove(const Handle<GoCharacterSupporter>& supporter) {
  auto entry = _list.Find([&](auto& shown) { return shown->Data() == supporter; });
  if (!entry) return;
  _list.Remove(entry);
  entry->GetNode().Destroy();
}
