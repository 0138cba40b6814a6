#!/usr/bin/python3
"""Writes content/Audio/*.cues.json: all sounds of menus and fights; voices.py and music.py write the others.

A sound is a list of tones, which tones.h explains. The packer turns them into waves, each as loud as LOUDNESS says.
"""

from noises import burst, chime, drips, fading, grains, gusts, heft, knock, ringing, sometimes, swish, throat, thump
from sheets import Sheet, hertz, tone
from speech import CRIES
from voices import recorded

# ---- Menus

def interface():
    sheet = Sheet("ui", 1000)

    def menu(name, tones, **values):
        sheet.cue(name, tones, "menu", room=0.2, echo=700, **values)

    def page(at=0):  # paper
        return swish(60, 220, 1800, 5200, 0.16, at=at)

    sheet.cue("sfx_ui_03", [knock(1900, 40, 0.3), ringing(hertz("D6"), 90, 0.1, bend=0.4)], "menu", count=3)  # to another choice
    menu("sfx_ui_07", chime("D5", "A5"))                                                                      # a window opens
    menu("sfx_ui_09", [knock(1200, 50, 0.3), ringing(hertz("D6"), 220, 0.08, ratio=2.0, bend=0.6)], count=2, halftones=0)  # chosen; what comes then has a tune
    sheet.cue("ZarnDialogue_SELKA_vo_sfx", [knock(1500, 22, 0.3), swish(30, 130, 2200, 5200, 0.3)], "step", count=4, halftones=2)  # a line begins, whoever says it
    menu("sfx_ui_back", [knock(800, 50, 0.2), *chime("A5", "D5", ms=380, every=55)])
    menu("sfx_ui_36", [page(), *chime("D5", ms=300, volume=0.1)])  # closes the map
    menu("sfx_ui_count", [knock(1250, 40, 0.4), *chime("D5", ms=480, volume=0.13)])  # the last seconds before a fight
    # Each family of windows opens with notes of its own, all from the motif, and with what it is made of.
    menu("sfx_window_lobby", chime("D5", "F5", "A5", every=110))
    menu("sfx_window_settings", [knock(620, 60, 0.3), knock(930, 50, 0.25, at=70), *chime("F5", "G5", volume=0.1)])
    menu("sfx_window_fight", [thump(110, 70, 260, 0.5), *chime("A4", "D5", every=130)])
    menu("sfx_window_won", chime("D5", "F5", "A5", "D6", "F6", every=110, ms=1500))
    menu("sfx_window_lost", [thump(74, 55, 700, 0.3), *chime("A4", "G4", "F4", "D4", every=210, ms=1300, bend=0.4)])
    sheet.cue("sfx_ui_door_extra", [swish(260, 800, 300, 1100, 0.4), *chime("D4", "A4", "D5", every=140, ms=1100)], "event", room=0.3, echo=1400)
    sheet.cue("sfx_ui_slider", [ringing(880, 160, 0.3, ratio=2.0, bend=0.5), knock(1500, 30, 0.2)], "action")  # tells how loud it is now
    menu("sfx_window_pause", [swish(30, 420, 2400, 300, 0.25), *chime("A4", "F4", ms=600, bend=0.3)])
    menu("sfx_window_book", [page(), page(150), *chime("A4", "E5", ms=500, volume=0.07)])
    menu("sfx_window_friends", chime("F5", "A5", "F5", every=70, ms=500, bend=0.3))
    menu("sfx_window_message", chime("A5", "A5", every=130, ms=500, bend=1.6))
    menu("sfx_window_help", [page(), *chime("F5", "E5", "F5", every=90, ms=420, volume=0.1)])
    menu("sfx_window_account", [knock(1500, 30, 0.35), knock(980, 50, 0.4, at=95), ringing(311, 260, 0.08, at=95, ratio=1.41, bend=2.2), *chime("D5", ms=420, volume=0.08)])  # a lock
    menu("sfx_window_controls", [*(knock(pitch, 24, 0.5, at=i * 75) for i, pitch in enumerate((1100, 1100, 1650))), *chime("A5", ms=360, volume=0.08)])  # keys
    menu("sfx_window_wardrobe", [swish(70, 230, 900, 3600, 0.3), swish(90, 260, 3400, 700, 0.25, at=170), *chime("G4", "D5", every=120, ms=520, volume=0.1)])  # cloth
    menu("sfx_window_tree", [tone(hertz(note), shape="Pluck", volume=0.5, **fading(620, at=i * 65)) for i, note in enumerate(("D4", "F4", "A4", "D5", "A5"))])  # grows
    sheet.cue("sfx_window_stamp", [burst(12, 0.5, 3800, above=600), *heft(1.1, 0.5), thump(120, 60, 170, 0.15), page(50)], "event", room=0.2, echo=700)  # on the result
    menu("sfx_window_oils", [grains(4, 70, 60, 0.2, 620, ring=8, glide=50, cutEnd=1300), *chime("D4", "A4", "F5", every=100, ms=900)])
    sheet.write()


# ---- Fights

def struck(weight):
    """What a blow sounds like on something else than flesh, and on heroes, which one must hear at once."""
    long = int(100 * weight)
    return {
        ("body", "wood"): [burst(25, 0.4, 5000), knock(330 / weight, long, 1.1), knock(790 / weight, long // 2, 1.3, at=4), thump(150 / weight, 80, long, 0.22),
                           grains(3, 28, 20, 0.25, 3000, at=30, above=1200)],
        ("body", "metal"): [burst(20, 0.5, 9000, above=2000), thump(150 / weight, 80, long, 0.25),
                            *(ringing(pitch / weight, ms, volume, ratio=1.41, bend=2.6) for pitch, ms, volume in ((523, 700, 0.2), (1187, 380, 0.14), (2310, 150, 0.08)))],
        # A slap on something cold; a carpet that is beaten; a nut that cracks; weather.
        ("body", "wet"): [burst(16, 0.7, 5200, above=1100), burst(long, 0.9, 2400, cutEnd=500, ring=4, above=280), thump(180 / weight, 75, long, 0.25), *drips(5, 25, 24, 0.22)],
        ("body", "dust"): [burst(long, 0.9, 1500, cutEnd=600, ring=1, above=260), knock(350 / weight, long // 2, 0.9), grains(7, 24, 34, 0.35, 5200, at=12, above=1900)],
        ("body", "cloth"): [burst(long, 1.0, 900, cutEnd=300, above=140), swish(12, 2 * long, 2600, 700, 0.5, at=4), thump(140 / weight, 70, long, 0.1)],
        ("body", "glass"): [knock(1900 / weight, 30, 0.9), *(ringing(pitch / weight, ms, volume, ratio=2.76, bend=1.6) for pitch, ms, volume in ((1319, 420, 0.2), (2093, 260, 0.14))),
                            grains(7, 23, 40, 0.4, 8500, at=14, ring=5, above=3800), thump(160 / weight, 80, long, 0.2)],
        ("body", "shell"): [knock(1350 / weight, 34, 1.3), knock(760 / weight, long // 2, 1.3, at=6), grains(5, 17, 15, 0.7, 5600, at=9, above=1700), thump(170 / weight, 85, long, 0.2)],
        ("body", "spark"): [burst(long, 0.7, 5600, cutEnd=900, above=420, drive=3), *heft(weight, 0.35), grains(6, 21, 15, 0.55, 9500, at=8, above=3200)],
        # The lantern cracks.
        ("body", "hero"): [thump(125 / weight, 52, 2 * long, 0.25), *heft(weight, 0.4), burst(long, 0.8, 1500 / weight, above=200, drive=1), grains(int(5 * weight), 19, 45, 0.5, 6500, at=10, above=3000),
                           ringing(1568, 200, 0.12, ratio=2.41, bend=3.0), ringing(2217, 110, 0.08, ratio=1.73, bend=2.0, at=24)],
    }


def flesh(weight):
    """A punch, one into the belly, and a slap."""
    long = int(90 * weight)
    return [[burst(14, 0.5 * bright, 6000, above=900), burst(long, 0.9, 1900 * bright, cutEnd=450, ring=1.2, above=150, drive=2), thump(230 * high / weight, 70 * high, long + 50, 0.35),
             knock(430 * high / weight, long // 2, 0.9, at=6)] for high, bright in ((1, 1), (0.72, 0.5), (1.4, 1.9))]


def weapons():
    """What strikes, beside what is struck: those of the heroes first, then what foes have."""
    return {
        "lantern": lambda weight: [knock(1150 / weight, 40, 1.0), *(ringing(pitch / weight, int(ms * weight), volume, ratio=1.41, bend=2.2) for pitch, ms, volume in ((1568, 420, 0.4), (2794, 260, 0.2))),
                                   grains(int(4 * weight), 27, 24, 0.4, 7500, at=30, ring=6, above=4200)],
        "oar": lambda weight: [knock(290 / weight, int(110 * weight), 2.2), knock(610 / weight, int(70 * weight), 1.8, at=4), grains(int(6 * weight), 29, 30, 0.45, 3600, at=50, ring=12, above=1900)],
        "knife": lambda weight: [burst(8, 0.8, 9000, above=3500), swish(10, int(95 * weight), 7000, 2800 / weight, 1.2), ringing(5274 / weight, int(110 * weight), 0.06, ratio=1.41, bend=1.0, at=5)],
        "steel": lambda weight: [burst(int(80 * weight), 0.9, 2200, cutEnd=500, above=260, drive=5), *heft(weight, 0.4), thump(105 / weight, 42, int(190 * weight), 0.3),
                                 *(ringing(pitch / weight, int(ms * weight), volume, ratio=1.41, bend=3.8, at=5) for pitch, ms, volume in ((262, 520, 0.5), (699, 320, 0.25)))],
        "club": lambda weight: [knock(230 / weight, int(120 * weight), 2.0), knock(480 / weight, int(60 * weight), 1.3, at=3), burst(int(50 * weight), 0.7, 1900, cutEnd=500, above=250, drive=2),
                                thump(115 / weight, 48, int(170 * weight), 0.3), grains(int(4 * weight), 33, 30, 0.4, 2600, at=40, ring=3, above=700)],
        "teeth": lambda weight: [t for at in (0, 34) for t in (knock((1650 - 9 * at) / weight, 22, 1.3, at=at), knock(880 / weight, 28, 0.8, at=at + 2))] + [burst(int(80 * weight), 0.7, 1500, cutEnd=450, at=30, ring=5, above=300)],
        "claw": lambda weight: [grains(3, 31, 32, 0.9, 5200, ring=1.5, above=1500), swish(20, int(130 * weight), 5200, 1200 / weight, 0.5), knock(640 / weight, 40, 0.5)],
        "bolt": lambda weight: struck(weight)["body", "spark"],
    }


def battles():
    sheet = Sheet("battle", 3000)
    near = {"nearest": 8, "farthest": 40}
    small = {"room": 0.12, "echo": 450}
    large = {"room": 0.3, "echo": 1600}

    def blow(name, tones, weight="blow", **values):
        sheet.cue(name, tones, weight, count=6, halftones=1.6, **{**small, **near, "crowd": "blow", **values})

    blow("sfx_hit_light", flesh(0.9), "body", labels=struck(0.9))
    blow("sfx_hit_heavy", [[*one, *heft(1.5, 0.6), thump(95, 48, 380, 0.35, at=18), burst(260, 0.7, 1300, cutEnd=350, at=20, above=250, drive=3), grains(5, 41, 50, 0.4, 3000, at=60, ring=4, above=700)]
                           for one in flesh(1.5)], "heavy body", labels=struck(1.4))
    sheet.air("sfx_wind_loop", 61000, [*gusts(61000, 2600, 240, 700, 0.5), *gusts(61000, 4300, 900, 1800, 0.12)],
              release=400, controls=[{"name": "Distance", "points": [[0, 1], [1, 0]]}], **near)
    # Half a second before a blow falls.
    sheet.cue("sfx_warn", [ringing(hertz(note), 220, 0.3, ratio=1.41, bend=1.8, at=at) for note, at in (("A5", 0), ("D#6", 120))], "warning", count=5, halftones=1, **near)
    sheet.cue("sfx_warn_heavy", [
        tone(hertz("A2"), pitchEnd=hertz("D#3"), ms=460, attack=120, release=80, shape="Saw", detune=25, drive=2, above=200, volume=0.5, cut=700, cutEnd=2600, ring=2),
        *(ringing(hertz("A5"), 170, 0.45, ratio=1.41, bend=2.2, at=at) for at in (0, 140, 280))], "heavy warning", count=2, **near)
    # What stands in the tower.
    sheet.cue("sfx_gate", [grains(7, 125, 90, 0.5, 2300, ring=4, above=500), *(ringing(pitch, 300, 0.07, ratio=1.41, bend=3.0, at=at, repeat=3, every=250) for pitch, at in ((410, 0), (530, 125))),
                           thump(100, 45, 420, 0.4, at=900), burst(240, 0.7, 1300, at=900, above=120)], "event", count=2, **large)
    sheet.cue("sfx_lift", [swish(500, 1900, 180, 420, 0.5), tone(96, pitchEnd=82, ms=1900, attack=250, release=900, shape="Saw", detune=20, volume=0.25, cut=500, ring=1),
                           knock(880, 60, 0.5, repeat=8, every=215), ringing(311, 500, 0.08, ratio=1.41, bend=2.5, at=1700)], "event", **small)
    sheet.cue("sfx_item", chime("D5", "A5", "F6", every=75, ms=600), "action", room=0.2, echo=800)
    sheet.cue("sfx_chest", [knock(240, 130, 0.9), tone(70, pitchEnd=120, ms=380, attack=12, release=230, at=40, shape="Saw", cut=900, ring=5, above=400, drive=0.5, volume=0.3), *chime("D5", "F5", "A5", "D6", every=100, ms=1100)][:-2], "event", **large)
    sheet.cue("sfx_ice", [grains(5, 23, 40, 0.4, 7000, above=3500), *(ringing(pitch, 260, 0.2, ratio=2.76, bend=1.5, at=at) for pitch, at in ((2637, 0), (3520, 30), (3136, 75)))],
              "action", count=4, halftones=2, **small, **near)
    # Critical: scripts add the number to what the blow has, and play it in place of all that the blow has. Only the stranger strikes so.
    blow("sfx_hit_heavy2", [[*one, burst(200, 0.6, 2600, at=8, drive=4), *weapons()["steel"](1.6)] for one in flesh(1.9)], "great blow")
    sheet.cue("sfx_tide", [swish(1200, 2900, 160, 900, 0.8), swish(1500, 2600, 900, 3200, 0.5, at=400, side=0.4), swish(1300, 2600, 700, 2600, 0.5, at=700, side=-0.4),
                           tone(60, pitchEnd=90, ms=2200, attack=900, release=1200, volume=0.25, drive=3), *drips(12, 1500, 120, 0.06)], "event", count=3, **large)
    sheet.cue("sfx_downfall", [
        burst(40, 0.9, 8000), thump(130, 34, 1500, 0.5, drive=4), burst(1300, 0.9, 2600, cutEnd=260, above=90, drive=3), grains(14, 83, 90, 0.35, 2600, at=120, above=600),
        *(ringing(hertz(note), 2600, 0.1, ratio=2.0, at=420 + i * 150) for i, note in enumerate(("D4", "A4", "D5", "F5")))], "disaster", room=0.35, echo=2400)
    blow("sfx_hit_fire", [burst(230, 0.8, 2800, cutEnd=600, ring=1, above=280), grains(9, 17, 14, 0.5, 6500, above=2200), *heft(0.9, 0.3)])  # whatever it strikes, like these
    blow("sfx_hit_spark", struck(0.9)["body", "spark"])
    blow("sfx_blast", [burst(40, 0.8, 5000, above=600), *heft(1.6, 0.45), burst(520, 0.9, 2000, cutEnd=260, above=110, drive=3), thump(110, 36, 420, 0.3), grains(9, 46, 40, 0.35, 3000, at=90, above=900)],
         "heavy blow", room=0.25, echo=1100)
    blow("sfx_thunder", [burst(22, 0.9, 9500, above=1500), *heft(1.6, 0.4), burst(700, 0.9, 3800, cutEnd=280, above=110, drive=3), grains(10, 31, 17, 0.6, 9000, above=3000), thump(92, 38, 520, 0.3)],
         "heavy blow", room=0.3, echo=1200)
    blow("sfx_hit_magic", [  # ice, light, poison and the dark
        burst(220, 0.6, 6500, cutEnd=700, ring=2, above=300), thump(220, 60, 180, 0.5),
        *(tone(pitch, pitchEnd=pitch / 3, ratio=1.5, bend=4.0, volume=0.2, **fading(260, at=at)) for pitch, at in ((1760, 0), (2349, 25)))], room=0.25, echo=800)
    sheet.cue("sfx_hit_kill", [[  # with the blow itself; one after the other they play a tune
        burst(30, 0.7, 9000, above=1200), *heft(1.2, 0.45), thump(210, 48, 420, 0.3, drive=4), burst(260, 0.9, 3800, cutEnd=300, at=15, ring=1, above=150, drive=2),
        ringing(hertz(note), 700, 0.13, at=55, ratio=2.0), ringing(hertz(other), 600, 0.1, at=95, ratio=2.0)]
        for note, other in (("A4", "D5"), ("D5", "F5"), ("F5", "A5"), ("D5", "G5"), ("A5", "D6"), ("F5", "C6"), ("D5", "A5"))], "kill", halftones=0, room=0.25, echo=900, **near)
    sheet.cue("sfx_heal", [swish(220, 700, 700, 2600, 0.12), *(tone(hertz(note), at=i * 85, ms=800, attack=60, release=700, detune=14, vibrato=15, volume=0.2)
                                                               for i, note in enumerate(("F4", "A4", "D5", "F5")))], "action", room=0.35, echo=1300)
    sheet.cue("sfx_lamp", [[grains(4, 40, 30, 0.4, 5200, above=2000), swish(150, 700, 260, 1600, 0.5, at=140), *chime(*notes.split(), every=120, ms=1500, volume=0.13)]
                           for notes in ("D5 A5 D6", "A4 D5 F5", "F5 A5 D6", "D5 G5 A#5", "A4 F5 A5")], "triumph", halftones=0, **large)
    horn = {"shape": "Saw", "detune": 14, "cut": 500, "cutEnd": 2800, "glide": 250, "attack": 60, "drive": 2}
    sheet.cue("sfx_wave", [[tone(hertz(note), at=at, ms=ms, release=ms - 120, volume=0.3, **horn) for note, at, ms in ((call, 0, 420), *((note, 190, 900) for note in answer.split()))]
                           for call, answer in (("D4", "A3 D4 A4"), ("A3", "A3 D4 F4"), ("F4", "A#3 D4 F4"))], "event", halftones=0, **large)
    sheet.cue("sfx_boss", [thump(80, 36, 1300, 0.4), swish(600, 1700, 200, 1500, 0.4),
                           *(tone(hertz(note), ms=1700, release=1100, volume=0.28, **{**horn, "glide": 900}) for note in ("D2", "A2", "D#3", "A3", "D#4", "A4"))], "event", **large)
    sheet.cue("sfx_oil", [*drips(6, 0, 60, 0.25), swish(100, 420, 500, 1400, 0.2), *chime("D4", "A4", "F5", every=95, ms=1300)], "event", **large)
    # Wind below, and who lives there. Nobody is to know by heart what comes next.
    def frog(at, side, luck):
        pitch, count, every = luck.uniform(150, 210), luck.randint(2, 5), luck.randint(130, 190)
        return throat(pitch, pitch * 1.15, 90, 0.6 * luck.uniform(0.3, 1), "a", at=at, repeat=count, every=every, side=side, above=600)

    def drop(volume, most=1):
        return lambda at, side, luck: drips(luck.randint(1, most), at, 240, round(volume * luck.uniform(0.4, 1.1), 2), side)

    sheet.air("sfx_fens_loop", 67000, [*gusts(67000, 3400, 150, 330, 0.4), *sometimes(67000, 3100, frog), *sometimes(67000, 4700, drop(0.08, 4), 1),
                                       *sometimes(67000, 9000, lambda at, side, luck: [swish(500, 1400, 1500, 2600, 0.03, at=at, side=side)], 2)], room=0.15)  # reeds
    sheet.air("sfx_stairwell_loop", 63000, [*gusts(63000, 4200, 120, 300, 0.4), *sometimes(63000, 3700, drop(0.2, 2))], room=0.5)
    sheet.air("sfx_cellar_loop", 65000, [*sometimes(65000, 8000, lambda at, side, luck: [tone(luck.choice((82.4, 98, 110)), at=at, ms=12000, attack=4000, release=5000, volume=0.03, ratio=1, bend=1.0, detune=20)]),
                                         *gusts(65000, 5000, 110, 240, 0.25), *sometimes(65000, 2900, drop(0.16, 2), 1)], room=0.5)
    # What oils call by name sounds like its neighbours.
    sheet.add("sfx_strategy_freezebreaki", ["ice_1", "ice_2", "ice_3", "ice_4"], volume=2, **near)
    sheet.add("sfx_strategy_shieldbreak", ["hit_magic_1", "hit_magic_2", "hit_magic_3"], **near)
    sheet.add("sfx_benediction_vfx_chain_001a", ["hit_light_metal_1", "hit_light_metal_2", "hit_light_metal_3"], volume=0.5, **near)
    for name, make in weapons().items():
        sheet.cue(f"sfx_hit_{name}", make(0.9), "quick weapon" if name == "knife" else "weapon", count=6, halftones=1.6, crowd="weapon", **small, **near)
        sheet.cue(f"sfx_hit_{name}_heavy", make(1.4), "heavy weapon", count=4, halftones=1.6, crowd="weapon", **small, **near)
    # With all that a critical blow has: it cracks, and a bell above it says that it was one.
    blow("sfx_hit_critical", [burst(26, 0.8, 9000, above=1800), thump(120, 40, 420, 0.45, drive=3),
                              *(ringing(hertz(note), ms, volume, ratio=2.0, bend=1.2, at=at) for note, ms, volume, at in (("D5", 520, 0.3, 0), ("A5", 620, 0.34, 45), ("D6", 760, 0.3, 90)))],
         "heavy blow")
    sheet.write()


def hero():
    sheet = Sheet("hero", 4000)
    small = {"room": 0.08, "echo": 400}

    def whose(make):
        """Each hero has a set of his own; the first is the lamplighter's."""
        return {"tones": make("lamplighter"), "labels": {("who", one): make(one) for one in ("ferrywoman", "shade", "stranger")}}

    def takes(cry, make):
        """He has cried in different ways."""
        return lambda one: [make(one, f"{one}_{take}", i) for i, take in enumerate(name for name in CRIES if name.startswith(cry))]

    def weapon(one, weight):
        """What is swung: a lantern, an oar with its chain, knives, steel."""
        low, at = 1 / weight, int(30 * weight)
        return {
            "lamplighter": [swish(at, int(170 * weight), 900 * low, 2400 * low, 0.5), ringing(hertz("D6") * low, 420, 0.07, at=at, ratio=2.0)],
            "ferrywoman": [swish(at, int(200 * weight), 420 * low, 1200 * low, 0.6), grains(4, 26, 40, 0.22, 4200, at=at, ring=9, above=1800), knock(260 * low, 60, 0.2)],
            "shade": [swish(at, int(100 * weight), 2800 * low, 6500 * low, 0.5), ringing(3322 * low, 160, 0.06, at=at - 10, ratio=1.41, bend=1.0)],
            "stranger": [swish(at, int(240 * weight), 300 * low, 1700 * low, 0.7), ringing(587 * low, 520, 0.06, at=at, ratio=1.41, bend=3.0), thump(90, 60, 120, 0.08)],
        }[one]

    def pain(_, cry, number):
        """Unlike all others: a voice, a heart that stops, and the lantern's glass."""
        high, low = (("D#6", "D6"), ("A#5", "A5"), ("C#6", "C6"), ("F#5", "F5"))[number]
        return [recorded(cry, volume=1.0), *heft(1, 0.15), burst(60, 0.2, 7000, above=2500),
                ringing(hertz(high), 300, 0.14, ratio=2.41, bend=2.0), ringing(hertz(low), 340, 0.14, ratio=2.41, bend=2.0, at=90)]

    def slam(one, breath, _):
        return [*weapon(one, 1.3), thump(150, 75, 150, 0.15, at=20), *heft(0.9, 0.15, at=20), recorded(breath, volume=0.12)]

    def end(one):
        return [recorded(f"{one}_end", volume=0.9), thump(90, 40, 900, 0.2), *chime("A4", "F4", "D4", every=190, ms=1500, volume=0.13)]

    step = {
        ("ground", "iron"): [burst(20, 0.5, 6000, above=900), ringing(311, 260, 0.12, ratio=1.41, bend=2.5), ringing(842, 140, 0.07, ratio=1.41, bend=2.0)],
        ("ground", "water"): [swish(25, 190, 500, 1900, 0.5), *drips(3, 60, 40, 0.12)],
        ("ground", "moss"): [burst(70, 0.5, 900, cutEnd=300, ring=1), grains(3, 22, 30, 0.2, 2600, above=900), thump(110, 75, 60, 0.08)],
    }
    sheet.cue("sfx_hero_step", [burst(18, 0.5, 3400, above=500), thump(150, 90, 55, 0.14), knock(360, 40, 0.35), grains(3, 17, 20, 0.35, 4200, at=22, above=1800)], "step", count=6, labels=step, **small)
    sheet.cue("sfx_hero_jump", [swish(35, 190, 500, 1500, 0.5), thump(140, 210, 90, 0.3), burst(30, 0.3, 2500)], "action", count=3, **small)
    sheet.cue("sfx_hero_land", [burst(90, 0.9, 1700, cutEnd=450, above=250), thump(140, 58, 140, 0.13), knock(390, 60, 0.7), grains(4, 24, 25, 0.25, 3600, at=30, above=1400)], "action", count=3, **small)
    sheet.cue("sfx_hero_dash", kind="action", count=3, **small, **whose(lambda one: [*weapon(one, 1.0)[:1], swish(35, 280, 2600, 500, 0.6)]))
    sheet.cue("sfx_hero_swing", kind="action", count=6, halftones=3, **small, **whose(lambda one: weapon(one, 1.0)))
    for name, wave in sheet.waves.items():
        if name.startswith("hero_swing_shade"):
            wave["loudness"] -= 3  # three times as often as the others
    sheet.cue("sfx_hero_slam", kind="action", count=6, halftones=2, **small, **whose(takes("effort", slam)))
    sheet.cue("sfx_hero_flare", [swish(40, 700, 3200, 300, 0.8), thump(180, 45, 420, 0.6), grains(9, 47, 30, 0.25, 5000, at=60, above=2200), *chime("D5", "A5", ms=900, volume=0.1)],
              "action", count=3, room=0.25, echo=900)
    # What only one of them can do: a chain that flies and comes back, knives, a second self, a guard of steel.
    sheet.cue("sfx_hero_chain", [swish(40, 260, 700, 2600, 0.6), grains(9, 24, 34, 0.4, 4600, ring=9, above=1500), ringing(740, 260, 0.1, at=210, ratio=1.41, bend=2.6)], "action", count=3, **small)
    sheet.cue("sfx_hero_reel", [grains(8, 31, 34, 0.5, 3200, ring=9, above=1100), swish(120, 330, 1900, 600, 0.5), thump(120, 190, 140, 0.2)], "action", count=3, **small)
    sheet.cue("sfx_hero_knives", [t for i in range(5) for t in (swish(10, 110, 3000 + 500 * i, 7000, 0.5, at=i * 38), ringing(2960 + 330 * i, 150, 0.07, at=i * 38, ratio=1.41, bend=1.0))], "action", count=3, **small)
    sheet.cue("sfx_hero_double", [recorded("shade_call", volume=0.5, attack=260), swish(300, 620, 400, 3600, 0.5)], "action", count=2, room=0.25, echo=900)
    sheet.cue("sfx_hero_guard", [swish(25, 90, 1200, 3800, 0.5), ringing(587, 620, 0.2, at=50, ratio=1.41, bend=3.0), ringing(1480, 300, 0.08, at=54, ratio=1.41, bend=2.0), thump(110, 70, 110, 0.15, at=50)], "action", count=2, **small)
    sheet.cue("sfx_hero_hurt", kind="pain", **small, **whose(takes("hurt", pain)))
    sheet.cue("sfx_hero_heart", [t for at, pitch, volume in ((0, 74, 0.9), (210, 62, 0.65)) for t in (  # while hardly any life is left
        thump(pitch, pitch * 0.6, 160, volume * 0.4, at=at), *heft(1.7, volume * 0.3, at=at), burst(80, volume, 700, ring=2, above=330, at=at), knock(pitch * 9, 110, volume * 0.9, at=at))], "warning")
    sheet.cue("sfx_hero_unready", [knock(470, 45, 0.8), knock(390, 60, 0.8, at=70)], "menu", count=2)  # a skill that still rests
    for level, tunes in enumerate((("D5 F5", "A4 D5", "C5 F5"), ("F5 A5", "D5 A5", "A4 F5"), ("A5 D6", "F5 D6", "A5 F6")), 1):  # his ardour rises
        sheet.cue(f"sfx_hero_ardour_{level}", [[swish(90, 420 + 120 * level, 500, 1600 + 700 * level, 0.3), *chime(*notes.split(), every=70, ms=520, volume=0.13)] for notes in tunes],
                  "action", halftones=0, room=0.2, echo=700)
    sheet.cue("sfx_hero_dead", kind="event", room=0.3, echo=1600, **whose(end))
    sheet.cue("sfx_f02_born", [swish(300, 900, 400, 1800, 0.25), *chime("D4", "A4", "D5", every=110, ms=1100)], "event", room=0.3, echo=1400)
    sheet.cue("sfx_hero_drop", [swish(40, 260, 1500, 400, 0.5), knock(190, 60, 0.3)], "action", count=2, **small)                                # through a floor
    sheet.cue("sfx_hero_fall", [burst(170, 0.9, 1300, cutEnd=400, above=250), thump(110, 48, 240, 0.15), *heft(1.4, 0.25), grains(4, 37, 30, 0.3, 3600, at=50, above=1200), *chime("A5", ms=260, volume=0.05, bend=2.0)], "action", count=2, **small)  # knocked down
    sheet.write()


def monsters():
    sheet = Sheet("monster", 5000)
    close = {"nearest": 3, "farthest": 14, "crowd": "step"}  # who isn't seen is heard by what he does, not by each step

    def cry(name, tones, kind="cry", count=4, **values):
        crowd = {"crowd": kind} if kind in ("cry", "death") else {}
        sheet.cue(name, tones, kind, count=count, halftones=1.5, **{"room": 0.12, "echo": 500, **crowd, **values})

    guardians = {"keeper", "storm", "beacon", "weaver", "captain"}  # heard through their own music

    def beast(name, pitch, weight, hurt, dead, foot=()):
        """Steps by weight, and cries of its own. A foot may sound besides."""
        tread = "tread" if weight > 0.5 else "step"
        cry(f"sfx_{name}_hurt", hurt, "great cry" if name in guardians else "cry")
        if dead:
            cry(f"sfx_{name}_dead", dead, "death", count=3, room=0.2, echo=900)
        if weight > 0:
            sheet.cue(f"sfx_{name}_step", [burst(40, 0.7, pitch * 9, above=pitch * 2), knock(pitch * 4, 50, 1.5), thump(pitch, pitch * 0.6, int(60 + 60 * weight), 0.15), *foot], tread, count=6, halftones=1.5, **close)
            sheet.cue(f"sfx_{name}_land", [burst(110, 0.9, pitch * 8, above=pitch * 2), knock(pitch * 3, 80, 1.5), thump(pitch * 0.9, pitch * 0.5, int(140 + 90 * weight), 0.2), *foot, *foot], tread, count=2, **close)

    # Small, wet and cross. There are many of them, so they have more than one word.
    squeak = {"ratio": 0.5, "bend": 2.2, "vibrato": 60}
    beast("mossling", 130, 0.2,
          [[*cried, burst(70, 0.25, 1800, ring=3, above=700)] for cried in (
              [tone(690, pitchEnd=380, ms=130, attack=6, release=90, volume=0.2, **squeak), *throat(560, 340, 170, 0.4, "o", vibrato=60)],
              [tone(560, pitchEnd=760, ms=120, attack=6, release=80, volume=0.2, **squeak), *throat(450, 600, 160, 0.4, "o", vibrato=60)],
              [tone(640, pitchEnd=470, ms=80, attack=6, release=60, volume=0.2, **squeak), *throat(540, 480, 80, 0.4, "o"), *throat(450, 300, 140, 0.4, "o", at=90, vibrato=60)])],
          [[*cried, burst(300, 0.4, 2200, cutEnd=300, ring=3, at=120), *drips(4, 200, 60, 0.15)] for cried in (
              [tone(640, pitchEnd=150, ms=420, attack=8, release=260, volume=0.2, **squeak), *throat(600, 210, 460, 0.4, "a", vibrato=60)],
              [tone(500, pitchEnd=190, ms=460, attack=8, release=260, volume=0.2, **squeak), *throat(480, 700, 110, 0.4, "a"), *throat(640, 180, 380, 0.4, "a", at=110, vibrato=110)],
              [t for i, pitch in enumerate((600, 470, 350)) for t in (tone(pitch, pitchEnd=pitch * 0.6, at=i * 130, ms=120, attack=8, release=80, volume=0.2, **squeak), *throat(pitch, pitch * 0.7, 150, 0.4, "a", at=i * 130))])],
          [burst(60, 0.5, 1400, cutEnd=500, ring=6, above=300, at=12), grains(3, 15, 13, 0.9, 3700, ring=5, above=1700, at=8)])
    cry("sfx_mossling_bite", [knock(900, 40, 0.9), knock(620, 50, 0.9, at=65), tone(260, pitchEnd=120, ms=150, shape="Saw", cut=900, ring=3, drive=2, volume=0.3)], "action", count=3)
    # An old trunk: wood that creaks and breaks.
    creak = {"shape": "Saw", "ring": 6, "drive": 1, "vibrato": 90}
    beast("stumper", 64, 1,
          [tone(95, pitchEnd=62, ms=240, attack=10, release=170, cut=520, cutEnd=300, volume=0.3, **creak), *throat(84, 62, 260, 0.4, "o", drive=2), knock(240, 90, 0.6)],
          [tone(110, pitchEnd=38, ms=800, attack=10, release=500, cut=620, cutEnd=200, volume=0.3, **creak), *throat(96, 48, 900, 0.4, "a", drive=2), knock(180, 160, 0.9, at=420), grains(6, 61, 50, 0.5, 2400, at=440, ring=5, above=400), thump(80, 40, 500, 0.35, at=560)],
          [knock(640, 70, 1.6), grains(3, 27, 24, 0.8, 2700, ring=5, above=900, at=10)])
    cry("sfx_stumper_charge", [thump(95, 58, 100, 0.15, repeat=4, every=112), burst(80, 0.9, 2400, repeat=4, every=112, above=350), knock(560, 70, 1.0, repeat=4, every=112), *throat(92, 150, 460, 0.5, "a", above=250, drive=3)], "warning", count=2)
    cry("sfx_stumper_dazed", [t for i in range(5) for t in (tone(900, pitchEnd=1150, at=i * 260, ms=190, attack=50, release=130, vibrato=80, volume=0.25), knock(520, 50, 0.25, at=i * 260 + 120))], "action", count=1)
    # Dust and paper wings.
    flutter = {"above": 700, "ring": 2}
    beast("moth", 0, 0,
          [grains(5, 24, 26, 0.6, 3600, **flutter), tone(1900, pitchEnd=1350, ms=130, ratio=1.5, bend=1.5, attack=4, release=90, volume=0.2)],
          [grains(12, 33, 30, 0.6, 2900, **flutter), tone(1800, pitchEnd=500, ms=480, ratio=1.5, bend=2.0, attack=6, release=340, volume=0.2), swish(60, 420, 3000, 700, 0.3, at=150)])
    cry("sfx_moth_dive", [grains(8, 21, 24, 0.5, 3200, **flutter), swish(40, 260, 900, 3400, 0.5)], "action", count=3)
    # Cold and wet, with a bony mouth.
    beast("pike", 0, 0,
          [burst(130, 0.7, 1300, cutEnd=420, ring=5, above=300), knock(1100, 40, 0.6), *throat(300, 170, 120, 0.2, "u")],
          [burst(280, 0.7, 1500, cutEnd=250, ring=5, above=200), knock(1000, 40, 0.7, repeat=3, every=90), *throat(260, 80, 400, 0.25, "o"), *drips(6, 180, 55, 0.2)])
    # A machine of plates and chains.
    plates = {"ratio": 1.41, "bend": 3.2}
    beast("keeper", 52, 1.6,
          [ringing(196, 480, 0.35, **plates), ringing(277, 380, 0.2, at=15, **plates), tone(70, pitchEnd=52, ms=260, shape="Square", cut=900, ring=3, above=250, drive=2, volume=0.3, release=180), knock(820, 60, 0.8)],
          [*(ringing(pitch, 1500, 0.25, at=at, **plates) for pitch, at in ((196, 0), (147, 260), (98, 620))), grains(11, 83, 60, 0.35, 3400, at=200, ring=8, above=900),
           tone(90, pitchEnd=24, ms=1500, shape="Square", cut=1600, cutEnd=350, above=200, drive=2, volume=0.3, release=900)],
          [ringing(294, 260, 0.25, at=8, **plates)])
    cry("sfx_keeper_charge", [ringing(pitch, 240, 0.3, at=i * 110, **plates) for i, pitch in enumerate((131, 147, 165, 185))] + [tone(65, pitchEnd=130, ms=480, shape="Saw", cut=2400, drive=2, above=350, volume=0.35, release=80)], "warning", count=2)
    cry("sfx_keeper_dazed", [grains(16, 80, 40, 0.4, 2600, ring=10, above=900), ringing(392, 900, 0.12, repeat=2, every=600, **plates)], "action", count=1)
    # Weather that has a will.
    spark = {"shape": "Saw", "drive": 4, "above": 500, "vibrato": 400}
    beast("storm", 0, 0,
          [grains(6, 17, 22, 0.7, 8000, above=2200), tone(160, pitchEnd=90, ms=220, cut=2600, volume=0.25, release=160, **spark), *throat(120, 85, 260, 0.3, "o")],
          [thump(80, 34, 1700, 0.35), burst(1500, 0.8, 2600, cutEnd=240, above=120, drive=3), grains(24, 51, 26, 0.5, 9000, above=2500), *throat(130, 45, 1300, 0.35, "o", vibrato=60)])
    cry("sfx_storm_charge", [swish(300, 520, 300, 3800, 0.6), tone(110, pitchEnd=330, ms=480, cut=3000, volume=0.2, attack=120, release=60, **spark), grains(14, 33, 18, 0.4, 9000, above=3000)], "warning", count=2)
    # Seven looks of the trap long.
    sheet.cue("sfx_trap_electric_charge_lp", [tone(95, pitchEnd=380, ms=700, attack=60, release=50, cut=900, cutEnd=4200, volume=0.25, **spark), grains(16, 43, 24, 0.5, 8000, above=2600)], "warning", count=3)
    # Dry legs, and a silk that sings.
    hiss = {"ratio": 0.27, "bend": 5.0}
    cry("sfx_spider_thread", [swish(25, 190, 4800, 1500, 0.6), tone(1500, pitchEnd=380, shape="Triangle", volume=0.25, **fading(170))], "action", count=3)
    sheet.cue("sfx_spider_reel", [knock(760, 45, 0.5, repeat=16, every=150), tone(150, pitchEnd=230, ms=2400, shape="Saw", cut=700, ring=4, attack=60, release=200, volume=0.2)], "action")
    cry("sfx_spider_torn", [tone(700, shape="Pluck", volume=0.9, **fading(300)), tone(780, pitchEnd=1900, volume=0.3, **fading(110)), burst(60, 0.4, 7000, above=2000)], "action", count=3)
    beast("spider", 420, 0.05,
          [tone(1240, pitchEnd=820, ms=150, attack=4, release=110, volume=0.3, **hiss), grains(3, 34, 24, 0.5, 3600, ring=6, above=1400)],
          [tone(1150, pitchEnd=240, ms=560, attack=4, release=380, volume=0.3, **hiss), grains(10, 58, 26, 0.5, 3000, at=120, ring=6, above=1200)],
          [grains(4, 24, 9, 1.0, 4700, ring=8, above=2300, at=6)])
    cry("sfx_splash", [burst(420, 0.8, 3200, cutEnd=500, ring=1), thump(210, 70, 160, 0.5), *drips(9, 120, 45, 0.16)], "action", count=4)
    # A wet throat.
    croak = {"drive": 1.5, "vibrato": 40}
    cry("sfx_toad_fill", [t for i in range(4) for t in throat(90 + i * 22, 125 + i * 30, 120, 0.35, "o", at=i * 115, **croak)], "warning", count=2)
    cry("sfx_toad_spit", [burst(110, 0.7, 1700, cutEnd=500, ring=3), tone(320, pitchEnd=120, volume=0.4, **fading(150)), *drips(3, 60, 40, 0.2)], "action", count=3)
    cry("sfx_toad_splash", [burst(260, 0.7, 2200, cutEnd=400, ring=2), thump(160, 70, 120, 0.3), *drips(5, 70, 45, 0.2)], "action", count=4)
    beast("toad", 170, 0.4, [throat(210, 120, 190, 0.4, "a", **croak), throat(150, 250, 160, 0.4, "o", **croak), [*throat(190, 170, 80, 0.4, "a", **croak), *throat(170, 110, 130, 0.4, "a", at=95, **croak)]],
          [*throat(240, 70, 560, 0.4, "o", **croak), burst(240, 0.5, 1500, cutEnd=300, ring=3, above=200, at=330)],
          [burst(60, 0.8, 2400, cutEnd=700, ring=4, above=600, at=8)])
    # A skin full of air: it swells quicker and higher, until it is too late.
    beast("puff", 210, 0.1, [swish(12, 150, 2600, 900, 0.7), tone(430, pitchEnd=230, ms=140, attack=8, release=90, shape="Triangle", vibrato=80, volume=0.35)], None,
          [swish(14, 80, 1500, 700, 0.8)])
    cry("sfx_puff_swell", [t for i, at in enumerate((60, 420, 720, 940, 1100, 1210)) for t in (
        tone(170 + i * 45, pitchEnd=250 + i * 62, at=at, ms=130, attack=20, release=90, shape="Triangle", volume=0.3 + i * 0.05), swish(50, 120, 500, 1500, 0.3, at=at))], "warning", count=1)
    cry("sfx_puff_burst", [thump(120, 34, 460, 0.7), burst(560, 0.9, 2600, cutEnd=240, drive=2), grains(10, 37, 40, 0.3, 3600, at=90, above=900)], "blow", count=3, room=0.2)
    # The lid of a lamp, and who lives under it.
    lid = {"ratio": 2.76, "bend": 2.4}
    beast("shell", 90, 0.9, [ringing(740, 280, 0.3, **lid), *throat(160, 95, 180, 0.35, "u")],
          [*(ringing(pitch, 700, 0.25, at=at, **lid) for pitch, at in ((740, 0), (494, 250), (330, 560))), *throat(170, 55, 700, 0.3, "u")],
          [ringing(880, 90, 0.12, **lid), knock(520, 50, 0.9)])
    cry("sfx_shell_clang", [ringing(620, 420, 0.4, **lid), ringing(890, 260, 0.2, at=8, **lid), knock(1500, 30, 0.5)])
    cry("sfx_shell_bash", [swish(40, 90, 400, 1400, 0.4), thump(82, 40, 260, 0.6, at=50), ringing(310, 620, 0.4, at=50, **lid)], "action", count=3)
    # Wings that hum.
    beast("mender", 0, 0, [ringing(hertz("B5"), 260, 0.3, ratio=1.0, bend=2.2), grains(4, 22, 24, 0.5, 4200, **flutter)],
          [*(ringing(hertz(note), 420, 0.25, at=at, ratio=1.0, bend=1.6) for note, at in (("B5", 0), ("G5", 150), ("D#5", 320))), grains(9, 41, 30, 0.4, 3400, **flutter)])
    cry("sfx_mender_hum", [ringing(hertz(note), 900, 0.25, at=i * 320, ratio=1.0, bend=0.6, attack=160) for i, note in enumerate(("E5", "G5", "B5"))], "action", count=1)
    # Mud, and hands in it.
    beast("snatcher", 110, 0.3, [burst(180, 0.8, 700, cutEnd=1600, ring=6, above=260), *throat(120, 200, 170, 0.3, "u")],
          [burst(620, 0.8, 1500, cutEnd=250, ring=6, above=200), *throat(200, 60, 620, 0.3, "u"), *drips(7, 250, 60, 0.2)],
          [burst(110, 0.9, 500, cutEnd=1300, ring=6, above=260)])
    cry("sfx_snatch", [burst(320, 0.8, 900, cutEnd=260, ring=3), thump(70, 130, 180, 0.5), *drips(5, 90, 50, 0.2)], "action", count=3)
    # Cloth without anybody in it.
    cloth = {"above": 300, "ring": 1.6}
    cry("sfx_gloom_sink", [swish(420, 640, 1400, 260, 0.5), *throat(300, 120, 620, 0.2, "u", vibrato=30)], "warning", count=2)
    cry("sfx_gloom_maul", [swish(40, 190, 900, 4200, 0.7), *throat(190, 90, 240, 0.3, "a")], "action", count=3)
    cry("sfx_gloom_hurt", [*throat(420, 610, 220, 0.3, "i", vibrato=50), burst(120, 0.3, 1500, **cloth)])
    cry("sfx_gloom_dead", [*throat(520, 70, 900, 0.3, "u", vibrato=40), swish(120, 800, 1800, 220, 0.5)], "death", count=2, room=0.2)
    # An eye of glass, and the great one of the tower.
    beast("watcher", 0, 0, [ringing(1320, 240, 0.3, ratio=1.5, bend=2.6), knock(1800, 24, 0.7)],
          [ringing(1320, 300, 0.3, ratio=1.5, bend=2.6), grains(12, 43, 70, 0.5, 7500, at=60, ring=6, above=2600), ringing(660, 800, 0.15, at=140, ratio=1.41, bend=2.0)])
    beast("beacon", 0, 0, [ringing(262, 480, 0.35, **lid), knock(1150, 40, 0.7), ringing(1050, 200, 0.1, at=10, ratio=1.5, bend=2.6)],
          [*(ringing(pitch, 1600, 0.25, at=at, **lid) for pitch, at in ((262, 0), (196, 300), (131, 700))), grains(26, 57, 90, 0.45, 6500, at=120, ring=6, above=2000), thump(90, 36, 900, 0.4, at=900)])
    cry("sfx_watcher_look", [ringing(660, 900, 0.2, ratio=1.5, bend=1.0, attack=300), ringing(1320, 180, 0.3, at=760, ratio=1.5, bend=1.2)], "warning", count=1)
    cry("sfx_watcher_beam", [tone(196, pitchEnd=240, ms=1300, cut=2400, volume=0.3, attack=10, release=200, **spark), burst(1300, 0.2, 7000, above=2500)], "action", count=1)
    # An old willow.
    cry("sfx_willow_hurt", [tone(150, pitchEnd=88, ms=330, attack=12, release=230, cut=900, cutEnd=420, volume=0.4, **creak), knock(520, 80, 0.7), grains(5, 31, 60, 0.3, 5200, at=30, above=2200)])
    cry("sfx_willow_creak", [t for i in range(4) for t in (tone(80 + i * 11, pitchEnd=64 + i * 18, at=i * 170, ms=260, attack=40, release=180, cut=560, volume=0.4, **creak), knock(260 + i * 40, 80, 0.3, at=i * 170 + 90))], "warning", count=2)
    cry("sfx_willow_wake", [thump(64, 30, 1500, 0.3), *throat(104, 196, 1400, 0.5, "o", at=250, vibrato=40, drive=3, above=250), grains(12, 96, 50, 0.5, 1500, at=300, ring=6, above=400)], "warning", count=1, room=0.2)
    cry("sfx_willow_give", [ringing(hertz(note), 2200, 0.22, at=i * 170, ratio=1.0, bend=0.5, attack=90) for i, note in enumerate(("E4", "B4", "E5", "G#5", "B5"))], "event", count=1, room=0.25)
    # A hoarse bird that is quick once it moves, and something that is all mouth.
    hoarse = {"drive": 4, "vibrato": 30}
    cry("sfx_heron_watch", [*throat(150, 235, 420, 0.35, "a", **hoarse), ringing(880, 900, 0.15, at=480, ratio=1.5, bend=1.0, attack=220)], "warning", count=2)
    cry("sfx_heron_stab", [swish(30, 110, 900, 5200, 0.8), knock(1300, 40, 0.7, at=120)], "action", count=3)
    beast("heron", 300, 0.2, [*throat(520, 300, 200, 0.35, "a", **hoarse), knock(1500, 24, 0.7, at=90)],
          [*throat(430, 90, 900, 0.3, "a", **hoarse), grains(8, 90, 40, 0.3, 3000, at=300, above=700)],
          [knock(1150, 30, 1.3), knock(1700, 18, 0.8, at=26)])
    cry("sfx_leech_leap", [burst(90, 0.6, 1500, cutEnd=500, ring=4), tone(300, pitchEnd=760, volume=0.3, **fading(190))], "action", count=3)
    cry("sfx_leech_drink", [t for i in range(9) for t in (tone(420, pitchEnd=170, at=i * 250, ms=150, attack=20, release=110, volume=0.4, drive=1), burst(60, 0.9, 1800, cutEnd=600, at=i * 250 + 110, ring=4, above=300))], "action", count=1)
    beast("leech", 150, 0.3, [burst(130, 0.7, 1400, cutEnd=400, ring=4), tone(480, pitchEnd=190, volume=0.3, **fading(150))],
          [burst(500, 0.8, 2600, cutEnd=350, ring=8, above=300), tone(520, pitchEnd=120, ms=480, attack=10, release=260, volume=0.25), *drips(6, 260, 50, 0.2)],
          [burst(90, 0.9, 650, cutEnd=1900, ring=7, above=320)])
    # Silk has made it hoarse.
    beast("weaver", 330, 0.2, [tone(760, pitchEnd=1120, ms=190, attack=5, release=130, volume=0.3, **hiss), grains(4, 30, 26, 0.5, 2600, ring=6, above=900)],
          [tone(900, pitchEnd=170, ms=760, attack=5, release=480, volume=0.3, **hiss), tone(420, shape="Pluck", at=380, volume=0.9, **fading(420)), grains(12, 52, 30, 0.5, 2400, at=100, ring=6, above=900)])
    # Steel that has lain in the lake.
    beast("captain", 75, 1, [ringing(392, 240, 0.25, **plates), *throat(98, 80, 240, 0.45, "o", drive=3, above=220)],
          [*throat(118, 38, 1200, 0.45, "o", drive=3, above=220), ringing(294, 900, 0.2, at=60, **plates), ringing(196, 1100, 0.2, at=760, **plates), *drips(9, 300, 90, 0.15)],
          [ringing(523, 90, 0.1, **plates), knock(700, 40, 1.0)])
    # What several do; only heroes sound like heroes.
    cry("sfx_foe_swing", [swish(40, 210, 500, 2600, 0.7), ringing(660, 260, 0.06, at=40, ratio=1.41, bend=2.0)], "action", count=3)
    cry("sfx_foe_rush", [swish(45, 320, 2400, 380, 0.8), thump(150, 80, 160, 0.2)], "action", count=3)
    cry("sfx_foe_slam", [swish(50, 160, 420, 1500, 0.6), *heft(1.4, 0.4, at=40), thump(110, 48, 260, 0.3, at=40)], "action", count=3)
    sheet.write()


for make in (interface, battles, hero, monsters):
    make()
