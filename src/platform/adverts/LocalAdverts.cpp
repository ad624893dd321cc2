/*
 * Each load gives a new card, whose sheet closes after a fixed time.
 */
#include "platform/adverts/LocalAdverts.h"

#include "platform/device/DeviceSheet.h"

namespace {
class Card : public Advert {
public:
  bool CanShow() const override { return !_wasShown; }

  Task<AdvertEnd> ShowAsync() override {
    // Marked before the first wait, so a second call fails at once, even during the showing.
    if (std::exchange(_wasShown, true)) co_return AdvertEnd::Failed;
    try {
      auto reply = co_await DeviceSheet::AskAsync("Prefab/Platform/AdvertCard", "", LocalAdverts::Seconds);
      // Only a card that stays until its time is over counts as completed.
      co_return reply.Answer == DeviceSheet::Answer::TimeOver ? AdvertEnd::Completed : AdvertEnd::Skipped;
    } catch (const Cancelled&) {
      co_return AdvertEnd::Failed;
    }
  }

private:
  bool _wasShown = false;
};
}  // namespace

Task<bool> LocalAdverts::StartAsync() { co_return true; }

Task<Ref<Advert>> LocalAdverts::LoadAsync(std::string) { co_return New<Card>(); }
