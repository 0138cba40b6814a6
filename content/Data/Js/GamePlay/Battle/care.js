// What native code leaves to the scripts of any battle, whatever it is for.

const {BattleUtilsJs} = CS;

const lights = {103501: 'LampLight', 101401: 'LampLight', 900021: 'HollowLight'};  // of who carries some: lamplighter, ferrywoman, willow
const dusk = 1.2;  // seconds
const lightOf = ({BaseID}) => lights[BaseID] ?? 'ColdLight';
const isHero = ({PlayerObjType}) => PlayerObjType === CS.PlayerObjType.MainHero;

// The others are seen by the edge that the night gives them.
function light(actor) {
  const model = actor.ActorModel?.transform, name = lightOf(actor);
  if (!model || model.Find(name)) return;
  const shining = CS.Moxa.Asset.AssetHelper.InstantiatePrefab(`GamePlay/Map/Element/Prefab/${name}`);
  shining.name = name;
  shining.transform.SetParent(model, false);
  shining.GetComponent(CS.EffectBoneFollower)?.Restart(actor.ActorModel.GetComponentInChildren(CS.Moxa.VFX.IEffectContext));
}

// Some join late.
function lightAll({battle}) {
  for (const actor of battle.PlayerObjMgr.ActorList) {
    if ((isHero(actor) || actor.BaseID in lights) && !actor.Attr.IsHPZero) light(actor);
  }
}

// It shrinks to nothing with who has fallen. If he comes back, he gets another one.
function dim(hero) {
  const shining = hero.ActorModel?.transform.Find(lightOf(hero))?.gameObject;
  if (!shining) return;
  shining.name = 'Glimmer';
  const tween = shining.GetComponent(CS.TweenAnimation);
  Object.assign(tween, {member: 'localScale', to: [0, 0, 1], duration: dusk, loops: 1, ease: CS.Ease.InOutSine});
  tween.onComplete.add(() => CS.NamedObject.Destroy(shining));
  tween.CreateTween();
}

module.exports = {
  enterStage: lightAll,

  // Whoever has got out of the stage comes back, or a wave would never end.
  second(mode) {
    lightAll(mode);
    BattleUtilsJs.CheckFixMonsterOutsideBounds();
    BattleUtilsJs.CheckFixPlayerSelfOutsideBounds();
  },

  // Who fights for a hero goes with him, and so does his light.
  die({battle}, dead) {
    if (isHero(dead)) BattleUtilsJs.DestroySummonedPlayersByCaster(dead, battle, true);
    dim(dead);
  },
};
