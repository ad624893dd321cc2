/*
 * Shows one offer on a carousel card, and shrinks the card the further it stands from the middle.
 */
#include "sample/window/SampleOfferCard.h"

#include <cmath>

#include "framework/ui/ButtonClickEventHelper.h"

void SampleOfferCard::Awake() {
  ButtonClickEventHelper::OnClickEvent(_button).Subscribe(this, [this] { Press(); });
}

void SampleOfferCard::UpdateContent(const SampleOffer& offer) {
  _ground->SetColor(offer.Ground);
  _icon->SetIcon(offer.Icon);
  _name->SetText(offer.Name);
  _price->SetText(offer.Price);
}

void SampleOfferCard::UpdatePosition(float position) {
  CarouselCell::UpdatePosition(position);
  // At position 0.5 the scale is 1; at 0 or 1 it is 1 - 0.45 * 0.5 = 0.775.
  GetNode().SetLocalScale(1 - 0.45f * std::abs(position - 0.5f));
}
