#pragma once
#include "domain/rules/growth/AscendUseCase.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/ascension/AscendPopupShopView.h"
#include "ui/ascension/AscendRewardView.h"

class Ascension;

/// Asks once more; true for yes.
class AscendConfirmPopup : public PopupBase {
  Handle<Text> _desc;
  Handle<AscendRewardView> _rewards;
  FIELDS(_desc, _rewards)

public:
  /// Names the stage to which the boss rush leads, where the next run begins.
  Task<bool> ShowAsync(Ref<Ascension> ascension);
};

/// How far the run has come, what an ascension would pay now, and what its points buy.
class AscendPopup : public PopupBase {
public:
  /// For the stage that is being played. After an ascension it ends when the boss rush has opened.
  Task<> ShowAsync(int32_t world, int32_t index);

private:
  void Offer(int32_t world, int32_t index);
  void ShowProgress();
  bool Refuses() const;
  /// Which stage the next ascension takes; only while this run hasn't come that far.
  std::string MissingStage() const;
  Task<> AscendAsync();
  /// The ascension is whole or hasn't happened. False after a failure: the player has been told, and is on the way to
  /// the title.
  Task<bool> PerformAsync();
  Task<> OpenStatusAsync();

  Ref<Ascension> _ascension;
  Completion<> _ascended;
  bool _ascendProcess = false;

  Handle<Button> _btn_ascend, _btn_close, _btn_ascendStatus;
  Handle<Slider> _stage_slider;
  Handle<Text> _tip, _txt_pre_stage, _txt_next_stage, _txt_chest_count;
  Handle<AscendRewardView> _rewards;
  Handle<AscendPopupShopView> _shopView;
  Handle<Node> _nextChest;
  Maybe<Node> _ascendStatusNew;
  FIELDS(_btn_ascend, _btn_close, _btn_ascendStatus, _stage_slider, _tip, _txt_pre_stage, _txt_next_stage,
         _txt_chest_count, _rewards, _shopView, _nextChest, _ascendStatusNew)
};
