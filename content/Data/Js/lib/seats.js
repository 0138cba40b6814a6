// Who plays with others has a colour of his own, the same on all devices. The four can be told apart by those, too, who don't see
// all colours, and none is the violet of foes.

const {Color} = CS;

const colors = [new Color(1, 0.74, 0.42, 1), new Color(0.6, 1, 0.95, 1), new Color(1, 0.2, 0.45, 1), new Color(1, 1, 0.2, 1)];
const ofFriends = new Color(1, 0.95, 0.88, 1);  // where there are more

const byte = part => Math.round(part * 255).toString(16).padStart(2, '0');

module.exports = {
  count: colors.length,
  color: seat => colors[seat - 1] ?? ofFriends,
  // A line of a text in that colour
  tint(text, seat) {
    const {r, g, b} = module.exports.color(seat);
    return `<color=#${byte(r)}${byte(g)}${byte(b)}>${text}</color>`;
  },
  // The number in a disc of that colour
  mark(sign, seat) {
    sign.GetComponent(CS.Image).color = module.exports.color(seat);
    sign.Find('Number').GetComponent(CS.Label).text = String(seat);
  },
};
