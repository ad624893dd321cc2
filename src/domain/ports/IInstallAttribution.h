#pragma once
#include <string>

#include "domain/ports/Port.h"

/// The service that tells which campaign a paying player came from. A device without one drops the reports.
class IInstallAttribution : public Port<IInstallAttribution> {
public:
  virtual void Purchase(const std::string& productId, double price, const std::string& currency) {}
};
