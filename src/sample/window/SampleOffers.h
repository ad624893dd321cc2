#pragma once
#include "framework/carousel/Carousel.h"
#include "sample/window/SampleOfferCard.h"

/// Offers to leaf through.
class SampleOffers : public Carousel<SampleOfferCard> {
public:
  void ShowAll();
};
