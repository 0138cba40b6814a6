// What the lines of level scripts and the regions of stages call by name.

const fight = require('lib/fight');
const {maySpit} = require('lib/foes');
const practice = require('lib/practice');
const sounds = require('lib/sounds');
const {showTip} = require('lib/tips');
const {translate} = require('lib/window');

const battle = () => CS.BattleBase.Cur;
const windows = () => CS.Moxa.UI.UIManager.Instance;

const hero = () => battle().PlayerSelf;

// The same one on all devices of a fight
function closestHero({Position: place}) {
  const wayTo = player => Math.abs(player.Position.x - place.x);
  return Array.from(battle().GetAllMainPlayers()).reduce((closest, player) => wayTo(player) < wayTo(closest) ? player : closest);
}

const {BattleGrimholdModeEvent} = CS.GamePlay.BattleGrimhold;

const items = new Map();  // of the hero's bag, by id
let safePlace;            // where a teleport without a target leads

function setItem(id, count) {
  const before = items.get(id) ?? 0;
  items.set(id, count);
  BattleGrimholdModeEvent.GrimholdPackageItemChange(id, before, count);
}

function findPlace(name) {
  const target = name && battle().MapMgr.FindMapElementByName(name);
  return target ? target.GetGlobalPosFp() : safePlace;
}

function buttonsOf(player) {
  const window = windows().FindWindow('Fight');
  return window && window.GetComponentsInChildren(CS.BattleSkillBtnList, true).find(({PlayerCached}) => PlayerCached === player);
}

// All heroes have the same buttons here. They show what each can do now.
function showSkills(player) { buttonsOf(player)?.MarkFullRebuild(); }

module.exports = {
  // Another run begins.
  forget() {
    items.clear();
    safePlace = undefined;
  },

  // ---- Waves
  BeginWave(wave, waveCount) { fight.mode.beginWave(wave, waveCount); },
  SendWave(wave, waveCount) {
    fight.mode.beginWave(wave, waveCount);
    practice.send(fight.mode);
  },
  Rest() { practice.rest(fight.mode); },
  NoticeHero(monster) { monster.TargetMgr.SetTarget(closestHero(monster)); },  // also from afar
  MaySpit: () => maySpit(battle()),
  GetDeadCount: () => fight.mode.deadCount,
  Remember(what, how) { require('lib/saves').active().set(what, how); },
  LightBeacon() {
    const light = CS.GameObject.Find('Rekindled');
    if (!light) return;
    light.GetComponent(CS.Moxa.VFX.ChangeMaskTexST).SetInMove(1, 0);
    fight.mode.lookAt(light.transform);
    showTip(translate('lantern.lit'), 4);
  },
  BringTide() { fight.mode.bringTide(); },
  LeaveOil() { fight.mode.leaveOil(); },
  IsOilLeft: () => Boolean(fight.mode.oil),
  NumberFloors() {
    for (const floor of battle().MapMgr.CurStageModel.Model.GetComponentsInChildren(CS.GamePlay.StagePart.ChangeNumberShow)) floor.ShowStatic(Number(floor.name));
  },
  OpenStairs(text) { fight.mode.openStairs(text); },
  BeginDark() { fight.mode.beginDark(); },
  AreLampsLit: () => fight.mode.lit.length > 0,
  IsKeeperDown: () => Boolean(fight.mode.isKeeperDown),

  // ---- Places
  BattleTeleport({stage, target, playerAction}) {
    const context = battle().BattleContextBase;
    if (stage && stage !== context.Stage) {
      context.Stage = stage;
      safePlace = undefined;  // it was in the other one
      battle().EnterStage(context, null);
    }
    const place = findPlace(target);
    for (const one of battle().GetAllMainPlayers()) {
      if (place) one.PositionFp = place;
      if (playerAction) one.ActionMgr.ChangeAction(playerAction);
    }
  },
  BattleExplorePlayerSelfTeleport(x, y) { fight.mode.travel(x, y); },
  BattleMorveSwitchScene({scene, entry}) { module.exports.BattleTeleport({stage: scene, target: entry}); },
  SaveAvatarSpot({target}) { safePlace = findPlace(target); },
  BattleMorveSetTempRebornPoint({x, y}) {
    safePlace = CS.BattleUtils.GetFp2ForTS(x, y);
    fight.mode.rest?.([x, y]);
  },

  // ---- What is seen
  BattleUIShowBossHP(boss) { fight.mode.boss = boss; },
  BattleUIHideBossHP() { fight.mode.boss = null; },
  SetHiddenUI({value}) { windows().ToggleWindowNormal(value !== 1); },
  ShowMessageTipWithAudioParam({Message}) { showTip(translate(Message)); },
  BllShowOneLineTip(text, seconds = 2, isKey = false) { showTip(isKey ? translate(text) : text, seconds); },
  BattleMorvePlayBubbleDlg({id}) { showTip(String(id)); },
  ChangeSkin({skinid}) {
    for (const one of battle().GetAllMainPlayersForDualMode(true)) one.Renderer.SetSkin(one.BaseID, skinid);
  },

  // ---- The bag
  BattleMorveAddPackageItem({id, num}) {
    setItem(id, (items.get(id) ?? 0) + num);
    if (num <= 0) return;
    showTip(translate(`item.${id}`));
    sounds.play('sfx_item');
  },
  BattleMorveSetPackageItem({id, num}) { setItem(id, num); },
  BattleMorveGetPackageItemNum: ({id}) => items.get(id) ?? 0,

  ErrorQuitToLobby() { require('lib/flow').enter('SceneLobby'); },  // the others go on

  // ---- Heroes
  UseHealthFlaskSuccPve() {
    const {Attr} = hero(), [{BreedDungeonMisc: {HealthFlaskHpr: share}}] = CS.Xlsx.Misc.All;
    Attr.SetHealthFlaskUseCount(Attr.HealthFlaskUseCount + 1);
    fight.mode.heal(Math.round(share * CS.BattleUtils.GetFloatForTS(Attr.MaxHpBaseOri)));
  },
  TeamPveIncreaseHealthFlaskUsedCount() { sounds.play('sfx_item'); },  // the battle has counted it, and heals who drinks
  ContractHealthFlaskTip() { showTip(translate('HealthFlask')); },  // earned one
  RefreshTeacherAndSummonSkills: showSkills,
  RefreshTeacherAndSummonSkills_OnlineMode: showSkills,
  RefreshUISkills: showSkills,
  BindActorSpecificSkillButtons: showSkills,
  RefreshSkillIconStyle: showSkills,
  GetSkillListUIByPlayerOrder: seat => buttonsOf(fight.mode.team[seat]) ?? null,
  GetStageIndex: () => Number(fight.mode.place ?? 0),  // in a row of them

  AwaitInteractDown: () => CS.Plexin.Package.Instance().players[0].GetButton('Interact'),
};
