#pragma once
#include "domain/Player.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/ports/IScenes.h"
#include "platform/account/Credential.h"

/// A guest named Ann who has an account on server 1, is logged in and has the remote settings; and the operator of that
/// server.
///
///   OnlinePlayer player;
///   player.Put("1/gift_all/a", JsonValue::Read(R"({"GiftId":"a"})"));
///   EXPECT_TRUE(player.Run(New<DB_UserDataUseCase>()->SaveAsync(false)));
class OnlinePlayer : public Player {
public:
  /// Counts the changes of scene that were asked for.
  struct SceneCounts : IScenes {
    int32_t TitleMoves = 0, RaidMoves = 0;
    void ToTitle() override { ++TitleMoves; }
    Task<> MoveToSceneForRaid(Ref<DataRaidBattleRoom>) override {
      ++RaidMoves;
      co_return;
    }
  };

  OnlinePlayer() : OnlinePlayer(Options()) {}
  explicit OnlinePlayer(Options options);

  Ref<SDKFirebaseDatabase> Db() const;
  std::string Uid() const;
  const SceneCounts& Scenes() const { return *_scenes; }

  /// Another player with the same belongings takes over the device, outside any raid and with no purchase under way: a
  /// new guest, or whoever owns the account.
  void BecomeAnother(const std::string& nick, const std::optional<Credential>& account = {});
  /// The account logs in on another device, of which this one hears only through the database.
  void LogInElsewhere();
  /// Waits for a dialog that no earlier call has given, and until it is closed. Gives its texts.
  std::string NextDialog();

  // The operator, past all rights. Paths begin at the root: "1/userinfo/" + Uid(). Null removes.
  JsonValue Get(const std::string& path) const { return Operate("GET", path, ""); }
  void Put(const std::string& path, const JsonValue& value) const { Operate("PUT", path, value.Write()); }
  /// Under a new key.
  void Add(const std::string& path, const JsonValue& value) const { Operate("POST", path, value.Write()); }
  /// The game has the changed settings when this returns.
  void ChangeSettings(const std::function<void(JsonValue& settings)>& change);

private:
  void CreateAccount(const std::string& nick);
  JsonValue Operate(const char* method, const std::string& path, const std::string& body) const;

  Ref<SceneCounts> _scenes = New<SceneCounts>();
  size_t _dialogsGiven = 0;
};
