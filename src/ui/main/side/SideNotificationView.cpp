/*
 * Keeps the waiting chests grouped by treasure id, with one item on screen for each id.
 * AddTreasureAsync files a chest and makes the item at the first of its kind; a click on it leads
 * to HandOver, which sends a batch to the subscribers and then asks which chests still exist. The
 * boss mode flag is shared with CreateItem, so that items made during a fight match those already
 * there.
 */
#include "ui/main/side/SideNotificationView.h"

#include "base/App.h"
#include "base/util/IconLoader.h"
#include "domain/data/reward/DataTreasure.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "domain/userdata/treasure/UserTreasureUseCase.h"
#include "engine/core/Format.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/kit/UIExtensionIcons.h"

namespace {
/// How many of these chests one tap opens: no more equipment than the bag takes. 0, with a word, where it is too full.
int32_t ChestsAtOnce(const SideNotificationView::Treasures& chests) {
  // Expects at least one chest, as the first one speaks for the whole kind.
  bool isEquipment = chests.First()->ItemType == 0;
  if (!isEquipment || GlobalConfigMaster::GetInt(E_GlobalConfig::TreasureRenewal) != 1) return chests.Count();

  int32_t owned = App::Repository()->Equip()->Count();
  int32_t most = GlobalConfigMaster::GetInt(E_GlobalConfig::MaxEquipInventory);
  if (owned > most) {
    // The popup isn't waited for: the caller gets its 0 at once and leaves the chests where they
    // are.
    PopupExtension::ShowOkText(App::Popup(),
                               Localize::GetWithArgs(E_Localize::MaxEquipInventoryCountFormat, owned, most))
        .Forget();
    return 0;
  }
  // The last term is at least 1, since a larger bag has returned above: 98 owned of 100 gives 3,
  // and 100 of 100 gives 1.
  return std::min({chests.Count(), GlobalConfigMaster::GetInt(E_GlobalConfig::TreasureProcessCount), most - owned + 1});
}

/// One word for all levels of a kind.
std::string SignOf(int32_t chestId) {
  // Ids below 100 are kinds themselves, so 3 stays 3; above that the last two digits are dropped,
  // so 305 and 312 both read the sign of 300.
  constexpr int32_t levels = 100;
  const int32_t kind = chestId < levels ? chestId : chestId / levels * levels;
  return Localize::Get(Format("ChestSign_{0}", kind), Localize::Get(E_Localize::Chest));
}
}  // namespace

void SideNotificationViewItem::Initialize(int32_t id, Ref<IconLoader> iconLoader) {
  _id = id;
  UIExtension::Set(_name, SignOf(id));
  UIExtension::RegistIcon(_icon, std::move(iconLoader));
  SetCount(1);
}

void SideNotificationViewItem::SetCount(int32_t count) {
  UIExtension::Set(_count, count);
  // A single chest shows no number.
  _countRoot->SetActive(count > 1);
}

void SideNotificationViewItem::ButtonEnable(bool enable) {
  if (_effect) _effect->SetActive(enable);
  _button->SetInteractable(enable);
}

Task<> SideNotificationView::InitializeAsync(Treasures treasures) {
  for (auto& treasure : treasures) co_await AddTreasureAsync(treasure);
}

Task<> SideNotificationView::AddTreasureAsync(Ref<UserTreasureEntity> treasure) {
  int32_t id = treasure->TreasureId;
  // Chests with Uid 0 can't be told apart, so they skip the search for duplicates and are always
  // added.
  Notice& notice = _notices.Ensure(id);
  // A chest that stood here twice would be opened twice.
  if (treasure->Uid != 0 && notice.Chests.Find([&](auto& held) { return held->Uid == treasure->Uid; })) co_return;
  notice.Chests.Add(treasure);

  if (!notice.View) {
    auto look = New<DataTreasure>(treasure);
    look->LoadIcon();
    notice.View = CreateItem(id, look->IconLoader());
    // The handler keeps the id and looks the notice up at the click, when its list may have grown.
    notice.View->OnClick().Subscribe(this, [this, id] { HandOver(id); });
  }
  notice.View->SetCount(notice.Chests.Count());
}

Handle<SideNotificationViewItem> SideNotificationView::CreateItem(int32_t id, Ref<IconLoader> iconLoader) {
  auto item = _template->GetNode().CopyTo(*_root)->Get<SideNotificationViewItem>();
  item->GetNode().SetActive(true);
  item->Initialize(id, std::move(iconLoader));
  // SetEnabledAll reaches only the items that exist when it runs, so one made during a boss fight
  // must start disabled here.
  item->ButtonEnable(!_isBossMode);
  return item;
}

void SideNotificationView::HandOver(int32_t treasureId) {
  // Drops a click that arrives while the subscribers are still being served with a batch.
  if (_isProcessTreasureOpen) return;
  auto [view, chests] = _notices[treasureId];
  int32_t count = ChestsAtOnce(chests);
  if (count < 1) return;

  Treasures batch;
  // Takes from the front, so the oldest go first. The count is never above the list's length, as
  // ChestsAtOnce limits it.
  for (; count > 0; --count) {
    batch.Add(chests.First());
    chests.RemoveAt(0);
  }
  _isProcessTreasureOpen = true;
  _subjectTreasureClick.Send(batch);
  _isProcessTreasureOpen = false;
  for (auto& chest : batch) {
    if (New<UserTreasureUseCase>()->IsExist(chest->Uid)) chests.Add(chest);  // it couldn't be opened
  }

  if (!chests.empty()) return view->SetCount(chests.Count());
  _notices.Remove(treasureId);
  view->GetNode().Destroy();
}

void SideNotificationView::SetRandomAbilityButton(int32_t count) {
  _abilityButton->GetNode().SetActive(count > 0);
  UIExtension::Set(_abilityCount, count);
}

void SideNotificationView::SetEnabledAll(bool enabled) {
  _isBossMode = !enabled;
  _group->SetAlpha(enabled ? 1 : 0);
  for (auto& [id, notice] : _notices) notice.View->ButtonEnable(enabled);
  _abilityButton->SetInteractable(enabled);
  _raidButton->SetInteractable(enabled);
}
