/*
 * Feeds damaged datagrams to the KCP and RDP receivers to see that they survive them. Both tests
 * start from genuine traffic, pass it through Change with a fixed seed and hand on the result. The
 * KCP test drives two links on one thread with a made-up clock; the RDP test sends over loopback
 * sockets while a second thread accepts streams and counts its reads in an atomic.
 */
#include <gtest/gtest.h>
#include <sys/ioctl.h>

#include <cstdlib>
#include <random>

#include "engine/core/log.h"
#include "net/transport/big_endian.h"
#include "net/transport/peers.h"

// Datagrams come from anybody. MUTATIONS says how many changed ones are tried; with address checks:
//
//   MUTATIONS=100000 ./test --preset asan net/transport net/fight_server
namespace zarn::NetModule {
namespace {

int CountOfMutations() {
  const char* wanted = std::getenv("MUTATIONS");
  // Text that is no number gives 0: the KCP test then does nothing, while the RDP test still sends
  // until its first read.
  return wanted == nullptr ? 3000 : std::atoi(wanted);
}

// Some bytes differ, and sometimes the end is missing.
std::vector<uint8_t> Change(std::vector<uint8_t> bytes, std::mt19937& random) {
  // One to four writes, which may hit one place twice or put back the same value. The input must
  // not be empty, since its size is the divisor.
  for (uint32_t changes = 1 + random() % 4; changes > 0; --changes)
    bytes[random() % bytes.size()] = static_cast<uint8_t>(random());
  if (random() % 4 == 0) bytes.resize(1 + random() % bytes.size());
  return bytes;
}

TEST(ChangedDatagrams, DoKcpNoHarm) {
  std::mt19937 random(3);
  std::vector<std::vector<uint8_t>> sent;
  const auto keep = [&](std::span<const uint8_t> datagram) { sent.emplace_back(datagram.begin(), datagram.end()); };
  auto sender = std::make_unique<Kcp::KcpLink>(1, keep), receiver = std::make_unique<Kcp::KcpLink>(1, keep);
  std::vector<uint8_t> buffer(65'536);
  for (int i = 0; i < CountOfMutations(); ++i) {
    const auto now = static_cast<uint32_t>(i * 10);
    if (i % 200 == 0) {  // the window is full of nonsense by now
      sender = std::make_unique<Kcp::KcpLink>(1, keep);
      receiver = std::make_unique<Kcp::KcpLink>(1, keep);
    }
    sender->Send(std::span(buffer).first(1 + random() % 3000), now);
    sender->Update(now);
    receiver->Update(now);
    // The batch is taken out first: should Input call keep, appending to the vector being walked
    // would break the loop.
    for (const std::vector<uint8_t>& datagram : std::exchange(sent, {})) {
      for (const auto& link : {sender.get(), receiver.get()}) link->Input(Change(datagram, random), now);
    }
    while (receiver->Receive(buffer) > 0) {
    }
  }
}

TEST(ChangedDatagrams, DoRdpNoHarm) {
  const LogSink before = SetLogSink([](LogLevel, std::string_view, std::string_view) {});
  uint16_t ports[2];
  const int own = Bind(SOCK_DGRAM, ports[0]), peer = Bind(SOCK_DGRAM, ports[1]);
  for (const auto& [from, to] : {std::pair(own, ports[1]), std::pair(peer, ports[0])}) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(to);
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    connect(from, reinterpret_cast<sockaddr*>(&address), sizeof address);
  }
  Socket socket(Socket::Kind::Udp, own);
  std::atomic<int> reads = 0;
  std::thread reader([&] {
    std::vector<uint8_t> buffer(4 << 20);
    while (!socket.IsStopped()) {
      try {  // a new one each time that the peer has driven the last one mad
        const auto stream = RDP::RdpStream::Accept(socket);
        for (;; ++reads) stream->Read(buffer);
      } catch (const Error&) {
      }
    }
  });
  std::mt19937 random(5);
  const std::vector<uint8_t> payload(300, 7);
  const int count = CountOfMutations();
  // Past the count it goes on until the reader has one success, at most 20,000 datagrams more, or
  // a slow start would fail the check on reads.
  for (int i = 0; i < count || (reads == 0 && i < count + 20'000); ++i) {  // a busy machine reads later
    RDP::DatagramWriter writer({.Kind = static_cast<RDP::PacketKind>(random() % 4),
                                .Ack = static_cast<uint32_t>(random() % 50),
                                .AckBits = static_cast<uint32_t>(random())});
    writer.Append({static_cast<uint32_t>(i % 100), random() % 4 == 0, std::span(payload).first(random() % payload.size())});
    const auto sealed = writer.Seal();
    std::vector<uint8_t> bytes(sealed.begin(), sealed.end() - RDP::TrailerSize);
    // XOR with the untouched body's hash takes that hash out of the trailer and leaves the rest.
    // With the changed body's hash put in, the trailer fits again, so the damage reaches the code
    // behind the checksum.
    const uint32_t mask = BigEndian::ToUInt32(sealed.last(RDP::TrailerSize)) ^ RDP::Hash(bytes);
    bytes = Change(bytes, random);
    const uint32_t trailer = RDP::Hash(bytes) ^ mask;  // whoever means harm writes a right one
    bytes.resize(bytes.size() + RDP::TrailerSize);
    BigEndian::PutBytes(std::span(bytes).last(RDP::TrailerSize), trailer);
    send(peer, bytes.data(), bytes.size(), MSG_NOSIGNAL);
    if (i >= count) usleep(1000);
    else if (i % 50 == 0) usleep(100);
  }
  const auto isUnread = [&] {
    int size = 0;  // of the next datagram
    return ioctl(own, FIONREAD, &size) == 0 && size > 0;
  };
  while (isUnread()) usleep(1000);
  // The queue is drained before Stop, and the sink comes back only after join, since the reader
  // may log until then.
  socket.Stop();
  reader.join();
  close(peer);
  EXPECT_GT(reads, 0);
  SetLogSink(before);
}

}  // namespace
}  // namespace zarn::NetModule
