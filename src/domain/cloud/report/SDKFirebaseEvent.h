/*
 * Gives the game a method to call for each thing it reports, which keeps event names and
 * parameters out of the callers. `Initialize` must come before the first event that is to arrive,
 * as it hands over the analytics object that all of them share. Shop and battle events go through
 * two private helpers, since within each group only the name is chosen here.
 */
#pragma once
#include <string>
#include <variant>

#include "engine/core/Ref.h"

// The fixed underlying type allows this declaration without the full enum; it must match the
// definition.
enum class E_Language : int32_t;
class Analytics;
class DataAscendUpgrade;
class DataCharacterHero;
class DataEquip;
class DataMission;
class DataCharacterAbility;
class DataShop;
class DataWorld;
struct PvpDifficultyMaster;

/// All that the game tells analytics. Stages are told in steps of ten, combat power in steps of 10,000.
class SDKFirebaseEvent : public Object {
public:
  /// Until then, events are dropped.
  void Initialize(Ref<Analytics> analytics) { _analytics = std::move(analytics); }

  void PurchaseError(const std::string& user, const std::string& action);
  void BuyShopItem(const Ref<DataShop>& shop) { SendShop("BuyShopItem", shop); }
  // Reports know the event by this string, which isn't the method's name.
  void BuyMileageShopItem(const Ref<DataShop>& shop) { SendShop("BuyMileageItem", shop); }
  void BuySpecialShopItem(const Ref<DataShop>& shop) { SendShop("SpecialShop", shop); }
  void Purchase(const Ref<DataShop>& shop) { SendShop("Purchase", shop); }
  void ShowAds(const std::string& type);

  void DataReset();
  void ChangeLanguage(E_Language language, E_Language from);
  void ChangeCharacter(int32_t heroId);

  // Start, clear and game over share one layout, so their reports can be compared; only the prefix
  // differs.
  void GameStart(const Ref<DataWorld>& world, const Ref<DataCharacterHero>& hero) {
    SendStage("GameStart_", world, hero);
  }
  void GameClear(const Ref<DataWorld>& world, const Ref<DataCharacterHero>& hero) {
    SendStage("GameClear_", world, hero);
  }
  void GameOver(const Ref<DataWorld>& world, const Ref<DataCharacterHero>& hero) {
    SendStage("GameOver_", world, hero);
  }
  void UpdateBestStage(int32_t stage);
  void SelectLeague(const Ref<PvpDifficultyMaster>& difficulty);
  void SelectRandomAbility(const Ref<DataCharacterAbility>& ability);

  void Ascend(int32_t stage, const Ref<DataCharacterHero>& hero, int32_t count);
  void AscendUpgrade(const Ref<DataAscendUpgrade>& upgrade);
  void EquipUpgrade(const Ref<DataEquip>& equip);
  void FusionEquip(int32_t grade, bool isMulti);
  // Takes minutes but reports hours.
  void OfflineReward(float minutes, bool isDoubled);
  void MissionClear(const Ref<DataMission>& mission);

private:
  using Parameters = std::initializer_list<std::pair<std::string_view, std::variant<std::string, int64_t>>>;
  // The list only points to values that live until the call ends, so it must not be kept for
  // later.
  void Send(std::string_view event, Parameters parameters);
  void SendShop(const char* event, const Ref<DataShop>& shop);
  void SendStage(const char* prefix, const Ref<DataWorld>& world, const Ref<DataCharacterHero>& hero);

  Ref<Analytics> _analytics;
};
