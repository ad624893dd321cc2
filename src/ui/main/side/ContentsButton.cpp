/*
 * Keeps a button in step with the lock of its content. Initialize checks the lock at once and
 * again at each quest update, while the click handlers ask it afresh at the touch. Both forms of
 * Refuses ask the same lock for callers that hold only a content or a node.
 */
#include "ui/main/side/ContentsButton.h"

#include "base/App.h"
#include "battle/missions/MissionManager.h"
#include "battle/root/BattleManager.h"
#include "domain/data/timer/DataContentsControl.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/define/E_Contents.h"

void ContentsButton::Initialize(Ref<DataContentsControl> data) {
  _data = std::move(data);
  if (!_data) return;
  Check();
  _quests = BattleManager::Instance()->Mission()->OnUpdateQuest().Subscribe(
      this, [this](const Ref<UserMissionModel>&) { Check(); });

  // Initialize may run again; an active subscription is kept, so that one click doesn't count as
  // two looks.
  if (_button && !_isMenu && !_looks.IsActive()) {
    _looks = _button->OnClick().Subscribe(this, [this] {
      if (_data->IsUnlock()) PlaySession::LookAt(Contents);
    });
  }
  if (!_lockButton || _lockClicks.IsActive()) return;
  _lockClicks = ButtonClickEventHelper::OnClickEvent(_lockButton).Subscribe(this, [this] {
    if (Refuses(Contents)) return;
    Check();  // its hour has come since the last quest
    // Passes the touch on, so the player needn't press a second time.
    if (_button) _button->Click();
  });
}

bool ContentsButton::Refuses(E_Contents contents) {
  auto control = App::Session()->Contents()->GetContentsControl(contents);
  if (!control || control->IsUnlock()) return false;
  if (std::string why = control->Message(); !why.empty()) PopupExtension::ShowOkText(App::Popup(), why).Forget();
  return true;
}

bool ContentsButton::Refuses(const Node& button) {
  auto locks = button.GetAllBelow<ContentsButton>(true);
  // The search stops at the first closed lock, so one touch brings up at most one message.
  return std::ranges::any_of(locks, [](auto& lock) { return Refuses(lock->Contents); });
}

void ContentsButton::Check() {
  if (!_data) return;
  bool isOpen = _data->IsUnlock();
  if (_button) _button->SetInteractable(isOpen);
  if (_lock) _lock->SetActive(!isOpen);
  if (_open) _open->SetActive(isOpen);
  // With _isHide the node follows the lock both ways. Without it the node is only ever switched on
  // here, and a closed button keeps the state it had.
  if (isOpen || _isHide) GetNode().SetActive(isOpen);
}

void LocalizeTextLabel::Awake() {
  if (Handle<Text> text = _text ? _text : Get<Text>()) text->SetKey(_localize);
}
