/*
 * Carries a chat line between its record and the rich text on screen. All constructors fill _line,
 * and equipment is kept beside it as a model. Dto joins both again for sending, while GetMessage
 * picks the form: a notice in one colour, or rank, name, words and equipment of a player.
 */
#include "domain/data/social/DataChat.h"

#include <algorithm>

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/cloud/ranking/RankManager.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/social/DataRank.h"
#include "domain/userdata/account/UserDataRepository.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/save/IRepository.h"
#include "framework/util/StringUtility.h"
#include "master/config/ColorMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_Localize.h"
#include "master/define/EquipEnums.h"
#include "master/hero/HeroMaster.h"
#include "master/text/Localize.h"

namespace {
constexpr const char *chatWhite = "#ffffffff", *chatNoticeColor = "#ADCFFFFF";
constexpr int32_t anyEquipLevel = 9999;  // whatever has raised its owner's limit is unknown here

std::string InChatColor(const std::string& color, const std::string& text) {
  return "<color=" + color + ">" + text + "</color>";
}

/// A player's own tags stay words, and all stands in one line: letters over the whole screen would hide what the others
/// write, and a second line could be taken for somebody else's.
std::string AsTyped(std::string words) {
  // The word joiner after "<" has no width but breaks the tag, so "<b>" is shown as it was typed.
  constexpr std::string_view invisible = "<\u2060";
  // The unsigned char matters: bytes of multi-byte UTF-8 letters would be negative as signed ones,
  // and would turn into spaces.
  std::ranges::replace_if(words, [](unsigned char c) { return c < ' '; }, ' ');
  return StringUtility::ReplaceAny(words, {"<"}, invisible);
}

// Takes the first row whose range from Min to Max holds the rank; white where none does or the
// rank is below 1.
std::string ColorOfRank(int32_t rank) {
  auto row = ColorMaster::GetList().Find([&](auto& color) { return color->Min <= rank && rank <= color->Max; });
  return rank >= 1 && row ? row->Color : chatWhite;
}
}  // namespace

void DataChat::DTO::VisitFields(FieldVisitor& visitor) {
  DTO_Base::VisitFields(visitor);
  visitor.Field("equip", equip);
}

DataChat::DataChat(std::string msg, std::string openId, int64_t ts) {
  _line.uid = std::move(openId);
  _line.msg = std::move(msg);
  _line.ts = ts != 0 ? ts : App::Ntp()->UnixTimeMs();
}

DataChat::DataChat(E_LocalizeForFixed locale, std::string argument, std::string openId)
    : DataChat(std::move(argument), std::move(openId)) {
  _line.locale = int32_t(locale);
  if (auto user = App::Repository()->User()->Get()) _line.nick = user->Nickname;
}

// Needs a loaded user, whose id and name it reads unchecked. The rank stays 0 without a current
// ranking row.
DataChat::DataChat(int32_t heroId, std::string msg)
    : DataChat(std::move(msg), App::Repository()->User()->Get()->OpenId) {
  _line.nick = App::Repository()->User()->Get()->Nickname;
  _line.t_id = heroId;
  if (auto row = App::Rank()->CurrentRankStage()) _line.rank = row->Rank();
}

DataChat::DataChat(int32_t heroId, Ref<UserEquipEntity> equip) : DataChat(heroId, std::string()) {
  _equip = New<UserEquipModel>(equip, anyEquipLevel);
}

// Copying into _line takes only the base fields, so the equipment is handled apart. A hero id that
// the tables don't know gets the first hero's icon.
DataChat::DataChat(const Ref<DTO>& dto) : _line(*dto) {
  _character = DataCharacterHero::CreateHeroForIcon(HeroMaster::GetOrDefault(dto->t_id, HeroMaster::GetList().First()));
  if (dto->equip) _equip = UserEquipModel::TryCreate(dto->equip, anyEquipLevel);
}

Ref<DataChat::DTO_Base> DataChat::Dto() const {
  Ref<DTO_Base> dto = New<DTO_Base>();
  if (_equip) {
    auto withEquip = New<DTO>();
    withEquip->equip = _equip->ToEntity();
    // The assignment of _line below goes through the base type, so it fills the common fields and
    // leaves the equipment in place.
    dto = withEquip;
  }
  *dto = _line;
  // The prefix joins the name only in the copy; _line.nick stays bare, so repeated calls don't add
  // it twice.
  dto->nick = _prefixNick + _line.nick;
  return dto;
}

std::string DataChat::GetMessage() const {
  if (IsSystem()) return InChatColor(chatNoticeColor, Notice());
  std::string rank = _line.rank >= 1 ? "[" + Localize::GetWithArgs(E_Localize::PVP_RANK, _line.rank) + "] " : "";
  return rank + InChatColor(ColorOfRank(_line.rank), AsTyped(_prefixNick + _line.nick)) + " : " + AsTyped(_line.msg) +
         EquipTag();
}

// With a fixed text, msg is its first argument and nick the second; with locale 0, msg is already
// the whole text.
std::string DataChat::Notice() const {
  if (_line.locale == 0) return _line.msg;
  return Localize::WithArgs(Localize::Get(ToText(E_LocalizeForFixed(_line.locale))),
                            StringUtility::NameInText(_line.msg), StringUtility::NameInText(_line.nick));
}

// Call it while the line is still an invitation, since msg is read as the argument. It then holds
// the finished text, and locale 0 makes Notice return that unchanged and IsRaidInvitation false.
void DataChat::EndRaidInvitation() {
  _line.msg = Localize::WithArgs(Localize::Get("ChatRaidOver"), StringUtility::NameInText(_line.msg));
  _line.locale = 0;
}

std::string DataChat::EquipTag() const {
  if (!_equip) return "";
  auto& equip = *_equip->DataEquip();
  bool isRune = equip.EquipType() == E_EquipType::Rune;
  std::string colorKey = (isRune ? "RuneGradeColor_" : "EquipGradeColor_") + std::to_string(equip.Grade());
  std::string name = "[" + Localize::GetName(equip.Master()) + "]";
  // Equipment with over level 3 reads "[Name]+3"; a rune never shows a plus.
  if (!isRune && equip.OverLevel() > 0) name += "+" + std::to_string(equip.OverLevel());
  return InChatColor(GlobalConfigMaster::GetString(colorKey, chatWhite), name);
}
