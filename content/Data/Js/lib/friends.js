// Other players: friends, those who want to be, and the team that they play in.

const dialog = require('lib/dialog');
const services = require('lib/services');
const {gather} = require('lib/team');
const {fill, plain, translate} = require('lib/window');

async function names(ids) {
  if (ids.length === 0) return new Map();
  const {users = []} = await services.post('GetUserSummaries', {userids: ids.join(',')});
  return new Map(users.map(user => [user.userid, plain(user.name)]));
}

// Everybody with what can be done: {id, name, action}.
async function list() {
  const [{applies = []}, {friends = []}, {friends: others = []}] =
    await Promise.all(['GetFriendApplyList', 'GetFriendList', 'GetRecommendFriends'].map(call => services.get(call)));
  const applicants = applies.map(apply => apply.userid);
  const all = [
    ...applicants.map(id => ({id, action: 'accept'})),
    ...friends.map(friend => ({id: friend.userid, action: 'invite'})),
    ...others.filter(id => !applicants.includes(id)).map(id => ({id, action: 'apply'})),
  ];
  const known = await names(all.map(other => other.id));
  return all.map(other => ({...other, name: known.get(other.id) ?? other.id}));
}

async function team() {
  const {members = []} = await services.post('GetTeam');
  const known = await names(members.map(member => member.id));
  return members.map(member => known.get(member.id));
}

const actions = {
  accept: userid => services.post('AgreeFriendApply', {userid}),
  apply: userid => services.post('SendFriendApply', {userid}),
  async invite(recver) {
    if ((await team()).length === 0) await services.post('CreateTeam', {ready: true});
    await services.post('SendTeamInvite', {recver});
  },
};

async function agree(question, player) {
  const name = (await names([player])).get(player);
  return dialog.ask(fill(question, name), translate('dialog.no'), true);  // it leads away from what the player does
}

// A team meets in the waiting room.
async function onInvitation({Sender: sender, TeamID: teamID, Invitation: invitation}) {
  const accepts = await agree('team.invitation', sender);
  await services.post(accepts ? 'AcceptTeamInvite' : 'RefuseTeamInvite', {sender, teamID, invitation});
  if (accepts) await gather();
}
async function onJoined({Userid: player}) {
  if (!CS.PvpWaitLogic.Instance && await agree('team.joined', player)) await gather();
}

module.exports = {list, team, onInvitation, onJoined, act: ({action, id}) => actions[action](id), leaveTeam: () => services.post('LeaveTeam')};
