#pragma once
#include "engine/core/DateTime.h"
#include "engine/core/Fields.h"
#include "master/define/E_Localize.h"

class DataCharacterHero;
class UserEquipModel;
struct UserEquipEntity;

/// One line of a chat: what a player says, a piece of equipment that they show, or a notice.
class DataChat : public Object {
public:
  /// The senders of notices.
  static constexpr const char *Gm = "gm", *Raid = "raid";

  struct DTO_Base : Record {
    std::string uid;  ///< The sender's open id.
    std::string msg;  ///< With a fixed text, its argument.
    std::string nick;
    int32_t t_id = 0;    ///< The hero of the icon.
    int32_t locale = 0;  ///< `E_LocalizeForFixed`; 0 for a plain text.
    int32_t rank = 0;    ///< In the stage ranking; 0 without one.
    int64_t ts = 0;
    FIELDS(uid, msg, nick, t_id, locale, rank, ts)
  };
  struct DTO : DTO_Base {
    Ref<UserEquipEntity> equip;

    void VisitFields(FieldVisitor& visitor) override;
  };

  // Of this player, now.
  DataChat(int32_t heroId, std::string msg);
  DataChat(int32_t heroId, Ref<UserEquipEntity> equip);
  // Notices, of now where no time is given.
  DataChat(E_LocalizeForFixed locale, std::string argument, std::string openId);
  DataChat(std::string msg, std::string openId, int64_t ts = 0);
  /// As it was received.
  explicit DataChat(const Ref<DTO>& dto);

  /// What is sent.
  Ref<DTO_Base> Dto() const;
  /// Rich text.
  std::string GetMessage() const;
  /// The words of a system line, without the colour that it has in the chat.
  std::string Notice() const;

  const std::string& Msg() const { return _line.msg; }
  const std::string& OpenId() const { return _line.uid; }
  const std::string& Nick() const { return _line.nick; }
  int32_t Rank() const { return _line.rank; }
  void ForgetRank() { _line.rank = 0; }
  int32_t Locale() const { return _line.locale; }
  int64_t Timestamp() const { return _line.ts; }
  DateTime Time() const { return DateTime::FromUnixMs(_line.ts); }
  /// For the icon; only a received line has one.
  const Ref<DataCharacterHero>& Character() const { return _character; }
  /// Null where none is shown.
  const Ref<UserEquipModel>& Equip() const { return _equip; }

  bool IsGm() const { return _line.uid == Gm; }
  bool IsRaid() const { return _line.uid == Raid; }
  bool IsSystem() const { return IsGm() || IsRaid(); }
  /// A raid room has just opened.
  bool IsRaidInvitation() const {
    return IsRaid() && _line.locale == int32_t(E_LocalizeForFixed::ChatRaidCreateFormat);
  }

  /// That room has closed: from now on the line says so, and invites nobody.
  void EndRaidInvitation();

  void SetPrefixNick(std::string prefixNick) { _prefixNick = std::move(prefixNick); }
  /// In the database; empty for a line of this device.
  const std::string& Key() const { return _key; }
  void SetKey(std::string key) { _key = std::move(key); }

private:
  std::string EquipTag() const;

  DTO_Base _line;
  std::string _prefixNick, _key;
  Ref<DataCharacterHero> _character;
  Ref<UserEquipModel> _equip;
};
