#pragma once
#include "engine/core/Color.h"
#include "engine/ui/lists/ItemStrip.h"

struct SampleOffer {
  std::string Name, Icon, Price;
  Color Ground;
};

/// Cards of a strip that goes round and round; the one in the middle is the largest.
class SampleOfferCard : public ItemCell<SampleOffer, Object> {
public:
  void UpdateContent(const SampleOffer& offer) override;
  void UpdatePosition(float position) override;
};

class SampleOffers : public ItemStrip<SampleOffer, Object> {
  Handle<Node> _card;
  FIELDS(_card)

protected:
  void Awake() override;
  Handle<Node> CellTemplate() const override { return _card; }
};
