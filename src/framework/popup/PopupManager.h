#pragma once
#include "framework/popup/PopupBase.h"
#include "framework/popup/PopupRoot.h"
#include "framework/util/SyncObject.h"

class IAssetLoader;
class Prefab;

/// Opens the windows of the game and puts each into a frame. They lie over a picture of the screen as it was when the
/// first of them opened, the later ones on top.
class PopupManager : public Object {
public:
  /// Once, at the start. All windows come from this loader.
  Task<> InitailzeAsync(Ref<IAssetLoader> loader);
  const Ref<IAssetLoader>& AssetLoader() const { return _assetLoader; }

  /// A window that doesn't show yet, awake and ready to be filled. Empty, with a report, where its prefab is missing.
  template <class T>
  Task<Handle<T>> CreateAsync() {
    Handle<PopupBase> popup = co_await CreateAsync(std::string(TypeName<T>()));
    co_return Handle<T>(dynamic_cast<T*>(popup.get()));
  }

  /// A text with a button that confirms it. Ends when the box has closed.
  Task<> ShowOk(std::string title, std::string desc, int32_t fontSize = 42);
  /// The same, but of one error code there is one box at a time: who asks for another waits for it to close.
  Task<> ShowErrorAsync(std::string title, std::string message, uint32_t errorCode);

  /// At once, without a movement or an event. Who still waits for the player ends as cancelled.
  void CloseAll();
  bool IsPopup() const { return !_caches.empty(); }

  // Panels of the game may stand among the windows without being one:
  Box& ContentsRoot() const { return _root->ContentsRoot(); }
  void ActiveForPanel() { _root->GetCanvas().SetEnabled(true); }
  /// The panel has closed: the canvas goes where no window needs it.
  void CheckActive() {
    if (_caches.empty()) _root->GetCanvas().SetEnabled(false);
  }

  Observable<>& OnShowComplete() { return _showPopup; }  ///< Each time a window has opened.
  Observable<>& OnHideStart() { return _hidePopup; }     ///< When the last one begins to close.
  Observable<>& OnClosePopup() { return _closePopup; }   ///< Each time a window has gone.

private:
  friend class PopupBase;
  Task<Handle<PopupBase>> CreateAsync(std::string name);
  /// From the folder of windows; null, with a report, where there is none of this name.
  Task<Ref<Prefab>> LoadAsync(std::string name);
  /// Whoever made a window may have failed before showing it.
  Task<> DropIfNeverShownAsync(Handle<PopupBase> popup);
  int32_t ShownCount() const;
  void BeforeShow();
  void AfterShow() { _showPopup.Send(); }
  void BeforeHide(PopupBase& popup);
  void AfterHide(PopupBase& popup);

  Ref<IAssetLoader> _assetLoader;
  Handle<PopupRoot> _root;
  Ref<Prefab> _frameTemplate;
  std::vector<Handle<PopupBase>> _caches;  // the open windows
  Ref<SyncObject> _sync = New<SyncObject>();
  Subject<> _showPopup, _hidePopup, _closePopup;
};
