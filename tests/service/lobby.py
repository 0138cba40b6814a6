"""A lobby server: rooms of players who wait for a fight. Each message has its length and its id in front."""

import asyncio
import struct
from types import SimpleNamespace

from messages import make
from state import state

HEARTBEAT, ERROR, JOIN, INPUT, INPUT_NOTIFY, UPDATE, LIST, SWITCH, USER_DATA = 1, 10, 11, 12, 13, 14, 15, 16, 17
ROOM_FULL, ROOM_NOT_EXIST = 2003, 2002


class Lobby:
    def __init__(self):
        self.rooms = {}     # the guests of each
        self.visitors = {}  # those that only tests see to

    async def serve(self, reader, writer):
        guest = Guest(self, writer)
        try:
            while True:
                size, = struct.unpack(">I", await reader.readexactly(4))
                frame = await reader.readexactly(size)
                guest.take(int.from_bytes(frame[:2], "big"), frame[2:])
        except (asyncio.IncompleteReadError, ConnectionError):
            pass
        finally:
            guest.leave()
            writer.close()


    def visit(self, order):
        """Has somebody do something, in the first room unless it is told; whoever isn't there comes in."""
        guest = self.visitors.get(order["id"])
        if guest is None:
            guest = self.visitors[order["id"]] = Guest(self, SimpleNamespace(write=lambda _: None))
            guest.user = make("orvservice.lobby.User", id=order["id"], name=order.pop("name", ""))
            avatar = make("zarn.client.LobbyUserData")
            avatar.avatar.id = order.pop("hero", 0)
            guest.user.data = avatar.SerializeToString()
            guest.enter(order.pop("room", min(self.rooms, default=1)))
        if order.pop("leaves", False):
            self.visitors.pop(order["id"]).leave()
        else:
            message = make("zarn.client.LobbyRoomPlayerMsg", **order).SerializeToString()
            guest.take(INPUT, make("orvservice.lobby.RoomInputReq", input=message).SerializeToString())


lobby = Lobby()


class Guest:
    def __init__(self, lobby, writer):
        self.lobby, self.writer = lobby, writer
        self.room, self.most = 0, 4
        self.user = make("orvservice.lobby.User")

    def tell(self, number, name, **fields):
        body = make("orvservice.lobby." + name, **fields).SerializeToString()
        self.writer.write(struct.pack(">IH", len(body) + 2, number) + body)

    def others(self):
        return [other for other in self.lobby.rooms.get(self.room, []) if other is not self]

    def room_message(self):
        guests = self.lobby.rooms.get(self.room, [])
        return make("orvservice.lobby.Room", roomid=self.room, users=[guest.user for guest in guests], roomExistMs=1000)

    def leave(self):
        others = self.others()
        if others:
            self.lobby.rooms[self.room] = others
        else:
            self.lobby.rooms.pop(self.room, None)
        for other in others:
            other.tell(UPDATE, "RoomUpdateNotify", room=other.room_message())
        self.room = 0

    def tell_others(self):
        for other in self.others():
            other.tell(UPDATE, "RoomUpdateNotify", room=self.room_message())

    def enter(self, room):
        self.leave()
        self.room = room
        self.lobby.rooms.setdefault(room, []).append(self)
        self.tell_others()

    def take(self, number, body):
        if number == HEARTBEAT:
            asked = make("orvservice.lobby.HeartbeatReq", body)
            self.tell(HEARTBEAT, "HeartbeatRes", sendUnixMilli=asked.sendUnixMilli, recvUnixMilli=state.now() * 1000,
                      roomid=self.room, roomExistMs=1000)
        elif number == JOIN:
            asked = make("orvservice.lobby.RoomFastJoinReq", body)
            self.user, self.most = asked.user, asked.max_user_num_in_room or 4
            rooms = self.lobby.rooms
            free = next((room for room in sorted(rooms) if len(rooms[room]) < self.most), max(rooms, default=0) + 1)
            self.enter(free)
            self.tell(JOIN, "RoomFastJoinRes", room=self.room_message())
        elif number == INPUT:
            for other in self.others():
                other.tell(INPUT_NOTIFY, "RoomInputNotify", input=make("orvservice.lobby.RoomInputReq", body).input)
        elif number == LIST:
            rooms = [make("orvservice.lobby.RoomBrief", roomid=room, user_num=len(guests), max_num=self.most)
                     for room, guests in reversed(sorted(self.lobby.rooms.items()))]
            self.tell(LIST, "RoomListRes", rooms=rooms)
        elif number == SWITCH:
            self.switch(make("orvservice.lobby.RoomSwitchReq", body))
        elif number == USER_DATA:
            self.user.data = make("orvservice.lobby.SetUserDataReq", body).data
            self.tell_others()

    def switch(self, asked):
        guests = self.lobby.rooms.get(asked.roomid, [])
        if not guests or len(guests) >= self.most:
            self.tell(ERROR, "ReqError", roomid=asked.roomid, err=ROOM_FULL if guests else ROOM_NOT_EXIST)
            return
        self.user.data = asked.data
        self.enter(asked.roomid)
        self.tell(SWITCH, "RoomSwitchRes", room=self.room_message())
