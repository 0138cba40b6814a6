/*
 * Packs Ogg Vorbis waves into one file and opens them by name. Write puts an index before the
 * encrypted waves, and the WaveBank constructor reads only that index. Open then leads from
 * MediaFile through FileBytes to a Decoder, and gives a reader of decoded samples for a short wave
 * or a StreamReader for a long one. DecodeWave and FramesOfWave use the same Decoder on bytes in
 * memory.
 */
#include "engine/audio/wave_bank.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <fstream>

#include "engine/audio/media_file.h"

namespace zarn {
namespace {

constexpr std::string_view magic = "ZWB1";
// 96000 frames, which in stereo take 384000 bytes once decoded. Waves up to this length stay in
// memory, longer ones are decoded while they play.
constexpr int64_t longestDecoded = 2 * framesPerSecond;

// Where the bytes of one Ogg file come from.
class ByteSource {
 public:
  virtual ~ByteSource() = default;
  virtual size_t Read(char* target, size_t count, uint64_t from) = 0;
  virtual uint64_t Size() const = 0;
};

// Doesn't own the text, which must outlive it.
class TextBytes final : public ByteSource {
 public:
  explicit TextBytes(std::string_view text) : text(text) {}
  size_t Read(char* target, size_t count, uint64_t from) override {
    // Relies on from being no more than the size, or the subtraction would wrap around.
    // Decoder::Seek keeps to that.
    count = std::min(count, text.size() - static_cast<size_t>(from));
    std::memcpy(target, text.data() + from, count);
    return count;
  }
  uint64_t Size() const override { return text.size(); }

 private:
  const std::string_view text;
};

class FileBytes final : public ByteSource {
 public:
  explicit FileBytes(MediaFile file) : file(std::move(file)) {}
  size_t Read(char* target, size_t count, uint64_t from) override {
    // The Decoder keeps the place, so the file is moved before each read.
    file.GoTo(static_cast<int64_t>(from));
    return static_cast<size_t>(file.Read(target, static_cast<int>(count)));
  }
  uint64_t Size() const override { return static_cast<uint64_t>(file.Size()); }

 private:
  MediaFile file;
};

// Feeds vorbisfile through callbacks and hands out float frames. The library holds a pointer to
// this object, so it must stay at one address.
class Decoder {
 public:
  explicit Decoder(std::unique_ptr<ByteSource> source) : bytes(std::move(source)) {
    // There is no callback for closing, since bytes belongs to this object and goes with it.
    const ov_callbacks callbacks{&Read, &Seek, nullptr, &Tell};
    if (ov_open_callbacks(this, &stream, nullptr, 0, callbacks) != 0) throw WaveError("this is no Ogg Vorbis file");
    channels = ov_info(&stream, 0)->channels;
    if (channels <= 2 && IsAllAlike()) return;
    // Needed by hand, as the destructor doesn't run after a throw in the constructor.
    ov_clear(&stream);
    throw WaveError("a wave has one or two channels, the same all through, and " + std::to_string(framesPerSecond) +
                    " frames a second");
  }
  ~Decoder() { ov_clear(&stream); }
  Decoder(const Decoder&) = delete;
  Decoder& operator=(const Decoder&) = delete;

  int Channels() const { return channels; }
  // Covers the parts together. It is negative when the library can't tell, which DecodeAll guards
  // against.
  int64_t Length() { return ov_pcm_total(&stream, -1); }
  void GoTo(int64_t frame) {
    // Reading on from where the last read ended needs no seek, which would be slow.
    if (!isBroken && ov_pcm_tell(&stream) != frame) Check(ov_pcm_seek(&stream, frame));
  }
  // Some frames of each channel; fewer than wanted, 0 at the end.
  int Next(int frames, float**& values) {
    // After a hole the library goes on behind it, so another try is worthwhile. Other errors give
    // 0, like the end. The values stay in the library's memory and last only until it is called
    // again.
    while (!isBroken) {
      const long count = ov_read_float(&stream, &values, frames, nullptr);
      Check(count);
      if (count != OV_HOLE) return static_cast<int>(std::max(count, 0L));
    }
    return 0;
  }
  bool HasHoles() const { return hasHoles; }  // so far, in damaged files

 private:
  // A file may have several parts, one after the other.
  bool IsAllAlike() {
    // channels is kept once and nothing here changes the rate, so a part that differs from the
    // first can't be played.
    for (int part = 0; part < ov_streams(&stream); ++part) {
      const vorbis_info* info = ov_info(&stream, part);
      if (info->channels != channels || info->rate != framesPerSecond) return false;
    }
    return true;
  }

  // Works like fread: the answer counts whole items, not bytes.
  static size_t Read(void* target, size_t size, size_t count, void* self) {
    auto& decoder = *static_cast<Decoder*>(self);
    const size_t read = decoder.bytes->Read(static_cast<char*>(target), size * count, decoder.place);
    decoder.place += read;
    return size == 0 ? 0 : read / size;
  }
  static int Seek(void* self, ogg_int64_t offset, int origin) {
    auto& decoder = *static_cast<Decoder*>(self);
    const auto size = static_cast<int64_t>(decoder.bytes->Size());
    const int64_t from = origin == SEEK_SET ? 0 : origin == SEEK_CUR ? static_cast<int64_t>(decoder.place) : size;
    // The end itself is allowed: vorbisfile goes there and asks Tell to learn the size. After a
    // refusal place is unchanged.
    if (from + offset < 0 || from + offset > size) return -1;
    decoder.place = static_cast<uint64_t>(from + offset);
    return 0;
  }
  // Once the library can't make its decoder, it would go on with half of one, and crash.
  void Check(long result) {
    // Both flags stay set. A broken decoder answers 0 from Next and no longer seeks, and it counts
    // as having holes, so Open refuses a short wave like that.
    isBroken |= result == OV_EBADLINK;
    hasHoles |= isBroken || result == OV_HOLE;
  }
  static long Tell(void* self) { return static_cast<long>(static_cast<Decoder*>(self)->place); }

  const std::unique_ptr<ByteSource> bytes;
  uint64_t place = 0;
  OggVorbis_File stream{};
  int channels = 1;
  bool hasHoles = false;
  bool isBroken = false;
};

Samples DecodeAll(Decoder& decoder) {
  Samples samples{decoder.Channels(), {}};
  // Only room made in advance: the loop below runs until Next gives 0, whatever the length said.
  samples.values.reserve(static_cast<size_t>(std::max<int64_t>(decoder.Length(), 0) * samples.channels));
  float** values = nullptr;
  while (const int count = decoder.Next(4096, values)) {
    for (int i = 0; i < count; ++i) {
      for (int channel = 0; channel < samples.channels; ++channel) {
        // Decoded Vorbis can go beyond 1, and even 1.0 gives 32768, one more than int16_t holds.
        // It becomes 32767.
        const float value = std::clamp(values[channel][i] * 32768, -32768.0f, 32767.0f);
        samples.values.push_back(static_cast<int16_t>(std::lrint(value)));
      }
    }
  }
  return samples;
}

// Decodes as it is read.
class StreamReader final : public WaveReader {
 public:
  // source is empty after the move, so the length is asked of the member, which must stay declared
  // before length.
  explicit StreamReader(std::unique_ptr<Decoder> source) : decoder(std::move(source)), length(decoder->Length()) {}

  int64_t Length() const override { return length; }

  void AddTo(Channels sum, int frames, int64_t from, Gains gains) override {
    decoder->GoTo(from);
    float** values = nullptr;
    for (int done = 0; done < frames;) {
      const int count = decoder->Next(frames - done, values);
      if (count == 0) return;  // a damaged file: silence
      const float* left = values[0];
      const float* right = values[decoder->Channels() - 1];
      for (int i = 0; i < count; ++i) {
        // The library may give fewer frames than wanted. If 1024 come as 576 and 448, the second
        // lot starts at step 576, so the volume goes on without a jump. No scaling is needed, as
        // these are floats already.
        const auto step = static_cast<float>(done + i);
        sum.left[done + i] += (gains.left + step * gains.leftStep) * left[i];
        sum.right[done + i] += (gains.right + step * gains.rightStep) * right[i];
      }
      done += count;
    }
  }

 private:
  const std::unique_ptr<Decoder> decoder;
  const int64_t length;
};

// Reads the lowest byte first on any processor: 01 02 becomes 513. After a short read the missing
// bytes count as 0 and the stream has failed, which the constructor of WaveBank checks.
template <class T> T Take(std::istream& in) {
  uint8_t bytes[sizeof(T)]{};
  in.read(reinterpret_cast<char*>(bytes), sizeof(T));
  T value = 0;
  // Widened to T before the shift, since an int has no room for the upper bytes of a 64-bit
  // number.
  for (size_t i = 0; i < sizeof(T); ++i) value = static_cast<T>(value | static_cast<T>(T{bytes[i]} << (8 * i)));
  return value;
}

// Writes in the order that Take reads.
template <class T> void Put(std::string& out, T value) {
  for (size_t i = 0; i < sizeof(T); ++i) out += static_cast<char>(value >> (8 * i));
}

}  // namespace

WaveBank::WaveBank(std::string name) : file(std::move(name)) {
  std::ifstream in(file, std::ios::binary | std::ios::ate);
  if (!in) throw IoError("can't read " + file);
  const auto fileSize = static_cast<uint64_t>(in.tellg());
  in.seekg(0);
  char start[4]{};
  in.read(start, 4);
  // In a file of fewer than 4 bytes the rest of start stays 0, so it is refused here too.
  if (std::string_view(start, 4) != magic) throw WaveError(file + " is no file of waves");
  const auto count = Take<uint32_t>(in);
  if (!in) throw WaveError(file + " is damaged");
  for (uint32_t i = 0; i < count; ++i) {
    std::string wave(Take<uint16_t>(in), '\0');
    in.read(wave.data(), static_cast<std::streamsize>(wave.size()));
    Entry entry;
    entry.place = Take<uint64_t>(in);
    entry.size = Take<uint64_t>(in);
    entry.frames = Take<int64_t>(in);
    // Subtracts instead of adding place and size, which could overflow on damaged numbers; place
    // is checked first so that the difference can't wrap. In a file of 1000 bytes a wave at 900
    // may have up to 100.
    if (!in || entry.place > fileSize || entry.size > fileSize - entry.place) throw WaveError(file + " is damaged");
    entries.emplace(std::move(wave), std::move(entry));
  }
}

std::unique_ptr<WaveReader> WaveBank::Open(std::string_view wave) {
  const auto found = entries.find(wave);
  if (found == entries.end()) return nullptr;
  Entry& entry = found->second;
  if (entry.samples) return ReadSamples(entry.samples);
  MediaFile bytes(file, static_cast<int64_t>(entry.place), static_cast<int64_t>(entry.size));
  auto decoder = std::make_unique<Decoder>(std::make_unique<FileBytes>(std::move(bytes)));
  // Each Open of a long wave gets a decoder of its own, so it can play at several places at once.
  if (decoder->Length() > longestDecoded) return std::make_unique<StreamReader>(std::move(decoder));
  auto samples = std::make_shared<const Samples>(DecodeAll(*decoder));
  // Holes show only while decoding, so this comes after DecodeAll, and before the samples are
  // stored for later calls.
  if (decoder->HasHoles()) throw WaveError(file + " is damaged");
  entry.samples = std::move(samples);
  return ReadSamples(entry.samples);
}

// Takes the length from the index and opens no wave.
std::unique_ptr<WaveReader> WaveBank::OpenSilent(std::string_view wave) const {
  const auto found = entries.find(wave);
  return found == entries.end() ? nullptr : ReadSilence(found->second.frames);
}

std::string WaveBank::Write(const std::map<std::string, std::string>& waves, const std::string& key) {
  std::string bytes(magic), all;
  Put(bytes, static_cast<uint32_t>(waves.size()));
  // Places count from the start of the file, so the size of the index must be known before the
  // first is written. Each entry has 2 bytes for the length of the name, the name, and 24 for
  // three numbers: a single wave named hit starts at 8 + 2 + 3 + 24 = 37.
  uint64_t place = bytes.size();
  for (const auto& [name, ogg] : waves) place += 2 + name.size() + 24;
  for (const auto& [name, ogg] : waves) {
    const std::string wave = MediaFile::Encrypt(ogg, key);
    Put(bytes, static_cast<uint16_t>(name.size()));
    bytes += name;
    Put(bytes, place + all.size());
    // The size is that of the encrypted bytes, as they lie in the file. The frames are counted
    // from the plain ones, where a wave of the wrong kind throws a WaveError.
    Put(bytes, static_cast<uint64_t>(wave.size()));
    Put(bytes, FramesOfWave(ogg));
    all += wave;
  }
  return bytes + all;
}

namespace {

// The Decoder is built right in the caller's place, as C++17 guarantees for a returned temporary.
// So it needs no move, and the library's pointer to it stays right.
Decoder Reading(std::string_view ogg) { return Decoder(std::make_unique<TextBytes>(ogg)); }

}  // namespace

Samples DecodeWave(std::string_view ogg) {
  Decoder decoder = Reading(ogg);
  return DecodeAll(decoder);
}

// The Decoder lives until the length has been read; no samples are decoded into memory for it.
int64_t FramesOfWave(std::string_view ogg) { return Reading(ogg).Length(); }

}  // namespace zarn
