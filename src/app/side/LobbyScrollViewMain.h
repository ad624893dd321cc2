#pragma once
#include <vector>

#include "engine/animation/AnimationClipPlayer.h"
#include "engine/scene/Component.h"
#include "engine/ui/Box.h"
#include "engine/ui/input/PointerHandler.h"
#include "engine/ui/lists/ScrollView.h"
#include "engine/ui/widgets/Button.h"
#include "framework/ui/UIDragEventHandler.h"
#include "framework/ui/UISwipeEvent.h"

/// One page of the lobby. A drag on it is undecided at first; then it scrolls the page, or is handed to the pager.
class LobbyScrollViewMainItem : public Component {
public:
  virtual Task<> Initialize();
  /// 0 while the page before it shows, 0.5 while it does, 1 with the next.
  virtual void UpdatePosition(float position);

  Observable<PointerEvent>& OnBegin() { return _subjectBegin; }
  Observable<PointerEvent>& OnDragHorizontal() { return _subjectOnHorizontal; }
  /// The pager's part in a drag is over.
  Observable<PointerEvent>& OnEnd() { return _subjectEnd; }
  Observable<Vec2>& OnSwipe() { return _swipeEvent->OnSwipe(); }

private:
  enum class Direction { None, Vertical, Horizontal };

  void Begin(const PointerEvent& event);
  void Drag(const PointerEvent& event);
  void End(const PointerEvent& event);

  Ref<UISwipeEvent> _swipeEvent = New<UISwipeEvent>();
  Subject<PointerEvent> _subjectOnHorizontal, _subjectBegin, _subjectEnd;
  Vec2 _dragStart{0, 0};
  bool _dragging = false;
  Direction _direction = Direction::None;

  Handle<ScrollView> _verticalScroll;
  Handle<UIDragEventHandler> _dragEventHandler;
  Maybe<AnimationClipPlayer> _player;
  FIELDS(_verticalScroll, _dragEventHandler, _player)
};

/// The page that starts the battle.
class LobbyWorld : public LobbyScrollViewMainItem {
  Handle<Button> _button;
  FIELDS(_button)

public:
  Task<> Initialize() override;
};

/// Two or more pages side by side, which snap into place. Its prefab is UI/LobbyPages.
class LobbyScrollViewMain : public Component {
public:
  /// An index beyond the ends leads to the first or the last page.
  void Snapping(int32_t index, float velocity);
  /// In pages, from 0.
  float Position() const { return _scrollRect->HorizontalPosition() * float(LastPage()); }

protected:
  void Start() override { InitializeAsync().Forget(); }
  void Update() override;

private:
  Task<> InitializeAsync();
  void Listen(LobbyScrollViewMainItem& page);
  void Swipe(Vec2 direction);
  int32_t LastPage() const { return int32_t(_items.size()) - 1; }

  std::vector<Handle<LobbyScrollViewMainItem>> _cacheItems;
  Subscription _disposeDamp;
  float _velocity = 0;
  int32_t _currentIndex = 0;

  Handle<ScrollView> _scrollRect;
  Handle<Box> _gridRoot;
  std::vector<Handle<LobbyScrollViewMainItem>> _items;  // the models of the pages
  Handle<AnimationClipPlayer> _menuBarAnimation;
  std::vector<Handle<Button>> _menuButtons;
  FIELDS(_scrollRect, _gridRoot, _items, _menuBarAnimation, _menuButtons)
};
