// What native code leaves to the scripts of any battle, whatever it is for.

const {BattleUtilsJs} = CS;

module.exports = {
  // Whoever has got out of the stage comes back, or a wave would never end.
  second() {
    BattleUtilsJs.CheckFixMonsterOutsideBounds();
    BattleUtilsJs.CheckFixPlayerSelfOutsideBounds();
  },

  // Who fights for a hero goes with him.
  die({battle}, dead) {
    if (dead.PlayerObjType === CS.PlayerObjType.MainHero) BattleUtilsJs.DestroySummonedPlayersByCaster(dead, battle, true);
  },
};
