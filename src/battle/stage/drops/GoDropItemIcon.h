#pragma once
#include "battle/stage/drops/GoDropItem.h"
#include "engine/ui/world/SpriteRenderer.h"

class BattleFieldTextView;
class DataItem;
class DataTreasure;
class IconLoader;

/// A dropped item or treasure, shown by its icon. It is thrown when that has come.
class GoDropItemIcon : public GoDropItem {
  Handle<SpriteRenderer> _spriteRenderer;  // faces the camera by itself
  Handle<Node> _textTrm;
  FIELDS(_spriteRenderer, _textTrm)

public:
  /// Name and count float above all but the battle's own pick-ups.
  void Initialize(Ref<::DataItem> dataItem);
  void Initialize(const Ref<DataTreasure>& dataTreasure);

  /// Null for a treasure.
  const Ref<::DataItem>& DataItem() const { return _dataItem; }
  /// Something of the battle's own, which helps the hero here and now.
  bool IsPickUp() const;
  bool ActiveEnable() const override { return false; }

private:
  void OnFallDownStart() override;
  void OnStartMoveToPlayer() override { ReturnLabel(); }
  void OnDestroy() override { ReturnLabel(); }

  void ThrowWithIcon(const IconLoader& icon, float width, float unitsPerPixel);
  void ReturnLabel();

  Ref<::DataItem> _dataItem;
  Handle<BattleFieldTextView> _textView;
  std::string _itemName;
};
