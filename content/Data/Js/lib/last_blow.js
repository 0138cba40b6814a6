// Who felled the hero, how, and what helps against him: the first that one wants to know of a defeat.

const {fill, translate} = require('lib/window');

const amber = '#ffd680';

let blow;

// Friends on other devices have fallen by blows of their own.
const isOwn = dead => dead.PlayerObjType === CS.PlayerObjType.MainHero && (!CS.LockStepManager.Instance.IsActive() || dead === CS.BattleBase.Cur.PlayerSelf);

function tellKiller({killer, action}) {
  const name = translate(`book.${killer}`), way = `lore.blow.${action}`, told = translate(way);
  return told === way ? fill('lore.killer', name) : fill('lore.blow', name, told);
}

// How close it was, for whoever tries again
function tellBoss({BaseID, Attr: {HP, MaxHp}}) {
  const number = CS.BattleUtils.GetFloatForTS;
  return fill('fight.bossLeft', translate(`boss.${BaseID}`), Math.ceil(100 * number(HP) / number(MaxHp)));
}

module.exports = {
  hear: {
    init() { blow = undefined; },
    die(dead, killer) {
      if (isOwn(dead)) blow = {killer: killer?.IsMonster ? killer.BaseID : undefined, action: killer?.ActionMgr?.CurrentActionName};
    },
  },

  // Where nobody struck, it was the dark, if there is any.
  tell({boss, nerves}) {
    const killer = blow?.killer ?? (blow && nerves && 'dark'), help = `help.foe.${killer || boss?.BaseID}`, advice = translate(help);
    return [
      killer && (killer === 'dark' ? translate('lore.dark') : tellKiller(blow)),
      boss && tellBoss(boss),
      advice !== help && `<color=${amber}>${advice}</color>`,
    ].filter(Boolean);
  },
};
