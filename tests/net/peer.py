"""A web and WebSocket server for the network tests, on free ports of loopback.

It prints "HTTP-PORT HTTPS-PORT" and the file of its own certificate, which is for "localhost" only, and ends
when its standard input does.
"""

import asyncio
import base64
import collections
import hashlib
import logging
import os
import ssl
import subprocess
import sys
import tempfile

from aiohttp import WSMsgType, web

routes = web.RouteTableDef()
logging.disable()
sequences = collections.defaultdict(collections.Counter)  # "msgseq" of each request by its own name
files = {}


def note(request):
    if name := request.headers.get("x-name"):
        sequences[name][request.headers["msgseq"]] += 1


@routes.route("*", "/echo{rest:.*}")
async def echo(request):
    """Tells what came, and sends it back in the form that the query asks for."""
    note(request)
    body = await request.read()
    text = {
        "method": request.method,
        "path": request.raw_path,
        "query": dict(request.query),
        "headers": dict(request.headers),
        "names": [name.decode() for name, _ in request.raw_headers],
        "size": len(body),
    }
    return web.json_response(text, status=int(request.query.get("status", 200)))


@routes.route("*", "/mirror{rest:/?}")
async def mirror(request):
    """The request's body, with the headers and the status that the query names."""
    headers = {name[1:]: value for name, value in request.query.items() if name.startswith("_")}
    return web.Response(body=await request.read(), status=int(request.query.get("status", 200)), headers=headers)


@routes.get("/bytes/{count}")
async def some_bytes(request):
    note(request)
    await asyncio.sleep(int(request.query.get("wait", 0)) / 1000)
    count, piece = int(request.match_info["count"]), 1 << 20
    if count <= piece:
        return web.Response(body=b"x" * count)
    # Who waited until a busy machine has put a large one together would take the line for dead.
    response = web.StreamResponse(headers={"Content-Length": str(count)})
    await response.prepare(request)
    for start in range(0, count, piece):
        await response.write(b"x" * min(piece, count - start))
    return response


@routes.route("*", "/redirect")
async def redirect(request):
    return web.Response(status=int(request.query.get("status", 302)), headers={"Location": request.query["to"]})


@routes.get("/raw")
async def raw(request):
    """Exactly these characters, and no more. ACCEPT in them agrees to the WebSocket that is asked for."""
    key = request.headers.get("Sec-WebSocket-Key", "") + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11"
    accept = base64.b64encode(hashlib.sha1(key.encode()).digest())
    request.transport.write(request.query["reply"].encode("latin-1").replace(b"ACCEPT", accept))
    request.transport.close()
    return web.Response()


@routes.route("*", "/drop/{times}")
async def drop(request):
    """Breaks off in the middle of the first so many replies to a request."""
    note(request)
    response = web.StreamResponse(headers={"Content-Length": "1000"})
    if sum(sequences.get(request.headers.get("x-name"), {}).values()) > int(request.match_info["times"]):
        return web.Response(body=b"y" * 1000)
    await response.prepare(request)
    await response.write(b"y" * 500)
    request.transport.abort()
    return response


@routes.get("/sequences")
async def get_sequences(request):
    return web.json_response(sequences)


@routes.put("/files/{path:.*}")
async def put_file(request):
    files[request.match_info["path"]] = await request.read()
    return web.Response()


@routes.get("/files/{path:.*}")
async def get_file(request):
    body = files.get(request.match_info["path"])
    return web.Response(status=404, text="nothing here") if body is None else web.Response(body=body)


@routes.get("/half/{path:.*}")
async def half_file(request):
    """Announces a whole file and sends one half."""
    body = files[request.match_info["path"]]
    response = web.StreamResponse(headers={"Content-Length": str(len(body))})
    await response.prepare(request)
    await response.write(body[: len(body) // 2])
    request.transport.abort()
    return response


@routes.get("/socket")
async def socket(request):
    """Sends back what it gets; some texts make it do something else."""
    socket = web.WebSocketResponse(max_msg_size=0)
    await socket.prepare(request)
    async for message in socket:
        if message.type != WSMsgType.BINARY:
            continue
        order, _, rest = message.data.partition(b" ")
        if order == b"close":
            for word in rest.split():
                await socket.send_bytes(word)
            await socket.close(message=b"bye")
        elif order == b"abort":
            request.transport.abort()
        elif order == b"token":
            await socket.send_bytes(request.headers.get("Authorization", "none").encode())
        elif order == b"ping":
            await socket.ping(b"are you there")
            await socket.send_bytes(b"pinged")
        elif order == b"parts":
            for part, opcode, fin in ((b"one ", 2, 0), (b"two ", 0, 0), (b"three", 0, 1)):
                request.transport.write(bytes([opcode | fin << 7, len(part)]) + part)
        elif order == b"endless":
            request.transport.write(bytes([2 | 1 << 7, 127]) + int(rest).to_bytes(8, "big") + b"x" * 100)
        else:
            await socket.send_bytes(message.data)
    return socket


def make_certificate(folder):
    paths = [os.path.join(folder, name) for name in ("certificate.pem", "key.pem")]
    subprocess.run(
        ["openssl", "req", "-x509", "-newkey", "ec", "-pkeyopt", "ec_paramgen_curve:P-256", "-nodes", "-days", "2",
         "-subj", "/CN=localhost", "-addext", "subjectAltName=DNS:localhost", "-out", paths[0], "-keyout", paths[1]],
        check=True, stderr=subprocess.DEVNULL)
    return paths


async def main():
    app = web.Application(client_max_size=1 << 30)
    app.add_routes(routes)
    runner = web.AppRunner(app, access_log=None)
    await runner.setup()
    with tempfile.TemporaryDirectory() as folder:
        certificate, key = make_certificate(folder)
        tls = ssl.create_default_context(ssl.Purpose.CLIENT_AUTH)
        tls.load_cert_chain(certificate, key)
        await web.TCPSite(runner, "127.0.0.1", 0).start()
        await web.TCPSite(runner, "127.0.0.1", 0, ssl_context=tls).start()
        print(*(address[1] for address in runner.addresses), certificate, flush=True)
        await asyncio.get_running_loop().run_in_executor(None, sys.stdin.read)


asyncio.run(main())
