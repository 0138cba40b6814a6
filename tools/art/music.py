#!/usr/bin/python3
"""Writes content/Audio/bgm.cues.json: all music of the sample game.

It plays one song in D minor: calm, in battle, for the boss, in the lobby and in the story. The parts of the battle are
equally long, and each four bars begin with the same chords, so that one can follow the other at any bar.
"""

import re

from sheets import Sheet, tone

LOUDNESS = {"calm": -25, "story": -24, "lobby": -23, "fight": -22, "boss": -21}  # in LUFS, on average
CHORDS = {"Dm": "D3 F3 A3", "A#": "D3 F3 A#3", "C": "C3 E3 G3", "A": "C#3 E3 A3", "F": "C3 F3 A3", "Gm": "D3 G3 A#3"}
SONG = [  # four bars each: chords, the melody, and what answers it
    ("Dm A# C A", "A4:3 G4 F4:2 D4:2 E4:3 F4 E4:2 C#4:2", "-:4 -:2 F5 D5 -:4 -:2 E5 A5"),
    ("Dm F C Dm", "A4:3 A#4 A4:2 F4:2 G4:2 E4:2 D4:4", "F4:4 C5:4 E4:4 -:2 A5 F5"),
    ("Gm Dm A# A", "D5:2 A#4 G4 A4:3 F4 D5:2 C5 A#4 C#5:2 A4:2", "-:3 D5 F5:4 -:3 F5 E5:4"),
    ("Gm C F A", "A#4:1.5 A4:0.5 G4 A#4 E5:3 C5 F5:2 C5 A4 E5:2 C#5:2", "G4:4 G4:4 A4:4 -:2 G5 E5"),
    ("Dm A# C A", "A4:3 G4 F4:2 D4:2 E4:3 F4 E4:2 C#4:2", "F5:4 D5:4 G5:4 E5:2 C#5:2"),
    ("Dm Dm A# A", "-:4 A4 G4 F4 D4 -:4 E4 F4 E4 C#4", "A5:4 -:4 F5:4 -:4"),
]
BREAK = len(SONG) - 1
BARS = 4 * len(SONG)


def shifted(line, octaves):
    return re.sub(r"([A-G]#?)(\d)", lambda note: f"{note[1]}{int(note[2]) + octaves}", line)


class Band:
    """Plays the song, from `start` on. Each instrument is a tone."""

    def __init__(self, beat, start=0):
        self.beat, self.start = beat, start
        self.tones = []

    def play(self, notes, beat=None, bar=0, **instrument):
        self.tones.append({**tone(at=self.start + bar * 4 * self.beat, **instrument), "notes": notes, "beat": beat or self.beat})

    def each(self, phrases, makeLine, beat=None, **instrument):
        """A line for each phrase."""
        for phrase in phrases:
            self.play(makeLine(*SONG[phrase]), beat, phrase * 4, **instrument)

    def chords(self, phrases, octaves=0, **instrument):
        self.each(phrases, lambda chords, *_: " ".join(shifted(CHORDS[name], octaves).replace(" ", "+") + ":4" for name in chords.split()), **instrument)

    def melody(self, phrases, octaves=0, **instrument):
        self.each(phrases, lambda _, melody, __: shifted(melody, octaves), **instrument)

    def answer(self, phrases, octaves=0, **instrument):
        self.each(phrases, lambda _, __, answer: shifted(answer, octaves), **instrument)

    def broken(self, phrases, pattern, octaves=0, **instrument):
        """Chords note by note: 0 to 2 are theirs, from 3 on an octave above."""
        def line(chords, *_):
            notes = []
            for name in chords.split():
                chord = CHORDS[name].split()
                notes += ["-" if step == "-" else shifted(chord[int(step) % 3], int(step) // 3 + octaves) for step in pattern]
            return " ".join(notes)
        self.each(phrases, line, self.beat * 4 // len(pattern), **instrument)

    def bass(self, phrases, pattern, octave=2, **instrument):
        """Roots; a 1 is an octave higher."""
        def line(chords, *_):
            return " ".join("-" if step == "-" else f"{name.rstrip('m')}{octave - (name[0] in 'AFG') + int(step)}"
                            for name in chords.split() for step in pattern)
        self.each(phrases, line, self.beat * 4 // len(pattern), **instrument)

    def drum(self, phrases, pattern, note="D2", **instrument):
        line = " ".join(note if step == "x" else "-" for step in pattern)
        bars = 64 // len(pattern)
        for phrase in phrases:
            self.play(" ".join([line] * bars), self.beat // 4, phrase * 4, **instrument)


PAD = {"shape": "Saw", "detune": 15, "attack": 350, "release": 500, "above": 150}
FLUTE = {"ratio": 1, "bend": 1.3, "attack": 45, "release": 160, "vibrato": 14, "fade": 4000}
BELL = {"ratio": 3.0, "bend": 1.4, "attack": 2, "fade": 1800, "release": 900}
HARP = {"shape": "Pluck", "attack": 1, "fade": 1500, "release": 900, "cut": 7000}
STRINGS = {"shape": "Saw", "detune": 12, "attack": 30, "release": 130, "vibrato": 10, "cut": 5000, "above": 250}
BASS = {"shape": "Saw", "attack": 3, "release": 50, "drive": 3, "cut": 3000, "cutEnd": 900, "glide": 160, "ring": 0.6, "above": 110}
KICK = {"attack": 1, "pitchEnd": 50, "glide": 45, "fade": 200, "release": 120, "drive": 4}
SNARE = {"shape": "Noise", "attack": 1, "fade": 170, "release": 100, "cut": 9000, "above": 500}
HAT = {"shape": "Noise", "attack": 1, "fade": 60, "release": 30, "above": 6500}


def calm(band, phrases):
    sounding = [p for p in phrases if p != BREAK]
    band.chords(phrases, cut=1500, volume=0.05, **PAD)
    band.bass(phrases, "0---", attack=40, release=500, fade=2600, shape="Triangle", volume=0.13, cut=700)
    band.broken(phrases, "0-1-2-4-", 1, volume=0.35, side=-0.35, **HARP)
    band.melody(phrases, volume=0.12, **FLUTE)
    band.answer(phrases, volume=0.08, side=0.4, **BELL)
    band.drum(sounding, "x-------x---x---", "A4", shape="Noise", attack=1, fade=60, release=50, cut=1500, ring=9, above=900, volume=0.12, side=0.2)


def battle(band, phrases):
    sounding = [p for p in phrases if p != BREAK]
    band.chords(phrases, 1, cut=2600, volume=0.035, **PAD)
    band.bass(sounding, "00010010", volume=0.09, **BASS)
    band.bass([BREAK], "0---0---", volume=0.09, **BASS)
    band.broken(phrases, "0213" * 2 + "0243" * 2, 1, volume=0.35, side=-0.4, **HARP)
    band.melody(sounding, volume=0.13, **STRINGS)
    band.melody(phrases, 1, volume=0.07, side=0.25, **STRINGS)
    band.answer(phrases, volume=0.1, side=0.45, **BELL)
    band.drum(sounding, "x---x---x---x-x-", volume=0.28, **KICK)
    band.drum([BREAK], "x---------------", volume=0.28, **KICK)
    band.drum(sounding, "----x-------x---" * 3 + "----x--x--x-xxxx", volume=0.35, **SNARE)
    band.drum(phrases, "x-xxx-x-x-xxx-xx", volume=0.12, side=0.3, **HAT)


def boss(band, phrases):
    sounding = [p for p in phrases if p != BREAK]
    band.chords(phrases, volume=0.035, shape="Saw", detune=22, attack=15, release=200, drive=1, cut=2200, above=150)
    band.bass(sounding, "0010001000100101", volume=0.09, **BASS)
    band.bass([BREAK], "0-0-0-0-", volume=0.09, **BASS)
    band.broken(phrases, "0121" * 4, 2, volume=0.08, side=-0.4, **{**STRINGS, "vibrato": 0, "attack": 6, "release": 40})
    band.melody(phrases, -1, volume=0.1, **{**STRINGS, "cut": 3400, "drive": 1})  # horns
    band.melody(sounding, 1, volume=0.13, side=0.2, **STRINGS)
    band.answer(phrases, volume=0.1, side=0.45, **BELL)
    band.drum(phrases, "x--x--x-x--x--x-", volume=0.3, **KICK)
    band.drum(phrases, "----------x-x-xx", "A2", volume=0.18, side=-0.3, **{**KICK, "pitchEnd": 80, "fade": 320})  # toms
    band.drum(sounding, "----x-------x--x" * 3 + "----x-xxx-xxxxxx", volume=0.3, **SNARE)
    band.drum(phrases, "x-x-x-x-x-x-x-x-", volume=0.14, side=0.3, **HAT)
    band.drum(phrases, "x" + 63 * "-", volume=0.08, side=-0.2, **{**HAT, "fade": 1500, "release": 1400, "above": 3500})


def lobby(band, phrases):
    band.chords(phrases, cut=1700, volume=0.05, **PAD)
    band.bass(phrases, "0---", attack=30, release=500, fade=3500, shape="Triangle", volume=0.11, cut=800)
    band.broken(phrases, "01234321", 1, volume=0.35, side=-0.3, **HARP)
    band.melody([0, 1, 4, 5], volume=0.12, **FLUTE)
    band.melody([2, 3], volume=0.14, **BELL)
    band.answer(phrases, volume=0.08, side=0.4, **BELL)


def story(band, phrases):
    band.chords(phrases, volume=0.05, cut=1400, **{**PAD, "attack": 700, "release": 900})
    band.bass(phrases, "0---", attack=300, release=900, shape="Triangle", volume=0.09, cut=600)
    band.broken(phrases, "0-2-4-2-", 1, volume=0.3, side=0.3, **HARP)
    band.melody(phrases, volume=0.09, **{**STRINGS, "attack": 120, "release": 350, "cut": 2800})
    band.answer(phrases, volume=0.08, side=-0.4, **BELL)


def music():
    sheet = Sheet("bgm", 2000)

    def song(wave, beat, parts, room, echo, again=0):
        """Returns its parts as blocks."""
        length, tones = BARS * 4 * beat, []
        for i, part in enumerate(parts):
            band = Band(beat, i * length)
            part(band, range(len(SONG)))
            tones += band.tones
        names = [{battle: "fight"}.get(part, part.__name__) for part in parts]
        rounds = [{"ms": length, "loudness": LOUDNESS[name], **({"again": again} if again else {})} for name in names]
        sheet.waves[wave] = {"room": room, "echo": echo, "rounds": rounds, "tones": tones}
        return [{"name": name, "from": i * (length + again), "to": i * (length + again) + length} for i, name in enumerate(names)]

    song("lobby", 600, [lobby], 0.3, 2200)
    sheet.add("bgm_lobby", ["lobby"], ["BGM"], loop=True, release=800)
    blocks = song("fight", 400, [calm, battle, boss], 0.18, 1500, again=20)
    sheet.add("bgm_fight", ["fight"], ["BGM"], release=500, blocks=[{**block, "loop": True} for block in blocks], bar=1600, phrase=4 * 1600)
    sheet.add("func_silence", categories=(), stops=["BGM"])
    sheet.add("bgm_tune", ["fight"], ["BGM"], release=500, blocks=blocks)  # the same song once, from its beginning to its end
    song("story", 700, [story], 0.35, 2600)
    sheet.add("bgm_story", ["story"], ["BGM"], loop=True, release=1200)
    sheet.write()


music()
