// One of several rows, by their weights. The battle's own chance decides, so that a run repeats with its seed.
exports.draw = (rows, weightOf) => {
  let left = CS.BattleUtils.RandomRangeInt(0, rows.reduce((sum, row) => sum + weightOf(row), 0));
  return rows.find(row => (left -= weightOf(row)) < 0);
};
