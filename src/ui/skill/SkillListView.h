#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/lists/ScrollView.h"
#include "engine/ui/widgets/Effect.h"
#include "ui/kit/icons/SkillIconView.h"

class DataCharacterHero;
class UserMainSkillModel;

/// One skill of a list. It shines where its cards suffice to learn it, and has a badge where they would awaken it.
class SkillListViewItemChild : public Component {
public:
  Task<> InitializeAsync(Ref<UserMainSkillModel> skill, bool isEquiped, bool hideSlotMark);
  void UpdateView(bool isEquiped);
  void UpdateView(Ref<UserMainSkillModel> model, bool isEquiped);
  void Select() { _selected->SetActive(true); }
  void UnSelect() { _selected->SetActive(false); }
  const Ref<UserMainSkillModel>& Data() const { return _data; }
  Observable<Ref<UserMainSkillModel>>& OnClick() { return _subjectClick; }

protected:
  void Awake() override;

private:
  Ref<UserMainSkillModel> _data;
  Subject<Ref<UserMainSkillModel>> _subjectClick;
  bool _hideSlotMark = false;

  Handle<SkillIconView> _iconView;
  Handle<Node> _selected, _equiped, _lock, _new, _unObtained;
  Handle<Effect> _shine;
  FIELDS(_iconView, _selected, _equiped, _lock, _new, _unObtained, _shine)
};

/// Main skills in the given order, under one heading. The models stay the caller's. Its piece is `SkillList`.
class SkillListView : public Component {
public:
  using Skills = List<Ref<UserMainSkillModel>>;

  /// `equiped` are ids.
  Task<> InitializeAsync(Skills skills, List<int32_t> equiped, bool hideSlotMark);
  Observable<Ref<UserMainSkillModel>>& OnClick() { return _subjectClick; }

  // Cells take the given model of their skill; where there is none they keep theirs.
  void UpdateView(const Ref<UserMainSkillModel>& model, bool isEquip);
  void UpdateView(const Skills& skills, const List<int32_t>& equiped);
  void UpdateView(const List<int32_t>& equiped) { UpdateView(Skills(), equiped); }
  void Select(int32_t id);

  /// Null where it isn't among them.
  static Ref<UserMainSkillModel> FindSkill(const Skills& skills, int32_t id);

private:
  Subject<Ref<UserMainSkillModel>> _subjectClick;
  List<Handle<SkillListViewItemChild>> _cells;

  Handle<SkillListViewItemChild> _template;
  Handle<Node> _group;
  Handle<ScrollView> _scroll;
  FIELDS(_template, _group, _scroll)
};
