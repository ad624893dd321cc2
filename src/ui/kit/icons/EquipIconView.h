#pragma once
#include "domain/data/equip/DataEquip.h"
#include "engine/ui/input/LongPress.h"
#include "engine/ui/widgets/Effect.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "ui/kit/icons/IconView.h"

class DataEquip;

/// A piece of equipment or a rune on the ground of its grade. Its piece is `EquipCell`.
class EquipIconView : public IconView {
public:
  void Initialize(Ref<DataEquip> data, bool showLevel = true, bool islock = false);
  /// Ends when the icon shows.
  Task<> InitializeAsync(Ref<DataEquip> data, bool showLevel = true, bool islock = false);
  /// All but the icon.
  void InitializeCommon(Ref<DataEquip> data, bool showLevel, bool islock = false);
  void UpdateView();
  void UpdateView(bool islock);
  void UpdateLevel(int32_t level);
  void SetEmpty();
  void Shiny(bool enable);

  /// While somebody listens, a long press is no click.
  Observable<>& OnHold() { return _longPress->OnHold(); }
  const Ref<DataEquip>& Data() const { return _data; }
  bool IsEmpty() const { return !_data; }

private:
  Ref<DataEquip> _data;
  bool _isShowLevel = true;

  Handle<Image> _frame, _subType;
  Maybe<Text> _level, _overLevel;
  Maybe<Node> _levelRoot, _overLevelRoot, _subTypeRoot, _lock, _emptyRoot;
  Handle<LongPress> _longPress;
  Handle<Effect> _shiny;
  Asset<Sprite> _emptyFrame;
  FIELDS(_frame, _subType, _subTypeRoot, _level, _overLevel, _levelRoot, _overLevelRoot, _lock, _longPress, _shiny,
         _emptyFrame, _emptyRoot)
};
