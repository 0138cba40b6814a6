"""Kills the game at any moment, often while it saves, and looks whether all that was saved is there afterwards."""
import json
import random
import shutil
import tempfile
from pathlib import Path

from game import Game

LONGEST = 5     # seconds that somebody plays before the game is killed
PATIENCE = 120  # seconds that a start may take
KILLS_OF_A_PLAYER = 20
# What is kept where: how scripts write a number there, and read it
FILES = {
    "slot": ("require('lib/saves').active().set('number', {0})", "require('lib/saves').active().get('number')"),
    "player": ("require('lib/files').player().set('number', {0})", "require('lib/files').player().get('number')"),
    "game": ("require('lib/files').game().set('number', {0})", "require('lib/files').game().get('number')"),
    "settings": ("CS.SettingsManager.Instance.CameraSettings.PvpFightZLevel = {0}; CS.SettingsManager.Instance.GameSettings.Save()",
                 "CS.SettingsManager.Instance.CameraSettings.PvpFightZLevel"),
}
READ = "run 'found ' + JSON.stringify({%s, run: Number(Boolean(require('lib/runs').saved()))})" % ", ".join(
    f"{name}: {read} ?? 0" for name, (_, read) in FILES.items())
EXPLORE = ["wait window Fight", "run require('lib/fight').mode.hero.BuffMgr.BuffAttr.Invincipal = 1",
           "run require('autoplay').fight(3) || ''", "wait 200",
           "run CS.Moxa.UI.UIManager.Instance.AcquireWindow('Pause') && ''", "wait window Pause", "wait 10",
           "tap Panel/Leave", "wait scene SceneLobby", "wait window Lobby", "wait 10"]


class Player:
    """Somebody whose game is killed again and again, and who knows what was saved."""

    def __init__(self, program, dice):
        self.program, self.dice = program, dice
        self.folder = Path(tempfile.mkdtemp(prefix="wander_"))
        self.tried = 0                             # the last number that was written
        self.kept = dict.fromkeys([*FILES, "run"], 0)  # what certainly was
        self.cut = 0                               # saves that a kill has cut short

    def live(self):
        """From a start to the kill. Tells what was wrong; nothing when all was well."""
        self.game = game = Game(self.program, f"player={self.folder}")
        starts_in_vain = self.dice.random() < 0.1
        game.kill_in(self.dice.uniform(0, 2) if starts_in_vain else PATIENCE)
        said = game.ask("wait window Login", "tap Start", "wait window Lobby", READ)
        problem = ""
        if said is not None:
            problem = self.compare(said)
            game.kill_in(self.dice.uniform(0, LONGEST))
            while self.save(self.dice.randint(1, 40)) and self.explore():
                pass
        elif not starts_in_vain:
            problem = "it didn't start"
        game.finish()
        self.cut += any(self.folder.rglob("*_tmp"))
        damaged = [f"{path} is damaged" for path in self.folder.rglob("*.damaged*")]
        return next(filter(None, [problem, *game.errors(), *damaged]), "")

    def compare(self, said):
        found = next((json.loads(line.removeprefix("found ")) for line in said if line.startswith("found ")), {})
        for name, kept in self.kept.items():
            if not kept <= found.get(name, -1) <= max(self.tried, 1):
                return f"{name}: {kept} was saved, {found.get(name)} is there"
        self.kept = found
        return ""

    def save(self, times):
        for _ in range(times):
            name = self.dice.choice(list(FILES))
            self.tried += 1
            if self.game.ask(f"run {FILES[name][0].format(self.tried)}") is None:
                return False
            self.kept[name] = self.tried
        return True

    def explore(self):
        """Goes on with the run through the fens, and leaves it again."""
        way = ["tap Menu/Fens", *(["wait window Run", "tap Panel/GoOn"] if self.kept["run"] else [])]
        if self.game.ask(*way, *EXPLORE) is None:
            return False
        self.kept["run"] = 1
        return True


def kill(program, folder, cuts, number):
    """Some kills of one player. Adds how many of them cut a save short."""
    player = Player(program, random.Random(number))
    for _ in range(KILLS_OF_A_PLAYER):
        if problem := player.live():
            player.game.save(folder / f"kill_{number}")
            return f"{problem}; the player's files are in {player.folder}"
    cuts.append(player.cut)
    shutil.rmtree(player.folder)
    return ""
