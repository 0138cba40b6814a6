const {Ardour} = require('lib/ardour');
const {Countdown} = require('lib/countdown');
const data = require('lib/data');
const fight = require('lib/fight');
const {setBar} = require('lib/foes');
const heroes = require('lib/heroes');
const {FirstSteps} = require('lib/first_steps');
const {FriendsStatus} = require('lib/friends_status');
const {Landmarks} = require('lib/landmarks');
const narrator = require('lib/narrator');
const oils = require('lib/oils');
const practice = require('lib/practice');
const prompts = require('lib/prompts');
const seats = require('lib/seats');
const {restOf, showCooldown} = require('lib/skills');
const sounds = require('lib/sounds');
const {StandBack} = require('lib/stand_back');
const {Swipes} = require('lib/swipes');
const {Tips} = require('lib/tips');
const touch = require('lib/touch');
const {Unseen} = require('lib/unseen');
const {Window, fill, translate, usesKeys} = require('lib/window');

const {AssetManagerBase} = CS.Moxa.Asset;
const {UIManager} = CS.Moxa.UI;

const input = () => CS.GameInputManager.Instance;

const shared = {ScenePvpBoss: 'bosses', ScenePvpBreed: 'fens', ScenePvp: 'arena'};  // what several devices play there
const whileFighting = ['Hero', 'Partner', 'Boss', 'Skills', 'BothSkills', 'Combo', 'Friends', 'Shouts', 'Unseen', 'Landmarks', 'Wave', 'Delay', 'Pause', 'Menu'];  // of no use before or after
const commands = {Attack: 'Attack', Skill1: 'Skill', Dash: 'Dash', Jump: 'Jump'};  // by the groups of skills that they start
const fading = ['Hero', 'Partner', 'Boss', 'Wave', 'Pause', 'Skills', 'BothSkills/First', 'BothSkills/Second', 'FoggedMap', 'MinimapWidget/Place', 'Friends', 'Shouts'];  // where somebody is behind them
const rows = {one: ['Skills'], both: ['BothSkills/First', 'BothSkills/Second']};   // of skills, by player
const countsLinger = 4, heartbeat = 0.9, warning = 5;  // seconds
const lowEdge = 130;  // from the middle of the picture up: what stands below it begins under the heroes' feet
const narrationGap = 24;
const belowBars = {one: -172, both: -330};  // for what one has done in a row
const friendHeight = 44;
const oilsInRow = 12, rowOfOils = 50;
const leftEdge = 44, partnerTop = -180, friendsTop = -166;
const belowClock = new CS.Vector2(-40, -160), belowMap = new CS.Vector2(-40, -346);
const shouts = [1, 2, 3, 4];  // to the others
const ownColor = new CS.Color(1, 0.74, 0.42, 1), ownSigns = ['Hero/HpBar/Hp', 'ArenaMap/Place/Frame/Scale/Move/Self', 'MinimapWidget/Place/Frame/Scale/Move/Self'];
const atBottom = 24, aboveSkills = 160;  // where tips stand; the second is for when something else has their place

// In the fens friends may fight one far away.
const farAway = 25;
const findBoss = ({boss, hero, watched, dark}) => (dark && boss && Math.abs(boss.Position.x - (watched ?? hero).Position.x) > farAway ? null : boss);

exports.default = class Fight extends Window {
  isMenu = false;
  hasFriends = false;
  texts = {
    'MinimapWidget/Confirm': 'map.travel', 'MinimapWidget/Hindrance': 'map.hindrance', 'LastSeconds/Panel/What': 'fight.wayOut',
    'Combo/Hits/What': 'fight.hits',
  };
  clicks = {
    Pause: 'pause', 'MinimapWidget/Place/Open': 'openMap', 'MinimapWidget/Blocker/Close': 'closeMap',
    'ArenaMap/Place/Open': 'openMap', 'ArenaMap/Blocker/Close': 'closeMap',
  };

  setup() {
    super.setup();
    this.edgeTexts();
    const isMeant = () => !['Controls', 'Result'].some(window => UIManager.Instance.FindWindow(window));  // they tell of themselves
    this.tips = new Tips(this, 'Tip', text => touch.tell(text, fight.mode.hero?.BaseID), isMeant);
    this.unseen = new Unseen(this.find('Unseen'));
    this.landmarks = new Landmarks(this.find('Landmarks'));
    this.poison = this.find('Poison').gameObject;
    this.peril = this.find('Peril').gameObject;
    this.countdown = new Countdown(this.find('Opening/Start'));
    this.friends = new FriendsStatus(this.find('Friends'));
    for (const call of shouts) {
      const place = this.find(`Shouts/${call}`);
      place.GetComponent(CS.Button).onClick.add(() => this.shout(call));
      place.GetComponent(CS.ButtonAction).OnClick.add(() => this.shout(call));
    }
    this.swipes = new Swipes(this.find('Swipes').gameObject);
    this.firstSteps = new FirstSteps(this, 'FirstSteps');
    this.standBack = new StandBack(fading.map(path => this.find(path)));
    this.scales = this.component.GetComponentsInChildren(CS.PlatformScaleSwitcher, true);
    this.counts = ['Hits', 'Kills'].map(name => {
      const row = this.find(`Combo/${name}`);
      return {row: row.gameObject, label: row.Find('Count').GetComponent(CS.Label), left: 0};
    });
    this.kills = this.counts[1];
    this.statuses = ['Hero', 'Partner'].map(name => this.find(name).GetComponent(CS.BattleUIPlayerStatusV2));
    this.boss = this.find('Boss').GetComponent(CS.BattleUIPlayerStatus);
    this.find('Menu').GetComponent(CS.ButtonAction).OnClick.add(() => this.closeMap() || this.pause());
    this.find('Map').GetComponent(CS.ButtonAction).OnClick.add(() => this.closeMap() || this.openMap());
    this.find('MapBack').GetComponent(CS.ButtonAction).OnClick.add(() => this.closeMap());
    this.pauseWithoutPad = () => {
      if (input().DualMode || input().InputSource === CS.GameInputManager.EInputSource.Joystick) this.pause();
    };
    this.pauseUnlessSeen = isSeen => { if (!isSeen) this.pause(); };
  }

  // They can be read whatever stands behind them. Buttons have a ground of their own.
  edgeTexts() {
    const edged = AssetManagerBase.Instance.LoadAsset('UI/Font/Edged', this.component);
    const texts = this.component.GetComponentsInChildren(CS.Label, true).filter(label => !label.GetComponentInParent(CS.Button, true));
    for (const label of texts) label.sharedMaterial = edged;
  }

  open() {
    const {hasBegun, partner, isWithOthers, isArena, players = []} = fight.mode, isTeam = partner || (isWithOthers && !isArena);
    this.rows = partner ? rows.both : rows.one;
    this.texts['Combo/Kills/What'] = isTeam ? 'fight.unhurt.team' : 'fight.unhurt';
    this.texts['MinimapWidget/Confirm'] = isWithOthers ? 'map.travel.all' : 'map.travel';
    this.find('MinimapWidget/Confirm').GetComponent(CS.ButtonAction).InputTag = this.texts['MinimapWidget/Confirm'];
    super.open();
    this.showFight(true);
    this.standBack.begin();
    this.showFriends(isWithOthers ? players : []);
    this.showHeroes(fight.mode);
    this.markHeroes(players);
    this.showMaps();
    this.find('Delay').gameObject.SetActive(CS.LockStepManager.Instance.IsActive());
    this.wave = undefined;
    this.showWave();
    this.untilBeat = this.warned = 0;
    this.isDown = fight.mode.isDown;
    this.tellWhere(fight.mode);
    this.firstSteps.start();
    this.countdown.begin(fight.mode);
    this.showControls();
    if (!hasBegun) CS.CameraDirector.Cur?.TeleportToTarget();  // to where it stays, now that it knows how near it is
    this.takeInput(fight.mode);
  }

  showHeroes({hero, partner, nerves}) {
    this.find('Partner').gameObject.SetActive(Boolean(partner));
    this.statuses[0].ShowPlayer(hero);
    if (partner) this.statuses[1].ShowPlayer(partner);
    this.gift = this.find('Hero/Gift').GetComponent(CS.BattleUITalentIconList);
    this.gift.Player = hero;
    this.ardour = new Ardour(hero);
    this.rank = this.ardour.level;
    const potentials = this.find('Hero/Potential').GetComponent(CS.BattleUIPotentialIconOrderList);
    potentials.ListParams = [Object.assign(new CS.BattleUIPotentialIconOrderParam(), {PotentialId: heroes.glow, TriggerId: heroes.glow})];
    potentials.Player = hero;
    this.skills = this.rows.flatMap((row, seat) => this.showSkills(row, seat, [hero, partner][seat]));
    this.nerves = this.find('Hero/Nerves').GetComponent(CS.StatusBarMobile);
    this.nerves.gameObject.SetActive(Boolean(nerves));
  }

  // Who comes back waits in the dark until he is told where the others are.
  tellWhere({hasBegun, news}) {
    const isLost = CS.LockStepManager.Instance.m_WaitFightReconnect, night = this.find('Night');
    if (!isLost && (!hasBegun || news)) this.showPlace(shared[CS.Scene.Active().name] ?? fight.place, news);
    Object.assign(fight.mode, {hasBegun: true, news: ''});
    night.gameObject.SetActive(isLost);
    night.GetComponent(CS.CanvasGroup).alpha = 1;
  }

  takeInput({hero, partner}) {
    CS.GameGlobal.Instance.OnFocusChange.add(this.pauseUnlessSeen);
    input().OnControllerDisconnectedEvent.add(this.pauseWithoutPad);
    this.requests = data.listen('Battle.Pause', () => this.pause());
    input().IsInBattle = true;
    [hero, partner].forEach((player, seat) => player && input().UpdateDynamicCmdBinding(seat, player.BaseID, 0, []));
  }

  // Under the own life, which has his own colour among them.
  showFriends(players) {
    const own = players.find(({isOwn}) => isOwn), count = this.friends.open(players.filter(({isOwn}) => !isOwn));
    this.hasFriends = count > 0;
    this.find('Shouts').gameObject.SetActive(this.hasFriends);
    this.find('Shouts').anchoredPosition = fight.mode.showMap ? belowMap : belowClock;
    for (const path of ownSigns) this.find(path).GetComponent(CS.Image).color = own ? seats.color(own.seat) : ownColor;
    this.belowBars = fight.mode.partner ? belowBars.both : belowBars.one - count * friendHeight;
    this.pouredAt = undefined;
    this.placeBars(fight.mode);
  }

  // What stands below a hero's oils makes room for further rows of them.
  placeBars({hero, partner}) {
    const both = [hero, partner].filter(Boolean), pouredAt = Math.max(...both.map(({TriggerMgr}) => TriggerMgr.LastTriggerModifyTime));
    if (pouredAt === this.pouredAt) return;
    this.pouredAt = pouredAt;
    const [own, other = 0] = both.map(one => rowOfOils * Math.floor(Math.max(oils.pack(one).length - 1, 0) / oilsInRow));
    const place = (part, y) => { this.find(part).anchoredPosition = new CS.Vector2(leftEdge, y); };
    place('Partner', partnerTop - own);
    place('Friends', friendsTop - own);
    place('Combo', this.belowBars - own - other);
  }

  // Over the hero's head, where the others see it
  shout(call) { fight.mode.hero.AddChatCommandPVP(call); }

  showMaps() {
    this.map = fight.mode.isArena ? 'ArenaMap' : 'MinimapWidget';
    for (const part of ['MinimapWidget', 'ArenaMap', 'Map']) this.find(part).gameObject.SetActive(Boolean(fight.mode.showMap) && [this.map, 'Map'].includes(part));
    fight.mode.showMap?.(this.component);
    this.find('FoggedMap').gameObject.SetActive(Boolean(fight.mode.showPlan));
    fight.mode.showPlan?.(this.find('FoggedMap/Plan').GetComponent(CS.GamePlay.Map.MapUpdate));
  }

  // Their keys are those of who plays the hero.
  showSkills(row, seat, hero) {
    const skills = Object.entries(commands).map(([group, command]) => {
      const place = this.find(`${row}/${group}`), button = place.GetComponent(CS.BattleSkillBtn);
      button.SkType = CS.PlayerSkillGroup[group];
      button.InputCmd = CS.InputCmd[command];
      place.Find('Key').GetComponent(CS.Moxa.UI.TextContextProvider).PlayerSource = seat;
      return {hero, button, ring: place.Find('Cooldown').GetComponent(CS.Image)};
    });
    this.find(row).GetComponent(CS.BattleSkillBtnList).Init(hero);
    return skills;
  }

  // Who plays whom stands above the heroes; one's own has an arrow.
  markHeroes(players) {
    if (fight.mode.isAlone) return;
    for (const {hero, name, isOwn} of players) {
      const board = hero.RecheckInfoBoard(true);
      board?.ActiveTeamInfo(isOwn ? '' : name);
      board?.SetTeamInfoState(isOwn);
    }
  }

  close() {
    this.firstSteps.stop();
    this.countdown.stop();
    CS.GameGlobal.Instance?.OnFocusChange.remove(this.pauseUnlessSeen);
    input()?.OnControllerDisconnectedEvent.remove(this.pauseWithoutPad);
    data.stopListening(this.requests);
    if (input()) input().IsInBattle = false;
    CS.Plexin.Cursor.confined = false;
    this.swipes.hide();
    touch.hide();
    narrator.goOn('map');
  }

  // For a moment, with what there is to do, or what has happened.
  showPlace(place, news) {
    const title = this.find('Opening/Place');
    title.gameObject.SetActive(true);
    this.opening = {place, news};
    this.tellPlace();
    title.GetComponent(CS.TweenAnimation).CreateTween();
  }

  tellPlace() {
    const {place, news} = this.opening;
    this.setText('Opening/Place/Name', translate(`place.${place}.Name`));
    const mood = place === fight.place && fight.mode.mood?.name;
    this.setText('Opening/Place/Goal', `${news || [translate(`place.${place}.Goal`), mood && translate(`mood.${mood}`), practice.best(fight.mode)].filter(Boolean).join('   ')}`);
  }

  get isOpening() {
    const {gameObject, alpha} = this.find('Opening/Place').GetComponent(CS.CanvasGroup);
    return gameObject.activeSelf && alpha > 0;
  }

  // Whoever strikes has read where he is, and what to do. News are for everybody.
  endOpening() {
    const {hero} = fight.mode;
    if (!this.isOpening || this.opening.news || !hero?.ActionMgr.CurrentActionName.startsWith('attack')) return;
    this.find('Opening/Place').gameObject.SetActive(false);
  }

  // The picture goes dark around who has fallen, and comes back where he wakes.
  showFall() {
    this.isDown = fight.mode.isDown;
    const night = this.find('Night');
    night.gameObject.SetActive(true);
    if (this.isDown) night.GetComponent(CS.TweenAnimation).CreateTween();
    else this.showPlace('lamp');
  }

  // Who is out has no use for them.
  showControls() {
    this.isOut = fight.mode.isOut;
    this.isTouched = touch.isShown;
    this.isSwiped = touch.isSwiped;
    const isTouched = this.isTouched && !this.isOut, isSwiped = isTouched && this.isSwiped, hasButtons = isTouched && !isSwiped;
    const {partner, isShared} = fight.mode;
    for (const part of ['Hero', 'Pause']) this.find(part).gameObject.SetActive(!this.isOut);
    this.find('Tip').anchoredPosition = new CS.Vector2(0, partner || this.isOut ? aboveSkills : atBottom);
    this.find('Skills').gameObject.SetActive(!partner && !hasButtons && !this.isOut);
    this.find('BothSkills').gameObject.SetActive(Boolean(partner) && !hasButtons);
    this.firstSteps.show(!isShared && !partner);  // there commands go by the relay; two have other keys
    if (isSwiped) this.swipes.show(fight.mode.hero);
    else this.swipes.hide();
    if (hasButtons) touch.show(fight.mode.hero);
    else touch.hide();
    this.showKeys();
    touch.placeCamera();
    this.placeOpening();
    for (const scale of this.scales) this.isTouched ? scale.SwitchToMobileSize() : scale.SwitchToStandaloneSize();
  }

  // Touch controls raise the heroes, and with them their names, to where the fight's name and goal stand otherwise.
  placeOpening() {
    const isLow = this.isTouched && Boolean(fight.mode.players) && !fight.mode.isAlone, opening = this.find('Opening');
    opening.anchorMax = new CS.Vector2(1, isLow ? 0.5 : 1);
    opening.offsetMax = new CS.Vector2(0, isLow ? lowEdge : 0);
  }

  // Of the skills, or how one swipes for them.
  showKeys() {
    this.firstSteps.showTexts(this.isTouched);
    for (const call of shouts) this.setText(`Shouts/${call}/Key`, this.isTouched ? '' : `<action=Shout${call}>`);
    for (const row of this.rows) {
      for (const [group, command] of Object.entries(commands)) {
        this.setText(`${row}/${group}/Key`, this.isTouched ? translate(`swipe.${command}`) : `<action=${command}>`);
      }
    }
  }

  showTexts() {
    super.showTexts();
    const {hero, partner} = fight.mode, nameOf = ({BaseID}) => translate(`hero.${BaseID}`);
    this.setText('Hero/Name', partner ? `1   ${nameOf(hero)}` : nameOf(hero));
    if (partner) this.setText('Partner/Name', `2   ${nameOf(partner)}`);
    this.showKeys();
    if (this.opening) this.tellPlace();
    this.wave = undefined;
  }

  update(seconds) {
    super.update();
    if (fight.mode.isLeft) return;  // its heroes are gone
    this.tips.update(seconds);
    this.firstSteps.update(seconds);
    if (fight.mode.isDown !== this.isDown) this.showFall();
    this.showWave();
    this.gift.Refresh();
    this.friends.update();
    this.placeBars(fight.mode);
    this.showArdour(seconds);
    this.answerHaste();
    this.unseen.show(fight.mode);
    this.coverFight(seconds);
    this.fitNarration();
    this.countdown.update();
    this.endOpening();
    this.landmarks.show(this.isOpening ? {battle: fight.mode.battle} : fight.mode, this.isOpening || fight.mode.isArena ? [] : this.friends.places);  // they would cover what there is to do
    this.poison.SetActive(Boolean(fight.mode.isPoisoned));
    this.showPeril(seconds);
    for (const count of this.counts) this.showCount(count, seconds);
    if (fight.mode.mates && (fight.mode.partner || fight.mode.isShared)) this.placeMates(fight.mode.mates);
    if (fight.mode.nerves) this.nerves.SetFillAmount(fight.mode.nerves.left, 100);
    if (!fight.mode.isOver) this.fitControls(seconds);
    else if (this.isShown) this.showFight(false);
  }

  // The large map leaves no room for what else there is to see and to read. On that of an arena one fights on.
  coverFight(seconds) {
    if (fight.mode.isOut || fight.mode.isOver) this.closeMap();  // with others, the fight goes on while it's open
    const isOpen = this.isMapOpen, isCovered = isOpen && !fight.mode.isArena;
    this.offerWayBack(isOpen && !isCovered);
    this.standBack.update(seconds, fight.mode, isCovered);
    if (isCovered === this.isCovered) return;
    this.isCovered = isCovered;
    if (!isCovered) this.find('MinimapWidget/Hindrance').gameObject.SetActive(false);
    if (isCovered) narrator.interrupt('map');
    else narrator.goOn('map');
  }

  // The map of an arena has no keys of its own. On keyboards one key pauses and leads back.
  offerWayBack(isOffered) {
    if (isOffered === this.find('MapBack').gameObject.activeSelf) return;
    this.find('MapBack').gameObject.SetActive(isOffered);
    this.find('Menu').gameObject.SetActive(!isOffered);
  }

  // Into the room that the life, which grows, and the counts leave
  fitNarration() {
    const narration = UIManager.Instance?.FindWindow('AsideWindow')?.transform.Find('BetweenBars');
    if (!narration?.Find('TextBox').gameObject.activeSelf) return;
    const life = this.find('Hero/HpBar/Ground/Points'), counts = this.find('Wave'), screen = narration.parent;
    const xOf = (part, x) => screen.InverseTransformPoint(part.TransformPoint(new CS.Vector3(x, 0, 0))).x;
    const {x, width} = screen.rect, {offsetMin: {y: low}, offsetMax: {y: high}} = narration;
    narration.offsetMin = new CS.Vector2(xOf(life, life.rect.x + life.GetComponent(CS.Label).preferredWidth) + narrationGap - x, low);
    narration.offsetMax = new CS.Vector2(xOf(counts, counts.rect.x) - narrationGap - x - width, high);
  }

  // To the devices in use, and to who is out
  fitControls(seconds) {
    const isOnTop = UIManager.Instance.IsTopWindow('Fight', true);
    CS.Plexin.Cursor.confined = isOnTop && input().InputSettings.MouseLockInWindow;
    if (isOnTop && fight.mode.isOut) UIManager.Instance.AcquireWindow('Watching');
    const hasChanged = fight.mode.isOut !== this.isOut || touch.isShown !== this.isTouched || touch.isSwiped !== this.isSwiped;
    if (hasChanged && (isOnTop || fight.mode.isOut)) this.showControls();
    if (this.isTouched && !this.isSwiped) return touch.cover(this.isCovered);
    for (const {button, ring} of this.skills) showCooldown(ring, button.SkillChain);
  }

  get isMapOpen() { return Boolean(fight.mode.showMap) && this.find(this.map).GetComponent(CS.WorldMinimap).IsOpenMap; }

  // Once it is over, nothing distracts from who has won.
  showFight(isShown) {
    this.isShown = isShown;
    for (const part of whileFighting) this.find(part).gameObject.SetActive(isShown && (part !== 'Shouts' || this.hasFriends));
    for (const map of ['MinimapWidget', 'ArenaMap']) this.find(`${map}/Place`).gameObject.SetActive(isShown);  // the world shows what is around it in each frame
    if (isShown) return;
    for (const map of ['MinimapWidget', 'ArenaMap', 'FoggedMap', 'Map']) this.find(map).gameObject.SetActive(false);
    this.firstSteps.show(false);
    this.swipes.hide();
    touch.hide();
    CS.Plexin.Cursor.confined = false;
  }

  // The map itself shows one of them.
  placeMates(mates) {
    const dots = this.find('MinimapWidget/Place/Frame/Scale/Move/Mates');
    for (let place = 0; place < dots.childCount; place++) {
      const dot = dots.GetChild(place), mate = mates[place];
      dot.gameObject.SetActive(Boolean(mate));
      if (!mate) continue;
      const {x, y} = CS.WorldMinimap.GlobalPosToMinimapOffset(mate.Position), color = this.friends.colorOf(mate);
      if (color) dot.GetComponent(CS.Image).color = color;
      dot.localPosition = new CS.Vector3(x, y, 0);
    }
  }

  // Only places that are ready lead there. Whoever is asked something answers first.
  openMap() {
    if (!UIManager.Instance.IsTopWindow('Fight', true)) return;
    const map = this.find(this.map).GetComponent(CS.WorldMinimap), canTravel = Boolean(fight.mode.canTravel);
    map.OpenMiniMap(canTravel);
    this.find('MinimapWidget/Hindrance').gameObject.SetActive(fight.mode.canTravel === false && fight.mode.wave > 0);
    for (const room of map.m_MiniRooms) room.SetMarkerButtonStatus(canTravel && room.RoomModelLogic.SaveData.TransferPointActivate);
    if (canTravel && usesKeys()) this.chooseLamp(map);
  }

  // Keys begin at the nearest one that isn't the hero's own.
  chooseLamp({Markers, TransferSel}) {
    const {hero: {Position: {x, y}}, battle: {WorldMgr}} = fight.mode;
    const farOff = ({Owner: {RoomModelLogic: {GlobalRect: {x: left, y: low}}}}) => Math.abs(left - x) + Math.abs(low - y);
    const lamps = [...Markers].filter(({MarkerType, Owner: {RoomId, RoomModelLogic}}) => MarkerType === CS.WorldMinimapMarkerType.Transfer
      && RoomModelLogic.SaveData.TransferPointActivate && RoomId !== WorldMgr.CurrentRoom?.RoomId);
    const [nearest] = lamps.sort((one, other) => farOff(one) - farOff(other));
    if (nearest) TransferSel.SelectedMarker = nearest;
  }

  // That of an arena leaves all keys to the fight. Whether it was open.
  closeMap() {
    if (!this.isMapOpen) return false;
    const map = this.find(this.map).GetComponent(CS.WorldMinimap);
    map.CloseMiniMap(true);
    map.TransferSel.gameObject.SetActive(false);
    return true;
  }

  // For a while after it has changed; who was beaten, once nobody is left.
  showCount(count, seconds) {
    const {text} = count.label;
    count.left = text === count.text ? count.left - seconds : countsLinger;
    count.text = text;
    const isDue = count !== this.kills || (fight.mode.monsters.length === 0 && !fight.mode.isOut), isShown = text > 1 && count.left > 0 && isDue;
    if (isShown === count.row.activeSelf) return;
    count.row.SetActive(isShown);
    CS.Layout.RebuildImmediate(this.find('Combo'));  // else its parts would meet for a moment
  }

  // A heart beats for a while once the bar of somebody who still stands shows danger, and the edge of the picture with it,
  // unless it is another's as well. The bar of who has fallen is empty.
  showPeril(seconds) {
    const {hero, partner} = fight.mode, dangers = this.statuses.map(({HpbarFXDanger: danger}) => danger.gameObject);
    [hero, partner].forEach((one, seat) => { if (one?.Attr.IsHPZero) dangers[seat].SetActive(false); });
    const isNear = dangers.some(danger => danger.activeInHierarchy);
    this.warned = isNear ? this.warned + seconds : 0;
    const isShown = isNear && this.warned < warning;
    this.peril.SetActive(isShown && !partner);
    this.untilBeat = isShown ? this.untilBeat - seconds : 0;
    if (!isShown || this.untilBeat > 0) return;
    this.untilBeat = heartbeat;
    sounds.play('sfx_hero_heart');
  }

  // Who wants a skill that still rests hears that it does.
  answerHaste() {
    for (const skill of this.skills) {
      const {hero, button, isPressed} = skill;
      skill.isPressed = Boolean(hero.Input?.GetCmdStatus(button.InputCmd)?.Pressing);
      if (skill.isPressed && !isPressed && restOf(button.SkillChain) > 0) sounds.play('sfx_hero_unready');
    }
  }

  showArdour(seconds) {
    this.ardour.update(seconds);
    const {level, share} = this.ardour, place = this.find('Combo/Ardour');
    if (level > this.rank) sounds.play(`sfx_hero_ardour_${level}`);
    this.rank = level && Math.max(level, this.rank);  // it flickers; each height is told once, until it has burned down
    place.gameObject.SetActive(level > 0);
    if (level === 0) return;
    place.Find('Rank').GetComponent(CS.Label).text = translate(`ardour.${level}`);
    place.Find('Ground/Share').GetComponent(CS.Image).fillAmount = share;
  }

  showWave() {
    const {wave, waveCount, left: {what, count}} = fight.mode, boss = findBoss(fight.mode);
    if (wave === this.wave && count === this.left && boss === this.shownBoss) return;
    if (wave !== this.wave || boss !== this.shownBoss) this.showBoss(boss);
    this.wave = wave;
    this.left = count;
    const hasBegun = waveCount > 1 || count > 0;
    const left = fight.mode.countsLeft && hasBegun ? fill(what, count) : '';
    this.setText('Wave/Count', `${fight.progress}   ${left}`.trim());
  }

  // Who has a bar on top has none above the head.
  showBoss(boss) {
    setBar(this.shownBoss, CS.PlayerShowHPMode.auto);
    setBar(boss, CS.PlayerShowHPMode.none);
    this.shownBoss = boss;
    this.boss.gameObject.SetActive(Boolean(boss) && !fight.mode.isOver);
    if (!boss) return;
    this.boss.ShowPlayer(boss);
    this.setText('Boss/Name', translate(`boss.${boss.BaseID}`));
  }

  onDestroy() {
    this.tips.stop();
    this.firstSteps.stop();  // nothing closes it when the game begins anew
    prompts.close();
    super.onDestroy();
  }

  // A film ends with it.
  pause() {
    fight.mode.skipFilm?.();
    const windows = UIManager.Instance;
    if (!fight.mode.isOver && windows.IsTopWindow('Fight', true)) windows.AcquireWindow('Pause');
  }
};
