"""Where a run can begin, and the lines that lead there."""


def fight(place):
    return [f"run require('lib/fight').place = '{place}'; require('lib/flow').enter('SceneFight')", "wait scene SceneFight",
            "wait window Fight"]


def together(scene):
    """Goes into a match for two; the other one joins by the code that it prints."""
    return [f"run `Code: ${{require('lib/lounge').openFor('{scene}', 2)}}`", "run require('lib/together').enter() || ''"]


def press(*keys):
    return [line for key in keys for line in (f"hold {key}", "wait 3", f"release {key}", "wait 5")]


# Unless it was chosen for the fight before
PLAY_HERE = ("run if (CS.GameObject.Find('Panel/Ask/Where/Choice/Label').GetComponent(CS.Label).text !== require('lib/window').translate('together.here'))"
             " require('autoplay').tap('Together', 'Panel/Ask/Where/Choice')")
LOBBY = ["wait window Login", "tap Start", "wait window Lobby", "wait 10"]
AS_GUEST = ["wait window Login", "run CS.SdkManager.Instance.SetSelectAuthChannel('guest') || ''",
            "pace real", "wait 30", *LOBBY[1:], "pace quick"]  # the services and the first fade need their time

# From the lobby
FIGHTS = {
    "practice": fight("fight"),
    "fens": fight("fens"),
    "stairwell": fight("stairwell"),
    "landing": fight("landing"),
    "storm": fight("lantern"),
    "cellar": fight("cellar"),
    "bosses": ["tap Menu/Bosses", "wait window Fight"],
    "couch": [*press("pad X"), "tap Menu/Together", "wait window Together", PLAY_HERE, "wait 5", "tap Panel/Ask/Open",
              "wait window ControllerBinding", "wait 30", *press("pad X", "J"), "wait 30", "tap Panel/Begin", "wait window Fight"],
}
# From the first window
ALONE = {
    "start": [],
    "settings": [*LOBBY, "tap Menu/Settings", "wait window Settings"],
    "story": [*LOBBY, "tap Menu/Story", "wait scene ScenePlot"],
    **{place: LOBBY + lines for place, lines in FIGHTS.items()},
}
# Beside tests/service
SIGNED_IN = {
    "sign-in": ["wait window Login", "tap Start"],
    "account": [*AS_GUEST, "tap Account", "wait window Account"],
    "friends": [*AS_GUEST, "tap Account", "wait window Account", "wait 10", "tap Panel/Friends", "wait window Friends"],
    "waiting room": [*AS_GUEST, "run require('lib/team').gather().catch(error => console.info(error.message)) && ''", "wait scene SceneWait"],
}
TOGETHER = {"boss rush": LOBBY + together("ScenePvpBoss"), "team fens": LOBBY + together("ScenePvpBreed"),
            "arena": LOBBY + together("ScenePvp")}
PLACES = {**ALONE, **SIGNED_IN, **TOGETHER}
