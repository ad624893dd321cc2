#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/carousel/Carousel.h"
#include "sample/window/SampleOffer.h"

/// The card in the middle is the largest; a touch on another one brings it there.
class SampleOfferCard : public CarouselCell<SampleOffer> {
public:
  void UpdateContent(const SampleOffer& offer) override;
  void UpdatePosition(float position) override;
  FIELDS(_ground, _icon, _name, _price, _button)

protected:
  void Awake() override;

private:
  Handle<Image> _ground, _icon;
  Handle<Text> _name, _price;
  Handle<Button> _button;
};
