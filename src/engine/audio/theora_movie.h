#pragma once

#include <theora/theoradec.h>

#include <vector>

#include "engine/audio/media_file.h"
#include "engine/audio/movie_source.h"

namespace zarn {

// The pages of an Ogg file, each with its place.
class OggPages {
 public:
  explicit OggPages(MediaFile source);
  ~OggPages();
  OggPages(const OggPages&) = delete;
  OggPages& operator=(const OggPages&) = delete;

  int64_t Size() const { return file.Size(); }
  void GoTo(int64_t newPlace);
  bool Next(ogg_page& page);  // false at the end
  int64_t PageStart() const { return pageStart; }

 private:
  MediaFile file;
  ogg_sync_state sync;
  int64_t place = 0;  // of what the sync state looks at next
  int64_t pageStart = 0;
};

class TheoraMovie final : public MovieSource {
 public:
  explicit TheoraMovie(MediaFile file);
  ~TheoraMovie() override;

  const MovieInfo& Info() const override { return info; }
  void GoTo(int frame) override;
  void Paint(std::span<uint8_t> pixels) override;

 private:
  // A frame that needs no other: the so-and-so-manyth packet that begins on a page.
  struct KeyFrame {
    int frame;
    int64_t page;
    int skipped;
  };

  void ReadHeaders();
  void CountFrames();
  void FindKeyFrames();
  bool NextPacket(ogg_packet& packet);
  void Restart(int frame);
  bool DecodeNext();
  void Clear();

  OggPages pages;
  ogg_stream_state stream{};
  th_info format{};
  th_dec_ctx* decoder = nullptr;
  MovieInfo info;
  int64_t firstPage = 0;  // with pictures
  std::vector<KeyFrame> keyFrames;  // found when somebody jumps
  int current = -1;
  bool hasPicture = false;  // the decoder; before that it gives any memory
};

}  // namespace zarn
