/*
 * Packs distance fields onto pages in shelves, rows of one height that fill from left to right. A
 * caller asks `Find` first and, on null, makes the field and hands it to `Add`, which takes a
 * place from `RoomFor`, copies the texels and widens the range of rows to upload. `_usedIn` holds
 * the frame that last used each page, and only a page from an earlier frame may be emptied.
 */
#include "engine/ui/text/FieldAtlas.h"

#include <algorithm>

const FieldSprite* FieldAtlas::Find(uint64_t key) {
  auto found = _sprites.find(key);
  if (found == _sprites.end()) return nullptr;
  if (int page = found->second.Page; page >= 0) _usedIn[size_t(page)] = _frame;
  return &found->second;
}

const FieldSprite& FieldAtlas::Add(uint64_t key, const DistanceField& field) {
  static const FieldSprite nothing{};
  // Kept with page -1, so that `Find` succeeds next time and a space isn't made again and again.
  if (field.Texels.empty()) return _sprites[key] = {};
  Shelf* shelf = RoomFor(field.Width, field.Height);
  if (!shelf) return nothing;  // not kept: there may be room in the next frame

  FieldSprite& sprite = _sprites[key];
  Page& page = _pages[size_t(shelf->Page)];
  for (int row = 0; row < field.Height; ++row) {
    std::copy_n(&field.Texels[size_t(row * field.Width)], field.Width,
                &page.Texels[size_t((shelf->Y + row) * PageSize + shelf->X)]);
  }
  // Equal ends mean that nothing waits for upload. The range then starts at this shelf, or it
  // would also span the rows between here and its old place.
  if (page.ChangedFrom == page.ChangedTo) page.ChangedFrom = shelf->Y, page.ChangedTo = shelf->Y;
  page.ChangedFrom = std::min(page.ChangedFrom, shelf->Y);
  page.ChangedTo = std::max(page.ChangedTo, shelf->Y + field.Height);

  // Half a texel less on each side: the border texels are as far outside as the field reaches.
  Vec2 corner(shelf->X, shelf->Y), size(field.Width, field.Height);
  sprite.Area = {field.Min + 0.5f, size - 1.0f};
  sprite.Uv0 = (corner + 0.5f) / float(PageSize);
  sprite.Uv1 = (corner + size - 0.5f) / float(PageSize);
  sprite.Page = shelf->Page;
  _usedIn[size_t(shelf->Page)] = _frame;
  shelf->X += field.Width;
  return sprite;
}

FieldAtlas::Shelf* FieldAtlas::RoomFor(int width, int height) {
  if (width > PageSize || height > PageSize) return nullptr;
  // 41 rows take a shelf of 48.
  int tall = (height + 7) / 8 * 8;  // few heights, so that shelves fill up
  for (auto& shelf : _shelves) {
    if (shelf.Height == tall && shelf.X + width <= PageSize) return &shelf;
  }

  std::vector<int> top(_pages.size());
  for (auto& shelf : _shelves) top[size_t(shelf.Page)] = std::max(top[size_t(shelf.Page)], shelf.Y + shelf.Height);
  int page = 0;
  while (page < int(top.size()) && top[size_t(page)] + tall > PageSize) ++page;
  if (page == int(top.size())) {
    if (page < MostPages) {
      _pages.push_back({std::vector<uint8_t>(size_t(PageSize * PageSize))});
      _usedIn.push_back(0);
    } else {
      // If even the page used longest ago belongs to this frame, all do, and none may be emptied.
      page = int(std::ranges::min_element(_usedIn) - _usedIn.begin());
      if (_usedIn[size_t(page)] == _frame) return nullptr;
      Empty(page);
    }
    // The chosen page is new or just emptied, so its first shelf starts at row 0.
    top.assign(_pages.size(), 0);
  }
  return &_shelves.emplace_back(page, top[size_t(page)], tall, 0);
}

void FieldAtlas::Empty(int page) {
  ++_age;
  std::erase_if(_sprites, [&](auto& entry) { return entry.second.Page == page; });
  std::erase_if(_shelves, [&](auto& shelf) { return shelf.Page == page; });
}

uint32_t FieldAtlas::UsedPages() const {
  uint32_t pages = 0;
  // Pages 0 and 2 give 5.
  for (size_t i = 0; i < _usedIn.size(); ++i) pages |= uint32_t(_usedIn[i] == _frame) << i;
  return pages;
}

void FieldAtlas::UsePages(uint32_t pages) {
  for (size_t i = 0; i < _usedIn.size(); ++i) {
    if (pages >> i & 1) _usedIn[i] = _frame;
  }
}
