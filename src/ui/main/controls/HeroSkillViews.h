#pragma once
#include <deque>

#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "ui/kit/RowCopies.h"

class DataHeroSkill;
class HeroSkillManager;
struct HeroSkillMaster;

/// Announces hero skills, one after the other. Its piece is `SkillNotice`.
class GetSkillInfoView : public Component {
public:
  void Show(Ref<DataHeroSkill> skill);
  /// While another one shows, it only joins the queue.
  Task<> ShowAsync(Ref<DataHeroSkill> skill);

protected:
  void Update() override;

private:
  std::deque<Ref<DataHeroSkill>> _queue;
  bool _isPlaying = false;

  Handle<CanvasGroup> _group;
  Handle<Text> _title, _desc;
  Handle<Image> _icon;
  FIELDS(_group, _title, _desc, _icon)
};

class HeroSkillLotteryViewItem : public Component {
public:
  void Initialize(Ref<HeroSkillMaster> master);
  const Ref<HeroSkillMaster>& Data() const { return _data; }
  Observable<>& OnClick() { return _button->OnClick(); }

private:
  Ref<HeroSkillMaster> _data;

  Handle<Text> _text;
  Handle<Button> _button;
  FIELDS(_text, _button)
};

/// A list of hero skills to choose from. Nothing fills it at present.
class HeroSkillLotteryView : public Component {
public:
  /// Empties it.
  void Initialize(const HeroSkillManager& manager) { _cacheItems.Resize(_itemTemplate, 0); }
  Observable<Ref<HeroSkillMaster>>& OnSelect() { return _subjectSelectSkill; }

private:
  RowCopies<HeroSkillLotteryViewItem> _cacheItems;
  Subject<Ref<HeroSkillMaster>> _subjectSelectSkill;

  Handle<HeroSkillLotteryViewItem> _itemTemplate;
  FIELDS(_itemTemplate)
};
