#pragma once
#include <optional>
#include <string>

#include "domain/userdata/item/UserItemModel.h"

/// The player's tickets for one mode. It keeps no count: each call asks the store.
class ModeTickets {
public:
  ModeTickets() = default;
  /// `advertId` is that under which the day's adverts for a ticket are counted; without one there are none.
  ModeTickets(int32_t itemId, int32_t needCount, std::optional<int32_t> advertId = {});

  Ref<UserItemModel> Model() const;
  bool HasEnough() const { return Model()->Count() >= _needCount; }
  /// Those held, and up to how many the day refills: "1/2".
  std::string CountText() const;
  /// Up to which the day refills them; nothing where it doesn't.
  std::optional<int32_t> RefillLimit() const;
  /// Those of one battle that is settled at once. The caller has seen that they are there.
  void Take() const;
  /// Those of one that begins now.
  void TakeForBattle() const;

  static int32_t AdvertsOfADay();
  int32_t AdvertsLeft() const;
  bool IsAdvertOffered() const { return Model()->Count() == 0 && AdvertsLeft() > 0; }
  /// Plays one, and where it was seen to its end gives a ticket, saves and shows it.
  Task<> WatchAdvertAsync() const;

private:
  int32_t _itemId = 0, _needCount = 1;
  std::optional<int32_t> _advertId;
};
