// The dungeon's run has no nerves to count; that of the fens has: BattleExploreRun.
exports.default = {SilentInstance: null};
