#pragma once
#include <functional>

#include "engine/core/Handle.h"

class Button;
class Node;

/// The phone's back key. It clicks the button that was registered last; hidden and destroyed ones are passed over, one
/// that isn't interactable swallows the key.
class BackKey {
public:
  /// A button registered twice needs two calls of `Unregister` to leave.
  static void Register(Handle<Button> button);
  /// Beneath all others: for a scene that opens under windows of the one before.
  static void RegisterLowest(Handle<Button> button);
  /// Of a window of the device: whatever keeps the game's own windows still, the condition too, doesn't concern it.
  static void RegisterOfDevice(Handle<Button> button);
  static void Unregister(Handle<Button> button);
  /// While the node shows, the key does nothing for those registered before it: a window that must be answered.
  static void Swallow(Handle<Node> window);

  /// What the key clicks in such a window while none of the buttons registered since is there to take it.
  static void SetLastResort(Handle<Node> window, Handle<Button> button);

  /// False where nobody was there to take it.
  static bool Press();
  /// Asked before each press; while it says no, the key does nothing.
  static void SetCondition(std::function<bool()> mayPress);
  /// What the key would reach: the topmost window that shows, or a button of it.
  static Handle<Node> Window();

private:
  friend class Interface;
  static void Reset();
};
