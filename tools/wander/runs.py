"""Plays whole runs through the fens, each seed with each hero, and tells how they ended."""
import functools
import json
from collections import Counter

from game import Game
from places import LOBBY

PATIENCE = 1800  # seconds that a run may take on a busy machine
STUCK = 150      # of the battle, in which no lamp lights up and no blow lands
HEROES = {103501: "lamplighter", 101401: "ferrywoman", 102901: "shade", 103801: "stranger"}
OPEN = ("run { const saves = require('lib/saves').active(), beaten = {900002: 1, 900021: 1, 900022: 1, 900023: 1};"
        " for (const [key, value] of Object.entries({ferry: 'no', fens: 'lit', storm: 'calmed', book: {beaten, fights: [], oils: {}}})) saves.set(key, value); }")
STATE = ("run `state: ${JSON.stringify((({isOver = false, isWon = false, dark, battle, monsters, hero: {Position: {x, y}}}) => ({isOver, isWon, dark: dark.size, "
         "hp: monsters.reduce((sum, {Attr}) => sum + CS.BattleUtils.GetFloatForTS(Attr.HP), 0), "
         "seconds: battle.AccumulatedFightTime, room: battle.WorldMgr.CurrentRoom?.SaveData.ModelRes, x, y}))(require('lib/fight').mode))}`")
CHOICES = ("Oils", "Choice")


def enter(hero, seed):
    return [f"anew {seed}", *LOBBY, OPEN, f"run require('lib/heroes').choose({hero}); require('lib/fight').place = 'fens'; "
            f"Math.random = () => {(seed - 0.5) / 1e6}; require('lib/flow').enter('SceneFight')",
            "wait scene SceneFight", "wait window Fight", "wait until CS.BattleBase.Cur?.PlayerSelf", "unseen"]


def play(program, folder, ends, job):
    """What went wrong; empty when the run was won or lost."""
    hero, seed = job
    game = Game(program)
    game.kill_in(PATIENCE)
    game.ask(*enter(hero, seed))
    progress, since = None, 0
    while True:
        said = game.ask("run require('autoplay').fight(5) || ''", "wait 300", STATE)
        state = next((json.loads(line[7:]) for line in said or [] if line.startswith("state: ")), None)
        if not state or state["isOver"]:
            break
        now = state["dark"], state["hp"]
        if now != progress:
            progress, since = now, state["seconds"]
        if state["seconds"] - since > STUCK:
            break
        if game.look().top in CHOICES:
            game.ask("wait 30", "tap Panel/First", "wait 10")
    problem = game.finish() or next(iter(game.errors()), "")
    end = "broken" if problem or not state else "stuck" if not state["isOver"] else "won" if state["isWon"] else "lost"
    ends[HEROES[hero], end] += 1
    print(f"{seed:7} {HEROES[hero]:12} {end}", f"in {state['room']}, {state['seconds']} s" if state else "", flush=True)
    if end in ("won", "lost"):
        return ""
    game.save(folder / f"{seed}_{HEROES[hero]}")
    return f"Seed {seed}, {HEROES[hero]}: {problem or state}"


def play_all(program, folder, do_all, seeds):
    ends = Counter()
    problems = do_all(functools.partial(play, program, folder, ends), [(hero, seed) for seed in seeds for hero in HEROES])
    for name in HEROES.values():
        print(f"{name:12}", ", ".join(f"{count} {end}" for (hero, end), count in sorted(ends.items()) if hero == name))
    return problems
