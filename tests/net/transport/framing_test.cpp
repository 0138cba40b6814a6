/*
 * Checks the layers beneath a connection without any network: framing of messages, the queue
 * between threads, slices, sealed datagrams, and the RDP packet queue with its round-trip window.
 * The framing tests write into and read from Loop, a byte stream in memory; the others call their
 * class directly and compare exact bytes, numbers and exceptions.
 */
#include <gtest/gtest.h>

#include "net/transport/big_endian.h"
#include "net/transport/net_queue.h"
#include "net/transport/protocol.h"
#include "net/transport/rdp/packet_queue.h"
#include "net/transport/slice.h"

namespace zarn::NetModule {
namespace {

// Gives back what was written, a few bytes at a time.
struct Loop : ByteStream {
  std::vector<uint8_t> bytes;
  size_t writes = 0;
  size_t Read(std::span<uint8_t> buffer) override {
    // At most three bytes a call, fewer than even the length field, so a reader has to put its
    // pieces together. An empty stream gives 0, which ReadPack must report as IoError.
    const size_t count = std::min({buffer.size(), bytes.size(), size_t{3}});
    std::copy_n(bytes.begin(), count, buffer.begin());
    bytes.erase(bytes.begin(), bytes.begin() + static_cast<std::ptrdiff_t>(count));
    return count;
  }
  void Write(std::span<const uint8_t> part) override {
    ++writes;
    bytes.insert(bytes.end(), part.begin(), part.end());
  }
  void Close() override {}
};

TEST(Framing, KeepsMessagesWholeAndGathersThem) {
  Loop loop;
  ProtocolWriter writer(loop, false);
  ProtocolReader reader(loop, false);
  GameProtocol protocol;
  // Four bytes of length, two of ID and two of body make 8. The length field itself counts only ID
  // and body, hence the 4 in the bytes below.
  EXPECT_EQ(protocol.WritePack({0x0102, {9, 8}}, writer), 8);
  EXPECT_EQ(protocol.WritePack({7, {}}, writer), 6);
  writer.Flush();
  EXPECT_EQ(loop.writes, 1u);
  EXPECT_EQ(loop.bytes, (std::vector<uint8_t>{0, 0, 0, 4, 1, 2, 9, 8, 0, 0, 0, 2, 0, 7}));
  GameNetPack pack;
  EXPECT_EQ(protocol.ReadPack(reader, pack), 8);
  EXPECT_EQ(pack.body, (std::vector<uint8_t>{9, 8}));
  protocol.ReadPack(reader, pack);
  EXPECT_EQ(pack.msgID, 7);
  EXPECT_TRUE(pack.body.empty());
  EXPECT_THROW(protocol.ReadPack(reader, pack), IoError);
}

TEST(Framing, RefusesLengthsThatCannotBe) {
  // Lengths 1 and 0 leave no room for the two-byte ID, 0x400001 is one more than 4 MiB, and the
  // last is the largest 32-bit number, which must not turn negative in the text.
  for (const std::vector<uint8_t>& length :
       {std::vector<uint8_t>{0, 0, 0, 1, 5}, {0, 0, 0, 0}, {0, 0x40, 0, 1}, {255, 255, 255, 255}}) {
    Loop loop;
    loop.bytes = length;
    ProtocolReader reader(loop, false);
    GameNetPack pack;
    try {
      GameProtocol().ReadPack(reader, pack);
      ADD_FAILURE();
    } catch (const Error& e) {
      EXPECT_EQ(std::string(e.what()), "bytesSize len=" + std::to_string(BigEndian::ToUInt32(length)) + " err");
    }
  }
}

TEST(NetQueues, EndWaitsAlsoWhenInterruptedBefore) {
  NetQueue queue(10, "test");
  queue.Push({1, std::vector<uint8_t>(8)});
  EXPECT_FALSE(queue.TryPush({2, {}}));
  // From here on a call that would have to wait throws, but what is already queued can still be
  // taken: Pop gives message 1 and throws only when nothing is left.
  queue.Interrupt();
  EXPECT_THROW(queue.Push({2, {}}), ThreadInterruptedError);
  EXPECT_EQ(queue.Pop().msgID, 1);
  EXPECT_THROW(queue.Pop(), ThreadInterruptedError);
  queue.Dispose();
  EXPECT_THROW(queue.ByteSize(), DisposedError);
}

TEST(Slices, CountFromTheEndAndCheck) {
  int array[] = {0, 1, 2, 3, 4, 5, 6, 7};
  // Negative positions count back from the length: of 8 elements, -4 and -1 mean 4 up to but not
  // including 7.
  const auto part = Slice<int>::Make(array, -4, -1);
  EXPECT_EQ(std::vector<int>(part.begin(), part.end()), (std::vector{4, 5, 6}));
  EXPECT_EQ(part.Get(-1), 6);
  EXPECT_EQ(part.Cut(0, -2).Length(), 1);
  EXPECT_THROW(part.Get(3), IndexError);
  EXPECT_THROW(part.Get(-4), IndexError);
  EXPECT_THROW(Slice<int>::Make(array, 5, 3), IndexError);
  // A slice refers to the array and doesn't copy it: the values 0 and 1 land in array[4] and
  // array[5].
  EXPECT_EQ(Slice<int>::Make(array, 0, 2).CopyTo(part), 2);
  EXPECT_EQ(array[5], 1);
}

TEST(Datagrams, AreRefusedWhenDamaged) {
  RDP::DatagramWriter writer({.Kind = RDP::PacketKind::Ack, .Ack = 5, .AckBits = 3});
  const auto sealed = writer.Seal();
  std::vector<uint8_t> bytes(sealed.begin(), sealed.end());
  ASSERT_EQ(bytes.size(), 14u);
  EXPECT_EQ(RDP::Open(bytes), 10u);
  // Each of the 112 bits is flipped, tried, and flipped back by the same XOR, so there is one
  // wrong bit at a time. Open gives the length without the 4-byte trailer, or 0 for a refusal.
  for (size_t bit = 0; bit < bytes.size() * 8; ++bit) {
    bytes[bit / 8] ^= 1 << bit % 8;
    EXPECT_EQ(RDP::Open(bytes), 0u);
    bytes[bit / 8] ^= 1 << bit % 8;
  }
  EXPECT_EQ(RDP::Open(std::span(bytes).first(3)), 0u);
}

TEST(PacketQueue, AcknowledgesByNumberAndBits) {
  const auto isHeld = [](RDP::Queue& queue, uint32_t seq) { return queue.With(seq, [](auto&) { return true; }); };
  RDP::Queue queue("test");
  RDP::Window window;
  for (uint32_t seq = 0; seq < RDP::Queue::Size; ++seq) ASSERT_TRUE(queue.Write({seq, false, {}}));
  EXPECT_FALSE(queue.Write({RDP::Queue::Size, false, {}})) << "its slot holds an unacknowledged load";
  EXPECT_EQ(queue.Ack(0, 0, window), 0u);
  // Ack names the next number awaited, so 2 confirms 0 and 1. Bit 0 stands for the number after
  // it, 3, which makes three confirmed while 2 stays held for sending again.
  EXPECT_EQ(queue.Ack(2, 1, window), 3u);
  for (uint32_t seq : {0, 1, 3}) EXPECT_FALSE(isHeld(queue, seq));
  EXPECT_TRUE(isHeld(queue, 2));
  EXPECT_EQ(queue.Ack(1, 0, window), 0u) << "stale";
  EXPECT_EQ(queue.Ack(3 + RDP::Queue::Size, 0, window), 0u) << "too far ahead";
}

TEST(PacketQueue, DeliversInOrderAndTellsOfGaps) {
  RDP::Queue queue("test");
  std::vector<uint8_t> message;
  const uint8_t a[] = {1}, b[] = {2};
  EXPECT_TRUE(queue.Set({1, false, b}));
  EXPECT_FALSE(queue.Set({1, false, b})) << "there already";
  EXPECT_FALSE(queue.Set({RDP::Queue::Size + 1, false, b}));
  EXPECT_FALSE(queue.Read(message));
  EXPECT_EQ(queue.GetAck().AckBits, 1u);
  // Filling the gap releases both packets. The true flag says that the message goes on in the next
  // one, and Read appends, so the two bodies join to {1, 2}.
  EXPECT_TRUE(queue.Set({0, true, a}));
  EXPECT_EQ(queue.Read(message), true);
  EXPECT_EQ(queue.Read(message), false);
  EXPECT_EQ(message, (std::vector<uint8_t>{1, 2}));
  EXPECT_EQ(queue.GetAck().Ack, 2u);
}

TEST(Window, KeepsTheLargestRoundTrip) {
  RDP::Window window;
  window.Append(0);
  EXPECT_EQ(window.HistoryMin(), 0);
  for (int64_t sample : {30, 80, 50}) window.Append(sample);
  // Despite its name it gives the largest sample: 80 out of 0, 30, 80 and 50.
  EXPECT_EQ(window.HistoryMin(), 80);
  EXPECT_THROW(window.Append(-1), ArgumentOutOfRangeError);
}

}  // namespace
}  // namespace zarn::NetModule
