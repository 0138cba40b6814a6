"""How heroes move. They share their bones and most of their moves, but for what they hold and how they strike with it."""

from bones import curve, move, strike, turn

BONES = {'root': (None, 0, -0.08),  # actors stand a little above the ground, their feet don't
         'legBack': ('root', 0.09, 0.6), 'legFront': ('root', -0.08, 0.6), 'body': ('root', 0, 0.56), 'skirt': ('body', 0, 0.4),
         'cape': ('body', 0.06, 0.84, -85), 'head': ('body', 0, 0.84), 'armBack': ('body', 0.1, 0.78), 'armFront': ('body', -0.05, 0.78),
         'weaponBack': ('armBack', 0, -0.52), 'weapon': ('armFront', 0, -0.52),
         # These two swing behind the animation: NAME.json beside the skeleton. What swings points to the next bone with its x axis.
         'hem': ('cape', 0.7, 0)}
DARK, REST = 1.2, 60  # seconds until the light of a fallen hero is gone, and how long he lies there


# A leg while one runs: as long as it stands, it goes back as fast as the ground does; then it is bent and comes forward. Times are
# shares of two steps, with the angle and how long it is.
STRIDE = (0, -48, 1), (0.17, -1, 1), (0.34, 46, 1), (0.5, 56, 0.86), (0.68, 4, 0.64), (0.88, -56, 0.88)


def running(pace, late=0):
    keys = sorted(((time + late) % 1, angle, long) for time, angle, long in STRIDE)
    keys = [(time * pace, *how) for time, *how in (*keys, (1, *keys[0][1:]))]
    return {**turn(*((time, angle) for time, angle, _ in keys), loops=True), **move('scaleY', *((time, long) for time, _, long in keys), loops=True)}


def stretch(*keys):
    """Taller and slimmer, or the other way round: (time, height)."""
    return {**move('scaleY', *keys), **move('scaleX', *((time, 1 - 0.7 * (high - 1)) for time, high in keys))}


def moves(hold=0, free=1, tilt=None, over=False, hits=(0.12, 0.18, 0.12), skirt=0.5, depth=0.26, slide=0, pace=0.42, guard=0.8):
    """The front arm is held at an angle and swings more or less freely; what it carries keeps its tilt, if it has one. Long weapons
    strike from above. `hits` says when blows land, a moment before they
    are felt: time stops there. `skirt` how long what hangs from the belt is, `depth` how high
    the middle of who lies on his back, `slide` how far the hand goes down a staff, `pace` how long two steps take, `guard` how long
    he waits for a blow."""
    def carry(*keys, loops=False):
        keys = [(time, hold + free * angle) for time, angle in keys]
        return {'armFront': turn(*keys, loops=loops)} | ({} if tilt is None else {'weapon': turn(*((time, tilt - angle) for time, angle in keys), loops=loops)})

    def sink(*keys):
        """Towards the ground, without the coat in it."""
        return move('y', *keys), move('scaleY', *((time, 1 + min(0, deep) / skirt) for time, deep in keys))

    def seen(start, end):
        """What strikes is another picture, as long as the arm points at the foe."""
        return () if over else ({'weapon': {'attachments': [{'time': 0, 'attachment': 'weapon'}, {'time': start, 'attachment': 'strike'},
                                                            {'time': end, 'attachment': 'weapon'}]}},)

    def blow(dur, hit, back, end, lean=14):
        """Drawn back, through, held, and home."""
        rest = 0 if tilt is None else tilt - hold
        return dur, {'root': move('x', (0, 0), (hit * 0.6, 0.05, 0, 0), (hit + 0.02, -0.12, 0, 0), (0.32, -0.09), (dur, 0)), 'armFront': strike(hold, back, hit, end, dur), 'armBack': turn((0, 0), (hit * 0.6, -20), (hit + 0.02, 46), (0.32, 40), (dur, 0)),
                     'body': turn((0, 0), (hit * 0.6, -lean * 0.8, 0, 0), (hit + 0.02, lean * 1.1, 0, 0), (hit + 0.08, lean), (0.32, lean), (dur, 0)),
                     'head': turn((0, 0), (hit * 0.6, lean * 0.5), (hit + 0.06, -lean * 0.6), (dur, 0)),
                     'legFront': turn((0, 0), (hit, -30), (0.32, -28), (dur, 0)), 'legBack': turn((0, 0), (hit, 26), (0.32, 24), (dur, 0)),
                     'skirt': turn((0, 0), (hit * 0.6, 8), (hit + 0.08, -lean), (dur, 0)),
                     'weapon': turn((0, rest), (hit * 0.6, 60 if over else 0), (hit, 90, 0, 0), (0.32, 90), (dur, rest)),
                     'cape': turn((0, 0), (0.25, 26), (dur, 4)),
                     **({'grip': move('x', (0, 0), (hit, -slide), (0.32, -slide), (dur, 0))} if slide else {})}, *seen(hit - 0.01, hit + 0.2)

    def fall(*keys):
        """What he held lies beside him."""
        return {'armFront': turn(*((time, hold + (-24 - hold) * part) for time, part in keys))} | (
            {} if tilt is None else {'weapon': turn(*((time, tilt - hold + (118 - tilt + hold) * part) for time, part in keys))})

    lying, falls = fall((0, 1)), fall((0, 0), (0.15, 0), (0.42, 1))
    low, folded = sink((0, -0.26))
    landed, creased = sink((0, -0.2), (0.12, 0))
    yields = guard - 0.1
    braced, gathered = sink((0, -0.08), (yields, -0.08), (guard, 0))
    back = -196 if over else 80
    return {
        'stand': (1.6, {'body': move('y', (0, 0), (0.8, -0.05), (1.6, 0)), 'head': move('y', (0, 0), (0.4, 0.014), (0.8, 0), (1.2, -0.014), (1.6, 0), loops=True),
                        'skirt': move('scaleY', (0, 1), (0.8, 1 - 0.05 / skirt), (1.6, 1)), **carry((0, -8), (0.9, -3), (1.6, -8)),
                        'armBack': turn((0, 8), (0.9, 3), (1.6, 8)), 'cape': turn((0, 2), (0.9, 7), (1.6, 2))}),
        'run': (pace, {'legFront': running(pace), 'legBack': running(pace, 0.5),
                       'root': move('y', *((pace * time, high) for time, high in ((0, 0.05), (0.17, -0.02), (0.42, 0.08), (0.67, -0.02), (0.92, 0.08), (1, 0.05))), loops=True),
                       **carry((0, 38), (pace / 2, -40), (pace, 38)), 'armBack': turn((0, -40), (pace / 2, 38), (pace, -40)),
                       'body': turn(*((pace * time, lean) for time, lean in ((0, 14), (0.17, 17), (0.42, 12), (0.67, 17), (0.92, 12), (1, 14))), loops=True),
                       'head': turn(*((pace * time, lean) for time, lean in ((0, -9), (0.25, -12), (0.5, -6), (0.75, -12), (1, -9))), loops=True),
                       'skirt': turn(*((pace * time, lean) for time, lean in ((0, 0), (0.25, 7), (0.5, 0), (0.75, 7), (1, 0)))),
                       'cape': turn(*((pace * time, lean) for time, lean in ((0, 36), (0.25, 44), (0.5, 36), (0.75, 44), (1, 36))))}),
        'squat': (0.8, {'body': {**low, **turn((0, 10), (0.4, 13), (0.8, 10))}, 'head': turn((0, 0), (0.45, 5), (0.8, 0)), 'skirt': folded, 'legFront': turn((0, -56)), 'legBack': turn((0, 50)), **carry((0, -10))}),
        # Stretched as he leaves the ground, then with his knees up.
        'jump': (0.5, {'root': stretch((0, 1.14), (0.14, 1.05), (0.34, 0.97), (0.5, 1)), 'legFront': {**turn((0, 8), (0.12, -30), (0.3, -62), (0.5, -40)), **move('scaleY', (0, 1.05), (0.3, 0.72), (0.5, 0.85))},
                       'legBack': {**turn((0, 24), (0.12, 40), (0.3, 14), (0.5, 20)), **move('scaleY', (0, 1.05), (0.3, 0.8), (0.5, 0.9))},
                       'body': turn((0, 6), (0.3, -4), (0.5, 0)), 'head': turn((0, -14), (0.3, 4), (0.5, 6)), **carry((0, -60), (0.12, -110), (0.5, -90)), 'armBack': turn((0, -20), (0.14, 50), (0.5, 74)),
                       'skirt': turn((0, 0), (0.2, 8)), 'cape': turn((0, -14), (0.2, -4), (0.5, 40))}),
        'drop': (0.8, {'legFront': turn((0, -30), (0.2, -18), (0.4, -30), (0.6, -18), (0.8, -30)), 'legBack': turn((0, 26), (0.2, 12), (0.4, 26), (0.6, 12), (0.8, 26)), **carry((0, -70), (0.4, -82), (0.8, -70)),
                       'armBack': turn((0, 80), (0.2, 96), (0.4, 80), (0.6, 96), (0.8, 80)), 'head': turn((0, 8)),
                       'cape': turn((0, 60), (0.4, 72), (0.8, 60))}),
        'dropend': (0.12, {'root': stretch((0, 0.88), (0.12, 1)), 'body': landed, 'skirt': creased, 'legFront': turn((0, -40), (0.12, 0)), 'legBack': turn((0, 36), (0.12, 0)), **carry((0, -40), (0.12, -8))}),
        'dash': (0.25, {'body': turn((0, 20), (0.05, 38)), 'head': turn((0, -14)), 'legFront': turn((0, -64)), 'legBack': turn((0, 66)), **carry((0, 70)),
                        'armBack': turn((0, 84)), 'skirt': turn((0, 10)), 'cape': turn((0, 58))}),
        'attack1': blow(0.45, hits[0], back, -94),
        'attack2': blow(0.55, hits[1], -200, -86 if over and not slide else -96, 20),
        'attack3': blow(0.6, hits[2], back + 20, -98, 22),
        'skill': (0.7, {'armFront': strike(hold, 60, 0.3, -92, 0.7, 0.6), 'armBack': turn((0, 0), (0.32, -80), (0.7, 0)), 'body': turn((0, -10), (0.32, 8), (0.7, 0)),
                        'cape': turn((0, 0), (0.35, 40), (0.7, 4)), 'weapon': turn((0, 0), (0.26, 86), (0.6, 84), (0.7, 0))}, *seen(0.28, 0.6)),
        'guard': (guard, {'armFront': turn((0, -96), (0.05, -78), (yields, -74), (guard, hold)), 'armBack': turn((0, -60), (yields, -56), (guard, 0)),
                        'body': {**turn((0, -8), (yields, -6), (guard, 0)), **braced}, 'skirt': gathered,
                        'legFront': turn((0, -24), (yields, -24), (guard, 0)), 'legBack': turn((0, 26), (yields, 26), (guard, 0)),
                        'weapon': turn((0, -20), (yields, -20), (guard, 0)), 'cape': turn((0, 12), (guard, 4))}),
        'hurt': (0.25, {'root': stretch((0, 0.93), (0.08, 1.02), (0.25, 1)), 'legFront': turn((0, -26), (0.25, 0)), 'legBack': turn((0, 30), (0.25, 0)), 'body': turn((0, -22), (0.25, 0)), 'head': turn((0, -8), (0.05, -20), (0.25, 0)), **carry((0, -40), (0.25, 0)), 'armBack': turn((0, -50), (0.25, 0))}),
        'push_back': (0.6, {'body': turn((0, -30), (0.3, -50)), 'legFront': turn((0, -50)), 'legBack': turn((0, -20)), **carry((0, -70)), 'cape': turn((0, -20))}),
        'knockdown': (0.5, {'root': {**turn((0, -84)), **move('x', (0, -0.8)), **move('y', (0, depth))}, **lying, 'armBack': turn((0, -150))}),
        'dead': (REST, {'root': {**turn((0, 0), (0.14, 7), (0.38, -84, -500, 0), (0.46, -78), (0.55, -84)), **move('x', (0, 0), (0.38, -0.8)),
                                 **move('y', (0, 0), (0.38, depth))},
                        'body': turn((0, 0), (0.14, 12), (0.38, 0)), 'head': turn((0, 0), (0.2, 18), (0.42, -8), (0.6, 0)), **falls,
                        'armBack': turn((0, 0), (0.2, 60), (0.42, -150)), 'glow': dim()}, {'head': {'attachments': [{'time': 0.3, 'attachment': 'faint'}]}}),
    }


def in_air(blow):
    """The same blow with nothing underfoot: stretched, the knees up, and what hangs from the shoulders is left behind."""
    dur, parts, *looks = blow
    return dur, parts | {'root': stretch((0, 0.94), (0.14, 1.07), (dur, 1)), 'armBack': turn((0, 40), (0.14, 118), (dur, 80)), 'cape': turn((0, 24), (0.18, 74), (dur, 52)),
                         'skirt': turn((0, -6), (0.16, 16), (dur, 6)), 'legFront': {**turn((0, -40), (0.14, -72), (dur, -44)), **move('scaleY', (0, 0.9), (0.14, 0.72), (dur, 0.85))},
                         'legBack': {**turn((0, 10), (0.14, 48), (dur, 22)), **move('scaleY', (0, 0.95), (0.14, 0.78), (dur, 0.9))}}, *looks


def dim():
    """It flares up once more, and shrinks to nothing."""
    size = curve((0, 1), (0.15, 1.25), (0.9, 0.3), (DARK, 0))
    return {'scaleX': size, 'scaleY': size}
