"""What sounds are made of: lists of tones, which tones.h explains."""

import random

from sheets import hertz, tone


def fading(ms, **values):
    """It is loudest when it begins."""
    return {"ms": ms, "fade": int(ms * 1.15), "attack": 1, "release": min(ms // 3, 60), **values}


def burst(ms, volume, cut, **values):
    return tone(shape="Noise", volume=volume, cut=cut, **fading(ms, **values))


def thump(pitch, end, ms, volume, **values):
    return tone(pitch, pitchEnd=end, volume=volume, **fading(ms, **{"glide": ms // 3, "drive": 3, "above": 45, **values}))


def knock(pitch, ms, volume, **values):
    """Something hollow that is struck."""
    return burst(ms, volume, pitch, ring=16, above=pitch * 0.6, **values)


def heft(weight, volume, at=0):
    """How heavy something is, as small speakers tell it: they have nothing below 300 Hz."""
    long = int(120 * weight)
    return [tone(215 / weight, pitchEnd=90 / weight, shape="Saw", cut=2200, cutEnd=600, ring=1.5, drive=5, above=320, volume=volume, at=at, **fading(long, glide=long // 2)),
            knock(620 / weight, long // 2, volume * 1.8, at=at + 3), knock(1130 / weight, long // 3, volume * 1.2, at=at + 9)]


def ringing(pitch, ms, volume, ratio=3.53, bend=1.4, **values):
    """Glass and metal."""
    return tone(pitch, ratio=ratio, bend=bend, volume=volume, **fading(ms, **values))


def swish(peak, ms, low, high, volume, **values):
    """Air, at its loudest after `peak`."""
    return tone(shape="Noise", cut=low, cutEnd=high, ring=1.6, above=low * 0.5, ms=ms, attack=peak, release=ms - peak, volume=volume, **values)


def grains(count, every, ms, volume, cut, **values):
    return burst(ms, volume, cut, repeat=count, every=every, **values)


def throat(pitch, end, ms, volume, vowel, **values):
    """The voice of a beast: the higher, the smaller it is."""
    return [tone(pitch, instrument=f"voices/throat_{vowel}", pitchEnd=end, ms=ms, volume=volume * 1.5, **{"attack": 12, "release": int(ms * 0.6), "skip": 200, "drive": 0.5, **values})]


def chime(*notes, every=80, ms=700, volume=0.2, bend=0.8):
    """The lantern's glass, which all windows ring."""
    return [t for i, note in enumerate(notes) for t in (
        ringing(hertz(note), ms, volume, at=i * every, ratio=2.0, bend=bend),
        ringing(hertz(note, 1), ms // 3, volume / 4, at=i * every, ratio=2.76, bend=1.5))]


def drips(count, start, every, volume, side=0.0):
    luck = random.Random(start)
    return [tone(pitch, pitchEnd=pitch * 1.7, volume=volume, side=side, **fading(90, at=start + int(i * every * luck.uniform(0.7, 1.3)), attack=3))
            for i, pitch in enumerate(luck.uniform(700, 1500) for _ in range(count))]


def sometimes(ms, every, make, seed=0):
    """What is heard now and then, and never at even times: make(at, side, luck) tells what it is."""
    luck, at, tones = random.Random(seed), 0, []
    while at < ms:
        tones += make(at, round(luck.uniform(-0.8, 0.8), 1), luck)
        at += int(every * luck.uniform(0.4, 1.6))
    return tones


def gusts(ms, every, low, high, volume):
    """Wind; each gust begins and ends between these pitches."""
    def blow(at, side, luck):
        long = int(every * luck.uniform(2.4, 3.6))  # the next one comes before it is over
        return [swish(int(long * luck.uniform(0.3, 0.6)), long, int(luck.uniform(low, high)), int(luck.uniform(low, high)), round(volume * luck.uniform(0.6, 1.2), 2), at=at, side=side / 2)]
    return sometimes(ms, every, blow, low)
