#pragma once
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/ButtonClickEventHelper.h"

class DataCharacterAbility;
struct UserCharacterRandomAbility;
struct UserEquipSkill;

/// One of the cards of an offer. It can't be seen until it is played.
class AbilityCard : public Component {
public:
  virtual Task<> PlayAsync() = 0;
  void Focus(bool enable) { _focus->SetActive(enable); }
  Observable<>& OnClick() { return ButtonClickEventHelper::OnClickEvent(_button, "se_tab"); }

  /// What it shows: the level that the pick would give.
  const Ref<DataCharacterAbility>& DisplayData() const { return _displayData; }
  /// What was drawn, and is stored if the card is picked.
  const Ref<UserEquipSkill>& OriginalData() const { return _originalData; }

protected:
  void Fill(Ref<DataCharacterAbility> shown, Ref<UserEquipSkill> drawn);

  Handle<CanvasGroup> _canvasGroup;
  Handle<Text> _name;
  Handle<Image> _icon;
  Handle<Button> _button;
  Handle<Node> _focus;
  FIELDS(_canvasGroup, _name, _icon, _button, _focus)

private:
  Ref<DataCharacterAbility> _displayData;
  Ref<UserEquipSkill> _originalData;
};

/// What the two kinds of offer share: cards that turn up one after the other, of which the player marks one and
/// confirms it. There is no other way out. The battle stands still meanwhile, so all runs on the real clock.
class AbilityOfferPanel : public Component {
public:
  Task<> HideAsync();

protected:
  using Drawn = List<Ref<UserEquipSkill>>;

  void Awake() override;

  /// On top of the other panels, and not to be seen before the first cards.
  void Open();
  /// Replaces the cards, and begins to turn them up.
  void Deal(const Drawn& drawn);
  /// Ends when the panel has gone.
  Task<Ref<UserCharacterRandomAbility>> WaitForPickAsync();
  /// While cards turn up or are being paid for, and after the pick, there are no new ones to be had.
  bool IsBusy() const { return _isRevealing || _isPaying || _isPicked; }
  void SetPaying(bool isPaying);

  virtual Handle<AbilityCard> MakeCard(const Ref<UserEquipSkill>& skill) = 0;
  virtual void OnMarked(const AbilityCard& card) {}
  virtual void OnRevealed() {}
  /// Whenever `IsBusy` may have changed.
  virtual void ShowRerolls() = 0;

  const std::vector<Handle<AbilityCard>>& Cards() const { return _caches; }

  Handle<CanvasGroup> _canvasRoot;
  Handle<AnimationClipPlayer> _animation;
  Handle<Button> _confirm;
  FIELDS(_canvasRoot, _animation, _confirm)

private:
  Task<> RevealAsync();
  void Mark(Handle<AbilityCard> card);
  void Confirm();

  std::vector<Handle<AbilityCard>> _caches;
  Handle<AbilityCard> _currentSelect;
  Subject<> _subjectConfirmed;
  int32_t _dealNumber = 0;  // a reveal ends when it has changed
  bool _showPanel = false, _isRevealing = false, _isPaying = false, _isPicked = false;
};
