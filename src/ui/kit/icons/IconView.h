#pragma once
#include "engine/core/Color.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "framework/ui/ButtonClickEventHelper.h"

class DataItem;

/// What all cells share that show one thing by its icon. Their `InitializeAsync` has filled the cell when it returns,
/// but for an icon that is still loading.
class IconView : public Component {
public:
  Observable<>& OnClick() { return ButtonClickEventHelper::OnClickEvent(_button); }
  const Handle<::Button>& Button() const { return _button; }
  /// The colour behind an item's icon.
  static Color GroundOf(const Ref<DataItem>& item);

protected:
  /// Pieces that a prefab leaves out are passed over.
  static void Show(const Handle<Node>& piece, bool shows) {
    if (piece) piece->SetActive(shows);
  }

  Maybe<Image> _icon;
  Handle<::Button> _button;
  FIELDS(_icon, _button)
};
