/*
 * Shows offers as cards in a strip and records what they show, so that tests can ask for it. Fill
 * turns the first child into the template, gives the scroller its count and callback, and passes
 * the offers on; after that, each move of the scroller reaches ShowAt. Cells keep their last offer
 * and position, from which Names puts together the visible row.
 */
#pragma once
#include "engine/ui/lists/ItemStrip.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"

struct Offer {
  std::string Name, Icon, Price;
  Color Ground;
};
struct OfferContext : Object {
  // Goes up by one for each cell that is set up with this context.
  int Cells = 0;
};

/// A card that is largest in the middle of its strip.
class OfferCell : public ItemCell<Offer, OfferContext> {
public:
  Offer Shown;
  float Position = -1;

  void SetupContext(Ref<OfferContext> context) override {
    ItemCell::SetupContext(context);
    ++context->Cells;
  }
  void UpdateContent(const Offer& offer) override {
    Shown = offer;
    Node& node = GetNode();
    // A template may lack any of these parts; what isn't found is skipped.
    if (auto ground = node.Find("ground")) ground->Get<Image>()->SetColor(offer.Ground);
    if (auto icon = node.Find("icon")) icon->Get<Image>()->SetIcon(offer.Icon);
    if (auto name = node.Find("name")) name->Get<Text>()->SetText(offer.Name);
    if (auto price = node.Find("price")) price->Get<Text>()->SetText(offer.Price);
  }
  void UpdatePosition(float position) override {
    Position = position;
    ItemCell::UpdatePosition(position);
    // Full size at 0.5, and 1 - 0.45 * 0.5 = 0.775 at positions 0 and 1.
    GetNode().SetLocalScale(1 - 0.45f * std::abs(position - 0.5f));
  }
};

/// A strip of offers whose template is its first child.
class OfferStrip : public ItemStrip<Offer, OfferContext> {
public:
  using ItemStrip::Cells;
  using ItemStrip::Context;

  void Fill(List<Offer> offers) {
    // Done on the first Fill only. The node needs a child by then, and the template is hidden so
    // that it doesn't show as a card itself.
    if (!_template) {
      _template = GetNode().Children().front();
      _template->Ensure<OfferCell>();
      _template->SetActive(false);
    }
    Scroller().SetCount(offers.Count());
    Scroller().SetOnMove([this](float position) { ShowAt(position); });
    UpdateContents(offers);
  }
  /// The names of the cells that show, from left to right.
  std::string Names() const {
    // The map sorts by position, whatever order the cells are in. Two visible cells at the same
    // position would leave only the later name.
    std::map<float, std::string> names;
    for (auto& cell : Cells()) {
      if (cell->IsVisible()) names[static_cast<OfferCell&>(*cell).Position] = static_cast<OfferCell&>(*cell).Shown.Name;
    }
    std::string all;
    for (auto& [position, name] : names) all += name;
    return all;
  }
  FIELDS(_template)

protected:
  void OnAdded() override {
    ItemStrip::OnAdded();
    OnFieldsSet();
  }
  Handle<Node> CellTemplate() const override { return _template; }

private:
  Maybe<Node> _template;
};
