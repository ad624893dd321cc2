#pragma once
#include "engine/core/Subject.h"

class Sprite;

/// Loads one icon from its atlas, once, and hands it to all who ask, whenever they do.
class IconLoader : public Object {
public:
  /// One sprite, told at once to those who come late. It is null where the atlas lacks the name.
  class SpriteStream {
  public:
    Link Subscribe(const Object* owner, std::function<void(Ref<Sprite>)> handler) const;

  private:
    friend class IconLoader;
    std::optional<Ref<Sprite>> _value;
    Subject<Ref<Sprite>> _arrival;
  };

  /// Only the first call does anything. Without such an atlas no sprite ever comes.
  Task<> LoadAsync(std::string atlasName, std::string iconName);
  const SpriteStream& SpriteSubject() const { return _sprite; }

private:
  bool _isLoading = false;
  SpriteStream _sprite;
};
