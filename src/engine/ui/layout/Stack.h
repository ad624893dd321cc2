#pragma once
#include <cmath>

#include "engine/core/Enum.h"
#include "engine/ui/Element.h"

ENUM(StackDirection, Right, Down, Left, Up)

/// Sets the children of its node in a row or a column, the first one at the direction's start. Each takes the size that
/// it asks for; of "fill" ones each takes an equal share of what is left along the row, and all of its breadth. `Row`
/// and `Column` are nodes of their own; a `Stack` arranges the children of the node it stands in: of a panel that shall
/// grow with its content.
class Stack : public Element {
public:
  explicit Stack(StackDirection direction = StackDirection::Down) : _direction(direction) {}

  float Spacing() const { return _spacing; }
  void SetSpacing(float spacing);
  const Edges& Padding() const { return _padding; }
  void SetPadding(Edges padding);

  float ContentSize(int axis) override;
  void Arrange(int axis) override;
  bool Arranges() const override { return true; }
  FIELDS(_direction, _spacing, _padding, _widest, _align, _squeeze)

protected:
  void OnEnable() override { GetBox().MarkForLayout(); }

private:
  int Axis() const { return int(_direction) % 2; }
  bool StartsHigh() const { return _direction == StackDirection::Down || _direction == StackDirection::Left; }
  float Align(int axis) const;
  /// What the children may take of the box: where it begins, and its length.
  std::pair<float, float> Room(int axis) const;

  StackDirection _direction;
  float _spacing = 0;
  Edges _padding;
  float _widest = INFINITY;  // the children's room grows no wider: on a wide screen it stands in the middle
  bool _squeeze = false;     // where room lacks, children that are as large as their content give it up: long captions
  Spot _align{
      Vec2(NAN)};  // where the children stand when there is room left; at the start, in the middle of the breadth
};

class Row : public Stack {
public:
  Row() : Stack(StackDirection::Right) {}
  bool MakesNode() const override { return true; }
};

class Column : public Stack {
public:
  Column() : Stack(StackDirection::Down) {}
  bool MakesNode() const override { return true; }
};
