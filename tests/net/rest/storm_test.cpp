#include <filesystem>
#include <random>

#include "net/rest/http_handles.h"
#include "net/rest/rest_bench.h"

namespace zarn::Moxa::Network {
namespace {

class Owner : public Core::DelegatedBehaviour {};

class Storm : public RestTest {};

ptrdiff_t CountThreads() {
  return std::distance(std::filesystem::directory_iterator("/proc/self/task"), std::filesystem::directory_iterator());
}

// Replies of all sizes, servers that hang up, owners that go away: every request has exactly one end, and the
// service can tell repeats of one request from another request.
TEST_F(Storm, EveryRequestEndsOnce) {
  constexpr size_t total = 10'000, atATime = 64;
  std::mt19937 random(4);
  const auto Chance = [&](int percent) { return static_cast<int>(random() % 100) < percent; };
  std::vector<int> ends(total);
  std::vector<Ptr<Owner>> owners;
  size_t started = 0, ended = 0, succeeded = 0;
  const auto Begin = [&] {
    const size_t number = started++;
    const int size = static_cast<int>(random() % 5000);
    const bool isPost = Chance(20);
    const std::string path = isPost      ? "/echo"
                             : Chance(5) ? "/drop/" + std::to_string(random() % 4)
                                         : "/bytes/" + std::to_string(size);
    rest->GetService("storm")->Url = peer.Url(path + "?x=");
    owners.push_back(GameObject::Create()->AddComponent<Owner>());
    const auto request = DelegatedBehaviourHttpEx::Request(*owners.back(), "storm", "");
    request->AddHeader("x-name", std::to_string(number))->MaxRetry(2);
    const auto End = [&, number] {
      ++ends[number];
      ++ended;
    };
    request->Perform(
        isPost ? "POST" : "GET", std::vector<uint8_t>(isPost ? static_cast<size_t>(size) : 0),
        [&, End](auto) { End(), ++succeeded; }, [End](auto) { return End(), true; });
  };
  ASSERT_TRUE(StepUntil(
      [&] {
        while (started < total && started - ended < atATime) Begin();
        if (Chance(5)) std::this_thread::sleep_for(std::chrono::milliseconds(5));  // short and long frames
        if (Chance(30)) {
          const size_t chosen = owners.size() - 1 - random() % std::min(owners.size(), atATime);
          if (owners[chosen]) NamedObject::DestroyImmediate(Ptr<GameObject>(&owners[chosen]->gameObject()));
        }
        return ended == total;
      },
      200));
  EXPECT_EQ(std::ranges::count(ends, 1), static_cast<ptrdiff_t>(total));
  EXPECT_GT(succeeded, total / 2);
  EXPECT_LT(succeeded, total);
  bench.TakeErrors();

  rest->GetService("storm")->Url = peer.Url("/sequences?x=");
  const auto answer = Wait(rest->ResourceAt("storm", "")->PerformAsync("GET", {}));
  const Json sequences = Json::Parse(AsText(answer.Response->Easy->inData));
  size_t repeats = 0;
  for (const auto& [name, counts] : sequences.Members()) {
    EXPECT_EQ(counts.Size(), 1u) << "of request " << name;
    repeats += counts.Members().EntryAt(0).second.ToInt() > 1;
  }
  EXPECT_GT(repeats, 100u);

  const ptrdiff_t withPump = CountThreads();
  updater->Shutdown();
  EXPECT_EQ(CountThreads(), withPump - 1);
}

}  // namespace
}  // namespace zarn::Moxa::Network
