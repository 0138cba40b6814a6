#!/usr/bin/python3
"""Builds the rooms of the fens: stages of many shapes for each set of doors, the ways between them, and the tables that name
them. Which ones a run gets, its seed decides."""

import json
from pathlib import Path

CONTENT = Path(__file__).resolve().parents[2] / 'content'
UP, RIGHT, DOWN, LEFT = 8, 4, 2, 1  # bits of a door set
DOOR_SETS = 'None L D LD R LR RD LDR U UL UD UDL UR URL URD URDL'.split()
SIDES = {UP: 'Up', RIGHT: 'Right', DOWN: 'Down', LEFT: 'Left'}
THICK, OPEN = 2, 4  # of walls and doors, in units; a cell of a world has 2
BEYOND = {UP: 7, RIGHT: 12, DOWN: 7, LEFT: 12}
STEP = 1.8  # what the hero can jump
DEPTH, ANKLES = 0.3, 0.12  # of water that one wades through, and how high it reaches
FIGURES = {'Ambient': [0.9, 0.98, 1, 1], 'Highlight': [0.5, 0.72, 0.76, 1], 'LightInfo': [0.62, 0.95, 0, 1]}  # the moon stands over them

# What is inside of the walls, its lowest row in the floor: # earth, - a ledge, ~ water, o the lamp, + what else one finds there.
# The middle stays free where a door leads up or down.
SHAPES = {
    'Landing': """
        ....................
        ====================""",
    'Jetty': """
        ..............----..
        ....................
        .........----.......
        ....................
        ========~~~~========""",
    'Knoll': """
        ...........####.....
        ........#########...
        ====================""",
    'Room': """
        .....o........+.....
        ====================""",
    'Pools': """
        ........----........
        ....................
        ..----........----..
        ....................
        ......o......+......
        ==~~~~========~~~~==""",
    'Shelves': """
        ......--....--......
        ....................
        .---............---.
        ....................
        ...----..--..----...
        ....................
        .....o........+.....
        ====================""",
    'Hall': """
        ####################
        ####################
        ####..########..####
        .##....######....##.
        .##.....####.....##.
        ..#......##......#..
        ....................
        ....................
        ....................
        .....o........+.....
        ====================""",
    'Mounds': """
        ...##..........##...
        ..####o..##..+####..
        ====================""",
    'Grotto': """
        ####################
        #######......#######
        #####..........#####
        ###..............###
        .#................#.
        ....................
        ....................
        ....................
        ....................
        ....o..........+....
        ====================""",
    'Garden': """
        .....---....---.....
        ....................
        ....o..........+....
        ==~~============~~==""",
    'Ruin': """
        ..##............##..
        ..##............##..
        ..##............##..
        ..##............##..
        ...#............#...
        ....................
        ....................
        ....................
        ...............+....
        ....o.........###...
        ====================""",
    'Ring': """
        .---............---.
        ....................
        .....--......--.....
        ....................
        .....o........+.....
        ====================""",
    'Islands': """
        ..---....--....---..
        ....................
        .....o........+.....
        ==~~~==~~~~~~==~~~==""",
    'Deep': """
        ...----.....----............
        ............................
        .....+............o.........
        ============================""",
}
FOES = {  # in the order in which one comes through: kinds, their share of what a room is worth, how many at most
    'Landing': [(['small'], 0.6, 3)],
    'Jetty': [(['small'], 0.6, 3)],
    'Knoll': [(['small'], 0.6, 3)],
    'Room': [(['small', 'fly'], 0.6, 3), (['big', 'web', 'guard'], 0.7, 1)],
    'Pools': [(['pond'], 0.4, 2), (['web', 'fly'], 0.7, 2)],
    'Shelves': [(['fly'], 0.6, 3), (['small'], 0.4, 2)],
    'Hall': [(['small', 'pond'], 0.6, 3), (['web', 'guard'], 0.7, 1)],
    'Mounds': [(['small', 'pond'], 0.4, 2), (['big'], 0.7, 1)],
    'Ruin': [(['small', 'fly'], 0.4, 2)],
    'Ring': [(['small', 'pond'], 0.6, 3)],
    'Islands': [(['fly'], 0.4, 2)],
}
ASLEEP = {'Deep': (900021, 26)}  # who has always stood there, and where
SCENERY = {  # what, where, how large; what is smaller than 0 looks the other way. Doors tell which of them
    'Landing': [[('Hut', 15, 1)]],
    'Jetty': [[('Wreck', 15, 1)]],
    'Knoll': [[('Willow', 7, -0.9), ('Stones', 18.5, 0.7)]],
    'Room': [[('Hut', 15, 1)], [('Willow', 16, -1), ('Wreck', 6, 0.8)]],
    'Pools': [[('Wreck', 15, 1)], [('Willow', 11, 0.95)], [('Stones', 11, -0.8)]],
    'Shelves': [[('Arch', 17, 0.9)], [('Arch', 5, -1), ('Stones', 17, 0.7)]],
    'Hall': [[('Mushrooms', 17, 0.8)], [('Stones', 6, 0.9), ('Mushrooms', 18, -0.6)]],
    'Mounds': [[('Willow', 5.5, 0.9), ('Hut', 17, -0.8)], [('Stones', 5.5, 1.1), ('Willow', 18, -0.9)]],
    'Grotto': [[('Mushrooms', 4.5, 1), ('Mushrooms', 19.5, -0.8)], [('Mushrooms', 18.5, 1.1), ('Stones', 5, 0.6)]],
    'Garden': [[('Willow', 5, 1), ('Mushrooms', 17.5, 0.6)], [('Willow', 18.5, -1), ('Mushrooms', 6, 0.7)]],
    'Ruin': [[('Arch', 8, 0.8), ('Stones', 19, 0.6)], [('Arch', 17.5, -0.9)]],
    'Ring': [[('Stones', 12, 1.3)], [('Wreck', 17, 0.9), ('Stones', 6, -0.8)]],
    'Islands': [[('Wreck', 8, 0.9)], [('Arch', 16, 0.8)]],
    'Deep': [[('Arch', 10, 1.15), ('Stones', 5, 0.9), ('Willow', 17, 0.8)]],
}
LANDINGS = ['Landing', 'Jetty', 'Knoll']  # where a run begins
KINDS = {  # by the function of a room: its shapes where no ways part, and where they do
    'None': (['Room', 'Pools', 'Shelves', 'Hall', 'Mounds'], ['Room', 'Pools', 'Shelves', 'Mounds']),
    'Rest': (['Grotto', 'Garden'], []),
    'Gamble': (['Garden', 'Ruin'], []),
    'Shop': (['Ruin', 'Grotto'], []),
    'Elite': (['Ring', 'Islands'], []),
}


class Room:
    """Earth around a space, with doors: the lowest 4 units of a side, or 4 units of floor and ceiling from `shaft` on."""

    def __init__(self, name, width, height, shaft, doors, shape='', foes=(), asleep=None, scenery=(), objects=()):
        self.name, self.width, self.height, self.shaft, self.doors = name, width, height, shaft, doors
        self.foes, self.asleep, self.scenery, self.objects = foes, asleep, scenery, list(objects)
        self.shelves, self.water = set(), set()
        self.earth = {(x, y) for x in range(width) for y in range(height) if not self.is_open(x, y)}
        for y, row in enumerate(reversed(shape.split()), THICK - 1):
            if len(row) != width - 2 * THICK:
                raise ValueError(f'{name}: "{row}" should have {width - 2 * THICK} signs')
            self.paint(y, row)

    def is_open(self, x, y):
        w, h, t = self.width, self.height, THICK
        if t <= x < w - t and t <= y < h - t:
            return True
        if t <= y < t + OPEN:
            return bool(self.doors & (LEFT if x < t else RIGHT if x >= w - t else 0))
        return self.shaft <= x < self.shaft + OPEN and bool(self.doors & (DOWN if y < t else UP if y >= h - t else 0))

    def paint(self, y, row):
        for x, sign in enumerate(row, THICK):
            place = {'o': 'TransPoint', '+': 'BornPos'}.get(sign)
            if place:
                self.objects.append({'Tp': place, 'x': x + 0.5, 'y': y})
            if self.doors & (UP | DOWN) and self.shaft - 1 <= x < self.shaft + OPEN + 1:
                continue
            if sign == '#':
                self.earth.add((x, y))
            if sign == '~':
                self.water.add((x, y))
            if sign == '-':
                self.shelves.add((x, y))

    def walls(self):
        """As few rectangles as rows allow."""
        below = {}
        for y in range(self.height + 1):
            now = {run: below.pop(run, y) for run in runs(x for x in range(self.width) if (x, y) in self.earth)}
            for (x, w), bottom in below.items():
                yield x, bottom, w, y - bottom
            below = now

    def platforms(self):
        yield from self.steps()
        yield from self.ledges()

    def ledges(self):
        for row in sorted({y for _, y in self.shelves}):
            for x, w in runs(x for x, y in self.shelves if y == row):
                yield x, round(THICK + (row - THICK) / 2 * STEP, 2), w

    def steps(self):
        """Steps to a door above, and a floor over one below, with the last step under it."""
        if self.doors & DOWN:
            yield self.shaft, THICK, OPEN
            yield self.shaft + OPEN / 4, round(THICK - STEP, 2), OPEN / 2
        if self.doors & UP:
            y, side = THICK + STEP, 0
            while y < self.height:
                yield self.shaft + side * OPEN / 2, round(y, 2), OPEN / 2
                y, side = y + STEP, 1 - side

    def seen(self, x, y, w, h):
        """The earth of a wall goes on outside, up to the next room, unless a door leads there."""
        closed = lambda side, lies: BEYOND[side] * (lies and not self.doors & side)
        left, right = closed(LEFT, x == 0), closed(RIGHT, x + w == self.width)
        bottom, top = closed(DOWN, y == 0), closed(UP, y + h == self.height)
        return x - left, y - bottom, w + left + right, h + bottom + top

    def gates(self):
        for door, side in SIDES.items():
            if self.doors & door:
                along = self.shaft // 2 if door in (UP, DOWN) else THICK // 2
                yield {'CellPosAlongWall': along, 'ExitDirection': side}

    def cells(self):
        return [2 if (x, y) in self.earth else 0 for y in range(self.height) for x in range(self.width)]

    def turf(self):
        """Grass on all earth, what hangs down below it, and short moss along its sides."""
        is_earth = lambda x, y: (x, y) in self.earth
        for y in range(1, self.height):
            for ground, air, tall in ((y - 1, y, 1), (y, y - 1, -0.7)):
                for x, w in runs(x for x in range(self.width) if is_earth(x, ground) and not is_earth(x, air)):
                    yield from edge(x, y, w, tall)
        for x in range(1, self.width):
            for ground, air in ((x - 1, x), (x, x - 1)):
                for y, h in runs(y for y in range(self.height) if is_earth(ground, y) and not is_earth(air, y)):
                    yield from overgrown(x, y, y + h, air == x)

    def pools(self):
        for y in {y for _, y in self.water}:
            for x, w in runs(x for x, row in self.water if row == y):
                yield {'name': 'Pool', 'template': 'GamePlay/Map/Element/Prefab/Fens/Pool',  # its picture has 4 units
                       'transform': {'localPosition': [x + w / 2, y + 1 + ANKLES - DEPTH, -0.1], 'localScale': [w / 4, DEPTH, 1]}}

    def backdrop(self):
        """Behind who fights, with its feet in the ground."""
        for name, x, size in self.scenery:
            picture = {'$type': 'SpriteRenderer', 'sharedMaterials': ['GamePlay/Map/Art/Stage'], 'sprite': f'GamePlay/Map/Art/{name}',
                       'sortingLayerID': -1698336127}
            yield {'name': name, 'transform': {'localPosition': [x, THICK - 0.3, 2], 'localScale': [size, abs(size), 1]}, 'components': [picture]}

    def visual(self):
        def box(name, layer, x, y, w, h, more=()):
            return {'name': name, 'layer': layer, 'transform': {'localPosition': [x + w / 2, round(y + h / 2, 2), 0]},
                    'components': [{'$type': 'BoxCollider2D', 'size': [w, h]}, *more]}

        floor = {'$type': 'SpriteRenderer', 'sharedMaterials': ['GamePlay/Map/Art/Stage'], 'sprite': 'GamePlay/Map/Art/Platform',
                 'sortingLayerID': -1698336127, 'sortingOrder': 2}
        parts = [box('Wall', 10, *wall) for wall in self.walls()]
        for x, y, w in self.platforms():
            platform = box('Platform', 11, x, y - 0.2, w, 0.2, [floor])
            platform['transform']['localScale'] = [round(w / 3, 3), 1, 1]  # its picture has 3 units
            platform['components'][0]['size'][0] = 3
            parts.append(platform)
        parts += [*self.turf(), *self.pools()]
        floors = [(0, THICK, self.width), *self.platforms()]  # the camera keeps the nearest one in view
        parts += [box('CameraGround', 19, x, y - 0.2, w, 0.2, [{'$type': 'GroundPlane'}]) for x, y, w in floors]
        parts += self.backdrop()
        return {'components': [{'$type': 'MapData', 'RoleClearColors': FIGURES, 'SceneClearColors': {'Ambient': [0.52, 0.7, 0.72, 1]}}], 'children': parts}

    def spawn_points(self):
        """On dry ground, and on ledges."""
        over_shaft = range(self.shaft - 1, self.shaft + OPEN + 1) if self.doors & DOWN else ()
        for x in range(11 if self.doors == RIGHT else 5, self.width - 4, 3):  # a run begins at the left there
            if x not in over_shaft and not self.water & {(x, THICK - 1), (x - 1, THICK - 1)}:
                height = next(y for y in range(1, self.height) if not self.earth & {(x, y), (x - 1, y)})
                yield {'Pos': [x, height], 'Flags': 17}
        for x, y, w in self.ledges():
            yield {'Pos': [x + w / 2, y], 'Flags': 3}

    def mist(self):
        """It goes on through doors, and ends at walls."""
        left, right = (0 if self.doors & side else THICK + 1 for side in (LEFT, RIGHT))
        return {'RampLWidth': min(left, 2), 'LeftX': left, 'RightX': self.width - right, 'RampRWidth': min(right, 2), 'Y': THICK}

    def logic(self):
        room = {'name': 'Room', 'components': [
            {'$type': 'MapCellData', 'CellX': self.width, 'CellY': self.height, 'Walls': self.cells(), 'Objs': [
                *({'Tp': 'Platform', 'x': x + w / 2, 'y': y, 'witdh': w} for x, y, w in self.platforms()), *self.objects]},
            {'$type': 'StageBoundaryGenComp', 'GenParams': {'CellCountX': self.width // 2, 'CellCountY': self.height // 2,
                                                            'Gates': list(self.gates())},
             'SpawnPoints': list(self.spawn_points()), 'DecorateGroundGlows': [self.mist()],
             'InnerWallFills': [self.seen(*wall) for wall in self.walls()]}]}
        regions = [{'name': 'Monsters', 'transform': {'localPosition': [self.width / 2, self.height / 2, 0]}, 'components': [
            {'$type': 'SpawnRegionByPoolAndScore', 'm_width': self.width, 'm_height': self.height, 'RandCates': kinds,
             'ScoreRatioMin': share, 'ScoreRatioMax': share, 'MaxCount': most}]} for kinds, share, most in self.foes]
        return {'components': [{'$type': 'MapLogicalRoot'}], 'children': [room, *regions, *self.sleepers()]}

    def sleepers(self):
        """They are there before anybody comes, and have no mind until a script gives them one."""
        if self.asleep:
            foe, x = self.asleep
            region = {'$type': 'SpawnRegion', 'Dir': -1, 'FixedSpawnList': [{'MonsterID': foe, 'AI': '0', 'BornAct': 'sleep', 'Tag': 'Monster,thinks,rooted'}]}
            yield {'name': 'StartSpawnRegions', 'children': [{'name': 'Asleep', 'transform': {'localPosition': [x, THICK + 0.05, 0]}, 'components': [region]}]}

    def write(self, *details):
        for folder, part in (('Scenes', self.visual()), ('SceneLogics', self.logic(*details))):
            file = CONTENT / 'GamePlay/Map' / folder / f'{self.name}.template.json'
            file.parent.mkdir(parents=True, exist_ok=True)
            file.write_text(lines(part))


def runs(places):
    """(first, count) of those side by side."""
    found = []
    for place in sorted(places):
        if found and place == sum(found[-1]):
            found[-1][1] += 1
        else:
            found.append([place, 1])
    return [tuple(run) for run in found]


def edge(x, y, width, tall):
    """Pieces of turf side by side, whose picture has 4 units."""
    count = max(1, round(width / 4))
    piece = width / count
    for i in range(count):
        yield {'name': 'Turf', 'template': 'GamePlay/Map/Element/Prefab/Fens/Turf',
               'transform': {'localPosition': [round(x + piece * (i + 0.5), 3), y, 0], 'localScale': [round(piece / 4, 3), tall, 1]}}


def overgrown(x, bottom, top, facesRight):
    """Short moss along a wall."""
    quarter = 0.70711
    for piece in edge(0, 0, top - bottom, 0.5):
        place = piece['transform']
        place.update(localPosition=[x, bottom + place['localPosition'][0], 0], localRotation=[0, 0, -quarter if facesRight else quarter, quarter])
        yield piece


def lines(value, indent=''):
    """A child or a component a line."""
    if isinstance(value, dict) and ('children' in value or 'components' in value):
        inner = indent + '  '
        members = ',\n'.join(f'{inner}{json.dumps(key)}: {lines(member, inner)}' for key, member in value.items())
        return f'{{\n{members}\n{indent}}}' + ('\n' if not indent else '')
    if isinstance(value, list) and value and isinstance(value[0], dict):
        inner = indent + '  '
        return '[\n' + ',\n'.join(inner + lines(item, inner) for item in value) + f'\n{indent}]'
    return json.dumps(value)


def main():
    tables = {'WorldRoomRandomPool': [], 'WorldPathRandomPool': []}
    built = {}

    def build(function, shape, doors, width=24):
        name = f'Fens/{shape}{DOOR_SETS[doors]}'
        scenery = SCENERY[shape][doors % len(SCENERY[shape])]
        built[name] = Room(name, width, 14, 10, doors, SHAPES[shape], FOES.get(shape, []), ASLEEP.get(shape), scenery)
        tables['WorldRoomRandomPool'].append({'theme': 'fens', 'world_room_type': DOOR_SETS[doors], 'world_room_func_type': function,
                                              'world_room_name': name})

    for shape in LANDINGS:
        build('Start', shape, RIGHT)
    for doors in range(1, 16):
        for function, (shapes, where_ways_part) in KINDS.items():
            for shape in shapes if doors.bit_count() < 3 else where_ways_part:
                build(function, shape, doors)
    for doors in (LEFT, UP, DOWN):  # nothing lies to the right of the last one
        build('BigBoss', 'Deep', doors, 32)
    for room in built.values():
        room.write()
    for name, size, doors in (('Fens/Way', (12, 8), LEFT | RIGHT), ('Fens/Shaft', (8, 8), UP | DOWN)):
        Room(name, *size, 2, doors, objects=[{'Tp': 'TransPoint', 'x': size[0] / 2, 'y': THICK}]).write()
        tables['WorldPathRandomPool'].append({'theme': 'fens', 'world_path_type': DOOR_SETS[doors], 'world_path_name': name})
    Room('Rest/FinishRoom', 24, 14, 10, 0).write()
    for table, rows in tables.items():
        text = ',\n'.join('  ' + json.dumps(row) for row in rows)
        (CONTENT / f'Data/Xlsx/{table}.json').write_text(f'[\n{text}\n]\n')


if __name__ == '__main__':
    main()
