/*
 * Encodes 16-bit samples as Ogg Vorbis in memory. EncodeWave cuts them into parts, gives each to
 * an Encoder of its own and joins the results in their order, whichever is ready first. Each part
 * is a complete stream with its own headers, so a file of several parts is a chain of streams. An
 * Encoder serves for one call of Encode, which ends its stream and gives its bytes away.
 */
#include "engine/audio/pack/vorbis_encoder.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <future>
#include <utility>

#include "engine/core/error.h"

namespace zarn {
namespace {

void Append(std::string& file, const ogg_page& page) {
  file.append(reinterpret_cast<const char*>(page.header), static_cast<size_t>(page.header_len));
  file.append(reinterpret_cast<const char*>(page.body), static_cast<size_t>(page.body_len));
}

class Encoder {
 public:
  Encoder(int channels, float quality, int number) {
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, channels, framesPerSecond, quality) != 0) {
      // The destructor doesn't run for an object whose constructor throws, so `info` is cleared
      // here.
      vorbis_info_clear(&info);
      throw InvalidOperationError("a wave can't be encoded");
    }
    vorbis_comment_init(&comment);
    vorbis_analysis_init(&state, &info);
    vorbis_block_init(&state, &block);
    // Streams in one file need different numbers. They are counted instead of drawn by chance,
    // which keeps the bytes the same every time.
    ogg_stream_init(&stream, number);
  }
  // In reverse order of the constructor: the block belongs to the state, and the state uses `info`
  // to the end.
  ~Encoder() {
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
  }
  Encoder(const Encoder&) = delete;
  Encoder& operator=(const Encoder&) = delete;

  std::string Encode(const Samples& samples, int64_t from, int64_t to) {
    ogg_packet head, comments, codes;
    // Vorbis wants three header packets first and sound on a fresh page after them. Hence the
    // flush, which also gives out pages that are not full.
    vorbis_analysis_headerout(&state, &comment, &head, &comments, &codes);
    for (ogg_packet* packet : {&head, &comments, &codes}) ogg_stream_packetin(&stream, packet);
    ogg_page page;
    while (ogg_stream_flush(&stream, &page) != 0) Append(file, page);

    constexpr int64_t step = 1024;
    for (; from < to; from += step) {
      const auto count = static_cast<int>(std::min(step, to - from));
      float** values = vorbis_analysis_buffer(&state, count);
      for (int channel = 0; channel < samples.channels; ++channel) {
        for (int i = 0; i < count; ++i) {
          values[channel][i] = samples.values[static_cast<size_t>((from + i) * samples.channels + channel)] / 32768.0f;
        }
      }
      vorbis_analysis_wrote(&state, count);
      WriteBlocks();
    }
    // Zero frames mean the end. The encoder then releases what it held back and marks the last
    // packet, so WriteBlocks has to run once more.
    vorbis_analysis_wrote(&state, 0);
    WriteBlocks();
    return std::move(file);
  }

 private:
  void WriteBlocks() {
    ogg_packet packet;
    ogg_page page;
    // One call of `wrote` can complete no block or several, so all three loops run until nothing
    // is left. Pages come out when they are full, or at the end of the stream.
    while (vorbis_analysis_blockout(&state, &block) == 1) {
      vorbis_analysis(&block, nullptr);
      vorbis_bitrate_addblock(&block);
      while (vorbis_bitrate_flushpacket(&state, &packet) != 0) {
        ogg_stream_packetin(&stream, &packet);
        while (ogg_stream_pageout(&stream, &page) != 0) Append(file, page);
      }
    }
  }

  vorbis_info info;
  vorbis_comment comment;
  vorbis_dsp_state state;
  vorbis_block block;
  ogg_stream_state stream;
  std::string file;
};

}  // namespace

std::string EncodeWave(const Samples& samples, float quality, std::vector<int64_t> ends) {
  if (ends.empty()) ends.push_back(samples.Frames());
  std::vector<std::future<std::string>> parts;
  int64_t from = 0;
  // Ends are frames from the start of the samples and must ascend: {100, 250} gives 0 to 99 and
  // 100 to 249. Frames behind the last end are not encoded.
  for (const int64_t to : ends) {
    const auto encode = [&samples, quality, from, to, number = static_cast<int>(parts.size()) + 1] {
      return Encoder(samples.channels, quality, number).Encode(samples, from, to);
    };
    // A single part is deferred and runs in `get` on the caller's thread, without a new one.
    parts.push_back(std::async(ends.size() > 1 ? std::launch::async : std::launch::deferred, encode));
    from = to;
  }
  std::string file;
  for (std::future<std::string>& part : parts) file += part.get();
  return file;
}

}  // namespace zarn
