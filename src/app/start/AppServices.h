#pragma once
#include "base/BaseServices.h"
#include "engine/ui/widgets/Image.h"

/// Gives the framework what needs the player or the widget kit.
class AppServices : public BaseServices {
public:
  void ShowItemIcon(Handle<Image> image, int32_t itemId) const override;
  void MarkPrice(class Text& price, int32_t itemId, int64_t count) const override;
  bool IsShowTopRankers() const override;
  int32_t BestStageCount() const override;
  void ShowTopRankers(Handle<Node> panel) const override;
};
