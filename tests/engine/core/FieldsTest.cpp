/*
 * Checks that the fields a record lists can be visited in order, found by name and set from text,
 * and that enum members are known by name and value. Treasure inherits Id from Base, and its own
 * FIELDS does not repeat it.
 */
#include "engine/core/Fields.h"

#include <gtest/gtest.h>

namespace {
// Old has the value 1 though it stands last, so in order of value it comes second, before Rare.
ENUM(E_Grade, Common, Rare = 5, Legend, Old = 1)

struct Base : Record {
  int32_t Id = 1;
  FIELDS(Id)
};

struct Treasure : Base {
  std::string Name = "ring";
  E_Grade Grade = E_Grade::Common;
  List<int32_t> Options;
  Map<std::string, float> Rates;
  Ref<Base> Origin;
  Handle<Base> Holder;
  Vec3 Place{0};
  Color Tint;
  FIELDS(Name, Grade, Options, Rates, Origin, Holder, Place, Tint)
  TYPE(Game.Data.Treasure)
};

struct Names : FieldVisitor {
  std::string all;
  void Visit(const char* name, void*, const FieldType&) override { all += std::string(name) + " "; }
};
}  // namespace

TEST(Fields, AreVisitedInOrderWithTheBaseClassFirst) {
  Names names;
  New<Treasure>()->VisitFields(names);
  EXPECT_EQ(names.all, "Id Name Grade Options Rates Origin Holder Place Tint ");
  EXPECT_STREQ(New<Treasure>()->FullTypeName(), "Game.Data.Treasure");
}

TEST(Fields, TakeTextsThatFitAndKeepTheirValueOtherwise) {
  auto treasure = New<Treasure>();
  auto set = [&](const char* field, const char* text) {
    FieldPlace place = FindField(*treasure, field);
    // A name without a field has to end as false here, before Type is dereferenced.
    return place.Value && SetFromText(place.Value, *place.Type, text);
  };
  EXPECT_TRUE(set("Id", "-7") && set("Grade", "Legend") && set("Place", "1 2.5 3") && set("Tint", "#FF000080"));
  EXPECT_EQ(treasure->Id, -7);
  EXPECT_EQ(treasure->Grade, E_Grade::Legend);
  EXPECT_EQ(treasure->Place, Vec3(1, 2.5f, 3));
  EXPECT_FLOAT_EQ(treasure->Tint.R, 1);
  // In turn: a leftover letter, a number beyond int32_t, the wrong case, a missing third part and
  // an unknown field.
  for (auto [field, text] :
       {std::pair{"Id", "12x"}, {"Id", "99999999999"}, {"Grade", "legend"}, {"Place", "1 2"}, {"Nothing", "1"}}) {
    EXPECT_FALSE(set(field, text)) << field << " = " << text;
  }
  EXPECT_EQ(treasure->Id, -7);
}

TEST(Enum, MembersAreFoundByExactNameAndSortedByValue) {
  EXPECT_EQ(ToText(E_Grade::Legend), "Legend");
  EXPECT_EQ(ToText(E_Grade(40)), "40");
  EXPECT_EQ(ParseEnum<E_Grade>("Rare"), E_Grade::Rare);
  EXPECT_EQ(ParseEnum<E_Grade>("rare", E_Grade::Old), E_Grade::Old);
  EXPECT_EQ(MembersOf(E_Grade()).All()[1].Name, "Old");
}
