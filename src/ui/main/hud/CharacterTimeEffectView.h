#pragma once
#include <string>

#include "base/screen/SystemTextView.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "ui/ability/RandomAbilityView.h"
#include "ui/kit/icons/SkillIconView.h"

class GoCharacterBase;
class ILinkEquip;

/// One bonus, by the piece of equipment, skill or ability that it comes from.
class CharacterTimeEffectViewItem : public Component {
public:
  Task<> InitializeAsync(Ref<ILinkEquip> data, int32_t count);
  /// A count shows from 2 on.
  void UpdateView(int32_t count);
  const std::string& GetKey() const { return _key; }
  /// Its name, and what it does where that is known.
  const std::string& Words() const { return _words; }

private:
  std::string _key, _words;

  Handle<Image> _icon, _frame;
  Handle<Node> _equipRoot;
  Handle<RandomAbilityView> _rabView;
  Handle<SkillIconView> _skillView;
  Handle<Text> _count;
  FIELDS(_icon, _frame, _equipRoot, _rabView, _skillView, _count)
};

/// The row of the bonuses that are at work on the player's side, each with its stacks. Those of other sides, and those
/// that can't tell where they come from, don't show.
class CharacterTimeEffectView : public Component {
public:
  void Add(const Handle<GoCharacterBase>& hero, const Ref<ILinkEquip>& data);
  void Set(const Handle<GoCharacterBase>& hero, const Ref<ILinkEquip>& data, int32_t count);
  /// One stack; the icon goes with the last.
  void Remove(const Handle<GoCharacterBase>& hero, const Ref<ILinkEquip>& data);
  void RemoveAll(const Ref<ILinkEquip>& data);
  void Clear();

private:
  struct Bonus {
    int32_t Count = 0;
    Handle<CharacterTimeEffectViewItem> Icon;
  };

  void Awake() override;
  void UpdateView(const Ref<ILinkEquip>& data, int32_t count);
  int32_t CountOf(const ILinkEquip& data) const;
  /// A line each.
  std::string Words() const;
  /// The tray around them, which tells what they are at a tap. It is no larger than it has to be: beside it a tap is
  /// meant for the field.
  void FitTray();

  Map<std::string, Bonus> _bonuses;

  Handle<Node> _root;
  Handle<CharacterTimeEffectViewItem> _iconTemplate;
  Handle<Button> _tray;
  Handle<SystemTextView> _notice;
  FIELDS(_root, _iconTemplate, _tray, _notice)
};
