// Functions that actions, buffs and passives name and native code doesn't know. They are asked for by number.

const functions = {
  actor: require('GamePlay/BattleActor/actor_functions'),
  buff: {},
  passive: {},
};
const names = [];

function call(kind, number, ...given) {
  const own = functions[kind][names[number]];
  if (!own) throw new Error(`There is no function ${names[number]}`);
  return own(...given);
}

exports.Bind = table => {
  table.SyncFuncName = (name, number) => { names[number] = name; };
  table.EvalParams = text => CS.ActorJs_base.CompileParams(text);
  table.ActorFuncCall = (number, script, text, context) => call('actor', number, script.Actor, table.CompileParams(text), context);
  table.BuffFuncCall = (number, buff, parameters, context) => call('buff', number, buff, parameters, context);
  table.TriggerFuncCall = (number, player, node, context) => Boolean(call('passive', number, player, node, context));
};
