#pragma once
#include "platform/adverts/AdvertNetwork.h"

/// Stands in for a network that isn't there: each advert is a card that stays for a few seconds and can be skipped.
class LocalAdverts : public AdvertNetwork {
public:
  static constexpr float Seconds = 5;

  Task<bool> StartAsync() override;
  Task<Ref<Advert>> LoadAsync(std::string unit) override;
};
