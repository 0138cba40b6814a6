// Where one can fight, with what its context gets. Each needs its texts, place.NAME.Name and place.NAME.Goal.

module.exports = {
  fight: {Stage: 'Stage01/Practice'},
  fens: {IsWorld: true},  // from here a run leads on
  stairwell: {UseDynamicMap: true},
  landing: {},
  guardroom: {},
  lantern: {Stage: 'Lantern/Room'},
  bosses: {Stage: 'Lantern/Room'},  // one after the other, for two
  cellar: {Stage: 'Cellar/Vault', HeroID: 103801},  // whose it is
};
