"""Two programs go through the beginning of the fens together, as two players would."""

import os
import pathlib
import subprocess
import tempfile
import unittest

PROGRAM = pathlib.Path(os.environ['BUILD']) / 'zarn_by_hand'

# To the first lamp, whoever lights it; then each chooses an oil, and sees meanwhile how both fare.
PLAY = r"""
run globalThis.fight = require('lib/fight'); globalThis.windows = CS.Moxa.UI.UIManager.Instance; globalThis.begunAnew = 0
run { const {mode} = fight, {restart} = mode; mode.restart = (...how) => { ++begunAnew; restart.apply(mode, how); }; }
run globalThis.play = () => { const {explore, listens, tap} = require('autoplay'), {name} = windows.TopWindow; if (windows.IsTopWindow('Fight', true)) explore(); else if (name === 'Oils' && listens(name)) tap(name, 'Panel/First'); }
run globalThis.lives = () => ['First', 'Second', 'Third'].filter(row => windows.FindWindow('Oils')?.transform.Find(`Lives/${row}`).gameObject.activeInHierarchy)
wait until (play(), lives().length === 2)
wait until (play(), fight.mode.wave > 0 && fight.mode.gifts.every(({due}) => due === 0))
run `lamps: ${fight.mode.wave}, begun anew: ${begunAnew}`
run JSON.stringify(fight.mode.describeRun().team.map(({hero, oils}) => ({hero, oils})))
wait 120
"""


class Together(unittest.TestCase):
    def test_two_light_the_first_lamp(self):
        with tempfile.TemporaryDirectory() as folder:
            code = f'{folder}/code'
            players = []
            for name, first in (('host', f'host {code} ScenePvpBreed'), ('guest', f'join {code}')):
                lines = pathlib.Path(folder, name)
                lines.write_text(first + PLAY, encoding='utf-8')
                players.append(subprocess.Popen([PROGRAM, lines], stdout=subprocess.PIPE, stderr=subprocess.STDOUT, text=True))
            said = [player.communicate()[0] for player in players]
        self.assertEqual([player.returncode for player in players], [0, 0], said)
        # The last one may still read that the other has gone.
        told = [[line for line in text.splitlines() if line.startswith(('lamps: ', '[{'))] for text in said]
        self.assertEqual(told[0][0], 'lamps: 1, begun anew: 0')
        self.assertEqual(told[0], told[1])


if __name__ == '__main__':
    unittest.main()
