// What skills cost besides energy. No place of this game has such points.
exports.default = {GetApNumForCurrentDungeon: () => 0};
