#pragma once
#include "domain/userdata/mission/UserEventPassModel.h"
#include "engine/core/Subject.h"
#include "ui/shop/passes/EventPassListView.h"

/// Claims the steps of one event pass, one at a time, and sells its paid lines.
class EventPassClaims : public Object {
public:
  explicit EventPassClaims(Ref<UserEventPassModel> pass) : _pass(std::move(pass)) {}

  /// Also after the pass has ended.
  Task<> ClaimAsync(EventPassCell cell);
  /// The item that opens line 1 or 2; only while the pass runs.
  Task<> BuyAsync(int32_t line);

  int32_t ShopIdOf(int32_t line) const;
  /// The line is sold, and the player hasn't got it.
  bool IsOnOffer(int32_t line) const;
  /// A cell was claimed or a line bought.
  Observable<>& OnChange() { return _subjectChange; }

private:
  Ref<UserEventPassModel> _pass;
  bool _isClaiming = false, _isBuying = false;
  Subject<> _subjectChange;
};
