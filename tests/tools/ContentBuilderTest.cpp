#include "tools/content/ContentBuilder.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "engine/data/Ciphers.h"
#include "engine/data/MessagePack.h"
#include "framework/DeviceFixture.h"
#include "framework/master/MasterListEntry.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_StatusSkillType.h"
#include "master/stage/EnemyMaster.h"
#include "master/stage/StageBattleExtraWaveMaster.h"

using testing::HasSubstr;
using testing::Not;

/// A content folder with the app's settings and only those tables that a test writes.
struct ContentBuilderTest : DeviceTest {
  std::string content = temporary / "content";

  // The Table folder and the settings are there from the start, so a builder finds both even
  // before a test has written a table.
  ContentBuilderTest() {
    std::filesystem::create_directories(content + "/Table");
    std::filesystem::copy(Files::PackageFolder() + "/ConfigData.json", content);
  }

  // A failed ASSERT returns from this function only: the test goes on, though it is marked as
  // failed. Writing the same path again replaces the file, which is how tests change a table.
  void Write(const std::string& path, const std::string& text) {
    ASSERT_TRUE(Files::Write(content + "/" + path, text));
  }

  // Each call makes a new builder, so files written since the last call count. It gets the content
  // folder alone; the tests that compare tables with code pass a second folder themselves.
  ContentBuilder Build() { return ContentBuilder(content); }
};

// The tables lie in the folder together, and one call of Found has to tell of all the mistakes, so
// none may hide another. Right rows stand between the wrong ones, and three of them are checked at
// the end.
TEST_F(ContentBuilderTest, AllMistakesAreToldAtOnceWithTheirPlaces) {
  Write("Prefab/Monster/Slime.xml", "<Node/>");
  Write("Sound/Bgm/boom.ogg", "");
  Write("SpriteAtlas/TreasureIcon.xml", "<Atlas><AnyIcon/><Icon name='box' icon='chest'/></Atlas>");
  Write("Table/TreasureGroupMaster.csv", "GroupKey,TreasureProbKey,Icon\n1,7,box\n1,7,chest\n2,7,chests\n");
  Write("Table/EnemyMaster.csv",
        "Key,Prefab,Hp,HpMin,Scale,Grade,Attack1,AI,SummonKey\n"
        "Slime,Slime,1,,1,Normal,,Wolf,\n"
        "Slime,Slimy,1,ten,1.5,Huge,Bite,,Many\n"
        ",Slime,1,2.5,=1+1,Normal,,,\n");
  Write("Table/EnemySummonMaster.csv", "Key,Monster1\nFew,Slime\nMore,Bat\n");
  Write("Table/LocalizeMaster.csv",
        "Key,NameEng,NameKr,NameJpn,NameChn\n"
        "A,Buy {0} for {1:N0},{1}: {0},{1:N0}：{0},{0}\n"
        "B,Yes,예,,是\n"
        "TreasureName_1,Chest,상자,宝箱,宝箱\n"
        "TreasureDesc_1,Full,가득,満杯,满满\n"
        "TreasureName_2,Egg,알,卵,蛋\n"
        "C,{0} is here,{0}은 여기,{0}はここ,{0}在这里\n"
        "D,{0} and more,{0}이상,{0}以上,{0}以上\n");
  // 100 comes twice. The number offered instead is 300, the next full hundred after 200, although
  // 102 is unused as well.
  Write("Table/EquipSkillMaster.csv", "id\n100\n101\n200\n100\n");
  Write("Table/RewardMaster.csv", "GroupKey,ItemType,Count\n1..3,Gem,1\n1,Coin,1\n# more\n2,Gem,2\n4,Gem,1\n");
  // Level/0 fails at level 1 already, so the message names that level. Group 1 then goes from 3 to
  // 5, which leaves out 4. The A in the last row is found in Tunings, where its value is B, and
  // nothing is called B; the message therefore names both places.
  Write("Table/SimpleLevelTableMaster.csv", "GroupKey,Level,Value\n1,1..3,Level/0\n1,5,Speed\n2,1,3000000000\n3,1,A\n");
  Write("Table/StatusSkillMaster.csv", "SkillType,Apply\nPropertyUpFire,Ten\nAtack,Ten\n");
  // The parts between slashes are looked up one by one: boom is there, bang isn't. For the second
  // 1 the message offers 2, the first gap, and not 8, which would follow the 7.
  Write("Table/WorldMaster.csv", "Key,Bgm\n1,boom/bang\n7,\n1,\n");
  Write("Table/Tunings.csv", "Name,Value\nLevel,3\nA,B\nA,1\n");
  Write("Table/Heroes.csv", "Key\n");

  std::string found = Build().Found().Text();
  for (const char* problem : {
           "EnemyMaster.csv:1: EnemyMaster has no column \"Hp\"",
           "EnemyMaster.csv:2, column AI: there is no behaviour tree Wolf",
           "EnemyMaster.csv:3, column Key: Slime stands in line 2 too",
           "EnemyMaster.csv:3, column Prefab: there is no prefab Monster/Slimy",
           "EnemyMaster.csv:3, column HpMin: nothing is called ten",
           "EnemyMaster.csv:3, column Grade: E_EnemyGrade has no member Huge",
           "EnemyMaster.csv:3, column SummonKey: there is no Many in EnemySummonMaster",
           "EnemyMaster.csv:4, column Key: the key is missing",
           "EnemyMaster.csv:4, column HpMin: 2.5 is no whole number",
           "EnemyMaster.csv:4, column Scale: leave out the \"=\"",
           "EnemySummonMaster.csv:3, column Monster1: there is no Bat in EnemyMaster",
           "LocalizeMaster.csv:2, column NameChn: the places to fill differ from those of NameEng",
           "LocalizeMaster.csv:3, column NameJpn: the translation is missing",
           "LocalizeMaster.csv:7, column NameKr: a particle behind a place fits only some of what may stand there",
           "LocalizeMaster.csv: the game asks for rows that are missing, by Key: SYSTEM_POPUP_TITLE_DEFAULT, ",
           "EquipSkillMaster.csv:5, column id: 100 stands in line 2 too; 300 is free",
           "RewardMaster.csv:5, column GroupKey: 2 stands in line 2 too, before a remark; 5 is free",
           "SimpleLevelTableMaster.csv:2, column Value: \"Level/0\" has no result (at Level 1)",
           "SimpleLevelTableMaster.csv:3, column Level: a gap: 4 is missing before it",
           "SimpleLevelTableMaster.csv:3, column Value: nothing is called Speed",
           "SimpleLevelTableMaster.csv:4, column Value: 3000000000 is too large",
           "SimpleLevelTableMaster.csv:5, column Value: nothing is called B (in A of Tunings.csv)",
           "StatusSkillMaster.csv:3, column SkillType: E_StatusSkillType has no member Atack",
           "TreasureGroupMaster.csv:4, column GroupKey: LocalizeMaster has no text TreasureDesc_2",
           "TreasureGroupMaster.csv:4, column Icon: there is no sprite TreasureIcon/chests",
           "Tunings.csv:2, column Name: ",
           "Tunings.csv:4, column Name: A is given twice",
           "WorldMaster.csv:2, column Bgm: there is no sound Bgm/bang",
           "WorldMaster.csv:4, column Key: 1 stands in line 2 too; 2 is free",
           "Heroes.csv: the game has no table of this name",
       }) {
    EXPECT_THAT(found, HasSubstr(problem));
  }
  // PropertyUpFire passes here, where the folder has no SkillPropertyMaster. The next test writes
  // that table, and there the ending of PropertyUpFier is refused.
  EXPECT_THAT(found, Not(HasSubstr("StatusSkillMaster.csv:2")));
  EXPECT_THAT(found, Not(HasSubstr("LocalizeMaster.csv:8")));
  EXPECT_THAT(found, Not(HasSubstr("TreasureGroupMaster.csv:3")));
}

/// What the game would take silently for something else: for 0, for the first member, for nothing.
TEST_F(ContentBuilderTest, ValuesThatTheGameWouldMisreadAreRefused) {
  Write("CharacterImage/Oda_illust.png", "");
  Write("SpriteAtlas/ItemIcon.xml", "<Atlas>\n<Icon name='gems' icon='cut-diamant'/>\n<Icon name='chest'/></Atlas>");
  Write("Table/EnemyMaster.csv", "Key\nBat\nWolf\n");
  // Fire is the only property here. PropertyUpFire and the pair Fire/Fire pass by it, and Fier is
  // refused both as the ending of a kind and as a part behind a slash.
  Write("Table/SkillPropertyMaster.csv", "SkillType\nFire\n");
  Write("Table/L_HeroActiveSkillMaster.csv", "id\n21\n");
  Write("Table/HeroActiveSkillMaster.csv", "id\n21\n");
  // Ray has scripts for four elements, Wave for Fire alone. SameElementMissile gives just the part
  // before the underscore, so Ray passes and Wave fails at Wave_Ice.
  Write("Table/MissileScriptMaster.csv", "Key\nRay_Fire\nRay_Ice\nRay_Electric\nRay_Earth\nWave_Fire\n");
  Write("Table/EquipSkillTableMaster.csv", "TargetId\n100\n");
  // Whether Levitation reads its SkillValue depends on who uses the hero skill. The main skill in
  // the slot Attack leads through equip skill 11 to Sword, the one in Support through 12 to
  // Shield. So the same values pass in a row for Sword and are refused in one for Shield.
  Write("Table/MainSkillMaster.csv", "Key,SkillSlot,EquipSkill\n1,Attack,11\n2,Support,12\n");
  Write("Table/EquipSkillMaster.csv", "id,SkillType,SkillId\n11,HeroSkill,Sword\n12,HeroSkill,Shield\n");
  Write("Table/ItemMaster.csv", "id\n1\n51\n101\n");
  // The dungeon of world 161 has no LevelMin, that of 162 has 5. A WorldMaster row for 161 may
  // therefore give levels of its own, while in one for 162 nothing would read them.
  Write("Table/DungeonBattleMaster.csv", "Key,WorldKey,LevelMin\n1,161,\n2,162,5\n");

  // One rule of a table: its columns, a row that keeps the rule, a row that breaks it, and the
  // message for the second. The message has to begin with the column's name and a colon, because
  // the check below cuts the name out at the first colon.
  struct Case {
    std::string table, columns, right, wrong, problem;
  };
  // The first entry names Case and so settles the list's type; the others can be bare braces. Some
  // right rows look odd: Puple is the enum's own spelling, and a CountMax of 0 isn't taken as
  // below a CountMin of 8, while 2 is. Units differ by column: ChallengeBattleMaster takes Start
  // in seconds, as 1800000000, and MissionMaster in milliseconds, as 1800000000000. CheckTime is
  // in seconds, so 604800 is seven days, but 604800000 would be about nineteen years.
  for (auto& [table, columns, right, wrong, problem] : {
           Case{"GlobalConfigMaster", "Key,ValueString", "RaidNickPrefix,S", "ContinueGem,5O",
                "ValueString: 5O is no number"},
           {"ContentsControlMaster", "Condition", "Stage", "Stages", "Condition: Stages is none of Stage, Ascend"},
           {"ContentsControlMaster", "StartDate", "2027/01/01 00:00:00", "2027-01-01",
            "StartDate: 2027-01-01 is no date"},
           {"EnemyReinforceMaster", "ColorType", "#FF8000", "Purple",
            "ColorType: E_ReinforceColor has no member Purple"},
           {"EnemyReinforceMaster", "ColorType", "Puple", "#FF80Z0", "ColorType: #FF80Z0 is no colour"},
           {"EnemyReinforceMaster", "Scale", "1e6", "1e60", "Scale: 1e60 is too large"},
           {"EnemyReinforceMaster", "Scale", "1.5", "nan", "Scale: nothing is called nan"},
           {"EnemyReinforceMaster", "Key", "정예", "\xC1\xA4\xBF\xB9", "Key: broken letters"},
           {"DamageReduceMaster", "Key,SkillType", "A,Boss", "B,", "SkillType: it can't be left empty"},
           {"DamageReduceMaster", "SkillType", "Boss", "2", "SkillType: E_DamageReduceType has no member 2"},
           {"UnlockRandomAbilityMaster", "GroupId", "11", "3", "GroupId: E_RandomAbilityTableType has no member 3"},
           {"StatusSkillMaster", "SkillType", "PropertyUpFire", "PropertyUpFier", "SkillType: there is no Fier in"},
           {"WorldMaster", "Key,WorldType,ExpMin,ExpMax", "1,Challenge,7,9", "2,Raid,7,9",
            "ExpMin: nothing reads 7 here: WorldType is Raid"},
           {"StageBattleMaster", "SpMon", "Bat/Wolf", "Bat/Wulf", "SpMon: there is no Wulf in"},
           {"StageBattleMaster", "SpMon,SpMonR", "Bat,None", "Bat/Wolf,None/Elit", "SpMonR: there is no Elit in"},
           {"StageBattleExtraWaveMaster", "Monster1", "Bat", "Bat/Wolf", "Monster1: there is no Bat/Wolf in"},
           {"HeroActiveSkillMaster", "id", "23", "33", "id: there is no 33 in L_HeroActiveSkillMaster"},
           {"CharacterTextMaster", "Character", "Oda", "Odda", "Character: there is no picture"},
           {"HeroSkillMaster", "SkillType,SkillId", "StatisticsDash,Attack", "StatisticsDash,Atack",
            "SkillId: Atack is none of Attack, AttackSpeed"},
           {"HeroSkillMaster", "SkillType,SkillId", "MoveProperty,Fire/Fire", "MoveProperty,Fire/Fier",
            "SkillId: there is no Fier in SkillPropertyMaster"},
           {"HeroSkillMaster", "SkillType,SkillId", "SameElementMissile,Ray", "SameElementMissile,Wave",
            "SkillId: there is no Wave_Ice in MissileScriptMaster"},
           {"HeroSkillMaster", "SkillType,SkillId", "Thorns,", "Thorns,Ray",
            "SkillId: nothing reads Ray here: SkillType is Thorns"},
           {"HeroSkillMaster", "SkillType,SkillValue", "Thorns,5", "Levitation,5",
            "SkillValue: nothing reads 5 here: SkillType is Levitation"},
           {"HeroSkillMaster", "HeroSkillId,SkillType,SkillValue", "Sword,Levitation,5", "Shield,Levitation,5",
            "SkillValue: nothing reads 5 here: SkillType is Levitation"},
           {"TimeEffectMaster", "SkillId,SkillType,SkillTypeParam,SkillValue", "A,Stun,ConvertSkillToTime,500",
            "B,Stun,,500", "SkillValue: nothing reads 500 here: SkillType is Stun"},
           {"TimeEffectMaster", "SkillId,StartMin,StartMax", "A,-200,-400", "B,200,100",
            "StartMin: it is above StartMax"},
           {"TreasureProbTableMaster", "CountMin,CountMax", "8,0", "8,2", "CountMin: it is above CountMax"},
           {"WorldMaster", "Key,ReinforceId,ReinforceProb", "1,Elite,7", "2,,7",
            "ReinforceProb: nothing reads 7 here, without ReinforceId"},
           {"WorldMaster", "Key,World,WorldType,LevelMin,LevelMax", "1,161,Dungeon,7,9", "2,162,Dungeon,7,9",
            "LevelMin: nothing reads 7 here: WorldType is Dungeon"},
           {"ShopMaster", "ShopId,pay_type,PayId", "1,Item,51", "2,Gem,51",
            "PayId: nothing reads 51 here: pay_type is Gem"},
           {"DungeonBattleMaster", "Key,EntryItem", "1,101", "2,1", "EntryItem: nobody holds 1 as an item"},
           {"MissionMaster", "MissionId,Category,Start,End", "1,Daily,1800000000000,1800000000001",
            "2,Daily,1800000000000,", "Start: it has to be before End"},
           {"ShopMaster", "ShopId,start,end", "1,2027/01/05 00:00:00,", "2,2027/01/05 00:00:00,2027/01/04 00:00:00",
            "start: it has to be before end"},
           {"ShopMaster", "ShopId,Type,pay_type", "1,Limited,Purchase", "2,Limited,Gem",
            "pay_type: Gem is none of Purchase"},
           {"ShopMaster", "ShopId,Type,pay_type", "1,EquipPack,Gem", "2,EquipPack,Purchase",
            "pay_type: Purchase is none of Gem"},
           {"ShopMaster", "ShopId,Type,pay_type", "1,Coin,Gem", "2,Coin,CoinStage", "pay_type: CoinStage is none of"},
           {"ShopMaster", "ShopId,Type,pay_type,TicketId,TicketCount", "1,Gem,Gem,101,1", "2,Gem,Purchase,101,1",
            "TicketId: nothing reads 101 here: pay_type is Purchase"},
           {"ShopTimeSaleMaster", "GroupKey,PayType,Price", "2,Ads,", "0,Ads,", "Price: it can't be left empty"},
           {"TreasureProbTableMaster", "RewardType,TargetId", "Item,1", "Treasure,1",
            "TargetId: nothing reads 1 here: RewardType is Treasure"},
           {"MissionMaster", "MissionId,MissionType,Param", "1,UpgradeMythic,6", "2,UpgradeMythic,",
            "Param: 0 is none of 6"},
           {"MissionMaster", "MissionId,Category,Start,End", "1,CreateTime,1800000000000,1800000000001",
            "2,CreateTime,1800000000000,", "Start: it has to be before End"},
           {"MissionMaster", "MissionId,Category,CheckTime", "1,CreateTime,604800", "2,CreateTime,604800000",
            "CheckTime: 604800000 seconds are more than a year"},
           {"ChallengeBattleMaster", "Key,Start", "1,1800000000", "2,1800000000000",
            "Start: 1800000000000 is no time in seconds"},
           {"MissionMaster", "MissionId,Category,Start,End", "1,Period,1800000000000,1800000000001",
            "2,Period,1800000000,1800000001", "Start: 1800000000 is no time in milliseconds"},
           {"RankEventMaster", "Key,Start,CheckStart,End", "1,1800000000000,1800000000001,1800000000002",
            "2,1800000000000,1800000000002,1800000000002", "CheckStart: it has to be before End"},
           {"RankEventMaster", "Key,Start,CheckStart,End", "1,1800000000000,1800000000001,1800000000002",
            "2,1800000000000,1800000000000,1800000000002", "Start: it has to be before CheckStart"},
           {"StageWaveMaster", "Monster1,Count1", "11,1", "12,1", "Monster1: 12 is none of 0, 1, 2"},
           {"StageWaveMaster", "ConditionType,Monster1,Count1", "TimeOver,99,1", "Always,99,1",
            "Monster1: 99 is none of 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, as ConditionType is Always"},
           {"EnemySpecialSkillMaster", "Key,SkillType,TimeValue", "A,HpLink,", "B,HpRecovery,",
            "TimeValue: it can't be left empty"},
           {"HeroSkillMaster", "SkillType,Param1", "Thorns,", "MissileBySec,", "Param1: it can't be left empty"},
           {"EnemyMaster", "Key,MoveSpeedMin,MoveSpeedMax", "Bat,300,200", "Wolf,300,", "MoveSpeedMin: it is above"},
           {"HeroActiveSkillMaster", "id,Mana,Cooltime", "1,30,", "2,,", "Cooltime: it can't be left empty"},
           {"HeroActiveSkillMaster", "id,SkillType,TimeEffect", "1,Default,A", "2,HoldHeal,A",
            "TimeEffect: nothing reads A here: SkillType is HoldHeal"},
           {"WorldMaster", "Key,WorldType,ClearReward", "1,Normal,1", "2,Defence,1",
            "ClearReward: nothing reads 1 here: WorldType is Defence"},
           {"MissileMaster", "MissileId,MoveMissileScript,MoveMissileRepeatTime", "A,Ray_Fire,0.5", "B,Ray_Fire,",
            "MoveMissileRepeatTime: it can't be left empty"},
           {"RewardMaster", "ItemType,Count", "Gem,1", "Gem,", "Count: it can't be left empty"},
           {"RewardMaster", "ItemType,Count", "Gem,1", "Gem,-1", "Count: it can't be below 0"},
           {"HeroSkillMaster", "HeroSkillId,SkillType,SkillId", "A,LastPowerTimeEffect,", "B,SummonPet,",
            "SkillId: it can't be left empty"},
           {"HeroSkillMaster", "SkillType,Param1,Param2", "CooltimeReduce,1,2", "CooltimeReduce,2,77",
            "Param2: there is no 77 in HeroActiveSkillMaster"},
           {"EquipSkillMaster", "id,SkillType,SkillId,RandomAbilityType", "100,Status,A,1", "200,Status,A,1",
            "id: there is no 200 in EquipSkillTableMaster"},
       }) {
    // This replaces the case's own table, but the other tables stay as earlier cases left them,
    // with their wrong rows. Some cases count on it: CooltimeReduce,1,2 finds its 2 because the
    // cases of HeroActiveSkillMaster have left the ids 1 and 2, where the file began with 21. So
    // the order of the cases can't be changed freely.
    Write("Table/" + table + ".csv", columns + "\n" + right + "\n" + wrong + "\n");
    // With a line break in front, the first message too can be searched for by its beginning. That
    // keeps HeroActiveSkillMaster.csv:2 from being found inside L_HeroActiveSkillMaster.csv:2.
    std::string found = "\n" + Build().Found().Text();
    EXPECT_THAT(found, HasSubstr(table + ".csv:3, column " + problem));
    // Only the column in question must go unmentioned in the right row. The cases write just a few
    // columns, so the builder may well have something to say about others.
    EXPECT_THAT(found, Not(HasSubstr("\n" + table + ".csv:2, column " + problem.substr(0, problem.find(':')))));
  }
  std::string found = Build().Found().Text();
  EXPECT_THAT(found, HasSubstr("SpriteAtlas/ItemIcon.xml:2: the icon set has no cut-diamant"));
  EXPECT_THAT(found, Not(HasSubstr("ItemIcon.xml:3")));
}

/// What is wrong only beside other rows: the player would pay for nothing, or the game never come to an end.
TEST_F(ContentBuilderTest, RowsThatDontFitTogetherAreRefused) {
  // Groups 1 and 2 hold the pass items 311 and 312, group 3 the hero 21, group 4 the monthly fee
  // 1, and group 5 nothing but gems. The shop's rows point at these groups by TargetId, and from
  // there it is checked whether a buyer gets what the selling table promises.
  Write("Table/RewardMaster.csv",
        "GroupKey,ItemType,TargetId,Count\n1,Item,311,1\n2,Item,312,1\n3,Character,21,1\n4,MonthlyFee,1,1\n5,Gem,,9\n");
  // Shops 5 and 6 step up to each other, a circle that is told at 6. Shop 7 leads to 6, which
  // isn't shown; 8 has no end but leads to 7, which has one; 10 leads to 4, which isn't paid by
  // Purchase. Shop 9 passes, since 8 is shown, has no end and is paid the same way. Shop 5 also
  // shares its purchase key with shop 2, whose TargetId is 2 and not 5.
  Write("Table/ShopMaster.csv",
        "ShopId,Type,TargetId,FirstReward,purchase_key_and,StepUp,IsShow,end,pay_type\n"
        "1,Pass,1,,hollow_golden_pass,,\n2,Pass,2,,hollow_royal_pass,,\n3,Character,3,,,,\n4,MonthlyFee,4,5,,,\n"
        "5,Step,5,,hollow_royal_pass,6,,,Purchase\n6,Step,5,,,5,,,Purchase\n"
        "7,Step,5,,,6,1,2027/02/01 00:00:00,Purchase\n8,Step,5,,,7,1,,Purchase\n"
        "9,Step,5,,,8,1,2027/03/01 00:00:00,Purchase\n10,Step,5,,,4,,,Purchase\n");
  // Pass 1 is right: shop 1 gives 311 and shop 2 gives 312. Pass 2 expects 311 from shop 2, and
  // pass 3 expects 312 from shop 1. Pass 4 has an item that is in no reward group. Pass 5 names no
  // shop, but its 311 is in a group, so that column passes.
  Write("Table/EventPassMaster.csv",
        "Key,PassItemId,ShopId,PassItemId2,ShopId2\n1,311,1,312,2\n2,311,2,,\n3,,,312,1\n4,313,,,\n5,311,,,\n");
  // NeedPoint has to rise within a group, so 10, 30, 30 fails at the third row, and an empty one
  // fails against 0. What a row may use depends on its pass: pass 3 has no PassItemId, so Pass is
  // refused there, and pass 2 has no PassItemId2, so nothing reads its RewardGold2.
  Write("Table/EventPassRewardMaster.csv",
        "GroupKey,Index,NeedPoint,RewardGoldType,RewardGold2,RewardGoldType2\n"
        "1,1,10,Pass,1,Pass2\n1,2,30,Pass,,\n1,3,30,Pass,,\n3,1,,Pass,,\n2,1,5,Ads,1,Pass2\n2,1,6,Ads,,\n");
  Write("Table/HeroMaster.csv", "id,ShopId\n21,3\n31,3\n");
  // Shop 4 points at group 4, which holds the fee, but its FirstReward is group 5, which holds
  // only gems. The fee therefore doesn't count as given by this shop.
  Write("Table/MonthlyFeeMaster.csv", "Key,ShopId\n1,4\n");
  // The ranks have to join without overlap or gap. 2 to 10 and 10 to 20 both claim rank 10, and
  // after 20 the next row begins at 30, so 21 is the first rank left out.
  Write("Table/RankRewardMaster.csv", "Key,rank_min,rank_max\nPVP,1,1\nPVP,2,10\nPVP,10,20\nPVP,30,99\n");
  // Missions belong together by MissionId / 100 in whole numbers. 100, 101 and 102 all give 1 and
  // need the same Start, which 102 misses by one millisecond. 200 gives 2, so it may start at a
  // time of its own.
  Write("Table/MissionMaster.csv",
        "MissionId,Category,Group,index,Start,End\n100,Period,,9,1800000000005,1800000000009\n"
        "101,Period,,4,1800000000005,1800000000009\n102,Period,,4,1800000000006,1800000000009\n"
        "200,Period,,1,1800000000007,1800000000009\n");
  Write("Table/StageBattleMaster.csv", "World,GroupId\n1,1\n2,1\n");
  // Index is looked up as the GroupId of the same World. World 1 has only group 1 in
  // StageBattleMaster, so its row with Index 2 leads nowhere.
  Write("Table/WorldMaster.csv",
        "Key,World,WorldType,Index,Difficulty\n1,1,Normal,1,\n2,1,Normal,2,\n3,2,Normal,1,1\n");
  // Enemies bring others by SummonKey and by DestroyClone, and circles are looked for across both.
  // Slime clones itself through Split, and Witch summons herself through Coven. Spider leads
  // through Hatch to Ogre and on through Guards to Slime: that path runs into a circle without
  // being part of it, so neither Hatch nor Guards may be told of.
  Write("Table/EnemyMaster.csv",
        "Key,SpecialSkill1,SummonKey\nOgre,,Guards\nSlime,Split,\nSpider,Hatch,\nWitch,,Coven\n");
  Write("Table/EnemySummonMaster.csv", "Key,Monster1,Monster2\nGuards,Slime,\nCoven,Spider,Witch\n");
  Write("Table/EnemySpecialSkillMaster.csv",
        "Key,SkillType,TargetId\nSplit,DestroyClone,Slime\nHatch,DestroyClone,Ogre\n");
  Write("Table/MissileScriptMaster.csv", "Key,MissileId\nBolt,Bolt\nSparks,Spark\nRain,Drop\n");
  Write("Table/MissileMaster.csv",
        "MissileId,DestroyMissileScript,MoveMissileScript,CheckOverlapDamageBySameMissile\n"
        "Bolt,Sparks,,1\nSpark,,Rain,1\nDrop,Sparks,Rain,\n");
  // Chill adds Slow, which adds nothing, so that chain ends. Rage adds itself.
  Write("Table/TimeEffectMaster.csv", "SkillId,AddSkillId\nChill,Slow\nSlow,\nRage,Rage\n");

  std::string found = Build().Found().Text();
  // Texts with a line break at the end have to match up to the end of the message; the others
  // leave the rest of it open.
  for (const char* problem : {
           "EventPassMaster.csv:3, column ShopId: who buys this doesn't get PassItemId 311\n",
           "EventPassMaster.csv:4, column ShopId2: who buys this doesn't get PassItemId2 312\n",
           "EventPassMaster.csv:5, column Key: there is no 4 in EventPassRewardMaster.GroupKey\n",
           "EventPassMaster.csv:5, column PassItemId: there is no 313 in RewardMaster.TargetId",
           "EventPassRewardMaster.csv:4, column NeedPoint: it has to be above 30\n",
           "EventPassRewardMaster.csv:5, column NeedPoint: it has to be above 0\n",
           "EventPassRewardMaster.csv:5, column RewardGoldType: Pass is none of Ads, Free\n",
           "EventPassRewardMaster.csv:6, column RewardGold2: nothing reads 1 here\n",
           "EventPassRewardMaster.csv:7, column Index: 1 stands in line 6 too\n",
           "HeroMaster.csv:3, column ShopId: who buys this doesn't get id 31\n",
           "MonthlyFeeMaster.csv:2, column ShopId: who buys this doesn't get Key 1\n",
           "ShopMaster.csv:6, column TargetId: line 3 has 2 and the same purchase_key_and\n",
           "ShopMaster.csv:7, column StepUp: 5 leads back here, and so on without an end\n",
           "ShopMaster.csv:8, column StepUp: there is no 6 in ShopMaster with IsShow 1\n",
           "ShopMaster.csv:9, column StepUp: there is no 7 in ShopMaster without end\n",
           "ShopMaster.csv:11, column StepUp: there is no 4 in ShopMaster with pay_type Purchase\n",
           "RankRewardMaster.csv:4, column rank_min: 10 belongs to the row before as well\n",
           "RankRewardMaster.csv:5, column rank_min: a gap: 21 is missing before it\n",
           "MissionMaster.csv:4, column Start: line 2 has 1800000000005 and the same MissionId / 100\n",
           "EnemySpecialSkillMaster.csv:2, column TargetId: Slime leads back here, and so on without an end\n",
           "EnemySummonMaster.csv:3, column Monster2: Witch leads back here, and so on without an end\n",
           "WorldMaster.csv:3, column Index: there is no 1 in StageBattleMaster.World with GroupId 2\n",
           "MissileMaster.csv:4, column MoveMissileScript: Rain leads back here, and so on without an end\n",
           "MissileMaster.csv:3, column CheckOverlapDamageBySameMissile: its hits count as one, but it comes of "
           "MissileMaster.csv:2 and of MissileMaster.csv:4\n",
           "TimeEffectMaster.csv:4, column AddSkillId: Rage leads back here, and so on without an end\n",
       }) {
    EXPECT_THAT(found, HasSubstr(problem));
  }
  for (const char* fine :
       {"EventPassMaster.csv:2, column ShopId", "EventPassMaster.csv:6, column PassItemId",
        "ShopMaster.csv:10, column StepUp", "HeroMaster.csv:2, column ShopId", "MissionMaster.csv:2, column index",
        "MissionMaster.csv:5, column Start", "EnemySummonMaster.csv:2", "WorldMaster.csv:2, column Index",
        "WorldMaster.csv:4, column Index", "EnemySpecialSkillMaster.csv:3, column TargetId",
        "MissileMaster.csv:2, column DestroyMissileScript", "MissileMaster.csv:2, column CheckOverlap",
        "TimeEffectMaster.csv:2, column AddSkillId"})
    EXPECT_THAT(found, Not(HasSubstr(fine)));
}

TEST_F(ContentBuilderTest, BossesAndGoalsOutOfReachAreRefused) {
  // The numbers under Monster1 and Monster2 in StageWaveMaster mean the columns MonsterN of the
  // stage that uses the wave. 10 is thus Ogre, the boss by its Grade, in all five stages. 3 is
  // Slime, except in the stage of King, where it is Slime or Ogre. Pit's stage is the only one
  // with a TargetMonsterKill.
  Write("Table/StageBattleMaster.csv",
        "World,StageWaveKey,TargetMonsterKill,Timeout,MaxSpawnCount,Monster3,Monster10\n1,Rush,,120,14,Slime,Ogre\n"
        "2,Late,,120,14,Slime,Ogre\n3,Pit,5,120,14,Slime,Ogre\n4,King,,120,14,Slime/"
        "Ogre,Ogre\n5,Once,,120,14,Slime,Ogre\n");
  Write("Table/EnemyMaster.csv", "Key,Grade\nSlime,Normal\nOgre,Boss\n");
  // Rush brings the boss alone in group 8, which passes, but in group 9 together with others,
  // which fails in both rows. Late waits for 9999 kills and is refused; Pit may do so, as its
  // stage has a goal of 5 kills. ClearGroup needs a group under the same Key: Pit has 9, while 8
  // exists only for Rush. King's group 5 may draw Ogre and so needs a limit, but the same row for
  // Rush draws only Slime.
  Write("Table/StageWaveMaster.csv",
        "Key,Group,ConditionType,ConditionValue,LimitCount,Monster1,Monster2\n"
        "Rush,8,Always,,,10,\nRush,9,KillOver,10,,1,10\nRush,9,KillOver,10,1,1,\nLate,9,KillOver,9999,1,10,\n"
        "Pit,9,KillOver,9999,,10,\nPit,2,ClearGroup,9,1,1,\nPit,3,ClearGroup,8,1,1,\n"
        "Pit,4,ClearGroup,,1,1,\nKing,9,Always,,1,10,\nKing,5,Always,,,3,\nRush,5,Always,,,3,\n"
        "Once,9,NotStartGroup,9,,10,\n");
  // Worlds 1 and 2 make 20 the highest stage goal, and 201, which has a Difficulty, doesn't raise
  // it. A goal of 20 passes and 21 fails, for missions and for the condition Stage alike. Ascend
  // isn't held to this limit and may have 21.
  Write("Table/WorldMaster.csv", "Key,WorldType,Difficulty,Index\n1,Normal,,1\n2,Normal,,2\n201,Normal,1,1\n");
  // Each goal has its own limit. A UserLevel pass may need 50 points but not 51, while the
  // MonsterKill pass may need 51. A mission for a character's level goes by MaxCharacterLevel and
  // not by the 60 of MaxGrowLevel, so 120 passes and 121 fails.
  Write("Table/GlobalConfigMaster.csv", "Key,ValueString\nMaxCharacterLevel,120\nMaxGrowLevel,60\nUserLevelMax,50\n");
  Write("Table/ContentsControlMaster.csv", "Id,Condition,Param1\n1,Stage,20\n2,Stage,21\n3,Ascend,21\n");
  Write("Table/EventPassMaster.csv", "Key,EventType\n1,UserLevel\n2,MonsterKill\n");
  Write("Table/EventPassRewardMaster.csv", "GroupKey,Index,NeedPoint\n1,1,50\n1,2,51\n2,1,51\n");
  Write("Table/MissionMaster.csv",
        "MissionId,MissionType,TargetValue,Param\n1,StageClearTarget,20,\n2,StageClearTarget,21,\n"
        "3,CharacterLevelUp,1,120\n4,CharacterLevelUp,1,121\n");

  std::string found = Build().Found().Text();
  for (const char* problem :
       {"StageWaveMaster.csv:3, column LimitCount: without one the boss counts as beaten before it comes\n",
        "StageWaveMaster.csv:4, column Group: the boss counts as beaten with this wave: it needs a group of its own\n",
        "StageWaveMaster.csv:5, column ConditionValue: so many never come in the time of a stage\n",
        "StageWaveMaster.csv:8, column Key: there is no 8 in StageWaveMaster.Group with Key Pit\n",
        "StageWaveMaster.csv:9, column ConditionValue: it can't be left empty\n",
        "StageWaveMaster.csv:11, column LimitCount: without one the boss counts as beaten before it comes\n",
        "MissionMaster.csv:3, column TargetValue: it can't be reached: the most is 20, by WorldMaster.Key with",
        "ContentsControlMaster.csv:3, column Param1: it can't be reached: the most is 20",
        "EventPassRewardMaster.csv:3, column NeedPoint: it can't be reached: the most is 50",
        "MissionMaster.csv:5, column Param: it can't be reached: the most is 120, by GlobalConfigMaster.ValueInt "
        "with Key MaxCharacterLevel\n"})
    EXPECT_THAT(found, HasSubstr(problem));
  for (const char* fine :
       {"StageWaveMaster.csv:2, column LimitCount", "StageWaveMaster.csv:6, column LimitCount",
        "StageWaveMaster.csv:6, column ConditionValue", "StageWaveMaster.csv:7, column Key",
        "StageWaveMaster.csv:10, column LimitCount", "StageWaveMaster.csv:12, column LimitCount",
        "StageWaveMaster.csv:13, column LimitCount", "MissionMaster.csv:2, column TargetValue",
        "MissionMaster.csv:4, column Param", "ContentsControlMaster.csv:2, column Param1",
        "ContentsControlMaster.csv:4, column Param1", "EventPassRewardMaster.csv:2, column NeedPoint",
        "EventPassRewardMaster.csv:4, column NeedPoint"})
    EXPECT_THAT(found, Not(HasSubstr(fine)));
}

TEST_F(ContentBuilderTest, RowsThatNobodyMeetsAreRefused) {
  // A name in a remark doesn't count, so CoinDrop is told of. A name that is put together counts
  // by its fixed beginning, which keeps EquipGradeColor_9. The other way round, code that asks for
  // a row that isn't there is told by its own line, as with ASK_BY and MaxCoins; MaxGems is let
  // off, since that call brings a value to fall back on.
  Write("Code/battle/Shots.cpp",
        "// E_GlobalConfig::CoinDrop\n"
        "auto size = E_GlobalConfig::DropIconSize;\n"
        "auto color = \"EquipGradeColor_\" + std::to_string(grade);\n"
        "auto buttons = Localize::Get(\"ASK_BUY\") + Localize::Get(\"ASK_BY\") + Localize::Get(\"TIP_\" + kind);\n"
        "auto most = GlobalConfigMaster::GetInt(\"MaxCoins\") + GlobalConfigMaster::GetInt(\"MaxGems\", 9);\n");
  // Names count only in functions that something calls. Sum calls Tax, but nothing calls Sum, so
  // TaxRate is told of. Base is called by Fee, whose body is in the header, and that is enough for
  // BasePrice and SaleRate.
  Write("Code/battle/Price.h", "struct Price { int Sum(); int Tax(); int Fee() { return Base(); } int Base(); };");
  Write("Code/battle/Price.cpp",
        "int Price::Tax() {  // SaleRate\n  return E_GlobalConfig::TaxRate;\n}\n"
        "int Price::Sum() { return Tax(); }\n"
        "int Price::Base() { return E_GlobalConfig::BasePrice + E_GlobalConfig::SaleRate; }\n");
  // MaxCoin stands here in the tools folder, and in battle/Shots.cpp only as a part of MaxCoins.
  // Neither counts as naming the row.
  Write("Code/tools/Shots.cpp", "MaxCoin");
  // An entry without a table or enum takes that of the entry before it in the cell, as the message
  // on EnemyMaster.Key=Bat&SummonKey=Few shows. A gap that has closed must leave the list: Bat
  // does walk and does summon Few, but it doesn't fly, so that entry may stay. Kept lists purchase
  // keys that have to stay in ShopMaster: gems is there, coins has gone, and stars is sold without
  // being listed.
  Write("Gaps.csv",
        "What,Names,Why\n"
        "Kind,E_EnemyGrade.Boss E_MoveType.Walk,not yet\n"
        "Value,EnemyMaster.Key=Bat&MoveType=Flying Key=Bat&SummonKey=Few,not yet\n"
        "Kept,ShopMaster.gems coins,somebody has paid\n");
  Write("Prefab/Popup/Shop.xml", "<Text key='ASK_BUY'/>");
  // Being shown in the gallery doesn't count as a use, so Owl is still told of as named by
  // nothing.
  Write("Prefab/Gallery/Birds.xml", "<Use prefab='Monster/Owl'/>");
  Write("Table/GlobalConfigMaster.csv",
        "Key\nCoinDrop\nDropIconSize\nEquipGradeColor_9\nMaxCoin\nTaxRate\nBasePrice\nSaleRate\n");
  Write("Table/LocalizeMaster.csv", "Key\nASK_BUY\nASK_SELL\nEnemy_Bat\n");
  Write("Table/EnemyMaster.csv", "Key,NameKey,SummonKey,MoveType\nBat,Enemy_Bat,Few,Walk\nOwl,,,\n");
  // Bat and Few name each other, which is enough to keep both. Many names Bat but is itself named
  // by nothing.
  Write("Table/EnemySummonMaster.csv", "Key,Monster1\nFew,Bat\nMany,Bat\n");
  Write("Table/ShopMaster.csv", "ShopId,purchase_key_and\n1,gems\n2,stars\n3,\n");

  // The second argument is the folder with the code. Messages give the files in it by their path
  // below that folder, as in battle/Shots.cpp:4.
  ContentBuilder builder(content, content + "/Code");
  std::string found = builder.Found().Text();
  for (const char* row :
       {"GlobalConfigMaster.csv:2, column Key: nothing names CoinDrop",
        "GlobalConfigMaster.csv:5, column Key: nothing names MaxCoin",
        "GlobalConfigMaster.csv:6, column Key: nothing names TaxRate",
        "LocalizeMaster.csv:3, column Key: nothing names ASK_SELL", "EnemyMaster.csv:3, column Key: nothing names Owl",
        "EnemySummonMaster.csv:3, column Key: nothing names Many", "no row is of the kind E_EnemyGrade.All",
        "ShopMaster.csv: no row has the purchase_key_and coins any more: somebody has paid",
        "ShopMaster.csv:3, column purchase_key_and: list stars as Kept in Gaps.csv",
        "Gaps.csv:2: Kind E_MoveType.Walk is no gap any more",
        "Gaps.csv:3: Value EnemyMaster.Key=Bat&SummonKey=Few is no gap any more",
        "battle/Shots.cpp:4: LocalizeMaster has no row ASK_BY\n",
        "battle/Shots.cpp:5: GlobalConfigMaster has no row MaxCoins\n"}) {
    EXPECT_THAT(found, HasSubstr(row));
  }
  // Bat and Few are searched for with "names" in front, because the message about the closed gap
  // rightly contains both words.
  for (const char* name : {"DropIconSize", "EquipGradeColor_9", "BasePrice", "SaleRate", "ASK_BUY", "Enemy_Bat",
                           "names Bat", "names Few", "gems", "E_EnemyGrade.Boss", "MaxGems", "MoveType=Flying"}) {
    EXPECT_THAT(found, Not(HasSubstr(name)));
  }
}

TEST_F(ContentBuilderTest, ColumnsThatChangeNothingAreRefused) {
  // FIELDS lists every member, so standing in that list can't count as being read, or Critical
  // would pass. IsVehicle passes by Rolls, a method of the row itself.
  Write("Code/master/stage/EnemyMaster.h",
        "struct EnemyMaster {\n  int HpMin, HpMax, Def, Critical, Scale, IsVehicle;\n"
        "  FIELDS(HpMin, HpMax, Def, Critical, Scale, IsVehicle)\n  bool Rolls() const { return IsVehicle == 1; }\n};");
  Write("Code/master/hero/HeroMaster.h", "struct HeroMaster {};");
  // The template names no table. Its Scale has to count for EnemyMaster all the same, whose header
  // Enemy.h includes beside this one.
  Write("Code/battle/Size.h", "template <class Row> float SizeOf(const Row& row) { return row.Scale; }");
  Write("Code/battle/Enemy.h", "#include \"master/stage/EnemyMaster.h\"\n#include \"battle/Size.h\"\n");
  Write("Code/battle/Enemy.cpp",
        "#include \"battle/Enemy.h\"\nint hp = row->HpMin + row.HpMax + row.Def;  // row.Critical");
  // This file includes only HeroMaster, so its row.Critical isn't a reading of EnemyMaster's
  // column. The one in Enemy.cpp is in a remark, and so Critical is told of.
  Write("Code/battle/Hero.cpp", "#include \"master/hero/HeroMaster.h\"\nint chance = row.Critical + RotationSpeed;");
  // Def is read in Enemy.cpp, but as it is listed as Idle, a filled cell is refused with the
  // reason given here. Column lists what the code reads and the table doesn't have. HpMax still
  // fits that; HpMin is in the table by now, and RotationSpeed isn't read from an enemy's row.
  Write("Gaps.csv",
        "What,Names,Why\n"
        "Idle,EnemyMaster.Def AI,it only shines\n"
        "Column,EnemyMaster.HpMax HpMin RotationSpeed,not yet\n");
  Write("Table/EnemyMaster.csv",
        "Key,HpMin,Def,Critical,Scale,IsVehicle,AttackMin,AttackMax\nBat,1,,,1,1,,\nOwl,1,2,3,1,1,4,2 * AttackMin\n");

  std::string found = ContentBuilder(content, content + "/Code").Found().Text();
  for (const char* problem : {"EnemyMaster.csv:3, column Critical: nothing reads this column\n",
                              "EnemyMaster.csv:3, column Def: nothing reads this column: it only shines",
                              "EnemyMaster.csv:3, column AttackMax: nothing reads this column",
                              "EnemyMaster.csv:1: no code reads the column RotationSpeed: list it as Idle",
                              "Gaps.csv:3: Column EnemyMaster.HpMin is no gap any more",
                              "Gaps.csv:3: Column EnemyMaster.RotationSpeed is no gap any more"}) {
    EXPECT_THAT(found, HasSubstr(problem));
  }
  for (const char* name : {"HpMax", "Scale", "IsVehicle", "AttackMin", "AI"})
    EXPECT_THAT(found, Not(HasSubstr("column " + std::string(name))));
}

TEST_F(ContentBuilderTest, KindsByWhichNothingHappensAreRefused) {
  // Heal, Star and Mana count as carried out, being cases under the using enum. The other words
  // only look like kinds: Treasure is a method of item, Item a plain call, BigCoin belongs to
  // another enum, Thunder is a string, and Boom and Freeze stand in a remark.
  Write("Code/battle/rules/BattleTallyWiring.cpp",
        "void PickUp() {\n"
        "  using enum E_BattleFieldDropType;\n"
        "  switch (type) {\n"
        "    case Heal: case Star: return;\n"
        "    case Mana: item.Treasure(); Item(); E_ItemType::BigCoin; \"Thunder\";  // Boom, and (Freeze)\n"
        "  }\n}\n");
  // Magnet is named with its enum here, but outside battle. It is told of twice: at the row that
  // uses it, and as a kind without code.
  Write("Code/domain/Drops.cpp", "E_BattleFieldDropType::Magnet;");
  // Boom is listed as Uncoded, yet a row uses it, so that row is refused. Mana has its case by
  // now, so its entry is out of date. Star has a case too, but as it is listed as Idle, its row is
  // refused with the reason given here.
  Write("Gaps.csv",
        "What,Names,Why\n"
        "Uncoded,E_BattleFieldDropType.Boom Mana,not yet\n"
        "Idle,E_BattleFieldDropType.Star,it only shines\n");
  Write("Table/BattleFieldDropMaster.csv", "id,Type\n1,Heal\n2,Boom\n3,Star\n4,Magnet\n");

  std::string found = ContentBuilder(content, content + "/Code").Found().Text();
  for (const char* problem : {"BattleFieldDropMaster.csv:3, column Type: nothing happens by the kind Boom",
                              "BattleFieldDropMaster.csv:4, column Type: nothing happens by the kind Star: it only",
                              "BattleFieldDropMaster.csv:5, column Type: nothing happens by the kind Magnet",
                              "Gaps.csv:2: Uncoded E_BattleFieldDropType.Mana is no gap any more",
                              "no row is of the kind E_BattleFieldDropType.Mana"}) {
    EXPECT_THAT(found, HasSubstr(problem));
  }
  for (const char* name : {"Magnet", "Freeze", "Treasure", "Item", "BigCoin", "Thunder"})
    EXPECT_THAT(found, HasSubstr("no code carries out the kind E_BattleFieldDropType." + std::string(name) +
                                 ": its class or case is missing in battle/"));
  // Heal has a case and a row and is in neither list, so no message may contain it.
  EXPECT_THAT(found, Not(HasSubstr("Heal")));
}

TEST_F(ContentBuilderTest, RowsFollowFromRulesAndReadAsTheGameReadsThem) {
  // A heading that begins with # marks a column of remarks. Health has Index in its formula, so
  // its value depends on the row that uses it: at Index 3 it is 100 * 1.5^2 = 225.
  Write("Table/Tunings.csv", "Name,Value,# why\nGrowth,1.5,\nHealth,100 * Growth^(Index-1),grows with the world\n");
  // 1..2 and 1|2..3 combine to 2 * 3 = 6 rows, and the last line adds the seventh. Its formula is
  // in quotes because it contains commas. At Index 3, 225 * 1.1 is 247.5, which rounds to 250 in
  // steps of 5, and pick gives its third value, 1: together 251.
  Write("Table/StageBattleExtraWaveMaster.csv",
        "Index,ConditionValue,Key,# remark\n"
        "# waves\n"
        "1..2,1|2..3,wave_{Index:D2}{0},by hand\n"
        "3,\"round(Health * 1.1, 5) + pick(Index, 0, 0, 1)\",last,\n");
  ContentBuilder builder = Build();
  ASSERT_EQ(builder.Found().Text(), "");
  ASSERT_TRUE(builder.Write(Files::DataFolder()));

  // Tables that were loaded before would otherwise be served again instead of the files just
  // written.
  MasterLoader::ClearCacheAll();
  auto rows = StageBattleExtraWaveMaster::GetList();
  ASSERT_EQ(rows.Count(), 7);
  // The table has no id column, so the rows are numbered from 1 and the sixth gets 6.
  EXPECT_EQ(rows[5]->id, 6);
  EXPECT_EQ(rows[5]->Index, 2);
  EXPECT_EQ(rows[5]->ConditionValue, 3);
  // {Index:D2} is filled in with two digits, while {0} is no column's name and stays in the text
  // for the game.
  EXPECT_EQ(rows[5]->Key, "wave_02{0}");
  EXPECT_EQ(rows[6]->ConditionValue, 251);
  EXPECT_TRUE(EnemyMaster::GetDictionary());  // there without rows
}

TEST_F(ContentBuilderTest, OnlyWhatChangedIsWrittenAndGetsANewVersion) {
  // Gives the versions of the wave table, the enemy table and the list itself, in the order that
  // the last check expects. On the way it makes sure that each table's Md5 in the list is that of
  // its file on disk.
  auto versions = [&] {
    std::vector<int> result;
    auto list = MessagePack::Read<Map<std::string, Ref<MasterListEntry>>>(
        *Files::Read(Files::DataFolder() + "/Master/" + MasterListEntry::FileName));
    for (auto path : {MasterLoader::PathOf("StageBattleExtraWaveMaster"), MasterLoader::PathOf("EnemyMaster")}) {
      auto entry = list[std::filesystem::path(path).filename()];
      EXPECT_EQ(entry->Md5, Ciphers::ToHex(Ciphers::Md5(*Files::Read(path))));
      result.push_back(entry->Version);
    }
    result.push_back(list[MasterListEntry::FileName]->Version);
    return result;
  };
  // Writing any file again would move the newest time in the folder, so this one value is enough
  // to show that a second build left them all alone.
  auto lastWrite = [&] {
    std::filesystem::file_time_type last{};
    for (auto& file : std::filesystem::directory_iterator(Files::DataFolder() + "/Master")) {
      last = std::max(last, file.last_write_time());
    }
    return last;
  };

  Write("Table/StageBattleExtraWaveMaster.csv", "Index\n10\n");
  ASSERT_TRUE(Build().Write(Files::DataFolder()));
  auto first = versions();

  auto before = lastWrite();
  ASSERT_TRUE(Build().Write(Files::DataFolder()));
  EXPECT_EQ(lastWrite(), before);

  // Changing one cell from 10 to 11 raises the version of this table and also that of the list,
  // which holds the table's new Md5. EnemyMaster has no CSV here and is written without rows both
  // times, so its version stays.
  Write("Table/StageBattleExtraWaveMaster.csv", "Index\n11\n");
  ASSERT_TRUE(Build().Write(Files::DataFolder()));
  // The outer parentheses keep the commas inside the braces from splitting the macro's arguments.
  EXPECT_EQ(versions(), (std::vector{first[0] + 1, first[1], first[2] + 1}));
}
