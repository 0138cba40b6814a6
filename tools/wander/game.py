"""The client, played by hand through its own lines; `./play --by-hand` takes the same."""
import re
import subprocess
import threading
from pathlib import Path

END = "wait for what?"  # the answer to a bare "wait", which needs no scripts
ENVIRONMENT = {"ASAN_OPTIONS": "detect_leaks=0:quarantine_size_mb=16:malloc_context_size=10"}  # scripts keep what they like


class Screen:
    """What a player sees: the scene, then its windows. The topmost with buttons is where something can be pressed."""

    def __init__(self, lines):
        self.places, self.top, self.buttons = [], "", []
        for line in lines or []:
            if re.fullmatch(r"\w+", line):
                self.places.append(line)
            elif re.match(r"  \S+ -?\d+,-?\d+ \S*(Button|Slider|Toggle|InputField)(?! \(disabled)", line):
                if self.top != self.places[-1]:
                    self.top, self.buttons = self.places[-1], []
                self.buttons.append(line.split()[0])


class Game:
    """One program, with everything that was said on both sides."""

    def __init__(self, program, *arguments):
        self.process = subprocess.Popen([program, *arguments], stdin=subprocess.PIPE, stdout=subprocess.PIPE,
                                        stderr=subprocess.STDOUT, text=True, errors="replace", env=ENVIRONMENT)
        self.lines, self.log = [], []
        self.watch = None
        self.was_killed = False

    def kill_in(self, seconds):
        """Unless it is told another time before."""
        if self.watch:
            self.watch.cancel()
        self.watch = threading.Timer(seconds, self.kill)
        self.watch.daemon = True
        self.watch.start()

    def kill(self):
        self.was_killed = True
        self.process.kill()

    def tell(self, *lines):
        self.lines += lines
        try:
            self.process.stdin.write("".join(line + "\n" for line in lines))
            self.process.stdin.flush()
        except BrokenPipeError:
            pass  # it has ended

    def ask(self, *lines):
        """All that it says to them; nothing once the game has ended."""
        self.tell(*lines, "wait")
        answer = []
        for text in self.process.stdout:
            if text.startswith(END):
                return answer
            answer.append(text.rstrip("\n"))
            self.log.append(answer[-1])
        return None

    def look(self):
        return Screen(self.ask("screen"))

    def errors(self, since=0):
        return [line for line in self.log[since:] if "|Error|" in line]

    def memory(self):
        """In MB."""
        status = Path(f"/proc/{self.process.pid}/status").read_text()
        return int(re.search(r"VmRSS:\s+(\d+)|$", status)[1] or 0) // 1024

    def finish(self):
        """How the program ended; empty when well."""
        try:
            self.process.stdin.close()
        except BrokenPipeError:
            pass
        self.log += self.process.stdout.read().splitlines()
        code = self.process.wait()
        if self.watch:
            self.watch.cancel()
        return "stood still" if self.was_killed else f"ended with {code}" if code else ""

    def save(self, path):
        """Its lines, which repeat everything, and what was said."""
        path.parent.mkdir(parents=True, exist_ok=True)
        path.with_suffix(".txt").write_text("\n".join(self.lines) + "\n")
        path.with_suffix(".log").write_text("\n".join(self.log) + "\n")
