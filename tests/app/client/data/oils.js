// Foes that stand still, and all that oils.txt asks of them. What it uses is global.

const {BattleUtils, PlayerTriggerNodeSource} = CS, {GetFpForTS: fp, GetFp2ForTS: point, GetFloatForTS: number} = BattleUtils;
const {addBuff} = require('lib/buffs'), oils = require('lib/oils'), {mode} = require('lib/fight'), {translate} = require('lib/window');
const ground = 0.05, forever = 999, life = 1000, mossling = 900001;
const skills = [1, 2, 5, 7];  // groups
const wall = 19;  // where one stands at it
const round = value => Math.round(value * 10) / 10;
const rowOf = id => CS.Xlsx.BlessQualityConf.Get(id, 1 + id % 3);  // each level has its turn

self = hero = mode.hero;
foes = [];
mode.waveCount = 99;
for (const monster of mode.monsters) {
  monster.AI.StopAI();
  monster.PositionFp = point(-16, ground);
}

// ---- The fight

beginAnew = () => { for (const group of skills) hero.SkillMgr.ResetChain(group, fp(0)); };  // with the first blow
clearField = () => {
  for (const actor of [...mode.battle.BulletMgr.BulletList, ...foes]) actor.DeactivateOnDeadEnd();
  for (const {Id} of [...hero.TriggerMgr.FindTriggersBySource(PlayerTriggerNodeSource.Bless, true)]) hero.TriggerMgr.RemoveTriggerNodeByIdx(Id);
  hero.BuffMgr.RemoveAll();
  hero.ActionMgr.ChangeAction('stand');
  beginAnew();
  foes = [];
};
place = places => {
  hero.PositionFp = point(0, ground);
  hero.SetDirFp(fp(1));
  hero.Attr.SetHPToMax();
  hero.Combo.ComboNum = 0;
  foes = places.map(x => BattleUtils.SpawnMonster(mossling, point(x, ground), fp(-1), 1, null, null, null, 'stand', '', true));
};
pour = ids => {
  for (const foe of foes) {
    foe.AI?.StopAI();
    addBuff(foe, 'hearty', forever, life - 40);
    foe.Attr.SetHPToMax();
  }
  for (const id of ids) oils.pour(hero, rowOf(id));
};

// ---- What may happen

hit = (foe, damage) => BattleUtils.ActorDirectDamage(hero, foe, fp(damage), 0);
kill = foe => hit(foe, 9999);
wound = (foe, left) => foe.Attr.SetHP(fp(left));
bite = (damage = 5) => BattleUtils.ForceHit(foes[0], hero, 'morve_counter', 103801, 'attack1', fp(damage / 5), '');
turn = foe => foe.SetDirFp(fp(-BattleUtils.GetFloatForTS(foe.DirFp)));
back = foe => { foe.PositionFp = point(1.2, ground); };
gather = () => {
  foes.forEach((foe, i) => { foe.PositionFp = point(1.2 + i / 10, ground); });
  beginAnew();
};
atWall = () => {
  hero.PositionFp = point(wall - 1.3, ground);
  foes[0].PositionFp = point(wall, ground);
};
row = hits => { hero.Combo.ComboNum = hits; };
goBack = () => { hero.PositionFp = point(0, ground); hero.SetDirFp(fp(1)); };
boss = require('lib/foes').crown;
strike = foe => foe.ActionMgr.ChangeAction('bite');
mark = (foe, damage) => CS.ActorFuncUtils.AddBuffLightMark(hero, foe, fp(9), fp(damage), false);
walk = (foe, way) => { foe.PositionFp = point(foe.Position.x + way, ground); };

// ---- What is asked

lost = () => foes.map(({Attr}) => round(number(Attr.MaxHp) - number(Attr.HP)));
health = () => [round(number(hero.Attr.HP))];
chained = () => foes.filter(foe => foe.BuffMgr.BuffExist('34571')).length;
strength = action => round(number([...mode.battle.BulletMgr.BulletList].find(({ActionMgr}) => ActionMgr.CurrentActionName === action)?.DamageScale ?? fp(0)));
slowness = ({BuffMgr: {BuffAttr}}) => [-number(BuffAttr.MoveSpeedRatio)];
alive = ({Attr}) => [Number(!Attr.IsHPZero)];
doom = ({Attr, BuffMgr}) => [round(number(Attr.HP) / (number(BuffMgr.Find('33551')?.Duration ?? fp(Infinity)) - 1))];
has = (actor, buff) => [Number(actor.BuffMgr.BuffExist(buff))];
flying = action => [[...mode.battle.BulletMgr.BulletList].filter(({ActionMgr}) => ActionMgr.CurrentActionName === action).length];

// The values that the oil's text shows
of = id => {
  const {TriggerId, TriggerLv} = rowOf(id);
  return [...CS.Xlsx.PlayerBattleTriggerDetail.Get(TriggerId, TriggerLv).Value].map(value => Math.round(value * 1000) / 1000);
};
show = id => {
  level = 1 + id % 3;
  v = of(id);
};
sparks = 3;  // of lightning
// So many times as much, at least once
times = part => value => value > 0 && Math.abs(value / part - Math.round(value / part)) < 0.02;
// By chance
about = (expected, off) => value => Math.abs(value - expected) < off;
adds = (without, having, more) => more.every((expected, i) => {
  const value = having[i] - without[i];
  return typeof expected === 'function' ? expected(value) : Math.abs(value - expected) < 0.15;
});

// Numbers of texts, as oil:value, that no line of the table asks for
untried = table => CS.Xlsx.BlessConf.All.flatMap(({Id}) => {
  const lines = table.split('\n').filter(line => parseInt(line, 10) === Id).join();
  const shown = [...translate(`oils.${Id}.text`).matchAll(/\{(\d)\}/g)].map(([, place]) => place);
  return shown.filter(place => !lines.includes(`v[${place}]`)).map(place => `${Id}:${place}`);
});
