/*
 * Forwards TCP bytes between clients and a relay on this machine, and holds each piece back for a
 * random time. A single thread does the work: for each client it accepts, it opens a connection to
 * the relay and passes both directions on until a side hangs up or a cut is asked for. Cut only
 * raises an atomic flag, which that thread takes up in its next round.
 */
#pragma once

#include <list>

#include "net/transport/peers.h"

namespace zarn {

// Between the clients of a relay and the relay: every piece needs another time, and as in any stream all later ones wait for
// one that was lost. All connections over it can be cut.
class SlowLine : public NetModule::Peer {
 public:
  SlowLine(uint16_t relay, int leastMs, int mostMs) : relay(relay), leastMs(leastMs), mostMs(mostMs) {
    listener = NetModule::Bind(SOCK_STREAM, port);
    listen(listener, 8);
    // Starts last, since Run uses the listener at once.
    thread = std::thread([this] { Run(); });
  }
  ~SlowLine() override {
    // Run uses the listener and the members of this class, so it has to end before they go; the
    // base's destructor would be too late.
    Stop();
    close(listener);
  }

  std::string Address() const { return "127.0.0.1:" + std::to_string(port); }
  void Cut() { isCut = true; }

 private:
  struct Piece {
    int64_t due;
    std::vector<uint8_t> bytes;
  };
  struct Way {
    int from, to;
    std::deque<Piece> pieces;
  };
  struct Call {
    Way ways[2];
    bool hasEnded = false;
  };

  void Run() {
    std::list<Call> calls;
    const auto hangUp = [](const Call& call) {
      // Each socket is the `from` of one way, so this closes both, and neither twice.
      for (const Way& way : call.ways) close(way.from);
    };
    while (!stopped) {
      if (Readable(listener, 1)) {
        const int client = accept(listener, nullptr, nullptr), server = Connect();
        calls.push_back({{{client, server, {}}, {server, client, {}}}});
      }
      // Taken once for the whole round: it cuts every call open now, and later clients get through
      // again.
      const bool ends = isCut.exchange(false);
      for (Call& call : calls) {
        for (Way& way : call.ways) call.hasEnded |= ends || !Pass(way);
        if (call.hasEnded) hangUp(call);
      }
      calls.remove_if([](const Call& call) { return call.hasEnded; });
    }
    for (const Call& call : calls) hangUp(call);
  }

  int Connect() const {
    const int server = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(relay);
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    connect(server, reinterpret_cast<sockaddr*>(&address), sizeof address);
    return server;
  }

  // False once a side has hung up.
  bool Pass(Way& way) {
    constexpr double loss = 0.02;
    constexpr int untilSentAgain = 300;
    uint8_t buffer[1 << 14];
    const ssize_t got = recv(way.from, buffer, sizeof buffer, MSG_DONTWAIT);
    if (got == 0 || (got < 0 && errno != EAGAIN)) return false;
    if (got > 0) {
      const int needs = std::uniform_int_distribution(leastMs, mostMs)(random) +
                        (std::bernoulli_distribution(loss)(random) ? untilSentAgain : 0);
      // No piece may overtake: if the last one is due at 1300 and this one would be at 1040, it
      // waits until 1300 too.
      const int64_t before = way.pieces.empty() ? 0 : way.pieces.back().due;
      way.pieces.push_back({std::max(before, NetModule::NowMillis() + needs), {buffer, buffer + got}});
    }
    while (!way.pieces.empty() && way.pieces.front().due <= NetModule::NowMillis()) {
      std::vector<uint8_t>& bytes = way.pieces.front().bytes;
      const ssize_t sent = send(way.to, bytes.data(), bytes.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
      if (sent < 0) return errno == EAGAIN;  // it doesn't listen just now
      // send may take only a part; the rest stays in front and goes first next time.
      bytes.erase(bytes.begin(), bytes.begin() + sent);
      if (bytes.empty()) way.pieces.pop_front();
    }
    return true;
  }

  const uint16_t relay;
  const int leastMs, mostMs;
  int listener;
  std::atomic<bool> isCut = false;
  std::mt19937 random{7};
};

}  // namespace zarn
