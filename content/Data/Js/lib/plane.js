// Cameras look straight at a fight, so two of its places tell where in a picture all others are. That takes far fewer calls
// than to ask for each.
const origin = new CS.Vector3(0, 0, 0), other = new CS.Vector3(1, 1, 0);

exports.plane = project => {
  const {x: left, y: bottom} = project(origin), {x: right, y: top} = project(other);
  const width = right - left, height = top - bottom;
  return (x, y) => ({x: left + x * width, y: bottom + y * height});
};
