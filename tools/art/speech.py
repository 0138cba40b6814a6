#!/usr/bin/python3
"""Records all that is said and cried, in content/Audio/instruments/voices: a folder for each line, by the name of its text.

Nobody speaks a language that there is, but vowels and haste are those of the English texts. Run it after a change of them,
and voices.py after it. With names it records only those lines. Needs flite, praat and ffmpeg."""

import array
import json
import math
import pathlib
import random
import re
import subprocess
import sys
import tempfile
import wave

from sheets import CONTENT, FOLDER

VOICES = FOLDER / "instruments/voices"
RATE = 16000
VOWELS = set("aa ae ah ao aw ax axr ay eh er ey ih iy ow oy uh uw".split())
FOREIGN = dict(pair.split(":") for pair in "p:t t:k k:p b:d d:g g:b m:n n:m ng:n s:sh sh:s z:zh zh:z f:hh th:f dh:v v:w w:v y:l l:y r:l ch:t jh:d hh:f".split())


class Speaker:
    """Whom one knows with closed eyes: by his throat, his breath, his haste, and the tune of what he says."""

    def __init__(self, throat, pitch, mouth, breath, pace, tune=(0,), sinks=3, ends=6, stress=2, rough=0.1, vibrato=0.0, rest=300):
        self.throat = throat    # whose it is
        self.pitch = pitch      # in Hertz
        self.mouth = mouth      # below 1 it is large, and dark
        self.breath = breath    # 0: all voice, 1: he whispers
        self.pace = pace        # above 1 he takes his time
        self.tune = tune        # halftones, syllable by syllable, again and again
        self.sinks, self.ends = sinks, ends  # halftones, throughout a sentence and with its last syllable
        self.stress = stress    # halftones, on the first syllable of a word
        self.rough, self.vibrato = rough, vibrato  # halftones
        self.rest = rest        # milliseconds between two sentences


SPEAKERS = {  # by the name before their lines; a narrator has none
    "": Speaker("rms", 104, 1.0, 0.08, 0.85, (2, 0, 1, 0), sinks=4, stress=3),                                                # tells a tale
    "Ferrywoman": Speaker("slt", 205, 1.04, 0.1, 0.95, (0, 4, 2, 5, 3, 1), sinks=2, ends=5, vibrato=0.25),                    # sings, nearly
    "Watchman": Speaker("rms", 74, 0.85, 0.12, 1.1, (0, 0, 1), ends=7, rough=0.5, rest=420),                                  # old, and never in a hurry
    "Stranger": Speaker("awb", 128, 0.96, 0.8, 0.95, (0, 1, 0, -1), sinks=2, rest=480),                                       # whispers, and waits
    "Lamplighter": Speaker("awb", 148, 1.06, 0.1, 0.9),
    "Shade": Speaker("slt", 250, 1.14, 0.45, 0.9),
}
CRIES = {  # what is said, how slowly, and halftones from its beginning to its end
    "hurt_1": ("ah hh", 2.0, (5, 8, -2)),
    "hurt_2": ("eh hh", 1.9, (8, 9, 2)),
    "hurt_3": ("ao hh", 2.0, (2, 6, -5)),
    "hurt_4": ("ae ah", 1.6, (4, 10, 0)),
    "end": ("hh ae aa hh", 3.2, (3, 6, -9)),
    "effort_1": ("hh ah", 1.3, (3, 4, -1)),
    "effort_2": ("hh eh", 1.1, (1, 5, 1)),
    "effort_3": ("hh uh hh", 1.2, (4, 2, -3)),
    "call": ("uw iy", 2.2, (-4, 0, 5)),
}
BEAST = Speaker("rms", 146.8, 1.0, 0.2, 25, rough=0.4)  # each has this throat, played faster or slower: small ones squeak, large ones growl
HUMS = {"a": "aa", "i": "iy", "o": "ao", "u": "uw"}


# ---- What is said

def foreign(word):
    """Its vowels stay. Of many consonants in a row two are enough."""
    sounds = subprocess.run(["flite", "-ps", "-t", word, "none"], capture_output=True, text=True, check=True).stdout.split()
    result = []
    for sound in sounds:
        if sound != "pau" and (sound in VOWELS or not result or result[-1] in VOWELS or result[-2:-1] and result[-2] in VOWELS):
            result.append(FOREIGN.get(sound, sound))
    return result


def stressed(word):
    """Each sound, and whether it is stressed: the first vowel of all but the shortest words."""
    first = next((i for i, sound in enumerate(word) if sound in VOWELS), None)
    return [(sound, i == first and len(word) > 2) for i, sound in enumerate(word)]


def spoken(speaker, sounds, pace):
    """Samples, and when each of the sounds begins and ends. Whoever begins and ends an utterance creaks, so others do."""
    others = 4 * ["aa"]
    with tempfile.NamedTemporaryFile(suffix=".wav") as file:
        told = subprocess.run(["flite", "-voice", speaker.throat, "--setf", f"duration_stretch={pace}", "-psdur", "-p", " ".join(["pau", *others, *sounds, *others, "pau"]), "-o", file.name],
                              capture_output=True, text=True, check=True).stdout
        with wave.open(file.name) as recording:
            samples = array.array("h", recording.readframes(recording.getnframes()))
    ends = [float(end) for end in re.findall(r":([\d.]+)", told)][len(others):][:len(sounds) + 1]
    cut = samples[int(ends[0] * RATE):int(ends[-1] * RATE)]
    fade = RATE // 40
    for i in range(min(fade, len(cut) // 2)):
        cut[i] = cut[i] * i // fade
        cut[-1 - i] = cut[-1 - i] * i // fade
    return cut, [(begin - ends[0], end - ends[0]) for begin, end in zip(ends, ends[1:])]


class Line:
    """Sounds one after the other, and the pitch that they are to have: halftones at some moments."""

    def __init__(self, speaker, pace):
        self.speaker, self.pace = speaker, pace
        self.samples, self.points, self.sung = array.array("h"), [], 0

    @property
    def seconds(self):
        return len(self.samples) / RATE

    def rest(self, seconds):
        self.samples.extend([0] * int(seconds * RATE))

    def say(self, phrase):
        speaker, start, mark = self.speaker, self.seconds, phrase.strip()[-1]
        sounds = [sound for word in re.findall(r"[A-Za-z']+", phrase) for sound in stressed(foreign(word))]
        samples, times = spoken(speaker, [sound for sound, _ in sounds], self.pace)
        self.samples += samples
        syllables = [(*time, isStressed) for time, (sound, isStressed) in zip(times, sounds) if sound in VOWELS]
        for i, (begin, end, isStressed) in enumerate(syllables):
            height = speaker.tune[self.sung % len(speaker.tune)] + speaker.stress * isStressed - speaker.sinks * i / len(syllables)
            isLast = i + 1 == len(syllables)
            fall = {"?": -7, ",": -2}.get(mark, speaker.ends) if isLast else 1.5
            self.points += [(start + begin + (end - begin) / 4, height), (start + end, height - fall)]
            self.sung += 1

    def cry(self, sounds, halftones):
        self.samples, _ = spoken(self.speaker, sounds.split(), self.pace)
        self.points = [(self.seconds * share, height) for share, height in zip((0, 0.25, 1), halftones)]

    def pitches(self):
        """In Hertz, every 10 ms. No throat holds still."""
        luck, drift = random.Random(len(self.samples)), 0
        for i in range(int(self.seconds * 100)):
            at = i / 100
            before = max((point for point in self.points if point[0] <= at), default=self.points[0])
            after = min((point for point in self.points if point[0] > at), default=before)
            way = (at - before[0]) / (after[0] - before[0]) if after[0] > before[0] else 0
            drift = 0.85 * drift + luck.gauss(0, 0.12)
            height = before[1] + (after[1] - before[1]) * way * way * (3 - 2 * way)
            height += drift + luck.gauss(0, self.speaker.rough) + self.speaker.vibrato * math.sin(2 * math.pi * 5.3 * at)
            yield at, self.speaker.pitch * 2 ** (height / 12)


def line(speaker, text, most=None):
    """In so many seconds at most."""
    pace = speaker.pace
    while True:
        result = Line(speaker, pace)
        phrases = re.findall(r"[^.?!,;:]+[.?!,;:]*", text)
        for i, phrase in enumerate(phrases):
            if i > 0:
                result.rest(speaker.rest / (1000 if phrases[i - 1][-1] in ".?!" else 2000) * pace / speaker.pace)
            result.say(phrase)
        if most is None or result.seconds <= most:
            return result
        pace *= 0.9


# ---- How it sounds

def record(name, spoken, note="A4"):
    """In the speaker's own pitch, with his mouth and his breath."""
    speaker = spoken.speaker
    with tempfile.TemporaryDirectory() as folder:
        before, after, script = (pathlib.Path(folder) / name for name in ("before.wav", "after.wav", "voice.praat"))
        with wave.open(str(before), "wb") as file:
            file.setparams((1, 2, RATE, 0, "NONE", ""))
            file.writeframes(spoken.samples.tobytes())
        script.write_text("\n".join([
            "seed = random_initializeWithSeedUnsafelyButPredictably (1)",
            f'Read from file: "{before}"',
            'Formula: "self + randomGauss (0, 0.0003)"',  # or silence would be divided by nothing
            "length = Get total duration",
            "To Manipulation: 0.005, 60, 400",
            'Create PitchTier: "pitch", 0, length',
            *(f"Add point: {at}, {hertz:.1f}" for at, hertz in spoken.pitches()),
            'plusObject: "Manipulation before"',
            "Replace pitch tier",
            'selectObject: "Manipulation before"',
            "Get resynthesis (overlap-add)",
            f"voice = Change gender: 50, 600, {speaker.mouth}, 0, 1, 1",
            "Scale intensity: 70",
            "throat = To LPC (autocorrelation): 20, 0.025, 0.005, 50",
            f'Create Sound from formula: "air", 1, 0, length, {RATE}, "randomGauss (0, 0.1)"',
            "plusObject: throat",
            'breath = Filter: "yes"',
            "De-emphasize (in-place): 400",  # the throat was taken from a sound that was emphasized; air has nothing below
            "Scale intensity: 70",
            "selectObject: voice",
            f'Formula: "self * {1 - speaker.breath} + object (breath, x) * {speaker.breath}"',
            "Scale peak: 0.8",
            f'Save as WAV file: "{after}"']))
        subprocess.run(["praat", "--run", script], check=True, stdout=subprocess.DEVNULL)
        (VOICES / name).mkdir(parents=True, exist_ok=True)
        clear = "highpass=f=100, acompressor=threshold=-22dB:ratio=3:attack=4:release=90, treble=g=8:f=2400"  # on small speakers, too
        subprocess.run(["ffmpeg", "-v", "error", "-y", "-i", after, "-af", clear, "-ar", "48000", "-map_metadata", "-1", "-fflags", "+bitexact", "-flags:a", "+bitexact", "-c:a", "libvorbis", "-q:a", "2",
                        VOICES / name / f"{note}.ogg"], check=True)


def lines():
    """All that is said: its name, its text, and how many seconds there are for it."""
    texts = json.loads((CONTENT / "Data/Localization/localization_enu.strings.json").read_text())
    yield from ((key, text, None) for key, text in texts.items() if re.fullmatch(r"ZarnDialogue_\w+_N_\d+_0001", key))
    for row in json.loads((CONTENT / "Data/Xlsx/PlotSubtitle.json").read_text()):
        yield row["voice"], texts[row["localizationKey"]], (row["end"][0] - row["start"][0]) / 1000
    for film in json.loads((CONTENT / "Data/SubtitleCollection.json").read_text())["List"]:
        for i, times in enumerate(film["List"], 1):
            name = f"Subtitle_{film['Name']}_{i}"
            yield name, texts[name], times["Duation"]
    yield "vo_sample", "Like this.", None  # to hear how loud voices are


def main():
    def isWanted(name):
        return name in sys.argv[1:] or len(sys.argv) == 1

    for name, text, most in lines():
        speaker, _, said = text.rpartition(": ")
        if isWanted(name):
            record(name, line(SPEAKERS[speaker], said, most))
    for hero in ("Lamplighter", "Ferrywoman", "Shade", "Stranger"):
        for cry, (sounds, pace, halftones) in CRIES.items():
            name = f"{hero.lower()}_{cry}"
            if isWanted(name):
                spoken = Line(SPEAKERS[hero], pace)
                spoken.cry(sounds, halftones)
                record(name, spoken)
    for vowel, sound in HUMS.items():
        if isWanted(f"throat_{vowel}"):
            hum = Line(BEAST, BEAST.pace)
            hum.cry(sound, (0, 0, 0))
            record(f"throat_{vowel}", hum, "D3")


if __name__ == "__main__":
    main()
