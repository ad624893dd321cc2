/*
 * Keeps a text over a node of the field; lifting it works through the pivot, which the following
 * leaves alone.
 */
#include "battle/view/overlay/BattleFieldTextView.h"

#include "base/screen/UIExtension.h"

void BattleFieldTextView::Initialze(std::string text, Handle<Node> target, Handle<Camera> worldCamera) {
  UIExtension::Set(_text, std::move(text));
  _floatingElement = New<FloatingElement>(worldCamera, target, &GetNode(), false);
  _floatingElement->Floating(false);
}

void BattleFieldTextView::RaiseTo(int32_t line) {
  _line = line;
  _text->GetBox().SetPivot({0.5f, 0.5f - float(line)});
}

void BattleFieldTextView::Hide() {
  _floatingElement = nullptr;
  GetNode().SetActive(false);
}
