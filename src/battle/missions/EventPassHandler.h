#pragma once
#include "engine/core/Subject.h"

class UserEventPassModel;
class UserEventPassUseCase;

/// Turns the events of a battle into the points of one event pass.
class EventPassHandler : public Object {
public:
  /// Not yet started. Null for an unknown kind of pass.
  static Ref<EventPassHandler> Get(const Ref<UserEventPassModel>& model);

  const Ref<UserEventPassModel>& Model() const { return _model; }

  void Initialize(Ref<UserEventPassModel> model);
  /// It has begun and not ended.
  bool IsReady() const;
  /// The last step is reached; so is that of a pass without steps.
  bool IsComplete() const;
  /// It earns points.
  bool IsActive() const { return IsReady() && !IsComplete(); }
  /// It has an end.
  bool IsLimited() const;

  /// May be called again: it listens once.
  void Start();
  void Release() { _dispose.Dispose(); }
  void UpdateRepository() const;

protected:
  virtual void Watch() = 0;

  /// Hears the stream while the pass is active.
  template <class... Values, class Step>
  void On(Observable<Values...>& stream, Step step) {
    _dispose.Add(stream.Subscribe([this, step](Values... values) {
      if (IsActive()) step(values...);
    }));
  }
  // Both write back at once.
  void Earn(int32_t points) const;
  void RaiseTo(int32_t points) const;

private:
  Ref<UserEventPassModel> _model;
  Subscriptions _dispose;
  Ref<UserEventPassUseCase> _useCase;
};
