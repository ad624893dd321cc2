/*
 * Adds the component classes of the kit to the shared type registry, group by group: panels and
 * timers, effects, prices, icons, status views and dialogs. A new component has to be named here
 * as well as included above.
 */
#include "ui/kit/KitTypes.h"

#include "engine/core/TypeRegistry.h"
#include "ui/kit/BattlePanelBase.h"
#include "ui/kit/LegibleText.h"
#include "ui/kit/dialogs/AscendPopupItem.h"
#include "ui/kit/dialogs/BuyConfirmPayPopup.h"
#include "ui/kit/dialogs/BuyConfirmPaySlidePopup.h"
#include "ui/kit/dialogs/BuyConfirmPopup.h"
#include "ui/kit/dialogs/ContentsOpenPopup.h"
#include "ui/kit/dialogs/DescPopup.h"
#include "ui/kit/dialogs/PurchaseView.h"
#include "ui/kit/dialogs/SelectButtonPopup.h"
#include "ui/kit/dialogs/TextInputPopup.h"
#include "ui/kit/effects/GaussianBlur.h"
#include "ui/kit/effects/GrowthEffect.h"
#include "ui/kit/effects/SimplePerlinNoiseAnimator.h"
#include "ui/kit/effects/SlideToUnlockRx.h"
#include "ui/kit/effects/StartEffects.h"
#include "ui/kit/icons/CharacterAbilityIconView.h"
#include "ui/kit/icons/CharacterIconView.h"
#include "ui/kit/icons/CharacterStatusView.h"
#include "ui/kit/icons/EquipIconView.h"
#include "ui/kit/icons/ItemIconView.h"
#include "ui/kit/icons/PetIconView.h"
#include "ui/kit/icons/SkillIconView.h"
#include "ui/kit/icons/StatusTextWithIconView.h"
#include "ui/kit/icons/SupporterIconView.h"
#include "ui/kit/icons/UICharacter3DView.h"
#include "ui/kit/price/AbilityUpgradeRow.h"
#include "ui/kit/price/CurrencyView.h"
#include "ui/kit/price/CurrencyViewItem.h"
#include "ui/kit/price/HeldMoneyView.h"
#include "ui/kit/price/PayNeedCountView.h"
#include "ui/kit/price/UpgradeMaterialView.h"
#include "ui/kit/recovery/RecoveryTimerView.h"

void RegisterKitTypes() {
  // Held by reference, so the classes go into the one shared registry and not into a copy.
  auto& types = TypeRegistry::Shared();
  // BattlePanelBase is registered for itself too, not just as a base: each virtual method it
  // declares has a body.
  types.Add<BattlePanelBase, LegibleText, BlockRecoveryTimerView, FillAmountRecoveryTimerView>();
  // SuffleTransformChild and ForceCameraDepthTextureMode have no header named after them above;
  // their declarations come in through the other includes.
  types.Add<GaussianBlur, GrowthEffect, SimplePerlinNoiseAnimator, SlideToUnlockRx, SuffleTransformChild,
            ForceCameraDepthTextureMode>();
  // The item classes of the count and material views are listed beside their views, since each
  // class is registered by its own name.
  types.Add<CurrencyView, CurrencyViewItem, HeldMoneyView, PayNeedCountView, PayNeedCountViewItem, UpgradeMaterialView,
            UpgradeMaterialViewItem, AbilityUpgradeRow>();
  types.Add<CharacterIconView, EquipIconView, ItemIconView, PetIconView, SupporterIconView, SkillIconView,
            CharacterAbilityIconView>();
  types.Add<CharacterStatusView, StatusTextWithIconView, UICharacter3DView>();
  // InputNumberSimplePopup, SelectButtonListPopup and SelectButtonPopupItem likewise come in
  // through headers with other names.
  types.Add<ContentsOpenPopup, DescPopup, InputNumberSimplePopup, SelectButtonPopup, SelectButtonListPopup,
            SelectButtonPopupItem>();
  types.Add<PurchaseView, AscendPopupItem, BuyConfirmPopup, BuyConfirmPayPopup, BuyConfirmPaySlidePopup>();
}
