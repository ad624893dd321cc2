#pragma once
#include "engine/core/Subject.h"
#include "framework/popup/PopupButton.h"
#include "framework/popup/PopupParent.h"

class PopupManager;

/// The base of all windows. A window lives once:
///
///   auto popup = co_await App::Popup()->CreateAsync<TreasurePopup>();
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

  /// By the manager, when it has made the window.
  void Initialize(Handle<PopupManager> manager, Handle<PopupParent> parent);
  /// The frame that it stands in.
  Handle<PopupParent> Parent() const { return _parent; }

  /// Whether ground and head of the frame show. It is asked once, when the window has been made and is awake; one that
  /// draws its own ground overrides it.
  virtual bool UseBasePopupFrame() const { return _useBasePopupFrame; }
  virtual void SetUseBasePopupFrame(bool use) { _useBasePopupFrame = use; }

  void SetTitle(std::string title) { _parent->Title().SetText(std::move(title)); }
  void HideTitle() { _parent->HeaderRoot().SetActive(false); }
  /// Before `ShowAsync`: whether a touch outside, the head's close button and the back key close the window.
  void SetOutsideToucheClose(bool enable) { _isOutsideTouchClose = enable; }
  bool IsOutsideTouchClose() const { return _isOutsideTouchClose; }
  void HideBottomButtonContainer() { _parent->HideBottomButtons(); }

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
  template <class T>
  Task<Handle<T>> AddComponentAsync(Handle<Node> parent) {
    return AddComponentAsync<T>(std::string(TypeName<T>()), parent);
  }

  // Boxes mark themselves for the layout when they change. These mark them once more, and let a window wait until its
  // sizes stand. They end quietly when the window closes meanwhile.

  /// The frame's contents, the window, then each of its children: one a frame.
  Task<> RebuildLayout();
  /// From a node up to the window; with `yield`, one a frame.
  Task<> RebuildLayout(Handle<Node> rect, bool yield = true);
  /// The same every 25 ms of the real clock; without a node, from the frame's contents.
  Task<> RebuildLayoutForTime(Handle<Node> rect = {}, int32_t ms = 1000);
  FIELDS(_useBasePopupFrame)

private:
  struct CloseRoute {
    Task<> Closing;
    int32_t Id;
    std::function<void()> Action;
  };
  Task<Handle<Node>> AddPartAsync(std::string asset, Handle<Node> parent);

  Handle<PopupManager> _manager;
  Handle<PopupParent> _parent;
  bool _isOutsideTouchClose = true, _useBasePopupFrame = true;
  std::vector<CloseRoute> _closeTaskList;
  Subject<> _subjectShowComplete, _subjectHideStart, _subjectHideComplete;
};
