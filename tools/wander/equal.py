"""Plays a fight with one build, then the same keys with others, which must come to the same."""
import random
import subprocess

from game import END, ENVIRONMENT, Game
from places import FIGHTS, LOBBY

PATIENCE = 1200  # seconds that a play may take
STEP = 30        # frames between two looks at the battle's state
KEYS = ["A", "D", "S", "J", "K", "L", "pad A", "pad X"]


def act(dice, screen, place):
    """What a player does next, who comes back to the same place whenever something leads elsewhere."""
    if screen.top == "Fight" and dice.random() < 0.5:
        return ["run require('autoplay').fight(1) || ''", f"wait {STEP}"]
    if screen.top == "Fight":
        key = dice.choice(KEYS)
        return [f"hold {key}", f"wait {STEP}", f"release {key}"]
    if screen.top == "Result":
        return ["wait 100", "tap Panel/Lobby", "wait window Lobby", "wait 10"]
    if screen.top == "Lobby":
        return FIGHTS[place]
    return [f"tap {dice.choice(screen.buttons)}" if screen.buttons else "wait 1", f"wait {STEP}"]


def play(program, place, frames):
    """So many frames in fights: the game that has ended, and the battle's states on the way."""
    game, dice, states = Game(program), random.Random(place), []
    game.kill_in(PATIENCE)
    game.ask(*LOBBY)
    while frames > 0:
        screen = game.look()
        answer = game.ask(*act(dice, screen, place), "state")
        if answer is None:
            break
        states += answer
        frames -= STEP if screen.top == "Fight" else 0
    game.problem = game.finish()
    return game, without_log(states)


def repeat(program, lines):
    return subprocess.run([program], input="\n".join(lines) + "\n", stdout=subprocess.PIPE, stderr=subprocess.STDOUT, text=True,
                          errors="replace", env=ENVIRONMENT, timeout=PATIENCE, check=False).stdout.splitlines()


def without_log(said):
    """In the log builds may differ."""
    return [line for line in said if not line.startswith(("[", END))]


def compare(builds, folder, frames, place):
    """The first of the builds plays; it repeats that unseen, and the others seen. Tells where they part, or nothing."""
    first = next(iter(builds.values()))
    game, known = play(first, place, frames)
    if game.problem:
        game.save(folder / place)
        return f"{place}: {game.problem}"
    keys = [line for line in game.lines if line != "screen"]  # which may differ where nothing is heard
    plays = {"itself": (first, keys), "unseen": (first, [*LOBBY, "unseen", *keys[len(LOBBY):]])}
    plays |= {name: (program, keys) for name, program in builds.items() if program != first}
    for name, (program, lines) in plays.items():
        log = repeat(program, lines)
        found = without_log(log)
        if found == known:
            continue
        at = next((i for i, (one, other) in enumerate(zip(known, found)) if one != other), min(len(known), len(found)))
        game.save(folder / place)
        (folder / f"{place}_{name}.log").write_text("\n".join(log) + "\n")
        return f"{place}, {name}: line {at} is {found[at:at + 1]} in place of {known[at:at + 1]}"
    return ""
