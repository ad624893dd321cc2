#pragma once
#include <string>
#include <string_view>

#include "engine/core/Map.h"

/// Many content files in one, as downloads bring them: a MessagePack map from path to size, and behind it the files in
/// the same order. While it is open, `Content` finds its files behind those that the app was delivered with.
class ContentBundle : public Object {
public:
  using Files = Map<std::string, std::string>;

  /// Null, with a report, where the file is missing or damaged. Files whose path would leave the content folder are
  /// reported and left out.
  static Ref<ContentBundle> Open(const std::string& path);
  ~ContentBundle() override { Close(); }

  /// What was loaded from it stays alive.
  void Close();

  /// In the order in which they were packed. The contents last as long as the bundle.
  const Map<std::string, std::string_view>& GetFiles() const { return _files; }

  /// The content of a bundle's file.
  static std::string Pack(const Files& files);
  /// Whether bytes are a whole bundle.
  static bool IsIntact(std::string_view bytes);

private:
  template <class T, class... A>
  friend Ref<T> New(A&&...);
  explicit ContentBundle(std::string bytes);

  using Sizes = Map<std::string, uint32_t>;
  static size_t ReadSizes(std::string_view bytes, Sizes& sizes);

  std::string _bytes;
  Map<std::string, std::string_view> _files;
};
