#!/usr/bin/python3
"""Draws keys, mouse and pad for the screen: content/UI/Art/GlyphsPicture.png, with an atlas that names them for texts, and
content/Data/Input/*Glyphs.json, which tell what each of them stands for."""

import json
from pathlib import Path

import letters
import png

SIZE, SHEET, GAP = 64, 1024, 2
CAP, EDGE, INK, LIT = (58, 50, 92), (142, 130, 190), (255, 244, 224), (255, 176, 72)

ARROWS = {'up': (0, -1), 'down': (0, 1), 'left': (-1, 0), 'right': (1, 0)}


class Picture:
    def __init__(self, width=SIZE):
        self.width = width
        self.dots = {}

    def shape(self, distance, colour):
        """Fills where distance(x, y) is below 0, with soft edges."""
        for y in range(SIZE):
            for x in range(self.width):
                cover = min(max(0.5 - distance(x + 0.5, y + 0.5), 0), 1)
                if cover == 0:
                    continue
                old = self.dots.get((x, y), (*colour, 0))
                alpha = cover + old[3] / 255 * (1 - cover)
                mixed = (round((c * cover + o * old[3] / 255 * (1 - cover)) / alpha) for c, o in zip(colour, old))
                self.dots[x, y] = (*mixed, round(alpha * 255))

    def box(self, left, top, right, bottom, corner, colour):
        def distance(x, y):
            dx = max(left + corner - x, x - right + corner, 0)
            dy = max(top + corner - y, y - bottom + corner, 0)
            inside = max(left - x, x - right, top - y, y - bottom)
            return max((dx * dx + dy * dy) ** 0.5 - corner, inside)
        self.shape(distance, colour)

    def framed(self, left, top, right, bottom, corner, fill=CAP):
        self.box(left, top, right, bottom, corner, EDGE)
        self.box(left + 3, top + 3, right - 3, bottom - 3, corner - 3, fill)

    def text(self, text, middle_x, middle_y, size, colour=INK):
        cover = letters.cover(text, size, self.width, SIZE, middle_x, middle_y)
        self.shape(lambda x, y: 0.5 - cover[int(x), int(y)] / 255, colour)

    def arrow(self, way, middle_x, middle_y, size, colour=INK):
        dx, dy = ARROWS[way]

        def distance(x, y):
            along, across = (x - middle_x) * dx + (y - middle_y) * dy, abs((x - middle_x) * dy) + abs((y - middle_y) * dx)
            return max(-size / 2 - along, (along + across * 1.5 - size / 2) * 0.75)
        self.shape(distance, colour)


def key(label):
    if label in ARROWS:
        picture = Picture()
        picture.framed(2, 2, SIZE - 2, SIZE - 2, 12)
        picture.arrow(label, 32, 32, 24)
        return picture
    size = 44 if len(label) <= 2 else 36  # letters that small pictures still show
    picture = Picture(max(SIZE, round(letters.width(label, size)) + 24))
    picture.framed(2, 2, picture.width - 2, SIZE - 2, 12)
    picture.text(label, picture.width / 2, 32, size)
    return picture


def round_button(label, way=None):
    picture = Picture()
    picture.framed(2, 2, SIZE - 2, SIZE - 2, 30)
    picture.text(label, 32, 32, 42 if len(label) == 1 else 32)
    if way:
        dx, dy = ARROWS[way]
        picture.arrow(way, 32 + dx * 23, 32 + dy * 23, 12, LIT)
    return picture


def pad_cross(ways):
    picture = Picture()
    picture.box(22, 4, 42, 60, 5, EDGE)
    picture.box(4, 22, 60, 42, 5, EDGE)
    for way in ways:
        dx, dy = ARROWS[way]
        picture.arrow(way, 32 + dx * 18, 32 + dy * 18, 15, LIT)
    return picture


def mouse(part=None, ways=()):
    picture = Picture()
    picture.framed(13, 2, 51, 62, 19)
    if part == 'left':
        picture.box(17, 6, 31, 28, 8, LIT)
    if part == 'right':
        picture.box(33, 6, 47, 28, 8, LIT)
    picture.box(29, 10, 35, 24, 3, LIT if part == 'wheel' else EDGE)
    if part and part.isdigit():
        picture.text(part, 32, 43, 26)
    for way in ways:
        dx, dy = ARROWS[way]
        picture.arrow(way, 32 + dx * 11, 44 + dy * 11, 10, LIT)
    return picture


KEYS = {
    'Backspace': 'BACK', 'Tab': 'TAB', 'Return': 'ENTER', 'Escape': 'ESC', 'Space': 'SPACE', 'Quote': "'", 'Plus': '+', 'Comma': ',',
    'Minus': '-', 'Period': '.', 'Slash': '/', 'Semicolon': ';', 'Equals': '=', 'Question': '?', 'At': '@', 'LeftBracket': '[',
    'Backslash': '\\', 'RightBracket': ']', 'BackQuote': '`', 'Delete': 'DEL', 'KeypadPeriod': 'NUM .', 'KeypadDivide': 'NUM /',
    'KeypadMultiply': 'NUM *', 'KeypadMinus': 'NUM -', 'KeypadPlus': 'NUM +', 'KeypadEnter': 'NUM ENTER', 'KeypadEquals': 'NUM =',
    'UpArrow': 'up', 'DownArrow': 'down', 'RightArrow': 'right', 'LeftArrow': 'left', 'Insert': 'INS', 'Home': 'HOME', 'End': 'END',
    'PageUp': 'PG UP', 'PageDown': 'PG DN', 'NumLock': 'NUM', 'CapsLock': 'CAPS', 'ScrollLock': 'SCROLL', 'RightShift': 'R SHIFT',
    'LeftShift': 'SHIFT', 'RightControl': 'R CTRL', 'LeftControl': 'CTRL', 'RightAlt': 'R ALT', 'LeftAlt': 'ALT',
    'RightCommand': 'R CMD', 'LeftCommand': 'CMD', 'Help': 'HELP', 'Print': 'PRINT', 'Break': 'BREAK', 'Menu': 'MENU',
    **{f'Alpha{n}': str(n) for n in range(10)}, **{f'Keypad{n}': f'NUM {n}' for n in range(10)},
    **{chr(n): chr(n) for n in range(ord('A'), ord('Z') + 1)}, **{f'F{n}': f'F{n}' for n in range(1, 16)},
}
# By the ids of their elements: what they look like as a whole, and one way or the other.
MOUSE_AXES = [
    (0, mouse(ways=['left', 'right']), mouse(ways=['right']), mouse(ways=['left'])),
    (1, mouse(ways=['up', 'down']), mouse(ways=['up']), mouse(ways=['down'])),
    (2, mouse('wheel', ['up', 'down']), mouse('wheel', ['up']), mouse('wheel', ['down'])),
]
MOUSE_BUTTONS = ['left', 'right', 'wheel', '4', '5']
STICKS = [('Left Stick', 'L'), ('Right Stick', 'R')]
PAD_BUTTONS = {
    'Left Trigger': key('LT'), 'Right Trigger': key('RT'), 'A': round_button('A'), 'B': round_button('B'), 'X': round_button('X'),
    'Y': round_button('Y'), 'Back': key('BACK'), 'Guide': key('GUIDE'), 'Start': key('START'), 'Left Stick Button': round_button('LS'),
    'Right Stick Button': round_button('RS'), 'Left Shoulder': key('LB'), 'Right Shoulder': key('RB'),
    **{f'D-Pad {way.title()}': pad_cross([way]) for way in ARROWS}, 'Misc': key('MISC'),
    **{f'Paddle {n}': key(f'P{n}') for n in range(1, 5)}, 'Touchpad': key('PAD'),
}


class Sheet:
    """Takes pictures from the upper left, row by row."""

    def __init__(self):
        self.x = self.y = 0
        self.dots = {}
        self.names = {}

    def add(self, picture):
        if self.x + picture.width > SHEET:
            self.x, self.y = 0, self.y + SIZE + GAP
        left, top = self.x, self.y
        self.dots.update({(left + x, top + y): colour for (x, y), colour in picture.dots.items()})
        self.x += picture.width + GAP
        return left, top, picture.width

    def height(self):
        return self.y + SIZE

    def sprite(self, place, name):
        """The path of a picture; the first name that it gets is the one it keeps."""
        return 'UI/Atlas/Glyphs/Glyphs.' + self.names.setdefault(place, name)

    def write_atlas(self, path):
        lines = []
        for (left, top, width), name in self.names.items():
            sprite = {'texture': 'UI/Art/GlyphsPicture', 'rect': [left, self.height() - top - SIZE, width, SIZE]}
            lines.append(f'  {json.dumps(name)}: {json.dumps(sprite)}')
        path.parent.mkdir(parents=True, exist_ok=True)
        path.write_text('{"$type": "SpriteAtlas", "sprites": {\n' + ',\n'.join(lines) + '\n}}\n')


def entry(names, pictures):
    """Each picture with its path beside it, which texts need."""
    fields = [('glyph', 'path'), ('glyphPos', 'pathPos'), ('glyphNeg', 'pathNeg')]
    return {**names, **{field: picture for pair, picture in zip(fields, pictures) for field in pair}}


def name_of(names):
    if 'keyCode' in names:
        return f"Key {names['keyCode']}"
    return f"Pad {names['elementIdentifierName']}" if 'elementIdentifierName' in names else f"Mouse {names['elementIdentifierId']}"


def write_set(folder, name, head, entries, **others):
    lines = ',\n'.join('  ' + json.dumps(one) for one in entries)
    rest = ''.join(f',\n"{field}": {json.dumps(value)}' for field, value in others.items())
    (folder / f'{name}.json').write_text(f'{{"$type": "{head}", "glyphs": [\n{lines}\n]{rest}}}\n')


def main():
    content = Path(__file__).resolve().parents[2] / 'content'
    sheet = Sheet()
    keys = [({'keyCode': name}, [sheet.add(key(label))]) for name, label in KEYS.items()]
    move = sheet.add(key('WASD'))
    mice = [({'elementIdentifierId': i, 'elementType': 'Axis'}, [sheet.add(one) for one in pictures]) for i, *pictures in MOUSE_AXES]
    mice += [({'elementIdentifierId': i + 3}, [sheet.add(mouse(part))]) for i, part in enumerate(MOUSE_BUTTONS)]
    pads = []
    for number, (stick, letter) in enumerate(STICKS):
        for axis, (plus, minus) in enumerate([('right', 'left'), ('up', 'down')]):
            name = f'{stick} {"XY"[axis]}'
            pictures = [sheet.add(round_button(letter, way)) for way in (None, plus, minus)]
            pads.append(({'elementIdentifierName': name, 'elementIdentifierId': number * 2 + axis, 'elementType': 'Axis'}, pictures))
            if axis == 0:
                pads.append(({'elementIdentifierName': stick, 'elementIdentifierId': 30 + number, 'elementType': 'Axis'}, pictures[:1]))
            for way, picture in ((plus, pictures[1]), (minus, pictures[2])):  # half an axis has a name of its own
                pads.append(({'elementIdentifierName': f'{stick} {way.title()}', 'elementIdentifierId': -2, 'elementType': 'Axis'}, [picture]))
    for number, (name, picture) in enumerate(PAD_BUTTONS.items()):
        is_axis = 'Trigger' in name  # which goes one way only
        kind = {'elementType': 'Axis'} if is_axis else {}
        pads.append(({'elementIdentifierName': name, 'elementIdentifierId': number + 4, **kind}, [sheet.add(picture)] * (1 + is_axis)))

    def entries(found):
        return [entry(names, [sheet.sprite(place, name_of(names) + way) for place, way in zip(places, ['', ' +', ' -'])])
                for names, places in found]

    data = content / 'Data/Input'
    write_set(data, 'KeyboardGlyphs', 'KeyboardGlyphs', entries(keys),
              axis2DGlyphList=[entry({'actionX': 0, 'actionY': 1}, [sheet.sprite(move, 'Move')])])
    write_set(data, 'MouseGlyphs', 'MouseGlyphs', entries(mice))
    write_set(data, 'JoystickGlyphs', 'JoystickGlyphs', entries(pads))
    sheet.write_atlas(content / 'UI/Atlas/Glyphs/Glyphs.json')
    png.write(content / 'UI/Art/GlyphsPicture.png', SHEET, sheet.height(), lambda x, y: sheet.dots.get((x, y), (0, 0, 0, 0)))


main()
