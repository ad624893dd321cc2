#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/layout/Stack.h"
#include "engine/ui/widgets/Effect.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/EventTriggerHandler.h"
#include "ui/kit/icons/SkillIconView.h"

class ActiveSkillRow;
class DataHeroActiveSkill;
class GoCharacterHero;

/// One active skill: its cool-down, and whether the hero has the mana for it.
class ActiveSkillButtonView : public Component {
public:
  Task<> InitializeAsync(Handle<GoCharacterHero> hero, Ref<DataHeroActiveSkill> skill);
  const Ref<DataHeroActiveSkill>& Data() const { return _data; }
  const Handle<EventTriggerHandler>& EventHandler() const { return _eventHandler; }
  void Lock() { _lock->SetActive(true); }
  bool IsLock() const { return _lock->IsSelfActive(); }

protected:
  void Update() override;

private:
  Task<> ShowMainSkillAsync();

  Handle<GoCharacterHero> _hero;
  Ref<DataHeroActiveSkill> _data;
  Subscription _dispose;
  int32_t _shownTenths = -1;  // of a second; -1 while it is ready

  Handle<CanvasGroup> _root;
  Handle<Image> _icon, _fill;
  Handle<SkillIconView> _skillView;
  Handle<Text> _cooltime;
  Handle<Node> _lock, _blessRoot;
  Handle<EventTriggerHandler> _eventHandler;
  FIELDS(_root, _icon, _fill, _skillView, _cooltime, _lock, _blessRoot, _eventHandler)
};

/// Draws the battle's row of active skills over the mana bar, and hands the player's touches on to it.
class ActiveSkillButtonManager : public Component {
public:
  void Follow(Handle<ActiveSkillRow> row);
  const std::vector<Handle<ActiveSkillButtonView>>& Buttons() const { return _caches; }

private:
  void Rebuild();
  void AddButton(const Ref<DataHeroActiveSkill>& skill);
  void FlashManaHeal();

  Handle<ActiveSkillRow> _row;
  std::vector<Handle<ActiveSkillButtonView>> _caches;
  Subscription _following, _manaHeals;

  Handle<ActiveSkillButtonView> _buttonTemplate;
  Handle<Stack> _layoutGroup;
  Handle<Node> _manaRoot;
  Handle<Image> _manaHealMark;
  Handle<Effect> _manaHealEffect;
  FIELDS(_buttonTemplate, _layoutGroup, _manaRoot, _manaHealMark, _manaHealEffect)
};
