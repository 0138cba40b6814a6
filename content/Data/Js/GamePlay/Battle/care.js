// What native code leaves to the scripts of any battle, whatever it is for.

const {BattleUtilsJs} = CS;

const lamp = 'GamePlay/Map/Element/Prefab/LampLight';

module.exports = {
  // Wherever the own hero goes, he has light.
  enterStage() { if (!CS.GameObject.Find('LampLight')) CS.Moxa.Asset.AssetHelper.InstantiatePrefab(lamp).name = 'LampLight'; },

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
