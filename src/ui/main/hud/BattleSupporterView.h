#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"
#include "ui/kit/icons/SupporterIconView.h"

class GoCharacterSupporter;

/// A supporter with its health, or the seconds until it stands up again. A click calls it to its master.
class BattleSupporterView : public Component {
public:
  Task<> InitializeAsync(Handle<GoCharacterSupporter> supporter);
  const Handle<GoCharacterSupporter>& Data() const { return _data; }

protected:
  void Update() override;

private:
  Handle<GoCharacterSupporter> _data;

  Handle<SupporterIconView> _iconView;
  Handle<Slider> _levelSlider;
  Handle<Text> _cooltimeText;
  Handle<Node> _dieMark;
  FIELDS(_iconView, _levelSlider, _cooltimeText, _dieMark)
};

/// The player's supporters, in the order in which they came.
class BattleSupporterGroupView : public Component {
public:
  Task<> InitializeAsync();
  Task<> AddAsync(Handle<GoCharacterSupporter> supporter);
  void Remove(const Handle<GoCharacterSupporter>& supporter);

private:
  List<Handle<BattleSupporterView>> _list;

  Handle<BattleSupporterView> _prefab;
  Handle<Node> _root;
  FIELDS(_prefab, _root)
};
