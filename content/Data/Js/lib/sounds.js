// Sounds of the interface, and the music. The volumes are the player's.

const cues = {
  ui: {sfx_ui_03: 1, sfx_ui_07: 2, sfx_ui_09: 3},
  bgm: {bgm_lobby: 1, bgm_fight: 2},
};

let source, music, playing;

const engine = () => CS.AudioEngine.Instance();

function start(holder) {
  for (const sheet of Object.keys(cues)) engine().RegisterSheet(sheet, `Audio/${sheet}.cues`, `Audio/${sheet}.waves`);
  source = holder.AddComponent(CS.SoundSource);
  music = holder.AddComponent(CS.SoundSource);
  playing = undefined;
  for (const category of ['BGM', 'SFX']) engine().SetCategoryVolume(category, volume(category));
}

const play = (sheet, cue) => { source.Play(sheet, cues[sheet][cue]); };

function playMusic(cue) {
  if (playing === cue) return;
  music.Stop();
  playing = cue;
  music.Play('bgm', cues.bgm[cue]);
}

const volume = category => require('lib/files').player().get(`volume.${category}`) ?? 1;

function setVolume(category, value) {
  engine().SetCategoryVolume(category, value);
  require('lib/files').player().set(`volume.${category}`, value);
}

module.exports = {start, play, playMusic, volume, setVolume};
