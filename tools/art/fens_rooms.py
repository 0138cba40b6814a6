#!/usr/bin/python3
"""Builds the rooms of the fens: stages for all doors that their world has (content/GamePlay/Map/Store/Fens.json), the
ways between them, and the tables that name them. Run `worldgen briefs content` afterwards."""

import json
from pathlib import Path

CONTENT = Path(__file__).resolve().parents[2] / 'content'
UP, RIGHT, DOWN, LEFT = 8, 4, 2, 1  # bits of a door set
DOOR_SETS = 'None L D LD R LR RD LDR U UL UD UDL UR URL URD URDL'.split()
SIDES = {UP: 'Up', RIGHT: 'Right', DOWN: 'Down', LEFT: 'Left'}
THICK, OPEN = 2, 4  # of walls and doors, in units; a cell of a world has 2
BEYOND = {UP: 7, RIGHT: 12, DOWN: 7, LEFT: 12}
START = 3  # the function of the first room; ends without one become rooms like others
STEP = 1.8  # what the hero can jump
MONSTERS = {  # by doors, in the order in which one comes through: kinds, their share of what a room is worth, how many at most
    RIGHT: [(['small'], 0.6, 3)],
    LEFT | DOWN: [(['small'], 0.4, 2), (['big'], 0.7, 1)],
    UP | RIGHT: [(['small'], 0.4, 2), (['fly'], 0.4, 2)],
    UP | RIGHT | LEFT: [(['small'], 0.4, 2), (['web'], 0.7, 1)],
    UP | DOWN: [(['fly'], 0.4, 2), (['big', 'web'], 0.7, 1)],
    RIGHT | DOWN: [(['small'], 0.6, 3), (['big', 'web'], 0.7, 1)],
    LEFT | RIGHT: [(['small', 'fly'], 0.6, 3), (['big', 'web'], 0.7, 1)],
    LEFT: [(['small', 'fly'], 0.4, 2), (['big', 'web'], 1, 2)],
}
SCENERY = {  # of a room with these doors: what, where, how large; what is smaller than 0 looks the other way
    RIGHT: [('Hut', 15, 1)],
    LEFT: [('Stones', 12, 1.3)],
    LEFT | DOWN: [('Wreck', 17, 1.1)],
    UP | RIGHT: [('Arch', 17, 0.9)],
    UP | RIGHT | LEFT: [('Willow', 6, 0.95), ('Mushrooms', 18, 0.8)],
    UP | DOWN: [('Mushrooms', 6, 1), ('Stones', 18, -0.7)],
    RIGHT | DOWN: [('Hut', 6, -0.9), ('Wreck', 18.5, -0.7)],
    LEFT | RIGHT: [('Willow', 16, -1), ('Wreck', 6, 0.8)],
}


class Room:
    """Earth around a space, with doors: the lowest 4 units of a side, or 4 units of floor and ceiling from `shaft` on."""

    def __init__(self, name, width, height, shaft, doors, monsters=(), objects=()):
        self.name, self.width, self.height, self.shaft, self.doors = name, width, height, shaft, doors
        self.monsters, self.objects = monsters, list(objects)

    def walls(self):
        w, h, t = self.width, self.height, THICK
        for door, y in ((DOWN, 0), (UP, h - t)):
            if self.doors & door:
                yield from ((0, y, self.shaft, t), (self.shaft + OPEN, y, w - self.shaft - OPEN, t))
            else:
                yield 0, y, w, t
        for door, x in ((LEFT, 0), (RIGHT, w - t)):
            bottom = t + OPEN if self.doors & door else t
            yield x, bottom, t, h - t - bottom

    def sides(self):
        """Of the earth, where one sees it: x, from where up to where, and whether it faces to the right."""
        w, h, t = self.width, self.height, THICK
        for door, x, right in ((LEFT, t, True), (RIGHT, w - t, False)):
            yield x, t + OPEN if self.doors & door else t, h - t, right
        for door, y in ((DOWN, 0), (UP, h - t)):
            if self.doors & door:
                yield self.shaft, y, y + t, True
                yield self.shaft + OPEN, y, y + t, False

    def platforms(self):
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
        walls = list(self.walls())
        return [2 if any(x <= cx < x + w and y <= cy < y + h for x, y, w, h in walls) else 0
                for cy in range(self.height) for cx in range(self.width)]

    def scenery(self):
        """Behind who fights, with its feet in the ground."""
        for name, x, size in SCENERY.get(self.doors, []) if self.width > 20 else []:
            picture = {'$type': 'SpriteRenderer', 'sharedMaterials': ['GamePlay/Map/Art/Stage'], 'sprite': f'GamePlay/Map/Art/{name}',
                       'sortingLayerID': -1698336127}
            yield {'name': name, 'transform': {'localPosition': [x, THICK - 0.3, 2], 'localScale': [size, abs(size), 1]}, 'components': [picture]}

    def visual(self):
        def box(name, layer, x, y, w, h, more=()):
            return {'name': name, 'layer': layer, 'transform': {'localPosition': [x + w / 2, round(y + h / 2, 2), 0]},
                    'components': [{'$type': 'BoxCollider2D', 'size': [w, h]}, *more]}

        floor = {'$type': 'SpriteRenderer', 'sharedMaterials': ['GamePlay/Map/Art/Stage'], 'sprite': 'GamePlay/Map/Art/Platform',
                 'sortingLayerID': -1698336127, 'sortingOrder': 2}
        parts = [box('Wall', 10, *wall) for wall in self.walls() if wall[2] > 0 and wall[3] > 0]
        for x, y, w in self.platforms():
            platform = box('Platform', 11, x, y - 0.2, w, 0.2, [floor])
            platform['transform']['localScale'] = [round(w / 3, 3), 1, 1]  # its picture has 3 units
            platform['components'][0]['size'][0] = 3
            parts.append(platform)
        for x, y, w, _ in self.walls():
            for open_sides, bottom, top, tall in ((self.doors, 0, THICK, 1), (0, self.height - THICK, self.height - THICK, -0.7)):
                left, right = max(x, 0 if open_sides & LEFT else THICK), min(x + w, self.width - (0 if open_sides & RIGHT else THICK))
                if y == bottom and left < right:  # grass below, and what hangs down above
                    parts += edge(left, top, right - left, tall)
        parts += [moss for side in self.sides() for moss in overgrown(*side)]
        floors = [(0, THICK, self.width), *self.platforms()]  # the camera keeps the nearest one in view
        parts += [box('CameraGround', 19, x, y - 0.2, w, 0.2, [{'$type': 'GroundPlane'}]) for x, y, w in floors]
        parts += self.scenery()
        light = {'Ambient': [0.6, 0.8, 0.78, 1]}
        return {'components': [{'$type': 'MapData', 'RoleClearColors': light, 'SceneClearColors': light}], 'children': parts}

    def logic(self):
        begin = 11 if self.doors == RIGHT else 5  # a run begins there
        points = [{'Pos': [x, THICK], 'Flags': 17} for x in range(begin, self.width - 4, 3)]
        over_shaft = [p for p in points if self.doors & DOWN and self.shaft - 1 < p['Pos'][0] < self.shaft + OPEN + 1]
        glow = {'RampLWidth': 2, 'LeftX': 4, 'RightX': self.width - 4, 'RampRWidth': 2, 'Y': THICK}
        room = {'name': 'Room', 'components': [
            {'$type': 'MapCellData', 'CellX': self.width, 'CellY': self.height, 'Walls': self.cells(), 'Objs': [
                *({'Tp': 'Platform', 'x': x + w / 2, 'y': y, 'witdh': w} for x, y, w in self.platforms()), *self.objects]},
            {'$type': 'StageBoundaryGenComp', 'GenParams': {'CellCountX': self.width // 2, 'CellCountY': self.height // 2,
                                                            'Gates': list(self.gates())},
             'SpawnPoints': [p for p in points if p not in over_shaft], 'DecorateGroundGlows': [glow],
             'InnerWallFills': [self.seen(*wall) for wall in self.walls() if wall[2] > 0 and wall[3] > 0]}]}
        regions = [{'name': 'Monsters', 'transform': {'localPosition': [self.width / 2, self.height / 2, 0]}, 'components': [
            {'$type': 'SpawnRegionByPoolAndScore', 'm_width': self.width, 'm_height': self.height, 'RandCates': kinds,
             'ScoreRatioMin': share, 'ScoreRatioMax': share, 'MaxCount': most}]} for kinds, share, most in self.monsters]
        return {'components': [{'$type': 'MapLogicalRoot'}], 'children': [room, *regions]}

    def write(self, *details):
        for folder, part in (('Scenes', self.visual()), ('SceneLogics', self.logic(*details))):
            file = CONTENT / 'GamePlay/Map' / folder / f'{self.name}.template.json'
            file.parent.mkdir(parents=True, exist_ok=True)
            file.write_text(lines(part))


def edge(x, y, width, tall):
    """Pieces of turf side by side, whose picture has 4 units."""
    count = max(1, round(width / 4))
    piece = width / count
    turf = {'$type': 'SpriteRenderer', 'sharedMaterials': ['GamePlay/Map/Art/Stage'], 'sprite': 'GamePlay/Map/Art/Turf',
            'sortingLayerID': -1698336127, 'sortingOrder': 3}
    for i in range(count):
        yield {'name': 'Turf', 'transform': {'localPosition': [x + piece * (i + 0.5), y, 0], 'localScale': [piece / 4, tall, 1]},
               'components': [turf]}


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


def door_sets():
    """(doors, function) of each room of the layout."""
    rooms = json.loads((CONTENT / 'GamePlay/Map/Store/Fens.json').read_text())['Rooms']
    places = {room['Id']: (room['X'], room['Y']) for room in rooms}
    doors = dict.fromkeys(places, 0)
    for room in rooms:
        for child in room.get('ChildrenId', []):
            step = tuple(a - b for a, b in zip(places[child], places[room['Id']]))
            there, back = {(0, 1): (UP, DOWN), (1, 0): (RIGHT, LEFT), (0, -1): (DOWN, UP), (-1, 0): (LEFT, RIGHT)}[step]
            doors[room['Id']] |= there
            doors[child] |= back
    return sorted({(doors[room['Id']], 'Start' if room['FuncType'] == START else 'None') for room in rooms})


def main():
    tables = {'WorldRoomRandomPool': [], 'WorldPathRandomPool': []}
    sets = door_sets()
    for doors in sorted({doors for doors, _ in sets}):
        name = f'Fens/Room{DOOR_SETS[doors]}'
        transfer = {'Tp': 'TransPoint', 'x': 7, 'y': THICK}
        Room(name, 24, 14, 10, doors, monsters=MONSTERS[doors], objects=[transfer]).write()
    for doors, function in sets:
        tables['WorldRoomRandomPool'].append({'theme': 'fens', 'world_room_type': DOOR_SETS[doors], 'world_room_func_type': function,
                                              'world_room_name': f'Fens/Room{DOOR_SETS[doors]}'})
    for name, size, doors in (('Fens/Way', (12, 8), LEFT | RIGHT), ('Fens/Shaft', (8, 8), UP | DOWN)):
        Room(name, *size, 2, doors, objects=[{'Tp': 'TransPoint', 'x': size[0] / 2, 'y': THICK}]).write()
        tables['WorldPathRandomPool'].append({'theme': 'fens', 'world_path_type': DOOR_SETS[doors], 'world_path_name': name})
    Room('Rest/FinishRoom', 24, 14, 10, 0).write()
    for table, rows in tables.items():
        text = ',\n'.join('  ' + json.dumps(row) for row in rows)
        (CONTENT / f'Data/Xlsx/{table}.json').write_text(f'[\n{text}\n]\n')


if __name__ == '__main__':
    main()
