#pragma once
#include <span>

#include "engine/data/DataError.h"
#include "framework/master/MasterBase.h"

/// The values of a column, "EquipSkillMaster.SkillId", in all rows of its table or in those in which a field has a
/// value.
struct ColumnOfRows {
  std::string Column, Field = {}, Value = {};
  bool IsInverse = false;  ///< Those in which it has another.
};

/// The rows for which a rule counts: those in which a field has one of some values, or none of them.
struct RowFilter {
  std::string Field;  ///< Empty where all rows count.
  std::vector<std::string> Values;
  bool IsInverse = false;
  bool IsRest = false;                 ///< All rows of which no other rule for the same field speaks.
  std::string NamedField = {};         ///< Not empty: no row that `Way` leads to by this field.
  std::vector<ColumnOfRows> Way = {};  ///< Each column counts in the rows that the one before names.
  std::vector<RowFilter> Also = {};    ///< All of these must let the row pass as well.
};

/// Something that must exist because a field's value names it. An empty text names nothing, nor does a number below 1
/// where rows are meant.
struct MasterReference {
  enum class Kind {
    Row,     ///< "HeroMaster": a row by its key. "DropMaster.GroupKey": any row with this value there.
    Member,  ///< A member of `Members`, by name or, in a number field, by number.
    Text,    ///< A key of `LocalizeMaster`.
    OptionalText,
    Prefab,  ///< "Monster/*"
    Scene,
    Sprite,   ///< "ItemIcon/*": a sprite of an atlas.
    Picture,  ///< "CharacterImage/*_illust": a sprite with a file of its own.
    Sound,    ///< "Bgm/*"
    Tree,     ///< A behaviour tree.
    Animator,
    // Nothing by name: the value itself must be …
    Word,  ///< one of `Words`,
    Color,
    Date,
    Moment,  ///< in Unix milliseconds,
    MomentInSeconds,
    Span,    ///< of seconds,
    AtMost,  ///< within what `Limit` leads to,
    Number,
    Filled,   ///< anything but empty,
    Free,     ///< anything: a word of its own,
    Unread,   ///< empty or 0, since nothing reads it,
    Falling,  ///< the least of a range, and may lie above the most.
  };
  Kind What;
  std::string Field;
  std::string Target;  ///< The name, in which `*` stands for the field's value.
  const EnumMembers* Members = nullptr;
  RowFilter Where;

  std::vector<std::string> Words = {};  ///< Values that are right as they stand.
  /// Beginnings that may stand before the name of a row of `Target`, in a field of members.
  std::vector<std::string> Prefixes = {};
  std::string OtherTarget = {};           ///< Not empty: where the row may stand instead.
  bool IsNeeded = false;                  ///< Naming nothing is wrong, too.
  bool IsHeld = false;                    ///< The row is an item of the inventory, and no currency.
  std::vector<std::string> Endings = {};  ///< Not empty: names a row with "_" and each of these behind the value.
  bool IsList = false;                    ///< Several names, with "/" between them.
  int32_t Block = 0, BlockFirst = 0;      ///< Not 0: the last multiple of it, and this, serves as well.
  /// Not empty: what the row has there is what this row has in `PairField`, or `PairValue`.
  std::string PairTarget = {}, PairField = {}, PairValue = {};
  std::vector<ColumnOfRows> Limit = {};  ///< As `RowFilter::Way`.
  int32_t LimitEach = 0;                 ///< Not 0: what each of those values stands for.
  bool IsOnward = false;                 ///< What it names comes by itself after the row: such a chain has to end.
  /// Not empty: the member is a kind, and these sources carry the kinds out ("battle/skill/" for all in a folder).
  std::vector<std::string> Sources = {};
};

/// One table, for whoever handles all of them without knowing their classes. Rows are filled by the names of their
/// fields (`FindField`, `SetFromText`).
class MasterTable {
public:
  using Rows = std::vector<Ref<Record>>;
  using Fields = std::initializer_list<const char*>;

  /// One value that readers take as text or as number: a number that isn't given follows the text.
  struct ValueForms {
    std::string Text;
    std::vector<std::string> Numbers;
  };
  /// Rows that code asks for: each value must occur in the field.
  struct RowNeeds {
    std::string Field;
    std::vector<std::string> Values;
    bool IsByEnum = false;  ///< Members of an enumeration: those that code mentions.
  };
  /// Among rows with equal `Groups` the numbers in `Field` follow each other without a gap, from `First` on.
  struct RowSeries {
    std::vector<std::string> Groups;
    std::string Field;
    int32_t First = 1;
    int32_t Block = 0;   ///< Not 0: each multiple of it begins a series of its own, and is its first number.
    std::string Count;   ///< The field that tells how many there are, 0 for any number; empty where none does.
    std::string Last;    ///< The field up to which a row serves; empty where each serves one number.
    std::string Rising;  ///< A field that has to grow from each row to the next, from above 0; empty for none.
    RowFilter Where;
  };

  /// Rows that are one thing by what they have in `Key`, and so must agree in `Fields`.
  struct OneThing {
    std::string Key;
    std::vector<std::string> Fields;
    int32_t Block;  ///< Numbers between two multiples of it are one.
    RowFilter Where;
  };

  /// The shop's row that `Shop` names has to bring what `Id` names.
  struct ShopOffer {
    std::string Shop, ItemType, Id;
  };

  /// Rows that are there for others, which name them by one of these fields.
  struct NamedRows {
    std::vector<std::string> Fields;
    std::vector<std::string> ByCode;  ///< Values of those fields that are right although no row names them.
    RowFilter Where;
  };

  std::string Name;      ///< The record class, after which the game finds the file.
  std::string KeyField;  ///< The field that holds a row's key.
  std::vector<std::string> FieldNames;
  std::vector<MasterReference> References;
  std::vector<std::vector<std::string>> Languages;  ///< Fields with one text in all languages.
  std::vector<ValueForms> Forms;
  std::vector<RowNeeds> Needs;
  std::vector<std::string> KeptFields;
  std::vector<std::string> UndividedFields;
  std::vector<RowSeries> Series;
  std::vector<OneThing> Things;
  std::vector<ShopOffer> Offers;
  NamedRows Names;

  Ref<Record> (*NewRow)();
  /// The table's file. Throws `DataError` where two rows have one key.
  std::string (*Write)(const Rows& rows);
  Rows (*Read)(std::string_view bytes);

  template <auto Key>
  static MasterTable Of() {
    return Make(Key);
  }

  // What the fields of the table refer to, told next to the records. "Monster#" means Monster1, Monster2 … A target in
  // which no `*` stands is the whole name. Each throws where the table has no such field.
  MasterTable& Row(const char* target, Fields fields) { return Add(MasterReference::Kind::Row, target, fields); }
  /// An item that players hold in their inventory. Currencies are counted elsewhere.
  MasterTable& HeldItem(Fields fields);
  MasterTable& Text(const char* target, Fields fields) { return Add(MasterReference::Kind::Text, target, fields); }
  MasterTable& OptionalText(const char* target, Fields fields) {
    return Add(MasterReference::Kind::OptionalText, target, fields);
  }
  MasterTable& Prefab(const char* target, Fields fields) { return Add(MasterReference::Kind::Prefab, target, fields); }
  MasterTable& Sprite(const char* target, Fields fields) { return Add(MasterReference::Kind::Sprite, target, fields); }
  MasterTable& Sound(const char* target, Fields fields) { return Add(MasterReference::Kind::Sound, target, fields); }
  MasterTable& Picture(const char* target, Fields fields) {
    return Add(MasterReference::Kind::Picture, target, fields);
  }
  MasterTable& Scene(Fields fields) { return Add(MasterReference::Kind::Scene, "*", fields); }
  MasterTable& Tree(Fields fields) { return Add(MasterReference::Kind::Tree, "*", fields); }
  MasterTable& Animator(Fields fields) { return Add(MasterReference::Kind::Animator, "*", fields); }
  MasterTable& Color(Fields fields) { return Add(MasterReference::Kind::Color, "*", fields); }
  MasterTable& Date(Fields fields) { return Add(MasterReference::Kind::Date, "*", fields); }
  /// Unix milliseconds. Seconds would lie in 1970.
  MasterTable& Moment(Fields fields) { return Add(MasterReference::Kind::Moment, "*", fields); }
  /// Unix seconds. Milliseconds would lie thousands of years ahead.
  MasterTable& MomentInSeconds(Fields fields) { return Add(MasterReference::Kind::MomentInSeconds, "*", fields); }
  /// Seconds. In milliseconds, a day would be years.
  MasterTable& Span(Fields fields) { return Add(MasterReference::Kind::Span, "*", fields); }
  /// Numbers that can be reached: up to the largest that the last of these columns has, or up to `each` times as many
  /// as there are. Of its table only the rows count that the column before names.
  MasterTable& AtMost(std::vector<ColumnOfRows> way, Fields fields, int32_t each = 0);
  MasterTable& Number(Fields fields) { return Add(MasterReference::Kind::Number, "*", fields); }
  MasterTable& Filled(Fields fields) { return Add(MasterReference::Kind::Filled, "*", fields).Needed(); }
  /// Words of the rows' own: those with the same one belong together.
  MasterTable& Free(Fields fields) { return Add(MasterReference::Kind::Free, "*", fields); }
  /// What nothing reads in these rows, though in others.
  MasterTable& Unread(Fields fields) { return Add(MasterReference::Kind::Unread, "*", fields); }
  /// What counts only where another field says something.
  MasterTable& With(const char* field, Fields fields) { return Where(field, {"", "0"}).Unread(fields); }
  /// Two fields of which neither counts without the other.
  MasterTable& Together(const char* one, const char* other) { return With(one, {other}).With(other, {one}); }
  /// A field "…Min" that may lie above its "…Max", or a "Start" after its "End". All others may not, unless both go
  /// below 0.
  MasterTable& MayFall(Fields fields) { return Add(MasterReference::Kind::Falling, "*", fields); }
  MasterTable& OneOf(Fields words, Fields fields) { return Add(MasterReference::Kind::Word, "*", fields).Or(words); }
  template <NamedEnum E>
  MasterTable& Member(Fields fields) {
    return Add(MasterReference::Kind::Member, "*", fields, &MembersOf(E{}));
  }
  /// A kind that code carries out in these sources. One that they don't name is refused: a row of it would do nothing.
  /// The comments there tell in docs/fields.md what each kind does.
  template <NamedEnum E>
  MasterTable& Kind(const char* field, std::vector<std::string> sources) {
    Member<E>({field}).References.back().Sources = std::move(sources);
    return *this;
  }
  /// A colour, or a member that stands for one.
  template <NamedEnum E>
  MasterTable& Color(Fields fields) {
    return Add(MasterReference::Kind::Color, "*", fields, &MembersOf(E{}));
  }
  /// A reward: the kind in one field tells which table the id in the other belongs to.
  MasterTable& Reward(const char* kind, const char* id);
  /// Limits the next line to rows in which a field has one of these values. "Color_1..3" means Color_1 to Color_3.
  MasterTable& Where(const char* field, Fields values);
  /// The same for all other rows.
  MasterTable& Unless(const char* field, Fields values);

  /// And only to those in which another field has one of these values.
  MasterTable& And(const char* field, Fields values);
  MasterTable& AndNot(const char* field, Fields values);
  /// And to rows of which no other rule for the field speaks.
  MasterTable& Else();
  /// And not to those whose field is named by the last of these columns. Of its table only the rows count that the
  /// column before names.
  MasterTable& ButNamed(const char* field, std::vector<ColumnOfRows> way);

  /// The line before names something in each of its rows.
  MasterTable& Needed();

  // What else the line before allows.
  /// Words that name nothing: "None". "1..3" means 1 to 3.
  MasterTable& Or(Fields words);
  /// One of these beginnings with a row's name behind it: "PropertyUpFire".
  MasterTable& OrBefore(const char* target, Fields prefixes);
  /// The first level's row for all levels: in blocks of 10 that begin with 1, 2041 serves 2043.
  MasterTable& OrFirstOfBlock(int32_t block, int32_t first = 1);
  /// A row there serves as well.
  MasterTable& OrRow(const char* target);
  MasterTable& Several();
  /// The row is one that has there what this row has in `field`.
  MasterTable& Matching(const char* targetField, const char* field);
  /// The row is one that has this there.
  MasterTable& Having(const char* targetField, const char* value);
  /// What they name comes by itself after the row, as a shot that another fires at its end. A row that so comes back to
  /// itself would never end.
  MasterTable& Onward();
  /// The beginning of several rows' names: "Wave" is right where there are Wave_Sword, Wave_Bow … for all members.
  template <NamedEnum E>
  MasterTable& ForEach() {
    return ForEach(NamesOf(MembersOf(E{}), {}));
  }
  MasterTable& ForEach(std::vector<std::string> endings);

  MasterTable& Translated(Fields fields);
  MasterTable& OneValue(const char* text, Fields numbers);
  MasterTable& Need(const char* field, Fields values);
  /// All members of an enum that code mentions, but these.
  template <NamedEnum E>
  MasterTable& NeedEach(const char* field, Fields except = {}) {
    return NeedMembers(field, MembersOf(E{}), except);
  }
  /// A value that once stood in this field stays in some row for ever. `Gaps.csv` remembers them as "Kept".
  MasterTable& Kept(const char* field);
  /// No remark stands between rows with one value in this field. Who has taken a group for a new one adds to it from
  /// another part of the table.
  MasterTable& Undivided(const char* field);
  /// A row that no other names by one of these fields is one that nobody meets. `byCode`: values that code names.
  MasterTable& Named(Fields fields, Fields byCode = {});
  MasterTable& WithoutGap(Fields groups, const char* field, int32_t first = 1);
  /// The series before serves all numbers from `field` up to this.
  MasterTable& UpTo(const char* field);
  /// In the series before this grows from row to row.
  MasterTable& Rising(const char* field);
  /// Levels of one thing have its key and the next ones: 300, 301, 302 … `count` tells how many.
  MasterTable& LevelsInBlocks(int32_t block, const char* field, const char* count);
  /// Rows with the same key, or in the same block of numbers, have the same in these fields.
  MasterTable& Agree(const char* key, Fields fields, int32_t block = 1);
  /// Who buys the shop's row gets this item, hero or pass.
  MasterTable& SoldBy(const char* shop, const char* itemType, const char* id);

private:
  template <class K, class T>
  static MasterTable Make(K T::* key) {
    static K T::* const keyField = key;
    MasterTable table;
    table.Name = TypeName<T>();
    table.NewRow = [] { return Ref<Record>(New<T>()); };
    table.Write = [](const Rows& rows) {
      Map<K, Ref<T>> map;
      for (const Ref<Record>& row : rows) {
        auto typed = As<T>(row);
        if (!map.Add(*typed.*keyField, typed)) throw DataError("two rows have one key");
      }
      return MessagePack::Write(map);
    };
    table.Read = [](std::string_view bytes) {
      auto map = MessagePack::Read<Map<K, Ref<T>>>(bytes);
      if (!map) throw DataError("the file holds no table");
      Rows rows;
      for (auto& [_, row] : map) rows.push_back(row);
      return rows;
    };
    auto row = New<T>();
    table.NameFields(*row, &(*row.*key));
    return table;
  }

  void NameFields(Record& row, const void* key);
  MasterTable& Add(MasterReference::Kind what, const char* target, Fields fields, const EnumMembers* members = nullptr);
  MasterTable& NeedMembers(const char* field, const EnumMembers& members, Fields except);
  static std::vector<std::string> NamesOf(const EnumMembers& members, Fields except);
  std::vector<std::string> FieldsMeant(std::string_view name) const;

  std::span<MasterReference> LastAdded() { return std::span(References).subspan(_firstAdded); }

  RowFilter _where;
  size_t _firstAdded = 0;
};
