/*
 * Gives tests real sockets to talk to: echo servers over TCP, RDP and KCP, and a relay that spoils
 * the datagrams passing through it. The constructors bind their socket before they start the
 * thread, so port is valid as soon as the object exists. The threads look at stopped between short
 * waits, and the destructors set it and join. The RDP and KCP servers pass what they read to a
 * handler, and their Send only queues an answer, which a thread of the server writes to the
 * connection later.
 */
#pragma once

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <cstdint>
#include <cstring>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <random>
#include <thread>
#include <vector>

#include "net/transport/kcp/kcp_link.h"
#include "net/transport/net_queue.h"
#include "net/transport/rdp/rdp_stream.h"
#include "net/transport/transport_clock.h"

// Servers on loopback for the transport tests. Each runs one thread and answers with what it got.
namespace zarn::NetModule {

// The address is zeroed, so port 0 lets the system pick a free one, and getsockname tells which.
// The caller owns the descriptor.
inline int Bind(int type, uint16_t& port) {
  const int descriptor = socket(AF_INET, type | SOCK_CLOEXEC, 0);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  bind(descriptor, reinterpret_cast<sockaddr*>(&address), sizeof address);
  socklen_t size = sizeof address;
  getsockname(descriptor, reinterpret_cast<sockaddr*>(&address), &size);
  port = ntohs(address.sin_port);
  return descriptor;
}

// Derived classes must call Stop in their own destructor: the thread uses their members, which are
// gone by the time ~Peer runs, and destroying a std::thread that was not joined ends the program.
class Peer {
 public:
  uint16_t port = 0;
  virtual ~Peer() = default;

 protected:
  // Waits no longer than ms, so that loops come back to look at stopped. It is also true on an
  // error or a hangup, which the read that follows then reports.
  bool Readable(int descriptor, int ms = 5) const {
    pollfd watched{descriptor, POLLIN, 0};
    return poll(&watched, 1, ms) > 0;
  }
  void Stop() {
    stopped = true;
    if (thread.joinable()) thread.join();
  }
  std::atomic<bool> stopped = false;
  std::thread thread;
};

class TcpEcho : public Peer {
 public:
  // The server's thread calls change with whatever one recv returned, which need not be a whole
  // message. One client is served at a time; the next is accepted only after the current one is
  // closed.
  explicit TcpEcho(std::function<void(std::vector<uint8_t>&)> change = {}) {
    listener = Bind(SOCK_STREAM, port);
    listen(listener, 8);
    thread = std::thread([this, change] {
      int client = -1;
      std::vector<uint8_t> buffer(1 << 16);
      while (!stopped) {
        if (client < 0) {
          if (Readable(listener)) client = accept(listener, nullptr, nullptr);
          continue;
        }
        if (!Readable(client)) continue;
        const ssize_t got = recv(client, buffer.data(), buffer.size(), 0);
        // A drop happens when the next bytes arrive, and those stay unanswered. The exchange makes
        // it happen once; when the client has already gone, the flag is not touched and holds for
        // the next one.
        if (got <= 0 || dropClient.exchange(false)) {
          close(client);
          client = -1;
          continue;
        }
        std::vector<uint8_t> answer(buffer.begin(), buffer.begin() + got);
        if (change) change(answer);
        // A client that does not read lets the buffers fill up. A blocking send would then hang,
        // and the join in Stop with it, so this one returns at once and tries again until stopped.
        for (size_t done = 0; done < answer.size() && !stopped;) {
          const ssize_t sent = send(client, answer.data() + done, answer.size() - done, MSG_NOSIGNAL | MSG_DONTWAIT);
          if (sent > 0) done += static_cast<size_t>(sent);
          else std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        ++answers;
      }
      if (client >= 0) close(client);
    });
  }
  ~TcpEcho() override {
    Stop();
    close(listener);
  }
  void WaitForAnswer() const {
    while (answers == 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  std::atomic<bool> dropClient = false;

 private:
  int listener;
  std::atomic<int> answers = 0;
};

// Stands between a client and a server on loopback, and loses, doubles, reorders and delays datagrams.
class BadNetwork : public Peer {
 public:
  // Clients talk to front and the server hears from back, so each datagram leaves through the
  // other socket than it came in by, and both ends see one steady address. Loss is drawn for each
  // datagram, in both directions.
  explicit BadNetwork(uint16_t serverPort, double loss, int delayMs = 0) {
    const int front = Bind(SOCK_DGRAM, port);
    uint16_t ignored;
    const int back = Bind(SOCK_DGRAM, ignored);
    thread = std::thread([=, this] {
      std::mt19937 random(7);
      std::uniform_real_distribution<double> chance(0, 1);
      sockaddr_in server{};
      server.sin_family = AF_INET;
      server.sin_port = htons(serverPort);
      server.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
      sockaddr_in client{};
      socklen_t clientSize = sizeof client;
      struct Held {
        int out;
        sockaddr_in to;
        std::vector<uint8_t> bytes;
        int64_t due;
      };
      std::deque<Held> held;
      std::vector<uint8_t> buffer(2000);
      while (!stopped) {
        pollfd watched[2] = {{front, POLLIN, 0}, {back, POLLIN, 0}};
        poll(watched, 2, 2);
        for (int side = 0; side < 2; ++side) {
          if (!(watched[side].revents & POLLIN)) continue;
          sockaddr_in from{};
          socklen_t size = sizeof from;
          const ssize_t got =
              recvfrom(side == 0 ? front : back, buffer.data(), buffer.size(), 0, reinterpret_cast<sockaddr*>(&from), &size);
          if (got <= 0) continue;
          // Remembered before the draw for loss, so the way back is known even if the client's
          // first datagram is dropped.
          if (side == 0) client = from;
          if (chance(random) < loss) continue;
          Held next{side == 0 ? back : front,
                    side == 0 ? server : client,
                    {buffer.begin(), buffer.begin() + got},
                    NowMillis() + delayMs};
          // The copy has to come first, as the move below empties next.
          if (chance(random) < 0.05) held.push_back(next);
          held.push_back(std::move(next));
        }
        // While datagrams arrive, three are held back so that there is something to reorder: of
        // five held, two go out. Once poll has found nothing, all that are due may leave, or the
        // last ones would be stuck.
        while (held.size() > (watched[0].revents || watched[1].revents ? 3u : 0u)) {
          if (held.front().due > NowMillis()) break;
          // One time in ten the fourth in line goes first, or the last if there are fewer.
          const size_t pick = chance(random) < 0.1 ? std::min<size_t>(held.size() - 1, 3) : 0;
          const Held& out = held[pick];
          // out refers into held, so it must be sent before the erase.
          sendto(out.out, out.bytes.data(), out.bytes.size(), 0, reinterpret_cast<const sockaddr*>(&out.to), clientSize);
          held.erase(held.begin() + static_cast<std::ptrdiff_t>(pick));
        }
      }
      close(front);
      close(back);
    });
  }
  ~BadNetwork() override { Stop(); }
};

// What a server does with what it gets. It may send at any time; without this it sends everything back.
using Receive = std::function<void(const std::vector<uint8_t>&)>;

class RdpEcho : public Peer {
 public:
  explicit RdpEcho(Receive handler = {})
      : receive(handler ? std::move(handler) : [this](const auto& bytes) { Send(bytes); }) {
    listener = Bind(SOCK_DGRAM, port);
    thread = std::thread([this] { Run(); });
  }
  ~RdpEcho() override {
    stopped = true;
    if (socket) socket->Stop();
    Stop();
  }
  void Send(const std::vector<uint8_t>& bytes) { answers.Push({0, bytes}); }

 private:
  void Run() {
    std::vector<uint8_t> buffer(4 << 20);
    sockaddr_in client{};
    socklen_t size = sizeof client;
    RDP::PacketHeader header;
    do {
      while (!stopped && !Readable(listener)) {
      }
      if (stopped) return;
      const ssize_t got = recvfrom(listener, buffer.data(), 1200, 0, reinterpret_cast<sockaddr*>(&client), &size);
      // A failed recvfrom returns -1, which must become an empty span here and not a huge size.
      header.ReadFrom(
          std::span(buffer).first(RDP::Open(std::span(buffer).first(static_cast<size_t>(std::max<ssize_t>(0, got))))));
    } while (header.Kind != RDP::PacketKind::Dial);
    // From now on the socket takes datagrams from this client only, and sends need no address.
    connect(listener, reinterpret_cast<sockaddr*>(&client), size);
    socket = std::make_unique<Socket>(Socket::Kind::Udp, listener);
    // The answer to the dial is not repeated later, so it goes out many times at once. If half of
    // all datagrams were lost, all twenty would go missing about once in a million times.
    for (int i = 0; i < 20; ++i) socket->Send(RDP::DatagramWriter({.Kind = RDP::PacketKind::DialAck}).Seal());
    const auto stream = RDP::RdpStream::Accept(*socket);
    // Acknowledgements arrive while reading, so a thread that both reads and writes could wait for itself.
    std::thread writer([&] {
      try {
        while (!stopped) stream->Write(answers.Pop().body);
      } catch (const Error&) {
      }
    });
    try {
      while (!stopped) {
        const size_t got = stream->Read(buffer);
        receive({buffer.begin(), buffer.begin() + static_cast<std::ptrdiff_t>(got)});
      }
    } catch (const Error&) {
    }
    // The writer may be waiting in Pop for an answer, so it is woken before the join.
    answers.Interrupt();
    writer.join();
  }
  const Receive receive;
  NetQueue<> answers{1 << 30, "answers"};
  int listener = -1;
  std::unique_ptr<Socket> socket;
};

// Only the server's thread touches the link; other threads reach no further than answers, under
// the mutex.
class KcpEcho : public Peer {
 public:
  explicit KcpEcho(Receive handler = {})
      : receive(handler ? std::move(handler) : [this](const auto& bytes) { Send(bytes); }) {
    const int server = Bind(SOCK_DGRAM, port);
    thread = std::thread([this, server] {
      std::vector<uint8_t> buffer(65'536);
      std::unique_ptr<Kcp::KcpLink> link;
      for (int64_t lastUpdate = 0; !stopped;) {
        const auto now = static_cast<uint32_t>(NowMillis());
        if (Readable(server, 2)) {
          sockaddr_in client{};
          socklen_t size = sizeof client;
          const auto got = static_cast<size_t>(
              recvfrom(server, buffer.data(), buffer.size(), 0, reinterpret_cast<sockaddr*>(&client), &size));
          if (!link) {
            uint32_t conversation;
            std::memcpy(&conversation, buffer.data(), 4);
            // The first datagram names the conversation, which both ends must share. The address
            // is captured by value, because client lives only in this block while the link goes on
            // sending to it.
            link = std::make_unique<Kcp::KcpLink>(conversation, [=](std::span<const uint8_t> bytes) {
              sendto(server, bytes.data(), bytes.size(), 0, reinterpret_cast<const sockaddr*>(&client), size);
            });
          }
          link->Input(std::span(buffer).first(got), now);
          while (const size_t count = link->Receive(buffer))
            receive({buffer.begin(), buffer.begin() + static_cast<std::ptrdiff_t>(count)});
        }
        // Taken only after the handler has run: the default handler calls Send, which locks the
        // same mutex and would wait for itself.
        const std::lock_guard lock(mutex);
        // Answers given before a client has come stay queued until there is a link.
        for (; link && !answers.empty(); answers.pop_front()) link->Send(answers.front(), now);
        if (link && NowMillis() - lastUpdate >= 10) {
          link->Update(now);
          lastUpdate = NowMillis();
        }
      }
      close(server);
    });
  }
  ~KcpEcho() override { Stop(); }
  void Send(const std::vector<uint8_t>& bytes) {
    const std::lock_guard lock(mutex);
    answers.push_back(bytes);
  }

 private:
  const Receive receive;
  std::mutex mutex;
  std::deque<std::vector<uint8_t>> answers;
};

}  // namespace zarn::NetModule
