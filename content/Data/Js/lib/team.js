// From a team into its fight: the players meet in the waiting room; the captain's device carries the fight, and tells the
// others its code.

const base64 = require('lib/base64');
const codec = require('lib/codec');
const flow = require('lib/flow');
const lounge = require('lib/lounge');
const services = require('lib/services');
const together = require('lib/together');

const room = () => CS.PvpWaitLogic.Instance;
const me = () => room().m_selfPlayer.Id;
const present = () => room().m_playerList;

// The room learns how far each player is from the servers of fights.
async function gather() {
  await together.learnName();
  CS.CommunicationManager.Instance.PingHelper.RequestFightServers().catch(error => console.info(error.message));
  flow.enter('SceneWait');
}

// Whom this player can take along: those of its team who are here. Nobody for who isn't the captain.
async function mates() {
  const {captainID, members = []} = await services.post('GetTeam');
  const ids = members.map(member => member.id);
  return room() && captainID === me() ? present().filter(({Id}) => Id !== me() && ids.includes(Id)) : [];
}

async function begin(scene) {
  const others = await mates(), code = lounge.openFor(scene, 1 + others.length);
  const invited = others.map(({Id}) => [Id, code]);
  await services.post('SendTeamBroadcast', {data: base64.encode(JSON.stringify(invited))});
  together.enter();
}

async function onBroadcast({Userid: sender, Data: data}) {
  if (!room()) return;
  const {captainID} = await services.post('GetTeam');
  const code = new Map(codec.fromBytes(data)).get(me());
  if (sender === captainID && code && !await lounge.join(code)) together.enter();
}

// A fight in the arena, which the services carry. They lead to others by themselves.
function onFight({FieldType, FightFieldid, RdpAddr, KcpAddr, FightFieldToken}) {
  if (FieldType === 'PVP') room()?.OnPrepareFight(FightFieldid, RdpAddr, KcpAddr, FightFieldToken);
}

module.exports = {gather, mates, begin, onBroadcast, onFight};
