#!/usr/bin/python3
"""Records the notes that music is made of, in content/Audio/instruments: a folder for each instrument, a file for each note.

The packer plays the notes between them faster or slower. With names it records only those instruments. Needs ffmpeg,
fluidsynth and musescore-general-soundfont."""

import array
import pathlib
import subprocess
import sys
import tempfile
import wave

FOLDER = pathlib.Path(__file__).parent.parent.parent / "content/Audio/instruments"
ORCHESTRA = "/usr/share/sounds/sf3/MuseScore_General.sf3"
RATE = 48000
NAMES = "C C# D D# E F F# G G# A A# B".split()
DRUMS = 128  # the bank of all that has no pitch: its notes are different things

# Bank and program, how hard it is played, the seconds to keep, whether both ears hear the same, and its notes.
INSTRUMENTS = {
    "strings": (0, 48, 92, 4.5, False, range(26, 92, 6)),
    "tremolo": (0, 44, 105, 3.5, False, range(44, 86, 6)),
    "plucked": (0, 45, 100, 1.5, True, range(26, 80, 6)),
    "choir": (0, 52, 90, 4.5, False, range(50, 80, 6)),
    "horns": (0, 60, 105, 3.5, False, range(38, 76, 6)),
    "brass": (0, 61, 112, 2.5, False, range(38, 82, 6)),
    "flute": (0, 73, 90, 3.5, True, range(62, 93, 5)),
    "oboe": (0, 68, 90, 3.5, True, range(58, 88, 5)),
    "cello": (0, 42, 90, 3.5, True, range(36, 72, 5)),
    "accordion": (0, 21, 80, 3.5, True, range(50, 86, 6)),
    "harp": (0, 46, 95, 3.0, True, range(38, 98, 6)),
    "piano": (0, 0, 70, 4.5, True, range(26, 92, 6)),
    "guitar": (0, 24, 90, 3.0, True, range(38, 80, 6)),
    "dulcimer": (0, 15, 100, 2.0, True, range(50, 88, 6)),
    "glass": (0, 8, 95, 2.5, True, range(62, 100, 7)),
    "timpani": (0, 47, 110, 2.5, True, (38, 45)),
    "taiko": (0, 116, 118, 2.0, True, (38,)),
    "snare": (DRUMS, 48, 105, 0.8, True, (38,)),
    "crash": (DRUMS, 48, 100, 4.0, False, (49,)),
    "tambourine": (DRUMS, 0, 100, 0.6, True, (54,)),
    "shaker": (DRUMS, 0, 100, 0.4, True, (82,)),
    "hat": (DRUMS, 0, 95, 0.4, True, (42,)),
    "ride": (DRUMS, 0, 95, 1.2, True, (51,)),
    "toms": (DRUMS, 16, 118, 1.0, True, (43,)),
    "triangle": (DRUMS, 0, 85, 2.0, True, (81,)),
}
LOUDNESS, PEAK = 5000, 26000  # of 32768
SLOT = 7  # seconds from one note to the next


def number(value):
    """As MIDI writes numbers: seven bits in a byte, the highest first."""
    groups = [value & 127]
    while value := value >> 7:
        groups.insert(0, value & 127 | 128)
    return bytes(groups)


def score(instrument):
    """A MIDI file with a second of 1000 ticks."""
    bank, program, hardness, seconds, _, notes = instrument
    channel = 9 if bank == DRUMS else 0
    events = bytes([0, 0xC0 | channel, program])
    for note in notes:
        events += bytes([0, 0x90 | channel, note, hardness])
        events += number(int(seconds * 1000)) + bytes([0x80 | channel, note, 0])
        events += number(int((SLOT - seconds) * 1000)) + bytes([0xB0 | channel, 7, 100])  # nothing but time
    track = bytes([0, 0xFF, 0x51, 3]) + (1000000).to_bytes(3, "big") + events + bytes([0, 0xFF, 0x2F, 0])
    head = b"MThd" + (6).to_bytes(4, "big") + bytes([0, 0, 0, 1]) + (1000).to_bytes(2, "big")
    return head + b"MTrk" + len(track).to_bytes(4, "big") + track


def play(instrument, folder):
    """All its notes, as pairs of samples."""
    (folder / "score.mid").write_bytes(score(instrument))
    subprocess.run(["fluidsynth", "-niq", "-R", "0", "-C", "0", "-g", "0.5", "-r", str(RATE), "-F", folder / "notes.wav", ORCHESTRA, folder / "score.mid"],
                   check=True, stdout=subprocess.DEVNULL)
    with wave.open(str(folder / "notes.wav")) as file:
        return array.array("h", file.readframes(file.getnframes()))


def gain(samples):
    """All notes are as loud in their loudest moment, or as loud as they can be."""
    moment = min(RATE // 2, len(samples))
    most = max(sum(value * value for value in samples[i:i + moment]) for i in range(0, len(samples), moment))
    return min(LOUDNESS / (most / moment) ** 0.5, PEAK / max(map(abs, samples)))


def cut(samples, start, seconds, mono):
    """From the first sound on; its end fades."""
    stereo = samples[2 * start * RATE:2 * (start + SLOT) * RATE]
    audible = max(map(abs, stereo)) / 60
    first = next(i for i, value in enumerate(stereo) if abs(value) > audible) // 2
    kept = stereo[2 * first:2 * (first + int(seconds * RATE))]
    if mono:
        kept = array.array("h", ((kept[i] + kept[i + 1]) // 2 for i in range(0, len(kept), 2)))
    volume, fading = gain(kept), RATE // 5
    return array.array("h", (int(value * volume * min(1, (len(kept) - i) / fading)) for i, value in enumerate(kept)))


def main():
    with tempfile.TemporaryDirectory() as name:
        folder = pathlib.Path(name)
        for instrument in sys.argv[1:] or INSTRUMENTS:
            entry = INSTRUMENTS[instrument]
            bank, _, _, seconds, mono, notes = entry
            # Drums are short, and all noise. All others sound as if one sat far away.
            quality, filters = ("5", "anull") if bank == DRUMS else ("2", "treble=g=7:f=4000")
            samples = play(entry, folder)
            (FOLDER / instrument).mkdir(parents=True, exist_ok=True)
            for i, note in enumerate(notes):
                note_file = FOLDER / instrument / f"{NAMES[note % 12]}{note // 12 - 1}.ogg"
                raw = cut(samples, i * SLOT, seconds, mono).tobytes()
                subprocess.run(["ffmpeg", "-v", "error", "-y", "-f", "s16le", "-ar", str(RATE), "-ac", "1" if mono else "2", "-i", "-", "-af", filters, "-map_metadata", "-1",
                                "-fflags", "+bitexact", "-flags:a", "+bitexact", "-c:a", "libvorbis", "-q:a", quality, note_file], input=raw, check=True)


main()
