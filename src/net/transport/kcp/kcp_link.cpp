/*
 * Turns a stream of bytes into numbered segments and back, with acknowledgements, retransmission
 * and flow control. Send cuts bytes into waiting segments, and Flush moves them to inFlight as the
 * window allows and packs them into datagrams for the output. Input handles what arrives:
 * acknowledgements clear inFlight, data goes through early to ready, where Receive picks it up.
 * Receive itself sends nothing, so a window update that it asks for leaves with the next Send,
 * Input or Update. The times passed in must come from one millisecond clock.
 */
#include "net/transport/kcp/kcp_link.h"

#include <algorithm>
#include <cstdlib>

namespace zarn::NetModule::Kcp {

namespace {

// Conversation 4, command 1, fragment 1, window 2, then timestamp, number, expected number and
// size with 4 each.
constexpr size_t headerSize = 24;
constexpr size_t maxDatagram = 1200;
constexpr size_t maxData = maxDatagram - headerSize;
constexpr uint32_t windowSize = 256;
constexpr uint32_t fastResendAfter = 2;
constexpr uint32_t interval = 10;
constexpr uint32_t minTimeout = 30;
constexpr uint32_t maxTimeout = 60'000;
constexpr uint32_t firstProbeWait = 7'000;
constexpr uint32_t maxProbeWait = 120'000;

// Numbers and times wrap around.
int32_t Difference(uint32_t later, uint32_t earlier) { return static_cast<int32_t>(later - earlier); }

// Lowest byte first: 0x1234 as 16 bits becomes 34 12.
template <class T> void Put(std::vector<uint8_t>& out, T value) {
  for (size_t i = 0; i < sizeof value; ++i) out.push_back(static_cast<uint8_t>(value >> 8 * i));
}

// Moves the span past what it read. There is no length check, so the caller must know that enough
// bytes are left.
template <class T> T Take(std::span<const uint8_t>& in) {
  T value = 0;
  for (size_t i = 0; i < sizeof value; ++i) value |= static_cast<T>(static_cast<T>(in[i]) << 8 * i);
  in = in.subspan(sizeof value);
  return value;
}

uint32_t ReadUInt32(std::span<const uint8_t> in) { return Take<uint32_t>(in); }

}  // namespace

// 3000 bytes become segments of 1176, 1176 and 648. A later call first fills up the last one if it
// is still waiting, which stream mode allows because message borders don't matter.
void KcpLink::Send(std::span<const uint8_t> bytes, uint32_t now) {
  while (!bytes.empty()) {
    if (waiting.empty() || waiting.back().data.size() == maxData) waiting.emplace_back();
    std::vector<uint8_t>& data = waiting.back().data;
    const auto part = bytes.first(std::min(bytes.size(), maxData - data.size()));
    data.insert(data.end(), part.begin(), part.end());
    bytes = bytes.subspan(part.size());
  }
  Flush(now);
}

size_t KcpLink::Receive(std::span<uint8_t> buffer) {
  const bool wasFull = ready.size() >= windowSize;
  size_t done = 0;
  while (done < buffer.size() && !ready.empty()) {
    const auto rest = std::span(ready.front()).subspan(readOfFirst);
    const size_t count = std::min(rest.size(), buffer.size() - done);
    std::copy_n(rest.begin(), count, buffer.begin() + static_cast<std::ptrdiff_t>(done));
    done += count;
    readOfFirst += count;
    // The buffer is full in the middle of a segment; readOfFirst remembers where the next call
    // goes on.
    if (count < rest.size()) break;
    ready.pop_front();
    readOfFirst = 0;
  }
  // The room just made may let segments in that were held back in early. Only if a full window is
  // still open after that does the other side need to hear of it, as it may have stopped sending.
  TakeOrdered();
  if (wasFull && ready.size() < windowSize) tellsWindow = true;
  return done;
}

// Anybody can send datagrams under the address of the other side.
bool KcpLink::IsOwn(std::span<const uint8_t> in) const {
  // Walks over all segments of the datagram before Input changes anything, so one bad segment
  // discards the whole datagram and Input can read without checking lengths. An empty datagram
  // passes.
  while (in.size() >= headerSize) {
    const auto command = static_cast<Command>(in[4]);
    const size_t size = headerSize + ReadUInt32(in.subspan(20));
    const bool isKnown = command >= Command::Push && command <= Command::TellWindow;
    if (ReadUInt32(in) != conversation || !isKnown || size > in.size()) return false;
    in = in.subspan(size);
  }
  return true;
}

void KcpLink::Input(std::span<const uint8_t> in, uint32_t now) {
  if (!IsOwn(in)) return;
  std::optional<Acknowledgement> newest;
  while (in.size() >= headerSize) {
    Take<uint32_t>(in);  // conversation
    const auto command = static_cast<Command>(Take<uint8_t>(in));
    Take<uint8_t>(in);  // fragment number: always 0 in stream mode
    const auto window = Take<uint16_t>(in);
    const auto timestamp = Take<uint32_t>(in);
    const auto number = Take<uint32_t>(in);
    const auto expected = Take<uint32_t>(in);
    const auto size = Take<uint32_t>(in);
    const auto data = in.first(size);
    in = in.subspan(size);

    remoteWindow = window;
    // Each segment, whatever its command, also confirms all numbers before the one its sender
    // expects next.
    TakeAcknowledged(expected);
    switch (command) {
      case Command::Ack: {
        // The timestamp is our own, sent back, so the difference is the round trip of that very
        // copy, even after a retransmission.
        if (const int32_t roundTrip = Difference(now, timestamp); roundTrip >= 0) MeasureRoundTrip(roundTrip);
        std::erase_if(inFlight, [&](const Segment& segment) { return segment.number == number; });
        firstUnacknowledged = inFlight.empty() ? nextNumber : inFlight.front().number;
        if (!newest || Difference(number, newest->number) > 0) newest = {number, timestamp};
        break;
      }
      case Command::Push:
        // Beyond the window the segment is dropped without an acknowledgement, so the other side
        // will send it again.
        if (Difference(number, nextExpected + windowSize) >= 0) break;
        // Duplicates are acknowledged too, since the first acknowledgement may have been lost and
        // the other side would go on repeating.
        acknowledgements.push_back({number, timestamp});
        if (Difference(number, nextExpected) >= 0) TakeData(number, data);
        break;
      case Command::AskWindow: tellsWindow = true; break;
      case Command::TellWindow: break;
    }
  }
  // Counted once per datagram, however many acknowledgements it holds: with 5, 6 and 7 in flight,
  // one that confirms 7 adds one to 5 and 6.
  if (newest) CountSkipped(*newest);
  Flush(now);
}

// What had left before a segment was sent again says nothing of it.
void KcpLink::CountSkipped(const Acknowledgement& newest) {
  for (Segment& segment : inFlight)
    segment.skipped += Difference(segment.number, newest.number) < 0 && Difference(newest.timestamp, segment.timestamp) >= 0;
}

void KcpLink::TakeAcknowledged(uint32_t expected) {
  while (!inFlight.empty() && Difference(inFlight.front().number, expected) < 0) inFlight.pop_front();
  firstUnacknowledged = inFlight.empty() ? nextNumber : inFlight.front().number;
}

void KcpLink::TakeData(uint32_t number, std::span<const uint8_t> data) {
  // Finds the first held segment that isn't before this one, which keeps early sorted and shows a
  // duplicate at once.
  auto place = std::ranges::find_if(early, [&](const Segment& held) { return Difference(held.number, number) >= 0; });
  if (place != early.end() && place->number == number) return;
  Segment segment;
  segment.number = number;
  segment.data.assign(data.begin(), data.end());
  early.insert(place, std::move(segment));
  TakeOrdered();
}

// What has come without a gap can be read, as far as there is room.
void KcpLink::TakeOrdered() {
  while (!early.empty() && early.front().number == nextExpected && ready.size() < windowSize) {
    // An empty segment moves the expected number on but takes no place in ready.
    if (!early.front().data.empty()) ready.push_back(std::move(early.front().data));
    early.pop_front();
    ++nextExpected;
  }
}

// A first round trip of 100 gives a variation of 50 and a time-out of 100 + 4 * 50 = 300. If 60
// follows, the variation becomes 47, the smoothed value 95 and the time-out 283.
void KcpLink::MeasureRoundTrip(int32_t roundTrip) {
  if (smoothedRoundTrip == 0) {
    smoothedRoundTrip = roundTrip;
    roundTripVariation = roundTrip / 2;
  } else {
    const int32_t deviation = std::abs(roundTrip - smoothedRoundTrip);
    roundTripVariation = (3 * roundTripVariation + deviation) / 4;
    smoothedRoundTrip = std::max(1, (7 * smoothedRoundTrip + roundTrip) / 8);
  }
  const auto wanted =
      static_cast<uint32_t>(smoothedRoundTrip) + std::max(interval, static_cast<uint32_t>(4 * roundTripVariation));
  timeout = std::clamp(wanted, minTimeout, maxTimeout);
}

void KcpLink::Update(uint32_t now) { Flush(now); }

uint16_t KcpLink::FreeWindow() const {
  return static_cast<uint16_t>(ready.size() < windowSize ? windowSize - ready.size() : 0);
}

// Window and expected number are filled in here and not when the segment was made, so a repeated
// segment carries the current state. 50 segments without data fill one datagram.
void KcpLink::Append(const Segment& segment) {
  if (datagram.size() + headerSize + segment.data.size() > maxDatagram) SendDatagram();
  Put(datagram, conversation);
  Put(datagram, static_cast<uint8_t>(segment.command));
  Put(datagram, uint8_t{0});
  Put(datagram, FreeWindow());
  Put(datagram, segment.timestamp);
  Put(datagram, segment.number);
  Put(datagram, nextExpected);
  Put(datagram, static_cast<uint32_t>(segment.data.size()));
  datagram.insert(datagram.end(), segment.data.begin(), segment.data.end());
}

void KcpLink::SendDatagram() {
  if (!datagram.empty()) output(datagram);
  datagram.clear();
}

// Acknowledgements, probes and data share datagrams where they fit. The last SendDatagram leaves
// nothing behind for a later call.
void KcpLink::Flush(uint32_t now) {
  for (const auto& [number, timestamp] : acknowledgements) {
    Append({.command = Command::Ack, .timestamp = timestamp, .number = number, .data = {}});
  }
  acknowledgements.clear();
  ProbeWindow(now);
  if (asksWindow) Append({.command = Command::AskWindow, .data = {}});
  if (tellsWindow) Append({.command = Command::TellWindow, .data = {}});
  asksWindow = tellsWindow = false;
  SendNewAndLost(now);
  SendDatagram();
}

// The other side has no room: ask from time to time, since its answer may get lost.
void KcpLink::ProbeWindow(uint32_t now) {
  if (remoteWindow > 0) {
    probeWait = 0;
  } else if (probeWait == 0) {
    // The first call that finds no room only starts the wait. Probes then follow after 7000 ms,
    // 10500 ms, 15750 ms and so on, up to the maximum.
    probeWait = firstProbeWait;
    probeAt = now + probeWait;
  } else if (Difference(now, probeAt) >= 0) {
    probeWait = std::min(probeWait + probeWait / 2, maxProbeWait);
    probeAt = now + probeWait;
    asksWindow = true;
  }
}

void KcpLink::SendNewAndLost(uint32_t now) {
  const uint32_t window = std::min(windowSize, remoteWindow);
  // The window counts from the oldest unacknowledged number: with 10 as the oldest and room for 4,
  // numbers up to 13 may leave.
  while (!waiting.empty() && Difference(nextNumber, firstUnacknowledged + window) < 0) {
    inFlight.push_back(std::move(waiting.front()));
    waiting.pop_front();
    inFlight.back().number = nextNumber++;
  }
  for (Segment& segment : inFlight) {
    // A line that has filled up since then answers later.
    const uint32_t patience = std::max(segment.timeout, timeout);
    if (segment.sends == 0) {
      segment.timeout = timeout;
    } else if (Difference(now, segment.timestamp + patience) >= 0) {
      // Each time-out lengthens the segment's own wait by half, such as from 200 to 300 and 450; a
      // fast resend leaves it alone.
      segment.timeout += segment.timeout / 2;
    } else if (segment.skipped < fastResendAfter) {
      continue;
    }
    ++segment.sends;
    // Counting starts afresh for the new copy, and the new timestamp keeps acknowledgements of
    // earlier departures from counting against it.
    segment.skipped = 0;
    segment.timestamp = now;
    Append(segment);
  }
}

}  // namespace zarn::NetModule::Kcp
