#include <gtest/gtest.h>

#include <algorithm>
#include <deque>
#include <map>
#include <numeric>
#include <random>

#include "net/transport/kcp/kcp_link.h"

namespace zarn::NetModule::Kcp {
namespace {

using Bytes = std::vector<uint8_t>;

// Two ends, and a network between them, in simulated milliseconds.
struct Network {
  // For each datagram of so many bytes that leaves in a step: when its copies arrive, counted from then.
  using Fate = std::function<std::vector<uint32_t>(std::mt19937& random, size_t size, int step)>;

  explicit Network(Fate fate) : fate(std::move(fate)) {}

  void Pass() {
    Deliver(toA, a);
    Deliver(toB, b);
    if (++steps % 10 == 0) {
      a.Update(now);
      b.Update(now);
    }
    ++now;
  }

  std::mt19937 random{3};
  uint32_t now = 0xffffff00;  // the clock wraps around on the way
  size_t sentByA = 0;         // bytes
  KcpLink a{99, [this](std::span<const uint8_t> bytes) { sentByA += bytes.size(), Send(toB, bytes); }};
  KcpLink b{99, [this](std::span<const uint8_t> bytes) { Send(toA, bytes); }};

 private:
  using Wire = std::multimap<int, Bytes>;  // by the step in which it arrives

  void Send(Wire& wire, std::span<const uint8_t> bytes) {
    for (const uint32_t delay : fate(random, bytes.size(), steps))
      wire.emplace(steps + static_cast<int>(delay), Bytes(bytes.begin(), bytes.end()));
  }
  void Deliver(Wire& wire, KcpLink& link) {
    while (!wire.empty() && wire.begin()->first <= steps) link.Input(wire.extract(wire.begin()).mapped(), now);
  }

  const Fate fate;
  int steps = 0;
  Wire toA, toB;
};

TEST(KcpLink, CarriesEveryByteOverABadNetwork) {
  Network network([](std::mt19937& random, auto...) {
    std::vector<uint32_t> copies(random() % 10 == 0 ? random() % 3 : 1);
    for (uint32_t& delay : copies) delay = 10 + static_cast<uint32_t>(random() % 60);
    return copies;
  });
  Bytes sent(600'000), received;
  for (uint8_t& byte : sent) byte = static_cast<uint8_t>(network.random());
  size_t given = 0;
  for (int step = 0; step < 100'000 && received.size() < sent.size(); ++step) {
    if (given < sent.size() && step % 3 == 0) {
      const size_t count = std::min<size_t>(network.random() % 5000, sent.size() - given);
      network.a.Send(std::span(sent).subspan(given, count), network.now);
      given += count;
    }
    network.Pass();
    uint8_t buffer[3000];
    if (step % 2 == 0) received.insert(received.end(), buffer, buffer + network.b.Receive(buffer));
  }
  EXPECT_EQ(received, sent);
}

// 25 ms each way, in order
Network::Fate Loses(uint32_t percent) {
  return [=](std::mt19937& random, auto...) { return std::vector<uint32_t>(random() % 100 < percent ? 0 : 1, 25); };
}

struct Carried {
  size_t received = 0;
  int steps = 0;
};

Carried Carry(Network& network, const Bytes& bulk, int mostSteps) {
  network.a.Send(bulk, network.now);
  Bytes buffer(1 << 16);
  Carried done;
  for (; done.steps < mostSteps && done.received < bulk.size(); ++done.steps) {
    network.Pass();
    while (const size_t count = network.b.Receive(buffer)) done.received += count;
  }
  return done;
}

// What is lost must be sent again soon, but not over and over while the answer is on its way.
TEST(KcpLink, SendsLostDataAgainOnlyAsOftenAsItHelps) {
  for (const uint32_t percent : {2, 5, 10}) {
    Network network(Loses(percent));
    const Bytes bulk(2'000'000);
    const auto [received, steps] = Carry(network, bulk, 10'000);
    EXPECT_EQ(received, bulk.size()) << percent;
    EXPECT_LT(network.sentByA, 2 * bulk.size()) << percent;
    EXPECT_LT(steps, 2000) << percent;
  }
}

// 1 Mbit/s, before which 64 kB may wait; the rest is lost.
TEST(KcpLink, FillsASlowLineWithoutChokingIt) {
  constexpr int bytesInStep = 125, mostWaiting = 64'000 / bytesInStep;
  Network network([freeAt = 0.0](auto&, size_t size, int step) mutable -> std::vector<uint32_t> {
    freeAt = std::max<double>(freeAt, step);
    if (freeAt > step + mostWaiting) return {};
    freeAt += static_cast<double>(size) / bytesInStep;
    return {static_cast<uint32_t>(freeAt) - static_cast<uint32_t>(step) + 25};
  });
  const Bytes bulk(2'000'000);
  const auto [received, steps] = Carry(network, bulk, 40'000);
  EXPECT_EQ(received, bulk.size());
  EXPECT_LT(network.sentByA, 4 * bulk.size());
  EXPECT_LT(steps, 25'000);
}

// Commands of a battle are small, and each waits for all before it.
TEST(KcpLink, DeliversSmallMessagesSoonDespiteLoss) {
  Network network(Loses(10));
  std::deque<uint32_t> sentAt;
  std::vector<uint32_t> delays;
  const Bytes message(60);
  Bytes buffer(message.size());
  for (int step = 0; step < 300'000; ++step) {
    if (step % 33 == 0) {
      network.a.Send(message, network.now);
      sentAt.push_back(network.now);
    }
    network.Pass();
    while (network.b.Receive(buffer) > 0) {  // whole ones, since each left at once
      delays.push_back(network.now - sentAt.front());
      sentAt.pop_front();
    }
  }
  std::ranges::sort(delays);
  EXPECT_LT(std::accumulate(delays.begin(), delays.end(), 0.0) / static_cast<double>(delays.size()), 45);
  EXPECT_LT(delays[delays.size() * 99 / 100], 190u);
}

// A sender that goes by an old word of the window sends more than there is room for.
TEST(KcpLink, KeepsWhatCameWhileNobodyRead) {
  Kcp::KcpLink link(1, [](auto) {});
  std::vector<uint8_t> sent, received;
  for (uint32_t number = 0; number < 400; ++number) {
    sent.push_back(static_cast<uint8_t>(number));
    std::vector<uint8_t> segment = {
        1, 0, 0, 0, 81, 0, 0, 1, 0, 0, 0,          0, sent.back(), static_cast<uint8_t>(number >> 8),
        0, 0, 0, 0, 0,  0, 1, 0, 0, 0, sent.back()};
    link.Input(segment, 0);
  }
  uint8_t buffer[100];
  while (const size_t count = link.Receive(buffer)) received.insert(received.end(), buffer, buffer + count);
  EXPECT_EQ(received, sent);
}

// Whoever forges the sender's address knows no more of it.
TEST(KcpLink, GoesOnAfterStrayDatagrams) {
  Bytes datagram;
  KcpLink sender(7, [&](std::span<const uint8_t> bytes) { datagram.assign(bytes.begin(), bytes.end()); });
  KcpLink receiver(7, [](auto) {});
  const uint8_t text[] = {1, 2, 3};
  sender.Send(text, 0);
  const auto changed = [&](size_t place, uint8_t value) {
    Bytes stray = datagram;
    stray[place] = value;
    return stray;
  };
  Bytes cutBehind = datagram;  // a whole segment, and half of another one
  cutBehind.insert(cutBehind.end(), datagram.begin(), datagram.end() - 1);
  for (const Bytes& stray :
       {changed(0, 8), changed(4, 80), changed(4, 85), changed(20, 4), changed(23, 255), cutBehind, Bytes(3), Bytes()})
    receiver.Input(stray, 0);
  uint8_t buffer[10];
  EXPECT_EQ(receiver.Receive(buffer), 0u);
  receiver.Input(datagram, 0);
  EXPECT_EQ(receiver.Receive(buffer), 3u);
}

}  // namespace
}  // namespace zarn::NetModule::Kcp
