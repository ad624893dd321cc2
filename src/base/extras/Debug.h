#pragma once
#include "engine/core/Color.h"
#include "engine/core/Errors.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Vector.h"

/// `DEBUG_ONLY(Log(Describe(hero)))` calls `Debug` in builds with ENABLE_LOG; in others not even its arguments are
/// worked out.
#ifdef ENABLE_LOG
#define DEBUG_ONLY(call) Debug::call
#else
#define DEBUG_ONLY(call) void(sizeof((Debug::call, 0)))
#endif

/// Lines for developers.
struct Debug {
#ifdef NDEBUG
  static constexpr bool isDebugBuild = false;
#else
  static constexpr bool isDebugBuild = true;
#endif

  static void Log(std::string_view message) { LogInfo(message); }
  static void LogWarning(std::string_view message) { ::LogWarning(message); }
  static void LogError(std::string_view message) { ::LogError(message); }
  static void LogFormat(std::string_view format, const auto&... values) { Log(Format(format, values...)); }
  static void LogWarningFormat(std::string_view format, const auto&... values) {
    LogWarning(Format(format, values...));
  }
  static void LogErrorFormat(std::string_view format, const auto&... values) { LogError(Format(format, values...)); }
  static void LogException(const std::exception_ptr& error) { ReportError(error); }
  /// Into the log: the engine has no layer for lines over the field.
  static void DrawRay(Vec3 start, Vec3 direction, Color color) {
    LogFormat("ray {0} from {1} {2} {3} along {4} {5} {6}", color.ToText(), start.x, start.y, start.z, direction.x,
              direction.y, direction.z);
  }
  static void Assert(bool) {}
};
