#pragma once
#include <functional>
#include <string>

#include "engine/core/List.h"
#include "engine/core/Map.h"

enum class E_EquipSlot : int32_t;
enum class E_EquipType : int32_t;
class UserAscendUpgradeUseCase;
class UserEquipModel;
class UserEquipRepository;
struct EquipMaster;
struct UserEquipEntity;

/// Reads and changes the player's equipment. Pieces that the tables no longer have are passed over and stay in the
/// save.
class UserEquipUseCase : public Object {
public:
  UserEquipUseCase();

  /// The levels that ascension adds to the cap of every piece.
  int32_t GetAscendAddMaxLevel() const;

  // New models, in the order of the store. Records that lacked the rubies spent are stored with them.
  List<Ref<UserEquipModel>> GetAll();
  List<Ref<UserEquipModel>> GetAll(E_EquipType type);
  /// With the over grade counted in.
  List<Ref<UserEquipModel>> GetAllByGrade(int32_t grade);
  /// Null where there is no such piece.
  Ref<UserEquipModel> GetModel(uint32_t uid) const;
  /// The best piece for a slot that has none: by over grade, over level, lock, and then the newest.
  Ref<UserEquipModel> GetTempModelByEquipSlot(E_EquipSlot slot) const;
  /// Of the owned pieces of this id's type, as it was when this use case was first asked.
  int32_t GetHighestLevel(int32_t equipId);

  uint32_t Add(Ref<UserEquipEntity> entity);
  void Set(Ref<UserEquipEntity> entity);
  void Update(const Ref<UserEquipModel>& model);
  /// Takes its "new" mark away too.
  void Remove(const Ref<UserEquipModel>& model);
  void Remove(uint32_t uid);

  /// Pieces of the highest grades take no room.
  static int32_t GetEquipInventoryCount();
  /// False where there are too many; with `showText` the player is told.
  static bool CheckInventoryCount(bool showText);

private:
  List<Ref<UserEquipModel>> GetWhere(const std::function<bool(const UserEquipEntity&, const EquipMaster&)>& isWanted);

  Ref<UserEquipRepository> _repository;
  Ref<UserAscendUpgradeUseCase> _ascendUpgradeUseCase;
  Map<std::string, int32_t> _dicHightLevel;
};
