#pragma once
#include "engine/core/Ref.h"

class UserCharacterModel;
struct UserTeamEntity;

/// A main and a sub hero under a team's number.
class UserTeamModel : public Object {
public:
  UserTeamModel(int32_t index, Ref<UserCharacterModel> main, Ref<UserCharacterModel> sub)
      : _index(index), _main(std::move(main)), _sub(std::move(sub)) {}

  int32_t Index() const { return _index; }
  const Ref<UserCharacterModel>& Main() const { return _main; }
  const Ref<UserCharacterModel>& Sub() const { return _sub; }
  void Update(Ref<UserCharacterModel> main, Ref<UserCharacterModel> sub);

  /// An empty place has uid 0.
  Ref<UserTeamEntity> ToEntity() const;

private:
  int32_t _index;
  Ref<UserCharacterModel> _main, _sub;
};
