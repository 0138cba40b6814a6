"""The account service: who a player is, and the token that proves it."""

import hashlib
import secrets

from state import Refusal, state

SIGNATURE = "Orvane-Orvservice-Account-"
PATIENCE = 300  # seconds that a signature is good for


def issue(account):
    """A new token; those before it go on until they end."""
    token = state.secret(secrets.token_hex(16))
    account.tokens[token] = state.now() + state.token_life
    return token, account.tokens[token]


def sign_in(reply, **key):
    account = state.account(**key)
    reply.accountid = account.id
    reply.token, reply.expire = issue(account)
    return account


def owner_of(token):
    account = next((known for known in state.accounts if token in known.tokens), None)
    if account is None or account.tokens[token] <= state.now():
        raise Refusal(401, 1, "ERROR_AUTH")
    return account


def check_signature(request, phone):
    stamp = request.headers.get(SIGNATURE + "Timestamp", "")
    expected = hashlib.md5((phone + stamp + state.signing_secret).encode()).hexdigest()
    is_fresh = stamp.isdigit() and abs(int(stamp) - state.now()) < PATIENCE
    if not is_fresh or request.headers.get(SIGNATURE + "Signature") != expected:
        raise Refusal(403, 1, "ERROR_AUTH")


def send_code(phone):
    state.codes[phone] = state.secret(f"{secrets.randbelow(90_000_000) + 10_000_000}")
    return state.codes[phone]


def check_code(phone, code):
    """Good for one use."""
    if not code or state.codes.pop(phone, None) != code:
        raise Refusal(403, 265, "ERROR_TRANSFER_ACCOUNT_INVALID_CODE")


def guest(request, asked, reply):
    if not asked.guestid:
        raise Refusal(400, 2, "ERROR_PARAM")
    sign_in(reply, guest=state.secret(asked.guestid))
    reply.guestid = asked.guestid


def send_sms(request, asked, reply):
    check_signature(request, asked.phonenum)
    reply.code = send_code(asked.phonenum)


def auth_sms(request, asked, reply):
    check_code(asked.phonenum, asked.code)
    sign_in(reply, phone=asked.phonenum)


def oauth(request, asked, reply):
    account = next((known for known in state.accounts if (asked.provider, asked.credential) in known.oauths), None)
    if account is None:
        raise Refusal(404, 3, "ERROR_USER_NOT_EXIST")
    reply.accountid = account.id
    reply.token, reply.expire = issue(account)
    reply.oauth.provider, reply.oauth.userid = asked.provider, asked.credential


def renew(request, asked, reply):
    account = owner_of(asked.token)
    del account.tokens[asked.token]
    reply.accountid = account.id
    reply.token, reply.expire = issue(account)


def exist(request, asked, reply):
    reply.exist = any((asked.provider, asked.credential) in known.oauths for known in state.accounts)


def bind(request, asked, reply):
    account = owner_of(asked.token)
    account.oauths.append((asked.provider, asked.credential))
    reply.accountid = account.id


def profile(request, asked, reply):
    account = owner_of(asked.token)
    reply.accountid, reply.guestid, reply.phonenum = account.id, account.guest, account.phone
    for provider, user in account.oauths:
        reply.oauths.add(provider=provider, userid=user)


CALLS = {
    "guest": (guest, "ApiGuest"), "send/sms": (send_sms, "ApiSendSMS"), "auth/sms": (auth_sms, "ApiAuthSMS"),
    "oauth": (oauth, "ApiOauth"), "renew": (renew, "ApiRenew"), "exist": (exist, "ApiExist"), "bind": (bind, "ApiBind"),
    "profile": (profile, "ApiProfile"),
}
