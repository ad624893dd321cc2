#pragma once
#include <string>

#include "engine/core/ContentName.h"
#include "framework/list/ListItemViewBase.h"

/// A row that appears by an animation when it has been made, each a little later than the one before.
///
/// The animation is a prefab with an `AnimationClipPlayer`. Its first child takes in all that stands below the row as
/// long as the clip lasts. So what shall appear stands below the row's node, not on it.
class AnimatedListItem : public ListItem {
  PrefabPath _animationTemplate;  // "Prefab/Piece/RowAppear"; empty for none
  float _delayTimeByItemIndex = 0.15f;
  float _startDelayTime = 0;  // seconds until it shows the clip's first frame
  FIELDS(_animationTemplate, _delayTimeByItemIndex, _startDelayTime)

protected:
  void Appear(int32_t index);

private:
  Task<> AppearAsync(Handle<Node> animation, int32_t index);
};

/// The base of all rows in the game's lists.
template <class D, class C = NoContext>
class ListItemViewAnimation : public ListItemViewBase<D, C, AnimatedListItem> {
public:
  void OnCreated(const D& data, int32_t index) override { this->Appear(index); }
};
