"""Plays at random, from each place in turn."""
import random
import subprocess
import sys
from collections import Counter, defaultdict

from game import Game
from places import PLACES, SIGNED_IN, TOGETHER

PATIENCE = 900         # seconds that a run may take on a busy machine
FRAMES = 900           # that it lasts
FRAMES_TOGETHER = 300  # in real time, and for two
RUNS_OF_A_GAME = 100   # then another program begins
KEYS = ["A", "D", "S", "J", "K", "L", "Space", "Return", "Escape", "Up Arrow", "Down Arrow", "pad A", "pad B", "pad X"]
MODE = ("run 'mode: ' + (CS.BattleBase.Cur?.BattleJs?.BindingObject?.mode.constructor.name ?? 'none') + ' ' + "
        "(CS.BattleBase.Cur?.BattleContextBase?.Stage ?? '')")


def choose(dice, screen):
    """What a player does next, and how many frames that takes."""
    kind, frames = dice.random(), dice.randint(1, 60)
    if screen.top == "Fight" and kind < 0.6:  # as somebody who means it
        return [f"run require('autoplay').fight({frames // 6}) || ''", f"wait {10 * frames}"], 10 * frames
    if screen.buttons and kind < 0.6:
        button = dice.choice(screen.buttons)
        if button.endswith("/Quit") and dice.random() < 0.9:  # programs that play long show whether memory stays level
            button = screen.buttons[0]
        return [f"tap {button}"] * dice.choice([1, 1, 1, 2]) + [f"wait {frames}"], frames
    if kind < 0.85:
        key = dice.choice(KEYS)
        return [f"hold {key}", f"wait {frames}", f"release {key}", "wait 5"], frames
    if kind < 0.95:
        return [f"tap {dice.randint(0, 1279)},{dice.randint(0, 719)}", f"wait {frames}"], frames
    if kind < 0.96:
        return ["run CS.GameGlobal.Instance.ResetGame() || ''"], frames
    return [f"wait {3 * frames}"], 3 * frames


class Player:
    """Plays one run after the other, in few programs."""

    def __init__(self, program, folder):
        self.program, self.folder = program, folder
        self.games = {}                  # by what they can do
        self.services = None
        self.reached = Counter()
        self.memory = defaultdict(list)  # by how many runs the program had played

    def play(self, number):
        """What went wrong; empty when nothing did."""
        dice = random.Random(number)
        place = list(PLACES)[number % len(PLACES)]
        kinds = ["signed_in"] if place in SIGNED_IN else ["alone", "guest"] if place in TOGETHER else ["alone"]
        games = [self.begin(kind) for kind in kinds]
        said = games[0].ask(*PLACES[place])
        if place in TOGETHER:
            invite(said or [], *games)
        seen, left = set(), FRAMES_TOGETHER if place in TOGETHER else FRAMES
        while left > 0:
            for game in games:
                screen = game.look()
                modes = [line for line in game.ask(MODE) or [] if line.startswith("mode: ")]
                seen.update(screen.places, modes)
                lines, frames = choose(dice, screen)
                game.tell(*lines)
            left -= frames + 30
        self.reached.update(seen)
        problems = [self.end(kind, number) for kind in kinds]
        return next((f"Run {number}, {place}: {problem}" for problem in problems if problem), "")

    def begin(self, kind):
        """A game that stands before its first window."""
        if kind not in self.games:
            self.games[kind] = Game(self.program, *(self.find_services() if kind == "signed_in" else []))
            self.games[kind].runs = 0
        game = self.games[kind]
        game.runs += 1
        game.began = len(game.log)
        game.kill_in(PATIENCE)
        return game

    def find_services(self):
        if not self.services:
            self.services = subprocess.Popen([sys.executable, "-B", "tests/service"], stdin=subprocess.PIPE,
                                             stdout=subprocess.PIPE, text=True)
            self.port = self.services.stdout.readline().strip()
        return [f"services=http://127.0.0.1:{self.port}/locale"]

    def end(self, kind, number):
        """The program goes on with the next player, unless it has broken or played long enough."""
        game = self.games[kind]
        goes_on = game.ask(f"anew {number + 1}", "wait window Login") is not None
        if goes_on:
            self.memory[game.runs].append(game.memory())
        errors = game.errors(game.began)
        if goes_on and not errors and game.runs < RUNS_OF_A_GAME:
            return ""
        del self.games[kind]
        problem = game.finish() or next(iter(errors), "")
        if problem:
            game.save(self.folder / f"{number}_{kind}")
        return problem

    def stop(self):
        for game in self.games.values():
            game.finish()
        if self.services:
            self.services.stdin.close()


def invite(said, host, guest):
    """Both go into the room that the host has opened."""
    code = next((line.split("Code: ")[1] for line in said if "Code: " in line), "")
    guest.tell("wait window Login", "tap Start", "wait window Lobby",
               f"run require('lib/lounge').join('{code}').then(no => no || require('lib/together').enter()) && ''")
    for game in (host, guest):
        game.tell("pace real", "wait window Fight")


def print_findings(players):
    weights = defaultdict(list)
    for player in players:
        for runs, found in player.memory.items():
            weights[runs] += found
    for runs in sorted({min(10, max(weights)), max(weights)} if weights else {}):
        print(f"Memory after {runs} runs in one program: {sum(weights[runs]) // len(weights[runs])} MB")
    print("How many runs saw what:")
    for place, count in sum((player.reached for player in players), Counter()).most_common():
        print(f"{count:7}  {place}")
