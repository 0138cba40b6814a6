/*
 * Encodes computed frames as a Theora stream in Ogg pages and returns the bytes of the file. The
 * header packets go first, each on a page of its own, then the frames, and WritePages moves
 * finished pages from the stream into the string. Width and height must be multiples of 16, the
 * unit of Theora's frame sizes.
 */
#include "engine/audio/movie_encoder.h"

#include <theora/theoraenc.h>

#include <vector>

namespace zarn {
namespace {

void WritePages(std::string& file, ogg_stream_state& stream, bool flushes) {
  ogg_page page;
  // A pageout waits until a page is full enough, while a flush forces out what there is. The page
  // points into the stream's memory, so it is copied before the next call.
  while ((flushes ? ogg_stream_flush(&stream, &page) : ogg_stream_pageout(&stream, &page)) != 0) {
    file.append(reinterpret_cast<const char*>(page.header), static_cast<size_t>(page.header_len));
    file.append(reinterpret_cast<const char*>(page.body), static_cast<size_t>(page.body_len));
  }
}

}  // namespace

std::string EncodeMovie(int width, int height, int frames, bool hasAlpha, const std::function<int(int, int, int)>& light) {
  th_info info;
  th_info_init(&info);
  info.frame_width = info.pic_width = static_cast<ogg_uint32_t>(width);
  info.frame_height = info.pic_height = static_cast<ogg_uint32_t>(height);
  info.fps_numerator = 25;
  info.fps_denominator = 1;
  info.quality = 63;
  // Three bits count the frames since the last key frame, hence 1 << 3 = 8.
  info.keyframe_granule_shift = 3;
  th_enc_ctx* encoder = th_encode_alloc(&info);
  th_comment comment;
  th_comment_init(&comment);
  char name[] = "ALPHA", value[] = "1";
  if (hasAlpha) th_comment_add_tag(&comment, name, value);

  std::string file;
  ogg_stream_state stream;
  ogg_stream_init(&stream, 7);
  ogg_packet packet;
  while (th_encode_flushheader(encoder, &comment, &packet) > 0) {
    ogg_stream_packetin(&stream, &packet);
    WritePages(file, stream, true);
  }
  // The colour planes have half the width and height. 128 means no colour, so both can share one
  // buffer.
  std::vector<uint8_t> bright(static_cast<size_t>(width * height)), grey(bright.size() / 4, 128);
  th_ycbcr_buffer planes{{width, height, width, bright.data()},
                         {width / 2, height / 2, width / 2, grey.data()},
                         {width / 2, height / 2, width / 2, grey.data()}};
  for (int frame = 0; frame < frames; ++frame) {
    for (int i = 0; i < width * height; ++i) {
      // Brightness is stored in the video range: 0 becomes 16, 100 becomes 101 and 255 becomes
      // 235.
      bright[static_cast<size_t>(i)] = static_cast<uint8_t>(16 + light(frame, i % width, i / width) * 219 / 255);
    }
    th_encode_ycbcr_in(encoder, planes);
    while (th_encode_packetout(encoder, frame + 1 == frames, &packet) > 0) ogg_stream_packetin(&stream, &packet);
    WritePages(file, stream, frame % 5 == 4);  // several frames share a page
  }
  WritePages(file, stream, true);
  ogg_stream_clear(&stream);
  th_comment_clear(&comment);
  th_encode_free(encoder);
  th_info_clear(&info);
  return file;
}

}  // namespace zarn
