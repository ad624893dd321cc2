/*
 * Sets the new marks on the side buttons for missions, review, gifts, lab and ascension. Watch
 * makes the subscriptions, partly through WatchGifts and WatchLab, and from then on the signals
 * and a timer drive the marks. Those of missions, review and gifts are only switched on here;
 * those of lab and ascension are worked out anew each time and can go off again.
 */
#include "ui/main/side/SideBadges.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "battle/missions/MissionManager.h"
#include "battle/root/BattleManager.h"
#include "domain/cloud/remote/DataRemoteGiftEntity.h"
#include "domain/cloud/social/GiftManager.h"
#include "domain/data/ability/DataLabAbilityGroup.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/growth/Ascension.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/item/UserItemEntity.h"
#include "domain/userdata/item/UserItemRepository.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/core/Waits.h"
#include "master/define/E_Contents.h"
#include "master/define/MissionEnums.h"
#include "ui/main/BattleUI.h"
#include "ui/main/side/SideMenu.h"

void SideBadges::Watch() {
  _ui->Battle()->Mission()->OnNotifyMissionComplete().Subscribe(this, [this](const Ref<UserMissionModel>& mission) {
    if (mission->Data()->Category() != E_MissionCategory::Quest) _ui->Side("missions").SetNew(true);
  });
  _ui->Side("review").SetNew(true);  // a reward waits for as long as it is offered
  for (auto* change : {&_ui->User()->OnUpdateAscendPoint(), &_ui->Battle()->OnUpgradeAscend()})  // paid, then dearer
    change->Subscribe(this, [this](int32_t) { CheckAscendUpgradeNew(_ui->User()); });
  WatchGifts();
  WatchLab();
}

void SideBadges::WatchGifts() {
  auto mark = [this](const Ref<DataRemoteGiftEntity>& gift) {
    if (!_ui->User()->IsGiftOpened(gift->GiftId()) && gift->IsShow()) _ui->Side("gifts").SetNew(true);
  };
  // Marks the gifts that are already there; the subscription below takes care of those that arrive
  // later.
  for (auto& gift : App::Gift()->Gifts()) mark(gift);
  App::Gift()->OnGift().Subscribe(this, mark);
  // Some are sent ahead of their day, and one idle stage may last until then.
  Interval(1, Clock::Real).Subscribe(this, [mark, last = App::Ntp()->UtcNow()](int64_t) mutable {
    // Each tick covers the time from the last reading up to, but not including, the present one,
    // so the spans meet without gap or overlap even if a tick comes late. For a tick at 10:00:01,
    // a gift that starts at exactly 10:00:01 is left to the next one.
    const DateTime before = std::exchange(last, App::Ntp()->UtcNow());
    for (auto& gift : App::Gift()->Gifts()) {
      if (before <= gift->StartTime() && gift->StartTime() < last) mark(gift);
    }
  });
}

void SideBadges::WatchLab() {
  auto research = New<DataLabAbilityGroup>(1);
  auto check = [this, research] {
    const bool isOpen = PlaySession::IsUnlock(E_Contents::LabAbility);  // often only since the last victory
    _ui->Side("lab").SetNew(isOpen && research->CanUpgrade(_ui->User()));
  };
  check();

  Ref<DataItem> price = research->NeedItem();
  // Without a price item there is no arrival to wait for, and the one check above has to do.
  if (!price) return;
  App::Repository()->Item()->OnAdd().Subscribe(this, [this, price, check](const Ref<UserItemEntity>& item) {
    // Other items can't pay for the research. Away from the parking stage the mark stays as it is,
    // until the price item is next added there.
    if (item->ItemId == price->ItemId() && _ui->Battle()->DataWorld()->IsParkingStage()) check();
  });
}

void SideBadges::CheckAscendUpgradeNew(const Ref<UserDataModel>& user) const {
  _ui->Side("ascend").SetNew(Ascension::BuysUpgrade(user));
}
