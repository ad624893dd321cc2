/*
 * Turns the campaign's stage and progress into the name and the gauge.
 */
#include "sample/hud/StageView.h"

#include "engine/core/Format.h"
#include "engine/ui/InterfaceTweens.h"
#include "sample/battle/Campaign.h"

void StageView::Start() {
  Campaign& campaign = Campaign::Current();
  campaign.Stage().Subscribe(this, [this](int32_t stage) {
    // With the defaults stage 1 is 26, shown as 3-7, and stage 5 is 30, shown as 4-1.
    const int32_t all = _firstStage + stage - 1;
    _name->SetText(Format(_format, all / _stagesOfWorld + 1, all % _stagesOfWorld + 1));
  });
  campaign.Progress().Subscribe(this, [this](float progress) { FillTo(_progress, progress, 0.25f); });
}
