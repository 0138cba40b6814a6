/*
 * Mixes voices into one stereo block and limits the sum. The setters find a voice by its id under
 * the mutex and change its fields; Render, under the same mutex, turns them into sound.
 * RenderVoice works out the ramp of the volume, Advance walks through the stretches of the wave,
 * and EnterNext and Sew handle the passage from one to another. A voice that has ended is skipped
 * but stays in `voices` until it is forgotten or replaced, so StateOf can still tell of it.
 * `round` counts the calls of Render, by which taps know what sounds together.
 */
#include "engine/audio/mixer.h"

#include <algorithm>
#include <utility>

namespace zarn {

void OutputTap::Add(Channels added, int frames, uint64_t round) {
  // The ring holds `kept` frames: if it has room for 100 and 130 come, the first 30 are left out.
  const int skipped = std::max(0, frames - kept);
  const int count = frames - skipped;
  // The first voice of a round moves the ring on and clears its frames; others with the same tap
  // add to them.
  const bool isFirst = std::exchange(lastRound, round) != round;
  if (isFirst) written += count;
  for (int i = 0; i < count; ++i) {
    float* frame = &values[static_cast<size_t>((written - count + i) % kept * 2)];
    if (isFirst) frame[0] = frame[1] = 0;
    frame[0] += added.left[skipped + i];
    frame[1] += added.right[skipped + i];
  }
}

void OutputTap::Read(int channel, std::span<float> latest, uint64_t round) const {
  const auto count = static_cast<int64_t>(latest.size());
  for (int64_t i = 0; i < count; ++i) {
    const int64_t frame = written - count + i;
    // If nothing was added in the present round the tap reads as silence, not as the old sound. So
    // do frames before the beginning or already overwritten.
    const bool isKept = round == lastRound && frame >= 0 && frame >= written - kept && (channel == 0 || channel == 1);
    latest[static_cast<size_t>(i)] = isKept ? values[static_cast<size_t>(frame % kept * 2 + channel)] : 0;
  }
}

// An id that isn't there is passed over without an error.
template <class F> void Mixer::Change(uint32_t id, F&& change) {
  const std::lock_guard lock(mutex);
  if (const auto found = voices.find(id); found != voices.end()) change(found->second);
}

void Mixer::Play(uint32_t id, Start start) {
  Voice voice;
  static_cast<Start&>(voice) = std::move(start);
  voice.current = voice.first;
  const Stretch& stretch = voice.stretches[voice.current];
  voice.place = stretch.from + stretch.verse;
  if (stretch.verse == 0) {  // else something may still ring there
    voice.leftNow = voice.left;
    voice.rightNow = voice.right;
  }
  // Passes the skipped time without sound, in steps of a second that fit an int. It counts as
  // played, and the voice can end here already.
  while (voice.skip > 0 && !voice.hasEnded) {
    const int64_t step = std::min<int64_t>(voice.skip, framesPerSecond);
    Advance(voice, {}, static_cast<int>(step), {});
    voice.skip -= step;
  }
  // Locked only now, so that a long skip doesn't hold up Render.
  const std::lock_guard lock(mutex);
  voices.insert_or_assign(id, std::move(voice));
}

void Mixer::SetVolume(uint32_t id, float left, float right, float highest) {
  Change(id, [&](Voice& voice) {
    voice.left = left;
    voice.right = right;
    voice.highest = highest;
  });
}

void Mixer::SetPaused(uint32_t id, bool paused) {
  Change(id, [&](Voice& voice) {
    voice.isPaused = paused;
    // A paused voice is no longer rendered once silent, so its fade would never run out.
    if (paused && voice.fadeLeft >= 0) voice.hasEnded = true;
    if (!paused) voice.isSilent = false;
  });
}

void Mixer::SetNextStretch(uint32_t id, size_t next) {
  Change(id, [&](Voice& voice) {
    next = std::min(next, voice.stretches.size() - 1);
    // To want the loop that already plays just cancels an earlier wish. A stretch without a loop
    // is really queued to play again.
    const bool staysHere = next == voice.current && voice.stretches[next].loop;
    voice.next = staysHere ? -1 : static_cast<int64_t>(next);
  });
}

void Mixer::SetWave(uint32_t id, std::unique_ptr<WaveReader> wave, std::vector<Stretch> stretches) {
  Change(id, [&](Voice& voice) {
    // The old wave goes into the parameter and is thus destroyed after the lock is released.
    std::swap(voice.wave, wave);
    voice.stretches = std::move(stretches);
    // The place is kept, but at least one frame before the end, where Advance expects it. The new
    // list must still have a stretch at `current`.
    voice.place = std::min(voice.place, voice.stretches[voice.current].to - 1);
  });
}

void Mixer::SetTap(uint32_t id, std::shared_ptr<OutputTap> tap) {
  Change(id, [&](Voice& voice) { std::swap(voice.tap, tap); });
}

void Mixer::Stop(uint32_t id, int64_t fade) {
  fade = std::max<int64_t>(fade, 0);  // less would never come to an end
  Change(id, [&](Voice& voice) {
    // A later call can shorten a fade but not prolong it: with 100 frames left, 500 changes
    // nothing.
    if (voice.fadeLeft >= 0 && voice.fadeLeft <= fade) return;
    voice.fadeLeft = voice.fadeLength = fade;
    if (fade == 0 || voice.isPaused) voice.hasEnded = true;
  });
}

void Mixer::Forget(uint32_t id) {
  std::map<uint32_t, Voice>::node_type forgotten;  // its wave is closed after the lock
  const std::lock_guard lock(mutex);
  forgotten = voices.extract(id);
}

Mixer::State Mixer::StateOf(uint32_t id) const {
  const std::lock_guard lock(mutex);
  const auto found = voices.find(id);
  return found == voices.end() ? State() : State{found->second.hasEnded, found->second.played};
}

void Mixer::ReadTap(const OutputTap& tap, int channel, std::span<float> latest) const {
  const std::lock_guard lock(mutex);
  tap.Read(channel, latest, round);
}

int64_t Mixer::FramesLimited() const {
  const std::lock_guard lock(mutex);
  return limiter.FramesAtWork();
}

void Mixer::Render(float* stereo, int frames) {
  const std::lock_guard lock(mutex);
  ++round;
  // Without a target the voices still move on, but nothing is mixed.
  const Channels sum = stereo == nullptr ? Channels() : all.Clear(frames);
  for (auto& [id, voice] : voices) {
    if (voice.hasEnded) continue;
    // Only a voice that is filtered or tapped needs a buffer of its own; the others add straight
    // to the sum.
    if (sum && (voice.tap || voice.highest > 0)) AddApart(voice, sum, frames);
    else RenderVoice(voice, sum, frames);
  }
  if (!sum) return;
  for (int i = 0; i < frames; ++i) {
    stereo[2 * i] = sum.left[i];
    stereo[2 * i + 1] = sum.right[i];
  }
  limiter.Process(stereo, frames);
}

void Mixer::AddApart(Voice& voice, Channels sum, int frames) {
  const Channels own = apart.Clear(frames);
  RenderVoice(voice, own, frames);
  if (voice.highest > 0) voice.lowPass.Process(own, frames, voice.highest);
  // After the filter, so the tap gets the voice as it goes into the sum, before the limiter.
  if (voice.tap) voice.tap->Add(own, frames, round);
  for (int i = 0; i < frames; ++i) {
    sum.left[i] += own.left[i];
    sum.right[i] += own.right[i];
  }
}

void Mixer::RenderVoice(Voice& voice, Channels sum, int frames) {
  // A voice just paused is rendered once more, to glide down to 0 without a click; after that it
  // stands still.
  if (voice.isPaused && voice.isSilent) return;
  float left = voice.isPaused ? 0 : voice.left;
  float right = voice.isPaused ? 0 : voice.right;
  if (voice.fadeLeft >= 0) {
    // A fade can end within the block. Of 1000 frames, a block of 400 leaves 600, so the volume
    // heads for 0.6 of its value.
    frames = static_cast<int>(std::min<int64_t>(frames, voice.fadeLeft));
    voice.fadeLeft -= frames;
    const float rest = static_cast<float>(voice.fadeLeft) / static_cast<float>(voice.fadeLength);
    left *= rest;
    right *= rest;
  }
  // What nobody hears isn't decoded.
  if (left == 0 && right == 0 && voice.leftNow == 0 && voice.rightNow == 0) sum = {};
  const auto count = static_cast<float>(frames);
  Advance(voice, sum, frames,
          {voice.leftNow, voice.rightNow, (left - voice.leftNow) / count, (right - voice.rightNow) / count});
  voice.leftNow = left;
  voice.rightNow = right;
  voice.isSilent = voice.isPaused;
  if (voice.fadeLeft == 0) voice.hasEnded = true;
}

// Goes in steps that end where the stretch, the joined part or the seam does. With 480 frames
// joined in a seam of 2000, the first 480 come from the seam alone, which already contains the new
// stretch; the other 1520 are seam and wave together.
void Mixer::Advance(Voice& voice, Channels sum, int frames, Gains gains) {
  while (frames > 0 && !voice.hasEnded) {
    const bool isSewn = voice.seamLeft > 0, isJoined = voice.joinedLeft > 0;
    const int most = isJoined ? voice.joinedLeft : isSewn ? voice.seamLeft : frames;
    const int64_t left = std::min<int64_t>(EndOf(voice) - voice.place, most);
    const int count = static_cast<int>(std::min<int64_t>(frames, left));
    if (sum) {
      if (isSewn) AddSeam(voice, sum, count, gains);
      if (!isJoined) voice.wave->AddTo(sum, count, voice.place, gains);
      sum = sum.From(count);
      gains.left += static_cast<float>(count) * gains.leftStep;
      gains.right += static_cast<float>(count) * gains.rightStep;
    }
    frames -= count;
    voice.place += count;
    voice.played += count;
    if (isSewn) {
      voice.seam = voice.seam.From(count);
      voice.seamLeft -= count;
      voice.joinedLeft = std::max(voice.joinedLeft - count, 0);
    }
    if (voice.place == EndOf(voice)) EnterNext(voice, static_cast<bool>(sum));
  }
}

int64_t Mixer::EndOf(const Voice& voice) {
  const Stretch& stretch = voice.stretches[voice.current];
  if (voice.next < 0 || stretch.bar <= 0) return stretch.to;
  // Rounds up to the next bar. From 1000 with bars of 500, place 1720 gives 2 bars and an end at
  // 2000. A place right on a bar is itself the end, so Advance takes 0 frames and changes over at
  // once.
  const int64_t bars = (voice.place - stretch.from + stretch.bar - 1) / stretch.bar;
  return std::min(stretch.to, stretch.from + bars * stretch.bar);
}

void Mixer::EnterNext(Voice& voice, bool isHeard) {
  const int64_t end = voice.place;
  const Stretch& before = voice.stretches[voice.current];
  const bool isWanted = voice.next >= 0;
  // A wish comes before the loop, and is used up by this.
  if (isWanted) voice.current = static_cast<size_t>(std::exchange(voice.next, -1));
  else if (!before.loop) ++voice.current;
  if (voice.current == voice.stretches.size()) {
    voice.hasEnded = true;
    return;
  }
  const Stretch& stretch = voice.stretches[voice.current];
  const bool isAgain = &stretch == &before, goesOn = isWanted && stretch.song > 0 && stretch.song == before.song;
  // Within a song the new stretch begins as far in as the old one was left. Left 2000 after its
  // start, a stretch of 1500 is entered at 2000 % 1500 = 500.
  voice.place = stretch.from + (isAgain ? 0 : goesOn ? (end - before.from) % (stretch.to - stretch.from) : stretch.verse);
  // Where the next stretch begins exactly at the old end the wave simply goes on and needs no
  // seam.
  voice.seamLeft = voice.joinedLeft = 0;
  // A wave that repeats as a whole is made for it.
  if (isHeard && voice.stretches.size() > 1 && voice.place != end) Sew(voice, end, isAgain ? 0 : stretch.tail);
}

// Stretches are cut from a wave where it still sounds: each fades into the next. Beyond its end the last sample stays.
void Mixer::Sew(Voice& voice, int64_t end, int64_t tail) {
  constexpr int64_t longest = framesPerSecond / 100;
  const auto joined = static_cast<int>(std::min(longest, voice.stretches[voice.current].to - voice.place));
  // What the wave still has after the cut, up to the tail but at least as much as the joining
  // takes. If 480 are joined and only 100 remain, `more` is 100 and the other 380 hold the last
  // sample.
  const int more = static_cast<int>(std::clamp<int64_t>(voice.wave->Length() - end, 0, std::max<int64_t>(tail, joined)));
  const int count = std::max(more, joined);
  const float step = 1 / static_cast<float>(joined), fade = 1 / static_cast<float>(count);
  voice.seam = voice.seamBuffer.Clear(count);
  voice.seamLeft = count;
  voice.joinedLeft = joined;
  voice.wave->AddTo(voice.seam, more, end, {1, 1, -fade, -fade});
  if (more < count) {
    float left = 0, right = 0;
    voice.wave->AddTo({&left, &right}, 1, end + more - 1, {1, 1});
    for (int i = more; i < count; ++i) {
      // Goes on with the same ramp that AddTo began above.
      const float rest = 1 - static_cast<float>(i) * fade;
      voice.seam.left[i] = left * rest;
      voice.seam.right[i] = right * rest;
    }
  }
  // Comes on top of the fading end, rising from 0 to 1, while Advance leaves the wave itself out.
  voice.wave->AddTo(voice.seam, joined, voice.place, {0, 0, step, step});
}

// The seam is stored without the volume of the voice, which therefore comes in here, with the same
// ramp as for the wave.
void Mixer::AddSeam(const Voice& voice, Channels sum, int frames, Gains gains) {
  for (int i = 0; i < frames; ++i) {
    const auto step = static_cast<float>(i);
    sum.left[i] += (gains.left + step * gains.leftStep) * voice.seam.left[i];
    sum.right[i] += (gains.right + step * gains.rightStep) * voice.seam.right[i];
  }
}

}  // namespace zarn
