"""wander.py PROGRAM FOLDER RUNS SEED: plays by hand, at random; ./wander explains."""
import collections
import pathlib
import random
import re
import subprocess
import sys
import threading

STEPS = 60         # of a run
PATIENCE = 300     # seconds that a run may take
BUSY = "Address already in use"  # by another run that hosts a match, too
END = "wait for what?"  # the answer to a bare "wait", which needs no scripts
KEYS = ["A", "D", "J", "K", "L", "Space", "Return", "Escape", "Up Arrow", "Down Arrow"]


class Run:
    """One program, with everything that was said on both sides."""

    def __init__(self, program):
        environment = {"ASAN_OPTIONS": "detect_leaks=0"}  # the script engine keeps what it likes
        self.process = subprocess.Popen([program], stdin=subprocess.PIPE, stdout=subprocess.PIPE, stderr=subprocess.STDOUT,
                                        text=True, errors="replace", env=environment)
        self.lines, self.log = [], []
        self.watch = threading.Timer(PATIENCE, self.process.kill)
        self.watch.start()

    def tell(self, line):
        self.lines.append(line)
        try:
            self.process.stdin.write(line + "\n")
            self.process.stdin.flush()
        except BrokenPipeError:
            pass  # it has ended

    def ask(self, line):
        """The answer; nothing once the game has ended."""
        self.tell(line)
        self.tell("wait")
        answer = []
        for text in self.process.stdout:
            if text.startswith(END):
                return answer
            answer.append(text.rstrip("\n"))
            self.log.append(answer[-1])
        return None

    def finish(self):
        """What went wrong; empty when nothing did."""
        self.process.stdin.close()
        self.log += self.process.stdout.read().splitlines()
        code = self.process.wait()
        self.watch.cancel()
        if code != 0:
            return f"ended with {code}"
        return next((line for line in self.log if "|Error|" in line and BUSY not in line), "")


def choose(dice, buttons, top):
    kind = dice.random()
    if top == "Fight" and kind < 0.6:  # as somebody who means it
        seconds = dice.randint(5, 30)
        return [f"run require('autoplay').fight({seconds}) || ''", f"wait {60 * seconds}"]
    if buttons and kind < 0.5:
        return [f"tap {dice.choice(buttons)}"] * dice.choice([1, 1, 1, 2])
    if kind < 0.8:
        key = dice.choice(KEYS)
        return [f"hold {key}", f"wait {dice.randint(1, 60)}", f"release {key}"]
    if kind < 0.9:
        return [f"tap {dice.randint(0, 1279)},{dice.randint(0, 719)}"]
    if kind < 0.92:
        return ["run CS.GameGlobal.Instance.ResetGame() || ''"]
    return [f"wait {dice.randint(1, 300)}"]


def wander(program, dice, reached):
    run = Run(program)
    run.tell("wait scene ScenePatch")
    for _ in range(STEPS):
        screen = run.ask("screen")
        if screen is None:
            break
        # A scene or window, or an element in it; texts of several lines and what the game says are neither.
        places = [line for line in screen if re.fullmatch(r"\w+|  \S+ -?\d+,-?\d+.*", line)]
        surfaces = [line for line in places if not line.startswith(" ")]
        reached.update(set(surfaces))
        # The topmost window is the last, and only its buttons can be tapped.
        last = max((i for i, line in enumerate(places) if not line.startswith(" ")), default=0)
        buttons = [line.split()[0] for line in places[last + 1:] if "Button" in line or "Slider" in line]
        for line in choose(dice, buttons, places[last] if places else ""):
            run.tell(line)
        run.tell(f"wait {dice.randint(1, 30)}")
    return run, run.finish()


def main():
    program, folder, runs, seed = sys.argv[1], pathlib.Path(sys.argv[2]), int(sys.argv[3]), int(sys.argv[4])
    folder.mkdir(parents=True, exist_ok=True)
    reached, failures = collections.Counter(), 0
    for number in range(seed, seed + runs):
        run, problem = wander(program, random.Random(number), reached)
        if not problem:
            continue
        failures += 1
        (folder / f"{number}.txt").write_text("\n".join(run.lines) + "\n")
        (folder / f"{number}.log").write_text("\n".join(run.log) + "\n")
        print(f"Run {number}: {problem}\n  {folder}/{number}.txt has its lines, {number}.log what was said.", flush=True)
    print(f"{runs} runs from seed {seed}, {failures} with problems. Seen while playing:")
    for place, count in reached.most_common():
        print(f"{count:7}  {place}")
    return failures > 0


if __name__ == "__main__":
    sys.exit(main())
