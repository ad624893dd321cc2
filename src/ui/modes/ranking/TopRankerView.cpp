/*
 * Fills a fixed set of places with the best players and fades them in together through one canvas.
 * Places without a player stay hidden, and players beyond the last place are left out.
 */
#include "ui/modes/ranking/TopRankerView.h"

#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/social/DataRank.h"
#include "engine/core/Tween.h"
#include "engine/ui/InterfaceTweens.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/modes/OtherPlayer.h"

Task<> TopRankerViewItem::InitializeAsync(Ref<DataRank> ranker) {
  // The rank is held within the colors, then turned into an index: with three colors, rank 5 takes
  // index 2 and rank 0 takes index 0. There must be at least one color.
  _rank->SetColor(_topRanks[size_t(std::clamp<int32_t>(ranker->Rank(), 1, int32_t(_topRanks.size())) - 1)]);
  OtherPlayer::ShowName(_name, ranker->Nick());
  if (auto hero = ranker->Character()) co_await UIExtension::LoadIconAsync(_icon, hero);
}

Task<> TopRankerView::InitializeAsync(List<Ref<DataRank>> rankers, bool directShow) {
  // A fade left from an earlier call would go on changing the alpha set below.
  Tween::KillAll(_canvas.get());
  _canvas->SetAlpha(directShow ? 1 : 0);
  GetNode().SetActive(true);
  for (auto& view : _views) view->GetNode().SetActive(false);
  if (!rankers || rankers.empty()) co_return;
  for (size_t i = 0; i < std::min(rankers.size(), _views.size()); ++i) {
    // Each place appears once its own icon has loaded.
    co_await _views[i]->InitializeAsync(rankers[i]);
    _views[i]->GetNode().SetActive(true);
  }
  if (!directShow) FadeTo(_canvas, 1, 0.2f).On(Clock::Real);
}

void TopRankerView::HideSetting() {
  _canvas->SetAlpha(0);
  GetNode().SetActive(false);
}
