#pragma once
#include "domain/userdata/mission/UserEventPassModel.h"
#include "engine/core/Subject.h"
#include "ui/shop/passes/EventPassListView.h"

class UserCharacterModel;
class UserDataModel;

/// Claims the steps of one event pass, one at a time, and sells its paid lines.
class EventPassClaims : public Object {
public:
  EventPassClaims(Ref<UserEventPassModel> pass, Ref<UserDataModel> user, Ref<UserCharacterModel> hero)
      : _pass(std::move(pass)), _user(std::move(user)), _hero(std::move(hero)) {}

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
  Ref<UserDataModel> _user;
  Ref<UserCharacterModel> _hero;
  bool _isClaiming = false, _isBuying = false;
  Subject<> _subjectChange;
};
