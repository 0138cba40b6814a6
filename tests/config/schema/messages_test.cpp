/*
 * Tests the helpers around protobuf messages: finding types by name, reading and writing JSON and
 * bytes, comparing and cloning, and deriving property and enum names. The fixture diverts the log
 * into a list, because several faults show only there and not in the returned value. The typed and
 * the named readers treat faulty input differently, and the tests pin down both: for broken bytes
 * the typed one logs and returns what it has read, while the named one throws.
 */
#include "config/messages.h"

#include <gmock/gmock.h>
#include <google/protobuf/descriptor.h>

#include "common_struct.pb.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "orvane/orvservice/locale/locale.pb.h"
#include "orvane/zarn/public/world/world.pb.h"

namespace zarn {
namespace {

using google::protobuf::Descriptor;
using google::protobuf::DescriptorPool;
using google::protobuf::Message;
using orvane::zarn::world::Status;
using orvane::zarn::world::UserSummary;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class MessagesTest : public testing::Test {
 protected:
  MessagesTest() {
    // The sink holds this, so the destructor has to put the old one back before the fixture is
    // gone.
    oldSink = SetLogSink([this](LogLevel, std::string_view tag, std::string_view message) {
      log.push_back(std::string(tag) + ": " + std::string(message));
    });
  }
  ~MessagesTest() override { SetLogSink(oldSink); }

  std::vector<std::string> log;

 private:
  LogSink oldSink;
};

TEST_F(MessagesTest, TypesAreFoundByFullNameOrEnding) {
  // An exact full name wins over an ending, as with Heartbeat. Otherwise the first type whose full
  // name ends in the text is taken, even if the text starts in the middle of a word:
  // "Auth.get.res" finds ApiAuth.get.res.
  const std::pair<const char*, const char*> cases[] = {
      {"STFesActor", "STFesActor"},
      {"orvane.zarn.world.ApiAuth.get.res", "orvane.zarn.world.ApiAuth.get.res"},
      {"ApiAuth.get.res", "orvane.zarn.world.ApiAuth.get.res"},
      {"Heartbeat", "Heartbeat"},                            // not the frame relay's, which ends like this
      {"httpkit.Response", "orvane.orvkit.httpkit.Response"},
      {"Response", "orvane.orvkit.httpkit.Response"},        // the first of many
      {"Auth.get.res", "orvane.zarn.world.ApiAuth.get.res"}, // no matter where a part of the name begins
      {"HeroConfigFixedPoint", "HeroConfigFixedPoint"},
  };
  for (const auto& [name, found] : cases) {
    const Descriptor* type = ProtoExtension::GetTypeByName(name);
    ASSERT_TRUE(type) << name;
    EXPECT_EQ(type->full_name(), found) << name;
    EXPECT_EQ(ProtoExtension::CreateByName(name)->GetDescriptor(), type);
  }
  // The last name does exist as a descriptor, the entry type that protobuf makes for a map field,
  // but it is not handed out.
  for (const char* name : {"", "STFesActors", "STFesActor.", "orvane.zarn.world.Status.DescriptionsEntry"}) {
    EXPECT_FALSE(ProtoExtension::GetTypeByName(name)) << name;
    EXPECT_FALSE(ProtoExtension::CreateByName(name)) << name;
    EXPECT_FALSE(ProtoExtension::FromData(name, "")) << name;
    EXPECT_FALSE(ProtoExtension::FromJson(name, "{}")) << name;
  }
}

TEST_F(MessagesTest, JsonHoldsDefaultsAndMayHoldMore) {
  UserSummary summary;
  summary.set_name("n");
  // Plain fields are written even if they were never set, as userid and head are here, while the
  // unset avatar message is left out.
  EXPECT_EQ(ProtoExtension::ToJson(summary), R"({"userid":"","name":"n","head":0})");

  auto read = ProtoExtension::FromJson<UserSummary>(R"({"name": "n", "colour": {"red": 1}})");
  ASSERT_TRUE(read);
  EXPECT_TRUE(AreEqual(*read, summary));
  EXPECT_THAT(log, IsEmpty());

  EXPECT_FALSE(ProtoExtension::FromJson<UserSummary>(R"({"name": "n")"));
  // With broken JSON the typed reader gives null, but the named one gives a message without
  // content: the name that stood before the bad head is dropped too.
  std::shared_ptr<Message> empty = ProtoExtension::FromJson("UserSummary", R"({"name": "n", "head": "x"})");
  ASSERT_TRUE(empty);
  EXPECT_EQ(empty->ByteSizeLong(), 0u);
  EXPECT_THAT(log, ElementsAre(HasSubstr("Proto: orvane.zarn.world.UserSummary"), HasSubstr("Proto: ")));
}

TEST_F(MessagesTest, BrokenDataKeepsWhatStoodBeforeTheFault) {
  UserSummary summary;
  summary.set_userid("user");
  summary.set_head(300);
  summary.set_name("name");
  std::string data = ProtoExtension::ByteString(summary);
  for (size_t cut = 0; cut < data.size(); ++cut) {
    log.clear();
    auto read = ProtoExtension::FromData<UserSummary>(data.substr(0, cut));
    // userid takes a tag, a length and 4 letters, 6 bytes in all. head takes a tag and two bytes
    // for 300, which ends at 9. A cut at such a place leaves a valid shorter message, so nothing
    // is logged.
    bool isWhole = cut == 0 || cut == 6 || cut == 9;  // between two fields
    EXPECT_EQ(log.empty(), isWhole) << cut;
    EXPECT_EQ(read->userid() == "user", cut >= 6) << cut;
    EXPECT_EQ(read->head(), cut >= 9 ? 300 : 0) << cut;
    if (!isWhole) EXPECT_THROW(ProtoExtension::FromData("UserSummary", data.substr(0, cut)), MessageError) << cut;
  }
}

TEST_F(MessagesTest, BrokenTextsAreRepairedOnTheWayOutAndIn) {
  // The byte C3 opens a UTF-8 character of two bytes whose second is absent. It is replaced by
  // U+FFFD, which takes three bytes, so the text grows from 4 to 6 and the lengths around it have
  // to grow too.
  const std::string cut = "nam\xC3";
  Status status;
  status.add_params(cut);
  (*status.mutable_descriptions())[cut] = cut;
  std::string written = ProtoExtension::ByteString(status);
  // These bytes never pass ByteString, so they test the repair on reading alone. 1A opens the map
  // entry of 12 bytes, a key and a value of 6 bytes each, and 22 opens params.
  const std::string sent = "\x1A\x0C\x0A\x04" + cut + "\x12\x04" + cut + "\x22\x04" + cut;
  for (const std::string& data : {written, sent}) {
    auto read = ProtoExtension::FromData<Status>(data);
    ASSERT_EQ(read->params_size(), 1);
    EXPECT_EQ(read->params(0), "nam\uFFFD");
    EXPECT_EQ(read->descriptions().at("nam\uFFFD"), "nam\uFFFD");
  }
  auto read = ProtoExtension::FromJson<Status>("{\"params\": [\"" + cut + "\"]}");
  ASSERT_TRUE(read);
  EXPECT_EQ(read->params(0), "nam\uFFFD");
  EXPECT_THAT(log, IsEmpty());
}

TEST_F(MessagesTest, HostileNestingIsRefused) {
  // ResourceChange holds itself in field 3. The innermost text is broken, so that a repair is tried.
  std::string data = "\xFF";
  for (int i = 0; i < 2'000; ++i) {
    std::string length;
    // Lengths are varints: 7 bits at a time, lowest first, with 128 added while more follow. 300
    // becomes 172 and 2. data is never empty here, so at least one byte is written.
    for (size_t rest = data.size(); rest != 0; rest >>= 7)
      length += static_cast<char>((rest & 127) | (rest > 127 ? 128 : 0));
    data = "\x1A" + length + data;
  }
  // The 2,000 levels go far beyond the 100 that protobuf's parser follows by default, and an
  // attempt at repair must not descend without a bound either.
  EXPECT_THROW(ProtoExtension::FromData("orvane.zarn.ResourceChange", data), MessageError);
}

TEST_F(MessagesTest, EqualMessagesHaveEqualBytes) {
  Status a, b;
  // The two maps are filled in opposite orders. Protobuf leaves the order of map entries in its
  // output open, so ByteString has to settle one for the bytes to agree.
  for (int i = 0; i < 50; ++i) {
    (*a.mutable_descriptions())[std::to_string(i)] = "x";
    (*b.mutable_descriptions())[std::to_string(49 - i)] = "x";
  }
  EXPECT_TRUE(AreEqual(a, b));
  EXPECT_EQ(ProtoExtension::ByteString(a), ProtoExtension::ByteString(b));

  std::shared_ptr<Message> copy = CloneMessage(a);
  EXPECT_TRUE(AreEqual(*copy, a));
  (*a.mutable_descriptions())["0"] = "y";
  EXPECT_FALSE(AreEqual(*copy, a));

  UserSummary absent, empty;
  empty.mutable_avatar();
  // A submessage that is present but empty counts as different from an absent one.
  EXPECT_FALSE(AreEqual(absent, empty));
  EXPECT_FALSE(AreEqual(absent, Status()));
  ::STAttr zero, negativeZero;
  negativeZero.set_value(-0.0);
  // The two zeros are equal under ==, yet the messages differ, so this comparison is stricter than
  // one by value.
  EXPECT_FALSE(AreEqual(zero, negativeZero));
}

TEST_F(MessagesTest, PropertiesAreNamedAfterFields) {
  // A letter after an underscore or a digit becomes a capital, as in I18N and
  // Elevator2FRequireTask, and capitals already there are kept. A property that would have the
  // same name as the message it stands in gets an underscore at its end, as in Stat_.
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"orvane.zarn.world.ApiCancelUser.post.req", "client_information", "ClientInformation"},
      {"orvane.zarn.lobby.MatcherState", "groupID", "GroupID"},
      {"MonsterInBossRushConfig", "bornPosition_x", "BornPositionX"},
      {"DialogueCounterpartConf.TyperConf", "i18n", "I18N"},
      {"PlayerBattleTriggerDetail", "OPFunc", "OPFunc"},
      {"LobbySceneMisc", "elevator2f_require_task", "Elevator2FRequireTask"},
      {"orvane.orvservice.locale.Stat", "stat", "Stat_"},
      {"FlowerMisc.Status", "status", "Status_"},
      {"BlessQualityWeight", "bless_quality_weight", "BlessQualityWeight_"},
  };
  for (const auto& [type, field, property] : cases) {
    const auto* descriptor = DescriptorPool::generated_pool()->FindMessageTypeByName(type);
    ASSERT_TRUE(descriptor && descriptor->FindFieldByName(field)) << type << " " << field;
    EXPECT_EQ(PropertyName(*descriptor->FindFieldByName(field)), property);
  }
}

TEST_F(MessagesTest, EnumTexts) {
  // The type's name is dropped from the front of the value's name, also when it is spelled in
  // capitals with underscores. A number without a name comes back as its digits, while an unknown
  // type throws.
  const std::tuple<const char*, int, const char*> cases[] = {
      {"EAttrType", 1, "MaxHp"},
      {"ETerminalType", 12, "MobilexAndroid"},
      {"ETerminalType", 11, "MobilexiOs"},
      {"ETerminalType", 101, "PcxEngineEditor"},
      {"ETerminalType", 102, "PcxOsx"},
      {"EOSType", 10, "IOs"},
      {"EOSType", 11, "MacOs"},
      {"EPromptDetailType", 0, "PromptNone"},
      {"orvane.zarn.ResourceType", 1, "Money"},       // RESOURCE_TYPE_MONEY
      {"orvane.zarn.world.Error", 240, "GetCd"},
      {"orvane.orvservice.lobby.Lobby", 17, "MsgSetUserData"},
      {"EAttrType", 4711, "4711"},
  };
  for (const auto& [type, value, text] : cases) EXPECT_EQ(EnumText(type, value), text);
  EXPECT_EQ(EnumText(*DescriptorPool::generated_pool()->FindEnumValueByName("EAttrType_ElementDamAddRatio_All")),
            "ElementDamAddRatioAll");
  EXPECT_THROW(EnumText("EAttrTypes", 1), ArgumentError);
}

}  // namespace
}  // namespace zarn
