"""The world service: each function answers the call of its name, for the player whose token it carries."""

import secrets
from types import SimpleNamespace

import account
from messages import make
from state import Player, Refusal, state

TRANSFERS = ("ApplyTransferAccount", "SendTransferAccountSMS", "TransferAccount")  # for those who can't sign in


def player_of(request):
    scheme, _, token = request.headers.get("Authorization", "").partition(" ")
    player = next((known for known in state.players.values() if token in known.tokens), None)
    if scheme != "Bearer" or player is None or player.tokens[token] <= state.now():
        raise Refusal(401, 1, "ERROR_AUTH")
    return player


async def push(recver, name, /, **fields):
    """Tells a player something, if there is a connection."""
    player = state.players.get(recver)
    if player is not None and player.socket is not None:
        await player.socket.tell(make("zarn.world." + name, **fields))


# ---- Signing in

def Auth(request, asked, reply):
    """A new token; those before it go on until they end, since a call that was given up may arrive after the next."""
    owner = account.owner_of(request.headers.get("Authorization", "").removeprefix("Bearer "))
    player = state.players.setdefault(owner.id, Player(owner.id, name="Keeper " + owner.id[-3:]))
    token = state.secret(secrets.token_hex(16))
    player.tokens[token] = state.now() + state.token_life
    reply.accesstoken, reply.expire, reply.userid = token, player.tokens[token], player.id


def UserCanceled(player, asked, reply):
    reply.canceled = player.canceled


def CancelUser(player, asked, reply):
    player.canceled = True


def NppaCheckStatus(player, asked, reply):
    reply.verified, reply.adult = bool(player.identity), player.adult
    reply.forbid, reply.remind = player.forbid, player.remind


def NppaVerifyIdcard(player, asked, reply):
    """The year of birth stands in the number."""
    if len(asked.number) != 18:
        raise Refusal(400, 181, "ERROR_NPPA_VERIFY_IDCARD")
    player.identity = (asked.name, state.secret(asked.number))
    reply.age = max(0, 2026 - int(asked.number[6:10]))
    player.adult = reply.adult = reply.age >= 18


def ApplyTransferAccount(request, asked, reply):
    reply.application_id = secrets.token_hex(4)
    state.transfers[reply.application_id] = SimpleNamespace(old=asked.phonenum, new="")


def transfer_of(asked):
    if asked.application_id not in state.transfers:
        raise Refusal(400, 262, "ERROR_TRANSFER_ACCOUNT_INVALID_APPLICATION")
    return state.transfers[asked.application_id]


def SendTransferAccountSMS(request, asked, reply):
    account.check_signature(request, asked.phonenum)
    transfer_of(asked).new = asked.phonenum
    reply.code = account.send_code(asked.phonenum)


def TransferAccount(request, asked, reply):
    transfer = transfer_of(asked)
    account.check_code(transfer.new, asked.code)
    state.account(phone=transfer.old).phone = transfer.new


# ---- Names and friends

def SetName(player, asked, reply):
    player.name = asked.name


def GetName(player, asked, reply):
    reply.name = player.name


def GetUserSummaries(player, asked, reply):
    for userid in filter(None, asked.userids.split(",")):
        if userid in state.players:
            reply.users.add(userid=userid, name=state.players[userid].name)


def GetFriendList(player, asked, reply):
    for friend in player.friends:
        reply.friends.add(userid=friend)


def GetFriendApplyList(player, asked, reply):
    for other in player.applies:
        reply.applies.add(userid=other)


def GetRecommendFriends(player, asked, reply):
    reply.friends.extend(other for other in state.players if other != player.id and other not in player.friends)


def SendFriendApply(player, asked, reply):
    other = state.player(asked.userid)
    if other.id in player.friends:
        raise Refusal(400, 27, "ERROR_FRIEND_ALREADY_FRIEND")
    if player.id not in other.applies:
        other.applies.append(player.id)


def AgreeFriendApply(player, asked, reply):
    RefuseFriendApply(player, asked, reply)
    player.friends.append(asked.userid)
    state.player(asked.userid).friends.append(player.id)


def RefuseFriendApply(player, asked, reply):
    if asked.userid not in player.applies:
        raise Refusal(400, 26, "ERROR_FRIEND_APPLY_INVALID")
    player.applies.remove(asked.userid)


def DeleteFriend(player, asked, reply):
    for one, other in ((player, asked.userid), (state.player(asked.userid), player.id)):
        if other in one.friends:
            one.friends.remove(other)


# ---- Teams

def team_of(player):
    if player.team not in state.teams:
        raise Refusal(400, 6, "ERROR_TEAM_NOT_IN")
    return state.teams[player.team]


async def CreateTeam(player, asked, reply):
    await leave(player)
    player.team = reply.teamID = secrets.token_hex(4)
    player.ready = asked.ready
    state.teams[player.team] = [player.id]


async def leave(player):
    members = state.teams.get(player.team, [])
    if player.id in members:
        members.remove(player.id)
    if not members:
        state.teams.pop(player.team, None)
    player.team = ""
    for member in members:
        await push(member, "LeaveTeamNotify", userid=player.id)


async def LeaveTeam(player, asked, reply):
    await leave(player)


def GetTeam(player, asked, reply):
    members = state.teams.get(player.team, [])
    if members:
        reply.teamID, reply.captainID = player.team, members[0]
    for member in members:
        reply.members.add(id=member, ready=state.players[member].ready)


async def SendTeamInvite(player, asked, reply):
    team_of(player)
    if state.player(asked.recver).socket is None:
        raise Refusal(400, 250, "ERROR_USER_OFFLINE")
    invitation = secrets.token_hex(4)
    state.invitations[invitation] = (player.team, asked.recver)
    await push(asked.recver, "InviteTeamNotify", sender=player.id, teamID=player.team, invitation=invitation,
               extra=asked.extra, detail=asked.detail)


async def AcceptTeamInvite(player, asked, reply):
    if state.invitations.pop(asked.invitation, None) != (asked.teamID, player.id):
        raise Refusal(400, 13, "ERROR_TEAM_INVALID_INVITE")
    if asked.teamID not in state.teams:
        raise Refusal(400, 7, "ERROR_TEAM_NOT_EXIST")
    if len(state.teams[asked.teamID]) == 4:
        raise Refusal(400, 5, "ERROR_TEAM_FULL")
    await leave(player)
    player.team = asked.teamID
    for member in state.teams[player.team]:
        await push(member, "JoinTeamNotify", userid=player.id, extra=asked.extra)
    state.teams[player.team].append(player.id)


async def RefuseTeamInvite(player, asked, reply):
    state.invitations.pop(asked.invitation, None)
    await push(asked.sender, "RefuseTeamNotify", recver=player.id, refuseType=asked.refuseType)


async def KickTeamMember(player, asked, reply):
    if team_of(player)[0] != player.id:
        raise Refusal(400, 12, "ERROR_TEAM_NOT_CAPTAIN")
    kicked = state.player(asked.memberid)
    await push(kicked.id, "KickTeamNotify")
    await leave(kicked)


async def ReadyTeam(player, asked, reply):
    player.ready = asked.ready
    for member in team_of(player):
        await push(member, "ReadyTeamNotify", userid=player.id, ready=asked.ready)


async def SendTeamBroadcast(player, asked, reply):
    for member in team_of(player):
        if member != player.id:
            await push(member, "TeamBroadcastNotify", userid=player.id, data=asked.data)


# ---- What players store

def SetKeyValue(player, asked, reply):
    player.values[asked.key] = asked.value


def GetKeyValue(player, asked, reply):
    reply.value = player.values.get(asked.key, b"")


def saves_of(player, slot):
    if not player.saves.get(slot):
        raise Refusal(404, 191, "ERROR_DOWNLOAD_CLIENT_SAVE_FILE")
    return player.saves[slot]


def UploadClientSaveFile(player, asked, reply):
    asked.client_save_file.userid = player.id
    asked.client_save_file_summary.slot = asked.slot
    player.saves.setdefault(asked.slot, []).append((asked.client_save_file, asked.client_save_file_summary))


def DownloadClientSaveFile(player, asked, reply):
    reply.client_save_file.CopyFrom(saves_of(player, asked.slot)[-1][0])


def GetClientSaveFileSummary(player, asked, reply):
    reply.client_save_file_summary.CopyFrom(saves_of(player, asked.slot)[-1][1])


def GetClientSaveFileSummaries(player, asked, reply):
    reply.client_save_file_summaries.extend(saves[-1][1] for _, saves in sorted(player.saves.items()))


def GetClientSaveFileSummaryBackups(player, asked, reply):
    for number, (_, summary) in enumerate(saves_of(player, asked.slot)[:-1], 1):
        reply.client_save_file_summary_backups.append(summary)
        reply.seqnos.append(number)


def DownloadClientSaveFileBackup(player, asked, reply):
    saves = saves_of(player, asked.slot)
    if not 0 < asked.seqno < len(saves):
        raise Refusal(404, 193, "ERROR_DOWNLOAD_CLIENT_SAVE_FILE_BACKUP")
    reply.client_save_file_backup.CopyFrom(saves[asked.seqno - 1][0])


# ---- Fights

def GetFightServices(player, asked, reply):
    reply.fight_services.extend(state.fight_services)


def GetLobbyServices(player, asked, reply):
    reply.lobby_services.extend(state.lobby_services)


def ReportClientAnalyticEvent(player, asked, reply):
    pass


def DelPveFightField(player, asked, reply):
    pass
