/*
 * Runs a FightField without sockets and turns what its clients are sent into words that a test can
 * compare. RoomBench creates the field from a request such as RoomFor makes, connects clients and
 * hands their requests straight to the field's handlers. What the field answers goes through
 * HeardStream, which decodes the bytes and adds a word to the text of that connection's name. Time
 * stands still except in Ticks and Pass, and Heard empties the text it returns, so it gives what
 * came since the last call. A client has to log in before it loads, as Enter does.
 */
#pragma once

#include <google/protobuf/stubs/logging.h>
#include <gtest/gtest.h>

#include <map>
#include <string>
#include <utility>

#include "LsApi.pb.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "net/fight_server/fight_field.h"
#include "net/transport/big_endian.h"
#include "net/transport/message_body.h"

namespace zarn::FightServer {

namespace fight = ::orvane::orvservice::fight;

inline fight::ApiCreateFieldPostReq RoomFor(std::initializer_list<const char*> fighters) {
  fight::ApiCreateFieldPostReq request;
  request.set_specify_fieldid("room");
  // Ticks moves the clock by the same 66 ms, so one tick is the time of one frame. Change both
  // together.
  request.set_frame_interval_ms(66);
  request.set_max_lifetime_secs(3600);
  request.set_max_hasherrnty_count(2);
  for (const char* id : fighters) request.add_fighter_infos()->set_id(id);
  return request;
}

// Notes what a client gets, one word each: "start:0,0 frame:3(ab) close:1".
class HeardStream : public ClientStream {
 public:
  // Keeps a reference, so the text must live longer than the stream.
  explicit HeardStream(std::string& heard) : heard(heard) {}
  // Expects one whole message in a call: the first four bytes are skipped, the next two are the id
  // in big-endian order, and the body begins at the seventh. So there must be at least six bytes.
  void Write(std::span<const uint8_t> bytes) override {
    const int id = NetModule::BigEndian::ToUInt16(bytes.subspan(4));
    const std::string word = Describe(id, bytes.subspan(6));
    (heard += heard.empty() ? "" : " ") += word;
  }
  // "closed" is the end of the connection, while "close:1" is the message that tells the reason.
  void Close() override { (heard += heard.empty() ? "" : " ") += "closed"; }

  // Frame 3, in which fighter 0 sent "ab" and fighter 1 sent "c", becomes "3(0:ab)(1:c)"; without
  // inputs it is just "3".
  static std::string Describe(const fight::FrameInfo& frame) {
    std::string text = std::to_string(frame.frame_seq());
    for (const fight::Input& input : frame.inputs()) text += Format("({0}:{1})", input.fighter_idx(), input.input());
    return text;
  }

 private:
  static std::string WhatTheyBring(const fight::FieldInfo& room) {
    std::string text;
    for (const fight::FighterInfo& fighter : room.fighter_infos()) {
      // Fighters without user data are passed over: "x", "" and "y" give ":x,y". When nobody
      // brings anything the text stays empty, and a login is the bare word.
      if (!fighter.user_data().empty()) (text += text.empty() ? ":" : ",") += fighter.user_data();
    }
    return text;
  }
  static std::string Describe(int id, std::span<const uint8_t> body) {
    switch (id) {
      case fight::MSG_Login: return "login" + WhatTheyBring(NetModule::ReadBody<fight::LoginRsp>(body).field_info());
      case fight::MSG_OtherLogin: return "other";
      case fight::MSG_Loading: return "loading";
      case fight::MSG_StartNty: {
        const auto start = NetModule::ReadBody<fight::StartNtf>(body);
        return Format("start:{0},{1}", start.nowserverframe(), start.input_seq());
      }
      case fight::MSG_BroadcastFrame:
        // Notes the first frame of the list, so a broadcast must carry at least one.
        return "frame:" + Describe(NetModule::ReadBody<fight::BroadcastFrame>(body).framelist(0));
      case fight::MSG_SyncFrame: {
        const auto answer = NetModule::ReadBody<fight::SyncFrameRsp>(body);
        // The asked range comes first and then the frames that were sent: "sync:2-3,2,3(0:ab)" has
        // two frames, the second with an input.
        std::string text = Format("sync:{0}-{1}", answer.frame_start(), answer.frame_end());
        for (const fight::FrameInfo& frame : answer.framelist()) text += "," + Describe(frame);
        return text;
      }
      case fight::MSG_FighterNty: {
        const auto notice = NetModule::ReadBody<fight::FighterNtf>(body);
        const auto status = notice.onlinestatus();
        // Whatever is neither online nor silent counts as gone.
        return notice.fighterid() + (status == fight::EOS_Online   ? ":back"
                                     : status == fight::EOS_Silent ? ":silent"
                                                                   : ":gone");
      }
      case fight::MSG_FieldClose:
        return Format("close:{0}", static_cast<int>(NetModule::ReadBody<fight::FieldClose>(body).reason()));
      case fight::MSG_HashError: return Format("hash:{0}", NetModule::ReadBody<fight::HashErrorNty>(body).frame_seq());
      case fight::MSG_InGameLoadingFinish: return "loaded";
      // A message without a word of its own shows up as its number, so a test notices it too.
      default: return std::to_string(id);
    }
  }

  std::string& heard;
};

// What servers and clients have to say would drown a test.
struct Quiet {
  google::protobuf::LogSilencer messages;
  // SetLogSink returns the sink that was in use, which the destructor puts back. Where two of
  // these overlap, the later one must end first, or the wrong sink stays.
  LogSink before = SetLogSink([](LogLevel, std::string_view, std::string_view) {});
  ~Quiet() { SetLogSink(std::move(before)); }
};

// A room without sockets, whose time passes as the test wants.
class RoomBench {
  // Declared before the room and so destroyed after it, which keeps the log silent to the end.
  const Quiet quiet;

 public:
  explicit RoomBench(const fight::ApiCreateFieldPostReq& request, FieldSettings settings = {}) {
    // Takes the place of a clock that the caller may have set. It holds a pointer to this bench,
    // so the bench must stay where it is.
    settings.now = [this] { return now; };
    // Each fighter has the same token, the one that Login sends unless a test gives another to be
    // refused.
    const std::vector<std::string> tokens(static_cast<size_t>(request.fighter_infos_size()), "token");
    room = std::make_shared<FightField>(request, tokens, std::move(settings));
  }
  // `heard` is destroyed before `room`, and the streams of the clients write into it, so the
  // lockstep is stopped while both still exist.
  ~RoomBench() { room->StopLockstep(fight::E_Normal, true); }

  // A new connection
  ClientPtr Connect(const std::string& name) {
    const auto client = std::make_shared<FightClient>(++connections);
    // A std::map leaves its values in place when names are added, so the reference holds. Two
    // connections of one name write into the same text, as when a fighter comes back.
    client->BindStream(std::make_shared<HeardStream>(heard[name]));
    return client;
  }
  int Login(const ClientPtr& client, const std::string& fighter, bool reconnect = false,
            const std::string& token = "token") const {
    fight::LoginReq request;
    request.set_fighter_id(fighter);
    request.set_field_id("room");
    request.set_token(token);
    request.set_reconnect(reconnect);
    // Taken from the bench, so `brings` must be set before the login it is meant for.
    request.set_user_data(brings);
    return room->HandleLogin(request, client);
  }
  // A fighter in the room, named after its connection, that has loaded.
  ClientPtr Enter(const std::string& fighter) {
    ClientPtr client = Connect(fighter);
    EXPECT_EQ(Login(client, fighter), 0);
    EXPECT_EQ(room->HandleLoading(client, 100), 0);
    return client;
  }
  void Input(const ClientPtr& client, uint32_t seq, const std::string& text) const {
    fight::InputReq request;
    request.set_input_info(text);
    request.set_input_seq(seq);
    room->HandleInput(client, request);
  }
  int Sync(const ClientPtr& client, int32_t start, int32_t end) const {
    fight::SyncFrameReq request;
    request.set_frame_start(start);
    request.set_frame_end(end);
    return room->HandleSyncFrame(client, request);
  }
  int Loaded(const ClientPtr& client, const std::string& step, int32_t progress = 100) const {
    fight::InGameLoadingReq request;
    request.set_step(step);
    request.set_progress(progress);
    return room->HandleInGameLoading(client, request);
  }
  void Hash(const ClientPtr& client, uint32_t frame, const std::string& hash) const {
    fight::HashCheckReq request;
    request.set_frame_seq(frame);
    request.set_check_byte(hash);
    room->HandleHashCheck(client, request);
  }
  void Ticks(int count = 1) {
    for (int i = 0; i < count; ++i) {
      // The clock moves before the update, so the room sees one more frame's time at each call and
      // never a jump of several.
      now += 66;
      room->Update();
    }
  }
  void Pass(int64_t ms) {
    // Goes in whole ticks and may pass the end by less than one: Pass(100) makes two ticks, 132
    // ms. It stops early once the room has a reason to close, and Pass(0) does nothing.
    for (const int64_t end = now + ms; now < end && room->CloseReason == fight::E_FCR_None;) Ticks();
  }
  // Leaves the entry in the map, empty, since the streams still refer to it. For an unknown name
  // the result is empty too.
  std::string Heard(const std::string& name) { return std::exchange(heard[name], {}); }

  std::shared_ptr<FightField> room;
  int64_t now = 1000;
  std::string brings;  // who logs in

 private:
  std::map<std::string, std::string> heard;
  int32_t connections = 0;
};

}  // namespace zarn::FightServer
