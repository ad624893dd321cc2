/*
 * Holds three addresses, each empty until its setter is called. They are kept as given, so the
 * caller must bring the closing "/" that `IUrl` asks for.
 */
#pragma once
#include <utility>

#include "master/url/IUrl.h"

/// The addresses that the chosen server tells.
class UrlByServer : public IUrl {
public:
  std::string ContentBundle() const override { return _contentbundle; }
  std::string Master() const override { return _master; }
  std::string Api() const override { return _api; }

  void SetContentBundleUrl(std::string url) { _contentbundle = std::move(url); }
  void SetMasterUrl(std::string url) { _master = std::move(url); }
  void SetApiUrl(std::string url) { _api = std::move(url); }

private:
  std::string _contentbundle, _master, _api;
};
