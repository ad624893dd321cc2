#include "ui/shop/ShopPanelItem.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/treasure/UserChestLevelEntity.h"
#include "domain/userdata/treasure/UserChestLevelModel.h"
#include "domain/userdata/treasure/UserChestLevelRepository.h"
#include "domain/userdata/treasure/UserChestLevelUseCase.h"
#include "framework/util/FlagScope.h"
#include "ui/reward/RewardIconView.h"
#include "ui/reward/odds/ChestLevelView.h"

Task<> ShopPanelItem::InitializeAsync(E_Localize title, List<Ref<DataShop>> rows) {
  _dispose.Dispose();
  GetNode().SetActive(!rows.empty());
  UIExtension::Set(_title, title);
  if (_remainTime && !rows.empty()) {
    _remainTime->SetText(rows[0]->GetEndTime());
    _remainTime->GetNode().SetActive(!_remainTime->GetText().empty());
  }

  _cacheItems.Resize(_template, rows.size());
  for (size_t i = 0; i < rows.size(); ++i) {
    const Handle<ShopPanelItemChild> child = Items()[i];
    co_await child->InitializeAsync(rows[i]);
    _dispose.Add(child->OnClick().Subscribe(this, [this, child] { _subjectClick.Send(child); }));
    _dispose.Add(child->OnUpdate().Subscribe(this, [this] { UpdateViewByChild(); }));
  }
}

Task<> ShopPanelItemGacha::InitializeAsync(E_Localize title, List<Ref<DataShop>> rows) {
  co_await ShopPanelItem::InitializeAsync(title, rows);
  if (rows.empty()) co_return;

  ShowChest(rows[0]->TargetId());
  _disposeChest.Dispose();
  _disposeChest.Add(_chestLevelView->OnClickReward().Subscribe(this, [this] { return ClaimAsync(); }));
  _disposeChest.Add(
      App::Repository()->ChestLevel()->OnUpdate().Subscribe(this, [this](Ref<UserChestLevelEntity> chest) {
        if (chest->Key == _chestModel->Key()) UpdateViewByChild();
      }));
  // The touch that claims the last reward due must not open the details of the next.
  _chestLevelView->RewardIconView()->SetInjectButtonEvent([this] { return _isClaiming || _chestModel->CanReward(); });
}

void ShopPanelItemGacha::UpdateViewByChild() { ShowChest(_chestModel->Key()); }

void ShopPanelItemGacha::ShowChest(int32_t key) {
  _chestModel = New<UserChestLevelUseCase>()->GetModel(key);
  _chestLevelView->Initialize(_chestModel, 1, false);
}

Task<> ShopPanelItemGacha::ClaimAsync() {
  if (_isClaiming) co_return;
  const FlagScope claiming(_isClaiming);
  co_await New<UserChestLevelUseCase>()->RewardAsync(_chestModel);
}
