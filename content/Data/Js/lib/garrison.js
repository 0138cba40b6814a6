// Who waits on the floors of the tower: others each time, drawn by the battle's own chance, so that a floor is the same with its seed.
// Stages say where somebody stands; another of his kind may come in his place.

const {addBuff, forever} = require('lib/buffs');
const {draw} = require('lib/chance');
const {harden} = require('lib/foes');

const {Xlsx, EHeatPunishType: Punish} = CS;

// What is special about all of them on one floor, and told there. Each asks as much of the hero; those with a `count` need waves.
const moods = [
  {name: 'firm', life: -0.25, buff: 'steadfast'},
  {name: 'wild', life: -0.3, bite: 0.3},
  {name: 'tough', life: 0.4, bite: -0.3},
  {name: 'many', life: -0.35, count: 1.5},
  {name: 'few', life: 0.5, bite: 0.2, count: 0.6},
];
const bossNight = {bite: 0.2, life: 0.3};  // how much of it bosses feel, who bite hard by themselves
const bossMood = 0.4;  // and of what is special there: nobody should meet one who is twice as strong as on another night
const crowding = 0.3;  // how much of the night's crowds comes at once, where there is a single room
const beam = 901230;
const shooters = [900011, 900017], fewShooters = 2;  // who hit from afar, and how many of a kind come together at most

const drawOne = rows => draw(rows, ({RandomWeight}) => RandomWeight);
const drawMood = hasWaves => draw(moods.filter(({count}) => hasWaves || !count), () => 1);
const more = heat => heat.punish(Punish.MoreMonster) / 100;

// Those who are alike stay alike, unless all of them would shoot. Some have no others of their kind, or do something of their own there.
function recast(posts) {
  const rows = Xlsx.MonsterInStageConfig.All, drawn = new Map(), come = [];
  const isCrowd = ({MonsterId: id}) => shooters.includes(id) && come.filter(one => one === id).length >= fewShooters;
  for (const post of posts) {
    const row = rows.find(({MonsterId, AiRes}) => MonsterId === post.MonsterID && AiRes === post.AI);
    if (!row) continue;
    if (!drawn.has(row) || isCrowd(drawn.get(row))) drawn.set(row, drawOne(rows.filter(one => one.Cate === row.Cate && !isCrowd(one))));
    const {MonsterId, AiRes} = drawn.get(row);
    come.push(MonsterId);
    Object.assign(post, {MonsterID: MonsterId, AI: AiRes});
  }
}

// The regions of a stage. Who comes alone stays alone.
function manRegions(stage, {count = 1}, heat) {
  for (const region of stage.GetComponentsInChildren(CS.SpawnRegion, true)) {
    const usual = [...region.FixedSpawnList];
    if (usual.length > 1) region.GridXCount = Math.round(usual.length * count * (1 + crowding * more(heat)));
    const posts = Array.from({length: region.GridXCount}, (_, place) => usual[place % usual.length].Clone());
    recast(posts);
    region.FixedSpawnList = posts;
  }
}

// The posts of a dynamic map, as the battle before has left them. The answer is who stays away: one beam turns there, and some only
// come where it is hot.
function manPosts(posts, heat) {
  for (const post of posts) recast([post]);
  const late = posts.filter(({Tag}) => Tag.includes('late')), beams = posts.filter(({MonsterID}) => MonsterID === beam), turning = draw(beams, () => 1);
  return [...late.slice(Math.round(late.length * more(heat))), ...beams.filter(one => one !== turning)].map(({UniqueId}) => UniqueId);
}

// By the floor, the night, and what the hero has brought. Whoever leads has nobody else with him where it is hot, so he lives longer.
function rouse(monster, {bite = 0, life = 0, buff}, heat, brought) {
  const [night, mood] = monster.TagMgr.HasTag('Boss') ? [bossNight, bossMood] : [{bite: 1, life: 0}, 1];
  const lives = (1 + mood * life) * (1 + brought.life) * (1 + night.life * more(heat));
  const harder = {bite: mood * bite + brought.bite + night.bite * heat.punish(Punish.MonsterAtkUp) / 100, life: lives - 1};
  if (harder.bite !== 0 || harder.life !== 0) harden(monster, harder);
  if (buff) addBuff(monster, buff, forever);
}

module.exports = {drawMood, manRegions, manPosts, rouse};
