#pragma once
#include "base/App.h"
#include "engine/core/List.h"

class DataShop;
class UserTimeStampModel;

/// The offers of the time sale. Each period draws them once, from its stamp, and keeps them in the player's record.
class TimeSales : public Object {
public:
  /// Of the shop's rows it takes those that are places of the time sale.
  explicit TimeSales(const List<Ref<DataShop>>& rows);

  /// Where the period is over, forgets its offers and purchases and begins the next; tells whether it did.
  bool TurnIfOver();
  /// Gives the places their offers; true where these were drawn just now, and so want saving. Throws where a place has
  /// only offers without a weight.
  bool Fill();

  /// Those with an offer.
  const List<Ref<DataShop>>& Slots() const { return _slots; }
  std::string RemainTime() const;

private:
  void Restore(int32_t seed) const;
  void Draw(int32_t seed) const;

  List<Ref<DataShop>> _slots;
  Ref<UserTimeStampModel> _stamp;
};
