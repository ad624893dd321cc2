/*
 * Declares the text tables to `Tables`: the member by which each is keyed, and what belongs to its
 * columns, such as rows of another table, the names of an enum and the sets of translations.
 * Columns are named by plain strings that the compiler doesn't compare with the structs, so a
 * renamed column must be changed here too.
 */
#include "master/Tables.h"
#include "master/define/E_Localize.h"
#include "master/define/E_TipType.h"
#include "master/text/CharacterTextMaster.h"
#include "master/text/L_EquipMaster.h"
#include "master/text/L_HeroActiveSkillMaster.h"
#include "master/text/L_ShopMaster.h"
#include "master/text/LocalizeMaster.h"
#include "master/text/TipMaster.h"

void Tables::AddTexts() {
  Add<&LocalizeMaster::Key>()
      .Named({"Key"})
      .Translated({"NameEng", "NameKr", "NameJpn", "NameChn"})
      .NeedEach<E_Localize>("Key");
  Add<&L_EquipMaster::id>().Row("EquipMaster", {"id"}).Translated({"NameEng", "NameKr", "NameJpn", "NameChn"});
  Add<&L_HeroActiveSkillMaster::id>()
      .Row("HeroActiveSkillMaster", {"id"})
      .Translated({"NameEng", "NameKr", "NameJpn", "NameChn"})
      .Translated({"DescEng", "DescKr", "DescJpn", "DescChn"});
  // The lists keep the order English, Korean, Japanese, Chinese; here the Korean description is
  // plain `Desc`.
  Add<&L_ShopMaster::id>()
      .Row("ShopMaster", {"id"})
      .Translated({"Eng", "Kor", "Jpn", "Chn"})
      .Translated({"DescEng", "Desc", "DescJpn", "DescChn"});
  Add<&TipMaster::id>()
      .Member<E_TipType>({"TipType"})
      .NeedEach<E_TipType>("TipType")
      .Translated({"Eng", "Kr", "Jpn", "Chn"});
  Add<&CharacterTextMaster::id>()
      .Named({"GroupKey"})
      .Picture("CharacterImage/*_illust", {"Character"})
      .Or({"Current"})
      .Color({"Color"})
      .Translated({"Eng", "Kr", "Jpn", "Chn"});
}
