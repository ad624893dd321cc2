#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"

/// One tab. Its open look lies over the closed one; each has its own caption and may have its own icon.
class TabButtonView : public Component {
public:
  /// An open tab can't be touched.
  virtual void UpdateView(bool isSelect);
  void SetName(const std::string& name);
  void SetIcon(Ref<Sprite> sprite);

  /// Its clicks, with the sound of tabs.
  Observable<>& OnClick();
  Handle<::Button> Button() const { return _button; }
  FIELDS(_button, _active, _name_on, _name_off, _icon_on, _icon_off)

private:
  Handle<::Button> _button;
  Maybe<Node> _active;  // the open look
  Maybe<Text> _name_on, _name_off;
  Maybe<Image> _icon_on, _icon_off;
  bool _hasSound = false;
};
