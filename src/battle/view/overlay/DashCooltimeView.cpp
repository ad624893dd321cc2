/*
 * Listens to a hero's dash cooldown: each report fills the clock and shows it while progress is
 * below 1.
 */
#include "battle/view/overlay/DashCooltimeView.h"

#include "battle/character/status/CharacterStatusHero.h"

Task<> DashCooltimeView::InitializeAsync(Ref<CharacterStatusHero> status) {
  Hide();
  _count->SetText("");
  _shownMissing = 0;
  _following =
      status->OnDashCooltime().Subscribe(this, [this](int32_t missing, float progress) { Show(missing, progress); });
  co_return;
}

void DashCooltimeView::Hide() {
  _following.Dispose();
  GetNode().SetActive(false);
}

void DashCooltimeView::Show(int32_t missing, float progress) {
  _fill->SetFillAmount(progress);
  GetNode().SetActive(progress < 1);
  // The text is one more than `missing`: 1 reads "2", 0 leaves it empty. It is set only on a
  // change.
  if (missing != std::exchange(_shownMissing, missing))
    _count->SetText(missing >= 1 ? std::to_string(missing + 1) : "");
}
