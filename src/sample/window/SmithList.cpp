#include "sample/window/SmithList.h"

#include "engine/core/Format.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"

namespace {
struct Work {
  const char *icon, *name, *smith;
  unsigned grade;
};
constexpr Work works[] = {{"broadsword", "Broadsword", "Mirabel of the Hollow", 0x69B84E},
                          {"crossed-swords", "Twin blades", "오렌, 폭풍의 대장장이", 0x3E8FDE},
                          {"battle-gear", "Full armour", "鍛冶屋のシル", 0x9A5CDB},
                          {"bow-arrow", "Long bow", "Tobb digs, mostly", 0xB9B2A6},
                          {"wizard-staff", "Storm staff", "南海的娜乌塔", 0xF2A11E},
                          {"bull-horns", "Horned helm", "Brakka charges first", 0xDE4638},
                          {"sea-dragon", "Dragon's heart", "From the deep", 0x1B7F7B}};
}  // namespace

void SmithList::Awake() {
  _liked.resize(size_t(_count));
  _list = GetNode().GetAbove<RecyclingList>();
  _list->SetCells([this](int32_t index, Node& row) { Show(index, row); },
                  [this](int32_t, Node& row) {
                    row.Find("like")->Get<Button>()->OnClick().Subscribe(this, [this, &row] { Like(row); });
                  });
  _list->Fill(_count);
}

void SmithList::Show(int32_t index, Node& row) const {
  const Work& work = works[size_t(index) % std::size(works)];
  row.Find("cell")->Get<Image>()->SetColor(Color::Hex(work.grade));
  row.Find("icon")->Get<Image>()->SetIcon(work.icon);
  row.Find("level")->Get<Text>()->SetText(Format("{0:N0}", index + 1));
  row.Find("name")->Get<Text>()->SetText(work.name);
  row.Find("note")->Get<Text>()->SetText(work.smith);
  row.Find("like")->Get<Image>()->SetColor(Color::Hex(_liked[size_t(index)] ? 0xE2543F : 0xA9A0A8));
}

void SmithList::Like(const Node& row) {
  const int32_t index = _list->IndexOf(row);
  if (index < 0) return;
  _liked[size_t(index)] = !_liked[size_t(index)];
  _list->Refresh();
}
