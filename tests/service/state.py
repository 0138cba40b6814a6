"""What the services know. One process has one state; a test begins with a fresh one."""

import dataclasses
import time


class Refusal(Exception):
    def __init__(self, status, code, name):
        self.status = status
        self.error = {"type": "orvane.zarn.world.Error", "name": name, "code": code, "msg": name}


@dataclasses.dataclass
class Account:
    id: str
    phone: str = ""
    guest: str = ""
    oauths: list = dataclasses.field(default_factory=list)  # (provider, user)
    tokens: dict = dataclasses.field(default_factory=dict)  # when each ends


@dataclasses.dataclass
class Player:
    """An account in the world."""
    id: str
    name: str = ""
    tokens: dict = dataclasses.field(default_factory=dict)  # when each ends
    identity: tuple = ()  # name and number
    adult: bool = True
    forbid: bool = False
    remind: bool = False
    canceled: bool = False
    friends: list = dataclasses.field(default_factory=list)
    applies: list = dataclasses.field(default_factory=list)
    values: dict = dataclasses.field(default_factory=dict)
    saves: dict = dataclasses.field(default_factory=dict)    # by slot the (save, summary) pairs, the newest last
    team: str = ""
    ready: bool = False
    socket: object = None  # of the connect service


class State:
    signing_secret = "zarnsign"

    def __init__(self):
        self.clock_offset = 0
        self.token_life = 30 * 86400
        self.accounts, self.players = [], {}
        self.codes = {}
        self.teams = {}          # ids of the members, the captain first
        self.invitations = {}
        self.transfers = {}
        self.switches = {"guest": True, "nppa": False}
        self.closed_until = ""
        self.rules = []          # how calls go wrong, see control.py
        self.calls = []          # what came
        self.secrets = []        # what nobody else may see

    def now(self):
        return int(time.time()) + self.clock_offset

    def secret(self, text):
        self.secrets.append(text)
        return text

    def account(self, **key):
        (kind, value), = key.items()
        found = next((known for known in self.accounts if getattr(known, kind) == value), None)
        if found is None:
            found = Account(str(700_000_001 + len(self.accounts)), **key)
            self.accounts.append(found)
        return found

    def player(self, userid):
        if userid not in self.players:
            raise Refusal(404, 3, "ERROR_USER_NOT_EXIST")
        return self.players[userid]


state = State()


def start_anew():
    """In place, since everybody holds it."""
    state.__dict__.clear()
    state.__init__()
