#pragma once
#include "engine/core/List.h"
#include "platform/database/DatabaseReference.h"

class SDKFirebaseDatabase;
struct DataPlayerPVPDTO;
struct DataPvpBattle;
struct DataPvpBattleDTO;

/// The league's teams in the cloud: publishes the player's, and picks opponents out of those that the server has drawn.
class DB_PvpUserUseCase : public Object {
public:
  static constexpr const char* Collection = "pvp_user";

  DB_PvpUserUseCase();
  static int32_t OpponentsOfADraw();

  Task<> SetPvpUserDataAsync(std::string appuid, Ref<DataPlayerPVPDTO> dto);
  /// The nearest stronger and weaker teams; the same again until week or count change, then others, as long as there
  /// are any. Null where there is no draw.
  Task<Ref<DataPvpBattle>> GetPvpBattle(int32_t year, int32_t week, int32_t count, int64_t battleRate);

private:
  Task<Ref<DataPvpBattleDTO>> ReadGroupAsync(int32_t year, int32_t week, int32_t count);
  Task<Ref<DataPvpBattleDTO>> ReadLastGroupAsync(int32_t year, int32_t week);

  Ref<SDKFirebaseDatabase> _db;
  DatabaseReference _root;
};
