// Lamps of a place, and what has one.

const lit = new CS.Color(1, 1, 1, 1), dark = new CS.Color(0.3, 0.36, 0.36, 1);

function show(lamp, isLit) {
  lamp.GetComponent(CS.SpriteRenderer).color = isLit ? lit : dark;
  lamp.Find('Light').gameObject.SetActive(isLit);
}

module.exports = {lit, show};
