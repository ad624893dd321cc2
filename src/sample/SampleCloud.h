#pragma once
#include <memory>
#include <string>

#include "engine/core/Task.h"

class Services;
struct Platform;

/// The far side of the sample world: tables come from there, and what the player owns is copied to it.
class SampleCloud : public Object {
public:
  /// Without an address it starts a server in this process, with its data beside the player's saves.
  explicit SampleCloud(std::string address);
  ~SampleCloud() override;

  /// Of the tables that the content build made; ends with "/".
  std::string TablesUrl() const { return _address + "/files/Master/"; }

  /// Enters as the guest that this device was before, or a new one; from then on each save is copied. Without an answer
  /// the game goes on alone.
  Task<> EnterAsync();

private:
  Task<> CopyAsync(std::string json);

  std::unique_ptr<Services> _services;
  std::string _address;
  std::unique_ptr<Platform> _platform;
};
