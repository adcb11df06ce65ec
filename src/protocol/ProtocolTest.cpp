/*
 * Checks the protocol against fixed bytes, names and counts, because a round trip alone would
 * still succeed if both directions changed alike. Many messages are written in protobuf's text
 * format and built by Make. The tests go from the wire form through names and JSON to the route
 * table, sealed bodies and socket frames. Each builds its own data and depends on no other.
 */
#include <google/protobuf/text_format.h>
#include <google/protobuf/util/message_differencer.h>
#include <gtest/gtest.h>

#include "engine/core/Bytes.h"
#include "engine/core/Json.h"
#include "protocol/APIConfig.h"
#include "protocol/AnalyticsEnums.h"
#include "protocol/Body.h"
#include "protocol/Protocol.h"
#include "protocol/SocketIOPacket.h"
#include "protocol/bi.pb.h"
#include "protocol/error_code.pb.h"
#include "protocol/pellowin_bi.pb.h"
#include "sdk/CommonGameEvent.h"
#include "sdk/ciphers/RC4.h"

namespace {

using google::protobuf::util::MessageDifferencer;

// Decoding no bytes gives an empty message of the named type, which the text then fills, so a case
// needs no generated class.
std::shared_ptr<Protocol::Message> Make(std::string_view name, const std::string& fields) {
  auto message = Protocol::Decode(name, "");
  EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(fields, message.get())) << fields;
  return message;
}

TEST(Protocol, MessagesAreTheBytesThatTheServerKnows) {
  const std::string cats = "0a16" + ToHex("CatSwimmingLeaderBoard");
  const struct {
    const char *name, *fields;
    std::string hex;
  } cases[] = {
      {"CLogin", "device_id: 'abc' platform: PLATFORM_GOOGLE", "0a03616263800103"},
      {"CLogin", "is_facebook_limited_mode: true apple_game_center_timestamp: 1", "d80101980201"},
      {"SLogin", "server_status: MAINTAINING invite_code: 'a'", "4802c2010161"},
      {"SBindApple", "apple_account_id: 'a'", "8a010161"},
      {"CBindFacebook", "is_facebook_limited_mode: true", "1001"},
      {"SGetPlayerProperties", "player_properties {player_type: 1 max_level_id: 5}", "12051001d80205"},
      {"CDeleteAccount", "confirm: true", "0801"},
      {"ExperimentItem", "id: -1", "08ffffffffffffffffff01"},
      {"SGetConfig", "config {}", "4200"},
      {"CGetProfile", "old_version: 5", "1005"},
      {"SUpdateProfile", "profile {}", "1200"},
      {"Personas", "platform: 'a' last_login_date: 1 revenue_ads_total: 1", "2a0161b00201e5020000803f"},
      {"CGetSegmentationConfig", "only_group_config: true", "1801"},
      {"File", "file_data: 'a'", "1a0161"},
      {"WebsocketMessage", "err_no: 4", "3004"},
      {"Request", "c_get_activities {}", "a20400"},
      {"Response", "err_no: NETWORK_ERROR s_unbind_facebook {}", "08055200"},
      {"CGetResActivities", "platform: PLATFORM_GOOGLE version: 7", "08031007"},
      {"ResActivity", "resource_path: 'a' activity_sub_type: 'b'", "4201614a0162"},
      {"BiEventCommon", "session_event {}", "4200"},
      {"BiEventCommon", "common_monetization_i_a_p_event {params: ['', '']}", "82010432003200"},
      {"BiEvent", "common {platform: PLATFORM_GOOGLE campaign_type_code: 2 sequence: 1}", "0a084003d00302e00301"},
      {"SClaimCoupon", "coupon {}", "0a00"},
      {"Gift", "gift_info {}", "3a00"},
      {"LeaderboardData", "leaderboard_type: 'DogHopeLeaderBoard' score: '12' unique_args {key: 'Version' value: '1'}",
       "0a12446f67486f70654c6561646572426f61726412023132220c0a0756657273696f6e120131"},
      {"LeaderboardQueryItem", "leaderboard_type: 'CatSwimmingLeaderBoard' count: 50 update_data {}",
       cats + "18322a00"},
      {"CQuitMultipleLeaderboards", "leaderboard_type_list: 'CatSwimmingLeaderBoard'", cats},
      {"Mail", "extra_info {} validTime: 1", "820100880101"},
      {"SCheckClaimMail", "is_claimed: true mail_id: 'a'", "0801120161"},
      {"Payment", "status: FULFILLED is_test: true localized_price: 'a'", "600268019a010161"},
      {"SGetShopConfig", "shop_sale_configs {} shop_sale_configs {}", "12001200"},
      {"CSendUserComplainMessage", "message {}", "0a00"},
  };
  // Each case is written and read back. In the first, 0a is field 1 with a length, 03 the length
  // of abc, 80 01 field 16 as a number and the last 03 PLATFORM_GOOGLE.
  for (auto& [name, fields, hex] : cases) {
    const auto message = Make(name, fields);
    EXPECT_EQ(ToHex(Protocol::Encode(*message)), hex) << name;
    EXPECT_TRUE(MessageDifferencer::Equals(*Protocol::Decode(name, FromHex(hex)), *message)) << name;
  }
  // Field 1 is unknown to SBindApple, whose apple_account_id is field 17, but it is kept and
  // written out again.
  EXPECT_EQ(ToHex(Protocol::Encode(*Protocol::Decode("SBindApple", FromHex("0a0161")))), "0a0161");  // not its field
  EXPECT_THROW(Protocol::Decode("SNothing", ""), std::runtime_error);
  // Field 2 promises five bytes and none follow.
  EXPECT_THROW(Protocol::Decode("SLogin", FromHex("1205")), std::runtime_error);
}

TEST(Protocol, ATextThatIsNoUtf8DoesNotSpoilItsMessage) {
  Protocol::CSendEvents batch;
  auto& event = *batch.add_bi_events();
  event.set_payload("\xff");
  // c3 opens a character of two bytes and the second is missing.
  event.mutable_common()->set_player_name("Zo\xc3");
  (*event.mutable_common()->mutable_user_groups())["é"] = "\xff";
  const auto read = Protocol::Decode("CSendEvents", Protocol::Encode(batch));
  auto& arrived = static_cast<Protocol::CSendEvents&>(*read).bi_events(0);
  EXPECT_EQ(arrived.payload(), "\xff");
  EXPECT_EQ(arrived.common().player_name(), "Zo\uFFFD");
  // A map's values are mended too, while its valid key stays the same.
  EXPECT_EQ(arrived.common().user_groups().at("é"), "\uFFFD");
}

TEST(Protocol, ValuesTravelUnderTheirMemberNames) {
  using Events = Protocol::BiEventCommon;
  EXPECT_EQ(Protocol::MemberName(Protocol::PLATFORM_GOOGLE), "Google");
  EXPECT_EQ(Protocol::MemberName(Protocol::HTTP_TIMEOUT_ERROR), "HttpTimeoutError");
  EXPECT_EQ(Protocol::MemberName(static_cast<Protocol::ErrorCode>(1000)), "1000");
  EXPECT_EQ(Protocol::MemberName(Events::COMMON_OPS_EVENT_TYPE_XMAS_2019_1), "Xmas20191");
  // This enumeration ends in Type, which the value's name lacks, so nothing is cut off.
  EXPECT_EQ(Protocol::MemberName(Events::COMMON_GAME_EVENT_LAUNCH_APP), "CommonGameEventLaunchApp");
  EXPECT_EQ(Protocol::MemberName(Events::MONETIZATION_AD_EVENT_PLACEMENT_R_R_REMOVE_I),
            "MonetizationAdEventPlacementRRRemoveI");
}

TEST(Protocol, FeaturesAndServerMeanTheSameByEveryEventNumber) {
  using Record = pellowin_bi::BiEventPellowin;
  const std::pair<const EnumNames&, const google::protobuf::EnumDescriptor*> cases[] = {
      {NamesOf<GameEventType>(), Record::GameEventType_descriptor()},
      {NamesOf<ItemChangeReason>(), Record::ItemChangeReason_descriptor()},
      {NamesOf<MergeEventType>(), Record::MergeEventType_descriptor()},
      {NamesOf<CommonGameEventType>(), Protocol::BiEventCommon::CommonGameEventType_descriptor()}};
  for (auto& [names, wire] : cases) {
    // The server's list may be the longer one here; the names that the game has must still match.
    const bool hasMore = wire == Record::ItemChangeReason_descriptor();  // newer features name their own reasons
    EXPECT_TRUE(hasMore || std::ssize(names) == wire->value_count()) << wire->name();
    for (auto& [number, name] : names) EXPECT_EQ(Protocol::MemberName(wire, number), name);
  }
  // 4 is a gap in the numbers.
  EXPECT_FALSE(EnumHas<GameEventType>(4));
  EXPECT_EQ(Record::GAME_EVENT_FTUE_523, 200);
  EXPECT_EQ(Record::NEWPLW_NEWPLW_GAME_EVENT_FTUE_31, 292);
}

TEST(Protocol, AMessageKeptAsJsonComesBackWhole) {
  const auto runs = Make("SGetResActivities",
                         "activities {activity_id: 'a' end_time: 1700000000001 resource_path: ['x', 'y'] "
                         "activity_mode: CUSTOM_MODE is_test: true config: '{\"n\":1}'} activities {}");
  const auto json = Json::Parse(Protocol::ToJson(*runs).Write());
  // Too large for 32 bits, and it must be neither rounded nor quoted.
  EXPECT_EQ(json["Activities"][0]["EndTime"].Write(), "1700000000001");
  EXPECT_EQ(json["Activities"][0]["ActivityMode"].Write(), "1");
  EXPECT_EQ(json["Activities"][1]["ResourcePath"].Write(), "[]");

  const auto mail = Make("Mail", "locale_mail_infos {key: 'en' value {title: 't'}} item_list: '\\377' validTime: 3");
  for (auto& message : {runs, mail}) {
    const auto read = Make(Protocol::NameOf(*message), "");
    Protocol::FromJson(Json::Parse(Protocol::ToJson(*message).Write()), *read);
    EXPECT_TRUE(MessageDifferencer::Equals(*read, *message)) << read->DebugString();
  }
  // The first is a list where an object is needed; the others each have one member of the wrong
  // kind.
  for (auto* misfit : {"[]", R"({"Expire": -1})", R"({"Rewards": {}})", R"({"ItemList": "?"})"})
    EXPECT_THROW(Protocol::FromJson(Json::Parse(misfit), *mail), JsonError) << misfit;
}

TEST(Protocol, EveryRouteHasItsMessagesAndAPlaceOfItsOwn) {
  const APIConfig routes;
  // 59 core routes come with any group name, even an unknown one; LeaderboardAPIConfig adds 8, and
  // all groups together 13.
  EXPECT_EQ(routes.Entries().size(), 72u);
  EXPECT_EQ(APIConfig("LeaderboardAPIConfig").Entries().size(), 67u);
  EXPECT_EQ(APIConfig("Nonsense").Entries().size(), 59u);
  for (auto& route : routes.Entries()) {
    // Find gives the first match, so a second route with the same method and uri would fail here
    // by its address.
    EXPECT_EQ(routes.Find(route.method, route.uri), &route) << route.request;
    // CLogin needs an SLogin; decoding no bytes shows that the message exists.
    EXPECT_NO_THROW(Protocol::Decode(Protocol::ReplyName(route.request), ""));
  }
}

TEST(Protocol, OnlyALongBodyIsCompressedAndNoneInflatesWithoutEnd) {
  // The limit of 1024 itself stays plain and 1025 is compressed. 1 << 17 bytes fill four pieces of
  // Pump exactly, so it has to go round more than once.
  for (auto [size, mayCompress, isCompressed] : {std::tuple(0, true, false),
                                                 {1024, true, false},
                                                 {1025, true, true},
                                                 {2000, false, false},
                                                 {1 << 17, true, true}}) {
    const std::string plain(size, 'a');
    const auto body = Body::Seal("key", plain, mayCompress);
    EXPECT_EQ(body.gzip, isCompressed) << size;
    // Every gzip stream begins with 1f 8b, seen here under the cipher.
    EXPECT_EQ(RC4::Decrypt("key", body.bytes).starts_with("\x1f\x8b"), isCompressed) << size;
    EXPECT_EQ(body.Open("key"), plain);
  }
  auto cut = Body::Seal("key", std::string(2000, 'a'), true);
  // RC4 enciphers byte by byte, so this takes the last byte of the gzip trailer and inflate never
  // reaches the end.
  cut.bytes.pop_back();
  EXPECT_THROW(cut.Open("key"), std::runtime_error);
  // Two pieces too many: after 1024 pieces the size equals kLargest, one more is let through, and
  // the loop stops before the last.
  EXPECT_THROW(Body::Seal("key", std::string(Body::kLargest + (1 << 16), 'a'), true).Open("key"), std::runtime_error);
}

TEST(Protocol, SocketPacketsAreFramedAsSocketIODoes) {
  const SocketIOPacket packet{
      .id = 12, .data = Json::List{"CLogin", SocketIOPacket::Placeholder()}, .attachments = {"body"}};
  const auto frames = packet.Frames();
  ASSERT_EQ(frames.size(), 2u);
  // 4 is a message, 5 an event with binary parts, 1 their count, 12 the id; the placeholder marks
  // where part 0 belongs.
  EXPECT_EQ(frames[0].data, R"(451-12["CLogin",{"_placeholder":true,"num":0}])");

  SocketIOReader reader;
  // 6 is a binary acknowledgement, here of id 7. It isn't complete until its one attachment has
  // come.
  EXPECT_FALSE(reader.Take({R"(461-7[0,""])"}));
  const auto ack = reader.Take(frames[1]);
  EXPECT_EQ(std::tuple(ack->type, ack->id, ack->Attachment()), std::tuple(SocketIOPacket::Ack, 7u, "body"));
  // In turn: an attachment that nothing waits for, no type, an unknown type, too many attachments,
  // and JSON that is cut off.
  for (auto& nonsense : {frames[1], {"4"}, {"49"}, {"4599999-[]"}, {"42["}})
    EXPECT_THROW(reader.Take(nonsense), std::runtime_error);
}

}  // namespace
