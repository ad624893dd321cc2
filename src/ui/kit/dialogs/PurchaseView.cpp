/*
 * One view serves several kinds of goods: the methods here that show something call Reset first
 * and then turn on their own parts, so nothing of the last use stays. ShowGain doesn't reset and
 * needs ShowUpgrade before it.
 */
#include "ui/kit/dialogs/PurchaseView.h"

#include "domain/data/reward/DataTreasure.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/kit/UIExtensionIcons.h"

void PurchaseView::Reset() {
  _iconRoot->SetActive(true);
  _chestRoot->SetActive(false);
  UIExtension::SetActive(_ascendUpgrade, false);
  UIExtension::SetActive(_rewards, false);
  SetDesc("");
}

void PurchaseView::ShowQuestion(std::string question) {
  Reset();
  _iconRoot->SetActive(false);
  SetDesc(std::move(question));
}

Task<> PurchaseView::ShowRewardsAsync(List<Ref<DataRewardItem>> rewards, std::string desc) {
  Reset();
  const auto only = rewards.Count() == 1 ? rewards.First() : nullptr;
  // A given `desc` wins. Two or more rewards without one leave the text empty, as `only` is null
  // then.
  SetDesc(desc.empty() && only && only->IsItemForIcon() ? only->Desc() : std::move(desc));
  UIExtension::SetActive(_rewards, true);
  return _rewards->InitializeAsync(rewards);
}

void PurchaseView::ShowUpgrade(Ref<DataAscendUpgrade> upgrade) {
  Reset();
  // Initialize turns the item's node on again after Reset has hidden it.
  _ascendUpgrade->Initialize(upgrade, false);
  SetDesc(Localize::Get(E_Localize::ASK_UPGRADE));
}

void PurchaseView::ShowChest(const Ref<DataTreasure>& chest, std::string desc) {
  Reset();
  _chestRoot->SetActive(true);
  UIExtension::LoadIcon(_icon, chest);
  SetDesc(std::move(desc));
}

void PurchaseView::SetDesc(std::string desc) { UIExtension::SetOrHide(_desc, std::move(desc)); }
