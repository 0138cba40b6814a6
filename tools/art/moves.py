"""How heroes move. They share their bones and most of their moves, but for what they hold and how they strike with it."""

from bones import curve, move, strike, turn

BONES = {'root': (None, 0, -0.08),  # actors stand a little above the ground, their feet don't
         'legBack': ('root', 0.09, 0.6), 'legFront': ('root', -0.08, 0.6), 'body': ('root', 0, 0.56), 'skirt': ('body', 0, 0.4),
         'cape': ('body', 0.06, 0.84, -85), 'head': ('body', 0, 0.84), 'armBack': ('body', 0.1, 0.78), 'armFront': ('body', -0.05, 0.78),
         'weaponBack': ('armBack', 0, -0.52), 'weapon': ('armFront', 0, -0.52),
         # These two swing behind the animation: NAME.json beside the skeleton. What swings points to the next bone with its x axis.
         'hem': ('cape', 0.7, 0)}
DARK, REST = 1.2, 60  # seconds until the light of a fallen hero is gone, and how long he lies there


def moves(hold=0, free=1, tilt=None, over=False, hits=(0.12, 0.18, 0.12), skirt=0.5, depth=0.26, slide=0):
    """The front arm is held at an angle and swings more or less freely; what it carries keeps its tilt, if it has one. Long weapons
    strike from above. `hits` says when blows land, a moment before they
    are felt: time stops there. `skirt` how long what hangs from the belt is, `depth` how high
    the middle of who lies on his back, `slide` how far the hand goes down a staff."""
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
        return dur, {'armFront': strike(hold, back, hit, end, dur), 'armBack': turn((0, 0), (hit * 0.6, -20), (hit + 0.02, 46), (0.32, 40), (dur, 0)),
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
    braced, gathered = sink((0, -0.08), (0.7, -0.08), (0.8, 0))
    back = -196 if over else 80
    return {
        'stand': (1.6, {'body': move('y', (0, 0), (0.8, -0.05), (1.6, 0)), 'head': move('y', (0, 0), (0.4, 0.014), (0.8, 0), (1.2, -0.014), (1.6, 0), loops=True),
                        'skirt': move('scaleY', (0, 1), (0.8, 1 - 0.05 / skirt), (1.6, 1)), **carry((0, -8), (0.9, -3), (1.6, -8)),
                        'armBack': turn((0, 8), (0.9, 3), (1.6, 8)), 'cape': turn((0, 2), (0.9, 7), (1.6, 2))}),
        'run': (0.6, {'legFront': turn((0, -44), (0.3, 42), (0.6, -44)), 'legBack': turn((0, 42), (0.3, -44), (0.6, 42)),
                      **carry((0, 38), (0.3, -40), (0.6, 38)), 'armBack': turn((0, -40), (0.3, 38), (0.6, -40)),
                      'body': {**turn((0, 12), (0.15, 15), (0.3, 12), (0.45, 15), (0.6, 12)), **move('y', (0, -0.02), (0.15, 0.06), (0.3, -0.02), (0.45, 0.06), (0.6, -0.02))},
                      'head': turn((0, -7), (0.08, -5), (0.23, -10), (0.38, -5), (0.53, -10), (0.6, -7), loops=True),
                      'skirt': turn((0, -2), (0.15, 6), (0.3, -2), (0.45, 6), (0.6, -2)), 'cape': turn((0, 34), (0.15, 42), (0.3, 34), (0.45, 42), (0.6, 34))}),
        'squat': (0.8, {'body': {**low, **turn((0, 10))}, 'skirt': folded, 'legFront': turn((0, -56)), 'legBack': turn((0, 50)), **carry((0, -10))}),
        'jump': (0.5, {'legFront': turn((0, -20), (0.1, -50)), 'legBack': turn((0, 22)), **carry((0, -60), (0.12, -110)), 'armBack': turn((0, 60)),
                       'skirt': turn((0, 0), (0.2, 8)), 'cape': turn((0, -6))}),
        'drop': (0.8, {'legFront': turn((0, -18)), 'legBack': turn((0, 14)), **carry((0, -70)), 'armBack': turn((0, 80)),
                       'cape': turn((0, 60), (0.4, 72), (0.8, 60))}),
        'dropend': (0.12, {'body': landed, 'skirt': creased, 'legFront': turn((0, -40), (0.12, 0)), 'legBack': turn((0, 36), (0.12, 0)), **carry((0, -40), (0.12, -8))}),
        'dash': (0.25, {'body': turn((0, 20), (0.05, 38)), 'head': turn((0, -14)), 'legFront': turn((0, -64)), 'legBack': turn((0, 66)), **carry((0, 70)),
                        'armBack': turn((0, 84)), 'skirt': turn((0, 10)), 'cape': turn((0, 58))}),
        'attack1': blow(0.45, hits[0], back, -94),
        'attack2': blow(0.55, hits[1], -200, -86 if over and not slide else -96, 20),
        'attack3': blow(0.6, hits[2], back + 20, -98, 22),
        'skill': (0.7, {'armFront': strike(hold, 60, 0.3, -92, 0.7, 0.6), 'armBack': turn((0, 0), (0.32, -80), (0.7, 0)), 'body': turn((0, -10), (0.32, 8), (0.7, 0)),
                        'cape': turn((0, 0), (0.35, 40), (0.7, 4)), 'weapon': turn((0, 0), (0.26, 86), (0.6, 84), (0.7, 0))}, *seen(0.28, 0.6)),
        'guard': (0.8, {'armFront': turn((0, -96), (0.05, -78), (0.7, -74), (0.8, hold)), 'armBack': turn((0, -60), (0.7, -56), (0.8, 0)),
                        'body': {**turn((0, -8), (0.7, -6), (0.8, 0)), **braced}, 'skirt': gathered,
                        'legFront': turn((0, -24), (0.7, -24), (0.8, 0)), 'legBack': turn((0, 26), (0.7, 26), (0.8, 0)),
                        'weapon': turn((0, -20), (0.7, -20), (0.8, 0)), 'cape': turn((0, 12), (0.8, 4))}),
        'hurt': (0.25, {'body': turn((0, -22), (0.25, 0)), 'head': turn((0, -8), (0.05, -20), (0.25, 0)), **carry((0, -40), (0.25, 0)), 'armBack': turn((0, -50), (0.25, 0))}),
        'push_back': (0.6, {'body': turn((0, -30), (0.3, -50)), 'legFront': turn((0, -50)), 'legBack': turn((0, -20)), **carry((0, -70)), 'cape': turn((0, -20))}),
        'knockdown': (0.5, {'root': {**turn((0, -84)), **move('x', (0, -0.8)), **move('y', (0, depth))}, **lying, 'armBack': turn((0, -150))}),
        'dead': (REST, {'root': {**turn((0, 0), (0.14, 7), (0.38, -84, -500, 0), (0.46, -78), (0.55, -84)), **move('x', (0, 0), (0.38, -0.8)),
                                 **move('y', (0, 0), (0.38, depth))},
                        'body': turn((0, 0), (0.14, 12), (0.38, 0)), 'head': turn((0, 0), (0.2, 18), (0.42, -8), (0.6, 0)), **falls,
                        'armBack': turn((0, 0), (0.2, 60), (0.42, -150)), 'glow': dim()}, {'head': {'attachments': [{'time': 0.3, 'attachment': 'faint'}]}}),
    }


def dim():
    """It flares up once more, and shrinks to nothing."""
    size = curve((0, 1), (0.15, 1.25), (0.9, 0.3), (DARK, 0))
    return {'scaleX': size, 'scaleY': size}
