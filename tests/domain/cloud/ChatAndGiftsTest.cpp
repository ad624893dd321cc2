/*
 * Tests the chat and the mailbox of an online player against the real server. The operator writes
 * lines and gifts straight into the database, frames pass until the game hears of them, and the
 * tests compare what was announced with what the lists hold. The two can differ: an old notice is
 * listed without being announced. In the chat tests, Open must come before anything is expected in
 * the published lines, while what is posted earlier serves as history.
 */
#include <gmock/gmock.h>

#include "base/device/OptionSaveData.h"
#include "base/time/NTP.h"
#include "domain/OnlinePlayer.h"
#include "domain/cloud/ranking/RankManager.h"
#include "domain/cloud/social/ChatManager.h"
#include "domain/cloud/social/ChatManagerSelector.h"
#include "domain/cloud/social/GiftManager.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/social/DataChat.h"
#include "domain/session/AppDomain.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/save/CommonLocalCacheSaveData.h"
#include "engine/ui/text/RichText.h"
#include "framework/util/StringUtility.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"

using testing::ElementsAre;

namespace {
struct Chat : testing::Test {
  OnlinePlayer player;
  Ref<ChatManager> chat = App::Chat();
  std::vector<std::string> published;
  Subscription listening;
  int32_t lines = 0;

  void Open() {
    // A second call starts the chat anew and replaces the subscription, but the published lines
    // stay, so a line announced again appears twice.
    chat->Initialize(player.Db(), player.Db()->GetCollection("chat/Eng"));
    listening = chat->OnChat().Subscribe([this](Ref<DataChat> line) { published.push_back(line->Msg()); });
    chat->On();
    player.Play(1);
  }
  /// With keys before those of the players.
  void Post(const std::string& uid, const std::string& msg, int64_t secondsOld = 0, int32_t locale = 0) {
    // A negative age puts the line in the future.
    int64_t ts = App::Ntp()->UnixTimeMs() - secondsOld * 1000;
    // Three digits keep the keys in the order of posting: "--001x" sorts before "--002x", and both
    // before a key with a single dash and a letter.
    player.Put(Format("1/chat/Eng/--{0:D3}x", ++lines),
               JsonValue::Members{{"uid", uid}, {"msg", msg}, {"nick", uid}, {"ts", ts}, {"locale", locale}});
    player.Play(0.2);
  }
};
}  // namespace

TEST_F(Chat, BeginsWithTheLastLinesAndHearsEachOnce) {
  // Four lines lie there before the chat opens, and it begins with the last three. Switching it
  // off and on doesn't announce them again.
  for (auto msg : {"1", "2", "3", "4"}) Post("bob", msg);
  Open();
  chat->Off();
  chat->On();
  Post("eve", "5");
  // The last line is eve's "5". Blocking her twice leaves one entry, and her "6" isn't announced.
  for (int32_t tap = 0; tap < 2; ++tap) chat->BlockUser(chat->Messages().Last());
  EXPECT_EQ(CommonLocalCacheSaveData::Instance()->ChatBlockUsers.Count(), 1);
  Post("eve", "6");
  player.Put("1/chat/Eng/--900x", "rubbish");
  EXPECT_TRUE(chat->SendChat("mine"));
  EXPECT_FALSE(chat->SendChat("too soon"));
  // A line sent right after another is refused; after this pause the next one goes out.
  player.Play(3.1);
  EXPECT_TRUE(chat->SendChat("again"));
  player.Play(1);
  EXPECT_THAT(published, ElementsAre("2", "3", "4", "5", "mine", "again"));

  // Six lines and these 94 make 100, one more than the list keeps. The oldest, "2", drops out and
  // "3" comes first.
  for (int32_t i = 0; i < 94; ++i) chat->AddSystemChatByLocal("local", DataChat::Raid);
  EXPECT_EQ(chat->Messages().Count(), 99);
  EXPECT_EQ(chat->Messages().First()->Msg(), "3");
}

TEST_F(Chat, ALineFromTheFutureDoesNotStayBelowAllThatIsSaidAfterIt) {
  Open();
  // Dated a day ahead, this would stay last for a day if the list went by the sender's time alone.
  Post("eve", "for ever", -86400);
  Post("bob", "hi");
  EXPECT_EQ(chat->Messages().Last()->Msg(), "hi");
}

TEST_F(Chat, AnOperatorsLineWithoutATimeIsNewsBelowTheOthers) {
  Open();
  Post("bob", "hi", 5);
  // It has no "ts", yet it must count as new and stand below "hi", which is five seconds old.
  player.Add("1/chat/Eng", JsonValue::Members{{"uid", "gm"}, {"msg", "Servers restart at noon"}});
  player.Play(1);
  EXPECT_EQ(chat->Messages().Last()->Msg(), "Servers restart at noon");
  EXPECT_THAT(published, ElementsAre("hi", "Servers restart at noon"));
}

/// Keys tell when a line was sent, by the clock of its sender.
TEST_F(Chat, ALineIsHeardThoughOthersWereQuicker) {
  for (auto msg : {"1", "2", "3", "4"}) Post("bob", msg);
  Open();
  // These keys sort after the one that a line sent now gets. By key, "mine" is thus fifth from the
  // end, outside the last three that the chat begins with, and must be heard all the same.
  for (auto key : {"y1", "y2", "y3", "y4"}) {
    player.Put(Format("1/chat/Eng/{0}", key), JsonValue::Members{{"uid", "bob"}, {"msg", key}, {"nick", "bob"}});
  }
  EXPECT_TRUE(chat->SendChat("mine"));
  player.Play(1);
  EXPECT_THAT(published, ElementsAre("2", "3", "4", "y1", "y2", "y3", "y4", "mine"));
}

TEST_F(Chat, ASilencedPlayerSendsOnlyTheGamesOwnLines) {
  // The block ends a minute from now, in milliseconds. It lies with the account, outside the
  // server's own branch.
  player.Put("account/" + player.Uid() + "/chat_block", App::Ntp()->UnixTimeMs() + 60'000);
  Open();
  // The call gives true even though the line isn't sent; the player learns of it from the dialog.
  EXPECT_TRUE(chat->SendChat("hello"));
  EXPECT_THAT(player.NextDialog(), testing::HasSubstr(Localize::Get(E_Localize::SendChatBlock) + "\n"));
  EXPECT_TRUE(chat->SendSystem(E_LocalizeForFixed::ChatRaidUserOut, "Ann", DataChat::Raid));
  player.Play(1);
  // What is published is the bare argument; GetMessage makes the sentence and its colour from it.
  ASSERT_THAT(published, ElementsAre("Ann"));
  EXPECT_EQ(chat->Messages()[0]->GetMessage(), "<color=#ADCFFFFF>Ann has left the room.</color>");
}

TEST_F(Chat, WhoseRankHasJustChangedOrGoneIsHeardAllTheSame) {
  const std::string row = "1/ranked_stage/" + player.Uid();
  player.Put(row, JsonValue::Members{{"Rank", 7}});
  player.Run(App::Rank()->InitializeAsync(player.Uid()));
  Open();
  // First the rank changes, then its row is removed. Each line is sent before the game has heard
  // of that, and must neither fail nor get lost.
  for (const JsonValue& now : {JsonValue(JsonValue::Members{{"Rank", 8}}), JsonValue()}) {
    player.Put(row, now);  // the game hears of it a moment later
    EXPECT_TRUE(chat->SendChat("hello"));
    player.Play(3.1);
  }
  EXPECT_THAT(published, ElementsAre("hello", "hello"));
  EXPECT_FALSE(App::Rank()->CurrentRankStage());
}

TEST_F(Chat, NoticesAreNewsOnlyOnceAndWhileFresh) {
  OptionSaveData::Instance()->IsNotifyRaidCreate = true;
  Open();
  // A raid notice 31 seconds old and a gm notice 121 seconds old are listed but not announced; at
  // 10 and 100 seconds they are. Opening the chat again repeats "room" but not "fresh".
  Post("raid", "old room", 31, 1);
  Post("gm", "old", 121);
  Post("gm", "fresh", 100);
  Post("raid", "room", 10, 1);
  EXPECT_EQ(chat->Messages().Count(), 4);
  Open();
  EXPECT_THAT(published, ElementsAre("fresh", "room", "room"));
}

TEST_F(Chat, ShownEquipmentArrivesWithRankAndGradeInColour) {
  Open();
  auto sword = New<UserEquipEntity>();
  sword->EquipId = sword->Level = 1;
  sword->OverLevel = 3;
  EXPECT_TRUE(chat->SendChat(New<UserEquipModel>(sword, 0)));
  player.PlayUntil([&] { return !published.empty(); });
  // The eight characters are the colour with its alpha, and the "+3" is the OverLevel from above.
  EXPECT_THAT(chat->Messages()[0]->GetMessage(),
              testing::ContainsRegex("Ann</color> : <color=#.{8}>\\[.+\\]\\+3</color>$"));

  // No equipment has the id -5, so the placeholder stays in the text as it was sent.
  auto ranked =
      Json::Read<Ref<DataChat::DTO>>(R"({"uid":"b","msg":"{0}","nick":"Bob","rank":1,"equip":{"EquipId":-5}})");
  EXPECT_EQ(New<DataChat>(ranked)->GetMessage(), "[#1] <color=#F6AE2DFF>Bob</color> : {0}");
}

TEST_F(Chat, TagsOfAPlayerStayWordsInOneLine) {
  auto line = Json::Read<Ref<DataChat::DTO>>(
      R"({"uid":"b","msg":"<size=500>I <3 it</size>\n[GM] Hi","nick":"[<size=900>] Bob\n"})");
  const std::string text = New<DataChat>(line)->GetMessage();
  std::string shown;
  // A size of 0 means that no size tag took effect. The joined spans are what a reader sees.
  for (auto& span : ParseRichText(text)) {
    EXPECT_EQ(span.Size, 0);
    shown += text.substr(span.First, span.End - span.First);
  }
  // The invisible word joiners are taken out before comparing. Line breaks have become spaces,
  // hence the two after "Bob": one from the name and one before the colon.
  EXPECT_EQ(StringUtility::ReplaceAny(shown, {"\u2060"}, ""), "[<size=900>] Bob  : <size=500>I <3 it</size> [GM] Hi");
}

TEST_F(Chat, BadWordsComeFromTheAppAndTheSettings) {
  // The empty entries between and after the commas must not match everything, or "hi" would be bad
  // too. "ABC" passes because case counts, and the words that aren't in this list come from the
  // app.
  player.ChangeSettings([](JsonValue& settings) { settings.Ensure("single").Ensure("bad_word") = "abc,,xyz,"; });
  Open();
  for (auto [text, isBad] :
       {std::pair("1abc2", true), {"ABC", false}, {"oh shit", true}, {"去死", true}, {"hi", false}}) {
    EXPECT_EQ(chat->IsExistBadWord(text), isBad) << text;
  }
}

TEST_F(Chat, APickBeyondAShorterListFallsBackToTheFirstChannel) {
  App::ChatSelector()->Change(2);
  EXPECT_EQ(App::ChatSelector()->Current(), App::RaidNotifyChat());
  // The pick stays at 2 while the new list ends at 1.
  App::InitChatSelector({App::Chat(), App::RaidNotifyChat()});
  EXPECT_EQ(App::ChatSelector()->Current(), App::Chat());
}

TEST(Gifts, TheMailboxFollowsBothNodesAndHoldsEachIdOnce) {
  OnlinePlayer player;
  auto gifts = App::Gift();
  gifts->Initialize(player.Db());
  std::vector<std::string> heard;
  // Both subscriptions are made before Start, so the first gifts are heard too.
  auto adding = gifts->OnGift().Subscribe([&](auto gift) { heard.push_back("+" + gift->Desc()); });
  auto removing = gifts->OnGiftRemove().Subscribe([&](std::string id) { heard.push_back("-" + id); });
  gifts->Start();

  std::string own = "1/gift/" + player.Uid();
  // Gifts are told apart by GiftId, not by key, so the twin of g1 is silent. So are the 7, which
  // is no gift, and d to g with their rewards. When b turns from g2 to g6's neighbour in the list,
  // the old id is reported gone before the new gift is heard. Removing the twin takes g1 out.
  for (auto [path, json] :
       {std::pair(own + "/a", R"({"GiftId":"g1","En":"own"})"),
        {"1/gift_all/a", R"({"GiftId":"g1","En":"twin"})"},
        {"1/gift_all/b", R"({"GiftId":"g2","En":"all"})"},
        {"1/gift_all/c", "7"},
        {"1/gift_all/d", R"({"GiftId":"g3","En":"lost","RewardItems":[{"ItemType":"Equip","ItemId":7,"Count":1}]})"},
        {"1/gift_all/e", R"({"GiftId":"g4","En":"lost","RewardItems":[{"ItemType":"Treasure","ItemId":987}]})"},
        {"1/gift_all/f", R"({"GiftId":"g5","En":"lost","RewardItems":[{"ItemType":"Character","ItemId":987}]})"},
        {"1/gift_all/g", R"({"GiftId":"g6","En":"lost","RewardId":987654})"},
        {own + "/a", R"({"GiftId":"g1","En":"unheard"})"},
        {"1/gift_all/b", R"({"GiftId":"g2","En":"new","RewardItems":[null,{"ItemType":"Gem","Count":5}]})"},
        {"1/gift_all/a", "null"}}) {
    player.Put(path, JsonValue::Read(json));
    player.Play(0.5);
  }
  EXPECT_THAT(heard, ElementsAre("+own", "+all", "-g2", "+new", "-g1"));
  ASSERT_EQ(gifts->Gifts().Count(), 1);
  // The null among the rewards is skipped, which leaves the gems.
  EXPECT_EQ(gifts->Gifts()[0]->RewardGroups()->Rewards().Count(), 1);
}
