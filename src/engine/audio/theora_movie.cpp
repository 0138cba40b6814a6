/*
 * Decodes Ogg Theora movies and paints single frames as RGBA. OggPages cuts the file into pages
 * and knows where each begins; TheoraMovie feeds those of one stream to libogg and gives the
 * packets to the decoder. The constructor depends on its order: the headers make the decoder,
 * counting frames uses it, and Restart goes back to the first picture. Afterwards GoTo decodes up
 * to a frame and Paint shows what the decoder holds. The place in the file, the stream state and
 * current must move together, which Restart sees to.
 */
#include "engine/audio/theora_movie.h"

#include <algorithm>
#include <cstring>
#include <string_view>

namespace zarn {
namespace {

constexpr int portion = 65536;
constexpr int nearby = 30;  // so many frames are decoded in passing, to get to a later one

// Colours by BT.601, in 65536ths.
int LightOf(uint8_t value) { return (value - 16) * 76309 + 32768; }
// Black, 16, gives 32768 >> 16 = 0 and white, 235, gives 16744439 >> 16 = 255. Strong colours can
// land outside, hence the clamp.
uint32_t ToByte(int value) { return static_cast<uint32_t>(std::clamp(value >> 16, 0, 255)); }

// Two pixels share a colour.
void PaintRow(const uint8_t* __restrict light, const uint8_t* __restrict blues, const uint8_t* __restrict reds, int width,
              uint8_t* __restrict target) {
  for (int pair = 0; pair < width / 2; ++pair) {
    const int b = blues[pair] - 128, r = reds[pair] - 128;
    const int red = 104597 * r, green = -25675 * b - 53279 * r, blue = 132201 * b;
    for (int i = 2 * pair; i < 2 * pair + 2; ++i) {
      const int l = LightOf(light[i]);
      // On a little-endian processor the bytes lie in memory as red, green, blue, alpha.
      const uint32_t pixel = ToByte(l + red) | ToByte(l + green) << 8 | ToByte(l + blue) << 16 | 0xff000000u;
      std::memcpy(target + 4 * i, &pixel, 4);
    }
  }
}

void PaintAlpha(const uint8_t* light, int width, uint8_t* target) {
  for (int i = 0; i < width; ++i) target[4 * i + 3] = static_cast<uint8_t>(ToByte(LightOf(light[i])));
}

}  // namespace

OggPages::OggPages(MediaFile source) : file(std::move(source)) {
  ogg_sync_init(&sync);
  GoTo(0);
}

OggPages::~OggPages() { ogg_sync_clear(&sync); }

void OggPages::GoTo(int64_t newPlace) {
  // Drops what was read ahead, or bytes from the old place would be joined to those from the new
  // one.
  ogg_sync_reset(&sync);
  file.GoTo(newPlace);
  place = newPlace;
}

bool OggPages::Next(ogg_page& page) {
  for (;;) {
    // Above 0 it is the size of a whole page, below 0 the number of bytes skipped, and 0 asks for
    // more data. Counting both keeps place right: after a first page of 58 bytes the next starts
    // at 58.
    const long bytes = ogg_sync_pageseek(&sync, &page);
    if (bytes > 0) {
      pageStart = place;
      place += bytes;
      return true;
    }
    if (bytes < 0) {  // something that is no page
      place -= bytes;
      continue;
    }
    const int read = file.Read(ogg_sync_buffer(&sync, portion), portion);
    if (read == 0) return false;
    ogg_sync_wrote(&sync, read);
  }
}

TheoraMovie::TheoraMovie(MediaFile file) : pages(std::move(file)) {
  th_info_init(&format);
  // A destructor doesn't run when its constructor throws, so the decoder, format and stream are
  // freed here.
  try {
    ReadHeaders();
    CountFrames();
    Restart(0);
  } catch (...) {
    Clear();
    throw;
  }
}

TheoraMovie::~TheoraMovie() { Clear(); }

void TheoraMovie::Clear() {
  if (decoder != nullptr) th_decode_free(decoder);
  th_info_clear(&format);
  ogg_stream_clear(&stream);
}

void TheoraMovie::ReadHeaders() {
  th_comment comment;
  th_comment_init(&comment);
  th_setup_info* setup = nullptr;
  ogg_page page;
  ogg_packet packet;
  int state = 1;  // of the header packets: above 0 until the first picture
  bool isFound = false;
  while (state > 0 && pages.Next(page)) {
    const int serial = ogg_page_serialno(&page);
    // Until Theora is found, each stream that begins replaces the one tried before. Afterwards
    // pages of other streams are passed over.
    if (ogg_page_bos(&page) != 0 && !isFound) {
      ogg_stream_clear(&stream);
      ogg_stream_init(&stream, serial);
    }
    if (stream.serialno != serial || ogg_stream_pagein(&stream, &page) != 0) continue;
    while (state > 0 && ogg_stream_packetout(&stream, &packet) == 1) {
      // Above 0 for a header, 0 at the first picture packet, below 0 for an error. Once a header
      // was accepted, an error ends the loop and no decoder is made.
      state = th_decode_headerin(&format, &comment, &setup, &packet);
      if (state > 0) isFound = true;
      else if (!isFound) state = 1;  // a stream of another kind
    }
  }
  firstPage = pages.PageStart();
  // Judged in 64 bits, so the product can't overflow, and before the decoder takes memory for it.
  // The errors are thrown further down, after setup and comment have been freed.
  const bool isTooLarge = int64_t{format.frame_width} * format.frame_height > MovieInfo::mostPixels;
  if (state == 0 && !isTooLarge) decoder = th_decode_alloc(&format, setup);
  th_setup_free(setup);
  char name[] = "ALPHA";
  info.hasAlpha = th_comment_query_count(&comment, name) > 0;
  th_comment_clear(&comment);
  if (decoder == nullptr) throw MovieError(isTooLarge ? "a movie of too many pixels" : "this is no movie");
  if (format.pixel_fmt == TH_PF_444) throw MovieError("two pixels beside each other must share a colour");
  // Made even because PaintRow works in pairs: 641 becomes 640. With alpha the file stacks two
  // pictures, colour above and alpha below, so 720 rows give a height of 360.
  info.width = static_cast<int>(format.pic_width) / 2 * 2;
  info.height = static_cast<int>(format.pic_height) / (info.hasAlpha ? 2 : 1);
  info.fpsN = static_cast<int>(format.fps_numerator);
  info.fpsD = static_cast<int>(std::max(format.fps_denominator, 1u));
  if (info.width <= 0 || info.height <= 0 || info.fpsN <= 0) throw MovieError("a movie of no size");
}

// The last page tells.
void TheoraMovie::CountFrames() {
  ogg_page page;
  // Tries the last 131072 bytes first, and goes through everything from firstPage only if they
  // tell nothing. Later pages overwrite the count, so the last one wins.
  for (int64_t from = std::max(firstPage, pages.Size() - 2 * portion); info.frames == 0; from = firstPage) {
    pages.GoTo(from);
    while (pages.Next(page)) {
      // A page on which no packet ends has the position -1.
      if (ogg_page_serialno(&page) != stream.serialno || ogg_page_granulepos(&page) < 0) continue;
      info.frames = static_cast<int>(th_granule_frame(decoder, ogg_page_granulepos(&page))) + 1;
    }
    if (from == firstPage) break;
  }
}

// Walks through the packets without decoding and notes where reading must start for each key
// frame. Say page A holds packets 0, 1 and the start of 2, and page B the rest of 2 and then 3.
// Packet 2 is noted as A with 2 skipped, and 3 as B with 0, because libogg drops the tail of 2
// when reading starts at B.
void TheoraMovie::FindKeyFrames() {
  pages.GoTo(firstPage);
  ogg_stream_reset(&stream);
  ogg_page page;
  ogg_packet packet;
  int frame = 0;
  int64_t begin = firstPage;  // of the packet that comes next
  int begun = 0;              // packets before it that began on the same page
  while (pages.Next(page)) {
    if (ogg_page_serialno(&page) != stream.serialno) continue;
    if (ogg_page_continued(&page) == 0) {
      begin = pages.PageStart();
      begun = 0;
    }
    ogg_stream_pagein(&stream, &page);
    while (ogg_stream_packetout(&stream, &packet) == 1) {
      if (th_packet_iskeyframe(&packet) == 1) keyFrames.push_back({frame, begin, begun});
      ++frame;
      begun = begin == pages.PageStart() ? begun + 1 : 0;
      begin = pages.PageStart();
    }
  }
}

bool TheoraMovie::NextPacket(ogg_packet& packet) {
  ogg_page page;
  for (;;) {
    const int result = ogg_stream_packetout(&stream, &packet);
    if (result == 1) return true;
    if (result < 0) continue;  // a gap in the file
    do {
      if (!pages.Next(page)) return false;
    } while (ogg_page_serialno(&page) != stream.serialno);
    ogg_stream_pagein(&stream, &page);
  }
}

// Goes to the last key frame at or before the wanted one, so that its packet comes next. Frame 0
// needs no list, which spares a movie that only plays on the walk through the file.
void TheoraMovie::Restart(int frame) {
  KeyFrame start{0, firstPage, 0};
  if (frame > 0) {
    if (keyFrames.empty()) FindKeyFrames();
    for (const KeyFrame& key : keyFrames) {
      if (key.frame <= frame) start = key;
    }
  }
  pages.GoTo(start.page);
  ogg_stream_reset(&stream);
  ogg_packet packet;
  for (int i = 0; i < start.skipped; ++i) NextPacket(packet);
  // One less, since DecodeNext counts up: with key frames 0 and 64, a restart for 100 sets 63, and
  // GoTo then decodes 64 to 100.
  current = start.frame - 1;
}

bool TheoraMovie::DecodeNext() {
  ogg_packet packet;
  if (!NextPacket(packet)) return false;
  hasPicture |= th_decode_packetin(decoder, &packet, nullptr) == 0;  // a damaged frame looks like the one before
  // Counts damaged packets too, so that current keeps in step with the file.
  ++current;
  return true;
}

void TheoraMovie::GoTo(int frame) {
  frame = std::clamp(frame, 0, std::max(info.frames - 1, 0));
  // From frame 10, frame 40 is reached by decoding on, and 41 by a restart.
  if (frame < current || frame > current + nearby) Restart(frame);
  while (current < frame && DecodeNext()) {
  }
}

void TheoraMovie::Paint(std::span<uint8_t> pixels) {
  if (!hasPicture) return;
  th_ycbcr_buffer planes;
  // The planes point into the decoder's memory, so they are used up before another packet goes in.
  th_decode_ycbcr_out(decoder, planes);
  // In 4:2:0 two rows share one row of colours; in 4:2:2 each row has its own.
  const int yShift = format.pixel_fmt == TH_PF_420 ? 1 : 0;
  const int left = static_cast<int>(format.pic_x), top = static_cast<int>(format.pic_y);
  for (int row = 0; row < info.height; ++row) {
    const int y = top + row;
    const uint8_t* light = planes[0].data + y * planes[0].stride + left;
    const uint8_t* blue = planes[1].data + (y >> yShift) * planes[1].stride + left / 2;
    const uint8_t* red = planes[2].data + (y >> yShift) * planes[2].stride + left / 2;
    // The bottom row goes first in memory: at 640 x 360, row 0 starts at byte 359 * 640 * 4 =
    // 919040.
    uint8_t* target = &pixels[static_cast<size_t>(info.height - 1 - row) * static_cast<size_t>(info.width) * 4];
    PaintRow(light, blue, red, info.width, target);
    // Must follow PaintRow, which sets alpha to 255.
    if (info.hasAlpha) PaintAlpha(light + info.height * planes[0].stride, info.width, target);
  }
}

}  // namespace zarn
