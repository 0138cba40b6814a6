/*
 * Turns a folder of cue sheets, waves and described tones into what the game loads: for each sheet
 * a file of cues and a bank of waves, and one collection that lists them all. SoundPacker reads
 * the project first and then the sheets in sorted order, each adding to the same collection and
 * result. An error ends only the sheet in which it occurs and is noted in the result.
 */
#include "engine/audio/pack/pack_sounds.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <cstring>
#include <fstream>
#include <future>
#include <set>
#include <sstream>

#include "engine/audio/audio_collection.h"
#include "engine/audio/cue_sheet.h"
#include "engine/audio/pack/instruments.h"
#include "engine/audio/pack/tones.h"
#include "engine/audio/pack/vorbis_encoder.h"
#include "engine/audio/pack/wave_store.h"
#include "engine/audio/wave_bank.h"
#include "engine/core/data_reader.h"
#include "engine/core/data_writer.h"

namespace zarn {

using Moxa::Sonavox::AudioCollection;
using Moxa::Sonavox::CueInfo;
using Moxa::Sonavox::CueSheetInfo;
using Moxa::Sonavox::CueSheetVariant;

namespace fs = std::filesystem;

namespace {

constexpr std::string_view sheetEnding = ".cues.json";
constexpr std::string_view musicCategory = "BGM";

std::string ReadAll(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) throw IoError("can't read " + path.string());
  std::ostringstream text;
  text << file.rdbuf();
  return text.str();
}

// Any rate, size and number of channels.
Samples ReadWav(const fs::path& path) {
  SDL_AudioSpec spec;
  Uint8* buffer = nullptr;
  Uint32 size = 0;
  if (SDL_LoadWAV(path.c_str(), &spec, &buffer, &size) == nullptr) throw WaveError(SDL_GetError());
  // Mono stays mono, and everything else becomes stereo.
  const int channels = spec.channels == 1 ? 1 : 2;
  SDL_AudioCVT conversion;
  const int ways = SDL_BuildAudioCVT(&conversion, spec.format, spec.channels, spec.freq, AUDIO_S16SYS,
                                     static_cast<Uint8>(channels), framesPerSecond);
  // SDL converts in place, and the data may grow on the way by up to len_mult times, so the buffer
  // has room for that from the start.
  std::vector<Uint8> bytes(static_cast<size_t>(size) * static_cast<size_t>(std::max(conversion.len_mult, 1)));
  std::copy_n(buffer, size, bytes.begin());
  SDL_FreeWAV(buffer);
  conversion.buf = bytes.data();
  // When nothing needs converting, SDL isn't called again, and len_cvt must already hold the size.
  conversion.len = conversion.len_cvt = static_cast<int>(size);
  if (ways < 0 || (ways > 0 && SDL_ConvertAudio(&conversion) != 0)) throw WaveError(SDL_GetError());
  Samples samples{channels, {}};
  samples.values.resize(static_cast<size_t>(conversion.len_cvt) / sizeof(int16_t));
  std::memcpy(samples.values.data(), bytes.data(), samples.values.size() * sizeof(int16_t));
  return samples;
}

class SoundPacker {
 public:
  SoundPacker(const fs::path& folder, const std::string& place, const std::string& key, const fs::path& kept)
      : folder(folder), place(place), key(key), instruments(folder / "instruments"), store(kept, instruments) {}

  // Works once for each packer, since the result is moved out at the end.
  PackedSounds Run() {
    // The project is optional. It must come before the sheets, which add to the collection that it
    // fills.
    Attempt(folder / "project.json", [&](DataReader& reader, const fs::path& file) {
      if (fs::exists(file)) reader.Fill(collection, Json::Parse(ReadAll(file)));
    });
    std::vector<fs::path> sheets;
    for (const auto& entry : fs::directory_iterator(folder)) {
      if (entry.path().string().ends_with(sheetEnding)) sheets.push_back(entry.path());
    }
    std::ranges::sort(sheets);
    for (const fs::path& sheet : sheets) {
      Attempt(sheet, [&](DataReader& reader, const fs::path& file) { PackSheet(reader, file); });
    }
    result.collection = DataWriter().Write(collection);
    return std::move(result);
  }

 private:
  // Runs one step with a reader of its own, so that problems are told with the right file.
  // JsonError is caught first because it knows the line. Problems that the reader has gathered are
  // added even when the step threw.
  template <class F> void Attempt(const fs::path& file, F&& step) {
    DataReader reader(file.string());
    try {
      step(reader, file);
    } catch (const JsonError& error) {
      result.errors.push_back(file.string() + ":" + std::to_string(error.position.line) + ": " + error.reason);
    } catch (const Error& error) {
      result.errors.push_back(file.string() + ": " + error.what());
    }
    for (const DataProblem& problem : reader.Problems()) result.errors.push_back(problem.ToString());
  }

  void PackSheet(DataReader& reader, const fs::path& file) {
    std::string name = file.filename().string();
    name.resize(name.size() - sheetEnding.size());
    // "battle.jpn.cues.json" is the sheet "battle" in "jpn", while "battle.cues.json" has the
    // default language. Both end up as variants of one sheet.
    const size_t dot = name.find('.');
    const std::string language = dot == std::string::npos ? AudioCollection::defaultLanguage : name.substr(dot + 1);
    const std::string sheetName = name.substr(0, dot);

    Json data = Json::Parse(ReadAll(file));
    const Json tones = data["tones"];
    // The tones are only needed for packing. They go before the sheet is filled and written, so
    // neither sees them.
    data.Remove("tones");
    CueSheet sheet;
    reader.Fill(sheet, data);

    // All waves are begun before the first is waited for, so that they needn't be made one after
    // the other. What went wrong in one is thrown by get, and ends this sheet.
    std::map<std::string, WaveStore::Wave> begun;
    for (const std::string& wave : WavesOf(sheet)) begun.emplace(wave, MakeWave(reader, wave, tones));
    std::map<std::string, std::string> waves;
    for (const auto& [wave, encoded] : begun) waves.emplace(wave, encoded.get());
    CueSheetVariant variant{language, place + "/" + name + ".cues", place + "/" + name + ".waves", {}};
    for (const Cue& cue : sheet.cues) variant.Cues.push_back(Describe(cue, sheetName, waves, data));
    // The sheet is written only now, after all its waves and cues have passed, so a failed one
    // leaves no files and no variant.
    result.files[name + ".cues"] = data.Write();
    result.files[name + ".waves"] = WaveBank::Write(waves, key);
    InfoOf(sheetName).Variants.push_back(std::move(variant));
  }

  // A wave that several cues share is named once, and so is encoded and stored once.
  static std::set<std::string> WavesOf(const CueSheet& sheet) {
    std::set<std::string> names;
    for (const Cue& cue : sheet.cues) {
      names.insert(cue.waves.begin(), cue.waves.end());
      for (const Cue::Variant& variant : cue.variants) {
        if (!variant.wave.empty()) names.insert(variant.wave);
      }
    }
    return names;
  }

  // A described tone comes before a file of the same name, and an Ogg file before a WAV, which
  // still has to be encoded. Files are done at once, but are handed out as futures, too, so that
  // PackSheet can treat all waves alike.
  WaveStore::Wave MakeWave(DataReader& reader, const std::string& name, const Json& tones) {
    if (const Json* described = tones.Find(name)) {
      ToneWave wave;
      reader.Fill(wave, *described);
      return store.Encoded(wave, *described);
    }
    const fs::path file = folder / "waves" / name;
    std::promise<std::string> wave;
    if (fs::exists(file.string() + ".ogg")) wave.set_value(ReadAll(file.string() + ".ogg"));
    else if (fs::exists(file.string() + ".wav")) wave.set_value(EncodeWave(ReadWav(file.string() + ".wav")));
    else throw WaveError("there is no wave " + name);
    return wave.get_future().share();
  }

  CueInfo Describe(const Cue& cue, const std::string& sheet, const std::map<std::string, std::string>& waves,
                   const Json& data) {
    // The first sheet with a cue keeps its name. The same cue may come again in another language
    // of that sheet, but not in a different sheet.
    if (!names.emplace(cue.name, sheet).second && names[cue.name] != sheet) {
      data.Fail("the cue " + cue.name + " stands in " + names[cue.name] + " as well");
    }
    CueInfo info{cue.name, 0, cue.id, cue.num, {}, sheet, cue.priority, cue.PreFirst};
    for (const Cue::Block& block : cue.blocks) {
      info.Blocks.push_back(block.name);
      if (!collection.Blocks.Contains(block.name)) collection.Blocks.push_back(block.name);
    }
    if (!cue.stops.empty()) collection.FuncCues.push_back({cue.name, cue.stops.Contains(musicCategory)});
    // The first wave stands for all the others of the cue, also when variants differ in length.
    if (!cue.waves.empty()) info.Duration = DurationOf(cue, FramesOfWave(waves.at(cue.waves[0])));
    return info;
  }

  static float DurationOf(const Cue& cue, int64_t frames) {
    // With blocks, only their own loops count and the loop of the cue is ignored. One looping
    // block is enough to make the whole cue endless, which is told as -1.
    const bool isEndless = cue.blocks.empty() ? cue.loop : std::ranges::any_of(cue.blocks, &Cue::Block::loop);
    if (isEndless) return -1;
    // Without blocks, the cue lasts at least as long as its wave, even if the sheet names a
    // shorter time.
    int64_t milliseconds = cue.blocks.empty() ? std::max<int64_t>(MillisecondsOf(frames), cue.lasts) : 0;
    for (const Cue::Block& block : cue.blocks) {
      // A block without an end goes on to the end of the wave. In a wave of 3000 ms, one from 500
      // to 2000 and one from 500 without an end add up to 1500 + 2500, so 4 seconds.
      milliseconds += (block.to > 0 ? block.to : MillisecondsOf(frames)) - block.from;
    }
    return static_cast<float>(milliseconds) / 1000;
  }

  // Finds the sheet or adds it with the next number, counted from 1 if the project brought none.
  // The reference is meant for use at once, as a later sheet may move the list.
  CueSheetInfo& InfoOf(const std::string& sheet) {
    const auto found = std::ranges::find(collection.CueSheets, sheet, &CueSheetInfo::Name);
    if (found != collection.CueSheets.end()) return *found;
    collection.CueSheets.push_back({sheet, collection.CueSheets.Count() + 1, AudioCollection::defaultLanguage, {}});
    return collection.CueSheets.back();
  }

  const fs::path folder;
  const std::string place, key;
  // This must stand before the store, which is constructed with it; members are made in the order
  // of their declaration.
  const Instruments instruments;
  WaveStore store;
  AudioCollection collection;
  std::map<std::string, std::string> names;  // the sheet of each cue
  PackedSounds result;
};

}  // namespace

PackedSounds PackSounds(const fs::path& folder, const std::string& place, const std::string& key, const fs::path& kept) {
  return SoundPacker(folder, place, key, kept).Run();
}

}  // namespace zarn
