const {showTip} = require('lib/tips');
const {translate} = require('lib/window');

const {ActorCriticalDamageType: {Critical}, ActionType: {Passive}, BattleActorBehitType: {NormalHit}} = CS;

const told = new Set();
const breathless = 0.6;  // seconds after a blow, in which the next one surprises nobody

// A blow that the hero has earned does so many times more, and nobody misses that it was one.
function excel(hit, times) {
  const {Target: target} = hit;
  hit.DamageType = Critical;
  hit.MultiplyTotalDamageScaleBy(CS.BattleUtils.GetFpForTS(times));
  target.PlayAudio('sfx_hit_critical');
  const effect = Object.assign(new CS.Moxa.VFX.EffectPlayParam(), {name: 'hit/critical', target: target.ActorModel?.transform});
  effect.localPosition = new CS.Vector3(0, 1, 0);
  CS.Moxa.VFX.VFXManager.Instance?.PlayEffect(effect);
}

module.exports = {
  // Tells what it is about to do, to those who haven't met it yet.
  Forewarn(actor, {text}) {
    if (told.has(text)) return;
    told.add(text);
    showTip(translate(text));
  },

  // What a hero is good at; the rules of damage have found out whether he has done it.
  Excel(actor, parameters, hit) { if (hit.DamageModifyResult.DamageAddR > 0 && hit.DamageType !== Critical) excel(hit, 1.5); },

  // Who is struck just before his own blow falls drops it, and reels. Whoever strikes without a pause surprises nobody.
  Falter(actor, {action = 'falter'}, hit) {
    if (hit.DamageTotal < 1 || actor.TargetMgr.GetLastBeHitEllaps() < breathless) return;
    const pause = CS.BattleUtils.GetFpForTS(0.16);
    excel(hit, 2);
    Object.assign(hit.HitFreeze, {FreezeAttacker: pause, FreezeVictimGround: pause, FreezeVictimFlying: pause});
    Object.assign(hit, {BeHitType: NormalHit, DestActionType: Passive, DestActionName: action});
  },
};
