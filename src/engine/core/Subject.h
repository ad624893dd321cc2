#pragma once
#include <functional>
#include <tuple>
#include <vector>

#include "engine/core/Handle.h"
#include "engine/core/Task.h"

// Events. A `Subject` sends, an `Observable` is what others see of it:
//
//   Observable<int32_t>& OnLevelUp() { return _subjectLevelUp; }
//   treasure->OnLevelUp().Subscribe(this, [this](int32_t level) { Refresh(); });
//   int32_t level = co_await treasure->OnLevelUp().First();
//
// - Handlers run at once, inside the call that sends, in the order in which they subscribed. An error in a handler ends
//   that run only, and is reported once however often it comes again.
// - One that returns a task is started and not awaited. Until it ends, it keeps its captures and its owner alive; where
//   the owner is a component, its node may have gone all the same. Without an owner, the compiler refuses a coroutine
//   with captures.
// - Subscriptions may come and go during an event, also a handler's own. New ones wait for the next event.

namespace detail {
/// One subscription, shared by its stream and those who may end it.
class Slot : public Object {
public:
  void Dispose();
  bool IsActive() const { return _active && (!_hasOwner || _owner); }
  void SetOwner(const Object* owner) {
    _owner = const_cast<Object*>(owner);
    _hasOwner = true;
  }
  void SetOnce() { _once = true; }

protected:
  friend class SlotList;
  virtual void Clear() = 0;  ///< Drops the handler with all that it holds.

private:
  void Report(const std::exception_ptr& error);

  Handle<Object> _owner;
  size_t _lastError = 0;  // the hash of its text
  bool _hasOwner = false, _active = true, _once = false;
  int32_t _running = 0;
};

template <class... A>
struct HandlerSlot : Slot {
  std::function<void(A...)> handler;
  void Clear() override { handler = nullptr; }
};

/// The subscriptions of one stream.
class SlotList : public Object {
public:
  ~SlotList() override;
  void Add(Ref<Slot> slot);
  void Close();
  bool HasActive() const;

  /// Runs `call` for each subscription there is now.
  template <class SlotType, class Call>
  void Send(Call call) {
    Ref<SlotList> keep(this);  // a handler may destroy the stream
    size_t count = _slots.size();
    ++_sending;
    for (size_t i = 0; i < count; ++i) {
      if (!Enter(*_slots[i])) continue;
      Ref<Slot> slot = _slots[i];
      try {
        call(static_cast<SlotType&>(*slot).handler);
      } catch (...) {
        slot->Report(std::current_exception());
      }
      Leave(*slot);
    }
    if (--_sending == 0 && _hasGaps) Sweep();
  }

private:
  bool Enter(Slot& slot);
  void Leave(Slot& slot);
  void Sweep();

  std::vector<Ref<Slot>> _slots;
  size_t _sweepAt = 8;
  int32_t _sending = 0;
  bool _hasGaps = false;
};

template <class... A>
struct EventResult : std::type_identity<std::tuple<A...>> {};
template <>
struct EventResult<> : std::type_identity<void> {};
template <class A>
struct EventResult<A> : std::type_identity<A> {};
}  // namespace detail

/// Ends a subscription on demand; going out of scope, it leaves it alone.
class Link {
public:
  Link() = default;
  explicit Link(Ref<detail::Slot> slot) : _slot(std::move(slot)) {}
  void Dispose() {
    if (_slot) _slot->Dispose();
    _slot = nullptr;
  }
  bool IsActive() const { return _slot && _slot->IsActive(); }

private:
  Ref<detail::Slot> _slot;
};

/// Ends a subscription when it goes or gets another.
class [[nodiscard]] Subscription {
public:
  Subscription() = default;
  Subscription(Link link) : _link(std::move(link)) {}
  Subscription(Subscription&& other) noexcept : _link(std::exchange(other._link, {})) {}
  Subscription& operator=(Subscription&& other) noexcept {
    Link old = std::exchange(_link, std::exchange(other._link, {}));
    old.Dispose();
    return *this;
  }
  ~Subscription() { _link.Dispose(); }
  void Dispose() { std::exchange(_link, {}).Dispose(); }
  bool IsActive() const { return _link.IsActive(); }

private:
  Link _link;
};

/// Subscriptions that end together.
class Subscriptions {
public:
  void Add(Subscription subscription) { _all.push_back(std::move(subscription)); }
  /// Ends them all; new ones may be added afterwards.
  void Dispose() { auto all = std::exchange(_all, {}); }

private:
  std::vector<Subscription> _all;
};

/// The read side of a stream.
template <class... A>
class Observable {
public:
  Observable(const Observable&) {}  ///< A copy has no subscribers.
  /// Nor has one that is given a new value: `_subject = Subject<>()` drops them.
  Observable& operator=(const Observable& other) {
    if (this != &other) DropAll();
    return *this;
  }

  /// Lasts until the owner is destroyed or the link disposed.
  template <class Handler>
  Link Subscribe(const Object* owner, Handler handler) const {
    return Add(MakeSlot(owner, std::move(handler)));
  }
  /// Lasts as long as the answer is kept.
  template <class Handler>
  Subscription Subscribe(Handler handler) const {
    return Add(MakeSlot(std::move(handler)));
  }
  /// Takes the next event only.
  template <class Handler>
  Link SubscribeOnce(const Object* owner, Handler handler) const {
    auto slot = MakeSlot(owner, std::move(handler));
    slot->SetOnce();
    return Add(slot);
  }

  /// The next event. Ends as cancelled when the stream goes before.
  Task<typename detail::EventResult<A...>::type> First() const {
    Completion<typename detail::EventResult<A...>::type> first;
    auto slot = MakeSlot([first](A... values) { first.Set(std::forward<A>(values)...); });
    slot->SetOnce();
    Add(slot);
    return first.Wait();
  }

  /// The events that fulfil a condition: `OnHit().Where([](int32_t damage) { return damage > 0; }).First()`. The answer
  /// is for use in the same expression.
  template <class Condition>
  class [[nodiscard]] Filtered {
  public:
    template <class Handler>
    Link Subscribe(const Object* owner, Handler handler) const {
      return _stream.Add(Filter(MakeSlot(owner, std::move(handler))));
    }
    template <class Handler>
    Subscription Subscribe(Handler handler) const {
      return _stream.Add(Filter(MakeSlot(std::move(handler))));
    }
    template <class Handler>
    Link SubscribeOnce(const Object* owner, Handler handler) const {
      return _stream.Add(Filter(MakeSlot(owner, std::move(handler)), true));
    }
    Task<typename detail::EventResult<A...>::type> First() const {
      Completion<typename detail::EventResult<A...>::type> first;
      _stream.Add(Filter(MakeSlot([first](A... values) { first.Set(std::forward<A>(values)...); }), true));
      return first.Wait();
    }

  private:
    friend class Observable;
    Filtered(const Observable& stream, Condition condition) : _stream(stream), _condition(std::move(condition)) {}

    auto Filter(Ref<detail::HandlerSlot<A...>> slot, bool once = false) const {
      slot->handler = [condition = _condition, handler = std::move(slot->handler), once, &self = *slot](A... values) {
        if (!condition(values...)) return;
        if (once) self.Dispose();
        handler(values...);
      };
      return slot;
    }

    const Observable& _stream;
    Condition _condition;
  };
  template <class Condition>
  Filtered<Condition> Where(Condition condition) const {
    return {*this, std::move(condition)};
  }

  bool HasSubscribers() const { return _slots && _slots->HasActive(); }

protected:
  Observable() = default;
  ~Observable() = default;
  void DropAll() {
    if (auto slots = std::exchange(_slots, nullptr)) slots->Close();
  }

  using HandlerSlot = detail::HandlerSlot<A...>;
  mutable Ref<detail::SlotList> _slots;  // null until somebody subscribes: most streams never have a listener

private:
  Link Add(Ref<HandlerSlot> slot) const {
    if (!_slots) _slots = New<detail::SlotList>();
    _slots->Add(slot);
    return Link(slot);
  }

  template <class Handler>
  static Ref<HandlerSlot> MakeSlot(Handler handler) {
    auto slot = New<HandlerSlot>();
    if constexpr (std::is_void_v<std::invoke_result_t<Handler&, A...>>) {
      slot->handler = std::move(handler);
    } else {
      slot->handler = [handler = std::move(handler)](A... values) mutable {
        (void)handler(std::forward<A>(values)...);
      };
    }
    return slot;
  }
  template <class Handler>
  static Ref<HandlerSlot> MakeSlot(const Object* owner, Handler handler) {
    Ref<HandlerSlot> slot;
    if constexpr (requires { typename std::invoke_result_t<Handler&, A...>::promise_type; }) {
      detail::KeptLambda<Handler>();
      slot = MakeSlot([owner, handler = std::move(handler)](A... values) {
        return Run([owner = Ref(owner), handler, ... values = std::move(values)]() mutable {
          return handler(std::move(values)...);
        });
      });
    } else {
      slot = MakeSlot(std::move(handler));
    }
    slot->SetOwner(owner);
    return slot;
  }
};

/// A stream with its sending side.
template <class... A>
class Subject : public Observable<A...> {
public:
  void Send(A... values) const {
    if (!this->_slots) return;
    this->_slots->template Send<typename Observable<A...>::HandlerSlot>([&](auto& handler) { handler(values...); });
  }
  /// Drops all subscribers; those who await the next event go on as cancelled.
  void Close() { this->DropAll(); }
};

/// A value that tells each change. Subscribers get the present value at once, then every new one.
template <class T>
class Reactive {
public:
  Reactive(T value = {}) : _value(std::move(value)) {}

  Reactive& operator=(T value) = delete;  ///< `Set` tells the subscribers.

  const T& Get() const { return _value; }
  operator const T&() const { return _value; }
  void Set(T value) {
    if (value == _value) return;
    _value = std::move(value);
    _changes.Send(_value);
  }

  template <class Handler>
  Link Subscribe(const Object* owner, Handler handler) const {
    Link link = _changes.Subscribe(owner, handler);
    Subject<T> present;  // keeps a handler that is a coroutine alive, as every event does
    present.Subscribe(owner, std::move(handler));
    present.Send(_value);
    return link;
  }
  /// New values only.
  Observable<T>& OnChange() { return _changes; }

private:
  T _value;
  Subject<T> _changes;
};
