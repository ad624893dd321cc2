#pragma once
#include <cstdint>
#include <span>
#include <unordered_map>
#include <vector>

#include "engine/core/Vector.h"
#include "engine/ui/text/DistanceField.h"

/// Where a shape lies in the atlas.
struct FieldSprite {
  Rect Area;      ///< The quad to draw, in texels of the outline's space; it includes the room for outlines.
  Vec2 Uv0, Uv1;  ///< Lower left and upper right, 0 to 1.
  int Page = -1;  ///< -1: nothing to draw (a space, or no room).
};

/// All distance fields of glyphs and icons, packed into square pages of one byte a texel, so that a whole screen of
/// text and icons draws from one texture. It knows no graphics card: the painter uploads what changed. When the last
/// page is full, the page that was used longest ago is emptied and its shapes are made anew when they are next drawn.
class FieldAtlas {
public:
  static constexpr int PageSize = 2048, MostPages = 4;

  struct Page {
    std::vector<uint8_t> Texels;
    int ChangedFrom = 0, ChangedTo = 0;  ///< Rows that the painter has yet to upload.
  };

  /// The shape with this key, or none when it must be made and added. Marks it as used in this frame.
  const FieldSprite* Find(uint64_t key);
  const FieldSprite& Add(uint64_t key, const DistanceField& field);
  /// Pages used since the last call are never emptied, since quads that wait to be drawn point into them.
  void NextFrame() { ++_frame; }

  std::span<Page> Pages() { return _pages; }

  /// The pages that this frame has used so far, a bit each, and the same for what is drawn again as it was.
  uint32_t UsedPages() const;
  void UsePages(uint32_t pages);
  /// Differs from before when a page has been emptied: what was drawn from it must be made anew.
  int Age() const { return _age; }

private:
  struct Shelf {
    int Page, Y, Height, X;
  };
  Shelf* RoomFor(int width, int height);
  void Empty(int page);

  std::unordered_map<uint64_t, FieldSprite> _sprites;
  std::vector<Page> _pages;
  std::vector<Shelf> _shelves;
  std::vector<int> _usedIn;  // the frame, a page
  int _frame = 1, _age = 0;
};
