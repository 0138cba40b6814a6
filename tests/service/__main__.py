"""All services that the client speaks to, in one process on the loopback.

It prints the port of its web server, and ends when its standard input does. The document that leads to everything
else is at /locale. A POST to /control, with JSON, changes how the services behave; its members are the functions
of `Control`. A GET of /control tells what came and which secrets went out:

    curl localhost:PORT/control -d '{"rule": {"path": "/account/auth/sms", "status": 500}}'
"""

import asyncio
import json
import logging
import sys

from aiohttp import WSMsgType, web

import account
import world
from lobby import lobby
from messages import from_plain, make, read_frame, read_request, unpack, write_frame, write_reply
from state import Player, Refusal, start_anew, state

routes = web.RouteTableDef()
logging.disable()
REPEATS = 200  # answers that are kept for calls that come again
answers = {}


# ---- How calls go wrong

async def misbehave(request):
    """What the rules want to happen instead of an answer; None: an honest answer."""
    rule = next((known for known in state.rules if request.path.startswith(known["path"])), None)
    if rule is None:
        return None
    rule["times"] = rule.get("times", 1_000_000) - 1
    if rule["times"] <= 0:
        state.rules.remove(rule)
    await asyncio.sleep(rule.get("wait", 0))
    if rule.get("silent"):
        await asyncio.sleep(3600)
    if rule.get("hang_up"):
        request.transport.abort()
        return web.Response()
    if rule.get("half"):
        begun = web.StreamResponse(headers={"Content-Length": "100"})
        await begun.prepare(request)
        await begun.write(b"half" * 12)
        request.transport.abort()
        return begun
    if "status" in rule or "error" in rule:
        error = {"name": rule.get("error", "ERROR_DB"), "code": rule.get("code", 4)}
        headers, body = write_reply(request, error=error)
        return web.Response(status=rule.get("status", 200), headers=headers, body=body)
    if "body" in rule:
        return web.Response(body=rule["body"].encode("latin-1"), headers={"Content-Type": "application/wireformat"})
    return None


# ---- Calls

async def answer(request, function, asker, names):
    """`names` are those of the request and of the reply."""
    if (wrong := await misbehave(request)) is not None:
        return wrong
    body = await request.read()
    # A call that the client repeats, because the answer got lost, may not count twice.
    key = (request.path, request.headers.get("msgseq"), request.headers.get("Authorization"), body)
    if key not in answers:
        try:
            asked, reply = read_request(names[0], request, body), make(names[1])
            done = function(asker(request), asked, reply)
            if asyncio.iscoroutine(done):
                await done
            answers[key] = 200, *write_reply(request, reply)
        except Refusal as refusal:
            answers[key] = refusal.status, *write_reply(request, error=refusal.error)
        if len(answers) > REPEATS:
            answers.pop(next(iter(answers)))
    status, headers, body = answers[key]
    return web.Response(status=status, headers=headers, body=body)


@web.middleware
async def take_note(request, handler):
    if not request.path.startswith("/control"):
        state.calls.append(request.method + " " + request.path)
    return await handler(request)


@web.middleware
async def answer_as_servers_do(request, handler):
    """After an interim reply, in chunks, and packed for whoever doesn't refuse it."""
    if request.path.startswith("/control"):
        return await handler(request)
    request.transport.write(b"HTTP/1.1 103 Early Hints\r\nLink: </news>; rel=preload\r\n\r\n")
    response = await handler(request)
    if isinstance(response, web.Response) and not response.prepared:
        codings = request.headers.get("Accept-Encoding", "*")
        if "Content-Encoding" not in response.headers and ("gzip" in codings or "*" in codings):
            response.enable_compression(web.ContentCoding.gzip)
        response.enable_chunked_encoding()
    return response


@routes.post("/account/{call:.+}/")
async def call_account(request):
    function, name = account.CALLS[request.match_info["call"]]
    names = ["orvservice.account." + name + end for end in ("Request", "Response")]
    return await answer(request, function, lambda request: request, names)


@routes.route("*", "/world/{call}/")
async def call_world(request):
    name = request.match_info["call"]
    function = getattr(world, name, None)
    if function is None:
        return web.Response(status=404)
    names = [f"zarn.world.Api{name}.{request.method.lower()}.{end}" for end in ("req", "res")]
    has_player = name != "Auth" and name not in world.TRANSFERS
    return await answer(request, function, world.player_of if has_player else lambda request: request, names)


@routes.route("*", "/announce/{rest:.*}")
async def announce(request):
    def fill(_, asked, reply):
        title, content = ("欢迎", "灯已点亮。") if asked.lang == "chs" else ("Welcome", "The lamp is lit.")
        reply.announcements.add(id="1", title=title, content=content, time=state.now(), publisher="Lamp house")
    names = ["orvservice.announce.ApiAnnouncement" + end for end in ("Request", "Response")]
    return await answer(request, fill, lambda request: request, names)


# ---- Where everything is

def address(request, path, scheme="http"):
    return {"urls": [f"{scheme}://{request.host}{path}"]}


@routes.get("/locale{rest:/?}")
async def locale(request):
    if (wrong := await misbehave(request)) is not None:
        return wrong
    entries = [{"id": "301", "name": "elsewhere"}, {"id": "1", "name": "here", "services": {"list": address(request, "/list")}}]
    return web.json_response({"entries": entries}, content_type="application/text")


@routes.get("/list/world/")
async def worlds(request):
    def fill(_, asked, reply):
        if state.closed_until:
            reply.closed.to = state.closed_until
        world = reply.worlds.add(id="1", name="Sable")
        for name in ("account", "world", "announce"):
            world.services[name].urls.extend(address(request, "/" + name)["urls"])
        for name in ("connect", "lobby"):
            world.services[name].urls.extend(address(request, "/" + name, "ws")["urls"])
        world.switches.update(state.switches)
    names = ["orvservice.list.ApiWorld" + end for end in ("Request", "Response")]
    return await answer(request, fill, lambda request: request, names)


# ---- The connection that players keep

class Socket:
    def __init__(self, web_socket, transport):
        self.web_socket, self.transport = web_socket, transport
        self.is_silent = False

    async def tell(self, message, seq=0):
        if not self.is_silent:
            await self.web_socket.send_bytes(write_frame(message, seq))


@routes.get("/connect{rest:/?}")
async def connect(request):
    if (wrong := await misbehave(request)) is not None:
        return wrong
    try:
        player = world.player_of(request)
    except Refusal as refusal:
        return web.Response(status=refusal.status)
    if player.socket is not None:
        await player.socket.tell(make("orvservice.connect.KickoutNotify", reason=1))
    web_socket = web.WebSocketResponse()
    await web_socket.prepare(request)
    socket = player.socket = Socket(web_socket, request.transport)
    async for frame in web_socket:
        if frame.type != WSMsgType.BINARY:
            continue
        message = read_frame(frame.data)
        state.calls.append("SOCKET " + message.DESCRIPTOR.full_name)
        if message.DESCRIPTOR.name == "HeartbeatRequest":
            await socket.tell(make("orvservice.connect.HeartbeatResponse", sendUnixMilli=message.sendUnixMilli,
                                   recvUnixMilli=state.now() * 1000))
    if player.socket is socket:
        player.socket = None
    return web_socket


# ---- Control

class Control:
    """One function for each member of the order. Those about players take their id, or none for all."""

    def reset(self, _):
        start_anew()
        answers.clear()
        lobby.__init__()

    def rule(self, rule):
        """For calls whose path begins with `path`, `times` over: `wait` seconds, then be `silent`, `hang_up`,
        answer with `half` a reply, a `status`, an `error` or another `body`."""
        state.rules.append(rule)

    def clock(self, seconds):
        state.clock_offset += seconds - state.now()

    def honest(self, _):
        state.rules.clear()

    def set(self, values):
        """Members of the state: clock_offset, token_life, closed_until, switches …"""
        for name, value in values.items():
            getattr(state, name)
            setattr(state, name, value)

    def lobby_server(self, values):
        """One more, fuller than the real one, so clients try it first."""
        state.lobby_services = [make("zarn.world.LobbyService", max_load=100, load=50, **values), *state.lobby_services]

    def player(self, values):
        for player in self.players(values.pop("id", None)):
            for name, value in values.items():
                setattr(player, name, value)

    def forget_tokens(self, _):
        for known in state.accounts:
            known.tokens.clear()
        for player in state.players.values():
            player.tokens.clear()

    async def push(self, order):
        for player in self.players(order.get("id")):
            await player.socket.tell(from_plain(order["type"], order.get("message", {})), order.get("seq", 0))

    async def frame(self, order):
        """Raw bytes."""
        for player in self.players(order.get("id")):
            await player.socket.web_socket.send_bytes(order["bytes"].encode("latin-1"))

    def visitor(self, order):
        """Somebody in the player's waiting room: an id, a name for those who come, and what goes to the others."""
        lobby.visit(order)

    async def friend(self, order):
        """Another player of an id and a name makes `calls` of the world service: pairs of their name and their fields."""
        player = state.players.setdefault(order["id"], Player(order["id"], name=order["name"]))
        for name, fields in order["calls"]:
            asked, reply = from_plain(f"zarn.world.Api{name}.post.req", fields), make(f"zarn.world.Api{name}.post.res")
            done = getattr(world, name)(player, asked, reply)
            if asyncio.iscoroutine(done):
                await done

    def break_sockets(self, player_id):
        for player in self.players(player_id):
            player.socket.transport.abort()

    def silence_sockets(self, is_silent):
        for player in self.players(None):
            player.socket.is_silent = is_silent

    @staticmethod
    def players(player_id):
        players = [known for known in state.players.values() if player_id in (None, known.id)]
        return players


@routes.post("/control")
async def control(request):
    for name, value in json.loads(await request.read()).items():
        done = getattr(Control(), name)(value)
        if asyncio.iscoroutine(done):
            await done
    return web.Response()


@routes.get("/control")
async def report(request):
    online = [player.id for player in state.players.values() if player.socket is not None]
    return web.json_response({"calls": state.calls, "secrets": state.secrets, "online": online})


class Echo(asyncio.DatagramProtocol):
    """By which players measure how far a fight would be."""

    def connection_made(self, transport):
        self.transport = transport

    def datagram_received(self, data, sender):
        self.transport.sendto(data, sender)


async def main():
    app = web.Application(client_max_size=1 << 26, middlewares=[take_note, answer_as_servers_do])
    app.add_routes(routes)
    runner = web.AppRunner(app, access_log=None)
    await runner.setup()
    loop = asyncio.get_running_loop()
    echo, _ = await loop.create_datagram_endpoint(Echo, local_addr=("127.0.0.1", 0))
    rooms = await asyncio.start_server(lobby.serve, "127.0.0.1", 0)
    await web.TCPSite(runner, "127.0.0.1", int(sys.argv[1]) if len(sys.argv) > 1 else 0).start()

    echo_port, lobby_port = echo.get_extra_info("sockname")[1], rooms.sockets[0].getsockname()[1]
    type(state).fight_services = [make("zarn.world.FightService", id="near", zone_id="loopback", max_load=100, load=10,
                                       name={"enu": "This machine"}, speed_test_urls=[f"127.0.0.1:{echo_port}"])]
    type(state).lobby_services = [make("zarn.world.LobbyService", id="lobby", max_load=100, load=10,
                                       max_user_num_in_room=4, login_urls={"tcp": f"127.0.0.1:{lobby_port}"})]
    print(runner.addresses[0][1], flush=True)
    await loop.run_in_executor(None, sys.stdin.read)


asyncio.run(main())
