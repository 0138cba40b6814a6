#!/usr/bin/python3
"""Writes content/Audio/story.cues.json: all that is said, and what else stories sound like."""

import json

from noises import drips, ringing, swish
from sheets import CONTENT, FOLDER, Sheet, tone
from speech import lines


def recorded(name, **values):
    """A line or a cry of speech.py."""
    file = (FOLDER / "instruments/voices" / name / "A4.ogg").read_bytes()
    frames = int.from_bytes(file[file.rindex(b"OggS") + 6:][:8], "little")
    return tone(instrument=f"voices/{name}", ms=frames // 48, **{"attack": 5, "release": 40, "volume": 0.5, **values})


def stories():
    """A voice bears the name of its text."""
    sheet = Sheet("story", 6000)
    asides = {file.stem for file in (CONTENT / "Plot/DialogueTree/Aside").glob("*.json")}
    *stories, sample = [line for line in lines() if not line[0].startswith("Subtitle_")]

    def say(name, text, _):
        isAside = name.split("_")[1] in asides  # it stays for as long as one reads
        time = {"lasts": 1300 + 50 * len(text.rpartition(": ")[2])} if isAside else {}
        sheet.cue(name, [recorded(name)], "voice", room=0.1, echo=350, categories=("VOICE",), **time)

    for line in stories:
        say(*line)
    sheet.cue("se_story_crossing", [t for i, side in enumerate((-0.5, 0.4, -0.2, 0.5, -0.4, 0.2)) for t in (  # named after the story that it goes with
        swish(900, 2600, 300, 900, 0.3, at=i * 1950, side=side),  # an oar, and what falls off it
        *drips(5, i * 1950 + 1500, 170, 0.1, side))], "water", room=0.15, echo=900)
    for name, (low, high) in (("105", (400, 1100)), ("108", (1100, 400)), ("141", (300, 800)), ("142", (800, 300))):  # the camera, in and out
        sheet.cue(f"sfx_ui_{name}", [swish(160, 420, low, high, 0.3)], "step")
    say(*sample)
    for film in json.loads((CONTENT / "Data/SubtitleCollection.json").read_text())["List"]:
        told = [recorded(f"Subtitle_{film['Name']}_{i}", at=int(times["Start"] * 1000)) for i, times in enumerate(film["List"], 1)]
        lamps = [t for i in range(9) for t in (  # they go out
            swish(15, 210, 2600, 500, 0.25, at=2080 + i * 290, side=0.8 * (-1) ** i), ringing(1568 / 2 ** (i / 8), 420, 0.02, at=2080 + i * 290, side=0.8 * (-1) ** i, ratio=2.41))]
        sheet.cue(f"film_{film['Name']}", [*told, *lamps, swish(2200, 3600, 180, 420, 0.15)], "voice", room=0.15, echo=900, categories=("VOICE",), release=300)
    sheet.write()


if __name__ == "__main__":
    stories()
