/*
 * Plays cues for sound sources and keeps the volume of the running sounds up to date. Play chooses
 * a wave, works out its stretches and volume, and hands them to the mixer under a new id; a
 * playback with the same id is kept here, and Remove drops both together. Update, hooked into the
 * main loop, moves time on itself where no speakers do, fetches the mixer's state, sets volumes
 * and removes what has ended. Stop only begins the end unless the mixer reports it at once, so a
 * playback may outlast it.
 */
#include "engine/audio/audio_engine.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <sstream>
#include <utility>

#include "engine/audio/mixer.h"
#include "engine/audio/sound_source.h"
#include "engine/audio/speakers.h"
#include "engine/audio/wave_bank.h"
#include "engine/core/damaged_files.h"
#include "engine/core/data_reader.h"
#include "engine/core/frame_time.h"
#include "engine/core/log.h"
#include "engine/scene/transform.h"

namespace zarn {
namespace {

constexpr std::string_view logTag = "Audio";
constexpr const char* masterCategory = "MASTER_OUT";

Ptr<AudioEngine>& Current() {
  static Ptr<AudioEngine> current;
  return current;
}

Ref<CueSheet> ReadSheet(const std::string& file) {
  std::ifstream in(file, std::ios::binary);
  if (!in) throw IoError("can't read " + file);
  std::ostringstream text;
  text << in.rdbuf();
  DataReader reader(file);
  const Ref<CueSheet> sheet = reader.Create<CueSheet>(Json::Parse(text.view()));
  // Must come before the sheet is handed out, so that RegisterSheet keeps none that had problems.
  reader.ThrowProblems();
  return sheet;
}

// Gives one stretch for each block, in the same order, so that the index of a block is also that
// of its stretch; Play and SetNextBlock count on this. A cue without blocks becomes one stretch
// over the whole wave. The length must be at least 1, or the clamps below have no valid range.
std::vector<Mixer::Stretch> StretchesOf(const Cue& cue, int64_t length, size_t turn) {
  if (cue.blocks.empty()) return {{0, length, cue.loop}};
  std::vector<Mixer::Stretch> stretches;
  for (const Cue::Block& block : cue.blocks) {
    // Blocks of one song share a number, which is 1 plus the place of the first of them; 0 means
    // no song. Songs of "", x, y, x give 0, 2, 3, 2.
    const auto song =
        block.song.empty() ? 0 : 1 + std::ranges::find(cue.blocks, block.song, &Cue::Block::song) - cue.blocks.begin();
    const int64_t from = std::clamp<int64_t>(FramesOf(block.from), 0, length - 1);
    // An end of 0 or less means the end of the wave. Each stretch keeps at least one frame, even
    // when the block's times are reversed or lie beyond the wave.
    const int64_t to = std::clamp(block.to > 0 ? FramesOf(block.to) : length, from + 1, length);
    // The verse is kept relative to the start of the block, and inside it. From frame 1000 to
    // 5000, a verse at 3000 gives 2000, and 3999 is the highest possible.
    const int64_t verse = block.verses.empty() ? 0 : FramesOf(block.verses[turn % block.verses.size()]) - from;
    stretches.push_back(
        {from, to, block.loop, FramesOf(block.bar), FramesOf(cue.tail), song, std::clamp<int64_t>(verse, 0, to - from - 1)});
  }
  return stretches;
}

// The height of the lines between the points; flat beyond them.
float ValueAt(const List<Vector2>& points, float x) {
  // The result is a factor for the volume, so a control without points changes nothing.
  if (points.empty()) return 1;
  for (size_t i = 0; i < points.size(); ++i) {
    if (x > points[i].x) continue;
    if (i == 0) break;
    const Vector2 a = points[i - 1], b = points[i];
    // Here x lies above a.x and not above b.x, so the divisor can't be zero. Between (0, 0) and
    // (10, 1), an x of 4 gives 0.4.
    return a.y + (b.y - a.y) * (x - a.x) / (b.x - a.x);
  }
  return x <= points.front().x ? points.front().y : points.back().y;
}

// Null where there is no sound card.
std::unique_ptr<Speakers> OpenSpeakers(Mixer& mixer) {
  try {
    return std::make_unique<Speakers>(mixer);
  } catch (const IoError& error) {
    Log(LogLevel::Warning, logTag, error.what());
    return nullptr;
  }
}

}  // namespace

AudioEngine::AudioEngine(AudioOutput output) : mixer(std::make_unique<Mixer>()), output(output) {
  if (output == AudioOutput::Speakers) speakers = OpenSpeakers(*mixer);
  // Without a sound card the clock takes over, so that sounds still move on and end. The parameter
  // hides the member, hence `this`.
  if (!speakers && output == AudioOutput::Speakers) this->output = AudioOutput::Clock;
  hook = MainLoop::AddHook(FramePhase::Input, -100, [this] { Update(); });
  Current() = this;
}

AudioEngine::~AudioEngine() = default;

Ptr<AudioEngine> AudioEngine::Instance() { return Current(); }

bool AudioEngine::RegisterSheet(const std::string& name, const std::string& sheetFile, const std::string& waveFile) {
  std::string file = findFile(sheetFile);
  try {
    auto cues = ReadSheet(file);
    // `file` follows what is being read, so that the handler below reports the right one of the
    // two.
    file = findFile(waveFile);
    Sheet sheet{std::move(cues), std::make_unique<WaveBank>(file), {}};
    // Only now that both files could be read does the old sheet go; a failed attempt leaves it in
    // use. It has to go before emplace, which would not replace it.
    UnregisterSheet(name);
    sheets.emplace(name, std::move(sheet));
    return true;
  } catch (const Error& error) {
    Log(LogLevel::Error, logTag, "cue sheet " + name + ": " + error.what());
    if (dynamic_cast<const IoError*>(&error) == nullptr) DamagedFiles::Found.Raise(file);  // a missing sound is none
    return false;
  }
}

void AudioEngine::UnregisterSheet(const std::string& name) {
  // The ids are collected first because Stop may erase from `playbacks`, which would break a loop
  // over it.
  std::vector<PlaybackId> playing;
  for (const auto& [id, playback] : playbacks) {
    if (playback.sheet == name) playing.push_back(id);
  }
  for (PlaybackId id : playing) Stop(id, false);
  sheets.erase(name);
}

// A sound that is fading out still counts until it is removed.
bool AudioEngine::ReadyToRelease(const std::string& name) const {
  return std::ranges::none_of(playbacks, [&](const auto& entry) { return entry.second.sheet == name; });
}

int AudioEngine::BlockIndex(const std::string& sheet, int cueId, const std::string& block) const {
  const auto found = sheets.find(sheet);
  const Cue* cue = found == sheets.end() ? nullptr : found->second.cues->Find(cueId);
  if (cue == nullptr) return -1;
  const auto place = std::ranges::find(cue->blocks, block, &Cue::Block::name);
  return place == cue->blocks.end() ? -1 : static_cast<int>(place - cue->blocks.begin());
}

PlaybackId AudioEngine::Play(SoundSource& source, const std::string& sheetName, int cueId, int firstBlock, int64_t startMs) {
  const auto found = sheets.find(sheetName);
  const Cue* cue = found == sheets.end() ? nullptr : found->second.cues->Find(cueId);
  if (cue == nullptr) return invalidPlayback;
  Sheet& sheet = found->second;
  // Counted for each cue of the sheet, so that repeated plays go through its waves in turn: with
  // three of them 0, 1, 2, 0. A play that is refused below uses up its turn too.
  const size_t turn = sheet.turns[cueId]++;
  Playback playback{sheetName, *cue, &source, ChooseWave(*cue, source, turn)};
  Mixer::Start start;
  start.wave = OpenWave(sheet, *cue, playback.wave);
  if (start.wave == nullptr) return invalidPlayback;

  // All that can refuse the sound comes before MakeRoom and StopCategories, so that others don't
  // end for one that never starts.
  if (apart > 0 && IsDrownedOut(playback)) return invalidPlayback;
  // The newcomer must not be among `playbacks` yet, since ShareInCrowd adds it by itself.
  playback.share = ShareInCrowd(*cue);
  MakeRoom(source);
  // As the newcomer is added later, it may name one of its own categories here without stopping
  // itself.
  StopCategories(cue->stops);
  start.stretches = StretchesOf(*cue, start.wave->Length(), turn);
  // There is at least one stretch, so the subtraction can't wrap. With three blocks, a first block
  // of 7 becomes 2 and a negative one 0.
  start.first = std::min(static_cast<size_t>(std::max(firstBlock, 0)), start.stretches.size() - 1);
  start.skip = FramesOf(std::max<int64_t>(startMs, 0));
  start.tap = source.tap;
  const Sides volume = VolumeOf(playback);
  start.left = volume.left;
  start.right = volume.right;
  start.highest = HighestOf(*cue);
  // `frames` starts at the skipped part, and the difference of the two tells how long the sound
  // has really been running. IsDrownedOut and ShareInCrowd need that.
  playback.frames = playback.skipped = start.skip;
  // When the counter comes round, the id that means no playback is left out.
  if (++lastId == invalidPlayback) lastId = 1;
  mixer->Play(lastId, std::move(start));
  playbacks.insert_or_assign(lastId, std::move(playback));
  source.latest = lastId;
  source.hasEnded = false;
  return lastId;
}

// Null means that the sound can't be played, and the reason has been logged. On the clock nobody
// listens, so the wave is opened silently. A cue without a wave gets silence instead of null, so
// that Play goes on to what the cue stops.
std::unique_ptr<WaveReader> AudioEngine::OpenWave(Sheet& sheet, const Cue& cue, const std::string& name) const {
  if (name.empty()) return ReadSilence(1);  // a cue that only does something
  try {
    auto wave = output == AudioOutput::Clock ? sheet.waves->OpenSilent(name) : sheet.waves->Open(name);
    if (wave != nullptr && wave->Length() > 0) return wave;
    Log(LogLevel::Error, logTag, cue.name + " has no wave " + name);
  } catch (const Error& error) {
    Log(LogLevel::Error, logTag, cue.name + ": " + error.what());
    DamagedFiles::Found.Raise(sheet.waves->File());
  }
  return nullptr;
}

// The first variant whose label is in force wins. For its selector the source's own labels come
// first, then the global ones, then the defaults, and the first that knows the selector decides
// even if its label differs. If the source says calm and the global label is angry, the variant
// for angry is not taken.
const Cue::Variant* AudioEngine::VariantOf(const Cue& cue, const SoundSource& source) const {
  for (const Cue::Variant& variant : cue.variants) {
    for (const auto* known : {&source.labels, &labels, &defaultLabels}) {
      const auto found = known->find(variant.selector);
      if (found == known->end()) continue;
      if (found->second == variant.label) return &variant;
      break;
    }
  }
  return nullptr;
}

List<std::string> AudioEngine::WavesOf(const Cue& cue, const SoundSource& source) const {
  const Cue::Variant* variant = VariantOf(cue, source);
  // A variant without a wave changes only the volume, so the cue keeps its own waves.
  if (variant == nullptr || variant->wave.empty()) return cue.waves;
  List<std::string> waves;
  for (const Cue::Variant& other : cue.variants) {
    // Variants with the same selector and label form a set, through which ChooseWave goes in turn.
    if (other.selector == variant->selector && other.label == variant->label) waves.push_back(other.wave);
  }
  return waves;
}

std::string AudioEngine::ChooseWave(const Cue& cue, const SoundSource& source, size_t turn) const {
  const List<std::string> waves = WavesOf(cue, source);
  return waves.empty() ? "" : waves[turn % waves.size()];
}

// By the same cue from elsewhere, which has just begun. One that is quieter ends instead.
bool AudioEngine::IsDrownedOut(const Playback& newcomer) {
  // Loops and cues with blocks may overlap with themselves.
  if (newcomer.cue.loop || !newcomer.cue.blocks.empty()) return false;
  const auto loudness = [&](const Playback& playback) {
    const Sides volume = playback.source ? VolumeOf(playback) : Sides{};
    // Dividing by the share leaves the crowd out of the comparison: a volume of 0.25 at a share of
    // 0.5 counts as 0.5.
    return std::max(volume.left, volume.right) / playback.share;
  };
  for (const auto& [id, other] : playbacks) {
    const bool isSame = other.sheet == newcomer.sheet && other.cue.id == newcomer.cue.id && !other.isStopping;
    if (!isSame || MillisecondsOf(other.frames - other.skipped) >= apart) continue;
    // At equal loudness the sound that already runs stays.
    if (loudness(other) >= loudness(newcomer)) return true;
    Stop(id);
    // The loop must end here, as Stop may have erased the entry that `other` refers to.
    return false;
  }
  return false;
}

// Many cries at once would be one noise, which covers all the rest.
float AudioEngine::ShareInCrowd(const Cue& cue) const {
  constexpr int64_t together = 150;  // milliseconds
  if (cue.crowd.empty()) return 1;
  const auto isNear = [&](const auto& entry) {
    const Playback& other = entry.second;
    return other.cue.crowd == cue.crowd && !other.isStopping && MillisecondsOf(other.frames - other.skipped) < together;
  };
  // If two others of the crowd have just begun, the newcomer gets a third. Their own shares stay
  // as they were when they started.
  return 1 / static_cast<float>(1 + std::ranges::count_if(playbacks, isNear));
}

void AudioEngine::MakeRoom(const SoundSource& source) {
  std::vector<PlaybackId> playing = PlaybacksOf(source);
  std::erase_if(playing, [&](PlaybackId id) { return playbacks.at(id).isStopping; });
  const size_t limit = static_cast<size_t>(std::max(source.voiceLimit, 0));
  // Leaves one place free for the newcomer: with a limit of 2 and three sounds playing, two are
  // stopped. A limit of 0 or less means no limit, and sounds that are already stopping take no
  // place.
  for (size_t i = 0; limit > 0 && i + limit <= playing.size(); ++i) Stop(playing[i]);
}

void AudioEngine::StopCategories(const List<std::string>& silenced) {
  std::vector<PlaybackId> playing;
  for (const auto& [id, playback] : playbacks) {
    const auto isSilenced = [&](const std::string& category) { return silenced.Contains(category); };
    if (std::ranges::any_of(playback.cue.categories, isSilenced)) playing.push_back(id);
  }
  for (PlaybackId id : playing) Stop(id);
}

// The playback must still have its source, which callers check first. The factors of share, cue,
// source, categories, variant and controls are multiplied; distance and side come last, and only
// for a source in space with a listener.
AudioEngine::Sides AudioEngine::VolumeOf(const Playback& playback) const {
  const Cue& cue = playback.cue;
  const SoundSource& source = *playback.source;
  const auto volumeOf = [&](const std::string& category) {
    const auto taken = subdued.find(category);
    return CategoryVolume(category) * (taken == subdued.end() ? 1 : taken->second.share);
  };
  float volume = playback.share * cue.volume * source.volume * volumeOf(masterCategory);
  for (const std::string& category : cue.categories) {
    // The master category is already in the product, so a cue that lists it must not count it
    // twice.
    if (category != masterCategory) volume *= volumeOf(category);
  }
  if (const Cue::Variant* variant = VariantOf(cue, source)) volume *= variant->volume;
  for (const Cue::Control& control : cue.controls) {
    const auto value = source.controls.find(control.name);
    // A control that the source has not set leaves the volume as it is.
    if (value != source.controls.end()) volume *= ValueAt(control.points, value->second);
  }
  if (!source.is3D || !source.listener || cue.farthest <= 0) return {volume, volume};

  const Vector3 way = source.transform().position() - source.listener->transform().position();
  const float distance = std::sqrt(way.Dot(way));
  const float range = std::max(cue.farthest - cue.nearest, 1e-3f);
  // Full volume up to `nearest`, none from `farthest` on. With 2 and 10, a distance of 4 gives
  // 0.75. The least range above avoids a division by zero when both are equal.
  volume *= std::clamp(1 - (distance - cue.nearest) / range, 0.0f, 1.0f);
  // The farther to one side, the quieter the other; never silent.
  constexpr float atEdge = 0.5f, beyond = 0.8f;
  // At the right edge of the listener's width, side is 0.5: the left gets half the volume and the
  // right all of it. Farther out the left sinks to a fifth at the least.
  const float side = std::clamp(way.x / std::max(source.listener->halfWidth, 1e-3f) * atEdge, -beyond, beyond);
  return {volume * std::min(1.0f, 1 - side), volume * std::min(1.0f, 1 + side)};
}

float AudioEngine::HighestOf(const Cue& cue) const {
  float highest = 0;
  for (const std::string& category : cue.categories) {
    const auto taken = subdued.find(category);
    if (taken == subdued.end() || taken->second.highest <= 0) continue;
    // The strictest limit counts: 0.5 and 0.3 give 0.3. As 0 means no limit, it must not take part
    // in the minimum.
    highest = highest > 0 ? std::min(highest, taken->second.highest) : taken->second.highest;
  }
  return highest;
}

PlaybackStatus AudioEngine::StatusOf(PlaybackId id) const {
  return playbacks.contains(id) ? PlaybackStatus::Playing : PlaybackStatus::Removed;
}

// With `release` the sound fades over the cue's own time, otherwise it gets no frames to do so.
// The playback may be erased before this returns, so callers must not keep references or iterators
// to it. An unknown id does nothing.
void AudioEngine::Stop(PlaybackId id, bool release) {
  const auto found = playbacks.find(id);
  if (found == playbacks.end()) return;
  // Set before Remove, which tells by it whether a sound was stopped or came to its own end.
  found->second.isStopping = true;
  mixer->Stop(id, release ? FramesOf(found->second.cue.release) : 0);
  if (mixer->StateOf(id).hasEnded) Remove(id);
}

void AudioEngine::Pause(PlaybackId id, bool pause) {
  const auto found = playbacks.find(id);
  if (found == playbacks.end()) return;
  found->second.isPaused = pause;
  mixer->SetPaused(id, pause);
}

bool AudioEngine::IsPaused(PlaybackId id) const {
  const auto found = playbacks.find(id);
  return found != playbacks.end() && found->second.isPaused;
}

// As of the last Update, and including the part that was skipped at the start.
int64_t AudioEngine::TimeMs(PlaybackId id) const {
  const auto found = playbacks.find(id);
  return found == playbacks.end() ? 0 : MillisecondsOf(found->second.frames);
}

void AudioEngine::SetNextBlock(PlaybackId id, int block) {
  const auto found = playbacks.find(id);
  // A cue without blocks has a count of 0, so it ignores every request although it has one
  // stretch.
  if (found == playbacks.end() || block < 0 || block >= found->second.cue.blocks.Count()) return;
  mixer->SetNextStretch(id, static_cast<size_t>(block));
}

float AudioEngine::CategoryVolume(const std::string& category) const {
  const auto found = categories.find(category);
  return found == categories.end() ? 1 : found->second;
}

// Running sounds get the new values at the next Update. A `highest` of 0 sets no limit.
void AudioEngine::Subdue(const std::string& category, float share, float highest) { subdued[category] = {share, highest}; }

bool AudioEngine::IsHeard(const std::string& category) const {
  const auto isHeard = [&](const auto& entry) {
    // Paused sounds don't count, but those that are fading out do.
    return !entry.second.isPaused && entry.second.cue.categories.Contains(category);
  };
  return CategoryVolume(category) > 0 && std::ranges::any_of(playbacks, isHeard);
}

void AudioEngine::SetGlobalLabel(const std::string& selector, const std::string& label, bool isDefault) {
  (isDefault ? defaultLabels : labels)[selector] = label;
  // UpdateLabels changes a playback in place and removes none, so this loop needs no copy of the
  // ids.
  for (auto& [id, playback] : playbacks) UpdateLabels(id, playback);
}

std::string AudioEngine::DefaultLabel(const std::string& selector) const {
  const auto found = defaultLabels.find(selector);
  return found == defaultLabels.end() ? "" : found->second;
}

// A running sound takes the wave of its new label; the volume follows between frames.
void AudioEngine::UpdateLabels(PlaybackId id, Playback& playback) {
  const Cue& cue = playback.cue;
  // Since the cue has waves of its own, WavesOf can't return an empty list, and waves[0] below
  // exists.
  if (!playback.source || cue.variants.empty() || cue.waves.empty()) return;
  const List<std::string> waves = WavesOf(cue, *playback.source);
  // A wave that still fits goes on undisturbed, even if it isn't the first of the list.
  if (waves.Contains(playback.wave)) return;
  const std::string& wave = waves[0];
  std::unique_ptr<WaveReader> reader = OpenWave(sheets.at(playback.sheet), cue, wave);
  // If the new wave can't be opened, the old one plays on.
  if (reader == nullptr) return;
  playback.wave = wave;
  std::vector<Mixer::Stretch> stretches = StretchesOf(cue, reader->Length(), 0);
  mixer->SetWave(id, std::move(reader), std::move(stretches));
}

std::vector<PlaybackId> AudioEngine::PlaybacksOf(const SoundSource& source) const {
  std::vector<PlaybackId> ids;
  for (const auto& [id, playback] : playbacks) {
    if (playback.source == &source) ids.push_back(id);
  }
  return ids;
}

bool AudioEngine::IsPlaying(const SoundSource& source) const {
  return std::ranges::any_of(playbacks, [&](const auto& entry) { return entry.second.source == &source; });
}

void AudioEngine::SetSuspended(bool suspended) {
  // The state is recorded for every kind of output, because Update looks at it before it lets time
  // pass. Only speakers have something to close and reopen here.
  if (std::exchange(isSuspended, suspended) == suspended || output != AudioOutput::Speakers) return;
  speakers = suspended ? nullptr : OpenSpeakers(*mixer);  // its thread would go on
  // The sound card may be gone by now; then the clock takes over, as in the constructor.
  if (!suspended && !speakers) output = AudioOutput::Clock;
}

void AudioEngine::Render(float* stereo, int frames) { mixer->Render(stereo, frames); }
int64_t AudioEngine::FramesLimited() const { return mixer->FramesLimited(); }

std::vector<AudioEngine::Sound> AudioEngine::Sounds() const {
  std::vector<Sound> sounds;
  for (const auto& [id, playback] : playbacks) {
    const Sides volume = playback.source ? VolumeOf(playback) : Sides{};
    sounds.push_back({id, playback.cue.name, playback.source, volume.left, volume.right, TimeMs(id)});
  }
  return sounds;
}

void AudioEngine::PassTime() {
  unspentFrames += static_cast<double>(FrameTime::unscaledDeltaTime) * framesPerSecond;
  const double whole = std::floor(unspentFrames);
  // The fraction is carried over so that sound doesn't lag behind the game. If 100.4 frames are
  // due each time, 100, 100 and 101 are rendered.
  unspentFrames -= whole;
  const auto frames = static_cast<int>(whole);
  // Without a buffer the mixer only moves on, which is all that the clock or a missing recorder
  // needs.
  if (output == AudioOutput::Clock || !record) return mixer->Render(nullptr, frames);
  // Two samples for each frame, left and right.
  recorded.resize(static_cast<size_t>(frames) * 2);
  mixer->Render(recorded.data(), frames);
  record(recorded);
}

void AudioEngine::Update() {
  if (!isSuspended && (output == AudioOutput::Clock || output == AudioOutput::Recorder)) PassTime();
  // Collected first, as Remove and Stop erase from the map that the loop goes through.
  std::vector<PlaybackId> ended, orphans;
  for (auto& [id, playback] : playbacks) {
    const Mixer::State state = mixer->StateOf(id);
    // Taken over before Remove, which derives the source's end time from it.
    playback.frames = state.frames;
    if (state.hasEnded) {
      ended.push_back(id);
    } else if (playback.source) {
      const Sides volume = VolumeOf(playback);
      mixer->SetVolume(id, volume.left, volume.right, HighestOf(playback.cue));
    } else if (!playback.isStopping) {
      // Its source is gone, so nothing could set its volume any more. It fades out from here, and
      // later passes skip it because it is marked as stopping.
      orphans.push_back(id);
    }
  }
  for (PlaybackId id : ended) Remove(id);
  for (PlaybackId id : orphans) Stop(id);
}

// The id must be known, since the result of find isn't checked; Stop and Update make sure of it.
void AudioEngine::Remove(PlaybackId id) {
  const auto found = playbacks.find(id);
  const Playback& playback = found->second;
  // Only the latest sound of a source reports its end, so that an older one which fades out
  // doesn't overwrite the state of its successor.
  if (playback.source && playback.source->latest == id) {
    playback.source->hasEnded = !playback.isStopping;
    // Past the end, however the length was rounded.
    playback.source->endedTime = MillisecondsOf(playback.frames) + (playback.isStopping ? 0 : 1);
  }
  // `playback` refers into this entry, so it can go only after its last use.
  playbacks.erase(found);
  mixer->Forget(id);
}

}  // namespace zarn
