/*
 * Fills in the title and text for an occasion and shows the node; "First" alone gets a title of
 * its own.
 */
#include "framework/fader/TipView.h"

#include "framework/GameServices.h"

void TipView::Show(const std::string& tipType) {
  _currentTipType = tipType;
  auto& services = GameServices::Current();
  _title->SetText(tipType == "First" ? services.Text("WelcomeTipTitle") : "TIP");
  _tip->SetText(services.Tip(tipType));
  GetNode().SetActive(true);
}
