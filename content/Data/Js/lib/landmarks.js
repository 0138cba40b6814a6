// Arrows with names at the edge of the picture: what helps has the colour of lamps, rivals are pale.

const {isSeen, inPicture, atEdge} = require('lib/unseen');

const {Alignment, Color, Label, Vector2} = CS;
const warm = new Color(1, 0.74, 0.42, 1), pale = new Color(0.83, 0.66, 1, 1);
const lineHeight = 0.06;  // of the picture: names below each other can be read
const column = 0.2;  // and beside each other
const gap = 30;
const height = 2.9, breadth = 0.09;  // of a hero with the mark above the head, in units; and of a name beside it, of the picture

// The name stands beside the arrow, towards the middle.
function placeName(name, at, side) {
  name.pivot = new Vector2(side, 0.5);
  name.anchoredPosition = side === 0.5 ? new Vector2(0, at.y > 0.5 ? -gap : gap) : new Vector2(gap - 2 * gap * side, 0);
  name.GetComponent(Label).alignment = [Alignment.MiddleLeft, Alignment.MiddleCenter, Alignment.MiddleRight][side * 2];
}

// Whose name stands on a hero seems to be that one: so it goes above the head, or below the feet. Whether it was in the way.
function leaveFree(camera, {x, y}, at) {
  const [feet, head] = [y, y + height].map(end => camera.WorldToViewportPoint(new CS.Vector3(x, end, 0)));
  const low = feet.y - lineHeight, high = head.y + lineHeight;
  if (Math.abs(at.x - feet.x) > breadth || at.y < low || at.y > high) return false;
  at.y = at.y > 0.5 ? high : low;
  return true;
}

// Away from buttons and maps, or from the hero; and where those leave no more room, towards the middle.
function makeWay(at, taken, {low, high, isOutside}) {
  const {y} = at, row = y < 0.5 === isOutside ? -lineHeight : lineHeight, aside = at.x > 0.5 ? -column : column;
  while (taken.some(other => Math.abs(other.x - at.x) < column * 0.9 && Math.abs(other.y - at.y) < lineHeight * 0.9)) {
    at.y += row;
    if (isOutside || (at.y >= low && at.y <= high)) continue;
    at.y = y;
    at.x += aside;
  }
}

exports.Landmarks = class Landmarks {
  constructor(place) {
    this.signs = Array.from({length: place.childCount}, (_, index) => {
      const sign = place.GetChild(index);
      return {sign, arrow: sign.Find('Arrow'), name: sign.Find('Name')};
    });
  }

  show({battle, hero, watched, landmarks = []}, friends = []) {
    const camera = battle.CameraDirector?.MainCamera;
    if (!camera) return;
    const unseen = [...landmarks, ...friends].map(one => ({...one, place: inPicture(camera, one.place)})).filter(({place}) => !isSeen(place));
    const taken = [];
    this.signs.forEach(({sign, arrow, name}, index) => {
      sign.gameObject.SetActive(index < unseen.length);
      if (index >= unseen.length) return;
      const {place, text, isHelp, color = isHelp ? warm : pale} = unseen[index], {at, side, turn, ...room} = atEdge(place, camera.aspect);
      const isOutside = leaveFree(camera, (watched ?? hero).Position, at);
      makeWay(at, taken, {...room, isOutside});
      taken.push(at);
      sign.anchorMin = sign.anchorMax = at;
      arrow.localEulerAngles = turn;
      placeName(name, at, side);
      name.GetComponent(Label).text = text;
      arrow.GetComponent(CS.Image).color = name.GetComponent(Label).color = color;
    });
  }
};
