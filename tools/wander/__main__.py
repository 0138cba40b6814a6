"""wander FOLDER JOBS random|kills|equal|runs COUNT SEED NAME=PROGRAM…: ./wander explains."""
import functools
import sys
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path
from queue import Queue

import equal
import kills
import roam
import runs
from places import FIGHTS


def do_all(jobs, work, things):
    """Several at a time. Prints each problem, and tells how many there were."""
    count = 0
    with ThreadPoolExecutor(jobs) as pool:
        for problem in filter(None, pool.map(work, things)):
            print(problem, flush=True)
            count += 1
    return count


def play_at_random(program, folder, jobs, numbers):
    players = [roam.Player(program, folder) for _ in range(jobs)]
    free = Queue()
    for player in players:
        free.put(player)

    def play(number):
        if number % 500 == 0:
            print(f"At run {number}", flush=True)
        player = free.get()
        try:
            return player.play(number)
        finally:
            free.put(player)

    problems = do_all(jobs, play, numbers)
    for player in players:
        player.stop()
    print(f"{len(numbers)} runs from seed {numbers[0]}, {problems} with problems.")
    roam.print_findings(players)
    return problems


def main():
    folder, jobs, kind, count, seed = Path(sys.argv[1]), int(sys.argv[2]), sys.argv[3], int(sys.argv[4]), int(sys.argv[5])
    builds = dict(argument.split("=", 1) for argument in sys.argv[6:])
    program = next(iter(builds.values()))
    if kind == "random":
        return play_at_random(program, folder, jobs, range(seed, seed + count))
    if kind == "kills":
        players, cuts = range(seed, seed + -(-count // kills.KILLS_OF_A_PLAYER)), []
        problems = do_all(jobs, functools.partial(kills.kill, program, folder, cuts), players)
        print(f"{len(players) * kills.KILLS_OF_A_PLAYER} kills of {len(players)} players, {sum(cuts)} of them in the midst of a "
              f"save; {problems} with problems.")
        return problems
    if kind == "runs":
        return runs.play_all(program, folder, functools.partial(do_all, jobs), range(seed, seed + count))
    problems = do_all(jobs, functools.partial(equal.compare, builds, folder, count), FIGHTS)
    print(f"{count} frames of {', '.join(FIGHTS)} with {', '.join(builds)}: {problems} differ.")
    return problems


if __name__ == "__main__":
    sys.exit(main() > 0)
