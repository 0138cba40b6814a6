#!/usr/bin/python3
"""Builds the arena: four rooms around a shaft, and the world that they are. What players stand on, and where they can hide, is
a picture of cells there."""

import json

from fens_rooms import CONTENT, DOWN, LEFT, OPEN, RIGHT, THICK, UP, Room

WIDTH, HEIGHT, SHAFT = 48, 24, 22
ROOMS = {1001: (0, 0, RIGHT | UP), 1002: (1, 0, LEFT | UP), 1003: (0, 1, RIGHT | DOWN), 1004: (1, 1, LEFT | DOWN)}
CELLS, GRASS_CELLS = 5, 2  # a unit
BOSS = 1004, 60  # in which room, after how many seconds
SCENERY = {1001: [('Arch', 17, 0.9)], 1003: [('Hut', 6, -0.9), ('Wreck', 18.5, -0.7)], 1004: [('Wreck', 17, 1.1)]}  # see fens_rooms
FLOOR = THICK + 0.05


class ArenaRoom(Room):
    grass = [(4, 6), (38, 6)]  # from where on the floor, and how wide

    def ledges(self):
        yield from ((8, 3.8, 4), (13, 5.6, 4), (31, 3.8, 4), (36, 5.6, 4))

    def ground(self):
        rows = [['.'] * WIDTH * CELLS for _ in range(HEIGHT * CELLS)]
        for letter, parts in (('=', [(x, y - 1 / CELLS, w, 1 / CELLS) for x, y, w in self.platforms()]), ('#', self.walls())):
            for x, y, w, h in parts:
                for row in rows[round(y * CELLS):round((y + h) * CELLS)]:
                    row[round(x * CELLS):round((x + w) * CELLS)] = letter * round(w * CELLS)
        return [''.join(row) for row in reversed(rows)]

    def hiding_places(self):
        rows = [['.'] * WIDTH * GRASS_CELLS for _ in range(HEIGHT * GRASS_CELLS)]
        for number, (x, width) in enumerate(self.grass, 1):
            for row in rows[THICK * GRASS_CELLS:(THICK + 2) * GRASS_CELLS]:
                row[x * GRASS_CELLS:(x + width) * GRASS_CELLS] = str(number) * width * GRASS_CELLS
        return [''.join(row) for row in reversed(rows)]

    def visual(self):
        stage = super().visual()
        reeds = {'$type': 'SpriteRenderer', 'sharedMaterials': ['GamePlay/Map/Art/Stage'], 'sprite': 'GamePlay/Map/Art/Rushes',
                 'sortingLayerID': -1698336127, 'sortingOrder': 40}
        stage['children'] += [{'name': 'Grass', 'transform': {'localPosition': [x + width / 2, THICK - 0.1, -0.2], 'localScale': [width / 5.6, 0.9, 1]},
                               'components': [reeds]} for x, width in self.grass]
        return stage

    def logic(self, number):
        stage = super().logic()
        stage['components'] += [{'$type': 'StageCollideGridData', 'm_Content': self.ground()},
                                {'$type': 'StageContentGridData', 'Grass': self.hiding_places()}]

        def marker(kind, x, **members):
            return {'name': kind, 'transform': {'localPosition': [x, FLOOR, 0]}, 'components': [{'$type': kind, **members}]}

        stage['children'] += [marker('BornPosition', 11.5), marker('ExitPosition', 41), marker('SpawnTreasurePvp', 30),
                              *(marker('SpawnRegionPvp', x, RandCates=['small']) for x in (22, 33))]
        if number == BOSS[0]:
            stage['children'].append(marker('SpawnRegionPvp', 16, RandCates=['big'], bornTime=BOSS[1]))
        return stage


def main():
    layout = []
    for number, (x, y, doors) in ROOMS.items():
        room = ArenaRoom(f'Stage05/Pvp2Map{number}', WIDTH, HEIGHT, SHAFT, doors, scenery=SCENERY.get(number, ()))
        room.write(number)
        layout.append({'Id': number, 'X': x, 'Y': y, 'FuncType': 0, 'ParentId': 0, 'ChildrenId': []})
    text = ',\n'.join('  ' + json.dumps(room) for room in layout)
    (CONTENT / 'GamePlay/Map/Store/WorldPVP.json').write_text(
        f'{{"$type": "WorldGenResult", "Theme": "arena", "Width": 2, "Height": 2, "Rooms": [\n{text}\n]}}\n')


if __name__ == '__main__':
    main()
