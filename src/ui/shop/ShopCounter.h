#pragma once
#include "engine/core/List.h"
#include "engine/core/Task.h"
#include "engine/scene/Node.h"
#include "ui/shop/ShopProcess.h"

class Image;
class Text;

/// What all windows of the shop do around a purchase.
struct ShopCounter {
  /// Notes the player's last action, followed by the row's id.
  static void NoteAction(const std::string& action, const DataShop& row);
  /// All together where the row says so, else one after the other. Without a parent they lie below the windows.
  static Task<> ShowGoodsAsync(Handle<Node> parent, Ref<DataShop> row, List<Ref<DataRewardItem>> goods,
                               bool showTreasureAni);
  /// What a touch on the row costs now. One that takes tickets is green while there are any, and says "Buy" from then
  /// on.
  static ShopProcessBase::Price ShowPrice(Text& text, const Handle<Image>& ground, const Ref<DataShop>& row);
  /// Turns a price red where the player lacks it. Money and adverts are never lacking.
  static void MarkShortage(Text& price, const DataShop& row);
};
