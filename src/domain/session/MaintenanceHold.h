#pragma once

/// While one lives, a maintenance doesn't send the player to the title: a purchase must not be cut in half.
class [[nodiscard]] MaintenanceHold {
public:
  MaintenanceHold() { ++_count; }
  MaintenanceHold(const MaintenanceHold&) = delete;
  ~MaintenanceHold() { --_count; }

  static bool IgnoreMaintenance() { return _count > 0; }

private:
  static inline int _count = 0;
};
