/*
 * Declares the reward panel, which keeps no amounts of its own: each Show call overwrites what the
 * widgets held.
 */
#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "ui/reward/RewardListView.h"

class AscendUseCase;

/// What an ascension would pay. Its piece is `AscendRewards`.
class AscendRewardView : public Component {
  Handle<Image> _clover_icon, _statusPoint_icon;
  Handle<Text> _txt_reward_clover, _txt_reward_statusPoint, _txt_reward_box;
  Handle<Node> _statusPointRoot;
  Handle<RewardListView> _customRewards;
  FIELDS(_clover_icon, _txt_reward_clover, _statusPointRoot, _statusPoint_icon, _txt_reward_statusPoint,
         _txt_reward_box, _customRewards)

public:
  // `chestFormat` is a format string whose {0} takes the chest count, so each caller words that
  // line itself.
  void Show(int32_t ascendPoint, int32_t statusPoint, const AscendUseCase& usecase, std::string_view chestFormat);
};
