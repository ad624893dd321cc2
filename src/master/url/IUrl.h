#pragma once
#include <string>

#include "engine/core/Object.h"

/// Where the game loads its content from and where its server answers. All end with "/".
struct IUrl : Object {
  virtual std::string ContentBundle() const = 0;
  virtual std::string Master() const = 0;
  virtual std::string Api() const { return ""; }  ///< Empty until a server is chosen.
};
