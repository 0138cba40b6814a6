// The way to the tower, and home again: a film, the crossing, and what the ferrywoman says. Film and crossing can be skipped.

const flow = require('lib/flow');
const heat = require('lib/heat');
const heroes = require('lib/heroes');
const saves = require('lib/saves');
const stories = require('lib/stories');
const tower = require('lib/tower');
const {Window, translate} = require('lib/window');

const {SonavoxAudioAssist, SonavoxAudioManager, SonavoxAudioWave, SonavoxAudioWaveObject, SonavoxMovieAssistUI} = CS.Moxa.Sonavox;
const {TLDialogData} = CS.CustomTimeline;
const {FragmentPreview, PlotPrefabType} = CS.Plot;
const {NodeType, Util, ZarnDialogueTreeController} = CS.ZarnDialogue;

const seconds = 12;  // that the crossing takes

// Lines begin with who says them.
const split = text => /^([^:：]+)[:：]\s*(.*)$/s.exec(text)?.slice(1) ?? ['', text];

exports.default = class Plot extends Window {
  texts = {Skip: 'plot.skip', 'End/Title': 'plot.end', 'End/Lobby': 'plot.end.leave'};
  clicks = {Skip: 'skip', Talk: 'next', 'Answers/First': 'first', 'Answers/Second': 'second', 'End/Lobby': 'skip'};
  isMenu = false;
  skip = () => {};  // each part brings its own

  setup() {
    super.setup();
    this.find('Cancel').GetComponent(CS.ButtonAction).Visualize = false;  // it does the same as the other
  }

  open() {
    this.texts['End/Text'] = tower.end();
    super.open();
    this.nameSubmit('plot.skip');
    this.stage = CS.GameObject.Find('Story');
    this.find('Voice').GetComponent(SonavoxAudioWaveObject).SetAudioWave(this.stage.GetComponent(SonavoxAudioWave));
    this.isOpen = true;
    this.tell().catch(error => {
      if (this.isOpen) console.error(`The story breaks off: ${error.message}`);  // else its stage has gone, too
    });
  }

  close() {
    this.isOpen = false;
    this.finish();
  }

  async tell() {
    for (const part of stories.current.parts) {
      if (this.isOpen) await this.play(part);
    }
    if (this.isOpen) flow.enter('SceneLobby');
  }

  // A part ends by itself or is skipped, whatever comes first. It answers how to clean up. What it lacks is told in the
  // log, and the story goes on.
  async play(part) {
    const end = new Promise(resolve => { this.finish = resolve; });
    this.skip = this.finish;
    const cleanUp = this[part](this.finish);
    await end;
    cleanUp();
  }

  update(seconds) {
    super.update();
    if (this.movie?.Error) this.finish();
    if (this.dialogue) this.find('Talk/More').gameObject.SetActive(this.canGoOn);
  }

  back() {
    if (this.dialogue) this.next();
    else this.skip();
  }

  nameSubmit(tag) { this.find('Submit').GetComponent(CS.ButtonAction).InputTag = tag; }

  show(path, isShown) {
    this.find(path).gameObject.SetActive(isShown);
    this.chooseAnew();
  }

  sounds(name) { return this.stage.transform.Find(name).GetComponent(SonavoxAudioAssist); }

  showMovie(finish) {
    this.movie = this.find('Movie').GetComponent(SonavoxMovieAssistUI);
    this.show('Movie', true);
    this.movie.PrepareAndPlay(null, finish);
    return () => {
      this.movie.Release();
      this.movie = null;
      this.show('Movie', false);
    };
  }

  cross(finish) {
    const viewer = this.stage.GetComponent(FragmentPreview);
    const lines = this.find('Lines').GetComponent(TLDialogData);
    const director = () => viewer.Root?.GetComponent(CS.TimelineDirector);
    let isSkipped = false;
    const land = () => { if (isSkipped && director()?.isRunning) director().time = director().duration; };
    this.skip = () => {
      isSkipped = true;
      land();  // now, or as soon as there is a boat
    };
    viewer.OnModelLoaded = () => {
      const isLast = Boolean(stories.current.isLast), show = (part, isShown) => viewer.Root.transform.Find(part).gameObject.SetActive(isShown);
      for (const part of ['Lamps', 'Ferry/Stranger']) show(part, isLast);
      this.seat(viewer.Root.transform.Find('Ferry/Passenger'), isLast);
      viewer.PlayTimeline(stories.current.crossing, lines, this.sounds('Voice'), this.sounds('Background'), seconds, finish);
      land();
    };
    viewer.OnLoading = isLoading => { if (!isLoading && !director()?.isRunning) finish(); };
    viewer.SetPreview(PlotPrefabType.Plot, 'Ferry');
    return () => {
      viewer.OnLoading = viewer.OnModelLoaded = null;
      director()?.Stop();
      lines.Stop();
    };
  }

  // The hero whom one plays, unless he is in the boat anyway. On the way home he leaves the bow to the stranger.
  seat(passenger, isLast) {
    const [first, ferrywoman, , stranger] = heroes.all(), chosen = heroes.chosen();
    const isThere = chosen === ferrywoman || (isLast && chosen === stranger), id = isThere ? first : chosen;
    const figure = passenger.GetComponent(CS.ActorPreviewControl);
    figure.PreviewData.InitForHero(id);
    Object.assign(figure.PreviewData, {Skin: heroes.skinOf(id), SkeldaFlipX: false});
    figure.Rebuild();
    if (isLast) passenger.localPosition = new CS.Vector3(0, 0.02, 0);
  }

  // ---- The dialogue

  talk(finish) {
    const controller = this.stage.GetComponent(ZarnDialogueTreeController);
    if (!controller.LoadGraph(stories.current.dialogue)) {
      finish();
      return () => {};
    }
    this.dialogue = controller.GetGraph();
    this.dialogue.OnEnterNewNode.add(() => this.showNode());
    controller.OnFinish.add(finish);
    this.show('Skip', false);
    this.show('Talk', true);
    controller.StartDialogue();
    return () => {
      const answer = controller.GetBlackboardValue('dialogResult');
      if (answer) saves.active().set('ferry', answer);
      this.sounds('Voice').StopSoundAll(true);
      this.dialogue = null;
    };
  }

  // The last sheet of the story, with who has come along.
  bidFarewell() {
    this.show('Talk', false);
    this.show('End', true);
    this.nameSubmit('prompt.choose');
    this.setText('End/News', heroes.tell(heroes.unmet()) || (heat.isBeaconLit() ? translate('plot.end.beacon') : ''));
    return () => {};
  }

  get typer() { return this.find('Talk/Text').GetComponent(CS.Moxa.UI.TextEffect); }

  showNode() {
    const {dialogue} = this;
    const number = dialogue.GetCurNodeUid();
    const asks = dialogue.CurNodeType === NodeType.Choice;
    this.find('Talk').GetComponent(CS.Button).interactable = !asks;
    this.show('Answers', asks);
    this.nameSubmit(asks ? 'prompt.choose' : 'plot.next');
    if (asks) {
      this.waitForKeys(dialogue.GetCurNodeInputLockTime());
      const answers = Array.from(dialogue.GetCurNodeUids());
      ['First', 'Second'].forEach((name, i) => {
        this.setText(`Answers/${name}`, Util.GetChoiceNodeText(dialogue.name, number, answers[i], ''));
      });
      return;
    }
    const [speaker, line] = split(Util.GetStateNodeText(dialogue.name, number, ''));
    this.setText('Talk/Speaker', speaker);
    const voice = Util.GetStateNodeTag(dialogue.name, number);
    const audio = SonavoxAudioManager.Instance, isHeard = audio?.GetVolume('VOICE') > 0;
    this.typer.TyperPlayAppointDuration(line, isHeard ? audio.GetCueDuration(voice) : -1);  // letters keep pace with the voice
    this.sounds('Voice').StopSoundAll(true);
    this.sounds('Voice').PlaySound2D(voice);
  }

  get canGoOn() { return this.typer.Finish && this.dialogue.CurNodeType === NodeType.Statement; }

  // First all of the text, then on
  next() {
    if (!this.typer.Finish) this.typer.TyperComplete(true);
    else if (this.canGoOn) this.dialogue.GoNextNode();
  }

  first() { this.dialogue.GoNextNode(0); }
  second() { this.dialogue.GoNextNode(1); }
};
