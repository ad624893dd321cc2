/*
 * Declares the screen on which the team is edited: two hero panels with their status, a list of
 * heroes and the tabs for teams. Clicks rise from the cells and panels into subjects, and the
 * presenter subscribes to those on ScTeamEditView alone. New heroes come down the other way,
 * through ChangeMainAsync and ChangeSubAsync.
 */
#pragma once
#include "engine/animation/Animator.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/RawImage.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/ui/TabButtonController.h"
#include "ui/kit/RowCopies.h"
#include "ui/kit/icons/CharacterIconView.h"
#include "ui/kit/icons/CharacterStatusView.h"

class UICharacter3DView;
class UserCharacterModel;
class UserTeamModel;

/// One of the two heroes of the team.
class TeamEditMainCharacterView : public Component {
public:
  Task<> InitializeAsync(Ref<UserCharacterModel> hero);
  void ShowInfoNewMarker(bool shows) { _infoNewMarker->SetActive(shows); }
  const Ref<UserCharacterModel>& Data() const { return _data; }
  Observable<>& OnClickInfo() { return ButtonClickEventHelper::OnClickEvent(_infoButton); }
  Observable<>& OnClickChange() { return ButtonClickEventHelper::OnClickEvent(_changeButton); }

private:
  // The hero shown, which the click events send; empty until the first InitializeAsync.
  Ref<UserCharacterModel> _data;
  // Not among the FIELDS: the first InitializeAsync creates it, and later ones use it again.
  Handle<UICharacter3DView> _character3DView;

  Handle<RawImage> _rawImage;
  Handle<Button> _infoButton, _changeButton;
  Handle<Node> _infoNewMarker;
  Handle<Text> _name, _level;
  FIELDS(_rawImage, _infoButton, _infoNewMarker, _changeButton, _name, _level)
};

class TeamEditCharacterListViewItem : public Component {
  Handle<CharacterIconView> _iconView;
  FIELDS(_iconView)

public:
  // Nobody waits for the icon, so a long list is set up without a pause and its pictures may
  // appear later.
  void UpdateData(const Ref<UserCharacterModel>& hero) { _iconView->InitiailzeAsync(hero).Forget(); }
  Observable<>& OnClick() { return _iconView->OnClick(); }
};

/// All heroes of the player's, in a line.
class TeamEditCharacterListView : public Component {
  RowCopies<TeamEditCharacterListViewItem> _cells;
  // Gathers the clicks of all cells, so a subscriber needs to know neither the cells nor their
  // number.
  Subject<Ref<UserCharacterModel>> _subjectClick;
  // The cell that `_cells` is given to copy from, one for each hero.
  Handle<TeamEditCharacterListViewItem> _template;
  FIELDS(_template)

public:
  /// Once.
  void Initialize(const List<Ref<UserCharacterModel>>& heroes);
  Observable<Ref<UserCharacterModel>>& OnClick() { return _subjectClick; }
};

// The whole screen as the presenter sees it. InitializeAsync comes before any click can be heard,
// since it subscribes to the panels and fills the list.
class ScTeamEditView : public Component {
public:
  using Hero = Ref<UserCharacterModel>;

  Task<> InitializeAsync(Hero main, Hero sub, List<Hero> heroes);
  Task<> ChangeMainAsync(Hero hero) { return ChangeAsync(_main, _statusMain, std::move(hero)); }
  Task<> ChangeSubAsync(Hero hero) { return ChangeAsync(_sub, _statusSub, std::move(hero)); }
  // Redraws main, waits for it, and then redraws sub.
  Task<> UpdateTeamAsync(Ref<UserTeamModel> team);
  Task<> ShowListAsync() { return MoveListAsync(true); }
  Task<> HideListAsync() { return MoveListAsync(false); }
  void ShowMainInfoNewMarker(bool shows) { _main->ShowInfoNewMarker(shows); }
  void ShowSubInfoNewMarker(bool shows) { _sub->ShowInfoNewMarker(shows); }

  Observable<Hero>& OnClickInfo() { return _subjectInfo; }
  Observable<Hero>& OnClickChange() { return _subjectChange; }
  // Handed on from the list itself, without a subject of this view's own between them.
  Observable<Hero>& OnClickListCharacter() { return _characterListView->OnClick(); }
  Observable<int32_t>& OnChangeTeam() { return _tab->OnTab(); }
  const Handle<TabButtonController>& TeamSlotButtonView() const { return _tab; }

private:
  // Works on what it is handed, so main and sub share it. A panel must come with the status of the
  // same side, which the two callers above see to.
  static Task<> ChangeAsync(Handle<TeamEditMainCharacterView> panel, Handle<CharacterStatusView> stats, Hero hero);
  Task<> MoveListAsync(bool shows);

  // Both panels send into the same two subjects. A subscriber therefore learns which hero was
  // clicked but not on which side; ScTeamEditModel finds the side again by the hero's Uid.
  Subject<Hero> _subjectInfo, _subjectChange;

  Handle<TeamEditMainCharacterView> _main, _sub;
  Handle<CharacterStatusView> _statusMain, _statusSub;
  Handle<Animator> _bottomAnimator;
  Handle<TabButtonController> _tab;
  Handle<TeamEditCharacterListView> _characterListView;
  FIELDS(_main, _sub, _statusMain, _statusSub, _bottomAnimator, _tab, _characterListView)
};
