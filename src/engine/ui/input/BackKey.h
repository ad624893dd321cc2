#pragma once
#include "engine/core/Handle.h"

class Button;
class Node;

/// The phone's back key. It clicks the button that was registered last; hidden and destroyed ones are passed over.
class BackKey {
public:
  /// Again for a registered one: it becomes the last.
  static void Register(Handle<Button> button);
  static void Unregister(Handle<Button> button);
  /// While the node shows, the key does nothing for those registered before it: a window that must be answered.
  static void Swallow(Handle<Node> window);

  /// False where nobody was there to take it.
  static bool Press();

private:
  friend class Interface;
  static void Reset();
};
