#pragma once
#include "battle/view/overlay/DashCooltimeView.h"
#include "battle/view/overlay/HpGaugeBar.h"
#include "engine/core/Palette.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"

/// What a skill hangs under its hero's gauge to show how far it is charged.
class HeroSubGaugeBar : public Component {
public:
  /// Anything above 0 shows it; from 1 on it is marked as ready.
  void SetSubGauge(float value);
  void SetColor(Color color);
  void SetReadyText(std::string readyText);
  void HideSubGuage() { _subGauge->GetNode().SetActive(false); }

  FIELDS(_subGauge, _fill, _subGagueReadyMark, _subGagueReadyText)

private:
  Handle<Slider> _subGauge;
  Maybe<Image> _fill;
  Handle<Node> _subGagueReadyMark;
  Maybe<Text> _subGagueReadyText;
};

/// The gauge of heroes and supporters.
class HeroHpBar : public HpGaugeBar {
public:
  void Initialize(const GaugeOwner& owner, bool isFloatingElement, bool smoothMove) override;
  void Leave() override;
  /// From now on it stands for an opponent.
  void MarkOpponent() { _fill->SetColor(Palette::EnemyHealth); }
  /// Each call makes another one. They go when the gauge is given back.
  Handle<HeroSubGaugeBar> GetSubBar();

  /// Hidden until a hero binds it.
  const Handle<DashCooltimeView>& DashView() const { return _dashView; }

  FIELDS(_fill, _subRoot, _subBar, _dashView)

private:
  Handle<Image> _fill;
  Maybe<DashCooltimeView> _dashView;
  Handle<Node> _subRoot;
  Handle<HeroSubGaugeBar> _subBar;  // the template
};
