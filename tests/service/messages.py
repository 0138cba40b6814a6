"""The messages of schema/, by their full names, and the forms in which services write them."""

import base64
import json
import subprocess
from pathlib import Path

import lz4.frame
from google.protobuf import descriptor_pb2, descriptor_pool, json_format, message_factory

SCHEMA = Path(__file__).resolve().parents[2] / "schema"
PACKING_THRESHOLD = 1024


def read_schema():
    files = [str(path) for path in sorted((SCHEMA / "orvane").rglob("*.proto"))]
    made = subprocess.run(["protoc", f"-I{SCHEMA}", "--include_imports", "--descriptor_set_out=/dev/stdout", *files],
                          check=True, stdout=subprocess.PIPE).stdout
    pool = descriptor_pool.DescriptorPool()
    for file in descriptor_pb2.FileDescriptorSet.FromString(made).file:
        pool.Add(file)
    return pool


pool = read_schema()
factory = message_factory.MessageFactory(pool)


def make(type_name, encoded=b"", /, **fields):
    """An `orvane.` message; KeyError when there is none of the name."""
    message = factory.GetPrototype(pool.FindMessageTypeByName("orvane." + type_name))(**fields)
    message.MergeFromString(encoded)
    return message


def unpack(body, encoding):
    return lz4.frame.decompress(body) if encoding == "lz4" and body else body


def read_request(name, request, body):
    """The message in a request's body, or in the query of one without."""
    message = make(name)
    body = unpack(body, request.headers.get("Content-Encoding"))
    if not body:
        known = {field.name for field in message.DESCRIPTOR.fields}
        return json_format.ParseDict({key: value for key, value in request.query.items() if key in known}, message)
    if request.headers.get("Content-Type") == "application/json":
        return json_format.Parse(body, message)
    message.MergeFromString(body)
    return message


def write_reply(request, message=None, error=None):
    """The envelope as the request wants it: its headers and its body."""
    wants_json = request.headers.get("Accept") == "application/json"
    if wants_json:
        envelope = {}
        if message is not None:
            envelope["Message"] = {"Type": message.DESCRIPTOR.full_name, "Data": json_format.MessageToDict(message)}
        if error:
            envelope["Error"] = error
        body = json.dumps(envelope).encode()
    else:
        envelope = make("orvkit.httpkit.Response")
        if message is not None:
            envelope.message.type = message.DESCRIPTOR.full_name
            envelope.message.data = message.SerializeToString()
        if error:
            json_format.ParseDict(error, envelope.error)
        body = envelope.SerializeToString()
    headers = {"Content-Type": "application/json; charset=utf-8" if wants_json else "application/wireformat"}
    if len(body) >= PACKING_THRESHOLD and request.headers.get("Accept-Encoding") == "lz4":
        body = lz4.frame.compress(body)
        headers["Content-Encoding"] = "lz4"
    return headers, body


def write_frame(message, seq=0):
    data = message.SerializeToString()
    packed = len(data) > 4 * PACKING_THRESHOLD
    return make("orvkit.packit.Pack", lz4=packed, type=message.DESCRIPTOR.full_name, seq=seq,
                data=lz4.frame.compress(data) if packed else data).SerializeToString()


def read_frame(frame):
    pack = make("orvkit.packit.Pack", frame)
    return make(pack.type.removeprefix("orvane."), lz4.frame.decompress(pack.data) if pack.lz4 else pack.data)


def from_plain(name, fields):
    """From JSON as tests write it; fields of bytes are plain texts there."""
    message = make(name)
    plain = dict(fields)
    for field in message.DESCRIPTOR.fields:
        if field.type == field.TYPE_BYTES and field.name in plain:
            plain[field.name] = base64.b64encode(plain[field.name].encode()).decode()
    return json_format.ParseDict(plain, message)
