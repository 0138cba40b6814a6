#!/usr/bin/python3
"""Writes content/Audio/story.cues.json: all that is said, and what else stories sound like."""

import json
import re

from noises import drips, swish
from sheets import CONTENT, Sheet, tone

VOWELS = {  # what a mouth lets out of a hum, in Hertz
    "a": (760, 1250, 2600), "e": (520, 1850, 2550), "i": (300, 2250, 3000), "o": (500, 880, 2500), "u": (330, 700, 2400), "y": (320, 1900, 2700),
}
CONSONANTS = {  # how long, how loud and how bright
    "szcx": (80, 1.2, 6500), "fhv": (60, 0.9, 2600), "tkpq": (24, 1.5, 4200), "dgb": (18, 1.1, 1900),
}


class Speaker:
    """Whom one knows with closed eyes: by his mouth, his breath, his haste, and the tune of what he says."""

    def __init__(self, pitch, mouth, breath, pace, tune, sinks, ends, rough=0.5, vibrato=12, rest=260):
        self.pitch = pitch      # in Hertz
        self.mouth = mouth      # its size: a large one sounds dark
        self.breath = breath    # 0: all voice, 1: he whispers
        self.pace = pace        # milliseconds for each syllable
        self.tune = tune        # halftones, syllable by syllable, again and again
        self.sinks, self.ends = sinks, ends  # halftones, throughout a sentence and with its last syllable
        self.rough, self.vibrato, self.rest = rough, vibrato, rest

    def vowel(self, letters, ms, halftones=0.0, slide=-1.0, volume=0.2, **values):
        """From the first to the last of them; also a cry."""
        pitch = self.pitch * 2 ** (halftones / 12)
        shared = {"ms": ms, "attack": 20, "release": int(ms * 0.5), **values}
        tones = []
        for i, (first, last, share) in enumerate(zip(VOWELS[letters[0]], VOWELS[letters[-1]], (1, 1.5, 1.3))):
            cut = first / self.mouth
            shared["cutEnd"] = last / self.mouth if first != last else 0
            if self.breath < 1:
                tones.append(tone(pitch, pitchEnd=pitch * 2 ** (slide / 12), shape="Saw", cut=cut, ring=4 + 2 * i, above=cut * 0.5,
                                  drive=self.rough, vibrato=self.vibrato, volume=volume * share * (1 - self.breath), **shared))
            if self.breath > 0:
                tones.append(tone(shape="Noise", cut=cut, ring=9, above=cut * 0.7, volume=volume * share * self.breath * 0.6, **shared))
        return tones

    def consonant(self, letter, at):
        if letter in "mn":  # through the nose
            return [tone(self.pitch, shape="Saw", cut=280 / self.mouth, ring=4, ms=self.pace // 2, attack=15, release=25, volume=0.15 * (1 - self.breath), at=at)]
        for letters, (ms, volume, cut) in CONSONANTS.items():
            if letter in letters:
                return [tone(shape="Noise", cut=cut / self.mouth, above=cut * 0.45, ms=ms, attack=ms // 3, release=ms // 2, volume=volume, at=at)]
        return []

    def says(self, text):
        """Nobody's language, but its vowels are those of the text. Returns how long it takes, too."""
        tones, at, sung = [], 0, 0
        for sentence in re.findall(r"[^.?!]+[.?!]?", text):
            words = sentence.split()
            for i, word in enumerate(words):
                parts = syllables(word)
                for k, (before, vowels) in enumerate(parts):
                    endsWord = k + 1 == len(parts)
                    endsAll = endsWord and i + 1 == len(words)
                    halftones, slide = self.tune[sung % len(self.tune)] - self.sinks * i / len(words), -0.7
                    if endsAll:
                        halftones, slide = (halftones, 6) if word[-1] == "?" else (halftones - self.ends, -4)
                    if before:
                        tones += self.consonant(before[-1], at)
                        at += self.pace // 3
                    length = int(self.pace * (1.4 if endsAll else 1 if endsWord else 0.8))
                    tones += self.vowel(vowels, length + 30, halftones, slide, volume=0.16 if k else 0.22, at=at)
                    at += length
                    sung += 1
                at += self.rest // 2 if word[-1] in ",;:" else self.pace // 5
            at += self.rest
        return tones, at


def syllables(word):
    """What comes before each vowel, and the vowel. An e at the end isn't said."""
    letters = re.sub(r"[^a-z]", "", word.lower())
    return re.findall("([^aeiouy]*)([aeiouy]+)", re.sub(r"(?<=[a-z]{2})e$", "", letters)) or [("", "e")]


SPEAKERS = {  # by the name before their lines; a narrator has none
    "": Speaker(114, 1.05, 0.15, 135, (3, 1, 2, 0, 1), 4, 3),                                                       # tells a tale
    "Ferrywoman": Speaker(212, 0.84, 0.05, 140, (0, 4, 2, 7, 4, 2), 2, 2, rough=0.2, vibrato=45),                   # sings, nearly
    "Watchman": Speaker(76, 1.22, 0.1, 180, (0, 0, 1), 3, 7, rough=4, vibrato=0, rest=380),                         # old, and never in a hurry
    "Stranger": Speaker(132, 0.97, 0.88, 108, (0, 1, 0, -1), 2, 3, rough=1, vibrato=0, rest=480),                   # whispers, and waits
    "Lamplighter": Speaker(165, 0.95, 0.12, 125, (0, 2), 2, 3),
    "Shade": Speaker(262, 0.8, 0.5, 100, (0, 3), 2, 3, rough=0.2),
}


def stories():
    """A voice bears the name of its text."""
    sheet = Sheet("story", 6000)
    texts = json.loads((CONTENT / "Data/Localization/localization_enu.strings.json").read_text())

    def say(name, text):  # for as long as one reads
        speaker, _, line = text.rpartition(": ")
        tones, length = SPEAKERS[speaker].says(line)
        sheet.cue(name, tones, "voice", room=0.12, echo=700, categories=("VOICE",), length=max(length + 300, 1300 + 50 * len(line)))

    for key, text in texts.items():
        if re.fullmatch(r"ZarnDialogue_\w+_N_\d+_0001", key):
            say(key, text)
    for row in json.loads((CONTENT / "Data/Xlsx/PlotSubtitle.json").read_text()):
        say(row["voice"], texts[row["localizationKey"]])
    sheet.cue("se_story_crossing", [t for i, side in enumerate((-0.5, 0.4, -0.2, 0.5, -0.4, 0.2)) for t in (  # named after the story that it goes with
        swish(900, 2600, 300, 900, 0.3, at=i * 1950, side=side),  # an oar, and what falls off it
        *drips(5, i * 1950 + 1500, 170, 0.1, side))], "water", room=0.15, echo=900)
    for name, (low, high) in (("105", (400, 1100)), ("108", (1100, 400)), ("141", (300, 800)), ("142", (800, 300))):  # the camera, in and out
        sheet.cue(f"sfx_ui_{name}", [swish(160, 420, low, high, 0.3)], "step")
    say("vo_sample", "Like this.")  # to hear how loud voices are
    sheet.write()


if __name__ == "__main__":
    stories()
