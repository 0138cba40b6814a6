const manager = () => CS.Moxa.Sonavox.SonavoxAudioManager.Instance;

// As loud wherever it comes from; without sound nothing happens.
exports.play = cue => manager()?.PlaySoundUI(cue);
exports.stop = playback => manager()?.StopSound(playback);
exports.isAlive = playback => CS.Moxa.Sonavox.SonavoxAudioManager.IsAudioAlive(playback);

// What is heard in every battle, whatever it is for: the callbacks of its script.
exports.hear = {
  die(dead) { if (dead.IsMonster) dead.PlayAudio('sfx_hit_kill'); },
};
