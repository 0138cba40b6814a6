// How good the connection was.
#include <numeric>

#include "app/account/communication_manager.h"
#include "app/lockstep/driver/lock_step_manager.h"
#include "app/lockstep/driver/lockstep_log.h"
#include "config/messages.h"
#include "engine/core/main_loop.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"
#include "net/rest/http_handles.h"
#include "net/transport/http_request.h"
#include "orvane/zarn/public/world/world.pb.h"

namespace zarn {

using Moxa::Network::DelegatedBehaviourHttpEx;
using AnalyticEvent = ::orvane::zarn::world::ApiReportClientAnalyticEvent_post_req;

namespace {

// Adds the figures of one list under names that begin with `what`; the number of values goes under
// `count` as it is given. An empty list adds no fields at all, which also keeps the division and
// the maximum below from running on nothing. The values 50, 120 and 250 give Avg 140, Max 250,
// Over100 2, Over200 1 and a count of 3.
void AddFigures(AnalyticEvent& event, const std::string& what, const std::string& count,
                const std::vector<int32_t>& values) {
  if (values.empty()) return;
  auto& fields = *event.mutable_int_fields();
  const auto above = [&](int32_t limit) {
    return static_cast<int32_t>(std::ranges::count_if(values, [=](int32_t one) { return one > limit; }));
  };
  // The 64-bit start value makes the whole sum 64 bits wide, so a long list can't overflow it. The
  // size is cast to a signed type so that a negative sum stays negative in the division.
  const int64_t sum = std::accumulate(values.begin(), values.end(), int64_t{0});
  fields[what + "Avg"] = static_cast<int32_t>(sum / static_cast<int64_t>(values.size()));
  // If all values are negative, the maximum is reported as 0. The average has no such floor.
  fields[what + "Max"] = std::max(0, std::ranges::max(values));
  fields[what + "Over100"] = above(100);
  fields[what + "Over200"] = above(200);
  fields[count] = static_cast<int32_t>(values.size());
}

// Without a manager or its ping helper the event simply goes out without a zone.
void AddZone(AnalyticEvent& event) {
  const auto manager = CommunicationManager::Instance();
  const auto zones = manager ? manager->PingHelper() : nullptr;
  if (!zones) return;
  auto& texts = *event.mutable_str_fields();
  texts["Location_Country"] = zones->LocationCountry;
  texts["Location_Region"] = zones->LocationRegion;
  texts["Location_City"] = zones->LocationCity;
  texts["ChoseZone"] = zones->GetChoseZone();
  (*event.mutable_int_fields())["ChoseZoneDelay"] = zones->GetChoseZoneDelay();
}

std::vector<int32_t> DelaysOf(const LockStepProc& connection) {
  std::vector<int32_t> delays;
  for (const NetModule::FrameTimeInfo& frame : connection.GetFrameTimeList()) delays.push_back(frame.TimeMsDelay);
  return delays;
}

}  // namespace

// Both lists are read from the connection, so this has to run while `m_lockStep` still exists;
// offline and in replays it returns at once. One list with values is enough for a report.
void LockStepManager::UploadDelayData() {
  if (!m_lockStep) return;
  const std::vector<int32_t> frames = DelaysOf(*m_lockStep), pings = m_lockStep->GetPingList();
  InfoLockstep("Begin UploadDelayData! frames.le:{0}, allPing.len:{1}", frames.size(), pings.size());
  if (frames.empty() && pings.empty()) return;
  AnalyticEvent event;
  event.set_name("FightFieldDelay");
  (*event.mutable_str_fields())["FightFieldId"] = PvpDefine::ls_info->roomID;
  AddZone(event);
  AddFigures(event, "FrameDelay", "FrameCount", frames);
  AddFigures(event, "PingDelay", "PingCount", pings);
  const auto request = DelegatedBehaviourHttpEx::Request(*this, "world", "/ReportClientAnalyticEvent/", true);
  if (!request) return;
  // The event is turned into bytes here, so fields must be added before this line.
  const std::string bytes = ProtoExtension::ByteString(event);
  request->Perform(
      Moxa::Network::Rest::Method::POST, {bytes.begin(), bytes.end()},
      [](auto) { InfoLockstep("report fight field delay data success!"); }, [](auto) { return true; });
  InfoLockstep("End UploadDelayData!");
}

void LockStepManager::NotifyQyWx(const std::string& notifyStr) {
  static const std::string webhook;  // none is built in
  if (webhook.empty() || notifyStr.empty()) return;
  MainLoop::RunOnWorker([notifyStr] { NetModule::PostToChat(webhook, notifyStr); }).Then([](const Task<>&) {
    InfoLockstep("uploaded qywx finish!");
  });
}

void LockStepManager::PrintAllPing() const {
  InfoLockstep("Begin Print ping!");
  if (!m_lockStep) return;
  const std::vector<int32_t> pings = m_lockStep->GetPingList();
  std::string line;
  for (size_t i = 0; i < pings.size(); ++i) {
    line += Format(", {0}", pings[i]);
    // The exchange hands the line to the log and leaves it empty for the next one. 25 pings come
    // out as indices 0 to 10, 11 to 20 and 21 to 24; the second condition prints the rest.
    if ((i > 0 && i % 10 == 0) || i + 1 == pings.size()) InfoLockstep("{0}", std::exchange(line, {}));
  }
  InfoLockstep("End Print ping!");
}

void LockStepManager::PrintAllFrameDelay() const {
  constexpr size_t itemsInLine = 500;
  InfoLockstep("Begin Print FrameDelay!");
  if (!m_lockStep) return;
  const std::vector<int32_t> delays = DelaysOf(*m_lockStep);
  std::string line;
  for (size_t i = 0; i < delays.size(); ++i) {
    line += Format("{0}, ", delays[i]);
    // 1200 delays give lines of 500, 500 and 200. With exactly 500 both conditions hold at the
    // same item, so no empty line follows.
    if ((i + 1) % itemsInLine == 0 || i + 1 == delays.size()) InfoLockstep("frames delay: {0}", std::exchange(line, {}));
  }
  InfoLockstep("End Print FrameDelay!");
}

std::string LockStepManager::OnLog() const {
  return Format("HashCheck: {0}\nLogTrackSize: {1}\n", OpenHashCheck, FSPDebuger::TrackBufferSize);
}

}  // namespace zarn
