/*
 * Fills a list with 10000 works made from a small table of kinds. The works are complete before
 * Initialize and SetList hand them to the list.
 */
#include "sample/window/SmithList.h"

namespace {
constexpr int32_t count = 10000;

struct Kind {
  const char *icon, *name, *smith;
  uint32_t grade;
};
constexpr Kind kinds[] = {{"broadsword", "Broadsword", "Mirabel of the Hollow", 0x69B84E},
                          {"crossed-swords", "Twin blades", "오렌, 폭풍의 대장장이", 0x3E8FDE},
                          {"battle-gear", "Full armour", "鍛冶屋のシル", 0x9A5CDB},
                          {"bow-arrow", "Long bow", "Tobb digs, mostly", 0xB9B2A6},
                          {"wizard-staff", "Storm staff", "南海的娜乌塔", 0xF2A11E},
                          {"bull-horns", "Horned helm", "Brakka charges first", 0xDE4638},
                          {"sea-dragon", "Dragon's heart", "From the deep", 0x1B7F7B}};
}  // namespace

void SmithList::ShowAll() {
  List<Ref<SmithWork>> works;
  for (int32_t i = 0; i < count; ++i) {
    // The kinds repeat in turn: i = 9 gives 9 % 7 = 2, so the tenth work is a "Full armour".
    const Kind& kind = kinds[size_t(i) % std::size(kinds)];
    auto work = New<SmithWork>();
    // These are pointers to literals, which outlive the works, so no text is copied.
    work->Icon = kind.icon, work->Name = kind.name, work->Smith = kind.smith;
    work->Grade = kind.grade, work->Number = i + 1;
    works.Add(work);
  }
  Initialize();
  SetList(works);
}
