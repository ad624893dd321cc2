#pragma once
#include "engine/core/Subject.h"
#include "framework/popup/PopupButton.h"
#include "framework/popup/PopupParent.h"

class PopupManager;

/// The base of all windows. A window lives once:
///
///   auto popup = co_await App::Popup().CreateAsync<TreasurePopup>();
///   popup->SetTitle("Treasure");
///   co_await popup->AddBottomButtonAsync({"Sell", ButtonType::Pay}, 1);
///   co_await popup->ShowAsync();
///   int32_t id = co_await popup->WaitInputAsync();  // 1 for the button, -1 for a touch outside
///   co_await popup->HideAsync();                    // the window is gone
///
/// Its prefab is "Popup/" and the class's name. The frame takes the window's size and follows it by itself.
class PopupBase : public Component {
public:
  Observable<>& OnShowComplete() { return _subjectShowComplete; }
  Observable<>& OnHideStart() { return _subjectHideStart; }
  /// The window is destroyed by then: only others than itself hear of it.
  Observable<>& OnHideComplete() { return _subjectHideComplete; }

  /// Whether ground and head of the frame show.
  virtual bool UseBasePopupFrame() const { return true; }

  void SetTitle(std::string title) { _parent->Title().SetText(std::move(title)); }
  void HideTitle() { _parent->HeaderRoot().SetActive(false); }
  /// Before `ShowAsync`: whether a touch outside, the head's close button and the back key close the window.
  void SetOutsideTouchClose(bool enable) { _isOutsideTouchClose = enable; }
  void HideBottomButtonContainer() { _parent->BottomButtonContainer().GetNode().SetActive(false); }

  virtual Task<> ShowAsync();
  /// Hides and destroys the window.
  virtual Task<> HideAsync();

  /// The id of the way that the player took to close the window; of several, the one added first. Ends as cancelled
  /// when somebody else closes the window.
  Task<int32_t> WaitInputAsync();
  /// One more way: the window may close when the task ends. `action` runs when it has gone.
  void AddCloseTask(Task<> task, int32_t id, std::function<void()> action = nullptr);

  /// A button closes the window; the first one stands on the left.
  Task<Handle<PopupButton>> AddBottomButtonAsync(ButtonData data, int32_t id = -1,
                                                 std::function<void()> action = nullptr);
  /// The same with its caption and sound, and the back key clicks it.
  Task<Handle<PopupButton>> AddBottomCloseButtonAsync(int32_t id = -1, std::function<void()> action = nullptr);

  /// A part from "Popup/Component/", below the window or another node. Empty where there is none of this name.
  template <class T>
  Task<Handle<T>> AddComponentAsync(std::string asset = std::string(TypeName<T>()), Handle<Node> parent = {}) {
    Handle<Node> part = co_await AddPartAsync(asset, parent);
    co_return part ? part->template Get<T>() : Handle<T>();
  }

protected:
  Handle<PopupParent> Parent() const { return _parent; }

private:
  friend class PopupManager;
  struct CloseRoute {
    Task<> Closing;
    int32_t Id;
    std::function<void()> Action;
  };
  Task<Handle<Node>> AddPartAsync(std::string asset, Handle<Node> parent);

  Handle<PopupManager> _manager;
  Handle<PopupParent> _parent;
  bool _isOutsideTouchClose = true;
  std::vector<CloseRoute> _closeTaskList;
  Subject<> _subjectShowComplete, _subjectHideStart, _subjectHideComplete;
};
