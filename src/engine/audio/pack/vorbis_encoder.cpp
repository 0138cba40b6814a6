#include "engine/audio/pack/vorbis_encoder.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>

#include "engine/core/error.h"

namespace zarn {
namespace {

void Append(std::string& file, const ogg_page& page) {
  file.append(reinterpret_cast<const char*>(page.header), static_cast<size_t>(page.header_len));
  file.append(reinterpret_cast<const char*>(page.body), static_cast<size_t>(page.body_len));
}

class Encoder {
 public:
  Encoder(int channels, float quality) {
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, channels, framesPerSecond, quality) != 0) {
      vorbis_info_clear(&info);
      throw InvalidOperationError("a wave can't be encoded");
    }
    vorbis_comment_init(&comment);
    vorbis_analysis_init(&state, &info);
    vorbis_block_init(&state, &block);
    ogg_stream_init(&stream, 1);
  }
  ~Encoder() {
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
  }
  Encoder(const Encoder&) = delete;
  Encoder& operator=(const Encoder&) = delete;

  std::string Encode(const Samples& samples) {
    ogg_packet head, comments, codes;
    vorbis_analysis_headerout(&state, &comment, &head, &comments, &codes);
    for (ogg_packet* packet : {&head, &comments, &codes}) ogg_stream_packetin(&stream, packet);
    ogg_page page;
    while (ogg_stream_flush(&stream, &page) != 0) Append(file, page);

    constexpr int64_t step = 1024;
    for (int64_t from = 0; from < samples.Frames(); from += step) {
      const auto count = static_cast<int>(std::min(step, samples.Frames() - from));
      float** values = vorbis_analysis_buffer(&state, count);
      for (int channel = 0; channel < samples.channels; ++channel) {
        for (int i = 0; i < count; ++i) {
          values[channel][i] = samples.values[static_cast<size_t>((from + i) * samples.channels + channel)] / 32768.0f;
        }
      }
      vorbis_analysis_wrote(&state, count);
      WriteBlocks();
    }
    vorbis_analysis_wrote(&state, 0);
    WriteBlocks();
    return std::move(file);
  }

 private:
  void WriteBlocks() {
    ogg_packet packet;
    ogg_page page;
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

std::string EncodeWave(const Samples& samples, float quality) { return Encoder(samples.channels, quality).Encode(samples); }

}  // namespace zarn
