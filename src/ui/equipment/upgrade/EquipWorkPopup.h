#pragma once
#include <functional>
#include <vector>

#include "domain/userdata/log/E_LogEvent.h"
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "master/define/E_Contents.h"
#include "master/define/E_Localize.h"
#include "ui/equipment/AbilityView.h"
#include "ui/equipment/EquipActions.h"
#include "ui/equipment/EquipListView.h"
#include "ui/equipment/EquipViews.h"
#include "ui/kit/icons/EquipIconView.h"
#include "ui/kit/price/PayNeedCountView.h"

class DataPay;
class UserEquipModel;

/// The windows that change one piece, the target, and use up others of its type for it. What a window takes, and what
/// comes of that, is its `Offer`; all else is the same for all.
class EquipWorkPopup : public PopupBase {
public:
  using Pieces = EquipActions::Pieces;
  /// Puts what was drawn into the target.
  using Change = std::function<void()>;

  struct Offer {
    bool IsInService = true;
    int32_t MaterialCount = 1;
    Ref<DataPay> Price;
    E_Localize TooPoor = E_Localize::NotEnoughMaterial;

    E_Localize Tip{}, Caption{}, Question{}, QuestionWithRefund{};
    AbilityView::Groups Abilities{};  ///< Those of the target that are listed.

    /// Answers nothing where nothing can be drawn. It comes before the payment, so that costs nothing.
    std::function<Change(const Pieces& materials)> Draw;
    std::function<void()> Report;  ///< To missions and counters, once it is done.
    bool IsLast = false;           ///< The window closes then.
  };

  /// Answers whether the target was changed.
  Task<bool> ShowAsync(Ref<UserEquipModel> equip);
  bool UseBasePopupFrame() const override { return false; }

protected:
  /// A part of the game that the window shows, with what explains it.
  struct Part {
    E_Contents Contents;
    E_Localize Tip;
  };

  /// `targetGrade` is that of the materials. The tip shows by itself the first time, and on the info button.
  EquipWorkPopup(Part part, int32_t targetGrade, std::string action, E_LogEvent event)
      : _part(part), _targetGrade(targetGrade), _action(std::move(action)), _event(event) {}

  static Ref<DataPay> Runes(int32_t itemId, int32_t count);

  virtual std::vector<Part> Parts() const { return {_part}; }
  /// For the target as it is now.
  virtual Offer CurrentOffer() const = 0;
  /// Wires what is the window's own, before it shows.
  virtual void Listen() {}
  virtual bool IsOffered(uint32_t uid) const { return true; }
  /// A piece that isn't locked was tapped.
  virtual void Pick(EquipListViewItem& cell);
  virtual bool IsReady() const { return _materials->IsFull(); }
  /// The window's own objections, before the common question.
  virtual Task<bool> MayBeginAsync() { co_return true; }

  /// Shows the offer anew, with empty places.
  virtual Task<> ResetMaterials();
  void UpdateButton() { _levelup->SetInteractable(!_isProcess && IsReady()); }
  /// Stores the changed target, and takes the pieces used up for it. Nothing is awaited or saved between the price and
  /// the result, so a save holds all of it or none.
  void Settle(const Pieces& materials = {});
  /// Saves before it shows the target as it is now, also to whoever has closed the window meanwhile.
  Task<> ShowResultAsync();

  Ref<UserEquipModel> _currentEquipModel;
  bool _isUpdated = false, _isProcess = false;

  Handle<Text> _titleText, _tipText, _levelupText;
  Handle<EquipIconView> _currentEquipIconView;
  Handle<EquipListView> _equipListView;
  Handle<EquipMaterialSlots> _materials;
  Handle<PayNeedCountView> _payView;
  Handle<Button> _levelup, _infoButton, _closeButton;
  Maybe<AbilityView> _abilityView;
  Maybe<AnimationClipPlayer> _animation;
  FIELDS(_titleText, _tipText, _levelupText, _currentEquipIconView, _equipListView, _materials, _payView, _levelup,
         _infoButton, _closeButton, _abilityView, _animation)

private:
  void InitializeInventoryView();
  void Introduce() const;
  Task<> Upgrade();
  Task<bool> ConfirmAndApplyAsync(Offer offer);

  Part _part;
  int32_t _targetGrade;
  std::string _action;
  E_LogEvent _event;
};
