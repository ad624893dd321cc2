/*
 * Counts what the player uses up and buys towards missions. Gems, coins and energy come as streams
 * of amounts that are summed, while item use is worked out from changes in the stored count. Shop
 * missions share one subscription to purchases and differ in the Bought filter that decides
 * whether and how much to count. Those for packages and real purchases first take in the account's
 * purchase records, then go on with live events.
 */
#include "base/App.h"
#include "battle/missions/MissionHandler.h"
#include "battle/missions/MissionKind.h"
#include "battle/root/BattleManager.h"
#include "domain/data/reward/DataChestLevel.h"
#include "domain/data/shop/DataShop.h"
#include "domain/userdata/account/AccountRecords.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/item/UserItemEntity.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemRepository.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/treasure/UserChestLevelModel.h"
#include "domain/userdata/treasure/UserChestLevelUseCase.h"
#include "master/define/E_Contents.h"
#include "master/define/E_Mission.h"
#include "master/define/ShopEnums.h"
#include "master/item/ChestLevelMaster.h"
#include "master/shop/ShopMaster.h"

// Missions about what the player spends and buys.
namespace {
class MissionHandlerUseGem : public MissionKind {
  void Watch() override { SumUp(User().OnDecreaseGem()); }
};

class MissionHandlerUseCoin : public MissionKind {
  void Watch() override { SumUp(User().OnDecreaseCoin()); }
};

class MissionHandlerUseEnergy : public MissionKind {
  void Watch() override { SumUp(Fight().OnUseEnergy()); }
};

/// Counts outside the mission's period too.
class MissionHandlerUseItem : public MissionKind {
  void Watch() override {
    auto& items = App::Repository()->Item();
    // The starting count must be read before the subscription, as updates tell the new count and
    // not the difference. Left at 0, a drop from 10 to 7 would come out as -7 and be missed.
    _held = New<UserItemUseCase>()->GetModel(Param())->Count();
    _dispose.Add(items->OnUpdate().Subscribe([this](const Ref<UserItemEntity>& item) {
      if (item->ItemId != Param()) return;
      // The exchange stores the new count and yields the old one in one step. From 10 to 7 gives 3
      // used; a later rise to 12 gives -5, which isn't counted but still moves the base to 12.
      const int64_t used = std::exchange(_held, item->Count) - item->Count;
      if (used > 0) Count(used);
    }));
  }

  int64_t _held = 0;
};

class ShopMission : public MissionKind {
public:
  ShopMission() : MissionKind(E_Contents::Shop) {}

protected:
  // Called for each shop purchase, whatever its kind, so an override must filter before it counts.
  virtual void Bought(const DataShop& shop) const = 0;

  /// Each draw is a step of its own.
  void CountDraws(const DataShop& shop) const {
    // A purchase with a CustomValue of 10 makes ten counting steps, followed by a single
    // repository update.
    for (int32_t draw = 0; draw < shop.CustomValue(); ++draw) CountHeld();
    UpdateRepository();
  }

  void Watch() override {
    On(Fight().OnBuyShop(), [this](auto& shop) { Bought(*shop); });
  }
};

class MissionHandlerUseShopEquip : public ShopMission {
  void Bought(const DataShop& shop) const override {
    const E_ShopItemType type = shop.ShopItemType();
    if (type == E_ShopItemType::EquipPack || type == E_ShopItemType::PayEquipPack) CountDraws(shop);
  }
};

class MissionHandlerUseShopSkill : public ShopMission {
  void Bought(const DataShop& shop) const override {
    const E_ShopItemType type = shop.ShopItemType();
    if (type == E_ShopItemType::SkillPack || type == E_ShopItemType::PickupSkillPack) CountDraws(shop);
  }
};

class MissionHandlerUseShopPayGacha : public ShopMission {
  void Bought(const DataShop& shop) const override {
    // Param names the wanted target, so paid equipment packs with another TargetId don't count.
    if (shop.ShopItemType() == E_ShopItemType::PayEquipPack && shop.TargetId() == Param()) CountDraws(shop);
  }
};

/// What the store has left pending arrives without an event, at the next start or ahead of another purchase: only the
/// account's notes know of it.
class PaidShopMission : public ShopMission {
  virtual bool IsMeant(const DataShop& shop) const = 0;

  void Watch() override {
    const int64_t begin = Model()->CreateTime().UnixMs();
    // The filter refers to locals of this method, so the result has to be used up before Watch
    // returns, as Count() does below. A purchase made exactly at the mission's creation time is
    // included.
    const auto paid = User().IAP().Where([&](auto& purchase) {
      const auto row = ShopMaster::Get(purchase->ShopId);
      // The shop row may be gone from the master data. It is tested before DataShop is built from
      // it, and a purchase without a row is left out.
      return purchase->Ts >= begin && row && IsMeant(*New<DataShop>(row));
    });
    RaiseTo(paid.Count());
    // The records go in first, then the base's subscription is set up. Without this call,
    // purchases made from now on would not be counted.
    ShopMission::Watch();
  }

  void Bought(const DataShop& shop) const override {
    if (IsMeant(shop)) Count();
  }
};

class MissionHandlerUseShopPackage : public PaidShopMission {
  bool IsMeant(const DataShop& shop) const override {
    return shop.ShopItemType() == E_ShopItemType::Limited || shop.ShopItemType() == E_ShopItemType::Package;
  }
};

class MissionHandlerUseShopPurchase : public PaidShopMission {
  bool IsMeant(const DataShop& shop) const override { return shop.PayType() == E_PayType::Purchase; }
};

/// Draws from chests that have a level of their own.
class MissionHandlerPlayGacha : public ShopMission {
  void Bought(const DataShop& shop) const override {
    // A target without chest level rows is no such chest, so it is dropped before a model is asked
    // for.
    if (ChestLevelMaster::By<&ChestLevelMaster::GroupKey>(shop.TargetId()).empty()) return;
    auto chest = New<UserChestLevelUseCase>()->GetModel(shop.TargetId());
    if (!chest || !chest->Data()->IsValid()) return;
    const int32_t shared = chest->Data()->ShareLevelKey();
    // A share key below 1 means that the chest uses its own key. With a share key of 7, target 7
    // counts and target 3 doesn't. The draws are added as one amount here, not step by step as in
    // CountDraws.
    if ((shared < 1 ? chest->Key() : shared) == shop.TargetId()) Count(shop.CustomValue());
  }
};
}  // namespace

Ref<MissionHandler> MakeSpendingMissionHandler(E_Mission mission) {
  switch (mission) {
    case E_Mission::UseGem: return New<MissionHandlerUseGem>();
    case E_Mission::UseCoin: return New<MissionHandlerUseCoin>();
    case E_Mission::UseEnergy: return New<MissionHandlerUseEnergy>();
    case E_Mission::UseItem: return New<MissionHandlerUseItem>();
    case E_Mission::UseShopEquip: return New<MissionHandlerUseShopEquip>();
    case E_Mission::UseShopSkill:
    // Pet missions run on the skill handler and so count the same skill packs.
    case E_Mission::UseShopPet: return New<MissionHandlerUseShopSkill>();
    case E_Mission::UseShopPayGacha: return New<MissionHandlerUseShopPayGacha>();
    case E_Mission::UseShopPackage: return New<MissionHandlerUseShopPackage>();
    case E_Mission::UseShopPurchase: return New<MissionHandlerUseShopPurchase>();
    case E_Mission::PlayGacha: return New<MissionHandlerPlayGacha>();
    default: return nullptr;
  }
}
