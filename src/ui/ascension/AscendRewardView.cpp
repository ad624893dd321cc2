/*
 * Fills the panel that shows what an ascension would pay: both kinds of points, the chest count in
 * the caller's wording, and a list of further items. It is display only and grants nothing.
 */
#include "ui/ascension/AscendRewardView.h"

#include "base/screen/UIExtension.h"
#include "domain/data/reward/DataItem.h"
#include "domain/rules/growth/AscendUseCase.h"
#include "domain/rules/growth/Ascension.h"
#include "engine/core/Format.h"
#include "master/define/ConstExtension.h"
#include "master/define/ItemEnums.h"
#include "ui/kit/UIExtensionIcons.h"

void AscendRewardView::Show(int32_t ascendPoint, int32_t statusPoint, const AscendUseCase& usecase,
                            std::string_view chestFormat) {
  UIExtension::LoadIcon(_clover_icon, New<DataItem>(ConstExtension::ConvertItemId(E_ItemType::AscendPoint), 0));
  UIExtension::LoadIcon(_statusPoint_icon, New<DataItem>(Ascension::StatusPointItem(), 0));
  // Where status points are switched off the whole block is hidden; its texts are still filled.
  _statusPointRoot->SetActive(Ascension::HasStatusPoints());
  UIExtension::Set(_txt_reward_clover, Format("+{0:N0}", ascendPoint));
  UIExtension::Set(_txt_reward_statusPoint, Format("+{0:N0}", statusPoint));
  UIExtension::Set(_txt_reward_box, Format(chestFormat, usecase.GetTreasureCount()));

  // Nulls are dropped before the emptiness test, so a list of nothing but nulls hides the row.
  auto rewards = usecase.GetRewardItemsForDisplay().Where([](auto& reward) { return bool(reward); });
  UIExtension::SetActive(_customRewards, !rewards.empty());
  _customRewards->InitializeAsync(rewards).Forget();
}
