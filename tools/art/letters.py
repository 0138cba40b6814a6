"""Letters of the game's own font, for pictures that show some. Wants the packages python3-pil and fonts-noto-cjk."""

from PIL import Image, ImageDraw, ImageFont

FILE = '/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc'


def width(text, size):
    return ImageFont.truetype(FILE, size).getlength(text)


def cover(text, size, columns, rows, middle_x, middle_y, edge=0):
    """How much of each dot the text covers, from 0 to 255, with capitals around the middle: cover[x, y]."""
    font = ImageFont.truetype(FILE, size)
    _, top, _, bottom = font.getbbox('H', anchor='ls')
    picture = Image.new('L', (columns, rows))
    at = middle_x - font.getlength(text) / 2, middle_y - (top + bottom) / 2
    ImageDraw.Draw(picture).text(at, text, 255, font, 'ls', stroke_width=edge)
    return picture.load()
