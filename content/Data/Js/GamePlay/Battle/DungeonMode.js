const TeamMode = require('GamePlay/Battle/TeamMode').default;
const {showTip} = require('lib/tips');
const {fill, translate} = require('lib/window');

const rooms = ['Stage01/101001', 'Stage01/101002', 'Stage01/101003'];
const isReady = 999;  // for the next room

// While the heroes are on their way to it
function load(room) {
  const batch = new CS.BattlePreloadBatch(), rooms = CS.MapResourceManager.Instance;
  batch.DoPreloadAsync(room, CS.BattlePreloadStageType.Normal, () => rooms.SetRetainer(batch.Retainer));
}

// The team dungeon: one room after the other. Nobody goes on before all are ready, and all begin a room in the same step.
exports.default = class DungeonMode extends TeamMode {
  restore = {code: CS.FightExDataType.TsBreedReconRestoreRooms, type: 'FightExDataBreedRestoreRoom', field: 'selectIndex'};
  stage = rooms[0];
  place = 0;
  wayOut = 0;  // where to go once the room is won: 1 is right
  Entry = CS.GamePlay.BattleProcess_TeamBreedEnterFight;

  get rules() { return CS.PvpBreedLogic.Instance; }
  get placeCount() { return rooms.length; }
  get room() { return CS.LockStepManager.Instance.m_WaitFightReconnect ? '' : fill('dungeon.room', this.place + 1, rooms.length); }
  get mayRise() { return super.mayRise || this.place + 1 < rooms.length; }  // the next room has waves, too

  beginStage() {
    if (this.isCleared) this.battle.TriggerBattleWin();
    else super.beginStage();
  }

  win() {
    if (this.place + 1 === rooms.length) return this.end(true);
    this.isCleared = true;
    if (CS.LockStepManager.Instance.m_fightReconnectData) this.FightReconnectData('1');  // what was told a moment ago holds no more
    load(rooms[this.place + 1]);
    const way = new CS.GamePlay.BattleProcess_TeamBreedExitStageToRight();
    way.IsBoss = this.place + 2 === rooms.length;
    this.wayOut = 1;
    this.pass(way, () => {
      this.wayOut = 0;
      this.battle.SendOnlineExMessage(CS.FightExDataType.Init, isReady);
    });
    showTip(translate('dungeon.open'));
  }

  restart(seconds) {
    this.wayOut = 0;
    super.restart(seconds);
  }

  // Where states differ, it may be cleared for some only.
  FightReset() {
    this.isCleared = false;
    super.FightReset();
  }

  welcome(name) {
    if (!this.isCleared) return super.welcome(name);
    return name ? fill('dungeon.returned', name) : translate('dungeon.isBack');
  }

  EnterNextStage() {
    this.rules.PreloadFinished = false;
    CS.LockStepManager.Instance.ChangeSceneBegin();
    this.goTo(this.place + 1);
  }

  goTo(place) {
    if (place === this.place) return;
    this.place = place;
    this.isCleared = false;
    this.news = this.room;
    this.isRunning = false;
    const context = this.battle.BattleContextBase;
    context.Stage = rooms[place];
    this.battle.EnterStage(context, null);
  }
};
