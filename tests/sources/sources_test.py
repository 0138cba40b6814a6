import os
import subprocess
import unittest
from pathlib import Path

import alone

CHECKOUT = Path(__file__).resolve().parents[2]


def sources():
    return [str(path) for top in ('src', 'tests', 'bench', 'tools') for path in sorted((CHECKOUT / top).rglob('*'))
            if path.suffix in ('.cpp', '.h')]


class Sources(unittest.TestCase):
    def test_each_is_formatted(self):
        done = subprocess.run(['clang-format-16', '--dry-run', '-Werror', *sources()], capture_output=True, text=True)
        if done.returncode:
            self.fail('clang-format-16 -i mends these:\n' + done.stderr)

    def test_each_compiles_alone(self):
        build = Path(os.environ['BUILD'])
        faults = alone.find_faults(alone.find_sources(build), build / 'compiled_alone')
        if faults:
            self.fail('These lack an #include:\n' + '\n'.join(faults))


if __name__ == '__main__':
    unittest.main()
