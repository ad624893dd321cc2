#pragma once
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "ui/kit/SlidingBox.h"
#include "ui/kit/icons/EquipIconView.h"

enum class E_EquipSlot : int32_t;
class UserEquipModel;
struct UserEquipEntity;

/// One slot of the box. It follows the levels of its piece.
class SideEquipBoxViewItem : public Component {
public:
  Task<> InitializeAsync(Ref<UserEquipModel> data, bool isNew);
  void UpdateView(Ref<UserEquipModel> data);
  /// An empty slot stays as it is.
  void UpdateView();
  void SetEmpty();
  void New(bool enable) { _new->SetActive(enable); }
  /// Null for an empty slot.
  const Ref<UserEquipModel>& Data() const { return _data; }
  Observable<>& OnClick() { return _iconview->Button()->OnClick(); }

protected:
  void Awake() override { ButtonClickEventHelper::SetClickSound(_iconview->Button()); }

private:
  void Follow(Ref<UserEquipModel> data);

  Ref<UserEquipModel> _data;
  Subscriptions _dispose;

  Handle<EquipIconView> _iconview;
  Handle<Node> _new;
  FIELDS(_iconview, _new)
};

/// Slides in at the side of the battle screen with what the hero wears, and marks the slots for which something new has
/// come; that goes on while it is hidden. Its piece is `SideEquipBox`.
class SideEquipBoxView : public SlidingBox {
public:
  /// It is hidden afterwards. May be called again.
  Task<> InitializeAsync();
  Task<> UpdateAsync();

  /// The mark on the button that opens the box; before `InitializeAsync`.
  void SetNewRoot(const Handle<Node>& mark) { _newRoot = mark.get(); }

protected:
  void Awake() override { ButtonClickEventHelper::SetCloseSound(_closeButton); }

private:
  void Listen();
  bool HasNew() const;
  Task<> AnswerTap(E_EquipSlot slot);
  void ShowWorn(const Ref<UserEquipModel>& piece);
  void MarkGained(const UserEquipEntity& piece);
  void RefreshCells();

  Subscriptions _dispose;
  std::vector<Handle<SideEquipBoxViewItem>> _iconViews;  // by slot
  FIELDS(_iconViews)
};
