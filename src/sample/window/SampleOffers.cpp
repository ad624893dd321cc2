#include "sample/window/SampleOffers.h"

#include <cmath>

#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"

void SampleOfferCard::UpdateContent(const SampleOffer& offer) {
  Node& node = GetNode();
  node.Find("ground")->Get<Image>()->SetColor(offer.Ground);
  node.Find("icon")->Get<Image>()->SetIcon(offer.Icon);
  node.Find("name")->Get<Text>()->SetText(offer.Name);
  node.Find("cost")->Get<Text>()->SetText(offer.Price);
}

void SampleOfferCard::UpdatePosition(float position) {
  ItemCell::UpdatePosition(position);
  GetNode().SetLocalScale(1 - 0.45f * std::abs(position - 0.5f));
}

void SampleOffers::Awake() {
  _card->SetActive(false);
  const List<SampleOffer> offers = {{"Starter box", "open-treasure-chest", "₩1,200", Color::Hex(0x5B3A8C)},
                                    {"드래곤의 보물", "sea-dragon", "₩24,000", Color::Hex(0x1B7F7B)},
                                    {"宝石の袋", "cut-diamond", "₩5,900", Color::Hex(0x3E8FDE)},
                                    {"黄金礼包", "two-coins", "₩3,300", Color::Hex(0xF2A11E)}};
  Scroller().SetCount(offers.Count());
  Scroller().SetOnMove([this](float position) { ShowAt(position); });
  UpdateContents(offers);
}
