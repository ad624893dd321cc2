#pragma once
#include "framework/carousel/Carousel.h"
#include "sample/window/SampleOfferCard.h"

/// Offers to leaf through.
class SampleOffers : public Carousel<SampleOffer, SampleOfferCard> {
public:
  void ShowAll();
};
