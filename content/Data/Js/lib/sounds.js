// As loud wherever it comes from; without sound nothing happens.
exports.play = cue => CS.Moxa.Sonavox.SonavoxAudioManager.Instance?.PlaySoundUI(cue);
