#!/usr/bin/python3
"""Writes content/Audio/*.cues.json: every sound and all music of the sample game.

A sound is a list of tones: a shape that slides from one pitch to another, and swells and fades. The packer turns
them into waves. All music plays one motif of four bars, in D minor: calm, in battle, for the boss, and as a song in
the lobby. The parts of the battle are equally long and share their chords, so that one can follow the other.
"""

import json
import pathlib
import re

FOLDER = pathlib.Path(__file__).parent.parent.parent / "content/Audio"
DEFAULTS = {"pitch": 440, "shape": "Sine", "at": 0, "ms": 100, "attack": 5, "release": 20, "side": 0, "repeat": 1, "every": 0}

MOTIF = [("A4", 3), ("G4", 1), ("F4", 2), ("D4", 2), ("E4", 3), ("F4", 1), ("E4", 2), ("C#4", 2)]
CHORDS = [("D3", "F3", "A3"), ("A#2", "D3", "F3"), ("C3", "E3", "G3"), ("A2", "C#3", "E3")]  # one for each bar
ROOTS = ["D2", "A#1", "C2", "A1"]


STORIES = {  # what is said, by its number
    "Fens": {1: "The lamps of the tower went out, floor after floor, and nobody heard it.", 2: "Mosslings don't mind the dark. You do.",
             3: "Clear a room, and its lamp will burn again."},
    "Ferry": {1: "My lamp is almost dry. Can you spare some oil?", 3: "Then I will wait for you, where the stairs end.",
              4: "Keep it, then. It is dark where you go."},
    "Waiting": {1: "You came. Warm yourself at my lamp.", 2: "You are hurt. Get your breath back; the stairs can wait."},
    "Watchman": {1: "These two I keep alight. Further down, nobody does.", 2: "Mind the lens below. It still looks for whoever is late."},
    "Crossing": {1: "You are the first in a hundred nights.", 2: "Every lamp down there was somebody's window.",
                 3: "Hold on. The water remembers."},
    "Confession": {1: "It was me. I put them out, floor after floor.", 2: "Light wakes what sleeps in the water. You have seen the storm.",
                   3: "It is calm now. Let them burn."},
    "Homeward": {1: "Look up. There is a lamp behind every window again.",
                 2: "He is going back down, to keep the lowest one himself. Somebody has to watch the water.",
                 3: "And you? There is always a seat in my boat."},
}


def hertz(note, octaves=0):
    place = {"C": -9, "D": -7, "E": -5, "F": -4, "G": -2, "A": 0, "B": 2}[note[0]] + note.count("#")
    return 440 * 2 ** (place / 12 + int(note[-1]) - 4 + octaves)


def tone(pitch=440.0, **values):
    """Times are milliseconds. What is as usual is left out."""
    values = {"pitch": round(pitch, 1), **values}
    return {key: value for key, value in values.items() if DEFAULTS.get(key) != value}


def noise(ms, volume, **values):
    return tone(shape="Noise", ms=ms, volume=volume, **values)


def higher(tones, halftones):
    """The same sound, higher or lower."""
    factor = 2 ** (halftones / 12)
    return [{key: round(value * factor, 1) if key in ("pitch", "pitchEnd", "cut") else value for key, value in t.items()}
            for t in tones]


class Sheet:
    def __init__(self, name, firstNumber):
        self.name, self.firstNumber = name, firstNumber
        self.cues, self.waves = [], {}

    def cue(self, name, tones=None, categories=("SFX",), variants=(0,), length=0, grounds=None, bodies=None, **settings):
        """With several variants, in halftones, no two plays in a row sound alike. Grounds, and what bodies are made of,
        have tones of their own."""
        waves = []
        for i, halftones in enumerate(variants if tones else ()):
            waves.append(name.split("_", 1)[1] + (f"_{i + 1}" if len(variants) > 1 else ""))
            self.waves[waves[-1]] = {**({"ms": length} if length else {}), "tones": higher(tones, halftones)}
        for selector, labels in (("ground", grounds), ("body", bodies)):
            for label, own in (labels or {}).items():
                wave = f"{name.split('_', 1)[1]}_{label}"
                settings.setdefault("variants", []).append({"selector": selector, "label": label, "wave": wave})
                self.waves[wave] = {"tones": own}
        number = len(self.cues) + 1
        cue = {"id": number, "num": self.firstNumber + number, "name": name, **({"waves": waves} if waves else {}), **settings}
        self.cues.append({**cue, **({"categories": list(categories)} if categories else {})})

    def write(self):
        def lines(entries, indent):
            return (",\n" + " " * indent).join(entries)

        waves = []
        for name, wave in self.waves.items():
            length = f'"ms": {wave["ms"]}, ' if "ms" in wave else ""
            waves.append(f'"{name}": {{{length}"tones": [\n      {lines(map(json.dumps, wave["tones"]), 6)}\n    ]}}')
        cues = lines(map(json.dumps, self.cues), 4)
        text = f'{{\n  "cues": [\n    {cues}\n  ],\n  "tones": {{\n    {lines(waves, 4)}\n  }}\n}}\n'
        (FOLDER / f"{self.name}.cues.json").write_text(text)


SMALL, WIDE = (0, 0.7, -0.6), (0, 2, -2, 1)


def interface():
    sheet = Sheet("ui", 1000)

    def bell(*notes, volume=0.22, every=90, ms=320):
        return [t for i, note in enumerate(notes) for t in (
            tone(hertz(note), at=i * every, ms=ms, attack=3, release=ms - 20, volume=volume),
            tone(hertz(note, 1), at=i * every, ms=ms // 2, attack=2, release=ms // 2 - 10, volume=volume / 4))]

    sheet.cue("sfx_ui_03", [tone(1320, ms=50, release=45, volume=0.2)], variants=(0, 1, -1))  # to another choice
    sheet.cue("sfx_ui_07", bell("D5", "A5"))                                                # a window opens
    sheet.cue("sfx_ui_09", bell("A5", "D6", ms=220, every=60), variants=(0, 0.5))             # chosen
    sheet.cue("ZarnDialogue_SELKA_vo_sfx", [
        tone(300, shape="Triangle", pitchEnd=340, ms=50, release=30, volume=0.2, repeat=3, every=70)], variants=WIDE)
    for name in ("sfx_ui_back", "sfx_ui_36"):  # the second closes the map
        sheet.cue(name, bell("A5", "D5", ms=200, every=60, volume=0.16))
    # Each window opens with notes of its own, all from the motif.
    sheet.cue("sfx_window_lobby", bell("D5", "F5", "A5"))
    sheet.cue("sfx_window_settings", bell("F5", "G5"))
    sheet.cue("sfx_window_fight", bell("A4", "D5", every=130))
    sheet.cue("sfx_window_won", bell("D5", "F5", "A5", "D6", every=120, ms=600))
    sheet.cue("sfx_window_lost", bell("A4", "G4", "F4", "D4", every=200, ms=700))
    sheet.cue("sfx_ui_door_extra", [noise(700, 0.14, attack=260, release=420, cut=900), *bell("D4", "A4", "D5", every=140, ms=600)])
    sheet.cue("sfx_ui_slider", [tone(880, ms=60, release=50, volume=0.2)])  # tells how loud it is now
    sheet.cue("sfx_window_pause", bell("A4", "F4", ms=260, volume=0.16))
    sheet.write()


def speech(text, pitch):
    """Nobody's language: a hum for each syllable, which falls towards the end of the sentence."""
    tones, start = [], 0
    words = text.split()
    for i, word in enumerate(words):
        syllables = max(1, len(re.findall("[aeiouy]+", word.lower().rstrip("e.,?!"))))
        for k in range(syllables):
            now = pitch * (1.12 - 0.25 * i / len(words)) * (1, 1.06, 0.95)[(i + k) % 3]
            length = 150 if k + 1 < syllables else 190
            for share, volume in ((1, 0.2), (2.5, 0.05)):
                tones.append(tone(now * share, shape="Triangle", pitchEnd=round(now * share * 0.94, 1), at=start, ms=length, attack=18,
                                  release=60, volume=volume))
            start += length
        start += 260 if word[-1] in ".?!" else 150 if word[-1] == "," else 35
    return tones


def stories():
    """A voice bears the name of its text."""
    sheet = Sheet("story", 6000)
    narrator, ferrywoman, watchman, stranger = 132, 205, 96, 112

    def say(name, text, pitch):  # for as long as one reads
        sheet.cue(name, speech(text, pitch), categories=("VOICE",), length=1300 + 50 * len(text))

    for name, pitch in (("Fens", narrator), ("Ferry", ferrywoman), ("Waiting", ferrywoman), ("Watchman", watchman), ("Homeward", ferrywoman)):
        for number, text in STORIES[name].items():
            say(f"ZarnDialogue_{name}_N_{number:04}_0001", text, pitch)
    for number, text in STORIES["Crossing"].items():
        say(f"vo_crossing_{number}", text, ferrywoman)
    for number, text in STORIES["Confession"].items():
        say(f"vo_confession_{number}", text, stranger)
    sheet.cue("se_story_crossing", [  # named after the story that it goes with
        noise(2400, 0.05, at=at, attack=900, release=1300, cut=cut, side=side)
        for at, cut, side in ((0, 420, -0.5), (1900, 360, 0.4), (3900, 480, -0.2), (5800, 380, 0.5), (7800, 440, -0.4), (9800, 400, 0.2))])
    for name, pitches in (("105", (300, 380)), ("108", (380, 300)), ("141", (240, 300)), ("142", (300, 240))):  # the camera, in and out
        sheet.cue(f"sfx_ui_{name}", [tone(pitches[0], pitchEnd=pitches[1], ms=380, attack=160, release=200, volume=0.08)])
    say("vo_sample", "Like this.", narrator)  # to hear how loud voices are
    sheet.write()


def melody(beat, octaves=0, start=0, echo=0.0, motif=MOTIF, **values):
    tones = []
    for note, beats in motif:
        length = beats * beat
        values_now = {"attack": 10, "release": length * 2 // 3, **values}
        tones.append(tone(hertz(note, octaves), at=start, ms=length - 10, **values_now))
        if echo:
            quieter = {**values_now, "volume": round(values_now["volume"] * echo, 3), "side": 0.5}
            tones.append(tone(hertz(note, octaves), at=start + beat * 3 // 4, ms=length - beat * 3 // 4 - 10 or beat // 4, **quieter))
        start += length
    return tones


def harmony(bar, start=0, octaves=0, **values):
    return [tone(hertz(note, octaves), at=start + i * bar, ms=bar - 5, attack=bar // 4, release=bar // 3, side=side, **values)
            for i, chord in enumerate(CHORDS) for note, side in zip(chord, (-0.4, 0, 0.4))]


def music():
    sheet = Sheet("bgm", 2000)
    beat = 600
    bar = beat * 4
    answer = [("A4", 3), ("A#4", 1), ("A4", 2), ("F4", 2), ("G4", 2), ("E4", 2), ("D4", 4)]
    sheet.cue("bgm_lobby", [
        *harmony(bar, volume=0.05, shape="Triangle"),
        *harmony(bar, start=4 * bar, volume=0.05, shape="Triangle"),
        *melody(beat, volume=0.13, echo=0.35),
        *melody(beat, volume=0.13, echo=0.35, start=4 * bar, motif=answer),
    ], categories=("BGM",), length=8 * bar, loop=True, release=800)

    beat = 400
    bar, half = beat * 4, beat // 2
    part = 4 * bar
    drum = {"attack": 1, "shape": "Sine"}
    calm = [
        *harmony(bar, volume=0.05, shape="Triangle"),
        *[tone(hertz(root), at=i * bar, ms=bar - 5, attack=200, release=600, volume=0.16) for i, root in enumerate(ROOTS)],
        *melody(beat, volume=0.11, echo=0.4),
        noise(part, 0.012, attack=part // 2, release=part // 2, cut=700),
    ]
    battle = [
        *harmony(bar, start=part, volume=0.035, shape="Saw", cut=1200),
        *[tone(hertz(root), at=part + i * bar, ms=half - 20, release=90, shape="Saw", volume=0.2, cut=500, repeat=8, every=half)
          for i, root in enumerate(ROOTS)],
        *melody(beat, octaves=1, start=part, shape="Square", volume=0.05, cut=2500, echo=0.4),
        tone(130, pitchEnd=42, at=part, ms=160, release=120, volume=0.42, repeat=16, every=beat, **drum),
        noise(110, 0.16, at=part + beat, attack=1, release=100, cut=5000, repeat=8, every=beat * 2),
        noise(30, 0.05, at=part + half, attack=1, release=28, repeat=16, every=beat, side=0.3),
    ]
    boss = [
        *harmony(bar, start=2 * part, octaves=-1, volume=0.06, shape="Saw", cut=900),
        *[tone(hertz(root), at=2 * part + i * bar, ms=half // 2 + 40, release=70, shape="Square", volume=0.13, cut=420, repeat=16,
               every=half // 2) for i, root in enumerate(ROOTS)],
        *melody(beat, octaves=-1, start=2 * part, shape="Saw", volume=0.13, cut=1500),
        *melody(beat, octaves=1, start=2 * part, shape="Square", volume=0.04, cut=3000),
        tone(150, pitchEnd=38, at=2 * part, ms=200, release=150, volume=0.45, repeat=16, every=beat, **drum),
        tone(95, pitchEnd=60, at=2 * part + half * 3, ms=120, release=100, volume=0.25, repeat=8, every=beat * 2, **drum),
        noise(140, 0.2, at=2 * part + beat, attack=1, release=130, cut=4000, repeat=8, every=beat * 2),
        noise(25, 0.06, at=2 * part, attack=1, release=23, repeat=32, every=half, side=-0.3),
    ]
    blocks = [{"name": name, "from": i * part, "to": (i + 1) * part, "loop": True}
              for i, name in enumerate(("calm", "fight", "boss"))]
    sheet.cue("bgm_fight", calm + battle + boss, categories=("BGM",), length=3 * part, release=500, blocks=blocks, bar=bar, phrase=part, volume=0.5)
    sheet.cue("func_silence", categories=(), stops=["BGM"])
    sheet.cue("bgm_tune", waves=["fight"], categories=("BGM",), release=500)  # the same song once, from its beginning to its end
    sheet.write()


def struck(weight):
    """What a blow sounds like on something else than flesh, and on heroes, which one must hear at once."""
    return {
        "wood": [noise(40, 0.3 * weight, attack=1, release=38, cut=1800),
                 tone(310 / weight, pitchEnd=250 / weight, ms=110, attack=1, release=100, shape="Triangle", volume=0.45 * weight)],
        "rock": [noise(70, 0.45 * weight, attack=1, release=66, cut=6000), tone(95 / weight, ms=90, attack=1, release=85, volume=0.4 * weight)],
        "metal": [noise(25, 0.3 * weight, attack=1, release=24, cut=7000),
                  *(tone(pitch / weight, ms=420, attack=1, release=410, volume=0.13 * weight) for pitch in (740, 1190, 1987))],
        "hero": [noise(60, 0.3 * weight, attack=1, release=56, cut=1400),
                 tone(82, pitchEnd=46, ms=200, attack=1, release=190, volume=0.5 * weight),
                 tone(1245 / weight, pitchEnd=1175 / weight, ms=160, attack=1, release=150, volume=0.1 * weight)],  # the lantern's glass
    }


def battle():
    sheet = Sheet("battle", 3000)
    near = {"nearest": 8, "farthest": 40}
    sheet.cue("sfx_hit_light", [
        noise(90, 0.4, attack=1, release=85, cut=3500),
        tone(190, pitchEnd=70, ms=120, attack=1, release=100, volume=0.45)], variants=SMALL, bodies=struck(0.9), **near)
    sheet.cue("sfx_hit_heavy", [
        noise(200, 0.45, attack=1, release=190, cut=2200),
        tone(130, pitchEnd=38, ms=260, attack=1, release=230, volume=0.5),
        tone(620, pitchEnd=200, ms=70, attack=1, release=60, shape="Square", volume=0.08)], variants=SMALL, bodies=struck(1.2), volume=0.7, **near)
    sheet.cue("sfx_wind_loop", [noise(4000, 0.22, attack=2000, release=2000, cut=500),
                                noise(4000, 0.06, attack=1000, release=3000, cut=1500, side=0.4)],
              loop=True, release=400, controls=[{"name": "Distance", "points": [[0, 1], [1, 0]]}], **near)
    # Half a second before a blow falls.
    sheet.cue("sfx_warn", [
        tone(hertz("A5"), ms=110, attack=5, release=80, shape="Triangle", volume=0.16, repeat=2, every=140),
        tone(hertz("D#6"), ms=110, attack=5, release=80, volume=0.1, repeat=2, every=140)], variants=(0, -1), **near)
    sheet.cue("sfx_warn_heavy", [
        tone(hertz("A3"), pitchEnd=hertz("D#4"), ms=420, attack=60, release=120, shape="Saw", volume=0.16, cut=900),
        tone(hertz("A5"), ms=90, release=70, shape="Triangle", volume=0.14, repeat=3, every=130)], variants=(0, -1), **near)
    # What stands in the tower.
    sheet.cue("sfx_gate", [noise(90, 0.16, attack=2, release=70, cut=2400, repeat=6, every=150),
                           tone(180, pitchEnd=240, ms=850, attack=100, release=200, shape="Saw", volume=0.08, cut=900),
                           tone(70, at=900, ms=260, attack=1, release=240, volume=0.35)], variants=SMALL)
    sheet.cue("sfx_lift", [noise(1800, 0.06, attack=300, release=900, cut=600),
                           tone(96, pitchEnd=88, ms=1800, attack=200, release=900, shape="Saw", volume=0.1, cut=420),
                           tone(620, ms=30, release=26, shape="Triangle", volume=0.05, repeat=8, every=210)])
    sheet.cue("sfx_item", [tone(hertz(note), at=i * 90, ms=300, attack=2, release=280, volume=0.14) for i, note in enumerate(("D5", "A5", "F6"))])
    sheet.cue("sfx_chest", [noise(260, 0.12, attack=40, release=200, cut=1100),
                            *(tone(hertz(note), at=180 + i * 110, ms=520, attack=3, release=500, volume=0.13)
                              for i, note in enumerate(("D5", "F5", "A5", "D6")))])
    sheet.cue("sfx_ice", [tone(2600, ms=70, attack=1, release=66, volume=0.06), tone(3900, at=12, ms=50, attack=1, release=46, volume=0.04)], variants=WIDE, **near)
    sheet.cue("sfx_hit_heavy2", [  # critical: scripts add the number to what the blow has
        noise(260, 0.5, attack=1, release=250, cut=3400),
        tone(110, pitchEnd=30, ms=340, attack=1, release=310, volume=0.55),
        tone(1400, pitchEnd=420, ms=120, attack=1, release=110, shape="Triangle", volume=0.16)], variants=SMALL, volume=0.7, **near)
    sheet.cue("sfx_tide", [noise(2600, 0.3, attack=1100, release=1300, cut=700), noise(1900, 0.1, at=700, attack=700, release=1100, cut=2600, side=0.3),
                           tone(58, pitchEnd=74, ms=1800, attack=700, release=1000, volume=0.3)])
    sheet.cue("sfx_downfall", [
        noise(1500, 0.5, attack=1, release=1450, cut=1200), noise(260, 0.4, attack=1, release=250, cut=4200),
        tone(96, pitchEnd=26, ms=1300, attack=1, release=1250, volume=0.6),
        *(tone(hertz(note), at=500 + i * 140, ms=1300, attack=120, release=1100, volume=0.08) for i, note in enumerate(("D4", "A4", "D5", "F5")))], volume=0.6)
    sheet.cue("sfx_hit_magic", [  # fire, ice, lightning and light, whatever they strike
        noise(140, 0.3, attack=1, release=135, cut=5200),
        tone(1480, pitchEnd=440, ms=170, attack=1, release=160, shape="Triangle", volume=0.2)], variants=SMALL, **near)
    sheet.cue("sfx_hit_kill", [  # with the blow itself
        tone(160, pitchEnd=34, ms=320, attack=1, release=300, volume=0.25),
        tone(hertz("D5"), at=30, ms=260, attack=2, release=250, volume=0.1)], variants=SMALL, **near)
    sheet.cue("sfx_heal", [tone(hertz(note), at=i * 70, ms=420, attack=30, release=380, volume=0.1) for i, note in enumerate(("F4", "A4", "D5"))])
    sheet.cue("sfx_wave", [tone(hertz(note), at=at, ms=500, attack=20, release=440, shape="Saw", cut=900, volume=0.14)
                           for note, at in (("D3", 0), ("A3", 180))])
    sheet.cue("sfx_boss", [noise(1400, 0.14, attack=500, release=880, cut=500),
                           *(tone(hertz(note), ms=1500, attack=60, release=1300, shape="Saw", cut=700, volume=0.16) for note in ("D2", "A2", "D#3"))])
    sheet.cue("sfx_oil", [noise(300, 0.08, attack=60, release=230, cut=900),
                          *(tone(hertz(note), at=i * 90, ms=460, attack=4, release=440, volume=0.12) for i, note in enumerate(("D4", "A4", "F5")))])
    air = {"loop": True, "release": 800}
    sheet.cue("sfx_fens_loop", [noise(9000, 0.07, attack=4500, release=4500, cut=380),
                                *(tone(pitch, pitchEnd=pitch * 1.5, at=at, ms=70, attack=2, release=66, volume=0.035, side=side)
                                  for pitch, at, side in ((620, 900, -0.6), (540, 3100, 0.5), (700, 4200, 0.1), (580, 7300, -0.3)))], length=9000, **air)
    sheet.cue("sfx_stairwell_loop", [noise(8000, 0.08, attack=4000, release=4000, cut=260),
                                     *(tone(pitch, ms=260, at=at, attack=1, release=255, volume=0.03, side=side)
                                       for pitch, at, side in ((1320, 1400, 0.5), (1180, 4700, -0.5)))], length=8000, **air)
    sheet.write()


def hero():
    sheet = Sheet("hero", 4000)
    sheet.cue("sfx_hero_step", [noise(55, 0.13, attack=2, release=50, cut=900),
                                tone(110, pitchEnd=70, ms=50, attack=1, release=45, volume=0.14)], variants=(0, 1.5, -1, 0.7),
              grounds={"iron": [noise(40, 0.08, attack=1, release=38, cut=2600), tone(310, pitchEnd=290, ms=170, attack=1, release=160, volume=0.07),
                                tone(842, ms=110, attack=1, release=105, volume=0.03)]})
    sheet.cue("sfx_hero_jump", [noise(160, 0.1, attack=50, release=100, cut=1800),
                                tone(180, pitchEnd=330, ms=130, attack=15, release=100, volume=0.1)], variants=SMALL)
    sheet.cue("sfx_hero_land", [noise(110, 0.2, attack=1, release=100, cut=700),
                                tone(95, pitchEnd=45, ms=120, attack=1, release=110, volume=0.3)], variants=SMALL)
    sheet.cue("sfx_hero_dash", [noise(240, 0.2, attack=60, release=170, cut=3000)], variants=SMALL)
    # The lantern rings when it is swung.
    sheet.cue("sfx_hero_swing", [noise(190, 0.2, attack=90, release=95, cut=2600),
                                 tone(hertz("D6"), at=80, ms=260, attack=2, release=250, volume=0.05)], variants=WIDE)
    sheet.cue("sfx_hero_slam", [noise(280, 0.24, attack=160, release=110, cut=1900),
                                tone(hertz("A5"), at=150, ms=420, attack=2, release=400, volume=0.07)], variants=SMALL)
    sheet.cue("sfx_hero_flare", [noise(620, 0.22, attack=60, release=480, cut=1600),
                                 tone(hertz("D4"), pitchEnd=hertz("D5"), ms=350, attack=120, release=200, volume=0.12),
                                 tone(hertz("A5"), at=200, ms=450, attack=4, release=430, volume=0.07)], variants=SMALL)
    sheet.cue("sfx_hero_hurt", [tone(420, pitchEnd=260, ms=140, attack=4, release=110, shape="Triangle", volume=0.25)], variants=WIDE)
    sheet.cue("sfx_hero_heart", [  # while hardly any life is left
        tone(74, pitchEnd=44, ms=120, attack=4, release=100, volume=0.5),
        tone(62, pitchEnd=38, at=210, ms=150, attack=4, release=130, volume=0.36)])
    sheet.cue("sfx_hero_dead", [tone(hertz(note), at=i * 160, ms=420, attack=10, release=390, volume=0.18)
                                for i, note in enumerate(("A4", "F4", "D4"))])
    sheet.cue("sfx_f02_born", [tone(hertz(note), at=i * 110, ms=260 + i * 60, attack=10, release=220 + i * 70, volume=0.16)
                               for i, note in enumerate(("D4", "A4"))])
    sheet.cue("sfx_hero_drop", [noise(190, 0.1, attack=20, release=165, cut=1300),
                                tone(300, pitchEnd=150, ms=160, attack=10, release=140, volume=0.08)], variants=SMALL)  # through a floor
    sheet.cue("sfx_hero_fall", [noise(160, 0.22, attack=1, release=155, cut=600),
                                tone(70, pitchEnd=40, ms=220, attack=1, release=210, volume=0.34)], variants=SMALL)  # knocked down
    sheet.write()


def monsters():
    sheet = Sheet("monster", 5000)
    sheet.cue("sfx_mossling_bite", [noise(70, 0.3, attack=1, release=60, cut=2800, repeat=2, every=60),
                                    tone(240, pitchEnd=120, ms=110, attack=4, release=90, shape="Saw", volume=0.12, cut=900)], variants=SMALL)
    sheet.cue("sfx_mossling_hurt", [tone(520, pitchEnd=300, ms=120, attack=4, release=100, shape="Triangle", volume=0.2)], variants=WIDE)
    sheet.cue("sfx_mossling_dead", [tone(440, pitchEnd=90, ms=380, attack=5, release=300, shape="Triangle", volume=0.22),
                                    noise(380, 0.12, at=60, attack=40, release=330, cut=1200)], variants=SMALL)
    sheet.cue("sfx_stumper_charge", [noise(480, 0.26, attack=80, release=300, cut=500),
                                     tone(58, ms=70, attack=2, release=65, volume=0.4, repeat=4, every=110)], variants=SMALL)
    sheet.cue("sfx_stumper_dazed", [tone(900, pitchEnd=1100, ms=140, attack=40, release=90, volume=0.06, repeat=5, every=260)])
    sheet.cue("sfx_stumper_hurt", [tone(130, pitchEnd=85, ms=160, attack=6, release=130, shape="Saw", volume=0.25, cut=700)], variants=WIDE)
    sheet.cue("sfx_stumper_dead", [tone(150, pitchEnd=40, ms=600, attack=6, release=500, shape="Saw", volume=0.3, cut=600),
                                   noise(420, 0.3, at=260, attack=2, release=400, cut=800)], variants=SMALL)
    # Seven looks of the trap long.
    sheet.cue("sfx_trap_electric_charge_lp", [tone(180, pitchEnd=340, ms=700, attack=60, release=90, shape="Saw", volume=0.1, cut=1400),
                                              noise(40, 0.14, release=30, cut=5200, repeat=9, every=75)])
    sheet.cue("sfx_spider_thread", [noise(150, 0.3, attack=4, release=140, cut=6000),
                                    tone(1500, pitchEnd=380, ms=130, attack=2, release=110, shape="Triangle", volume=0.12)], variants=SMALL)
    sheet.cue("sfx_spider_reel", [tone(150, pitchEnd=210, ms=90, attack=10, release=60, shape="Saw", volume=0.1, cut=900, repeat=16, every=150),
                                  noise(50, 0.08, attack=5, release=40, cut=3000, repeat=16, every=150)])
    sheet.cue("sfx_spider_torn", [tone(780, pitchEnd=1700, ms=70, attack=1, release=60, shape="Triangle", volume=0.2),
                                  noise(110, 0.2, at=20, attack=1, release=100, cut=5000)], variants=SMALL)
    sheet.cue("sfx_spider_hurt", [tone(900, pitchEnd=640, ms=130, attack=3, release=100, shape="Saw", volume=0.1, cut=2600)], variants=WIDE)
    sheet.cue("sfx_spider_dead", [tone(860, pitchEnd=160, ms=420, attack=4, release=340, shape="Saw", volume=0.12, cut=2200),
                                  noise(40, 0.15, at=120, attack=1, release=38, cut=3500, repeat=6, every=70)], variants=SMALL)
    sheet.cue("sfx_splash", [noise(420, 0.3, attack=8, release=400, cut=2100), noise(300, 0.14, at=120, attack=30, release=260, cut=4000),
                             tone(210, pitchEnd=70, ms=160, attack=2, release=150, volume=0.16)], variants=WIDE)
    close = {"nearest": 3, "farthest": 14}  # who isn't seen is heard by what he does, not by each step
    for name, pitch, volume in (("mossling", 120, 0.1), ("stumper", 62, 0.26), ("spider", 420, 0.05)):
        sheet.cue(f"sfx_{name}_step", [noise(50, volume, attack=1, release=46, cut=pitch * 7),
                                       tone(pitch, pitchEnd=pitch * 0.7, ms=60, attack=1, release=55, volume=volume)], variants=WIDE, **close)
        sheet.cue(f"sfx_{name}_land", [noise(110, volume * 1.5, attack=1, release=100, cut=pitch * 6),
                                       tone(pitch * 0.8, pitchEnd=pitch * 0.5, ms=130, attack=1, release=120, volume=volume * 1.6)], variants=SMALL, **close)
    sheet.write()


for make in (interface, music, battle, hero, monsters, stories):
    make()
