#include "net/services/messenger.h"

#include <gmock/gmock.h>

#include "net/services/network_service.h"
#include "orvane/orvkit/packit/pack.pb.h"
#include "orvane/orvservice/connect/connect.pb.h"
#include "service/service_bench.h"

namespace zarn::Engine::Network {
namespace {

using orvane::orvservice::connect::HeartbeatRequest;
using orvane::orvservice::connect::HeartbeatResponse;
using orvane::orvservice::connect::KickoutNotify;
using testing::ElementsAre;
using testing::HasSubstr;

class Sample : public NetworkService {
 public:
  std::string Name() const override { return "connect"; }
  std::vector<std::string> steps;
  std::vector<int64_t> answers;

  void Ask(int64_t number) {
    const auto request = std::make_shared<HeartbeatRequest>();
    request->set_sendunixmilli(number);
    Messenger()->SendMessage(request);
  }

 protected:
  void OnAnswer(const HeartbeatResponse& answer) { answers.push_back(answer.sendunixmilli()); }
  void StartImpl() override {
    steps.push_back("start");
    if (steps.size() == 1) Messenger()->AddHandler<HeartbeatResponse>({this, &Sample::OnAnswer});
  }
  void PauseImpl() override { steps.push_back("pause"); }
  void ResumeImpl() override { steps.push_back("resume"); }
  void StopImpl() override { steps.push_back("stop"); }
};

class ServiceSocket : public ServiceTest {
 protected:
  const Ref<Sample> sample = MakeRef<Sample>();
  std::string player = SignIn();

  ~ServiceSocket() override { sample->Dispose(); }
  void Start() {
    const Task<> start = sample->InitializeAsync();
    ASSERT_TRUE(StepUntil([&] { return start.IsCompleted(); }));
    start.Result();
  }
  bool HasAnswers(size_t count) {
    return StepUntil([&] { return sample->answers.size() >= count; });
  }
};

TEST_F(ServiceSocket, StartsStopsAndStartsAgain) {
  Start();
  EXPECT_THROW(sample->InitializeAsync().Result(), InvalidOperationError);
  sample->Ask(1);
  ASSERT_TRUE(HasAnswers(1));
  sample->Stop();
  sample->Ask(2);  // nobody is there to send it to
  sample->Stop();
  Start();
  sample->Ask(3);
  ASSERT_TRUE(HasAnswers(2));
  EXPECT_THAT(sample->answers, ElementsAre(1, 3)) << "handlers stay, unsent messages don't";
  EXPECT_THAT(sample->steps, ElementsAre("start", "stop", "start"));
}

TEST_F(ServiceSocket, SendsWhatABreakHeldUp) {
  Start();
  sample->Ask(1);
  ASSERT_TRUE(HasAnswers(1));
  service.Control(R"({"break_sockets": null})");
  ASSERT_TRUE(StepUntil([&] { return sample->steps.size() == 2; }));
  for (int64_t number : {2, 3, 4}) sample->Ask(number);
  ASSERT_TRUE(HasAnswers(4));
  EXPECT_THAT(sample->answers, ElementsAre(1, 2, 3, 4));
  EXPECT_THAT(sample->steps, ElementsAre("start", "pause", "resume"));
}

TEST_F(ServiceSocket, GoesOnAfterBadFrames) {
  Start();
  service.Control(R"({"frame": {"bytes": "\u00ff\u00ff"}})");
  service.Control(R"({"frame": {"bytes": "\u0008\u0001\u0012\u000dno.such.Thing\u001a\u0001x"}})");
  const std::string answer =
      R"({"push": {"type": "orvservice.connect.HeartbeatResponse", "seq": 7, "message": {"sendUnixMilli": 9}}})";
  int frames = 0;
  sample->Messenger()->OnReceiveMessage.Add([&](const auto&) { ++frames; });
  service.Control(answer);
  service.Control(answer);
  service.Control(
      R"({"push": {"type": "orvservice.connect.HeartbeatResponse", "seq": 8, "message": {"sendUnixMilli": 10}}})");
  ASSERT_TRUE(HasAnswers(2));
  EXPECT_THAT(sample->answers, ElementsAre(9, 10)) << "a repeat reaches no handler";
  EXPECT_GE(frames, 3);
  EXPECT_THAT(bench.TakeErrors(), HasSubstr("damaged"));
}

TEST_F(ServiceSocket, PacksLargeMessages) {
  struct Case {
    size_t size;
    bool isPacked;
  };
  Start();
  // The service answers what it can read, whatever the form.
  sample->Ask(5);
  ASSERT_TRUE(HasAnswers(1));
  int heard = 0;
  const MessageHandler first = [&](const auto&) { heard += 1; }, second = [&](const auto&) { heard += 10; };
  const std::string type = "orvane.zarn.world.TeamBroadcastNotify";
  sample->Messenger()->AddHandler(type, first);
  sample->Messenger()->AddHandler(type, second);
  service.Control(R"({"push": {"type": "zarn.world.TeamBroadcastNotify", "message": {"data": ")" + std::string(9000, 'x') +
                  "\"}}}");
  ASSERT_TRUE(StepUntil([&] { return heard == 11; }));
  sample->Messenger()->RemoveHandler(type, first);
  service.Control(R"({"push": {"type": "zarn.world.TeamBroadcastNotify"}})");
  ASSERT_TRUE(StepUntil([&] { return heard == 21; }));
}

TEST_F(ServiceSocket, NeedsAToken) {
  rest->GetService("connect")->Identity->AccessToken = "false";
  sample->Stop();
  const Task<> start = sample->InitializeAsync();
  MainLoop::Step(0.01);
  sample->Stop();
  ASSERT_TRUE(StepUntil([&] { return start.IsCompleted(); }));
  EXPECT_THROW(start.Result(), IoError);
  EXPECT_THAT(sample->steps, ElementsAre("stop"));
}

}  // namespace
}  // namespace zarn::Engine::Network
