#pragma once
#include "domain/data/room/StageRoomRecords.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"

enum class E_Team : int32_t;
class Collider;
class GoCharacterBase;

/// Something of a stage that acts on those who come near: a force field, pad, box, trap, tower or moving block.
class GoGimmickBase : public Component {
public:
  const Ref<GimmickStateRawData> StateRawData = New<GimmickStateRawData>();

  virtual Ref<GimmickStateRawData> GetRawData() const { return StateRawData; }
  virtual void Initialize(Int3 pos) { StateRawData->Position = pos; }

  /// A copy of one of the battle's templates, on the spot of its parent. Throws where there is no such.
  static Task<Handle<Node>> MakeAsync(std::string path, Handle<Node> parent);

protected:
  /// The active character that the collider belongs to, if any.
  static Handle<GoCharacterBase> CharacterOf(const Collider& collider);
  /// Also one who has left by falling or by being hidden, and would come back with what the gimmick did to it.
  static Handle<GoCharacterBase> LeaverOf(const Collider& collider);
  /// The side that the collider's tag names; none for pets, supporters and things.
  static std::optional<E_Team> TeamOf(const Collider& collider);
};
