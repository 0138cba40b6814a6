// What native code leaves to the scripts of any battle, whatever it is for.

const {BattleUtilsJs} = CS;

const lampBearers = [103501, 101401];  // the lamplighter and the ferrywoman
const lightOf = ({BaseID}) => (lampBearers.includes(BaseID) ? 'LampLight' : 'ColdLight');

// The others are seen by the edge that the night gives them.
function light(hero) {
  const model = hero.ActorModel?.transform, name = lightOf(hero);
  if (!model || model.Find(name)) return;
  const shining = CS.Moxa.Asset.AssetHelper.InstantiatePrefab(`GamePlay/Map/Element/Prefab/${name}`);
  shining.name = name;
  shining.transform.SetParent(model, false);
}

// Some join late.
function lightHeroes({battle}) {
  for (const actor of battle.PlayerObjMgr.ActorList) if (actor.PlayerObjType === CS.PlayerObjType.MainHero) light(actor);
}

module.exports = {
  enterStage: lightHeroes,

  // Whoever has got out of the stage comes back, or a wave would never end.
  second(mode) {
    lightHeroes(mode);
    BattleUtilsJs.CheckFixMonsterOutsideBounds();
    BattleUtilsJs.CheckFixPlayerSelfOutsideBounds();
  },

  // Who fights for a hero goes with him.
  die({battle}, dead) {
    if (dead.PlayerObjType === CS.PlayerObjType.MainHero) BattleUtilsJs.DestroySummonedPlayersByCaster(dead, battle, true);
  },
};
