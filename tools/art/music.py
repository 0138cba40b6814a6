#!/usr/bin/python3
"""Writes content/Audio/bgm.cues.json: all music of the sample game.

Four tunes come back in all of it: that of the lamplighter, of the fens, of the ferry and of those who guard the tower. A part
is eight bars or so: its chords, its melody and what answers it. A piece tells who plays a row of parts. The next verse is
another row, by others.

The fens are as long in peace as in a fight, and play the same parts at the same time, so that one can become the other at
any bar, in the middle of the melody.
"""

import re
from typing import NamedTuple

from sheets import Sheet, tone

LOUDNESS = {"lobby": -21.5, "calm": -24, "fight": -22.5, "boss": -20.5, "won": -21.5, "machine": -20.5, "captain": -21.5, "rest": -22.5, "lost": -22.5, "end": -23.5, "story": -22,
            "descent": -24, "chase": -22.5, "murk": -24, "flood": -22.5}  # in LUFS, on average

# ---- Notes

NAMES = "C C# D D# E F F# G G# A A# B".split()
KINDS = {"": (0, 4, 7), "m": (0, 3, 7), "dim": (0, 3, 6)}


def number(note):
    return NAMES.index(note[:-1].upper()) + 12 * int(note[-1])


def named(value):
    return f"{NAMES[value % 12]}{value // 12}"


def moved(line, halftones):
    """Small letters stay small."""
    def move(note):
        value = named(number(note[0]) + halftones)
        return value if note[0][0].isupper() else value.lower()
    return re.sub(r"[A-Ga-g]#?\d", move, line)


def root(chord):
    return re.match("[A-G]#?", chord)[0]


def voiced(chords, low):
    """Three notes for each chord, from `low` on. Each voice goes as short a way as it can."""
    result = []
    for chord in chords:
        name = root(chord)
        first, steps = NAMES.index(name), KINDS[chord.split("/")[0][len(name):]]
        notes = sorted(value for octave in range(9) for step in steps if (value := first + step + 12 * octave) >= low)
        ways = [notes[i:i + 3] for i in range(3)]
        result.append(min(ways, key=lambda way: sum(abs(one - other) for one, other in zip(way, result[-1]))) if result else ways[0])
    return result


# ---- What is played

class Part(NamedTuple):
    chords: str  # one for each bar; "C/E" has another bass
    melody: str
    answer: str


def raised(part, halftones):
    chords = re.sub("[A-G]#?", lambda name: NAMES[(NAMES.index(name[0]) + halftones) % 12], part.chords)
    return Part(chords, moved(part.melody, halftones), moved(part.answer, halftones))


LAMP = Part("Dm A#/D C A Dm F/A C/E Dm",
            "A4:3 G4 F4:2 D4:2 E4:3 F4 E4:2 C#4:2 A4:3 A#4 A4:2 F4:2 G4:2 E4:2 D4:4",
            "-:4 -:2 F5 D5 -:4 -:2 E5 A5 F5:4 C5:4 E5:4 -:2 A5 F5")
HOME = Part("F F/A C C/E A# F/A Gm A",  # the lamplighter's again, but warm
            "C5:3 A#4 A4:2 F4:2 G4:3 A4 G4:2 E4:2 D5:3 C5 A4:2 C5:2 A#4:2 G4:2 A4:2 C#5:2",
            "F4:4 C4:4 E4:4 C4:4 F4:4 F4:4 D4:4 E4:4")
NIGHT = Part("Gm Dm/F A# A Gm C/E F A",
             "D5:2 A#4 G4 A4:3 F4 D5:2 C5 A#4 C#5:2 A4:2 A#4:1.5 A4:0.5 G4 A#4 E5:3 C5 F5:2 C5 A4 E5:2 C#5:2",
             "-:3 D5 F5:4 -:3 F5 E5:4 G4:4 G4:4 A4:4 -:2 G5 E5")

REEDS = Part("Dm Dm/F C C/E A# F/A Gm A",
             "A4:2 D5:2 F5:3 E5 E5:2 D5 C5 G4:4 A#4:2 D5:2 C5:3 A4 A#4:2 A4 G4 A4:4",
             "F4:4 D4:4 C4:4 E4:4 D4:4 F4:2 E4:2 D4:4 C#4:2 E4:2")
WATER = Part("Dm Dm/F C/E Am A# Gm A Dm",
             "A4:2 D5:2 F5:3 G5 G5:2 E5:2 E5:2 C5:2 D5:3 C5 A#4:2 G4:2 A4:2 C#5:2 D5:4",
             "F4:4 D4:2 F4:2 E4:4 A4:2 E4:2 F4:4 D4:4 E4:2 G4:2 F4:4")
SKY = Part("F C/E Dm Am/C A# F/A Gm A",
           "A5:3 G5 G5:2 E5:2 F5:3 E5 E5:2 C5:2 D5:2 F5:2 C5:2 A4:2 A#4 C5 D5:2 E5:2 C#5:2",
           "C5:4 C5:4 A4:4 A4:4 F4:2 A#4:2 A4:4 G4:4 G4:2 A4:2")
PATH = Part("Dm Gm C F A# Gm A A/C#",
            "A4 D5 F5 E5 D5:2 A#4 D5 E5:2 G5 E5 C5:2 A4 C5 D5 C5 A#4 D5 G5:2 D5 A#4 A4 A#4 A4 C#5 E5:2 C#5:2",
            "F4:4 G4:4 G4:4 F4:4 F4:4 D4:4 E4:4 G4:4")
MIST = Part("Dm Dm/F A# A#/D Gm Gm/A# A A",  # calls, and what comes back
            "A4:2 D5:2 F5:4 -:4 -:4 G4:2 A#4:2 D5:4 -:4 -:4",
            "-:4 -:4 A#4:2 D5:2 F5:4 -:4 -:4 A4:2 C#5:2 E5:4")
HERONS = Part("Am Am/C F C/E Dm/F Gm Dm/A A",
              "E5:3 D5 C5:2 A4:2 A4:2 C5 F5 E5:4 F5:3 E5 D5:2 A#4:2 A4:2 D5:2 C#5:4",
              "C5:4 E4:4 F4:4 G4:4 A4:4 G4:4 F4:4 E4:4")
STONES = Part("Dm A#/D Gm/D C/E F A#/D A Dm",
              "F5:2 D5 E5 F5:3 D5 G5:2 D5 A#4 C5:3 E5 F5:2 C5:2 D5:2 F5 D5 C#5:2 E5:2 D5:4",
              "A4:4 A#4:4 A#4:4 G4:4 A4:4 A#4:4 A4:4 F4:4")
GEESE = Part("A# F/A C/G C F Dm Gm/A# A",
             "F5:2 D5 F5 C5:3 A4 G5:2 E5 G5 E5:3 C5 A5:2 F5 C5 D5:3 F5 G5:2 D5 A#4 A4:2 C#5:2",
             "A#4:4 F4:4 G4:4 G4:4 A4:4 A4:4 G4:4 E4:4")
BANKS = Part("Dm F C Gm Dm/F A#/F C A",
             "D5 F5 A5 F5 C5:2 A4 C5 E5 G5 E5 C5 D5:2 A#4:2 A4 D5 F5 D5 F5:2 D5 A#4 C5 E5 G5 E5 E5:2 C#5:2",
             "F4:4 F4:4 G4:4 G4:4 F4:4 F4:4 G4:4 A4:4")
HOLLOW = Part("A# A# Gm Gm Dm/F Dm A A/C#",
              "F5:2 D5:2 A#4:4 -:4 -:4 A5:2 F5:2 D5:4 -:4 -:4",
              "-:4 -:4 D5:2 A#4:2 G4:4 -:4 -:4 E5:2 C#5:2 A4:4")
FENS = (REEDS, WATER, SKY, LAMP, PATH, MIST), (HERONS, STONES, GEESE, NIGHT, BANKS, HOLLOW)
ECHOES = "-:13 G5 E5 C5 -:13 E5 C#5 E5", "-:29 A5 F5 D5"  # while the melody rests, over the reeds and the water

# The basses of the tower go down its stairs.
WELL = Part("Dm A/C# F/C G/B Gm/A# Dm/A Gm A",
            "D5:3 F5 E5:2 C#5:2 F5:3 C5 D5:2 B4:2 D5:3 A#4 A4:2 F4:2 G4:2 A#4:2 A4:2 C#5:2",
            "-:4 -:2 A4 E4 -:4 -:2 G4 D4 G4:4 F4:4 D4:4 E4:4")
LANDINGS = Part("A# F/A Gm Dm/F A# C/E F A",
                "D5:3 C5 C5:2 F5:2 D5:3 A#4 A4:4 D5:2 F5:2 E5:2 G5:2 F5:3 C5 E5:2 C#5:2",
                "F4:4 F4:4 D4:4 F4:2 A4:2 F4:4 G4:4 A4:4 A4:2 E4:2")
DEPTH = Part("Dm Dm Gm Gm G#dim G#dim A A",
             "-:4 D5:2 C#5:2 -:4 D5:2 A#4:2 -:4 D5:2 B4:2 -:4 E5:2 C#5:2",
             "A4:4 -:4 G4:4 -:4 G#4:4 -:4 A4:4 -:4")
SHAFT = Part("Dm Dm/C A# F/A Gm Dm/F A/E A",
             "A4:2 F5:2 D5:3 E5 F5:2 D5:2 C5:3 A4 A#4:2 G4:2 A4:3 D5 E5:2 C#5:2 A4:4",
             "-:4 -:2 A4 F4 -:4 -:2 F4 C4 G4:4 F4:4 E4:4 E4:4")
WINDOWS = Part("Gm C/E F A#/D Gm A/C# Dm A",
               "D5:2 G5:2 E5:3 C5 C5:2 F5:2 D5:3 A#4 A#4:2 D5:2 C#5:3 E5 F5:2 D5:2 E5:2 C#5:2",
               "G4:4 G4:4 A4:4 F4:4 G4:4 E4:4 F4:4 A4:4")
DROPS = Part("Dm Dm A# A# Gm Gm A A",
             "-:4 F5:2 E5:2 -:4 F5:2 D5:2 -:4 D5:2 A#4:2 -:4 C#5:2 E5:2",
             "A4:4 -:4 A#4:4 -:4 G4:4 -:4 A4:4 -:4")
TOWER = (WELL, LANDINGS, LAMP, DEPTH), (SHAFT, WINDOWS, HOME, DROPS)

# The lamplighter's tune upside down, for who puts lamps out.
SHADOW = Part("Dm Am/C A# Dm/A F/A Am Gm A",
              "A4:3 A#4 C5:2 E5:2 D5:3 C5 D5:2 F5:2 A4:3 G4 A4:2 C5:2 A#4:2 D5:2 E5:4",
              "F4:4 E4:4 F4:4 F4:4 C4:4 E4:4 D4:4 C#4:4")
EBB = Part("Gm Dm/F D#/G Dm A# Gm A A",
           "D5:3 A#4 A4:2 F4:2 G4:2 A#4:2 A4:4 D5:2 F5:2 D5:2 A#4:2 E5:2 C#5:2 A4:4",
           "G4:4 D4:4 D#4:4 F4:4 F4:4 G4:4 E4:4 C#4:2 E4:2")
LAKE = Part("Dm Gm/D Dm C/E F Gm/A# A A",
            "D5:3 E5 D5:2 A#4:2 F5:3 E5 C5:2 G4:2 A4:3 C5 D5:2 A#4:2 C#5:3 D5 E5:4",
            "F4:4 G4:4 A4:4 E4:4 F4:4 G4:4 E4:4 C#4:4")
CHAINS = Part("Gm Gm D# D# Dm Dm A A",
              "-:4 A#4:2 D5:2 -:4 G5:2 D#5:2 -:4 F5:2 D5:2 -:4 C#5:2 A4:2",
              "G4:4 -:4 G4:4 -:4 F4:4 -:4 E4:4 -:4")
DRAIN = Part("A# F/A D# Gm/D Cm Gm A A",
             "F5:3 D5 C5:2 A4:2 G4:2 D#5:2 D5:4 D#5:2 C5:2 A#4:2 G4:2 A4:2 E5:2 C#5:4",
             "D4:4 F4:4 G4:4 G4:4 G4:4 D4:4 C#4:4 E4:4")
CELLAR = (SHADOW, DEPTH, EBB), (LAKE, CHAINS, DRAIN)

# Twelve steps a bar.
CLAWS = Part("Dm Dm D# D# Dm Dm A# A",
             "D3:2 D3 D3:2 A3 D3:2 D#3 D3:3 D3:2 D3 F3:2 D3 A3:2 G#3 A3:3 D#3:2 D#3 D#3:2 A#3 D#3:2 E3 D#3:3 D#3:2 D#3 G3:2 D#3 A#3:2 A3 A#3:3 "
             "D3:2 D3 D3:2 A3 D3:2 D#3 D3:3 D3:2 D3 F3:2 D3 A3:2 G#3 A3:3 A#2:2 A#2 D3:2 A#2 F3:2 E3 F3:3 A2:2 A2 C#3:2 A2 E3:2 D#3 E3:3",
             "-:12 -:9 A4:3 A#4:12 -:12 -:12 -:9 A4:3 D5:12 C#5:12")
GUARD = Part("Dm Dm D# D# Gm Dm A# A",
             "D5:3 C#5:3 D5:6 F5:5 E5 D5:6 D#5:5 D5 A#4:6 G5:6 D#5:6 D5:5 C5 A#4:6 A4:6 D5:6 F5:5 D5 A#4:3 D5:3 C#5:6 E5:6",
             "A4:12 A4:12 G4:12 A#4:12 G4:12 F4:12 F4:12 A4:12")
WRATH = Part("Dm Dm D# D# Gm Dm A# A",
             "D5:3 C#5:3 D5:3 F5:3 A5:5 G5 F5:6 G5:5 F5 D#5:6 A#5:6 G5:6 G5:5 F5 D5:6 F5:6 A5:6 F5:5 D5 F5:3 D5:3 E5:6 C#5:6",
             "F4:12 D5:12 A#4:12 D#5:12 A#4:12 D5:12 D5:12 G4:12")
GRIEF = Part("A# Gm D#/G A A#/D C/E Dm/F A",
             "F5:12 D5:12 D#5:6 G5:6 E5:12 F5:12 G5:6 E5:6 F5:6 A5:6 E5:6 C#5:6",
             "D5:12 A#4:12 A#4:12 C#5:12 D5:12 C5:12 D5:12 C#5:6 A4:6")
STAIRS = Part("Gm G#dim A A Gm G#dim A A",
              "D5:6 A#4:6 D5:6 B4:6 C#5:6 E5:6 A4:12 G5:6 D5:6 F5:6 D5:6 E5:6 C#5:6 A5:12",
              "G4:12 G#4:12 A4:12 C#5:12 A#4:12 B4:12 C#5:12 E5:12")
LIGHT = Part(LAMP.chords,
             "A4:9 G4:3 F4:6 D4:6 E4:9 F4:3 E4:6 C#4:6 A4:9 A#4:3 A4:6 F4:6 G4:6 E4:6 D4:12",
             "D4:12 -:6 F4:3 D4:3 C4:12 -:6 E4:3 A4:3 F4:12 C4:12 E4:12 -:6 A4:3 F4:3")
FIERCE = CLAWS, GUARD, WRATH, GRIEF, LIGHT, STAIRS
GUARDIANS = FIERCE, [raised(part, 2) for part in FIERCE]

# Seven steps a bar: a machine that limps.
WHEELS = Part("Dm Dm G#dim G#dim Gm Gm A A",
              "D5:2 A4:2 D5:2 F5 E5:2 D5:2 A4:3 D5:2 B4:2 D5:2 G#5 F5:2 D5:2 B4:3 D5:2 A#4:2 D5:2 G5 F5:2 D5:2 A#4:3 E5:2 C#5:2 E5:2 A5 G5:2 E5:2 C#5:3",
              "A4:7 F4:7 G#4:7 B4:7 G4:7 A#4:7 A4:7 E4:7")
GEARS = Part(LAMP.chords,
             "A4:4 A4:2 G4 F4:4 D4:3 E4:4 E4:2 F4 E4:4 C#4:3 A4:4 A4:2 A#4 A4:4 F4:3 G4:4 E4:3 D4:7",
             "D5:7 -:4 F5:2 D5 C5:7 -:4 E5:2 A5 F5:7 C5:7 E5:7 -:4 A5:2 F5")
TOLL = Part("A# F/A Gm Dm/F D#/G A#/F Gm A",
            "F5:4 D5:3 C5:4 A4:3 D5:4 A#4:3 A4:7 G5:4 D#5:3 F5:4 D5:3 D5:4 G5:3 E5:4 C#5:3",
            "D5:7 F4:7 G4:7 -:4 F4:3 A#4:7 A#4:7 A#4:7 A4:7")
CRANK = Part("Dm D# Dm D# Gm G#dim A A",
             "D5 F5 A5:2 F5:3 D#5 G5 A#5:2 G5:3 D5 F5 A5:2 F5:3 D#5 G5 A#5:2 G5:3 A#5:2 G5:2 D5:3 B5:2 G#5:2 D5:3 C#6:4 A5:3 E5:2 G5:2 C#5:3",
             "A4:7 A#4:7 A4:7 A#4:7 D5:7 D5:7 E5:7 C#5:7")
ENGINE = WHEELS, GEARS, TOLL, CRANK
MACHINES = ENGINE, [raised(part, 2) for part in ENGINE]

# Six steps a bar, as the oars go.
BOAT = Part("Dm Dm/F Gm Dm/F A# F/A Gm A",
            "A4:3 D5:2 E5 F5:3 E5:2 D5 D5:3 A#4:2 G4 A4:6 D5:3 F5:2 D5 C5:3 A4:3 A#4:2 A4 G4:2 A#4 A4:6",
            "F4:6 A4:3 G4:3 G4:6 F4:6 F4:6 F4:6 D4:6 E4:3 C#4:3")
SHORE = Part("Dm Dm/F Gm Dm/F A# Gm A Dm",
             "A4:3 D5:2 E5 F5:3 E5:2 D5 G5:3 F5:2 D5 F5:3 D5:3 D5:3 A#4:2 D5 A#4:2 A4 G4:3 A4:2 A#4 A4:2 C#5 D5:6",
             "F4:6 A4:6 A#4:6 A4:6 F4:6 D4:6 E4:3 G4:3 F4:6")
DEEP = Part("F C/E Dm Am/C A# F/A Gm A",
            "A5:3 G5:2 F5 G5:3 E5:3 F5:3 E5:2 D5 E5:3 C5:3 D5:2 E5 F5:2 D5 C5:3 F5:3 D5:2 C5 A#4:2 G4 A4:3 C#5:3",
            "C5:6 C5:6 A4:6 A4:6 F4:6 A4:6 G4:6 E4:3 G4:3")
LANTERN = Part(LAMP.chords,
               "A4:4 G4:2 F4:3 D4:3 E4:4 F4:2 E4:3 C#4:3 A4:4 A#4:2 A4:3 F4:3 G4:3 E4:3 D4:6",
               "-:3 D5:2 E5 F5:6 -:3 G5:2 E5 E5:6 -:3 D5:2 E5 F5:3 C5:3 E5:6 A5:3 F5:3")
FERRY = (BOAT, SHORE, DEEP, LANTERN, SHORE),
SHANTY = BOAT, SHORE, DEEP, LANTERN
DROWNED = SHANTY, [raised(part, 2) for part in SHANTY]

TRIUMPH = Part("F A# C F F", "F4 A4 C5:2 D5:3 C5 G4 C5 E5:2 F5:8", "C4:4 F4:4 E4:4 A4:8")
MORNING = Part("F F/A C/E C A# F/A Gm C F A# C F",
               "C5:3 A#4 A4:2 F4:2 G4:3 A4 G4:2 E4:2 D5:3 C5 A4:2 F4:2 G4:2 A#4:2 C5:4 C5:3 A#4 A#4:2 D5:2 G4:2 E4:2 F4:4",
               "F4:4 C4:4 E4:4 C4:4 F4:4 C4:4 D4:4 E4:4 F4:4 F4:4 E4:4 C4:4")
EVENING = Part("A# F/A Gm Dm/F A# F/A C F",
               "D5:3 C5 C5:2 A4:2 A#4:3 A4 A4:4 D5:2 F5:2 C5:2 A4:2 G4:2 C5:2 F4:4",
               "F4:4 F4:4 D4:4 F4:4 F4:4 F4:4 E4:4 C4:4")
EMBERS = Part("Dm A# Gm A Dm/F F Gm A A# Gm Dm/F Dm A# Gm A Dm",
              "A4:3 G4 F4:2 D4:2 A#4:3 A4 E4:4 F4:3 E4 C4:4 D4:3 A#3 C#4:4 D4:4 G4:3 F4 D4:4 -:4 F4:4 G4:2 D4:2 E4:2 C#4:2 D4:4",
              "D4:4 D4:2 A#3:2 G3:4 C#4:4 A3:4 A3:4 A#3:4 A3:4 F4:4 A#4:4 F4:4 A3:2 D4:2 D4:4 A#3:4 A3:4 A3:4")
END = Part("Dm A# Gm A D D D D", "A4:3 G4 F4:2 D4:2 A#4:2 G4:2 A4:2 E4:2 F#4:8 -:8", "D4:4 D4:4 D4:4 C#4:4 D4:8 -:8")

# ---- Players

STRUCK = {"attack": 1, "release": 1500}
PLAYERS = {  # where they sit, and how they play
    "strings": {"volume": 0.085, "attack": 120, "release": 450},
    "tremolo": {"volume": 0.3, "skip": 40, "attack": 40, "release": 200},
    "violins": {"instrument": "strings", "volume": 0.55, "skip": 40, "attack": 25, "release": 220},
    "bows": {"instrument": "strings", "volume": 0.65, "skip": 70, "attack": 6, "fade": 500, "release": 70},  # short
    "choir": {"volume": 0.1, "skip": 60, "attack": 120, "release": 500},
    "horns": {"volume": 0.3, "side": -0.2, "skip": 20, "attack": 15, "release": 180},
    "brass": {"volume": 0.27, "side": 0.2, "skip": 20, "attack": 5, "release": 150},
    "flute": {"volume": 0.38, "side": -0.15, "skip": 20, "attack": 20, "release": 180},
    "oboe": {"volume": 0.42, "side": 0.15, "skip": 30, "attack": 15, "release": 150},
    "cello": {"volume": 0.42, "side": 0.25, "skip": 90, "attack": 30, "release": 250},
    "accordion": {"volume": 0.3, "side": 0.2, "skip": 20, "attack": 20, "release": 130},
    "plucked": {"volume": 0.28, "above": 60, **STRUCK, "release": 700},
    "harp": {"volume": 0.15, "side": -0.45, **STRUCK},
    "guitar": {"volume": 0.15, "side": -0.35, **STRUCK, "release": 700},
    "piano": {"volume": 0.15, "side": 0.1, **STRUCK, "release": 800},
    "dulcimer": {"volume": 0.22, "side": 0.4, **STRUCK},
    "glass": {"volume": 0.2, "side": 0.4, **STRUCK},
    "timpani": {"volume": 0.3, "side": 0.1, **STRUCK},
    "taiko": {"volume": 0.24, "side": -0.1, "drive": 3, "above": 80, **STRUCK, "release": 800},
    "snare": {"volume": 0.5, "side": 0.1, **STRUCK},
    "crash": {"volume": 0.4, "side": -0.2, **STRUCK, "release": 4000},
    "tambourine": {"volume": 0.15, "side": 0.35, **STRUCK},
    "shaker": {"volume": 0.18, "side": -0.35, **STRUCK},
    "hat": {"volume": 0.18, "side": 0.3, **STRUCK},
    "ride": {"volume": 0.14, "side": 0.45, **STRUCK},
    "toms": {"volume": 0.32, "side": -0.3, "drive": 2, **STRUCK},
    "triangle": {"volume": 0.15, "side": 0.5, **STRUCK, "release": 2000},
}
OTHERS = {"flute": "oboe", "oboe": "violins", "violins": "flute", "harp": "piano", "piano": "guitar", "guitar": "harp", "horns": "brass", "brass": "horns",
          "glass": "dulcimer", "dulcimer": "glass"}  # who plays in place of whom in each second verse
DRUMS = {"timpani": "D2", "taiko": "D2", "snare": "D2", "crash": "C#3", "tambourine": "F#3", "shaker": "A#5", "hat": "F#2", "ride": "D#3", "toms": "G2", "triangle": "A5"}


class Passage:
    """A part that is played at its time. Patterns have a group for each bar, and begin again after the last: digits are notes
    of the chord, letters are blows, and small ones are soft."""

    def __init__(self, part, start, bar, cast):
        self.part, self.start, self.bar, self.cast = part, start, bar, cast
        self.chords = part.chords.split()
        self.tones = []

    def play(self, player, notes, beat, volume=1, **values):
        """The volume is a share of what the player usually has."""
        player = self.cast.get(player, player)
        usual = {"instrument": player, **PLAYERS[player]}
        self.tones.append({**tone(at=self.start, **{**usual, **values, "volume": usual["volume"] * volume}), "notes": notes, "beat": beat})

    def sing(self, player, line, octaves=0, volume=1, **values):
        """Short notes on the way to others are soft."""
        words = [(word, float(word.partition(":")[2] or 1)) for word in line.split()]
        beats = sum(length for _, length in words) / len(self.chords)
        place, sung = 0, []
        for word, length in words:
            sung.append(word.lower() if length <= beats / 4 and place % (beats / 2) else word)
            place += length
        self.play(player, moved(" ".join(sung), 12 * octaves), round(self.bar / beats), volume, **values)

    def melody(self, player, octaves=0, volume=1, **values):
        self.sing(player, self.part.melody, octaves, volume, **values)

    def answer(self, player, octaves=0, volume=0.4, **values):
        self.sing(player, self.part.answer, octaves, volume, **values)

    def pattern(self, player, pattern, note, volume, **values):
        """note(step, bar, isOnBeat) names what is played there."""
        groups = pattern.split()
        steps = len(groups[0])
        beat = 3 if steps % 3 == 0 else max(round(steps / 4), 1)
        line = [note(step, bar, i % beat == 0) if step != "-" else "-"
                for bar in range(len(self.chords)) for i, step in enumerate(groups[bar % len(groups)])]
        self.play(player, " ".join(line), self.bar // steps, volume, **values)

    def hold(self, player, low="A3", volume=1, pattern="X", **values):
        """Whole chords."""
        ways = voiced(self.chords, number(low))
        self.pattern(player, pattern, lambda step, bar, _: "+".join(accented(value, step == "X") for value in ways[bar]), volume, **values)

    def broken(self, player, pattern, low="D4", volume=1, **values):
        """Chords note by note; from 3 on an octave higher."""
        ways = voiced(self.chords, number(low))
        self.pattern(player, pattern, lambda step, bar, isOnBeat: accented(ways[bar][int(step) % 3] + int(step) // 3 * 12, isOnBeat), volume, **values)

    def bass(self, player, pattern="0", low="G1", volume=1, **values):
        """The lowest note of each chord; 1 is an octave higher."""
        lowest = number(low)

        def note(step, bar, isOnBeat):
            above = (NAMES.index(root(self.chords[bar].split("/")[-1])) - lowest) % 12
            return accented(lowest + above + 12 * int(step), isOnBeat)
        self.pattern(player, pattern, note, volume, **values)

    def drum(self, player, pattern, volume=1, **values):
        self.pattern(player, pattern, lambda step, *_: accented(number(DRUMS[player]), step == "X"), volume, **values)

    def level(self, volume):
        """All that is played so far, so that no part is lost beside its neighbours."""
        for t in self.tones:
            t["volume"] = round(t["volume"] * volume, 3)


def accented(value, isLoud):
    return named(value) if isLoud else named(value).lower()


# ---- Pieces

def once(steps):
    """Where a part of eight bars begins."""
    return " ".join(["X" + (steps - 1) * "-"] + 7 * [steps * "-"])


def peace(reeds, water, sky, lamp, path, mist):
    """The fens, as long as nobody comes."""
    for passage in (reeds, water, sky, path):
        passage.hold("strings", "A3")
        passage.bass("plucked")
        passage.broken("glass", "--2---4- ----3---", "D5", 0.4)
        passage.drum("triangle", "X------- --------")
    for passage in (water, sky, path):
        passage.drum("shaker", "--x---x- --x--xx-", 0.7)
    reeds.broken("harp", "0-1-2-4- 0-1-2-4- 0-1-2-3- 2---1---")
    reeds.melody("flute")
    reeds.sing("glass", ECHOES[0])
    water.sing("glass", ECHOES[1])
    water.broken("harp", "0-2-3-2-")
    water.melody("oboe", 0, 0.9)
    water.answer("cello")
    sky.broken("harp", "0-1-2-3- 4-3-2-1-")
    sky.melody("flute", 0, 0.9)
    sky.answer("violins", 0, 0.4)
    sky.hold("choir", "A3", 0.6)
    lamp.hold("strings", "D3", 1.3)
    lamp.melody("glass", 1, 1.5)
    lamp.melody("guitar", 0, 2.6)
    lamp.answer("harp", 0, 1.3)
    lamp.bass("plucked")
    path.broken("guitar", "0-2-1-2- 0-2-3-2-")
    path.melody("cello", -1, 1.2)
    path.answer("flute")
    mist.hold("strings", "D3", 1.3)
    mist.hold("choir", "D4", 0.7)
    mist.melody("flute", 0, 1.1)
    mist.answer("oboe", 0, 0.6)
    mist.broken("glass", "----4--- --------", "D4", 0.8)
    mist.drum("taiko", "x------- --------", 0.5)


def battle(reeds, water, sky, lamp, path, mist):
    """The same, when somebody has come."""
    for passage in (reeds, water, sky, lamp, path):
        passage.bass("plucked", "0-0-0-00 0-0-0-01")
        passage.bass("bows", "0--0--0- 0--0--00", "A2", 0.6)
    for passage in (reeds, water, sky, mist):
        passage.broken("bows", "0-01210-0121-210 0-01210-01234321", "D3", 0.75)
    for passage in (reeds, water):
        passage.drum("taiko", 3 * "X-----x-X---x--- " + "X-----x-X-x-xxXx")
    for passage in (water, lamp):
        passage.drum("shaker", "x-x-X-x-x-x-X-xx")
    for passage in (sky, lamp):
        passage.drum("crash", once(16))
    reeds.sing("dulcimer", ECHOES[0], 0, 1.5)
    water.sing("dulcimer", ECHOES[1], 0, 1.5)
    reeds.melody("horns", 0, 1.3)
    reeds.melody("cello", 0, 0.8)
    reeds.hold("strings", "A3", 1.2)
    reeds.drum("snare", 3 * "------------x--- " + "--------x-x-xxXX", 0.6)
    water.drum("snare", 3 * "----X-------X--- " + "----X--x--X-X-xx")
    water.melody("violins")
    water.melody("violins", 1, 0.5)
    water.answer("horns")
    sky.drum("taiko", 3 * "X--x--X-X---X--- " + "X--x--X-X-X-X-XX")
    sky.drum("snare", 3 * "----X-------X--x " + "----X--X--X-XXXX")
    sky.drum("tambourine", "----X-------X-x-")
    sky.melody("violins")
    sky.melody("flute", 0, 0.7)
    sky.answer("horns")
    sky.hold("brass", "A3", 0.3, "X--x--X- X--x--X-")
    lamp.drum("taiko", "X-------X-x----- X-------X-x---xx")
    lamp.drum("snare", 3 * "--------X------- " + "--------X---x-XX")
    lamp.melody("brass", 0, 1.3)
    lamp.melody("violins", 1, 0.8)
    lamp.hold("choir", "A3")
    lamp.broken("dulcimer", "0121343101213431", "D4", 0.5)
    path.drum("tambourine", "x---X-x-x---X-x-")
    path.drum("taiko", "X-------x------- X-------x---x-x-")
    path.broken("plucked", "0-1-2-1-0-1-2-1- 0-2-3-2-1-2-3-2-", "D3", 0.5)
    path.melody("dulcimer", 0, 2)
    path.melody("flute", 0, 1.4)
    path.answer("violins", 0, 0.5, grow=2)
    mist.drum("taiko", "X--x--X-x--X--x- X--x--X-x-X-X-xx")
    mist.drum("snare", 6 * "---------------- " + "x-x-x-x-x-x-x-x- xxxxxxxxxxxxxxxx", 0.5, grow=4)
    mist.melody("horns", 0, 1.5)
    mist.answer("brass")
    mist.bass("cello", "0", "D2")
    mist.hold("strings", "D4", 1.2)
    mist.drum("timpani", "X---------------")


def descent(well, landings, lamp, depth):
    """The tower, as long as nobody comes."""
    for passage in (well, landings, lamp):
        passage.hold("strings", "D3", 1.1)
        passage.bass("cello", "0", "D2", 0.6)
    for passage in (well, landings, lamp, depth):
        passage.drum("triangle", "X------- ----x---", 0.8)
    for passage in (landings, lamp):
        passage.drum("shaker", "x-x-x-x- x-x-x-xx", 0.5)
    well.broken("piano", "0-1-2-1- 0-2-1-2-", "D4", 0.8)
    well.melody("oboe", 0, 0.9)
    well.answer("glass", 1, 1.2)
    landings.broken("piano", "0-1-2-3- 2-1-2-1-", "D4", 0.8)
    landings.melody("cello", -1, 1.3)
    landings.answer("flute", 1, 0.5)
    lamp.broken("harp", "0---2--- 1---2---", "D4")
    lamp.melody("piano", 1, 2.6)
    lamp.answer("violins")
    depth.hold("choir", "D3", 1.3)
    depth.hold("strings", "D4", 1.1)
    depth.melody("glass", 1, 2)
    depth.answer("cello", -1, 1.1)
    depth.drum("timpani", "x------- --------", 0.6)


def chase(well, landings, lamp, depth):
    """The same, when somebody has come."""
    for passage in (well, landings, lamp, depth):
        passage.bass("plucked", "0--0--0- 0--0--01")
        passage.bass("piano", "0--0--0- 0--0--00", "D2", 1.2)
        passage.drum("taiko", 3 * "X--x--X- " + "X--x--Xx")
        passage.drum("hat", "x-xxx-xxx-xxx-X-", 0.7)
    for passage in (well, landings, depth):
        passage.broken("bows", "0120120121021021", "D4", 0.7)
    well.melody("violins")
    well.melody("horns", 0, 0.8)
    well.answer("brass", 0, 0.7)
    well.drum("crash", once(16))
    landings.melody("horns", 0, 1.2)
    landings.melody("violins", 1, 0.5)
    landings.answer("choir", 0, 1.5)
    landings.drum("snare", 3 * "----X-------X--- " + "----X--x--X-XxXx", 0.8)
    lamp.melody("brass", 0, 1.2)
    lamp.melody("dulcimer", 1, 1.4)
    lamp.hold("choir", "A3")
    lamp.drum("crash", once(16))
    lamp.drum("snare", 3 * "----X--x----X--- " + "----X--x--X-XXXX", 0.8)
    depth.melody("brass")
    depth.melody("violins", 1, 0.7)
    depth.answer("horns", 0, 1)
    depth.drum("timpani", "X------- --------")
    depth.drum("snare", 4 * "---------------- " + 4 * "x-x-x-x-x-x-x-x- ", 0.4, grow=3)


def murk(shadow, depth, ebb):
    """The cellar, as long as nothing wakes."""
    for passage in (shadow, ebb):
        passage.hold("choir", "D3", 0.8)
        passage.bass("cello", "0", "D2", 0.7)
        passage.broken("glass", "--2----1 ----0---", "D5", 0.6)
        passage.drum("triangle", "---x---- --------", 0.8)
    shadow.hold("strings", "A3", 0.6)
    shadow.melody("guitar", 0, 2.6)
    shadow.melody("oboe", 0, 0.4)
    depth.hold("strings", "D3", 1.8)
    depth.melody("piano", 0, 3)
    depth.answer("cello", -1, 1.4)
    depth.broken("harp", "0------- --------", "D3")
    ebb.melody("cello", -1, 0.8)
    ebb.answer("oboe", 0, 0.5)
    ebb.broken("guitar", "0-1-2-1-", "D3", 0.8)


def flood(shadow, depth, ebb):
    """The same, when it has woken."""
    for passage in (shadow, depth, ebb):
        passage.bass("plucked", "0-0-0-0- 0-0-0-01")
        passage.bass("bows", "00-00-0- 00-00-00", "A2", 0.8)
        passage.drum("timpani", "X-----x- X---x---", 0.9)
        passage.drum("taiko", 3 * "X-xX-xX- " + "X-xXxxXX", 0.8)
    shadow.melody("horns", 0, 1.2)
    shadow.melody("cello", 0, 0.8)
    shadow.hold("choir", "D4", 0.8)
    shadow.drum("crash", once(16))
    shadow.drum("shaker", "x-x-X-x-x-x-X-xx")
    depth.melody("brass", 0, 1.1)
    depth.answer("horns", -1, 1)
    depth.hold("strings", "D4", 1.2, grow=2)
    depth.broken("dulcimer", "0121012101210121", "D4", 0.5)
    ebb.melody("violins", 0, 1.1)
    ebb.melody("choir", 0, 2)
    ebb.answer("horns")
    ebb.broken("bows", "0-01210-0121-210", "D4", 0.7)
    ebb.drum("snare", 7 * "--------X------- " + "x-x-x-xxX-X-XXXX", 0.7)


def boss(claws, guard, wrath, grief, light, stairs):
    for passage in (claws, guard, wrath, light, stairs):
        passage.bass("plucked", "0-00-00-00-0 0-00-00-01-1")
        passage.drum("taiko", 3 * "X-----X--x-- " + "X-----X--xxX")
        passage.drum("hat", "XxxXxxXxxXxx", 1.2)
        passage.drum("toms", "X-----X----- X-----X--X-x X-----X----- X-xX-xX-xXXX")
        passage.hold("tremolo", "D4", 0.8, grow=1.4)
    for passage in (claws, wrath, light):
        passage.drum("crash", once(12))
    for passage in (wrath, light):
        passage.drum("ride", "X--X--X--X--", 1.3)
        passage.drum("tambourine", "---X-----X--", 1.5)
    for passage in (guard, wrath, stairs):
        passage.broken("bows", "0-21-20-21-2 0-21-23-42-1", "D3", 0.75)
        passage.drum("snare", 3 * "---X-----X-- " + "---X--x-xXXX")
    claws.melody("bows", 0, 2.8)
    claws.melody("bows", 1, 2)
    claws.bass("brass", "0-----0-----", "D2", 0.8)
    claws.answer("horns", 0, 1.1)
    claws.drum("timpani", "X----------- ------------")
    guard.melody("horns", 0, 1.9)
    guard.melody("brass", -1, 1)
    guard.answer("violins", 0, 0.2)
    wrath.melody("violins", 0, 1.6)
    wrath.melody("brass", 0, 1.2)
    wrath.answer("choir", 0, 1.5)
    grief.melody("choir", 0, 4)
    grief.melody("violins", 0, 0.8)
    grief.answer("horns")
    grief.hold("strings", "D3", 0.7, grow=2)
    grief.bass("cello", "0", "D2")
    grief.drum("timpani", "X-----------")
    grief.drum("taiko", "X-----x----- X-----x--x-x")
    grief.drum("hat", "x--x--x--x--", 0.7)
    grief.level(1.4)
    light.melody("violins", 1, 1.3)
    light.melody("horns", 0, 1.7)
    light.answer("brass", 0, 0.5)
    light.hold("choir", "A3")
    light.broken("dulcimer", "012343012343", "D4", 0.7)
    light.drum("snare", 3 * "------X----- " + "------X--xXX")
    stairs.melody("brass", 0, 1.5)
    stairs.melody("violins", 0, 1.2)
    stairs.answer("horns")
    stairs.drum("snare", 4 * "------------ " + 4 * "xxxxxxxxxxxx ", 0.25, grow=4)


def machine(wheels, gears, toll, crank):
    """Who guards the tower is made of iron."""
    for passage in (wheels, gears, toll, crank):
        passage.bass("plucked", "0---0---0---0- 0---0---0---01")
        passage.bass("piano", "0-------0----- 0-------0---0-", "D2", 1.3)
        passage.drum("taiko", 3 * "X-------X---x- " + "X---X---X-x-xx")
        passage.drum("triangle", "----X-------X-", 0.9)
    for passage in (wheels, gears, crank):
        passage.broken("bows", "01210121012101 01230123012321", "D3", 0.75)
        passage.drum("hat", "x-xxx-xxx-xxXx", 1.1)
        passage.drum("toms", 3 * "----x-------x- " + "----x---x-xXXX")
    for passage in (wheels, crank):
        passage.drum("crash", once(14))
        passage.hold("tremolo", "D4", 0.7, grow=1.4)
    wheels.melody("brass", 0, 1.7)
    wheels.melody("dulcimer", 0, 2)
    wheels.answer("horns", 0, 0.7)
    gears.melody("horns", 0, 1.3)
    gears.melody("brass", 0, 0.5)
    gears.answer("dulcimer", 0, 1)
    gears.hold("choir", "A3")
    gears.drum("snare", 3 * "----X-------X- " + "----X---X-XxXX", 0.8)
    toll.melody("choir", 0, 3.5)
    toll.melody("glass", 1, 1.6)
    toll.melody("violins", 0, 0.7)
    toll.answer("horns", -1, 0.8)
    toll.hold("strings", "D3", 1, grow=1.6)
    toll.drum("timpani", "X-------------")
    crank.melody("violins", 0, 1.6)
    crank.melody("brass", -1, 1.2)
    crank.answer("horns", 0, 0.8)
    crank.drum("snare", 4 * "----X-------X- " + 4 * "x-x-x-x-x-x-x- ", 0.6, grow=2)
    gears.level(1.25)
    toll.level(1.2)
    crank.level(0.8)


def drowned(boat, shore, deep, lamp):
    """The captain's men sang this on the lake, and dance to it below."""
    for passage in (boat, shore, deep, lamp):
        passage.bass("plucked", "0--1-0 0--1-1")
        passage.drum("taiko", 3 * "X--x-- " + "X-xX-x")
        passage.drum("tambourine", "--x--X", 1.3)
        passage.hold("accordion", "A3", 0.35, "--x-XX")
    for passage in (boat, lamp):
        passage.drum("crash", once(6))
    for passage in (shore, deep, lamp):
        passage.broken("bows", "012101210121", "D3", 0.7)
        passage.drum("snare", 3 * "---X-x " + "---XXX", 0.7)
    boat.melody("accordion", 0, 1.4)
    boat.melody("horns", 0, 0.8)
    boat.drum("toms", "X--X-- X--XXX")
    shore.melody("brass", 0, 1.1)
    shore.melody("accordion", 0, 0.9)
    shore.answer("choir", 0, 1.6)
    deep.melody("violins", 0, 1.1)
    deep.melody("flute", 0, 0.6)
    deep.answer("horns", 0, 0.8)
    deep.drum("timpani", "X-----")
    lamp.melody("horns", 0, 1.2)
    lamp.melody("choir", 0, 2)
    lamp.answer("brass", 0, 0.5)


def lobby(lamp, home, night, again):
    for passage in (lamp, home, night, again):
        passage.hold("strings", "A3", 0.8)
        passage.bass("plucked", volume=0.8)
        passage.drum("triangle", "X--- ----", 0.8)
    lamp.broken("guitar", "01234321", "D3")
    lamp.melody("flute", 1, 1.1)
    lamp.answer("glass", 0, 0.8)
    home.broken("guitar", "02132312", "C3")
    home.broken("harp", "0---2---", "C5", 0.5)
    home.melody("oboe")
    home.answer("cello")
    night.broken("piano", "0-2-1-2-", "D3", 0.8)
    night.melody("cello", -1, 1.2)
    night.answer("flute", 0, 0.7)
    again.broken("harp", "01234543", "D3")
    again.melody("violins", 1, 0.9)
    again.melody("glass", 1, 0.7)
    again.answer("flute")
    again.hold("choir", "D3", 0.6)


def story(boat, shore, deep, lamp, home):
    for passage in (boat, shore, deep, lamp, home):
        passage.broken("harp", "012321", "D3", 0.9)
        passage.bass("plucked", "0--1--", volume=0.7)
    boat.melody("accordion", 0, 1.2)
    shore.melody("accordion", 0, 1.1)
    shore.answer("cello")
    deep.melody("violins", 0, 0.8)
    deep.answer("accordion", 0, 0.3)
    lamp.melody("cello")
    lamp.answer("accordion")
    lamp.answer("glass", 1, 0.5)
    home.melody("flute")
    home.melody("accordion", 0, 0.4)
    home.answer("cello")
    for passage in (boat, shore, deep, lamp, home):
        passage.hold("strings", "A3", 0.8)
        passage.drum("triangle", "X----- ------", 0.6)


def won(triumph):
    triumph.melody("brass")
    triumph.melody("violins", 1, 0.7)
    triumph.answer("horns", 0, 0.6)
    triumph.hold("strings", "A3")
    triumph.bass("plucked", "0-1- 0-1- 0-1- 0--- ----")
    triumph.drum("timpani", "X------- X------- X---X-xx X------- --------")
    triumph.drum("crash", "X------- -------- -------- X------- --------")
    triumph.drum("snare", 3 * "--x-X-xx " + "X------- --------", 0.5)
    triumph.broken("harp", 3 * "-------- " + "01234567 --------", "F3")


def rest(morning, evening):
    for passage in (morning, evening):
        passage.hold("strings", "A3")
        passage.bass("plucked", volume=0.8)
        passage.drum("triangle", "X------- ----x---")
        passage.broken("glass", "--2---4- ----3---", "C5", 0.4)
    morning.melody("flute")
    morning.answer("cello")
    morning.broken("harp", "0-1-2-4- 0-1-2-3-", "F3")
    evening.melody("oboe")
    evening.answer("violins", 0, 0.5)
    evening.broken("guitar", "0-2-1-2- 0-2-3-2-", "F3")


def lost(embers):
    embers.melody("cello")
    embers.answer("strings", 0, 2)
    embers.broken("piano", "0---2--- ----1---", "D4", 0.7)
    embers.bass("plucked", "0--- ----", volume=0.7)


def end(last):
    """Its last chord rings out."""
    last.melody("violins", release=1800)
    last.melody("horns", 0, 0.7, release=1500)
    last.answer("cello", release=1800)
    last.hold("strings", "A3", 1, "X X X X X - - -", release=2500)
    last.bass("plucked", "0 0 0 0 0 - - -")
    last.broken("harp", 4 * "0-1-2-4- " + "01234567 " + 3 * "-------- ", "D3")
    last.drum("timpani", 4 * "- " + "X " + 3 * "- ")


SONGS = {"fens": FENS, "tower": TOWER, "cellar": CELLAR}  # each in peace and in a fight
STAYS = 300  # so long one hears what was played before
HASTE, TREAD, DREAD = 1632, 1888, 2304  # milliseconds of a bar: one flees through the fens, climbs the tower, and wades below it
PIECES = {
    "calm": (peace, FENS, HASTE), "fight": (battle, FENS, HASTE), "boss": (boss, GUARDIANS, 1500), "won": (won, [(TRIUMPH,)], HASTE),
    "rest": (rest, [(MORNING, EVENING), (HOME, SKY)], HASTE), "lost": (lost, [(EMBERS,), (raised(NIGHT, -12),)], HASTE),
    "descent": (descent, TOWER, TREAD), "chase": (chase, TOWER, TREAD), "murk": (murk, CELLAR, DREAD), "flood": (flood, CELLAR, DREAD),
    "machine": (machine, MACHINES, 1610), "captain": (drowned, DROWNED, 1104),
    "end": (end, [(END,)], HASTE), "lobby": (lobby, [(LAMP, HOME, NIGHT, LAMP), (REEDS, SKY, WATER, LAMP)], 2400), "story": (story, FERRY, 1800),
}


def written(name, start):
    """How long a piece is, its tones, and where its verses begin."""
    arrange, verses, bar = PIECES[name]
    tones, begins, length = [], [], 0
    for i, verse in enumerate(verses):
        passages = []
        begins.append(start + length)
        for part in verse:
            passages.append(Passage(part, start + length, bar, OTHERS if i % 2 else {}))
            length += bar * len(part.chords.split())
        arrange(*passages)
        tones += [t for passage in passages for t in passage.tones]
    return length, tones, begins


def music():
    sheet = Sheet("bgm", 2000)

    def wave(name, pieces, room, echo, again=0):
        """Tells where each piece is."""
        rounds, tones, blocks, start = [], [], {}, 0
        for piece in pieces:
            length, own, begins = written(piece, start)
            rounds.append({"ms": length, "loudness": LOUDNESS[piece], **({"again": again} if again else {})})
            tones += own
            place = start + again * len(blocks)
            song = [name for name, parts in SONGS.items() if parts is PIECES[piece][1]]
            blocks[piece] = {"name": piece, "from": place, "to": place + length, "bar": PIECES[piece][2], **({"song": song[0]} if song else {}),
                             **({"verses": [begin - start + place for begin in begins]} if len(begins) > 1 else {})}
            start += length
        sheet.waves[name] = {"room": room, "echo": echo, "rounds": rounds, "tones": tones}
        return blocks

    blocks = wave("lobby", ["lobby"], 0.25, 2200)
    sheet.add("bgm_lobby", ["lobby"], ["BGM"], release=800, blocks=[{**blocks["lobby"], "loop": True}])
    blocks = wave("fight", ["calm", "fight", "boss", "machine", "captain", "won", "rest", "lost", "end", "descent", "chase", "murk", "flood"], 0.22, 2000, STAYS)
    blocks["won"]["to"] -= STAYS  # what follows is heard under the next, and mustn't be its beginning
    last = blocks.pop("end")

    def some(piece, first, end):
        """Only these of its parts."""
        begin, bar = blocks[piece]["from"], blocks[piece]["bar"]
        return {"name": piece, "from": begin + first * 8 * bar, "to": begin + end * 8 * bar}

    def place(cue, peace, fight):
        """All have the same guardians, and end alike."""
        moods = {"calm": blocks[peace], "fight": blocks[fight], **{name: blocks[name] for name in ("boss", "machine", "captain", "won", "rest", "lost")}}
        sheet.add(cue, ["fight"], ["BGM"], release=500, blocks=[{**block, "name": name, "loop": name != "won"} for name, block in moods.items()], tail=STAYS)

    place("bgm_fight", "calm", "fight")
    sheet.add("func_silence", categories=(), stops=["BGM"])
    sheet.add("bgm_tune", ["fight"], ["BGM"], release=500, tail=STAYS, farthest=0,  # for who wants to hear it from its beginning to its end
              blocks=[some("calm", 0, 3), some("fight", 3, 6), some("boss", 0, 5), last])
    wave("story", ["story"], 0.3, 2600)
    sheet.add("bgm_story", ["story"], ["BGM"], loop=True, release=1200)
    place("bgm_tower", "descent", "chase")  # numbers of those before are known elsewhere
    place("bgm_cellar", "murk", "flood")
    sheet.write()


music()
