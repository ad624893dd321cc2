#pragma once
#include "master/url/IUrl.h"

/// The hosts of this deployment. The game leaves them empty: the title screen asks which server to use.
struct UrlHosts {
  static inline std::string FileStore;   ///< With scheme: "https://files.example/bucket/".
  static inline std::string QaDelivery;  ///< "delivery.example/"
};

/// What counts until the title screen has asked which server to use.
struct Url_Live : IUrl {
  std::string ContentBundle() const override { return UrlHosts::FileStore + "brisolt/assetbundle/live/android/"; }
  std::string Master() const override { return UrlHosts::FileStore + "brisolt/master/"; }
};

struct Url_Dev : IUrl {
  std::string ContentBundle() const override { return UrlHosts::FileStore + "brisolt/assetbundle/dev/android/"; }
  std::string Master() const override { return UrlHosts::FileStore + "brisolt/master/"; }
};

/// Serves tables only.
struct Url_QA : IUrl {
  std::string ContentBundle() const override { return "asdf"; }
  std::string Master() const override { return UrlHosts::QaDelivery + "master/qa/"; }
};
