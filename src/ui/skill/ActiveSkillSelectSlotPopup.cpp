/*
 * Builds a row of slots from one template, the open ones first and locked ones up to `maxSlot`,
 * and waits until one is picked or the window is closed.
 */
#include "ui/skill/ActiveSkillSelectSlotPopup.h"

#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/kit/CopyBeside.h"

Task<int32_t> ActiveSkillSelectSlotPopup::ShowAsync(List<Ref<UserMainSkillModel>> slots, int32_t slotCount,
                                                    int32_t maxSlot) {
  SetTitle(Localize::Get(E_Localize::PopupSelectSkillTitle));
  // Up to five slots keep full size, and each further one takes off 0.15: six give 0.85, seven
  // give 0.7.
  const float scale = 1 - 0.15f * float(std::max(0, maxSlot - 5));
  _layout->SetSpacing(maxSlot > 4 ? 0 : 20);
  _layout->GetNode().SetLocalScale({scale, scale, scale});
  _tip->SetActive(slotCount < maxSlot);

  for (int32_t index = 0; index < slotCount; ++index) {
    auto slot = CopyBeside(_template);
    co_await slot->InitializeAsync(index < slots.Count() ? slots[index] : nullptr);
    AddCloseTask(slot->OnClick().First(), index);
  }
  // Locked slots get no close task, so a touch on them can't become the answer.
  for (int32_t index = slotCount; index < maxSlot; ++index) CopyBeside(_template)->SetLock();

  co_await AddBottomCloseButtonAsync();
  co_await PopupBase::ShowAsync();
  const int32_t picked = co_await WaitInputAsync();
  co_await HideAsync();
  co_return picked;
}
