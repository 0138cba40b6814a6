"""Sheets of cues, as content/Audio holds them."""

import json
import pathlib
import random

CONTENT = pathlib.Path(__file__).parent.parent.parent / "content"
FOLDER = CONTENT / "Audio"
DEFAULTS = {"pitch": 440, "shape": "Sine", "at": 0, "ms": 100, "attack": 5, "release": 20, "side": 0, "repeat": 1, "every": 0}

LOUDNESS = {  # in LUFS, for the loudest 0.4 seconds; what plays on and on, on average
    "disaster": -13, "great blow": -15, "heavy blow": -16, "blow": -18.5, "pain": -17, "kill": -18, "triumph": -17, "warning": -18, "heavy warning": -16.5, "death": -17, "great cry": -17, "cry": -19, "event": -20, "voice": -19, "heavy weapon": -17.5, "heavy body": -19.5, "weapon": -20, "quick weapon": -23, "body": -22, "action": -22, "menu": -24,
    "water": -24, "tread": -24, "step": -30, "air": -33,
}


def hertz(note, octaves=0):
    place = {"C": -9, "D": -7, "E": -5, "F": -4, "G": -2, "A": 0, "B": 2}[note[0]] + note.count("#")
    return 440 * 2 ** (place / 12 + int(note[-1]) - 4 + octaves)


def tone(pitch=440.0, **values):
    """Times are milliseconds. What is as usual is left out."""
    values = {"pitch": pitch, **values}
    return {key: round(value, 3 if abs(value) < 10 else 1) if isinstance(value, float) else value
            for key, value in values.items() if DEFAULTS.get(key) != value}


def varied(tones, number, halftones):
    """The same sound once more, as nothing sounds twice: its parts come sooner or later, softer or louder, brighter or duller."""
    luck = random.Random(f"{number} {len(tones)}")
    pitch = 2 ** (luck.uniform(-halftones, halftones) / 12)
    result = []
    for t in tones:
        spread = {"pitch": pitch, "pitchEnd": pitch, "volume": luck.uniform(0.5, 1.6), "cut": pitch * luck.uniform(0.7, 1.4),
                  "fade": luck.uniform(0.65, 1.45), "at": luck.uniform(0.8, 1.25), "every": luck.uniform(0.8, 1.25), "bend": luck.uniform(0.6, 1.6)}
        spread["cutEnd"] = spread["cut"]
        result.append({key: type(value)(round(value * spread[key], 3)) if key in spread else value for key, value in {"pitch": 440.0, **t}.items()})
    return result


class Sheet:
    def __init__(self, name, firstNumber):
        self.name, self.firstNumber = name, firstNumber
        self.cues, self.waves = [], {}

    def wave(self, name, tones, kind, count=1, halftones=0.7, **settings):
        """The tones may be several lists, which take turns."""
        takes = tones if isinstance(tones[0], list) else [tones]
        count = max(count, len(takes))
        names = [f"{name}_{i + 1}" if count > 1 else name for i in range(count)]
        for i, one in enumerate(names):
            take = takes[i % len(takes)]
            self.waves[one] = {"loudness": LOUDNESS[kind], **settings, "tones": varied(take, i, halftones) if i else take}
        return names

    def cue(self, name, tones=None, kind=None, count=1, halftones=0.7, room=0.0, echo=0, labels=None, categories=("SFX",), **settings):
        """With a count, no two plays in a row sound alike. Labels tell of the ground, the struck or the hero: what it sounds like there."""
        walls = {key: value for key, value in (("room", room), ("echo", echo)) if value}
        short = name.split("_", 1)[1]
        waves = self.wave(short, tones, kind, count, halftones, **walls) if tones else []
        for (selector, label), own in (labels or {}).items():
            for wave in self.wave(f"{short}_{label}", own, kind, count, halftones, **walls):
                settings.setdefault("variants", []).append({"selector": selector, "label": label, "wave": wave})
        self.add(name, waves, categories, **settings)

    def air(self, name, ms, tones, kind="air", room=0.0, **settings):
        """Goes on for as long as somebody wants it."""
        wave = name.split("_", 1)[1]
        self.waves[wave] = {**({"room": room, "echo": 1600} if room else {}), "rounds": [{"ms": ms, "loudness": LOUDNESS[kind]}], "tones": tones}
        self.add(name, [wave], loop=True, **{"release": 800, **settings})

    def add(self, name, waves=(), categories=("SFX",), **settings):
        number = len(self.cues) + 1
        cue = {"id": number, "num": self.firstNumber + number, "name": name, **({"waves": list(waves)} if waves else {}), **settings}
        self.cues.append({**cue, **({"categories": list(categories)} if categories else {})})

    def write(self):
        def lines(entries, indent):
            return (",\n" + " " * indent).join(entries)

        waves = []
        for name, wave in self.waves.items():
            settings = "".join(f'"{key}": {json.dumps(value)}, ' for key, value in wave.items() if key != "tones")
            waves.append(f'"{name}": {{{settings}"tones": [\n      {lines(map(json.dumps, wave["tones"]), 6)}\n    ]}}')
        cues = lines(map(json.dumps, self.cues), 4)
        text = f'{{\n  "cues": [\n    {cues}\n  ],\n  "tones": {{\n    {lines(waves, 4)}\n  }}\n}}\n'
        (FOLDER / f"{self.name}.cues.json").write_text(text)
