/*
 * Renders tones to 16-bit samples. Render makes one Score for the whole wave, or one for each
 * round on its own thread; a Score expands its tones to notes, and a Voice plays each note in
 * blocks that are summed into pairs of left and right. The room comes after that sum, then
 * loudness, and clamping to 16 bits is last. Chance comes from seeds that are computed from the
 * notes, so the same tones give the same samples again. Scores and voices point to the tones and
 * recordings instead of copying them, so both must outlive the rendering.
 */
#include "engine/audio/pack/tones.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cctype>
#include <cmath>
#include <future>
#include <numbers>
#include <numeric>
#include <ranges>
#include <span>
#include <sstream>
#include <utility>

#include "engine/audio/pack/instruments.h"
#include "engine/audio/pack/loudness.h"
#include "engine/audio/pack/room.h"
#include "engine/audio/wave_bank.h"

namespace zarn {
namespace {

using Shape = ToneWave::Shape;

constexpr float rate = framesPerSecond;
constexpr float turn = 2 * std::numbers::pi_v<float>;

// Voice divides by these lengths. A time of 0 ms becomes one frame, so an attack of 0 is a step
// and not a division by zero.
int64_t AtLeastOne(int milliseconds) { return std::max<int64_t>(FramesOf(milliseconds), 1); }

struct Noise {
  uint32_t state;

  // The state wraps at 32 bits, which is meant. Its upper 24 bits fit a float exactly; divided by
  // 2^23 they give 0 up to just below 2, so the result lies from -1 up to, but without, 1. Touched
  // relies on that range.
  float Next() {
    state = state * 1664525 + 1013904223;
    return static_cast<float>(state >> 8) / (1 << 23) - 1;
  }
};

// Parts the low from the high; `ring` stresses what lies between.
class Filter {
 public:
  struct Parts {
    float low, high;
  };

  // Sets the factors and leaves `first` and `second` alone, so the filter can be tuned in the
  // middle of a sound without losing its state. The limit of 0.45 of the rate keeps the tangent
  // away from half the rate, where it has no bound. With a ring of 0 `loss` is the square root of
  // 2, which stresses nothing; more ring means less loss.
  void Tune(float hertz, float ring) {
    slope = std::tan(turn / 2 * std::min(hertz, 0.45f * rate) / rate);
    loss = 1 / (std::numbers::sqrt2_v<float> / 2 + ring);
    share = 1 / (1 + slope * (slope + loss));
  }
  Parts Next(float value) {
    // `high` depends on `low` of the same frame; `share` is that loop solved in advance, so no
    // frame of delay is needed. The two states must be updated in this order, as `low` is made
    // from the new `band`.
    const float high = (value - (slope + loss) * first - second) * share;
    const float band = slope * high + first;
    first = slope * high + band;
    const float low = slope * band + second;
    second = slope * band + low;
    return {low, high};
  }

 private:
  float slope = 0, loss = 1, share = 1, first = 0, second = 0;
};

// A string that was plucked: noise that goes round and round, and gets softer.
class String {
 public:
  // One round should take rate / pitch frames. Next averages two neighbours, which delays by half
  // a frame, so that half is taken off here. The buffer needs two more than the whole frames,
  // because Next reads between two of them: for a round of 100 frames `delay` is 99.5 and 101
  // values are kept.
  String(float pitch, Noise& noise) : delay(rate / pitch - 0.5f), values(static_cast<size_t>(delay) + 2) {
    for (float& value : values) value = noise.Next();
    // A constant offset would survive the averaging in Next nearly unharmed and be heard as a
    // thump, so the noise is moved to a middle of 0.
    const float middle = std::accumulate(values.begin(), values.end(), 0.0f) / static_cast<float>(values.size());
    for (float& value : values) value -= middle;
  }
  float Next() {
    const auto whole = static_cast<size_t>(delay);
    const float rest = delay - static_cast<float>(whole);
    const auto before = [&](size_t frames) { return values[(place + values.size() - frames) % values.size()]; };
    const float value = before(whole) * (1 - rest) + before(whole + 1) * rest;
    // 0.499 for each of two values keeps 0.998 of what is low in a round. High partials differ
    // between neighbours and cancel, so they die sooner, as on a real string.
    values[place] = (value + latest) * 0.499f;
    latest = value;
    return values[std::exchange(place, (place + 1) % values.size())];
  }

 private:
  float delay, latest = 0;
  std::vector<float> values;
  size_t place = 0;
};

// One channel of a recorded note, at any pace.
class Tape {
 public:
  Tape() = default;
  // Keeps a pointer into the recording. `pace` times the wanted pitch is the step in frames: 1 at
  // the recorded pitch, 2 an octave above it.
  Tape(const Instruments::Recording& recording, size_t channel, int skip)
      : values(recording.channels[channel].data()),
        frames(static_cast<int64_t>(recording.channels[channel].size())),
        pace(1 / recording.pitch),
        place(static_cast<double>(FramesOf(skip))) {}

  explicit operator bool() const { return values != nullptr; }
  // How many frames are left at this pace.
  int64_t Left(float hertz) const { return static_cast<int64_t>((static_cast<double>(frames) - place) / (hertz * pace)); }
  // Draws a cubic curve through four neighbouring frames, which is why one frame before and two
  // after must exist; near the ends it gives 0. The place moves on in any case. It is a double,
  // since a float would lose the fraction far into a long recording.
  float Next(float hertz) {
    const auto whole = static_cast<int64_t>(place);
    const auto rest = static_cast<float>(place - static_cast<double>(whole));
    place += hertz * pace;
    if (whole < 1 || whole + 2 >= frames) return 0;
    const float before = values[whole - 1], here = values[whole], next = values[whole + 1], after = values[whole + 2];
    const float slope = (next - before) / 2, bend = before - 2.5f * here + 2 * next - after / 2;
    return here + rest * (slope + rest * (bend + rest * ((after - before) / 2 + 1.5f * (here - next))));
  }

 private:
  const float* values = nullptr;
  int64_t frames = 0;
  float pace = 1;  // for each Hertz
  double place = 0;
};

// Something that slides evenly for the ear, from one value to another.
class Slide {
 public:
  // Multiplies by the same factor in every frame: from 100 to 400 in two frames it gives 200, then
  // 400. Next steps before it returns, and holds the last value when the frames are used up. If
  // either end is 0 the factor is 1 and the value stays.
  Slide(float from, float to, int64_t frames)
      : value(from), step(to > 0 && from > 0 ? std::pow(to / from, 1 / static_cast<float>(frames)) : 1), left(frames) {}
  float Next() {
    if (left-- > 0) value *= step;
    return value;
  }

 private:
  float value, step;
  int64_t left;
};

// Rounds the corners of steps, which would otherwise sound at pitches that nobody asked for.
float Corner(float phase, float step) {
  // Corrects the frame after a jump at phase 0 and the frame before it, by up to 1 each. A saw
  // falls from 1 to -1 there; less this correction, both sides meet at 0.
  if (phase < step) return -(1 - phase / step) * (1 - phase / step);
  if (phase > 1 - step) return (1 - (1 - phase) / step) * (1 - (1 - phase) / step);
  return 0;
}

// Plays one note through one channel's source. Fill must be called for blocks that follow each
// other, since phase, filters, slides and envelope all go on from the block before.
class Voice {
 public:
  Voice(const ToneWave::Tone& tone, float pitch, int64_t frames, uint32_t seed, Tape tape)
      : tone(tone),
        frames(frames),
        noise{seed},
        tape(tape),
        string(tone.shape == Shape::Pluck ? pitch : rate / 2, noise),
        pitch(pitch, tone.pitchEnd, tone.glide > 0 ? AtLeastOne(tone.glide) : frames),
        cut(tone.cut, tone.cutEnd, tone.glide > 0 ? AtLeastOne(tone.glide) : frames),
        swelling(1 / static_cast<float>(AtLeastOne(tone.attack))),
        ending(1 / static_cast<float>(AtLeastOne(tone.release))),
        loudest(1 / std::tanh(1 + tone.drive)),
        fade(tone.fade > 0 ? std::pow(0.001f, 1 / static_cast<float>(AtLeastOne(tone.fade))) : 1) {
    // `above` never slides, so it is tuned once. `below` follows the cut and is tuned in Fill.
    above.Tune(tone.above, 0);
  }

  // The next frames, step by step: most tones need only few of the steps.
  void Fill(std::span<float> values) {
    FillRaw(values);
    if (tone.cut > 0) {
      for (size_t i = 0; i < values.size(); ++i) {
        const float highest = cut.Next();
        // The tangent is costly, so the filter follows the slide in every 16th frame. Frame 0 is
        // among them, so it is tuned before its first use. `now` has not moved yet in this loop,
        // hence the added `i`; counting from the start of the note keeps the sound independent of
        // the size of blocks.
        if ((now.frame + static_cast<int64_t>(i)) % 16 == 0) below.Tune(highest, tone.ring);
        values[i] = below.Next(values[i]).low;
      }
    }
    if (tone.drive > 0) {
      // `loudest` makes an input of 1 come out as 1 again, whatever the drive. This must come
      // before the envelope, or a note would get cleaner as it fades and its fading would be
      // pressed flat.
      for (float& value : values) value = std::tanh(value * (1 + tone.drive)) * loudest;
    }
    if (tone.above > 0) {
      for (float& value : values) value = above.Next(value).high;
    }
    for (float& value : values) {
      value *= Envelope();
      // The one place where the voice's own time moves on. FillRaw works with a copy of it.
      Pass(now);
    }
  }

 private:
  struct Moment {
    int64_t frame = 0;
    float level = 1;
  };

  void Pass(Moment& moment) const {
    ++moment.frame;
    moment.level *= fade;
  }

  // The attack is a straight line, the release is squared: halfway through it a quarter is left.
  // The release lies inside `frames`, so a note's length must include it.
  float Envelope() const {
    const float swell = static_cast<float>(now.frame) * swelling;
    const float rest = std::min(static_cast<float>(frames - now.frame) * ending, 1.0f);
    return std::min(swell, 1.0f) * rest * rest * now.level * tone.volume;
  }

  void FillRaw(std::span<float> values) {
    // Without vibrato and slide the pitch is the same in all frames, so one value of it serves the
    // whole block.
    if (tape && tone.vibrato == 0 && tone.pitchEnd == 0) {
      Tape played = tape;  // nobody else can change it
      const float hertz = pitch.Next();
      for (float& value : values) value = played.Next(hertz);
      tape = played;
      return;
    }
    Moment next = now;
    for (float& value : values) {
      value = Raw(next);
      Pass(next);
    }
  }

  float Raw(const Moment& moment) {
    if (tone.shape == Shape::Noise) return noise.Next();
    if (tone.shape == Shape::Pluck) return string.Next();
    float hertz = pitch.Next();
    if (tone.vibrato > 0) {
      const float seconds = static_cast<float>(moment.frame) / rate;
      // Vibrato sways 5.2 times a second and grows in during the first third of a second. 1731 is
      // about 1200 / ln 2, which turns small numbers of cents into a ratio: 20 cents give 1.01155,
      // where the exact ratio is 1.01162.
      hertz *= 1 + tone.vibrato / 1731 * std::min(seconds * 3, 1.0f) * std::sin(turn * 5.2f * seconds);
    }
    if (tape) return tape.Next(hertz);
    const float step = hertz / rate;
    const float place = phase;
    phase = std::fmod(phase + step, 1.0f);
    if (tone.shape == Shape::Sine) {
      // The bend follows the level of `fade` and not the attack or release, so a bell starts
      // bright and gets plainer.
      const float bent = tone.bend > 0 ? tone.bend * moment.level * std::sin(turn * bender) : 0;
      bender = std::fmod(bender + step * tone.ratio, 1.0f);
      return std::sin(turn * place + bent);
    }
    // From -1 at phase 0 up to 1 at a half and back. It has no jumps, so it needs no Corner.
    if (tone.shape == Shape::Triangle) return 1 - 4 * std::abs(place - 0.5f);
    if (tone.shape == Shape::Saw) return 2 * place - 1 - Corner(place, step);
    return (place < 0.5f ? 1.0f : -1.0f) + Corner(place, step) - Corner(std::fmod(place + 0.5f, 1.0f), step);
  }

  const ToneWave::Tone& tone;
  const int64_t frames;
  Moment now;
  // `noise` must stand before `string`: members are made in this order, and the string draws its
  // first values from the noise. For shapes other than Pluck it is a tiny string of three values.
  Noise noise;
  Tape tape;
  String string;
  Slide pitch, cut;
  Filter below, above;
  float phase = 0, bender = 0;
  const float swelling, ending;  // in a frame
  const float loudest;          // once it is pressed
  const float fade;
};

struct Note {
  float pitch;
  int at, ms;
  float volume = 1;
};

// What a tone plays, once.
std::vector<Note> NotesOf(const ToneWave::Tone& tone) {
  // Without a line `ms` is the length with its release; with one `ms` is not used. "D4 a4:2 -
  // F4+A4:0.5" with a beat of 400 and a release of 20 gives D4 at 0 for 420 ms, a softer A4 at 400
  // for 820 ms, silence from 1200, then two notes at 1600 for 220 ms.
  if (tone.notes.empty()) return {{tone.pitch, tone.at, tone.ms}};
  constexpr float soft = 0.7f;
  std::vector<Note> notes;
  std::istringstream line(tone.notes);
  float at = static_cast<float>(tone.at);
  for (std::string word; line >> word;) {
    const size_t colon = word.find(':');
    float beats = 1;
    if (colon != std::string::npos && !(std::istringstream(word.substr(colon + 1)) >> beats))
      throw WaveError(word + " has no length");
    const float length = static_cast<float>(tone.beat) * beats;
    std::istringstream chord(word.substr(0, colon));
    for (std::string name; std::getline(chord, name, '+');) {
      const bool isSoft = std::islower(static_cast<unsigned char>(name[0])) != 0;
      name[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(name[0])));
      if (name == "-") continue;
      notes.push_back({HertzOf(name), static_cast<int>(at), static_cast<int>(length) + tone.release, isSoft ? soft : 1});
    }
    at += length;
  }
  // `grow` is raised to the share of the line that has passed: with a grow of 2 a note in the
  // middle is 1.41 times as loud. The divisor is at least 1 ms, for lines without length.
  for (Note& note : notes) {
    note.volume *=
        std::pow(tone.grow, static_cast<float>(note.at - tone.at) / std::max(at - static_cast<float>(tone.at), 1.0f));
  }
  return notes;
}

class Score {
 public:
  Score(const List<ToneWave::Tone>& tones, int from, int to, const Instruments* instruments)
      : from(from), instruments(instruments) {
    for (const ToneWave::Tone& tone : tones) {
      // A tone belongs to the span in which it starts, so no tone is in two rounds. Its
      // repetitions and notes come along even if they lie behind `to`; Render folds them back.
      if (tone.at < from || tone.at >= to) continue;
      for (int i = 0; i < tone.repeat; ++i) {
        for (Note note : NotesOf(tone)) {
          note.at += i * tone.every;
          end = std::max(end, note.at + note.ms);
          played.push_back({&tone, note});
        }
      }
    }
  }

  int Length() const { return std::max(end - from, 0); }

  std::vector<float> Play(int64_t frames) const {
    std::vector<float> stereo(static_cast<size_t>(frames) * 2);
    uint32_t seed = 1;
    for (const auto& [tone, note] : played) {
      // The seed is chained from note to note, so equal notes differ too. Changing the order of
      // tones therefore changes noise and touch.
      seed = seed * 69069 + std::bit_cast<uint32_t>(note.pitch + tone->cut);  // no two noises are the same
      if (!tone->instrument.empty()) Add(stereo, *tone, Touched(note, seed));
      else if (tone->detune == 0) Add(stereo, *tone, note, tone->side, 1, seed);
      else {
        // Half of the cents go up and half down: a detune of 9 is 4.5 each way. Two voices at 0.7
        // have about the power of one.
        const float apart = std::exp2(tone->detune / 2400);
        Note other = note;
        other.pitch *= apart;
        Add(stereo, *tone, other, std::max(tone->side - 0.6f, -1.0f), 0.7f, seed);
        other.pitch = note.pitch / apart;
        Add(stereo, *tone, other, std::min(tone->side + 0.6f, 1.0f), 0.7f, ~seed);
      }
    }
    return stereo;
  }

 private:
  // Nobody plays two notes alike.
  static Note Touched(Note note, uint32_t seed) {
    Noise luck{seed};
    luck.Next();
    // 0 to just under 12 ms late, never early: a note before `from` would be written in front of
    // the buffer. Volume varies by up to 12 percent, pitch by about 5 cents.
    note.at += static_cast<int>(6 + 6 * luck.Next());
    note.volume *= 1 + 0.12f * luck.Next();
    note.pitch *= 1 + 0.003f * luck.Next();
    return note;
  }

  void Add(std::vector<float>& stereo, const ToneWave::Tone& tone, Note note) const {
    if (instruments == nullptr) throw WaveError("there are no instruments");
    const Instruments::Recording& recording = instruments->Nearest(tone.instrument, note.pitch);
    if (recording.channels.size() == 1) Add(stereo, tone, note, tone.side, 1, 0, {recording, 0, tone.skip});
    else {
      Add(stereo, tone, note, std::max(tone.side - 0.8f, -1.0f), 1, 0, {recording, 0, tone.skip});
      Add(stereo, tone, note, std::min(tone.side + 0.8f, 1.0f), 1, 0, {recording, 1, tone.skip});
    }
  }
  void Add(std::vector<float>& stereo, const ToneWave::Tone& tone, Note note, float side, float share, uint32_t seed,
           Tape tape = {}) const {
    const int64_t frames = FramesOf(note.ms), start = FramesOf(note.at - from);
    share *= note.volume;
    // The near side keeps its volume and the far one gets quieter: a side of 0.5 gives left 0.5
    // and right 1.
    const float left = share * std::min(1.0f, 1 - side), right = share * std::min(1.0f, 1 + side);
    Voice voice(tone, note.pitch, frames, seed, tape);
    // What is heard ends with the note, the buffer or the recording, whichever is first; at 0 or
    // less nothing is played. The voice still gets the full length, so its release stays where the
    // note has it.
    std::array<float, 1024> values;
    const int64_t heard =
        std::min({frames, static_cast<int64_t>(stereo.size()) / 2 - start, tape ? tape.Left(note.pitch) : frames});
    float* sum = stereo.data() + start * 2;
    for (int64_t done = 0; done < heard; done += static_cast<int64_t>(values.size())) {
      const std::span<float> next(values.data(), std::min(values.size(), static_cast<size_t>(heard - done)));
      voice.Fill(next);
      for (const float value : next) {
        *sum++ += value * left;
        *sum++ += value * right;
      }
    }
  }

  struct Played {
    const ToneWave::Tone* tone;
    Note note;
  };
  const int from;
  const Instruments* const instruments;
  int end = 0;
  std::vector<Played> played;
};

// Speakers end at 1. What comes near is pressed together instead of cut.
float Press(float value) {
  // Up to 0.3 nothing changes; beyond it the curve goes on with the same steepness and bends
  // towards 0.6. An input of 0.6 becomes about 0.53.
  constexpr float free = 0.3f, rest = 0.3f;
  const float beyond = std::abs(value) - free;
  return beyond <= 0 ? value : std::copysign(free + rest * std::tanh(beyond / rest), value);
}

std::vector<float> Raised(const std::vector<float>& stereo, float loudness, float Loudness::*measure) {
  std::vector<float> raised = stereo;
  float gain = 1;
  for (int i = 0; i < 6; ++i) {  // pressing takes some away again
    const float missing = loudness - Loudness(raised).*measure;
    if (std::abs(missing) < 0.05f) break;
    // The gains add up, but they are applied to the untouched `stereo`, so nothing is pressed
    // twice. It stops within 0.05 of the goal or after six turns.
    gain *= std::pow(10.0f, missing / 20);
    std::ranges::transform(stereo, raised.begin(), [&](float value) { return Press(value * gain); });
  }
  return raised;
}

// Nobody hears the end of an echo.
void CutSilence(std::vector<float>& stereo) {
  constexpr float least = 0.0005f;  // of the loudest
  const auto loudness = [](float value) { return std::abs(value); };
  const float audible = least * std::ranges::max(stereo | std::views::transform(loudness));
  const auto last =
      std::ranges::find_if(stereo.rbegin(), stereo.rend(), [&](float value) { return loudness(value) > audible; });
  // Counts up to the last audible value and rounds up to a whole pair: if that is value 4, a left
  // one, three frames stay. Pure silence leaves one frame. The vector must not be empty, as `max`
  // needs a value.
  const auto frames = (stereo.rend() - last + 1) / 2;
  stereo.resize(2 * static_cast<size_t>(std::max<int64_t>(frames, 1)));
}

}  // namespace

Samples ToneWave::Render(const Instruments* instruments) const {
  const int tail = room > 0 ? echo : 0;
  const bool isMono = rounds.empty() && std::ranges::all_of(tones, [](const Tone& tone) { return tone.side == 0; });
  const auto play = [&](const Round& round, int start) {
    const Score score(tones, start, start + round.ms, instruments);
    std::vector<float> all = score.Play(FramesOf(std::max(score.Length(), round.ms) + tail));
    AddRoom(all, room, echo);
    const auto length = static_cast<size_t>(FramesOf(round.ms)) * 2;
    // Folds what sounds beyond the end back to the start, several times if it is long: with 200
    // values in the round, value 450 is added to value 50. The length is even, so left stays left.
    // Loudness is measured after this, with the echo in it.
    for (size_t i = length; i < all.size(); ++i) all[i % length] += all[i];
    all.resize(length);
    return round.loudness == 0 ? all : Raised(all, round.loudness, &Loudness::average);
  };
  std::vector<std::future<std::vector<float>>> played;
  int start = 0;
  for (const Round& round : rounds) {
    // The threads use `play`'s references to this call's variables. That holds even if one of them
    // throws, because the futures wait for their threads when they are destroyed.
    played.push_back(std::async(std::launch::async, play, round, start));
    start += round.ms;
  }
  std::vector<float> stereo;
  for (size_t i = 0; i < played.size(); ++i) {
    const std::vector<float> all = played[i].get();
    stereo.insert(stereo.end(), all.begin(), all.end());
    // `again` must not be longer than its round, since it is copied from it.
    stereo.insert(stereo.end(), all.begin(), all.begin() + 2 * FramesOf(rounds[i].again));
  }
  if (rounds.empty()) {
    const Score score(tones, 0, std::numeric_limits<int>::max(), instruments);
    stereo = score.Play(FramesOf(ms > 0 ? ms : score.Length() + tail));
    AddRoom(stereo, room, echo);
    if (ms == 0 && room > 0) CutSilence(stereo);
    // The room gives two different sides even to tones in the middle. They are averaged before
    // loudness is measured, so that it is right for the one channel that is kept.
    for (size_t i = 0; isMono && i < stereo.size(); i += 2) stereo[i] = stereo[i + 1] = (stereo[i] + stereo[i + 1]) / 2;
    if (loudness != 0) stereo = Raised(stereo, loudness, &Loudness::loudest);
  }
  Samples samples{isMono ? 1 : 2, {}};
  for (size_t i = 0; i < stereo.size(); i += isMono ? 2 : 1) {
    // Clamping comes first, because a float that doesn't fit 16 bits has no defined conversion.
    samples.values.push_back(static_cast<int16_t>(std::clamp(stereo[i], -1.0f, 1.0f) * 32767));
  }
  return samples;
}

}  // namespace zarn
