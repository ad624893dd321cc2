/*
 * Pages the lobby by drag, swipe or menu button. A page watches its own drag until the direction
 * is clear, then scrolls itself or passes the drag through its subjects to the pager, which moves
 * _scrollRect. At the end of the drag, or on a swipe, Snapping starts a damped move that runs
 * frame by frame until it rests. The scroll position in turn sets the time of the menu bar's and
 * the pages' animations.
 */
#include "app/side/LobbyScrollViewMain.h"

#include <algorithm>
#include <cmath>

#include "app/side/ScLobbyPresenter.h"
#include "engine/core/Time.h"
#include "engine/ui/Interface.h"

namespace {
constexpr float undecidedShare = 0.01f;  // of the screen's height
constexpr float snapSeconds = 0.15f, restingSpeed = 0.01f;

/// From now on only its time moves it.
void HoldStill(AnimationClipPlayer& player) {
  player.SetSpeed(0);
  player.Pause();
  player.SetNormalizedTime(0);
}
}  // namespace

Task<> LobbyScrollViewMainItem::Initialize() {
  _verticalScroll->SetHorizontal(false);
  _verticalScroll->SetVertical(false);
  _swipeEvent->Initialize(_dragEventHandler);  // first: a swipe is told before its drag's end
  _dragEventHandler->OnBegin().Subscribe(this, [this](const PointerEvent& event) { Begin(event); });
  _dragEventHandler->OnDragging().Subscribe(this, [this](const PointerEvent& event) { Drag(event); });
  _dragEventHandler->OnEnd().Subscribe(this, [this](const PointerEvent& event) { End(event); });
  if (_player) HoldStill(*_player);
  co_return;
}

void LobbyScrollViewMainItem::UpdatePosition(float position) {
  if (_player) _player->SetNormalizedTime(position);
}

void LobbyScrollViewMainItem::Begin(const PointerEvent& event) {
  _dragging = true;
  _dragStart = event.Position;
  _direction = Direction::None;
  // Locked again for every drag, until Drag has found it to be vertical.
  _verticalScroll->SetVertical(false);
  _subjectBegin.Send(event);
}

void LobbyScrollViewMainItem::Drag(const PointerEvent& event) {
  if (!_dragging || _direction == Direction::Vertical) return;
  if (_direction == Direction::Horizontal) return _subjectOnHorizontal.Send(event);

  const Vec2 way = event.Position - _dragStart;
  // On a screen 1920 high the limit is 19.2: a way of (15, 10), about 18 long, is still undecided,
  // while (20, 10) counts as horizontal. A tie goes to vertical.
  if (glm::length(way) <= undecidedShare * float(Interface::ScreenSize().y)) return;
  _direction = std::abs(way.x) > std::abs(way.y) ? Direction::Horizontal : Direction::Vertical;
  if (_direction == Direction::Horizontal) return;
  _verticalScroll->SetVertical(true);
  _subjectEnd.Send(event);
}

void LobbyScrollViewMainItem::End(const PointerEvent& event) {
  if (_direction == Direction::Horizontal) _subjectEnd.Send(event);
  _dragging = false;
  _direction = Direction::None;
}

Task<> LobbyWorld::Initialize() {
  // The override replaces the base's version, so without this call the page would not answer
  // drags.
  co_await LobbyScrollViewMainItem::Initialize();
  _button->OnClick().Subscribe(this, [] { return ScLobbyPresenter::StartBattleAsync(); });
}

Task<> LobbyScrollViewMain::InitializeAsync() {
  _scrollRect->SetHorizontal(false);
  _scrollRect->SetVertical(false);
  HoldStill(*_menuBarAnimation);
  for (int32_t index = 0; auto& button : _menuButtons) {
    // The capture takes the index as it is now, so the order of the buttons must be that of the
    // pages.
    button->OnClick().Subscribe(this, [this, page = index++] { Snapping(page, 0); });
  }
  for (auto& model : _items) {
    auto page = model->GetNode().CopyTo(_gridRoot->GetNode())->Get<LobbyScrollViewMainItem>();
    page->Get<Box>()->SetSize(_scrollRect->Get<Box>()->Size());
    page->GetNode().SetActive(true);
    co_await page->Initialize();
    Listen(*page);
    // Added only once it is initialized, because Update may run while this coroutine waits and
    // touches whatever is listed here.
    _cacheItems.push_back(page);
  }
  _scrollRect->OnChange().Subscribe(this, [this](Vec2 position) { _menuBarAnimation->SetNormalizedTime(position.x); });
}

void LobbyScrollViewMain::Listen(LobbyScrollViewMainItem& page) {
  page.OnSwipe().Subscribe(this, [this](Vec2 direction) { Swipe(direction); });
  page.OnBegin().Subscribe(this, [this](const PointerEvent& event) {
    // Ends a snap that is still running, which would otherwise pull against the finger.
    _disposeDamp = {};
    _scrollRect->OnDragStart(event);
  });
  page.OnDragHorizontal().Subscribe(this, [this](const PointerEvent& event) {
    _scrollRect->SetHorizontal(true);
    _scrollRect->OnDrag(event);
  });
  page.OnEnd().Subscribe(this, [this](const PointerEvent&) {
    // Already off if Swipe has chosen a page, so its snap isn't replaced by one to the nearest
    // page.
    if (!_scrollRect->IsHorizontal()) return;
    _scrollRect->SetHorizontal(false);
    Snapping(RoundEven(Position()), 0);
  });
}

void LobbyScrollViewMain::Swipe(Vec2 direction) {
  // If current is 0 and the drag has reached 0.6, page 1 is nearest already; the swipe is dropped
  // and the drag's end snaps there.
  if (std::abs(direction.x) < std::abs(direction.y) || RoundEven(Position()) != _currentIndex) return;
  _scrollRect->SetHorizontal(false);
  Snapping(_currentIndex + (direction.x > 0 ? -1 : 1), -direction.x);
}

void LobbyScrollViewMain::Snapping(int32_t index, float velocity) {
  _currentIndex = index;
  _velocity = velocity;
  // With three pages, index 1 gives 0.5 and index 5 is clamped to 2, which gives 1. A single page
  // would make the divisor 0.
  const float target = float(std::clamp(index, 0, LastPage())) / float(LastPage());
  _disposeDamp = EveryFrame().Subscribe(this, [this, target] {
    _scrollRect->SetHorizontalPosition(
        SmoothDamp(_scrollRect->HorizontalPosition(), target, _velocity, snapSeconds, Time::Delta()));
    if (std::abs(_velocity) < restingSpeed) _disposeDamp = {};
  });
}

void LobbyScrollViewMain::Update() {
  for (int32_t index = 0; auto& page : _cacheItems) {
    // At position 0.5 page 0 gets 0.75 and page 1 gets 0.25.
    page->UpdatePosition(std::clamp((Position() - float(index++ - 1)) / 2, 0.0f, 1.0f));
  }
}
