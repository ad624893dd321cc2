/*
 * Works out the chance of each thing in a treasure group and shows the list in a popup. The odds
 * come from the master tables through OddsOf, or ready-made from the caller. Both paths meet in
 * Initialize, which registers the close button, sorts and fills the list, and then in WaitAsync,
 * which shows the window, waits for input and hides it.
 */
#include "ui/reward/odds/TreasureProbDetailPopup.h"

#include <algorithm>

#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/skill/DataMainSkill.h"
#include "engine/core/Format.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/companion/PetMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/item/EquipMaster.h"
#include "master/item/TreasureGroupMaster.h"
#include "master/item/TreasureProbTableMaster.h"
#include "master/text/L_EquipMaster.h"
#include "master/text/Localize.h"

namespace {
// Name and grade arrive filled with fallbacks, so a missing master row leaves those standing.
// Equipment alone replaces the grade; other things keep the guide grade of their table.
void NameDrawnThing(ProbInfoPopupListData& line, const TreasureProbTableMaster& entry) {
  switch (const E_ItemType type = ConstExtension::ConvertItemType(entry.RewardType)) {
    case E_ItemType::Equip:
      if (Ref<L_EquipMaster> text = L_EquipMaster::Get(entry.TargetId)) line.Name = Localize::GetName(text);
      if (Ref<EquipMaster> equip = EquipMaster::Get(entry.TargetId)) line.Grade = equip->Grade;
      break;
    case E_ItemType::Item: line.Name = New<DataItem>(entry.TargetId, 0)->Name(); break;
    case E_ItemType::Skill: line.Name = New<DataMainSkill>(entry.TargetId, 0, 0)->Name(); break;
    case E_ItemType::Pet:
      if (Ref<PetMaster> pet = PetMaster::Get(entry.TargetId)) line.Name = New<DataCharacterPet>(pet, 1)->Name();
      break;
    default:
      if (int32_t currency = ConstExtension::ConvertItemId(type); currency > 0)
        line.Name = New<DataItem>(currency, 0)->Name();
  }
}
}  // namespace

void ProbInfoPopupListViewItem::UpdateData(const ProbInfoPopupListData& data) {
  // A lambda, so that the colour is looked up only for a grade above 0.
  const auto color = [&] {
    return GlobalConfigMaster::GetString(Format("EquipGradeColor_{0}", data.Grade), "#ffffffff");
  };
  _grade->SetText(data.Grade > 0
                      ? Format("<color={0}>{1}</color>", color(), Localize::Get(Format("EquipGrade_{0}", data.Grade)))
                      : "");
  _name->SetText(data.Grade > 0 ? Format("<color={0}>[{1}]</color>", color(), data.Name) : data.Name);
  _prob->SetText(Format(Localize::Get(E_Localize::GachaProbFormat, "{0:N4}%"), data.Prob * 100));
}

Task<> ProbInfoPopupListView::InitializeAsync(List<Entity> entities) {
  Initialize();
  SetList(entities);
  co_return;
}

List<ProbInfoPopupListData> TreasureProbDetailPopup::OddsOf(int32_t treasureGroupId) {
  const auto tables = TreasureGroupMaster::By<&TreasureGroupMaster::GroupKey>(treasureGroupId);
  int32_t weights = 0;
  for (auto& table : tables) weights += table->Weight;

  List<ProbInfoPopupListData> lines;
  for (auto& table : tables) {
    const auto entries = TreasureProbTableMaster::By<&TreasureProbTableMaster::GroupKey>(table->TreasureProbKey);
    float sum = 0;
    for (auto& entry : entries) sum += float(entry->Prob);
    for (auto& entry : entries) {
      // Skipping zeros also keeps a table whose entries are all 0 away from the division by a sum
      // of 0.
      if (entry->Prob == 0) continue;
      // The chance of the table times the chance within it: with table weights 30 and 70, an entry
      // of 1 in a sum of 4 in the first table gets 0.3 * 0.25 = 0.075, or 7.5 percent.
      ProbInfoPopupListData line{table->GuideGrade, Format("UnknownItem{0}", entry->TargetId),
                                 float(table->Weight) / float(weights) * (float(entry->Prob) / sum)};
      NameDrawnThing(line, *entry);
      lines.Add(line);
    }
  }
  return lines;
}

Task<> TreasureProbDetailPopup::ShowAsync(std::string title, int32_t treasureGroupId) {
  Initialize(title, OddsOf(treasureGroupId));
  return WaitAsync();
}

Task<> TreasureProbDetailPopup::ShowAsync(std::string title, List<ProbInfoPopupListData> data) {
  SetOutsideToucheClose(false);
  Initialize(title, data);
  return WaitAsync();
}

void TreasureProbDetailPopup::Initialize(const std::string&, const List<ProbInfoPopupListData>& data) {
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_btn_close, "se_close").First(), -1);
  auto lines = data.Items();
  // Within a grade the minus sign puts the larger chance first: (2, 0.1), (1, 0.05), (1, 0.2)
  // becomes (1, 0.2), (1, 0.05), (2, 0.1). Ties keep the order they came in.
  std::ranges::stable_sort(lines, {}, [](auto& line) { return std::pair(line.Grade, -line.Prob); });
  _probView->InitializeAsync(List<ProbInfoPopupListData>(lines)).Forget();
}

Task<> TreasureProbDetailPopup::WaitAsync() {
  // Named with its base, since the overloads of this class hide the inherited ShowAsync.
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  co_await HideAsync();
}
