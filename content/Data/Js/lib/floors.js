// The stairwell's floors lie one above the other, the lowest is 0.
const height = 10;

exports.floorAt = y => Math.floor((y + 0.5) / height);
