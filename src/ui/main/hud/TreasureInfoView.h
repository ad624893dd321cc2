#pragma once
#include "battle/view/overlay/FloatingElement.h"
#include "engine/scene/Component.h"
#include "engine/ui/Box.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/AdjustPositionByScreenSpace.h"

class DataHeroSkill;

/// Icon and price over a treasure on the field, and a box that tells what it is.
class TreasureInfoView : public Component {
public:
  Task<> InitializeAsync(Handle<Node> target, Ref<DataHeroSkill> data);
  void ShowTextBox();
  void HideTextBox();
  void HideAll();

private:
  Handle<Node> _targetTreasure;
  Ref<FloatingElement> _floatingPrice, _floating;
  std::optional<AdjustPositionByScreenSpace> _adjustTextBox;
  bool _flagShow = false;

  Handle<Node> _iconPriceRoot;
  Handle<CanvasGroup> _textRoot;
  Handle<Box> _textFrame;
  Handle<Text> _title, _desc, _price;
  Handle<Image> _icon;
  FIELDS(_iconPriceRoot, _textRoot, _textFrame, _title, _desc, _price, _icon)
};

/// Makes and keeps those labels.
class TreasureInfoViewManager : public Object {
public:
  TreasureInfoViewManager(Handle<Node> labelTemplate, Handle<Node> root)
      : _labelTemplate(std::move(labelTemplate)), _root(std::move(root)) {}

  Task<Handle<TreasureInfoView>> CreateAsync(Handle<Node> target, Ref<DataHeroSkill> data);
  /// The boxes of all labels.
  void Hide();
  /// Their prices too.
  void Clear();

private:
  Handle<Node> _labelTemplate, _root;
  std::vector<Handle<TreasureInfoView>> _caches;
};

/// A price over something on the field.
class SanctuaryInfoView : public Component {
public:
  void Initialize(Handle<Node> target, int32_t price);
  void UpdatePrice(int32_t price) { _price->SetText(std::to_string(price)); }

private:
  Ref<FloatingElement> _floating;

  Handle<Text> _price;
  FIELDS(_price)
};
