#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/list/AnimatedListItem.h"
#include "sample/window/SmithWork.h"

/// One work in the list. A touch on its heart likes it.
class SmithRow : public ListItemViewAnimation<Ref<SmithWork>> {
public:
  void OnCreated(const Ref<SmithWork>& work, int32_t index) override;
  void UpdateData(const Ref<SmithWork>& work) override;
  FIELDS(_cell, _icon, _heart, _level, _name, _note, _like)

private:
  Handle<Image> _cell, _icon, _heart;
  Handle<Text> _level, _name, _note;
  Handle<Button> _like;
  Ref<SmithWork> _work;  // that it shows now
};
